/*
 * Shows the player's seeds in a grid, lets him mark one and hands its id on for planting.
 * takeSeeds fetches the list at the start and after each item change, keeps the choice valid and
 * refreshes the list view, which gets its rows from rowCount and fill. A tap on a cell only
 * changes _chosen and refreshes, so the mark is drawn in one place.
 */
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/Homeland.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Bag.h"
#include "state/people/HomelandManager.h"
#include "state/shop/ShopManager.h"

#include <algorithm>

namespace zk {
namespace {

// Three rows of 90 make 270, more than the view's 220, so even an empty bag shows a full grid of
// cells.
constexpr int Columns = 5, LeastRows = 3;
constexpr Size View{465, 220}, Row{465, 90};
// From one cell to the next: the fifth starts at 8 + 92 * 4 = 376 and has 89 of the row's 465
// left.
constexpr float Step = 92;

// Chooses a seed for the field of the player's home.
class GrassSeedChoseModule : public UIModule {
protected:
    void build() override {
        auto* window = _root->add<Window>(Size{500, 325}, "", WindowType::SpecialLevel);
        window->onClose({this, &GrassSeedChoseModule::onClose});
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{485, 243})->pos(0, 34);
        _list = window->add<ListView>(View, Row.height);
        _list->anchor(.5f, .5f)->pos(0, 34);
        _list->rows({this, &GrassSeedChoseModule::rowCount}, {this, &GrassSeedChoseModule::fill});
        _none = window->add<Label>("背包里没有种子，可到家园商城购买", 18, Palette::COLOR_Q_2)->pos(0, -76);
        window->add<Button>(UIUtil::BLUE)
            ->face("word/jiayuan_zi_jiayuanshangcheng.png")
            ->size(160, 54)
            ->pos(-100, -122)
            ->onTap({this, [] { the<ModuleManager>().open(ShopData{.openPage = ShopManager::HOME_SHOP}); }});
        window->add<Button>(UIUtil::YELLOW_FLOWER)
            ->face("word/jiayuan_zi_zhongzhi.png")
            ->size(140, 54)
            ->pos(100, -122)
            ->onTap({this, &GrassSeedChoseModule::plant});
        // Must come last, because it uses _none and _list.
        takeSeeds();
    }
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&GrassSeedChoseModule::onGCItemChangeNotify, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &GrassSeedChoseModule::onClose});
        _list->refresh();
    }

private:
    void onGCItemChangeNotify(const GCItemChangeNotify&) { takeSeeds(); } // he has bought some

    void takeSeeds() {
        _seeds = the<HomelandManager>().getGrassSeedChoseListData();
        // The choice stays while a seed with its id is still there. Otherwise, as on the first
        // call, it falls to the first seed, or to 0 when there is none.
        if (!std::ranges::count(_seeds, _chosen, [](const auto& seed) { return seed->getItemId(); }))
            _chosen = _seeds.empty() ? 0 : _seeds.front()->getItemId();
        _none->visible(_seeds.empty());
        _list->refresh();
    }
    // Rounds up to whole rows: 16 seeds give (16 + 4) / 5 = 4 rows, and 15 or fewer give the
    // least, 3.
    int rowCount() const { return std::max(LeastRows, (int(_seeds.size()) + Columns - 1) / Columns); }

    void fill(ListRow& row) {
        // The same row is filled again after a refresh, so its former cells have to go first.
        row.removeChildren();
        for (int i = 0; i < Columns; ++i) {
            // Rows count from 1, seeds from 0: row 2 with i = 3 shows the seed at place 8.
            std::size_t place = std::size_t((row.index() - 1) * Columns + i);
            auto* cell = row.add<ItemCell>()->setBgShowAlways(true);
            cell->clear()->pos(8 + Step * float(i), 6);
            // Cells behind the last seed keep only their background and take no click.
            if (place >= _seeds.size()) continue;
            cell->setItemData(_seeds[place].get());
            cell->showSelectIcon()->updateSelectIconFlag(_seeds[place]->getItemId() == _chosen);
            cell->setClickFunction({this, [this](const Ref<ItemData>& seed, ItemCell*) {
                                        _chosen = seed->getItemId();
                                        // Fills the rows again, which takes the mark off the old
                                        // cell and puts it on the new one.
                                        _list->refresh();
                                    }});
        }
    }
    void plant() {
        the<ModuleManager>().open(GrassSeedSetData{_chosen});
        onClose();
    }

    std::vector<Ref<ItemData>> _seeds;
    ItemId _chosen = 0;
    ListView* _list = nullptr;
    Label* _none = nullptr;
};

} // namespace
ZK_MODULE(GrassSeedChoseModule)
} // namespace zk
