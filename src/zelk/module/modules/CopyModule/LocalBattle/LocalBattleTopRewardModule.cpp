/*
 * Shows the auction of a round's top reward and lets an entitled player bid. The load data goes
 * through take(), which works out the prices to show and the bid to suggest; the board, the reward
 * plate and the bidding page are built from these fields and from the round's lot in the config. A
 * bid is sent without touching the prices, which change when reOpenUpdate() receives new auction
 * data. Meanwhile the siege's own messages start and stop the countdown, close the bidding page or
 * close the whole window when the round has changed.
 */
#include "core/Language.h"
#include "core/Notices.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Battle.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/ZelkUtil.h"
#include "module/common/choice/SetNumbBar.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/battle/ServerBattleManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

using namespace Palette;

// The countdown is added and removed under this one key, so both sides must use it.
constexpr std::string_view Timer = "server_battle_top_left_time";
// Counted from 0, so it is the fourth city.
constexpr std::size_t King = 3; // the royal city, in the list of them
constexpr Size Board{520, 520};
constexpr Point BoardPlace{170, 0}, PlatePlace{-300, -170};
// Prices from the server are limited to this, which keeps the sums made with them, and the doubled
// value used as the bar's limit, far inside 64 bits.
constexpr std::int64_t HighestBid = 1'000'000'000'000;

// The auction of a round's top reward among those who have fought for the server that holds the royal city.
class ServerBattleTopReward : public UIModule {
public:
    // Takes new auction data while the window is open. An open bidding page is built again,
    // because its least bid and its costs depend on the prices; the bid chosen so far falls back
    // to the new least one.
    void reOpenUpdate(const Data& loadData) override {
        take(loadData.as<ServerBattleTopRewardData>());
        showPrices();
        if (_addonPage) showAddonPage();
    }

protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&ServerBattleTopReward::onState, isRegister);
        registerCmd(&ServerBattleTopReward::onSiege, isRegister);
    }
    void doLoad(const Data& loadData) override;
    // The timer goes first, since its callback writes to a label of this window. The movie has to
    // be disposed of explicitly.
    void doUnLoad(const Data& loadData) override {
        the<SchedulerCaller>().removeCaller(Timer);
        closeAddonPage();
        if (_movie) std::exchange(_movie, nullptr)->dispose();
        UIModule::doUnLoad(loadData);
    }

private:
    static const GCGetCrossSiegeDataRsp& siege() { return the<ServerBattleManager>().getDataCenter(); }
    static const CrossSiegeConfig& cfg() { return the<ServerBattleManager>().getBaseCfg(); }
    // A round of 0 or less is treated as the first, before the conversion to an unsigned type
    // could make a negative one huge. Round 2 reads aucItems[1]; a round beyond the list gets an
    // empty lot, so callers always have one to read.
    static const CrossSiegeConfig::Lot& lot() { // of this round
        static const CrossSiegeConfig::Lot none;
        std::size_t round = std::size_t(std::max(1, siege().round));
        return round <= cfg().aucItems.size() ? cfg().aucItems[round - 1] : none;
    }
    static std::string rewardName() {
        // Both a lot without items and an item missing from the config end in an empty name.
        const ItemConfig* item = lot().items.empty() ? nullptr : the<BagManager>().getItemCfg(lot().items[0].itemId);
        return item ? item->name : "";
    }
    // That the system makes from such a price on.
    static std::int64_t systemAddition(std::int64_t price) {
        // The last step reached wins and the steps do not add up, so the config must list them by
        // rising price. With 10 from 100 on and 30 from 500 on, a price of 300 gives 10, 600 gives
        // 30 and 50 gives 0.
        std::int64_t addition = 0;
        for (const auto& step : cfg().aucSysAdd)
            if (step.price <= price) addition = step.add;
        return addition;
    }
    // With a highest price of 1000 and a raise of 50, the least bid is 1050. Before the first bid
    // the base price stands in for the highest one, so the raise is added to that.
    std::int64_t leastBid() const { return _maxPrice + lot().addonPrice; }

    // The order matters: the system's addition is worked out from the real price, which is 0
    // before the first bid, and not from the base price that is shown instead. leastBid() reads
    // _maxPrice, so the suggested bid has to come last.
    void take(const GCGetAuctionDataRsp& auction) {
        std::int64_t price = std::clamp<std::int64_t>(auction.curAucPrice, 0, HighestBid);
        _sysAddon = systemAddition(price);
        _maxPrice = price ? price : lot().basePrice;
        _maxName = auction.mostName.empty() ? L("GangBossPanel_pauseNo") : auction.mostName;
        _myPrice = std::clamp<std::int64_t>(auction.lastOffer, 0, HighestBid);
        _auctionNum = leastBid();
    }
    void showPrices() {
        _highest->text(std::to_string(_maxPrice));
        _bidder->text(_maxName);
        _addition->text(std::to_string(_sysAddon));
    }
    void addBoard();
    void addReward(const GCGetAuctionDataRsp& auction);

    void updateLeftTime() {
        // The time is rounded up, so the countdown never shows more than is left. 3725 seconds
        // give 1 hour, 2 minutes and 5 seconds; at 0 or below the timer is stopped.
        std::int64_t left = std::max<std::int64_t>(0, siege().endTime) - std::int64_t(std::ceil(GameUtil::getTimerS()));
        if (left <= 0) return stopTime();
        _leftTime->text(L("serverbattle_shifenmiao", left / 3600, left % 3600 / 60, left % 60));
    }
    void stopTime() {
        _leftTime->text(L("serverbattle_paimaiweikaishi"));
        the<SchedulerCaller>().removeCaller(Timer);
    }
    // Does nothing outside the auction. The first update follows the registration at once, so the
    // text does not wait for the timer, and if the time is already up, stopTime() can remove the
    // caller just added.
    void startTime() {
        if (siege().state != SiegeState::Auction) return;
        the<SchedulerCaller>().addCaller(Timer, {this, &ServerBattleTopReward::updateLeftTime}, 0, 1);
        updateLeftTime();
    }
    // The auction may have begun meanwhile, or what is shown here was that of another round.
    void onSiege(const GCGetCrossSiegeDataRsp&) {
        // Opened in round 2, the window closes when the siege reports round 3. A _round of 0
        // cannot be compared, so the window then stays open.
        if (_round && _round != siege().round) closeSelf();
        else startTime();
    }
    // Nobody bids any more once the auction is over.
    void onState(const GCAskCrossSiegeStatueRsp& change) {
        // Changes of the siege within the server are none of this window's business, and during
        // the auction there is nothing to stop.
        if (!change.isCross || change.state == SiegeState::Auction) return;
        stopTime();
        closeAddonPage();
    }

    void onAuctionClicked() {
        // The time is checked before the right to bid, so outside the auction everyone gets the
        // same message. To bid, the player must be on the server that holds the royal city and
        // must have taken part himself.
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        if (siege().state != SiegeState::Auction) return tellKey("serverbattle_weidaojingpaishijian");
        if (!human || siege().cityList[King].serverId != human->getCurServerId() || !siege().isParticipant)
            return tellKey("serverbattle_bukejingpai");
        showAddonPage();
    }
    void showAddonPage();
    // The field is emptied before the page is removed, so a second call does nothing, and the
    // local reference keeps the page alive until it is removed.
    void closeAddonPage() {
        if (Ref<Node> page = std::exchange(_addonPage, nullptr)) page->remove();
    }
    // Sends the number last set by the bar, or the least bid if it was left alone.
    void auction() {
        request(CGAuctionReq{_auctionNum});
        closeAddonPage();
    }

    // _maxPrice is the base price while there is no bid, and _myPrice is 0 while the player has
    // made none.
    std::int64_t _maxPrice = 0, _myPrice = 0, _sysAddon = 0, _auctionNum = 0; // the last is what he would bid
    int _round = 0; // of the siege, 0 while it is unknown
    std::string _maxName;
    Label *_leftTime = nullptr, *_highest = nullptr, *_bidder = nullptr, *_addition = nullptr;
    Ref<MoviePlayer> _movie;
    Ref<Node> _addonPage;
};

// The prices are taken before anything is built. The board must exist before showPrices() and
// startTime(), since both write to its labels.
void ServerBattleTopReward::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    const auto& auction = loadData.as<ServerBattleTopRewardData>();
    take(auction);
    _round = siege().round;
    the<UIManager>().addUIShowEffect(_root.get(), {this, &ServerBattleTopReward::onClose});
    addBoard();
    addReward(auction);
    showPrices();
    startTime();
}

// The rows are laid out from the top down by lowering y. The first fact stands at 422, the
// following ones 46 lower each time down to 192, and the explanation at 146.
void ServerBattleTopReward::addBoard() {
    auto* board = _root->add<Sprite9>("word/kuafugongchengzhan_paimaidi.png", Board)->pos(BoardPlace);
    board->onTouch([](const TouchEvent&) { return true; });
    float middle = Board.width / 2, y = Board.height - 36;
    board->add<Label>("巅峰奖励拍卖", 28, COLOR_Q_9)->pos(middle, y);
    y -= 16;
    // Lowers y while placing the strip, so the two labels after it use the new height. It returns
    // the value's label, which is kept for the four facts that change later.
    auto fact = [&](std::string_view key, const std::string& value = "") {
        board->add<Sprite9>("image/kuafu_ditiao.png", Size{440, 40})->pos(middle, y -= 46);
        board->add<Label>(L(key), 20, COLOR_9)->anchor(0, .5f)->pos(56, y);
        auto* label = board->add<Label>(value, 20, COLOR_NEW_12)->anchor(1, .5f);
        label->pos(Board.width - 56, y);
        return label;
    };
    _leftTime = fact("serverbattle_jingpaidaojishi", L("serverbattle_paimaiweikaishi"));
    fact("serverbattle_dijia", std::to_string(lot().basePrice));
    fact("serverbattle_dancijiajia", std::to_string(lot().addonPrice));
    _highest = fact("serverbattle_danqianzuigaojia");
    _bidder = fact("serverbattle_zuigaochujiaren");
    _addition = fact("serverbattle_xitongtianjia");
    board->add<RichText>(L("serverbattle_jingpaishuoming"), 18, COLOR_9)
        ->wrap(440)
        ->align(Align::Centre)
        ->anchor(.5f, .5f)
        ->pos(middle, y - 46);
    board->add<Button>(UIUtil::YELLOW_FLOWER)
        ->face("word/kuafugongchengzhan_zi_woyaojingpai.png")
        ->name("auction")
        ->size(180, 60)
        ->pos(middle, 50)
        ->onTap({this, &ServerBattleTopReward::onAuctionClicked});
    board->add<Button>(UIUtil::CLOSE)
        ->pos(Board.width - 8, Board.height - 8)
        ->onTap({this, &ServerBattleTopReward::onClose});
}

// The plate is filled once, on loading. A lot without a movie leaves the space for it empty.
void ServerBattleTopReward::addReward(const GCGetAuctionDataRsp& auction) {
    constexpr float ShowY = 210;
    auto* plate = _root->add<Sprite>("image/kuafugongchengzhan_paimaixingxidi.png")->pos(PlatePlace);
    plate->onTouch([](const TouchEvent&) { return true; });
    if (lot().movie)
        _movie = ZelkUtil::playMovie({.movieName = lot().movie,
                                      .parent = plate,
                                      .x = plate->width() / 2 + lot().x,
                                      .y = ShowY + lot().y,
                                      .direction = 2,
                                      .loopTime = -1,
                                      .scaleX = lot().scale,
                                      .scaleY = lot().scale});
    float middle = plate->width() / 2, y = plate->height() - 28;
    plate->add<Label>(L("serverbattle_dianfengyongyaojiangli"), 20, COLOR_Q_9)->pos(middle, y);
    plate->add<Label>(L("serverbattle_xianshi7tian", rewardName()), 18, COLOR_NEW_12)->pos(middle, y -= 38);
    plate->add<Label>(L("serverbattle_leijipaideyongjiu", lot().needed), 18, COLOR_9)->pos(middle, y -= 32);
    // The caption ends at middle + 20 and the count starts at middle + 24, so the two read as one
    // line whatever their lengths.
    auto* own = plate->add<Label>(L("serverbattle_woyipaide"), 18, COLOR_9)->anchor(1, .5f);
    own->pos(middle + 20, y -= 32);
    plate->add<RichText>(L("serverbattle_paideceshu", auction.itemAucCount, lot().needed), 18, COLOR_NEW_10)
        ->anchor(0, .5f)
        ->pos(middle + 24, y);
}

// Closes a page that is still open, so a repeated call replaces it instead of putting a second one
// on top.
void ServerBattleTopReward::showAddonPage() {
    closeAddonPage();
    auto* window = NodeUtil::newBgLevel3(_root.get(), {.size = {500, 430},
                                                       .title = "word/jingcaihuodong_zi_woyaochujia.png",
                                                       .closeFunc = {this, &ServerBattleTopReward::closeAddonPage}});
    _addonPage = window->z(10);
    Rect room = window->area();
    window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{room.width, room.height - 72})
        ->pos(room.middle() + Point{0, 36});
    auto* in = window->add<Node>()->pos(room.middle());
    float y = room.height / 2 - 26;
    // Writes one caption with its value right behind it and then lowers y by 36 for the next. The
    // value's label is returned for the line that changes with the bid.
    auto line = [&](std::string_view key, const std::string& value) {
        auto* label = in->add<Label>(L(key), 20, COLOR_NEW_6)->anchor(0, .5f);
        label->pos(-190, y);
        auto* shown = in->add<Label>(value, 20, COLOR_NEW_5)->anchor(0, .5f);
        shown->pos(-190 + label->width() + 4, y);
        y -= 36;
        return shown;
    };
    line("serverbattle_danqianzuigaojia", std::to_string(_maxPrice));
    line("serverbattle_wodechujia", std::to_string(_myPrice));
    line("serverbattle_zuidijiajia", std::to_string(lot().addonPrice));
    y -= 6;
    // Remembers the height of the bid's line, because line() moves y on and the currency and the
    // bar still have to go there.
    float bidY = y;
    line("serverbattle_woyaochujia", "");
    in->add<Label>(L("vipgift_yuanbao"), 20, COLOR_NEW_6)->anchor(0, .5f)->pos(166, bidY);
    y -= 6;
    auto* cost = line("serverbattle_bencichujiahouzhifu", "");
    // The player pays the difference to his former offer: after offering 1000, a bid of 1200 costs
    // 200. The callback holds a reference of its own to the label, so the label lives as long as
    // the callback.
    auto onCount = [this, cost = Ref<Label>(cost)](std::int64_t bid) {
        _auctionNum = bid;
        cost->text(std::to_string(bid - _myPrice) + L("vipgift_yuanbao"));
    };
    // Called once by hand, so the cost is there before the bar is first moved.
    onCount(_auctionNum);
    // The limit is twice HighestBid because the least bid lies above HighestBid when the current
    // price has reached it. The step is at least 1, so a lot without a raise still lets the number
    // change.
    in->add<SetNumbBar>(SetNumbOptions{.minCount = leastBid(),
                                       .maxCount = 2 * HighestBid,
                                       .initCount = _auctionNum,
                                       .var = std::max<std::int64_t>(1, lot().addonPrice)},
                        Callback<void(std::int64_t)>{this, onCount})
        ->pos(44, bidY);
    in->add<Label>(L("serverbattle_jingpaishibaifanhuan"), 16, COLOR_Q_2)->pos(0, y);
    in->add<Button>(UIUtil::YELLOW_FLOWER)
        ->face("word/jingcaihuodong_zi_woyaochujia.png")
        ->name("bid")
        ->size(170, 58)
        ->pos(0, -room.height / 2 + 30)
        ->onTap({this, &ServerBattleTopReward::auction});
}

} // namespace
ZK_MODULE(ServerBattleTopReward)
} // namespace zk
