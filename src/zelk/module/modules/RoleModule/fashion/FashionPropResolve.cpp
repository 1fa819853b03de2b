/*
 * Shows the bag's fashions of one type in a grid, adds up the essence of those marked and asks the
 * server to resolve them. doLoad gathers the items, taps go through mark, and update brings total,
 * tick and grid onto the screen. resolve empties the slots of the items it sends, without moving
 * the others, and a little later dispatches the event on which FashionProcessor redraws its page.
 */
#include "core/HeartBeat.h"
#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "core/Spending.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "events/Growth.h"
#include "loaddata/Role.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/Window.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Player.h"
#include "state/growth/FashionManager.h"

#include <algorithm>

namespace zk {

ZK_SPENDS(CGItemResolveReq, GCItemChangeNotify)

using namespace Palette;

// Fashions that lie in the bag, of which the player marks those that he doesn't need and turns them into essence.
class FashionPropResolve : public UIModule {
public:
    void dispose() override;

protected:
    void build() override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    struct Item {
        Ref<ItemData> data;
        bool isMarked = false;
    };
    int slots() const;
    void fillSlot(ListRow& row);
    void mark(Item& item, bool to);
    void onSlot(ListRow& row, Point);
    void onAll();
    void resolve();
    void update();

    Window* _window = nullptr;
    Label* _essence = nullptr;
    Sprite* _tick = nullptr;
    ListView* _list = nullptr;
    std::vector<Item> _items; // in the order of their slots; without data once they are gone
    std::int64_t _countNum = 0;
    bool _isAllClick = false;
};

ZK_MODULE(FashionPropResolve)

namespace {

constexpr Size Frame{620, 434}, Grid{552, 196};
constexpr int Columns = 6, FewestSlots = 12;
constexpr float Cell = 92;
constexpr std::string_view ResolvedTimer = "updateElite_delayUpdate";
constexpr double ResolvedAfter = .6;

// Counts the first entry of resolveItem, times the size of the stack: 10 essence each and a stack
// of 3 make 30. An item without a config or without such an entry is worth 0.
std::int64_t essenceOf(const ItemData& item) {
    const ItemConfig* cfg = the<BagManager>().getCfg(item.getItemId());
    return cfg && !cfg->resolveItem.empty() ? cfg->resolveItem.front().count * item.getCount() : 0;
}

} // namespace

void FashionPropResolve::build() {
    auto* window = _window =
        _root->add<Window>(Frame, "", WindowType::SecondLevel)->onClose({this, &FashionPropResolve::onClose});
    window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{Grid.width + 16, Grid.height + 12})->pos(0, 48);
    _list = window->add<ListView>(Grid, Cell)->columns(Columns)->anchor(.5f, .5f);
    _list->pos(0, 48);
    _list->rows({this, &FashionPropResolve::slots}, {this, &FashionPropResolve::fillSlot});
    _list->onRowTap({this, &FashionPropResolve::onSlot});
    window->add<Label>("获得精华:", 20, COLOR_NEW_6)->anchor(0, .5f)->pos(-276, -84);
    _essence = window->add<Label>("0", 20, COLOR_Q_3)->anchor(0, .5f);
    _essence->pos(-180, -84);
    auto* all = window->add<Button>("#common2plist/tongyong_gouxuankuang.png")
                    ->countsOnce()
                    ->onTap({this, &FashionPropResolve::onAll});
    all->pos(206, -84);
    _tick = all->add<Sprite>("#common2plist/tongyong_gouxuan.png");
    _tick->pos(all->width() / 2, all->height() / 2);
    window->add<Label>("全选", 20, COLOR_NEW_5)->anchor(0, .5f)->pos(228, -84);
    window->add<Button>(UIUtil::YELLOW_FLOWER, "开始分解")
        ->size(170, 58)
        ->pos(0, -136)
        ->onTap({this, &FashionPropResolve::resolve});
    window->add<Label>(L("fashionEliteTips"), 16, COLOR_Q_2)->pos(0, -186);
}

void FashionPropResolve::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    // The caller must pass FashionPropData; its style decides both the title and which items are
    // listed.
    FashionType style = loadData.as<FashionPropData>().style;
    _window->setTitle(style == FashionType::Clothes ? "衣服分解" : "武器分解");
    _items.clear();
    // The item's id doubles as the key of its fashion config. Items without such a config, or of
    // the other type, are left out.
    for (ItemData* item : the<BagManager>().getFashionInBag())
        if (const FashionConfig* cfg = the<FashionManager>().getFashionCfg(int(item->getItemId()));
            cfg && cfg->type == int(style))
            _items.push_back({item});
    // The new items come unmarked, so total and tick start over with them. The list is reloaded
    // after _items is filled, since slots depends on its size.
    _countNum = 0;
    _isAllClick = false;
    update();
    _list->reload();
    the<UIManager>().addUIShowEffect(_root.get(), {this, &FashionPropResolve::onClose});
}

void FashionPropResolve::doUnLoad(const Data& loadData) {
    // Calls off an event that still waits for its delay; dispose does the same.
    the<SchedulerCaller>().removeCaller(ResolvedTimer);
    UIModule::doUnLoad(loadData);
}

void FashionPropResolve::dispose() {
    the<SchedulerCaller>().removeCaller(ResolvedTimer);
    UIModule::dispose();
}

int FashionPropResolve::slots() const {
    // Rounds up to whole rows of six, with two rows at least: 13 items give 18 slots, while 0 to
    // 12 items give 12.
    return std::max(FewestSlots, (int(_items.size()) + Columns - 1) / Columns * Columns);
}

// One that has never been activated says so, lest it is melted unawares.
void FashionPropResolve::fillSlot(ListRow& row) {
    // Rows count from 1, places in _items from 0.
    std::size_t place = std::size_t(row.index()) - 1;
    // A row may be filled again after a refresh, so the cell and tick of the last time have to go
    // first.
    row.removeChildren();
    auto* cell = row.add<ItemCell>()->setBg("#common2plist/beibao_pinzhi_bai.png");
    cell->pos((Cell - ItemCell::WIDTH) / 2, (Cell - ItemCell::WIDTH) / 2)->touchable(false);
    // Null both for the padding behind the last item and for a slot whose item has been resolved;
    // either is drawn as an empty cell.
    const Item* item = place < _items.size() && _items[place].data ? &_items[place] : nullptr;
    cell->setItemData(item ? item->data.get() : nullptr);
    if (!item) return;
    if (!the<FashionManager>().checkSkinState(int(item->data->getItemId())).has()) cell->showLeftTopTips("未激活");
    if (item->isMarked) row.add<Sprite>("image/shizhuang_gouxuan.png")->pos(Cell / 2, Cell / 2)->z(10);
}

void FashionPropResolve::mark(Item& item, bool to) {
    // Leaving early when nothing changes keeps an item's essence from being added or taken off
    // twice.
    if (!item.data || item.isMarked == to) return;
    item.isMarked = to;
    _countNum += to ? essenceOf(*item.data) : -essenceOf(*item.data);
}

void FashionPropResolve::onSlot(ListRow& row, Point) {
    // The index counts from 1, so an index equal to the size is still the last item; what lies
    // beyond is padding.
    if (row.index() > int(_items.size())) return;
    Item& item = _items[std::size_t(row.index()) - 1];
    mark(item, !item.isMarked);
    update();
}

void FashionPropResolve::onAll() {
    _isAllClick = !_isAllClick;
    // Ticking starts from zero, so items marked by hand before aren't counted twice: with 30
    // already marked and another item of 20, the total goes to 0 and then to 50. Unticking lets
    // mark take each marked item off instead.
    if (_isAllClick) {
        _countNum = 0;
        for (Item& item : _items) item.isMarked = false;
    }
    for (Item& item : _items) mark(item, _isAllClick);
    update();
}

void FashionPropResolve::update() {
    _essence->text(std::to_string(_countNum));
    _tick->visible(_isAllClick);
    _list->refresh();
}

void FashionPropResolve::resolve() {
    if (std::ranges::none_of(_items, &Item::isMarked)) return the<TipsWordManager>().showWord("请先选择要分解的时装");
    if (the<HeartBeat>().refuses()) return; // they stay where they are
    CGItemResolveReq all;
    // Each marked item loses its mark and its data in one go, but its entry stays, so the others
    // keep their slots. The Ref that std::exchange returns holds the item until its position has
    // been read.
    for (Item& item : _items)
        if (std::exchange(item.isMarked, false)) all.itemMap[std::exchange(item.data, {})->getPos()] = 1;
    request(all);
    _list->refresh();
    auto tell = [] { the<EventManager>().dispatchEvent(EventName::FASHION_DECOMPOSITION); };
    auto& timers = the<SchedulerCaller>();
    // Resolving again before the .6 seconds are over adds no second timer; the one already running
    // tells of both.
    if (!timers.hasCaller(ResolvedTimer)) timers.addCaller(ResolvedTimer, {this, tell}, 1, ResolvedAfter);
}

} // namespace zk
