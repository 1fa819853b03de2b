/*
 * Draws the health and lives of two duellists with a shop for two buffs, and a separate window
 * that describes one buff. The duel page builds its nodes once in doLoad, keeps the ones that
 * change in _self, _rival and _buy, and lets updatePage fill them. updatePage writes through those
 * pointers, so it must not run before doLoad. Taps leave through callbacks that are given the
 * buff's id, and the answer comes back through updateBuffBtn under the same id.
 */
#include "module/modules/MainModule/InfoPage/GoldBattleInfoPage.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/common/NodeUtil.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"

#include <algorithm>

namespace zk {

using namespace FightLook;

namespace {

constexpr std::string_view NoLife = "image/kuafu_xindi.png", Frame = "#common2plist/beibao_pinzhi_cheng.png";
constexpr Size Bar{232, 18};

// Returns the frame and not the icon, so that a name or tap set by the caller covers the whole
// picture. The icon is the frame's child and shrinks with it.
Node* addIcon(Node* to, std::string_view icon, Point at, float scale) {
    auto* frame = to->add<Sprite>(Frame)->scale(scale)->pos(at);
    frame->add<Sprite>(icon)->pos(frame->width() / 2, frame->height() / 2);
    return frame;
}

} // namespace

void GoldBattleInfoPage::doLoad(const Data& loadData) {
    const auto& data = loadData.as<GoldBattleInfoData>();
    addGround(250);
    addFighter(_self, -18, "image/kuafu_hongtiao.png");
    addFighter(_rival, -74, "image/kuafu_lantiao.png");
    addBuff(data.buff1, data, -158);
    addBuff(data.buff2, data, -216);
    updatePage(data);
}

void GoldBattleInfoPage::addFighter(Side& side, float top, std::string_view bar) {
    constexpr float Step = 32;
    for (std::size_t i = 0; i < side.lives.size(); ++i)
        side.lives[i] = _root->add<Sprite>(NoLife)->pos(Width / 2 + Step * (float(i) - 2), top);
    float y = top - 28, x = (Width - Bar.width) / 2;
    _root->add<Sprite9>("image/kuafu_xuetiaodi.png", Bar)->anchor(0, .5f)->pos(x, y);
    // The fill is 4 smaller than its tray both ways and starts 2 further right, which leaves an
    // even rim of 2.
    side.hp = _root->add<ProgressBar>(bar, Size{Bar.width - 4, Bar.height - 4});
    side.hp->anchor(0, .5f)->pos(x + 2, y);
    side.name = word(_root.get(), "", {Width / 2, y});
}

void GoldBattleInfoPage::addBuff(const GoldBattleBuff& buff, const GoldBattleInfoData& data, float y) {
    int id = buff.id;
    addIcon(_root.get(), buff.icon, {40, y}, .7f)
        ->name("buff" + std::to_string(id))
        ->onTap({this, [show = data.showBuffFunc, id] { show(id); }});
    // The bracket stays open here because the coin belongs inside it. Coin and closing bracket are
    // placed from the measured end of the number, so a price of any length fits.
    auto* price = word(_root.get(), "(" + std::to_string(buff.gold), {76, y}, 18, Palette::COLOR_NEW_10);
    price->anchor(0, .5f);
    float x = price->x() + price->width();
    _root->add<Sprite>(GameUtil::getPropIcon(RoleProp::gold))->size(24, 24)->pos(x + 14, y);
    word(_root.get(), ")", {x + 30, y}, 18, Palette::COLOR_NEW_10);
    // The id is the key for updateBuffBtn, so the two buffs need different ids: with equal ones
    // just the second button could be reached.
    _buy[id] = _root->add<Button>(UIUtil::YELLOW, buff.txt, 18)->size(104, 38)->pos(Width - 62, y);
    _buy[id]->onTap({this, [use = data.useFunc, id] { use(id); }});
}

void GoldBattleInfoPage::updatePage(const GoldBattleInfoData& data) {
    show(_self, data.selfInfo);
    show(_rival, data.rivalInfo);
}

void GoldBattleInfoPage::show(const Side& side, const GoldBattleFighter& fighter) {
    for (std::size_t i = 0; i < side.lives.size(); ++i)
        side.lives[i]->picture(int(i) < fighter.lifeCount ? side.life : NoLife);
    // Dividing as double keeps the fraction: 50 of 200 gives 25. A maxHp of 0 or less counts as 1,
    // so nothing is divided by zero.
    side.hp->percent(float(100. * double(fighter.hp) / double(std::max<std::int64_t>(1, fighter.maxHp))));
    side.name->text(fighter.name);
}

void GoldBattleInfoPage::updateBuffBtn(int buffId, bool isGray, std::string_view text) {
    // An id that has no button is ignored.
    if (auto buy = _buy.find(buffId); buy != _buy.end()) buy->second->grey(isGray, true)->text(text);
}

void GoldBattleBuffPage::doLoad(const Data& loadData) {
    const auto& data = loadData.as<GoldBattleBuffData>();
    Size screen = the<Scene>().size();
    NodeUtil::newShield(_root.get(), data.closeFunc, data.opacity)->size(screen.width * 3, screen.height * 3);
    auto* window = _root->add<Window>(Size{280, 330}, "", WindowType::SpecialLevel)->onClose(data.closeFunc);
    window->add<Sprite9>("#common2plist/tongyong_baidiban.png", Size{256, 306})->onTouch([](const TouchEvent&) {
        return true;
    });
    addIcon(window, data.icon, {-76, 96}, 1);
    window->add<Label>(data.name, 20, Palette::COLOR_NEW_6)->anchor(0, .5f)->pos(-26, 96);
    window->add<RichText>(data.desc, 20, Palette::COLOR_NEW_5)->wrap(220)->anchor(.5f, 1)->pos(0, 44);
    window->add<Button>(UIUtil::YELLOW, L("Consume_shiYong"), 20)
        ->size(120, 44)
        ->pos(0, -122)
        ->onTap({this, [use = data.useFunc, id = data.buffId] { use(id); }});
}

ZK_PAGE(GoldBattleInfoPage)
ZK_PAGE(GoldBattleBuffPage)

} // namespace zk
