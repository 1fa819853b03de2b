/*
 * Runs the shop of a merchant who exchanges gathered resources for goods. Visiting him opens the
 * module, which asks the server for the exchanges that are left and joins them with the local shop
 * config into the panel's list. A tap goes from the panel by goods id to the module, which checks
 * the price and sends the request. The answer changes the one entry in the list, while a message
 * about resources renews the count below it.
 */
#include "core/Language.h"
#include "core/Notices.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/BaseUI.h"
#include "module/common/window/Window.h"
#include "module/manager/NpcVisit.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/battle/PeakBattleManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_SPENDS(CGCross3v3BuyReq, GCCross3v3BuyRsp)

namespace {

using namespace Palette;

// Two cells side by side take 680 of the view's 690, which leaves 10 for the space between the
// columns.
constexpr Size Cell{340, 118}, View{690, 366};
constexpr std::string_view Resource = "image/dianfengduijue_jifen.png";

struct PeakGoods {
    int id = 0;
    std::int64_t price = 0;
    std::string name{};
    int count = 0; // exchanges left
    std::string icon{};
};

class PeakBattleShopPanel : public NodeOf<PeakBattleShopPanel, BaseUI> {
public:
    void create() override {
        auto* window =
            add<Window>(Size{760, 530}, "word/dianfengduijue_zi_shenmishangren.png", WindowType::SecondLevel);
        window->onClose({this, [this] { callHd("Close")(); }});
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{View.width + 16, View.height + 16})->pos(0, 8);
        _list = window->add<ListView>(View, Cell.height)->columns(2)->gap(6);
        _list->anchor(.5f, .5f)->pos(0, 8);
        _list->rows({this, [this] { return int(_goods.size()); }}, {this, &PeakBattleShopPanel::fillRow});
        window->add<Label>(L("peakbattle_wodeziyuan"), 20, COLOR_NEW_6)->anchor(1, .5f)->pos(-10, -214);
        window->add<Sprite>(Resource)->pos(8, -214);
        // It stays blank until setResCount finds it by this name.
        addNd("ResCount", window->add<Label>("", 20, COLOR_NEW_5)->anchor(0, .5f)->pos(28, -214));
    }
    void setMallList(std::vector<PeakGoods> goods) {
        _goods = std::move(goods);
        _list->show();
    }
    void setResCount(std::int64_t count) { getNd<Label>("ResCount")->text(std::to_string(count)); }
    // An id that isn't in the list is ignored, for example when the answer comes before the list
    // has been filled.
    void updateMallItem(int id, int count) {
        auto goods = std::ranges::find(_goods, id, &PeakGoods::id);
        if (goods == _goods.end()) return;
        goods->count = count;
        _list->refresh();
    }

private:
    // Rows count from 1, so row 1 shows _goods[0]. A row is filled again on a refresh and may then
    // stand for other goods.
    void fillRow(ListRow& row) {
        const PeakGoods& goods = _goods[std::size_t(row.index() - 1)];
        if (row.isNew()) { // the button stays, so that a double tap exchanges once
            // What depends on the goods goes into this node, which is emptied and filled anew on
            // each call. The button lies outside it and is made once per row.
            row.add<Node>()->name("goods");
            // The tap handler keeps the row and looks up the id when tapped. An id captured here
            // would go stale once the row shows other goods, as this branch doesn't run again.
            row.add<Button>(UIUtil::YELLOW, L("peakbattle_duihuan"), 18)
                ->size(100, 44)
                ->name("exchange")
                ->pos(276, 34)
                ->clickInterval(500)
                ->onTap({this, [this, row = &row] { callHd("DuiHuan", _goods[std::size_t(row->index() - 1)].id)(); }});
        }
        Node* in = row.child("goods");
        in->removeChildren();
        in->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Cell)->anchor(0, 0);
        in->add<Sprite>(GameUtil::getBorderSkin(5))->size(77, 77)->pos(54, 62);
        in->add<Sprite>(goods.icon)->size(63, 63)->pos(54, 62);
        in->add<Label>(goods.name, 20, COLOR_NEW_6)->anchor(0, .5f)->pos(106, 94);
        in->add<Label>(L("peakbattle_duihuancishu") + std::to_string(goods.count), 18, COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(106, 64);
        in->add<Sprite>(Resource)->pos(118, 30);
        in->add<Label>(std::to_string(goods.price), 20, COLOR_NEW_5)->anchor(0, .5f)->pos(138, 30);
        row.name("goods" + std::to_string(goods.id));
        // Set on each fill in both directions, because the button outlives the goods it was last
        // drawn for.
        row.child<Button>("exchange")->grey(goods.count <= 0);
    }

    std::vector<PeakGoods> _goods;
    ListView* _list = nullptr;
};

// The merchant on the peak battle's field, who takes the resources that are gathered there.
class PeakBattleShopModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&PeakBattleShopModule::onGoods, isRegister);
        registerCmd(&PeakBattleShopModule::onBought, isRegister);
        registerCmd(&PeakBattleShopModule::onResources, isRegister);
        addEvent(EventName::WORLD_ENTER_END, &PeakBattleShopModule::closeSelf, isRegister); // he has left the field
    }
    // The callbacks are set before anything is asked for. The resource count can be shown at once
    // from the manager, but the goods have to wait for the answer.
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &PeakBattleShopModule::onClose});
        _panel = new PeakBattleShopPanel;
        _panel->init(_root.get());
        _panel->setCallback("Close", {this, [this](const Data&) { onClose(); }});
        _panel->setCallback("DuiHuan", {this, [](const Data& id) { exchange(id.as<int>()); }});
        // The handler doesn't read its message, so an empty one serves to show the present count.
        onResources({});
        request(CGCross3v3MallListReq{});
    }

private:
    // The price is checked here before anything is sent: with a price of 50, 49 resources bring
    // the message and 50 bring the request. An id that the config doesn't know gets the same
    // message.
    static void exchange(int id) {
        const auto* goods = require<Cross3v3ShopConfig>().find(id);
        if (!goods || the<PeakBattleManager>().getSelfResCount() < goods->price)
            return tellKey("peakbattle_ziyuanbuzu");
        the<MsgManager>().request(CGCross3v3BuyReq{.itemId = id});
    }
    // Which goods there are, and their prices, comes from the config; the answer adds just the
    // number of exchanges left.
    void onGoods(const GCCross3v3MallListRsp& answer) {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        std::vector<PeakGoods> all;
        for (const auto& [id, goods] : require<Cross3v3ShopConfig>()) {
            // Goods with camp 0 are for everybody. Goods of a camp are left out for other camps,
            // and also while the player's record isn't there.
            if (goods.camp && (!human || goods.camp != human->getCamp())) continue;
            // Goods that the answer doesn't mention still have their full count: with 5 in the
            // config, no entry shows 5 and an entry of 2 shows 2.
            auto left = answer.limitMap.find(int(id.number));
            all.push_back({int(id.number), goods.price, goods.name,
                           left == answer.limitMap.end() ? goods.count : left->second, goods.icon});
        }
        _panel->setMallList(std::move(all));
    }
    void onBought(const GCCross3v3BuyRsp& bought) { _panel->updateMallItem(bought.itemId, bought.leftCount); }
    void onResources(const GCCross3v3PlayerResDataRsp&) {
        _panel->setResCount(the<PeakBattleManager>().getSelfResCount());
    }

    Ref<PeakBattleShopPanel> _panel;
};

// Built with the program's static objects, not with the module, so the visit is already known when
// the shop has never been open.
const NpcVisit merchant("5062_merchant", [](const ObjId&) { the<ModuleManager>().open("PeakBattleShop"); });

} // namespace
ZK_MODULE(PeakBattleShopModule)
} // namespace zk
