#include "module/modules/BagModule/ItemQuickUseModule.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "events/Bag.h"
#include "module/ModuleManager.h"
#include "module/common/choice/SetNumbBar.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/SideNotice.h"
#include "module/common/window/Window.h"
#include "module/manager/ByItself.h"
#include "module/manager/ItemUse.h"
#include "module/util/GameUtil.h"
#include "module/util/UIUtil.h"
#include "protocol/ObjType.h"
#include "state/copy/CopyRuneTowerManager.h"
#include "state/growth/DrugManager.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/item/BagManager.h"
#include "state/item/ElevateTipsManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(ItemQuickUseModule)
ZK_COMES_AS(Hint)

namespace {

constexpr Size PanelSize{275, 222};
constexpr float SlideSpeed = 1400; // its width a second
constexpr float CellBottom = 21, NameY = 7, CountY = -29, ButtonY = -77;
constexpr int ShownSeconds = 15;
constexpr ItemId HangupCards[] = {0x20710004, 0x2071000D, 0x2071000E, 0x2071000F};

// How many pieces of the pile are of use now.
int usefulCount(const ItemData& item) {
    ItemId id = item.getItemId();
    int count = item.getCount();
    if (ObjType::isGrowQualityDan(id)) count = the<GrowthSystemManager>().getCanUseQualityDanNum(id);
    else if (ObjType::isGrowDan(id)) count = the<GrowthSystemManager>().getCanUseGrowthDanNun(id);
    else if (ObjType::isDanDrug(id)) count = the<DrugManager>().getUseNum(id);
    else if (the<CopyRuneTowerManager>().isRubblesBox(id)) count = 1;
    return std::max(1, std::min(count, item.getCount()));
}

} // namespace

void ItemQuickUseModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&ItemQuickUseModule::onDressed, isRegister);
    registerCmd(&ItemQuickUseModule::onRunes, isRegister);
    addEvent(EventName::GET_QUICKUSE_ITEM, &ItemQuickUseModule::onMore, isRegister);
    addEvent(EventName::BETTER_EQUIP_GETTED, &ItemQuickUseModule::onBetterItem, isRegister);
    addEvent(EventName::ITEM_QUICK_USE_MODULE_ON_BASE_BTN, &ItemQuickUseModule::onUse, isRegister);
}

void ItemQuickUseModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _item = _queued = loadData.as<ItemQuickUseData>().itemData;
    if (!_item || the<ElevateTipsManager>().isLate()) return closeSelf();
    createPanel();
}

void ItemQuickUseModule::createPanel() {
    auto* panel = _root->add<Window>(PanelSize, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true});
    panel->add<Button>("#common2plist/cm_but_xiaoguanbi_normal.png")
        ->pos(PanelSize.width / 2 - 8, PanelSize.height / 2 - 8)
        ->onTap({this, &ItemQuickUseModule::onClose});
    _cell = panel->add<ItemCell>(_item.get())->pos(-ItemCell::WIDTH / 2, CellBottom)->touchable(false);
    _name = panel->add<RichText>("", 18.f)->anchor(.5f, .5f)->pos(0, NameY);
    showName();
    const ItemConfig* cfg = the<BagManager>().getCfg(_item->getItemId());
    int most = usefulCount(*_item);
    _count = panel->add<SetNumbBar>(SetNumbOptions{.maxCount = most, .initCount = cfg && cfg->quickUse > 0 ? most : 1})
                 ->pos(0, CountY);
    panel->add<Button>(UIUtil::YELLOW, L("itemQuick_use"), 20.f)
        ->size(120, 42)
        ->pos(0, ButtonY)
        ->onTap({this, &ItemQuickUseModule::onUse});
    panel->add<SideNotice>()->lasts(ShownSeconds, {this, &ItemQuickUseModule::onClose});
    Point rest = SideNotice::place(PanelSize);
    panel->pos(the<Scene>().size().width / 2 + PanelSize.width / 2, rest.y)->pin(1, .5f);
    panel->run(moveTo(PanelSize.width / SlideSpeed, rest));
}

void ItemQuickUseModule::showName() {
    const ItemConfig* cfg = the<BagManager>().getCfg(_item->getItemId());
    _name->set(cfg ? GameUtil::getQualityRGBString(cfg->quality, 2) + cfg->name : "");
}

// A box of runes keeps its notice until they come.
void ItemQuickUseModule::onUse() {
    ItemId itemId = _item->getItemId();
    int pos = _item->getPos(), count = int(_count->count());
    if (!GameUtil::isStillThere(*_item)) return onClose();
    if (std::ranges::count(HangupCards, itemId)) GameUtil::useGuajika(pos, count);
    else GameUtil::checkAndUseItem(pos, count);
    if (!the<CopyRuneTowerManager>().isRubblesBox(itemId)) onClose();
}

// The queue opens the next notice as soon as it hears of this, so this one has to be closed by then.
void ItemQuickUseModule::onClose() {
    Ref<ItemData> done = _queued;
    closeSelf();
    the<ElevateTipsManager>().removeQuickUserItem(*done);
}

void ItemQuickUseModule::onMore() {
    if (ItemData* pile = the<BagManager>().getBagDataByPos(_item->getPos())) _item = pile;
    _cell->setItemData(_item.get())->touchable(false);
    int most = usefulCount(*_item);
    _count->setMaxCount(most)->setCurCount(most);
}

void ItemQuickUseModule::onBetterItem(const ItemHintData& better) {
    if (!better.itemData ||
        ObjType::getSecondType(better.itemData->getItemId()) != ObjType::getSecondType(_item->getItemId()))
        return;
    _item = better.itemData;
    _cell->setItemData(_item.get())->setBetterIcon(true)->touchable(false);
    showName();
}

void ItemQuickUseModule::onDressed(const GCDressEquipRsp&) {
    if (the<BagManager>().getBagDataByPos(_item->getPos())) return;
    the<ElevateTipsManager>().removeBetterEquip(ObjType::getSecondType(_item->getItemId()));
    onClose();
}

void ItemQuickUseModule::onRunes(const GCRubbleObtainNotify& gained) {
    the<ModuleManager>().open(ShowGetRubblePopData{gained.newRubbleList});
    onClose();
}

} // namespace zk
