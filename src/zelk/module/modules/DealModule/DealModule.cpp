/*
 * Shows the player's own side of a deal: a bag list of what can still be offered beside a DealCell
 * with what has been put in. The offer itself lives in DealManager; taps here open the selection
 * window or call the manager. The deal and money events then lead to updateData, which rebuilds
 * both halves from the managers, so nothing is adjusted in place. doLoad relies on the nodes made
 * by build, and whatever it lends or locks is given back in doUnLoad.
 */
#include "module/modules/DealModule/DealModule.h"

#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "events/Role.h"
#include "events/Shop.h"
#include "events/World.h"
#include "loaddata/Deal.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/TitleInMiddle.h"
#include "module/manager/AlertManager.h"
#include "module/manager/DealManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/DealModule/DealCell.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(DealModule)

using namespace Palette;

namespace {

constexpr auto Paper = "#common2plist/tongyong_toudi1.png";
constexpr Size WindowSize{1050, 626}, Bag{560, 340}, Money{560, 48}, MoneyBar{177, 35}, Answer{230, 58};
constexpr float BagX = -188, BagY = 16, HeadY = 210, MoneyY = -182, AnswerY = -244, CellX = 264, CellY = -23;
constexpr int Columns = 4, LeastCells = 16;
constexpr float CellStep = 108, NameWidth = 100, NameSize = 20;

// The dots count towards the limit: if they are 15 wide, a name wider than 100 is cut to 85 before
// they are added.
std::string shortName(const std::string& name) {
    if (GameUtil::getStringWidth(name, NameSize) <= NameWidth) return name;
    float rest = NameWidth - GameUtil::getStringWidth("...", NameSize);
    return GameUtil::getStringByWidth(name, rest, NameSize) + "...";
}

} // namespace

// ---- the window

void DealModule::build() {
    // Closing the window takes the same path as the cancel button, so it asks before the deal is
    // dropped.
    auto* window = _root->add<Window>(WindowSize, "word/jiaoyi_zi_jiaoyi.png", WindowType::FirstLevel, TitleInMiddle)
                       ->onClose({this, &DealModule::onCancel});
    addClock(window);
    addBag(window);
    window->add<Button>(UIUtil::BLUE, L("Deal_quXiaoJiaoYi"))
        ->size(Answer)
        ->pos(BagX - 130, AnswerY)
        ->onTap({this, &DealModule::onCancel});
    window->add<Button>(UIUtil::YELLOW_FLOWER, L("Deal_zenBeiWanBi"))
        ->size(Answer)
        ->pos(BagX + 130, AnswerY)
        ->onTap({this, &DealModule::onPrepare});

    _cell = window->add<DealCell>(false)->pos(CellX, CellY);
    // The isOut flag marks an item that is already in the offer; fillCell opens the same selection
    // without it for things still in the bag.
    auto choose = [](const ItemRecord& item) {
        the<ModuleManager>().open(DealSelectData{.pos = item.pos, .count = item.count, .isOut = true});
    };
    _cell->onChange({this, choose})->onRemove({this, [](const ItemRecord& item) {
                                                   the<DealManager>().removeItem(item.pos);
                                               }});
    // No check for free gold here, unlike the bar under the bag: a player who has put in all 500
    // of his 500 must still be able to change the sum.
    _cell->onMoney({this, &DealModule::chooseGold});
}

void DealModule::addClock(Node* window) {
    window->add<Label>(L("Deal_woDeBeiBao"), 20, COLOR_NEW_6)->anchor(0, .5f)->pos(BagX - 272, HeadY);
    auto* strip = window->add<Sprite>("image/jingjichang_cishudi.png")->pos(BagX + 80, HeadY);
    float y = strip->height() / 2, middle = strip->width() / 2;
    _status = strip->add<Label>(L("Deal_duiFangZengZai"), 18, COLOR_NEW_12)->anchor(1, .5f)->pos(middle, y);
    _time = strip->add<Label>("", 20, COLOR_NEW_10)->pos(middle + 32, y);
    strip->add<Label>(L("Deal_miaoHouGuangBi"), 18, COLOR_NEW_12)->anchor(0, .5f)->pos(middle + 58, y);
}

void DealModule::addBag(Node* window) {
    window->add<Sprite9>(Paper, Bag)->pos(BagX, BagY);
    _list = window->add<ListView>(Size{Bag.width - 20, Bag.height - 16}, CellStep)->columns(Columns);
    _list->anchor(.5f, .5f)->pos(BagX, BagY);
    auto* strip = window->add<Sprite9>(Paper, Money)->pos(BagX, MoneyY);
    auto* bar = strip->add<Sprite9>("#common2plist/tongyong_xianshikuang.png", MoneyBar);
    bar->anchor(0, .5f)->pos(12, Money.height / 2);
    bar->add<Sprite>(GameUtil::getPropIcon(RoleProp::gold))->size(30, 30)->pos(20, MoneyBar.height / 2);
    bar->onTap({this, [this] {
                    if (freeGold() > 0) chooseGold();
                    else the<TipsWordManager>().showKey("Deal_ziYuanWeiLing");
                }});
    _money = bar->add<Label>("", 20, COLOR_NEW_5);
    _money->pos(MoneyBar.width / 2 + 12, MoneyBar.height / 2);
}

void DealModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::LOCAL_DEAL_UPDATA, &DealModule::updateData, isRegister);
    addEvent(EventName::UPDATE_MONEY_SHOW, &DealModule::updateData, isRegister);
}

void DealModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    // DealManager writes to these two labels from now on, which is why doUnLoad has to take them
    // back with nullptr before the window goes.
    the<DealManager>().setPrepareText(_status);
    the<DealManager>().setTimeText(_time);
    // Fills whole rows and adds one more, with at least 16 cells counted: 0, 16 and 17 entries all
    // give 20 cells, and 20 entries give 24. The list needs this before updateData shows it.
    _list->rows({this, [this] { return (std::max(int(_entries.size()), LeastCells) / Columns + 1) * Columns; }},
                {this, &DealModule::fillCell});
    updateData();
    the<UIManager>().addUIShowEffect(_root.get(), {this, [] {}});
    lockWorld(true);
}

void DealModule::doUnLoad(const Data& loadData) {
    the<DealManager>().setPrepareText(nullptr);
    the<DealManager>().setTimeText(nullptr);
    // Undoes the lock from doLoad. Both calls go through lockWorld and so carry the same key;
    // leaving this out would leave the world locked after the window has closed.
    lockWorld(false);
    UIModule::doUnLoad(loadData);
}

void DealModule::lockWorld(bool state) {
    the<EventManager>().dispatchEvent(EventName::SCENE_LOCK_WORLD, LockWorldEvent{"deal_lock_world", state});
}

// ---- what it shows

// All that he may give away, and hasn't put in yet.
std::vector<DealModule::Entry> DealModule::getDealItems() {
    std::vector<Entry> entries;
    for (const auto& [pos, item] : the<BagManager>().getBagItems()) {
        // What is put in stays in the bag for now, so it is taken off by position: a stack of 10
        // with 4 offered is listed as 6, and one offered in full drops out of the list.
        int free = item->getCount();
        for (const auto& put : the<DealManager>().getLocalDealItems())
            if (put.itemPos == pos) free -= put.count;
        if (item->getBind() && free > 0) entries.push_back({pos, free, item});
    }
    return entries;
}

void DealModule::updateData() {
    auto& deals = the<DealManager>();
    // The entries must be fresh before the list is shown, because fillCell reads them by index.
    _entries = getDealItems();
    _list->show();
    const auto& dealer = deals.getDealer();
    std::int64_t gold = deals.getLocalDealMoney(RoleProp::gold);
    _cell->setItemDataList(deals.packItemDataList(true));
    _cell->setTargetName(dealer && !dealer->name.empty() ? dealer->name : L("Deal_meiYouJiaoYiZhe"));
    // With no gold put in, the bar shows a prompt in place of a zero.
    _cell->setMoneyNum(gold > 0 ? std::to_string(gold) : L("Deal_fangRuYuanBao"), RoleProp::gold);
    _money->text(std::to_string(freeGold()));
}

std::int64_t DealModule::freeGold() {
    std::int64_t put = the<DealManager>().getLocalDealMoney(RoleProp::gold);
    // Owning 500 with 200 put in leaves 300. If the balance falls to 100 meanwhile, the result is
    // 0 and not -100.
    return std::max<std::int64_t>(0, subClamped(the<RoleManager>().getProp(RoleProp::gold), put));
}

// Called for every cell, filled or not, and possibly for a row that showed another entry before,
// so it starts by clearing what that one left.
void DealModule::fillCell(ListRow& row) {
    row.removeChildren();
    // Row indices start at 1, entries at 0.
    std::size_t index = std::size_t(row.index() - 1);
    auto* cell = row.add<ItemCell>()->anchor(.5f, 1);
    cell->clear()->pos(row.width() / 2, CellStep - 2);
    // Drops the former entry's handler. This has to happen before the return below, or an empty
    // cell would still open the old item.
    row.onTap({});
    if (index >= _entries.size()) return;
    const Entry& entry = _entries[index];
    // Captures the position by value, as updateData replaces _entries and a reference to the entry
    // would then dangle.
    auto choose = [pos = entry.bagPos] { the<ModuleManager>().open(DealSelectData{.pos = pos}); };
    cell->setItemData(entry.itemData.get())->setCount(entry.count);
    cell->setClickFunction({this, choose});
    row.onTap({this, choose});
    const ItemConfig* cfg = the<BagManager>().getCfg(entry.itemData->getItemId());
    if (cfg)
        row.add<Label>(shortName(cfg->name), NameSize, GameUtil::getQualityRGB(cfg->quality, 2))
            ->pos(row.width() / 2, 14);
}

// ---- what he does

void DealModule::chooseGold() {
    std::int64_t put = the<DealManager>().getLocalDealMoney(RoleProp::gold);
    // Opens with the sum already put in, or with 1 if there is none yet.
    the<ModuleManager>().open(DealSelectData{.itemType = RoleProp::gold, .count = std::max<std::int64_t>(1, put)});
}

// Readiness is reported first, then this window makes way for the confirming one.
void DealModule::onPrepare() {
    the<DealManager>().sendReady();
    onClose();
    the<ModuleManager>().open("DealSure");
}

void DealModule::onCancel() {
    const auto& dealer = the<DealManager>().getDealer();
    the<AlertManager>().showAlert(
        {.alertType = AlertType::DEAL_CANCEL_TIPS,
         .content = L("Deal_quxiaoYuJiaoYi", dealer ? dealer->name : L("Deal_meiYouJiaoYiZhe")),
         .finishHandler =
             [](AlertMode answer) {
                 // Only a clear yes cancels the deal; after any other answer it goes on. The
                 // handler captures nothing, so it doesn't depend on this window still being
                 // there.
                 if (answer == AlertMode::YES) the<DealManager>().cancelDeal();
             },
         .clickMaskHandler = [] {}});
}

} // namespace zk
