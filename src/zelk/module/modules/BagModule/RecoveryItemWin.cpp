/*
 * Sells a whole batch of bag items at once, and offers to do so when the bag is full. findSales
 * collects what may go; the window keeps that in _sales, shows a cell for each place and lets a
 * tap take one out before the rest is sent off. FullBagOpener uses the same findSales to decide
 * whether opening the window is worthwhile, so both agree on what can be sold.
 */
#include "module/modules/BagModule/RecoveryItemWin.h"

#include "base/Clock.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/NpcTips.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/Busy.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/Bag.h"
#include "protocol/RoleProp.h"
#include "state/activity/OpenActivityManager.h"
#include "state/shop/VipManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(RecoveryItemWin)

namespace {

constexpr Size WindowSize{745, 450}, List{700, 296};
constexpr int InRow = 8;
constexpr float CellX = 87, CellY = 79;
constexpr std::string_view CellTimer = "RecoveryItemWin_delayInitItemNode";

} // namespace

void RecoveryItemWin::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &RecoveryItemWin::onClose});
    auto* window = _root->add<Window>(WindowSize, "一键出售", WindowType::SecondLevel);
    window->onClose({this, &RecoveryItemWin::onClose});
    _sales = findSales();
    window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{List.width + 8, List.height + 12})->pos(0, 12);
    addCells(window);
    window->add<Sprite>(GameUtil::getPropIcon(RoleProp::tael))->size(30, 30)->pos(-330, -172);
    window->add<Label>("出售:", 20, Palette::COLOR_NEW_6)->anchor(0, .5f)->pos(-308, -172);
    _total = window->add<Label>("", 20, Palette::COLOR_NEW_5);
    _total->anchor(0, .5f)->pos(-250, -172);
    window->add<Button>(UIUtil::YELLOW_FLOWER, "确认出售")
        ->size(160, 54)
        ->pos(260, -172)
        ->onTap({this, &RecoveryItemWin::onSeal});
    // Without a cell this serves to write the first total.
    takeOut(0, nullptr);
}

void RecoveryItemWin::doUnLoad(const Data& loadData) {
    // Cells still waiting to be built refer to _sales and _holders, so the queue is cleared before
    // the maps are.
    the<UIManager>().clearDelayUpdateData(CellTimer);
    _sales.clear();
    _holders.clear();
    UIModule::doUnLoad(loadData);
}

// 2 asks for a VIP level; larger numbers are activities that want the item while they run.
bool RecoveryItemWin::mayBeSold(const ItemConfig& cfg) {
    constexpr int ForVip = 2;
    // Every condition must hold, and an empty list means the item isn't offered here. With {1, 2}
    // the 1 passes by itself and the 2 needs VIP level 1; a number above 2 blocks the sale while
    // its activity is open.
    return !cfg.sellQuick.empty() && std::ranges::all_of(cfg.sellQuick, [](int condition) {
        if (condition == ForVip) return the<VipManager>().getVipLevel() >= 1;
        return condition < ForVip || !the<OpenActivityManager>().isOpenPage(condition);
    });
}

std::map<int, BagManager::Sale> RecoveryItemWin::findSales() {
    auto sales = the<BagManager>().getBagOnkeyRecycleMap();
    std::erase_if(sales, [](const auto& sale) { return !mayBeSold(*sale.second.cfg); });
    return sales;
}

void RecoveryItemWin::addCells(Node* window) {
    if (_sales.empty()) {
        window->add<NpcTips>("暂无可出售的物品哦！")->scale(.8f)->pos(-60, 10);
        return;
    }
    auto* list = window->add<ListView>(List, CellY)->columns(InRow)->anchor(.5f, .5f)->pos(0, 12);
    for (const auto& [pos, sale] : _sales) {
        Ref<Node> holder = new Node;
        list->append(holder.get(), {CellX, CellY});
        // The empty holder reserves the cell's spot in the list, so the order and the scroll
        // length are right from the start, while the costlier cells are filled in one by one
        // through the delayed queue.
        _holders[pos] = holder;
        the<UIManager>().pushDelayUpdateData<int>(CellTimer, {this, &RecoveryItemWin::addCell}, pos, .04);
    }
    list->toStart();
}

void RecoveryItemWin::addCell(const int& pos) {
    auto sale = _sales.find(pos);
    // A place that is no longer for sale keeps its empty holder.
    if (sale == _sales.end()) return;
    auto* cell = _holders[pos]->add<ItemCell>(sale->second.itemData.get())->pos(5, 1);
    cell->setClickFunction({this, [this, pos](const Ref<ItemData>&, ItemCell* tapped) { takeOut(pos, tapped); }});
}

void RecoveryItemWin::takeOut(int pos, ItemCell* cell) {
    _sales.erase(pos);
    if (cell) cell->clear();
    // Summed afresh from what is left, so the total always matches _sales. The cell is only
    // cleared and its holder stays, so the others don't shift under the player's finger.
    std::int64_t money = 0;
    for (const auto& [place, sale] : _sales) money += sale.money;
    _total->text(std::to_string(money));
}

void RecoveryItemWin::onSeal() {
    if (_sales.empty()) return the<TipsWordManager>().showWord("请选择出售道具");
    CGRecycleReq sold;
    for (const auto& [pos, sale] : _sales) { // nothing else that has come to lie there
        // Places can be refilled while the window is open, so the item's own id is compared with
        // the one remembered; a mismatch or an empty place is left out.
        const ItemData* there = the<BagManager>().getBagDataByPos(pos);
        if (there && there->getSId() == sale.itemData->getSId()) sold.itemList.push_back(pos);
    }
    request(sold);
    onClose();
}

// It comes by itself once the bag has no place left for what the player is to get, and holds what he can't use.
// While it stays full he is asked again now and then: what he is owed may be what his task needs.
class FullBagOpener : public BaseManager {
public:
    void clear() override {
        the<SchedulerCaller>().removeCaller(Timer);
        _nextTime = 0;
    }
    void dispose() override {
        clear();
        BaseManager::dispose();
    }

protected:
    void registerAll(bool isRegister) override { registerCmd(&FullBagOpener::onItems, isRegister); }

private:
    static constexpr std::string_view Timer = "FullBagOpener.look";
    static constexpr double Soon = 1, Again = 150;

    void onItems(const GCItemChangeNotify&) { lookIn(Soon); }
    void lookIn(double seconds) { the<SchedulerCaller>().addCaller(Timer, {this, &FullBagOpener::look}, 1, seconds); }
    void look() {
        // Once there is room again the wait is dropped, so the next time the bag fills the window
        // can come without delay.
        if (!the<BagManager>().isBagFull()) return void(_nextTime = 0);
        // No new look is planned here; the next item change brings one.
        if (RecoveryItemWin::findSales().empty()) return;
        double now = the<Clock>().running();
        // Opened at 1000, the window may return at 1150. An item change at 1060 leads to a look at
        // 1061, which puts itself off for the remaining 89 seconds.
        if (now < _nextTime) return lookIn(_nextTime - now);
        if (!isPlayerFree()) return lookIn(Soon);
        _nextTime = now + Again;
        // Planned before opening, so a bag that stays full is looked at again even if no item
        // changes.
        lookIn(Again);
        the<ModuleManager>().open("RecoveryItem");
    }

    double _nextTime = 0;
};
ZK_MANAGER(FullBagOpener)

} // namespace zk
