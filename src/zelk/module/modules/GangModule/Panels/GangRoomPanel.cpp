#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/Gang.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/ItemCell.h"
#include "module/util/Palette.h"
#include "protocol/Player.h"
#include "state/people/GangManager.h"

namespace zk {

// The guild's warehouse beside what the player can save there.
class GangRoomPanel : public BasePage {
public:
    explicit GangRoomPanel(Node* container) : BasePage(container) {
        _room = addGrid(-268, "仙盟仓库", _roomItems);
        _bag = addGrid(268, "我的背包", _bagItems);
        _money = _root->add<Label>("", 20, Palette::COLOR_NEW_5)->pos(0, -262);
    }
    void onChosen(const Data&) override { refresh(); }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&GangRoomPanel::onGCWarehouseNotify, isRegister);
        registerCmd(&GangRoomPanel::onGCItemChangeNotify, isRegister);
        registerCmd(&GangRoomPanel::onGCGangChangeNotify, isRegister);
    }

private:
    using Items = std::vector<Ref<ItemData>>;
    static constexpr int Columns = 5, Rows = 5;
    static constexpr float Step = 88;

    ListView* addGrid(float x, std::string_view title, Items& items) {
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{520, 516})->pos(x, 22);
        _root->add<Label>(title, 20, Palette::COLOR_NEW_6)->pos(x, 256);
        auto* list = _root->add<ListView>(Size{Step * Columns, Step * Rows}, Step)->anchor(.5f, .5f)->pos(x, 8);
        list->rows({this, [&items] { return std::max(Rows, (int(items.size()) + Columns - 1) / Columns); }},
                   {this, [this, &items](ListRow& row) { fillRow(row, items); }});
        return list;
    }
    void fillRow(ListRow& row, const Items& items) {
        row.removeChildren();
        for (int i = 0; i < Columns; ++i) {
            std::size_t at = std::size_t((row.index() - 1) * Columns + i);
            auto* cell = row.add<ItemCell>()->setBgShowAlways(true)->pos(float(i) * Step + 5, 5);
            if (at >= items.size()) {
                cell->clear();
                continue;
            }
            auto trend = the<GangManager>().getTrendFlag(*items[at]);
            cell->setItemData(items[at].get());
            cell->setRedShader(!the<GangManager>().isCanUseRoomItem(items[at]->getItemId()));
            cell->setTrendFlag(trend.isShown, trend.isUp);
            cell->onTap({this, [isRoom = &items == &_roomItems](const Ref<ItemData>& item, ItemCell*) {
                             if (isRoom) the<ModuleManager>().openOrTell(GangTakeOutData{item});
                             else the<ModuleManager>().openOrTell(GangSaveInData{item});
                         }});
        }
    }

    void refresh() {
        auto& gang = the<GangManager>();
        _roomItems = GangManager::getRoomArrayData(gang.getWareHouseItemCellData());
        _bagItems = GangManager::getBagNotBindItemsArray(gang.getBagNotBindItemsMap());
        _room->refresh();
        _bag->refresh();
        _money->text("剩余贡金:" + std::to_string(gang.getRoomMoneyValue()));
    }
    void onGCWarehouseNotify(const GCWarehouseNotify&) { refresh(); }
    void onGCItemChangeNotify(const GCItemChangeNotify&) { refresh(); }
    void onGCGangChangeNotify(const GCGangChangeNotify&) { refresh(); }

    Items _roomItems, _bagItems;
    ListView *_room, *_bag;
    Label* _money;
};
ZK_PAGE(GangRoomPanel)

} // namespace zk
