/*
 * Shows how much the life and mana pools hold, a row for each, with a button beside the bar that
 * leads to the ways of getting its potion. The window is built with both amounts at 0; doLoad then
 * puts it in place and asks the server for the pools. The answer arrives in onPools, which writes
 * into the two labels kept from building.
 */
#include "module/modules/MainModule/RoleHpMpPopModule.h"

#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/common/window/Window.h"
#include "state/item/BagManager.h"
#include "tables/Text.h"

namespace zk {

ZK_MODULE(RoleHpMpPopModule)

namespace {

constexpr int OverIcons = 50000;
constexpr Point FromCorner{352, -170}; // from the screen's upper left corner
constexpr Size Frame{269, 126}, Back{190, 34};
constexpr float RowStep = 50;

} // namespace

void RoleHpMpPopModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&RoleHpMpPopModule::onPools, isRegister);
}

void RoleHpMpPopModule::build() {
    _window = _root->add<Window>(Frame, "", WindowType::SpecialLevel);
    _hp = addPool(_window.get(), "image/zhujiemian_chubeihongtiao.png", RowStep / 2, HpMpPool::Hp);
    _mp = addPool(_window.get(), "image/zhujiemian_chubeilantiao.png", -RowStep / 2, HpMpPool::Mp);
}

Ref<Label> RoleHpMpPopModule::addPool(Node* window, std::string_view bar, float y, HpMpPool pool) {
    auto* back = window->add<Sprite9>("image/zhujiemian_chubeidi.png", Back)->pos(-22, y);
    Point middle{Back.width / 2, Back.height / 2};
    back->add<Sprite>(bar)->pos(middle);
    // The bar is centred at -22 and 190 wide, so its right edge lies at 73, and the button's
    // middle goes 24 beyond that, at 97.
    window->add<Button>("#common2plist/cm_but_jiahao_normal.png")
        ->pos(-22 + Back.width / 2 + 5 + 19, y)
        ->name("more" + std::to_string(int(pool)))
        ->onTap({this, [this, pool] { onMore(pool); }});
    return back->add<Label>("0", 20.f)->outline({20, 30, 38, 255})->pos(middle);
}

void RoleHpMpPopModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _root->z(OverIcons);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &RoleHpMpPopModule::closeSelf}, 1);
    // The corner offset is first turned into a height from the bottom edge (on a screen 640 high,
    // 640 - 170 = 470); then the centre is taken off, since the window's place is counted from
    // there.
    _window->pos(Point{FromCorner.x, the<Scene>().size().height + FromCorner.y} - the<Scene>().centre())->pin(0, 1);
    request(CGGetHpAndMpPoolReq{});
}

void RoleHpMpPopModule::onPools(const GCGetHpAndMpPoolRsp& pools) {
    _hp->text(std::to_string(pools.hpPool));
    _mp->text(std::to_string(pools.mpPool));
}

void RoleHpMpPopModule::onMore(HpMpPool pool) {
    const GlobalConfig& cfg = requireRecord<GlobalConfig>();
    ItemId potion = pool == HpMpPool::Hp ? cfg.hp_price_value : cfg.mp_price_value;
    // A potion without an item record opens nothing.
    if (const ItemConfig* item = the<BagManager>().getCfg(potion))
        the<ModuleManager>().open(SourcePopData{.showType = 2, .itemId = potion, .source = item->source});
}

} // namespace zk
