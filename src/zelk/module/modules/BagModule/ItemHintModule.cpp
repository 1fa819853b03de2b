/*
 * Offers a better piece in a small panel that slides in, and wears it at a tap or, up to a certain
 * level, when its time runs out. doLoad takes the best piece for the hint, shows it and starts the
 * countdown, whose end leads to wearByItself or onDismiss. The piece on view is kept in _shown,
 * from which kind() finds the key under which ElevateTipsManager queues it. The ways out after
 * that pass through closeHint first and then tell the manager what to drop.
 */
#include "module/modules/BagModule/ItemHintModule.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Bag.h"
#include "events/Guide.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/SideNotice.h"
#include "module/manager/ByItself.h"
#include "module/manager/ItemUse.h"
#include "module/util/GameUtil.h"
#include "module/util/UIUtil.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/item/ElevateTipsManager.h"
#include "state/player/RoleManager.h"

namespace zk {

ZK_MODULE(ItemHintModule)
ZK_COMES_AS(Hint)

namespace {

constexpr Size PanelSize{155, 223};
constexpr float SlideSpeed = 800; // its width a second
constexpr float NameSize = 20, NameY = 84, ButtonY = 38, CellBottom = 112;
// Level 50 itself is still helped: the piece is worn after 5 seconds. From level 51 on the hint
// merely goes away after 8.
constexpr int LastHelpedLevel = 50, HelpSeconds = 5, ShownSeconds = 8;

} // namespace

void ItemHintModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    // Both events are added or removed by the same flag. The guide's event does the same as a tap
    // on the panel.
    addEvent(EventName::BETTER_EQUIP_GETTED, &ItemHintModule::onBetterItem, isRegister);
    addEvent(EventName::GUIDE_DRESS_EQUIP_EVENT, &ItemHintModule::onWear, isRegister);
}

void ItemHintModule::build() {
    _panel = _root->add<Sprite9>("#common2plist/tongyong_teshudiban.png", PanelSize, Rect{20, 24, 1, 1})
                 ->onTap({this, &ItemHintModule::onWear});
    _notice = _panel->add<SideNotice>();
    float middle = PanelSize.width / 2;
    _cell = _panel->add<ItemCell>()->pos(middle - ItemCell::WIDTH / 2, CellBottom);
    _name = _panel->add<RichText>("", NameSize)->anchor(.5f, .5f)->pos(middle, NameY);
    _wear = _panel->add<Button>(UIUtil::YELLOW, "", 20.f)
                ->size(120, 44)
                ->pos(middle, ButtonY)
                ->name("wear")
                ->onTap({this, &ItemHintModule::onWear});
    _panel->add<Button>("#common2plist/cm_but_xiaoguanbi_normal.png")
        ->pos(PanelSize.width - 8, PanelSize.height - 8)
        ->onTap({this, &ItemHintModule::onCloseAll});
}

void ItemHintModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _shown = loadData.as<ItemHintData>();
    // Ends before a piece is shown or a countdown started, and without the event that closeHint
    // sends.
    if (!_shown.itemData || the<ElevateTipsManager>().isLate()) return closeSelf();
    _shown.itemData = the<ElevateTipsManager>().getBestFor(_shown.itemData);
    // The place is that of the best piece, so this lookup has to follow getBestFor. The bag's
    // piece there only gives the quality for the name's colour; the cell and the name itself come
    // from _shown.
    const ItemData* inBag = the<BagManager>().getBagDataByPos(_shown.itemData->getPos());
    showItem(inBag ? *inBag : *_shown.itemData);
    the<EventManager>().dispatchEvent(EventName::GOOD_THING_EVENT, ItemIdEvent{_shown.itemData->getItemId()});
    slideIn();
    _isHelped = the<RoleManager>().getLevel() <= LastHelpedLevel;
    if (_isHelped) _notice->lasts(HelpSeconds, {this, &ItemHintModule::wearByItself});
    else _notice->lasts(ShownSeconds, {this, &ItemHintModule::onDismiss});
    _notice->onFrame({this, &ItemHintModule::showTime});
    // Sets the label at once, so the button isn't blank until the first frame. It needs the
    // countdown to be running already.
    showTime(0);
}

void ItemHintModule::showItem(const ItemData& named) {
    _cell->setItemData(_shown.itemData.get())->setBetterIcon(true)->touchable(false);
    const ItemConfig* cfg = the<BagManager>().getCfg(_shown.itemData->getItemId());
    // A piece without a quality is coloured as quality 1.
    int quality = GameUtil::getQuality(named).value_or(1);
    _name->set(GameUtil::getQualityRGBString(quality, 2) + (cfg ? cfg->name : ""));
}

void ItemHintModule::slideIn() {
    _panel->stopActions();
    _panel->pos(the<Scene>().size().width / 2 + PanelSize.width / 2, SideNotice::middle(PanelSize.height))->pin(1, .5f);
    // The panel covers twice its width, 310, in 155 / 800 or about 0.19 seconds.
    _panel->run(moveBy(PanelSize.width / SlideSpeed, {-2 * PanelSize.width, 0}));
}

void ItemHintModule::showTime(float) {
    // Rounded up, so 4.2 seconds left read 05 and 00 appears only at the very end. Players who
    // aren't helped see no number.
    std::string time = _isHelped ? format(" %02d", int(std::ceil(_notice->left()))) : "";
    _wear->text(L("itemHint_chuangdai") + time);
}

// What lies in that place now may be another piece than the one shown: then neither needs a hint any more. It may also
// be what he wore before he put the shown one on by hand.
void ItemHintModule::wearByItself() {
    auto& hints = the<ElevateTipsManager>();
    int pos = _shown.itemData->getPos(), bagType = _shown.bagType;
    ItemId shownKind = kind(), wornKind = shownKind;
    const ItemData* piece = the<BagManager>().getBagDataByPos(pos);
    // Worn only if it is still better than what he has on. If the place is empty or the piece no
    // longer better, just the shown kind leaves the queue.
    if (piece && the<BagManager>().isBetterEquip(*piece)) {
        wornKind = hints.getBetterThingsType(piece->getItemId());
        the<BagManager>().dressEquip(pos);
    }
    closeHint();
    hints.removeBetterEquip(wornKind, bagType);
    if (wornKind != shownKind) hints.removeBetterEquip(shownKind, bagType);
}

void ItemHintModule::onWear() {
    const ItemData& item = *_shown.itemData;
    // A tap wears the piece without asking whether it is still better, but only if it is still
    // there and is equipment. The hint goes away in either case.
    if (GameUtil::isStillThere(item) && ObjType::isEquip(item.getItemId())) the<BagManager>().dressEquip(item.getPos());
    onDismiss();
}

// The queue opens the next hint as soon as it hears of this, so this one has to be closed by then.
void ItemHintModule::onDismiss() {
    // Both values are taken while _shown still holds this hint's piece, as the next hint puts its
    // own there.
    ItemId shownKind = kind();
    int bagType = _shown.bagType;
    closeHint();
    the<ElevateTipsManager>().removeBetterEquip(shownKind, bagType);
}

void ItemHintModule::onCloseAll() {
    closeHint();
    // Closing by hand drops the whole queue, where onDismiss drops one kind and lets the next hint
    // come.
    the<ElevateTipsManager>().clearBetterEquips();
}

void ItemHintModule::onBetterItem(const ItemHintData& better) {
    if (!better.itemData) return;
    ItemId itemId = better.itemData->getItemId();
    // Only a piece of the same kind replaces the one on view, and the countdown runs on without a
    // restart. The event below goes out for other kinds as well.
    if (the<ElevateTipsManager>().getBetterThingsType(itemId) == kind()) {
        _shown = better;
        showItem(*better.itemData);
    }
    the<EventManager>().dispatchEvent(EventName::GOOD_THING_EVENT, ItemIdEvent{itemId});
}

void ItemHintModule::closeHint() {
    closeSelf();
    the<EventManager>().dispatchEvent(EventName::BUTTON_CLICK_EVENT, std::string("DressBeastEquipBtn"));
}

ItemId ItemHintModule::kind() const {
    return the<ElevateTipsManager>().getBetterThingsType(_shown.itemData->getItemId());
}

} // namespace zk
