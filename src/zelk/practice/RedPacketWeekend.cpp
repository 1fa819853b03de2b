/*
 * Runs the login prizes, the exchanges and the red packets of the weekend, and supplies the
 * numbers for two rankings. A player's packets live in his own data and are renewed whenever they
 * are looked up after expiring, so the code here reaches them through one function. Opening and
 * sending both pay bound gold, are limited separately, and report their gain under one key, by
 * which a ranking is shown and paid. Sending also puts a packet into the lists of the other
 * players.
 */
#include "base/Clock.h"
#include "base/Numbers.h"
#include "base/PlayerText.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Company.h"
#include "practice/World.h"
#include "protocol/RedPacket.h"
#include "protocol/RoleProp.h"
#include "tables/Offers.h"

#include <algorithm>

// The weekend of red packets: prizes for logging in, exchanges, packets that pay bound gold, and two rankings.
namespace zk {
namespace {

constexpr int Reason = 93;
constexpr std::int64_t MostIncome = 5000;            // of each kind; the packet that goes beyond it still pays in full
// Gains are recorded under this key, and the ranking is both shown and paid by it, so the uses
// must agree.
constexpr std::string_view Gained = "redPacketGain"; // bound gold
enum Error : int { TooLittleGold = 3, TooLittleBound = 127606, NotNow = NoSuchActivity, EnoughGained = 130002 };

// lastId goes on counting when the packets are renewed. Ids are therefore not used again, and a
// higher one means a packet he has not seen.
struct WeekendPackets {
    std::vector<RedPacketRecord> all{};
    std::int64_t opened = 0, sent = 0; // what they have brought him
    double until = 0;                  // when the present ones expire
    int lastId = 0;
    ZK_FIELDS(all, opened, sent, until, lastId)
};
// How often he has made each exchange, by its number counted from 1.
struct Exchanges {
    std::map<int, int> made{};
    ZK_FIELDS(made)
};

// The prize for logging in can be had each day, and once more by who recharges.
struct WeekLogin : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    bool isDaily() override { return true; }
    std::vector<int> keys() override { return {1, 2}; }
    // A claimed key is done. Otherwise key 1 can be had at once, while key 2 needs key 1 to be
    // claimed and a recharge today. The call to itself asks only about key 1 and so ends there.
    AMState state(int key) override {
        if (std::ranges::find(claimed(), key) != claimed().end()) return AMState::kGot;
        bool can = key == 1 || (key == 2 && state(1) == AMState::kGot && today(Deed::Recharged) > 0);
        return can ? AMState::kCanGet : AMState::kDisable;
    }
    // Both keys give the same prize.
    std::vector<Reward> prize(int) override {
        return {cfg.otherParam.loginPrize.begin(), cfg.otherParam.loginPrize.end()};
    }
    RedPacketPrize stateOf(int key) {
        // Indexed by the number of the AMState, so the order here must follow that enum.
        constexpr RedPacketPrize States[] = {RedPacketPrize::CanNotGet, RedPacketPrize::CanGet, RedPacketPrize::Geted};
        return States[int(state(key))];
    }
    void tell() override {
        player.send(GCWeekLoginDataRsp{closeTime(), stateOf(1), stateOf(2), player.data<Exchanges>().made});
    }
    bool exchange(int key) {
        if (key < 1 || key > int(cfg.reward.size())) return false;
        // Keys count from 1 and the list from 0, hence the range test above.
        const ActivityReward& offer = cfg.reward[std::size_t(key) - 1];
        int& made = player.data<Exchanges>().made[key];
        // A count of zero means the exchange has no limit.
        if (offer.count > 0 && made >= offer.count) return player.error(NotNow), false;
        // Anything but bound gold is charged as gold.
        int currency = offer.moneyType == RoleProp::bindGold ? RoleProp::bindGold : RoleProp::gold;
        if (player.prop(currency) < offer.costMoney) // nobody has asked him whether gold may help out
            return player.error(currency == RoleProp::gold ? TooLittleGold : TooLittleBound), false;
        // Reached only when the chosen currency covers the price by itself, so the exchange is
        // counted right after.
        player.pay(currency, offer.costMoney);
        ++made;
        practiceGive(player, {offer.prize.begin(), offer.prize.end()}, Reason);
        return true;
    }
};
ZK_PRACTICE_ACTIVITY(WeekLogin, 47)

// Others hand out packets again and again.
WeekendPackets& packetsOf(PracticePlayer& player) {
    constexpr int Lasting = 1800;
    constexpr std::int64_t Amounts[] = {88, 188, 388, 666};
    auto& packets = player.data<WeekendPackets>();
    double now = the<Clock>().now();
    // Renews on expiry, and also when the end lies more than 1800 seconds ahead, which happens if
    // the clock has gone back. Packets received from other players are dropped along with the old
    // ones.
    if (packets.until <= now || packets.until > now + Lasting) {
        packets.all.clear();
        packets.until = now + Lasting;
        // Opening costs a quarter of the amount and brings a third, both rounded down: 88 costs 22
        // and pays 29.
        for (std::int64_t amount : Amounts)
            packets.all.push_back({.redBagId = ++packets.lastId,
                                   .virtualMoney = amount,
                                   .openMoney = amount / 4,
                                   .openTimes = 10,
                                   .lastTimes = 6,
                                   .detail = "恭喜发财，大吉大利！"});
    }
    // The seconds left are worked out at each call, which also sets them for packets that other
    // players have added since.
    for (RedPacketRecord& packet : packets.all) packet.invalidTime = int(packets.until - now);
    return packets;
}

// The packets of others, which mark their page until he has seen them.
struct SeenPackets {
    int last = 0;
    ZK_FIELDS(last)
};
// Has no prizes to claim and no page of its own to send; it exists for the mark.
struct Unpacking : PracticeActivity {
    using PracticeActivity::PracticeActivity;
    std::vector<int> keys() override { return {}; }
    bool beckons() override {
        // Looking may itself renew the packets and raise lastId, so the mark comes back with each
        // new set until his income from opening has reached the limit.
        auto& packets = packetsOf(player);
        return packets.opened < MostIncome && packets.lastId > player.data<SeenPackets>().last;
    }
    void hasPlayed() override { player.data<SeenPackets>().last = packetsOf(player).lastId; }
    void tell() override {}
};
ZK_PRACTICE_ACTIVITY(Unpacking, 42)

bool weekendRuns(PracticePlayer& player) {
    // One activity decides about opening and sending alike; without its row neither is possible.
    const ActivityConfig* cfg = require<ActivityConfig>().find(470002);
    return cfg && practiceRuns(player, *cfg);
}

} // namespace

ZK_ANSWER(CGWeekLoginDataReq) {
    // Without such an activity nothing is sent.
    if (auto login = practiceActivity(player, request.activityId)) login->tell();
}

ZK_ANSWER(CGWeekendConvertReq) {
    auto login = practiceActivity<WeekLogin>(player, request.activityId);
    if (!login) return player.error(NotNow);
    if (request.kind == 2) {
        // The exchange itself sends the errors for a used-up limit or too little money.
        if (!login->exchange(request.key)) return;
    } else {
        // The request does not say which login prize is meant: it is the first until that is
        // claimed, then the second, and the state decides whether it can be had.
        int key = login->state(1) == AMState::kGot ? 2 : 1;
        if (login->state(key) != AMState::kCanGet) return player.error(NotNow);
        login->give(key);
    }
    player.send(GCWeekendConvertRsp{login->stateOf(1), login->stateOf(2), player.data<Exchanges>().made});
}

ZK_ANSWER(CGRedBagDataReq) {
    auto& packets = packetsOf(player);
    // Stored before the marks are renewed, since beckons compares against it.
    if (request.isLooking) player.data<SeenPackets>().last = packets.lastId;
    practiceMarks(player);
    // The limit is sent twice because income from opening and from sending is counted apart.
    player.send(GCRedBagDataRsp{packets.all, packets.opened, MostIncome, packets.sent, MostIncome});
}

ZK_ANSWER(CGOpenRedBagReq) {
    auto& packets = packetsOf(player);
    auto packet = std::ranges::find(packets.all, request.redBagId, &RedPacketRecord::redBagId);
    // He can open each packet once, and only while it has openings left.
    if (!weekendRuns(player) || packet == packets.all.end() || packet->isOpen == RedPacketStatus::Opened ||
        packet->lastTimes <= 0)
        return player.error(NotNow);
    // Tested before the gain is added: at 4990 a packet of 666 still pays its 222 and brings him
    // to 5212.
    if (packets.opened >= MostIncome) return player.error(EnoughGained);
    // Compared here so that bound gold alone must cover the price.
    if (player.prop(RoleProp::bindGold) < packet->openMoney) return player.error(TooLittleBound);
    player.pay(RoleProp::bindGold, packet->openMoney);
    packet->isOpen = RedPacketStatus::Opened;
    --packet->lastTimes;
    std::int64_t gain = packet->virtualMoney / 3;
    player.addProp(RoleProp::bindGold, gain, Reason);
    // Counts the full gain; the price of opening is not subtracted.
    packets.opened += gain;
    practiceDid(player, Gained, gain);
    player.send(GCOpenRedBagRsp{packet->redBagId, packets.opened});
}

// One item makes a packet. Others open it at once as often as they can, and who else is here finds it in his list.
ZK_ANSWER(CGSendRedBagReq) {
    const RedPacketConfig* cfg = require<RedPacketConfig>().find(request.itemId);
    auto offers = [](const auto& choices, auto choice) { return std::ranges::find(choices, choice) != choices.end(); };
    // The three numbers come from the request and must be among the choices in the item's row,
    // because the gain is made of two of them.
    if (!cfg || !offers(cfg->openTimes, request.count) || !offers(cfg->virtualMoney, request.virtualMoney) ||
        !offers(cfg->openMoney, request.openMoney) || !weekendRuns(player))
        return player.error(NotNow);
    auto& packets = packetsOf(player);
    if (packets.sent >= MostIncome) return player.error(EnoughGained);
    // Last of the tests, as it uses up the item.
    if (!player.takeItem(request.itemId, 1, Reason)) return player.error(NotNow);
    // The sender earns as if every opening had been paid to him: a price of 100 opened 10 times
    // gives 1000. The amount inside matters only to those who open it.
    std::int64_t gain = mulClamped(request.openMoney, request.count);
    player.addProp(RoleProp::bindGold, gain, Reason);
    packets.sent += gain;
    practiceDid(player, Gained, gain);
    practiceEach(
        player.server, [&](PracticePlayer& other) { return &other != &player; },
        [&](PracticePlayer& other) {
            // Fetched through packetsOf so that an expired list is renewed first; added to the old
            // list, the packet would vanish at the next look. The id comes from the receiver's own
            // count.
            auto& theirs = packetsOf(other);
            theirs.all.push_back({.redBagId = ++theirs.lastId,
                                  .virtualMoney = request.virtualMoney,
                                  .openMoney = request.openMoney,
                                  .openTimes = request.count,
                                  .lastTimes = request.count,
                                  .detail = plainLine(request.detail)});
        });
    player.send(GCSendRedBagRsp{});
}

// Ranks by bound gold spent, unlike the next one, which goes by what packets have brought.
ZK_ANSWER(CGFoolRankDataReq) {
    if (auto ranks = practiceRanks(player, request.activityId, Deed::SpentBound))
        player.send(GCFoolRankDataRsp{ranks->closeTime, ranks->places, ranks->amount});
}
ZK_ANSWER(CGRedBagRankReq) {
    if (auto ranks = practiceRanks(player, request.activityId, Gained))
        player.send(GCRedBagRankRsp{ranks->closeTime, ranks->places, ranks->amount});
}

// Pays by the same two keys that the answers above show, so that places and prizes agree.
ZK_ON_SECOND {
    practicePayRanking(player, 430001, Deed::SpentBound);
    practicePayRanking(player, 440001, Gained);
}

ZK_NEW_ROLE {
    int count = 3;
    for (const auto& [key, packet] : require<RedPacketConfig>())
        if (count > 1) player.addItem(ItemId(key.number), count--);
}

} // namespace zk
