/*
 * Slides a small notice in from the right edge that a guardian has expired or soon will, with a
 * button leading to its renewal. doLoad remembers when the guardian ends, and onWorn compares this
 * with the one worn now to close a notice that no longer holds. Unless the data asks to retain it,
 * it also closes by itself.
 */
#include "module/modules/RoleModule/ShouhuStateTipsModule.h"

#include "core/SchedulerCaller.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Bag.h"
#include "loaddata/Role.h"
#include "module/ModuleManager.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/SideNotice.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"

namespace zk {

ZK_MODULE(ShouhuStateTipsModule)

namespace {

constexpr Size Panel{155, 223};
constexpr double StaysFor = 10;

} // namespace

void ShouhuStateTipsModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::DRESS_EQUIP_CHANGE_EVENT, &ShouhuStateTipsModule::onWorn, isRegister);
}

void ShouhuStateTipsModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    auto data = loadData.as<ShouhuStateTipsData>();
    // Without an item both the guardian's id and its end are 0.
    ItemId guardian = data.itemData ? data.itemData->getItemId() : 0;
    _end = data.itemData ? data.itemData->getVanishTime() : 0;
    float edge = the<Scene>().size().width / 2;
    float y = SideNotice::middle(Panel.height);
    // Starts 1.5 panel widths (232.5) beyond the right edge, out of sight; the move at the end
    // brings it as far inside. On a screen 1136 wide it goes from 800.5 to 335.5 in one second.
    auto* panel = _root->add<Node>()->pos(edge + Panel.width * 1.5f, y)->pin(1, .5f);
    auto* notice = panel->add<SideNotice>();
    if (!data.retain) notice->lasts(StaysFor, {this, [this] { closeSelf(); }});
    panel->add<Sprite9>("#common2plist/tongyong_teshudiban.png", Panel);
    panel->add<ItemCell>(guardian)->touchable(false)->anchor(.5f, .5f)->pos(0, 48);
    panel->add<Label>(data.alert ? "守护即将过期" : "守护过期", 18, Palette::COLOR_Q_6)->pos(0, -16);
    panel->add<Button>(UIUtil::YELLOW, "续费", 18.f)
        ->size(110, 44)
        ->pos(0, -66)
        ->onTap({this, [this, guardian] {
                     // The guardian's id is copied into the handler, as the load data is gone when
                     // the button is tapped.
                     the<ModuleManager>().openOrTell(ShouhuTipsData{guardian});
                     closeSelf();
                 }});
    panel->add<Button>(ButtonImages{"image/cm_but_guanbi_normal.png"})
        ->scale(.7f)
        ->pos(Panel.width / 2, Panel.height / 2)
        ->onTap({this, [this] { closeSelf(); }});
    panel->run(moveTo(1, {edge - Panel.width * 1.5f, y})->ease("backOut"));
}

// More time may have been bought elsewhere.
void ShouhuStateTipsModule::onWorn() {
    // Closes if no guardian is worn or its end differs from the remembered one, as after a
    // renewal. Equipment changes that leave the guardian's end alone keep the notice open.
    const ItemData* worn = the<BagManager>().getEquipByPos(GameDef::SHOUHU);
    if (!worn || worn->getVanishTime() != _end) closeSelf();
}

} // namespace zk
