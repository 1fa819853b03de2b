/*
 * Lists the bosses that are to come back, each with a countdown and a button that leads to it.
 * build makes the window and tells the list where to get its row count and how to fill a row;
 * doLoad then reloads it, so each opening shows what CopyManager holds at that time. The names and
 * icons come from the configs of the monster and the copy.
 */
#include "module/modules/BagModule/WisdomBossTipsModule.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/Countdown.h"
#include "module/common/window/Window.h"
#include "module/modules/CopyModule/processor/BossSceneProcessor.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/copy/CopyManager.h"

namespace zk {

ZK_MODULE(WisdomBossTipsModule)

using namespace Palette;

namespace {

constexpr Size WindowSize{467, 444}, Row{417, 92}, List{417, 316};
constexpr float MaskOpacity = 100, TitleY = 190, LineY = 152, ListY = -28;

// The fraction is cut off, so 12.9 seconds show as 12.
std::string secondsLeft(double left) { return L("wisdom_boss_state1", int(left)); }
int bossCount() { return int(the<CopyManager>().getBossReliveData().bossReliveDataList.size()); }

} // namespace

void WisdomBossTipsModule::build() {
    auto* window = _root->add<Window>(WindowSize, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true});
    window->onClose({this, &WisdomBossTipsModule::onClose});
    window->add<Sprite>("#common2plist/tongyong_biaotilan_c.png")->pos(0, TitleY);
    window->add<Label>(L("wisdom_boss_title1"), 24, COLOR_NEW_5)->pos(0, TitleY);
    window->add<Label>(L("wisdom_boss_title2"), 18, COLOR_NEW_6)->pos(0, LineY);
    _list = window->add<ListView>(List, Row.height)->gap(6)->anchor(.5f, .5f)->pos(0, ListY);
    _list->rows({this, &bossCount}, {this, &WisdomBossTipsModule::fillRow});
}

void WisdomBossTipsModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &WisdomBossTipsModule::onClose}, MaskOpacity);
    _list->reload();
}

void WisdomBossTipsModule::fillRow(ListRow& row) {
    const CopyBossRelive& relives = the<CopyManager>().getBossReliveData();
    // Rows count from 1 and the list from 0, so row 1 shows entry 0.
    const auto& [sceneId, monsterId, reliveTime] = relives.bossReliveDataList[std::size_t(row.index() - 1)];
    const MonsterConfig* boss = the<CopyManager>().getMonsterCfg(monsterId);
    const CopyConfig* copy = the<CopyManager>().getCopyCfg(sceneId);
    // The row may still hold what an earlier fill put there, which would otherwise lie under the
    // new content.
    row.removeChildren();
    row.add<Sprite9>("image/cm_but_zhuangbeilan_normal.png", Row)->anchor(0, 0);
    // Either config may be missing: the row then goes without an icon, with a plain "BOSS" for the
    // name or an empty place, and stays usable.
    if (boss && !boss->icon.empty()) row.add<Sprite>(boss->icon)->size(70, 70)->pos(50, Row.height / 2);
    row.add<Label>(boss ? boss->name : "BOSS", 20, COLOR_NEW_5)->anchor(0, .5f)->pos(98, 62);
    row.add<Label>(copy ? copy->name : "", 18, COLOR_NEW_6)->anchor(0, .5f)->pos(98, 32);
    // reliveTime counts from the common startTime. With 1000 + 300 and a clock at 1180, 120
    // seconds are left.
    row.add<Countdown>(
           18.f, COLOR_Q_6,
           CountdownOptions{.over = std::string(COLOR_Q_3_STR) + L("wisdom_boss_state2"), .format = &secondsLeft})
        ->lasts(double(relives.startTime + reliveTime) - GameUtil::getTimerS())
        ->pos(350, 68);
    // Both ids are captured by value, so the button keeps its own boss even if the list changes
    // while the row is shown.
    row.add<Button>(UIUtil::YELLOW, L("wisdom_boss_go_txt"), 18.f)
        ->size(96, 40)
        ->pos(350, 32)
        ->onTap({this, [this, sceneId, monsterId] {
                     goToBoss(sceneId, monsterId);
                     closeSelf();
                 }});
}

} // namespace zk
