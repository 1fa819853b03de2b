/*
 * Shows a grid of the player's items and hands the one he picks to a callback or, without one, to
 * an event. Loading takes over the ShowItemData, draws the frame and shows tab 1; changing the tab
 * removes the old grid and builds a new one. The items of a tab are gathered by itemsOf on first
 * use and kept until the next load or unload, so drawing and picking read the same list. A tap on
 * a cell and the select-index event both end in pick, which passes the item on and then closes the
 * window.
 */
#include "core/Language.h"
#include "engine/CheckBox.h"
#include "engine/ListView.h"
#include "events/Chat.h"
#include "events/Values.h"
#include "loaddata/Chat.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NpcTips.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/choice/TabRow.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/GameDef.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/item/BagManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size WindowSize{514, 378}, Panel{443, 283}, Tab{145, 51};
constexpr float RowHeight = 108, NameWidth = 100;
constexpr int Columns = 4, LeastPlaces = 12;
using Items = std::vector<Ref<ItemData>>;

// Takes lists and maps alike: where an element has a `second`, as a map entry does, that value is
// appended, otherwise the element itself.
template <class List> void append(Items& to, const List& from) {
    for (const auto& item : from) {
        if constexpr (requires { item.second; }) to.push_back(item.second);
        else to.push_back(item);
    }
}

Items wornItems() {
    auto& bag = the<BagManager>();
    Items items;
    append(items, bag.getEquips());
    // Filtered before the other two lists are added, so the slot test applies to what getEquips
    // gave and not to the kids' or growth equipment.
    std::erase_if(items, [&](const Ref<ItemData>& item) {
        int slot = bag.getEquipPos(item->getItemId());
        return slot == GameDef::SHOUHU || slot == GameDef::HEARTLOCK;
    });
    append(items, bag.getKidEquips());
    append(items, the<GrowthSystemManager>().getAllGrowthUpEquipWear());
    return items;
}

Items itemsInBag() {
    auto& bag = the<BagManager>();
    Items items, props;
    append(items, bag.getEquipsInBag());
    append(props, bag.getBagProps());
    // Props are gathered apart so that this test spares the equipment. A prop without a config, or
    // with a `knapsack` other than 1, is left out.
    std::erase_if(props, [&](const Ref<ItemData>& item) {
        const ItemConfig* cfg = bag.getItemCfg(item->getItemId());
        return !cfg || cfg->knapsack != 1;
    });
    append(items, props);
    append(items, bag.getGrowthEquipInBag());
    return items;
}

} // namespace

// The player chooses one of his items: to show it in the chat, or for whoever asked.
class ShowItemModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        addEvent(EventName::SHOW_ITEM_MODULE_SELECTINDEX, &ShowItemModule::onSelectIndex, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _data = loadData.as<ShowItemData>();
        _lists.clear();
        // showList returns at once when the tab is the current one. Without this reset, a second
        // load of the same module would keep the old number and draw no list.
        _tab = 0;
        _window =
            _root->add<Window>(WindowSize, "", WindowType::SpecialLevel)->onClose({this, &ShowItemModule::onClose});
        _window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Panel)->pos(0, -10);
        if (!_data.showAll) addTabs();
        // Needed when showAll leaves out the tabs. If selecting tab 1 has already called showList,
        // this call finds the tab unchanged and does nothing.
        showList(1);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &ShowItemModule::onClose});
    }

    void doUnLoad(const Data& loadData) override {
        // Lets go of the caller's callback and chosen item, which would otherwise be held until
        // the next load.
        _data = {};
        _lists.clear();
        _list = nullptr, _nobody = nullptr, _window = nullptr;
        UIModule::doUnLoad(loadData);
    }

private:
    void addTabs() {
        std::string worn = _data.dresName.empty() ? L("ShowItemModule_inRole") : _data.dresName;
        auto* tabs = _window->add<TabRow>(std::vector{worn, L("ShowItemModule_bag")}, Tab,
                                          Callback<void(int)>{this, &ShowItemModule::showList}, 22.f);
        tabs->select(1)->anchor(0, 0)->pos(-WindowSize.width / 2 + 24, WindowSize.height / 2 - 6);
    }

    // Each is as it was when it was first shown.
    const Items& itemsOf(int tab) {
        // Inserts an empty list when the tab has none yet. References into a std::map stay valid
        // when other tabs are added, so the result can be handed out by reference.
        auto [found, isNew] = _lists.try_emplace(tab);
        if (!isNew) return found->second;
        std::size_t index = std::size_t(tab - 1);
        // Lists given by the caller go first, tab by tab. With a single list given, tab 1 shows
        // it, while index 1 for tab 2 lies past the end and falls back to the bag.
        if (index < _data.itemDataList.size()) append(found->second, _data.itemDataList[index]);
        else found->second = tab == 1 ? wornItems() : itemsInBag();
        // Entries that are null or have the id 0 go, so fill can use its item without testing it.
        std::erase_if(found->second, [](const Ref<ItemData>& item) { return !item || !item->getItemId(); });
        return found->second;
    }

    void showList(int tab) {
        // Stores the new tab and compares the old one in the same step; fill and onSelectIndex
        // read `_tab` afterwards.
        if (tab == std::exchange(_tab, tab)) return;
        // The member is nulled along with the removal. If the new tab turns out empty,
        // onSelectIndex then finds no list and does nothing.
        if (_list) std::exchange(_list, nullptr)->remove();
        if (_nobody) std::exchange(_nobody, nullptr)->remove();
        const Items& items = itemsOf(tab);
        if (items.empty()) {
            std::string tips = _data.npcTips.empty() ? L("ShowItemModule_noEquip") : _data.npcTips;
            _nobody = _window->add<NpcTips>(tips, NpcTipsOptions{.scale = .8f, .lableSize = 22})->pos(0, -10);
            return;
        }
        // Rounds up to whole rows and fills at least three: 13 items give (13 + 3) / 4 * 4 = 16
        // places, while 5 give 8, which is raised to 12.
        int places = std::max(LeastPlaces, (int(items.size()) + Columns - 1) / Columns * Columns);
        _list = _window->add<ListView>(Size{Panel.width - 8, Panel.height - 12}, RowHeight)->pos(0, -10);
        _list->columns(Columns)->delayCreate();
        _list->rows({this, [places] { return places; }}, {this, &ShowItemModule::fill});
    }

    void fill(ListRow& row) {
        row.removeChildren();
        auto* cell = row.add<ItemCell>()->setBgShowAlways(true)->clear();
        cell->pos((row.width() - ItemCell::WIDTH) / 2, 28);
        const Items& items = itemsOf(_tab);
        // Places count from 1. With 5 items, places 6 to 12 end here and keep their empty cell.
        if (std::size_t(row.index()) > items.size()) return;
        const Ref<ItemData>& item = items[std::size_t(row.index() - 1)];
        cell->setItemData(item.get())->showSelectIcon();
        cell->setClickFunction({this, [this](const Ref<ItemData>& picked, ItemCell*) { pick(picked); }});
        const Ref<ItemData>& chosen = _data.selectItemData;
        // Compared by bag and position instead of by id, so that of two items of the same kind
        // just the chosen one is marked.
        if (chosen && chosen->getBagType() == item->getBagType() && chosen->getPos() == item->getPos())
            cell->updateSelectIconFlag(true);
        const ItemConfig* cfg = the<BagManager>().getCfg(item->getItemId());
        // An item without a config still shows its cell and can be picked, but gets no name and
        // isn't passed to `map`.
        if (!cfg) return;
        // The item's own quality comes first, then that of the config, and 1 where the config says
        // 0.
        int quality = GameUtil::getQuality(*item).value_or(cfg->quality ? cfg->quality : 1);
        std::string name = the<BagManager>().getItemName(*cfg, *item);
        // The width of the ellipsis is taken off before cutting, so that the shortened name still
        // fits into NameWidth together with it.
        if (textWidth(name, 18) > NameWidth) name = textByWidth(name, NameWidth - textWidth("…", 18), 18) + "…";
        auto* label = row.add<Label>(name, 18, GameUtil::getQualityRGB(quality, 2))->pos(row.width() / 2, 14);
        // Comes last, so that what the caller changes on the cell or label isn't overwritten here.
        _data.map(item, *cell, *label);
    }

    void onSelectIndex(const IndexEvent& event) {
        const Items& items = itemsOf(_tab);
        // The event is ignored while there is no list, or while its row is absent or still new.
        // The test against the item count then keeps out places that hold just an empty cell.
        bool isFilled = _list && _list->row(event.index) && !_list->row(event.index)->isNew();
        if (isFilled && std::size_t(event.index) <= items.size()) pick(items[std::size_t(event.index - 1)]);
    }

    // Takes its own reference, because the callback or onClose may lead to doUnLoad, which clears
    // the list the item came from.
    void pick(Ref<ItemData> item) {
        if (_data.callBack) _data.callBack(item);
        else the<EventManager>().dispatchEvent(EventName::SHOW_ITEM_SELECT_ITEM, *item->getItemData());
        onClose();
    }

    ShowItemData _data;
    std::map<int, Items> _lists; // by tab
    int _tab = 0;
    Ref<Window> _window;
    Ref<ListView> _list;
    Ref<Node> _nobody;
};
ZK_MODULE(ShowItemModule)

} // namespace zk
