/*
 * Runs an auction window with a list of lots at one side and the details, picture and bid bar of
 * the chosen lot beside it. The choice is a place in _lots counted from 1, and lot() turns it into
 * the id that the other methods use. makeData() takes a fresh list from the manager and ends in
 * choose(), which redraws everything for the chosen lot, while tick() renews only the times once a
 * second. Server messages either redraw the details after a new top price or rebuild the list. A
 * bid passes through a confirmation and a gold check before it is sent.
 */
#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "loaddata/CopyHall.h"
#include "loaddata/CrossServiceSale.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/ZelkUtil.h"
#include "module/common/choice/SetNumbBar.h"
#include "module/common/item/ItemCell.h"
#include "module/common/item/MoneyBar.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/player/RoleManager.h"
#include "state/shop/CrossServiceSaleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

using Lots = CrossServiceSaleManager;
constexpr Size List{182, 470}, ListButton{182, 118}, BidSize{170, 64};
constexpr Point Stage{-220, 40}, ListAt{372, -18}, CloseAt{440, 258}, HelpAt{-450, 252}, TitleAt{-40, 262};
constexpr float InfoX = 10, BidX = 130, ListStep = 118;
enum Show : int { Picture = 1, Movie };
// The upper end of the bid bar; the lower end moves with the top price and is set in showBid().
constexpr std::int64_t HighestBid = 10000000000;
constexpr std::string_view Timer = "CrossServiceSaleModule.updateTime";
constexpr const char *Caption = "#f7b71e", *Value = "#5fe03d";

// Makes the amount readable with its currency word; used wherever a price is shown except for the
// player's own bid.
std::string gold(std::int64_t amount) { return std::to_string(amount) + "元宝"; }

// Players of several servers bid for things, each of which is on sale for its own time.
class CrossServiceSaleModule : public UIModule {
protected:
    void build() override {
        _root->add<Sprite>("image/kuafupaimai_di.png")->onTouch({this, [](const TouchEvent&) {}});
        _title = _root->add<Sprite>("word/kuafupaimai_zi_quanfupaimai.png")->pos(TitleAt);
        _root->add<Button>(UIUtil::BLUE)
            ->face("word/chaozifanli_guanbi.png")
            ->size(84, 40)
            ->pos(CloseAt)
            ->onTap({this, &CrossServiceSaleModule::onClose});
        _root->add<Button>(UIUtil::HELP)->pos(HelpAt)->onTap({this, [] {
                                                                  the<ModuleManager>().openOrTell(CopyRuleData{
                                                                      .title = L("CrossServiceSale_helpTitle"),
                                                                      .rule = L("CrossServiceSale_helpContet")});
                                                              }});
        _picture = _root->add<Sprite>("image/cangbaotu_baoxiang.png")->pos(Stage);
        _stage = _root->add<Node>()->pos(Stage);
        buildInfo();
        buildBid();
        _list = _root->add<ListView>(List, ListStep)->anchor(.5f, .5f)->pos(ListAt);
        _list->onRowTap({this, [this](ListRow& row) {
                             // A tap on the chosen row does nothing, so its animation isn't
                             // started over and the list isn't redrawn.
                             if (row.index() != _select) choose(row.index());
                         }});
    }

    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&CrossServiceSaleModule::onGCMaxPriceNotify, isRegister);
        // Both messages share one handler because nothing in them is read: the list is taken from
        // the manager each time.
        registerCmd(&CrossServiceSaleModule::onLots<GCNewItemStateNotify>, isRegister);
        registerCmd(&CrossServiceSaleModule::onLots<GCTradeLotsNotify>, isRegister); // also after a lost connection
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        updateMoney(_root.get(), Point{-180, 320});
        // The count is read from _lots whenever the list asks, so replacing _lots and calling
        // refresh() is enough to change the rows.
        _list->rows({this, [this] { return int(_lots.size()); }}, {this, &CrossServiceSaleModule::fillButton});
        // Has to be set before makeData(), which ends by choosing whatever _select says.
        _select = loadData.as<CrossServiceSaleData>().openPage;
        makeData();
        the<UIManager>().addUIShowEffect(_root.get(), {this, [] {}});
        the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, true);
        // Called once a second until doUnLoad() removes it under the same key.
        the<SchedulerCaller>().addCaller(Timer, {this, &CrossServiceSaleModule::tick}, 0, 1);
    }

    void doUnLoad(const Data& loadData) override {
        // The timer goes first, so tick() can't run while the window is being taken down.
        the<SchedulerCaller>().removeCaller(Timer);
        // Undoes the true that doLoad() sent; the two events have to stay paired, or the scene
        // would keep the setting after the window has gone.
        the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, false);
        endMovie();
        UIModule::doUnLoad(loadData);
    }

private:
    // ---- the window

    void buildInfo() {
        _name = _root->add<Label>("", 26, COLOR_Q_9)->outline({20, 30, 38, 255})->pos(InfoX + 90, 196);
        _item = _root->add<ItemCell>()->setBgShowAlways(true)->anchor(.5f, .5f);
        _item->pos(InfoX + 26, 118);
        float y = 148;
        // The three labels are created through their member pointers, one below the other at y =
        // 148, 118 and 88.
        for (Label** label : {&_step, &_least, &_servers}) {
            *label = _root->add<Label>("", 18, COLOR_NEW_12)->anchor(0, .5f)->pos(InfoX + 84, y);
            y -= 30;
        }
        _top = _root->add<RichText>("", 18)->anchor(0, .5f)->pos(InfoX - 12, 50);
        _bidder = _root->add<RichText>("", 18)->anchor(0, .5f)->pos(InfoX - 12, 20);
        _left = _root->add<Label>("", 18, COLOR_NEW_10)->anchor(0, .5f)->pos(-420, 206);
    }

    void buildBid() {
        _own = _root->add<Label>("", 18, COLOR_NEW_12)->anchor(0, .5f)->pos(InfoX - 12, -24);
        _amount = _root->add<SetNumbBar>(
            SetNumbOptions{.maxCount = HighestBid, .width = 150},
            Callback<void(std::int64_t)>{this, [this](std::int64_t to) { _offers[lot()] = to; }});
        _amount->pos(BidX - 30, -72);
        _bid = _root->add<Button>("image/kuafupaimai_anniu.png", "出价", 26)->size(BidSize)->pos(BidX - 30, -134);
        _bid->clickInterval(500)->onTap({this, &CrossServiceSaleModule::onDealOpenPrice});
        _note = _root->add<RichText>("", 18, COLOR_NEW_12)->wrap(590)->align(Align::Centre)->anchor(.5f, 1);
        _note->pos(-80, -196);
    }

    // ---- lots

    int lot() const { return _select >= 1 && _select <= int(_lots.size()) ? _lots[std::size_t(_select - 1)] : 0; }

    // Starts over with a new list. Offers that were set but not sent are dropped with the old one,
    // and showBid() fills in a new offer for the chosen lot.
    void makeData() {
        _lots = the<Lots>().getSortActivityIdArray();
        _states.clear();
        _offers.clear();
        for (int id : _lots) _states[id] = the<Lots>().getActivityOpenStateById(id);
        choose(_select);
    }

    // The list is refreshed before the check, so the rows are right even if no lot is at this
    // place.
    void choose(int place) {
        _select = place;
        _list->refresh();
        if (!lot()) return;
        showInfo();
        showBid();
        showAnimation();
    }

    // The least the next bid may be: one step above the higher of top price and floor price. With
    // a floor of 1000 and a step of 100 it is 1100 before anyone bids, and 1600 once the top price
    // is 1500. The sum is clamped, so huge prices don't overflow.
    std::int64_t leastOffer() const {
        const auto& lots = the<Lots>();
        return addClamped(std::max(lots.getMaxPriceById(lot()), lots.getLeastPriceById(lot())),
                          lots.getSinglePriceById(lot()));
    }

    void showInfo() {
        const auto& lots = the<Lots>();
        int id = lot(), servers = lots.getCrossServicesFlagByActId(id);
        // An empty name means that there is no bidder to show, and the line says so instead.
        std::string bidder = lots.getMaxPriceHumanStrById(id, true);
        _title->picture(lots.getTitleImgByFlag(servers));
        _name->text(lots.getActivityNameByIdAndCount(id, _select));
        _item->setReward(lots.getSaleItemById(id));
        _step->text("加价幅度:" + gold(lots.getSinglePriceById(id)));
        _least->text("底价:" + gold(lots.getLeastPriceById(id)));
        _servers->text("竞拍区服:" + lots.getSaleTypeStrByFlag(servers));
        _top->set(std::string(Caption) + "最高出价:" + Value + gold(lots.getMaxPriceById(id)));
        _bidder->set(std::string(Caption) + "出价玩家:" + (bidder.empty() ? "暂无" : Value + bidder));
        _left->visible(_states[id] == Lots::OPENING);
        // Called at once so that the countdown fits the new lot now and not up to a second later.
        tick();
    }

    // The next bid begins at the least that is allowed, and what he makes of it waits while he looks at other lots.
    void showBid() {
        const auto& lots = the<Lots>();
        int id = lot();
        _own->text("我的出价:" + std::to_string(lots.getSelfPriceById(id)));
        _note->set(lots.getOverMoneyShowStrById(id));
        _bid->grey(_states[id] != Lots::OPENING, true);
        auto chosen = _offers.find(id);
        // An offer set earlier comes back when the lot is chosen again; otherwise the bar starts
        // at the least offer.
        std::int64_t offer = chosen == _offers.end() ? leastOffer() : chosen->second;
        // The least count and the step are set before the current count, so the bar takes the
        // offer under this lot's limits and not those of the lot shown before. The step is at
        // least 1, so the bar can move even where the lot names no step.
        _amount->setMinCount(leastOffer())->setStep(std::max<std::int64_t>(1, lots.getSinglePriceById(id)));
        _amount->setCurCount(offer);
        // Read back from the bar, so the stored offer is the number the player sees even if the
        // bar adjusted it.
        _offers[id] = _amount->count();
    }

    // Shows a lot's picture or its movie, one at a time. The picture is hidden unless this lot has
    // one, and the old movie ends before anything new begins.
    void showAnimation() {
        auto look = the<Lots>().getAnimationInfoById(lot());
        // Each axis falls back on its own: a lot that gives only x keeps the y of Stage.
        Point at{look.pos.x.value_or(Stage.x), look.pos.y.value_or(Stage.y)};
        _picture->visible(look.type == Picture && !look.res.empty());
        if (look.type == Picture || look.type == Movie) endMovie(); // of any other kind the last one stays
        else return;
        if (look.res.empty()) return;
        if (look.type == Picture)
            return void(_picture->picture(look.res.front())->scale(look.options.scale.value_or(0))->pos(at));
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        // One movie per career, counted from 1. Career 4 with three movies takes the third, and
        // missing player data takes the first. The list can't be empty here, so the range from 1
        // to its size is valid.
        std::size_t career = std::size_t(std::clamp(human ? human->getCareer() : 1, 1, int(look.res.size())));
        _stage->scale(look.options.scale.value_or(1))->pos(at);
        _movie = ZelkUtil::playMovie(
            {.movieName = look.res[career - 1], .parent = _stage, .direction = look.options.direction, .loopTime = -1});
    }
    void endMovie() {
        // The member is cleared before the movie is disposed, so calling this with no movie
        // running, or twice, does nothing.
        if (_movie) std::exchange(_movie, nullptr)->dispose();
    }

    // Draws a row anew. The button has to be the row's first child and its label has to be named
    // "time", because tick() finds the label by exactly that path.
    void fillButton(ListRow& row) {
        row.removeChildren();
        // Row numbers count from 1, the vector from 0.
        int id = _lots[std::size_t(row.index() - 1)];
        auto* button = row.add<Sprite>(row.index() == _select ? "image/cm_but_kuafupaimai_pressed.png"
                                                              : "image/cm_but_kuafupaimai_normal.png");
        button->size(ListButton)->pos(row.width() / 2, row.height() / 2);
        button->add<Label>(the<Lots>().getBtnShowActivityTimeById(id), 22, COLOR_Q_9)
            ->outline({20, 30, 38, 255})
            ->name("time")
            ->pos(ListButton.width / 2, ListButton.height - 22);
        button->add<Sprite>(the<Lots>().getBtnImageById(id))->size(68, 68)->pos(ListButton.width / 2, 46);
    }

    void tick() {
        if (!lot()) return;
        _left->text("结束倒计时:" + the<Lots>().getCountDownTimeStrById(lot()));
        // The row may be missing or still empty, so each step to the label is checked before its
        // text is changed.
        ListRow* row = _list->row(_select);
        auto* time = row && !row->children().empty() ? row->children().front()->child<Label>("time") : nullptr;
        if (time) time->text(the<Lots>().getBtnShowActivityTimeById(lot()));
    }

    void onGCMaxPriceNotify(const GCMaxPriceNotify& news) {
        // A new top price makes the stored offer for that lot outdated, so it is forgotten and the
        // bar starts again from the new least. Offers for other lots are kept.
        _offers.erase(news.itemKey);
        if (!lot()) return;
        showInfo();
        showBid();
    }
    // They stand in another order now: the chosen one stays in sight.
    template <class Message> void onLots(const Message&) {
        // The chosen id is noted before _lots is replaced, since lot() would otherwise read the
        // new list with the old place. A lot that moves from place 2 to 4 gives _select = 4 and
        // the list scrolls to it. If the lot is gone, the place stays and the window shows what
        // stands there now.
        int chosen = lot(), before = _select;
        _lots = the<Lots>().getSortActivityIdArray();
        auto place = std::ranges::find(_lots, chosen);
        if (place != _lots.end()) _select = int(place - _lots.begin()) + 1;
        // Fetches the list again and also drops states and offers, so the whole window rests on
        // the new data.
        makeData();
        if (_select != before) _list->toRow(_select);
    }

    // ---- bidding

    void onDealOpenPrice() {
        const auto& lots = the<Lots>();
        int id = lot();
        if (!id) return;
        // An offer that was never stored reads as 0 and fails the next check against a top price
        // of 0 or more.
        std::int64_t bid = _offers[id];
        if (bid <= lots.getMaxPriceById(id)) return the<TipsWordManager>().showWord("出价必须高于最高价");
        // Asks the manager for the state now, because _states only holds what was true when the
        // list was made.
        if (lots.getActivityOpenStateById(id) != Lots::OPENING)
            return the<TipsWordManager>().showWord("当前非本场竞拍时间");
        // Only the difference to the player's own earlier bid is due: raising 1000 to 1600 costs
        // 600.
        std::int64_t sum = subClamped(bid, lots.getSelfPriceById(id));
        // Lot and amount are fixed here, so choosing another lot or moving the bar during the
        // question doesn't alter the bid.
        CGOfferPriceReq offer{id, bid};
        the<AlertManager>().showAlert(
            {.alertType = AlertType::CROSS_SERVER_SALE_BUY_TIPS,
             .content = "本次出价后需要支付:#b64f13" + gold(sum) + "\n#ba03fe(若竞拍失败,所付元宝将全额退还)",
             .finishHandler = {this,
                               [this, offer, sum](AlertMode answer) {
                                   if (answer == AlertMode::YES) pay(offer, sum);
                               }},
             .yesLabel = L("CompoundProcessor_yes"),
             .noLabel = L("CompoundProcessor_no"),
             .size = {480, 270},
             .btnConY = -90,
             .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
    }
    // The gold check looks at the difference alone, while the request carries the full bid.
    void pay(const CGOfferPriceReq& offer, std::int64_t sum) {
        GameUtil::checkGoldEnough({.needGoldCount = sum, .finishHandler = {this, [this, offer](AlertMode answer) {
                                                                               if (answer == AlertMode::YES)
                                                                                   request(offer);
                                                                           }}});
    }

    // Lot ids in the order of the list; a place in it is what _select means.
    std::vector<int> _lots;
    std::map<int, TradeLotState> _states; // as they were when the list was made
    int _select = 1;
    std::map<int, std::int64_t> _offers; // his next bids, by lot
    ListView* _list = nullptr;
    Sprite *_title = nullptr, *_picture = nullptr;
    Node* _stage = nullptr;
    Ref<MoviePlayer> _movie;
    ItemCell* _item = nullptr;
    Label *_name = nullptr, *_step = nullptr, *_least = nullptr, *_servers = nullptr, *_left = nullptr, *_own = nullptr;
    RichText *_top = nullptr, *_bidder = nullptr, *_note = nullptr;
    SetNumbBar* _amount = nullptr;
    Button* _bid = nullptr;
};

ZK_MODULE(CrossServiceSaleModule)

} // namespace
} // namespace zk
