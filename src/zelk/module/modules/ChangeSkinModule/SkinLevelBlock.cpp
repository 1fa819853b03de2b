/*
 * Draws the wardrobe's level from what ChangeSkinManager holds: the bonus now and on the next
 * level, the experience on a bar, and both level numbers. The constructor only builds the nodes;
 * update() fills them and has to be called again after each change of level or experience. The tap
 * on the upgrade button is left to the handler that the owner passes in.
 */
#include "module/modules/ChangeSkinModule/SkinLevelBlock.h"

#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "module/common/GameUtilNodes.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/growth/ChangeSkinManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr float WordsY = -164, BarY = -192, ButtonY = -242;
constexpr Size Bar{230, 16};
constexpr Color Edge{20, 30, 38, 255};

} // namespace

SkinLevelBlock::SkinLevelBlock() {
    _words = add<Node>()->pos(0, WordsY);
    add<Sprite9>("#common2plist/tongyong_jindutiaodi.png", Size{Bar.width + 6, Bar.height + 6})->pos(0, BarY);
    _bar = add<ProgressBar>("#common2plist/qichong_jindutiao1.png", Bar);
    _bar->anchor(.5f, .5f)->pos(0, BarY);
    _exp = add<Label>("", 16, COLOR_NEW_12)->outline(Edge)->pos(0, BarY);
    _now = add<Node>()->anchor(.5f, .5f)->pos(-150, BarY);
    _next = add<Node>()->anchor(.5f, .5f)->pos(150, BarY);
    _upgrade = add<Button>(UIUtil::GREEN)->face("word/xiangqian_zi_shengji.png");
    _upgrade->size(170, 52)->pos(0, ButtonY);
}

void SkinLevelBlock::onUpgrade(Callback<void()> handler) {
    _upgrade->onTap({this, [handler] { handler(); }});
}

void SkinLevelBlock::update() {
    const auto& wardrobe = the<ChangeSkinManager>();
    // Kept within 0 and the highest level. The next level is capped too, so with a highest level
    // of 10, level 10 shows 10 on both sides.
    int most = wardrobe.getVarylevelMax(), level = std::clamp(wardrobe.getSkinLevelData().varyLevel, 0, most);
    int next = std::min(level + 1, most), exp = wardrobe.getSkinLevelData().varyExp;
    const VaryLevelConfig* row = require<VaryLevelConfig>().find(level);
    // Without a row for this level, 100 stands in as the experience needed.
    int needed = row ? row->upgradeExp : 100;
    _words->removeChildren();
    float x = 0;
    // Sets each piece behind the last: x grows by the width of the word and a gap of 4.
    auto write = [&](const std::string& text, Color color) {
        auto* word = _words->add<Label>(text, 18, color)->outline(Edge)->anchor(0, .5f)->pos(x, 0);
        x += word->width() + 4;
    };
    write("幻形总属性", COLOR_NEW_12);
    write("＋" + std::to_string(rowOrNone<VaryLevelConfig>(level).attrRate) + "%", COLOR_Q_9);
    write("→", COLOR_NEW_12);
    write("＋" + std::to_string(rowOrNone<VaryLevelConfig>(next).attrRate) + "%", COLOR_NEW_10);
    write(level >= most ? "(已满级)" : "(" + std::to_string(next) + "级获得)", COLOR_NEW_12);
    // Shifts the line left by half its length to centre it: pieces 50, 20 and 30 wide give x =
    // 112, so it starts at -56.
    _words->pos(-x / 2, WordsY);
    // 30 of 120 fills 25 percent. If nothing is needed, the bar is full and the numbers stay
    // empty, which also avoids dividing by zero.
    _bar->percent(needed > 0 ? 100 * float(exp) / float(needed) : 100);
    _exp->text(needed > 0 ? std::to_string(exp) + "/" + std::to_string(needed) : "");
    GameUtil::numToPic(_now, level, NumCol::XINSHOUYINDAO);
    GameUtil::numToPic(_next, next, NumCol::XINSHOUYINDAO);
    UIUtil::updateObjRedWid(_upgrade, wardrobe.checkCanLevelUp());
}

} // namespace zk
