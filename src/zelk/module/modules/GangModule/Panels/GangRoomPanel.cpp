/*
 * Shows the guild's warehouse in the left grid and the player's unbound items in the right one,
 * with filters above and buttons below. Both grids are filled from GangManager and filled again
 * when the server reports a change, so the page itself keeps just the chosen filter, the batch
 * switches and the ticks inside the grids. A tap on an item opens a dialog for it, or ticks it
 * while a batch switch for that grid is on. The second tap on a batch button puts a question to
 * the player, and a yes sends the places that are still ticked. Nothing is moved between the grids
 * here; they follow what the server tells.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Gang.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/GangModule/Panels/GangRoomGrid.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Bag.h"
#include "protocol/Growth.h"
#include "protocol/ObjType.h"
#include "state/people/GangManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr float RoomX = -266, BagX = 266, HeadY = 260, UnderHeadY = 230, GridY = 22, ButtonsY = -242;
constexpr Size Board{520, 560}, SmallButton{116, 46};
constexpr double FirstFill = .2;

struct Filter {
    std::string_view label;
    float x;
    // A plain function pointer, so the lambdas below may capture nothing; they look up the
    // managers at the moment of the test. That also lets the table be constexpr.
    bool (*fits)(const ItemData& item);
};
constexpr Filter Filters[] = {
    {"只显示装备", -236, [](const ItemData& item) { return ObjType::isEquip(item.getItemId()); }},
    {"只显示道具", -114, [](const ItemData& item) { return ObjType::isProp(item.getItemId()); }},
    {"只显示可兑换", 8,
     [](const ItemData& item) {
         // The result depends on the contribution left as well as on the item, so the filtered
         // view goes stale when that amount changes; onTribute draws it again. A price equal to
         // the amount still fits.
         auto& gang = the<GangManager>();
         return gang.getUnitPrice(item, GangManager::TakeOut) <= gang.getRoomMoneyValue();
     }},
    {"显示本职业", 146, [](const ItemData& item) { return GameUtil::isMyCareerItem(item.getItemId()); }},
};

// Ways to deal with many items at once: the first tap on the button lets the player tick some, the second one asks.
enum Batch { SaveIn, TakeOut, Clean };
// Indexed by Batch, so the pairs must keep the order SaveIn, TakeOut, Clean. _batchButtons and
// _isOn use the same index and have room for three.
constexpr struct {
    std::string_view begin, end;
} BatchWords[] = {{"批量存入", "存入选中"}, {"批量取出", "取出选中"}, {"批量清理", "清理选中"}};

// Used as the predicate of any_of in onGCItemChangeNotify, which hands it the itemId of each
// changed record; a found config entry converts to true.
bool isWarehouseKind(ItemId itemId) { return require<GangWarehouseConfig>().find(itemId); }

} // namespace

// The guild's warehouse beside what the player can save there.
class GangRoomPanel : public BasePage {
public:
    explicit GangRoomPanel(Node* container) : BasePage(container) {
        _room = addBoard(RoomX, "仙盟仓库", "room", &GangRoomPanel::onRoomItem);
        _bag = addBoard(BagX, "我的背包", "bag", &GangRoomPanel::onBagItem);
        for (const Filter& filter : Filters) addFilter(filter);
        _money = _root->add<Label>("", 20, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(BagX - 190, UnderHeadY);
        addBatchButton(Clean, UIUtil::BLUE, RoomX - 183);
        addScreenButton("清理设置", "GangRoomSetClean", RoomX - 61);
        addScreenButton("存取记录", "GangSaveRecord", RoomX + 61);
        addBatchButton(TakeOut, UIUtil::YELLOW_FLOWER, RoomX + 183);
        addBatchButton(SaveIn, UIUtil::YELLOW_FLOWER, BagX);
        _root->add<Button>(UIUtil::HELP)
            ->name("help")
            ->pos(BagX + 228, HeadY - 10)
            ->onTap({this, [] {
                         the<ModuleManager>().openOrTell(CopyRuleData{.title = L("GangRoomPanel_Help_Title"),
                                                                      .rule = L("GangRoomPanel_Help_Content")});
                     }});
    }

    // The page itself is there at once, what lies in it a moment later.
    void onChosen(const Data&) override {
        // exchange returns the old value: false at the first showing, which takes the delayed
        // branch, and true from then on, which refreshes without a delay.
        if (std::exchange(_wasShown, true)) refresh();
        else GameUtil::dealDelayHandler(this, {this, &GangRoomPanel::refresh}, FirstFill);
    }
    void onUnload() override { GameUtil::dealDelayHandler(this); }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&GangRoomPanel::onGCWarehouseNotify, isRegister);
        registerCmd(&GangRoomPanel::onGCCleanGangWareHouseRsp, isRegister);
        registerCmd(&GangRoomPanel::onGCItemChangeNotify, isRegister);
        registerCmd(&GangRoomPanel::onGCGangInfoRsp, isRegister);
        registerCmd(&GangRoomPanel::onGCGangChangeNotify, isRegister);
        registerCmd(&GangRoomPanel::onGCDressEquipRsp, isRegister);
        registerCmd(&GangRoomPanel::onGCDressGrowthEquipRsp, isRegister);
    }

private:
    // ---- its parts

    GangRoomGrid* addBoard(float x, std::string_view title, std::string_view name,
                           void (GangRoomPanel::*tapped)(const Ref<ItemData>&)) {
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Board)->pos(x, 0);
        _root->add<Label>(title, 20, Palette::COLOR_NEW_6)->pos(x, HeadY);
        return _root->add<GangRoomGrid>(Callback<void(const Ref<ItemData>&)>{this, tapped})->name(name)->pos(x, GridY);
    }
    void addFilter(const Filter& filter) {
        // The handler keeps a reference to the filter, and _filter later keeps its address. Both
        // hold only because the filters live in the static table; a temporary Filter passed here
        // would leave them dangling.
        auto* box = _root->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png",
                                         "#common2plist/tongyong_gouxuan.png", filter.label, 18);
        box->labelColor(Palette::COLOR_NEW_5)->scale(.88f)->pos(RoomX + filter.x, UnderHeadY);
        box->onChange({this, [this, &filter](bool on, CheckBox* changed) { onFilter(filter, on, changed); }});
    }
    // The tap handler stores the string_view itself, not a copy of the text, so screen must
    // outlive the button. The callers pass literals.
    void addScreenButton(std::string_view label, std::string_view screen, float x) {
        _root->add<Button>(UIUtil::BLUE, label, 18)
            ->size(SmallButton)
            ->pos(x, ButtonsY)
            ->onTap({this, [screen] { the<ModuleManager>().openOrTell(screen); }});
    }
    void addBatchButton(Batch batch, const ButtonImages& images, float x) {
        _batchButtons[batch] = _root->add<Button>(images, BatchWords[batch].begin, 18)->size(SmallButton);
        _batchButtons[batch]->pos(x, ButtonsY)->countsOnce()->onTap({this, [this, batch] { switchBatch(batch); }});
    }

    // ---- what lies there

    void refresh() {
        showRoom();
        showBag();
    }
    // By place, or without gaps what the chosen filter lets through.
    void showRoom() {
        // Messages from the server may arrive while the page is not running. Nothing is drawn
        // then, and the next onChosen calls refresh again.
        if (!_root->isRunning()) return;
        auto& gang = the<GangManager>();
        _money->text("剩余贡金:" + std::to_string(gang.getRoomMoneyValue()));
        // Without a filter the manager's map is shown as it is, keyed by place, so empty places
        // stay visible as gaps.
        if (!_filter) return _room->show(gang.getWareHouseItemCellData());
        auto items = GangManager::getRoomArrayData(gang.getWareHouseItemCellData());
        // items is a list of this method's own, so erasing from it leaves the manager's stock
        // untouched.
        std::erase_if(items, [this](const Ref<ItemData>& item) { return !_filter->fits(*item); });
        _room->show(inRow(items));
    }
    void showBag() {
        if (!_root->isRunning()) return;
        _bag->show(inRow(GangManager::getBagNotBindItemsArray(the<GangManager>().getBagNotBindItemsMap())));
    }
    // Gives the items the keys 0, 1, 2 and so on, so that the grid has no gaps: pieces from places
    // 4, 9 and 30 are shown at 0, 1 and 2. The items keep their own getPos, which onRoomItem uses
    // when it adds up the price. As the keys rise, the end is the right hint for every insertion.
    static ItemMap inRow(const std::vector<Ref<ItemData>>& items) {
        ItemMap row;
        for (const Ref<ItemData>& item : items) row.emplace_hint(row.end(), int(row.size()), item);
        return row;
    }
    // One at a time.
    void onFilter(const Filter& filter, bool on, CheckBox* box) {
        if (!on && _filter != &filter) return; // another one has taken its place
        // Say the equipment filter is on and the prop filter gets ticked: before is the equipment
        // box, _filter becomes the prop filter, and then the old box is unticked. If that reports
        // a change, the call comes with on false for a filter that is no longer chosen and returns
        // at the first line. So _filter must be set before the old box is unticked, or the new
        // choice would be lost.
        CheckBox* before = std::exchange(_filterBox, on ? box : nullptr);
        _filter = on ? &filter : nullptr;
        if (on && before) before->selected(false);
        showRoom();
    }

    // ---- taps

    void onRoomItem(const Ref<ItemData>& item) {
        auto& gang = the<GangManager>();
        if (!_isOn[TakeOut] && !_isOn[Clean]) return void(the<ModuleManager>().openOrTell(GangTakeOutData{item}));
        // What the tap would do: true if it adds a tick, false if it takes one away. The refusals
        // below concern adding; taking a tick away passes them by.
        bool ticks = !_room->isTicked(*item);
        if (ticks && _isOn[TakeOut]) {
            // A copy of the ticks with the new item added, so that the whole selection is priced
            // before anything is ticked. With 100 contribution left and 80 already ticked, an item
            // for 30 makes 110 and is refused, while one for 20 makes exactly 100 and passes.
            ItemMap all = _room->ticked();
            all[item->getPos()] = item;
            if (gang.getSumUnitPrice(all, GangManager::TakeOut) > gang.getRoomMoneyValue())
                return the<TipsWordManager>().showWord("贡金不足");
        } else if (ticks && item->getPos() == GangManager::OwnItem) {
            return the<TipsWordManager>().showWord("此物品无法清理");
        }
        _room->tick(item, ticks);
    }
    void onBagItem(const Ref<ItemData>& item) {
        if (_isOn[SaveIn]) _bag->tick(item, !_bag->isTicked(*item));
        else the<ModuleManager>().openOrTell(GangSaveInData{item});
    }

    // Saving works on the bag, the other two on the warehouse, so taking out and cleaning read the
    // same set of ticks.
    GangRoomGrid* gridOf(Batch batch) { return batch == SaveIn ? _bag : _room; }

    void switchBatch(Batch batch) {
        auto& gang = the<GangManager>();
        auto& tips = the<TipsWordManager>();
        // Stands before the switch is flipped, so a refused player finds the button and its text
        // unchanged.
        if (batch == Clean && !gang.isGangBangZhu() && !gang.isSecondWang())
            return tips.showWord("只有盟主或副盟主可使用批量清理");
        _isOn[batch] = !_isOn[batch];
        _batchButtons[batch]->text(_isOn[batch] ? BatchWords[batch].end : BatchWords[batch].begin);
        // Switching on starts with no ticks and ends here. What follows runs when the switch goes
        // off again, and relies on the ticks still being in the grid.
        if (_isOn[batch]) return gridOf(batch)->tickNone();
        // Only saving needs room. With 200 entries and a capacity of 200 the ticks are dropped and
        // no question is asked.
        if (batch == SaveIn && int(gang.getWareHouseItemCellData().size()) >= gang.getGangRoomCapacity()) {
            _bag->tickNone();
            return tips.showKey("GangRoomPanel_Capacity_Full");
        }
        if (gridOf(batch)->ticked().empty()) return tips.showKey("GangRoomPanel_Thing_noSelect");
        ask(batch);
    }
    void ask(Batch batch) {
        // Prices what is ticked at the moment of the question. Just the branch that is chosen
        // below calls it, so cleaning asks without a price.
        auto sum = [&](GangManager::Deal deal) {
            return std::to_string(the<GangManager>().getSumUnitPrice(gridOf(batch)->ticked(), deal));
        };
        std::string question =
            batch == SaveIn ? "本次批量存入将获得" + sum(GangManager::SaveIn) + "仙盟贡金，是否确定？"
            : batch == TakeOut ? "本次批量取出将消耗" + sum(GangManager::TakeOut) + "仙盟贡金，是否确定？"
                               : "确定使用批量清理所选中的物品？";
        // asked is captured by value: it freezes the number of ticks that the question was about,
        // for onAnswer to compare with what is left by then.
        the<AlertManager>().showAlert(
            {.alertType = AlertType::SHOP_CLICK_BUY,
             .content = question,
             .finishHandler =
                 Callback<void(AlertMode)>{this, [this, batch, asked = gridOf(batch)->ticked().size()](
                                                     AlertMode answer) { onAnswer(batch, answer, asked); }},
             .size = {480, 270}});
    }
    // One piece of each, whatever pile it comes from. Others may have taken some meanwhile.
    void onAnswer(Batch batch, AlertMode answer, std::size_t asked) {
        // The places must be collected before tickNone empties the set. Ticks are cleared before
        // the answer is looked at, so a no drops them as well.
        std::vector<int> places;
        for (const auto& [pos, item] : gridOf(batch)->ticked()) places.push_back(pos);
        gridOf(batch)->tickNone();
        if (answer != AlertMode::YES) return;
        // If four were ticked and three are left, the player is told and the three are still sent.
        // If none is left, he is told and no request goes out.
        if (places.size() < asked) the<TipsWordManager>().showWord("有物品已被取走");
        if (places.empty()) return;
        // Runs parallel to places: places 5 and 9 go with the counts 1 and 1. The cleaning request
        // takes places alone.
        std::vector<int> ones(places.size(), 1);
        if (batch == SaveIn) request(CGWarehouseSellReq{places, ones});
        else if (batch == TakeOut) request(CGWarehouseBuyReq{places, ones});
        else request(CGCleanGangWareHouseReq{places});
    }

    // ---- the server

    void onGCWarehouseNotify(const GCWarehouseNotify&) { showRoom(); }
    void onGCCleanGangWareHouseRsp(const GCCleanGangWareHouseRsp&) { showRoom(); }
    void onGCGangInfoRsp(const GCGangInfoRsp&) { onTribute(); }
    void onGCGangChangeNotify(const GCGangChangeNotify& change) {
        // The message can concern other members; only a change to the player's own entry can alter
        // the contribution shown here.
        if (change.memberMap.contains(the<RoleManager>().getPlayerId())) onTribute();
    }
    // After a lost connection it is told before what lies there, of which he may have ticked some.
    void onTribute() {
        if (!the<GangManager>().getWareHouseItemCellData().empty()) showRoom();
    }
    void onGCItemChangeNotify(const GCItemChangeNotify& change) {
        // The bag is drawn again only if at least one changed record is of a kind that the
        // warehouse config knows, so other changes cost no redraw.
        if (std::ranges::any_of(change.changeItemList, isWarehouseKind, &ItemRecord::itemId)) showBag();
    }
    // What is worn tells which arrows the others have.
    void onGCDressEquipRsp(const GCDressEquipRsp&) { refresh(); }
    void onGCDressGrowthEquipRsp(const GCDressGrowthEquipRsp&) { refresh(); }

    GangRoomGrid *_room, *_bag;
    Label* _money;
    // Null while no filter is chosen, otherwise an entry of Filters. It changes together with
    // _filterBox, the box that is ticked for it.
    const Filter* _filter = nullptr;
    CheckBox* _filterBox = nullptr;
    Button* _batchButtons[3] = {};
    bool _isOn[3] = {}, _wasShown = false;
};
ZK_PAGE(GangRoomPanel)

} // namespace zk
