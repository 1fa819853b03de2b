/*
 * Lets two players, or a player and one of the simulated people, exchange items and money. An
 * invitation is kept as asked in the asker's Trading; acceptance replaces it with a Swap that both
 * sides share. Each side then makes one fixed offer, and when both are sure, finish moves
 * everything. The tick handles time limits and plays the part of the simulated people. Refusing,
 * cancelling, leaving or running out of time clears the Trading of those involved.
 */
#include "base/Clock.h"
#include "base/Instance.h"
#include "practice/Company.h"
#include "practice/People.h"
#include "practice/Trade.h"
#include "protocol/GameDef.h"
#include "protocol/Trade.h"

#include <algorithm>

// Two players swap things and money. Nothing leaves a bag before both have agreed to the same two offers; then all of
// it changes hands in one step. So whatever ends a swap earlier, each side simply still has what was his.
namespace zk {
namespace {

constexpr int Lasts = 90, AskedFor = 30, AnswersAfter = 2, ThinksFor = 4; // seconds
constexpr std::size_t MostItems = 4;                                      // that the player sees
constexpr ItemId PeoplesGoods = 0x200C0103;

struct Side {
    PlayerInfo who;
    TradeOffer offer{};
};
// Shared by the Trading of both sides, so a change made for one is seen by the other. It lives
// until both have let go of it.
struct Swap {
    int id = 0;
    std::int64_t begun = 0, changed = 0;
    Side sides[2];
};
// Holds an open question or a running swap, not both: inviting is refused during a swap, and begin
// overwrites the question.
struct Trading {
    std::shared_ptr<Swap> swap{};
    PlayerId asked{}; // who hasn't answered him yet
    std::int64_t askedAt = 0;
};
struct LastSwap {
    int id = 0;
};

std::int64_t now() { return std::int64_t(the<Clock>().now()); }

// Anyone who isn't the first side counts as the second, so ask only for a player who takes part.
int sideOf(const Swap& swap, const PracticePlayer& player) {
    return swap.sides[0].who.playerId == player.role.playerId ? 0 : 1;
}

void tell(PracticeServer& server, Swap& swap) {
    // Every message restarts the pause that a simulated partner waits before his next step.
    swap.changed = now();
    // Each side gets the data from his own point of view. A simulated partner has no connected
    // player and is passed over.
    for (int i : {0, 1})
        if (PracticePlayer* player = server.player(swap.sides[i].who.playerId))
            player->send(GCTradeDataNotify{.tradeId = swap.id,
                                           .playerInfo = swap.sides[1 - i].who,
                                           .own = swap.sides[i].offer,
                                           .other = swap.sides[1 - i].offer,
                                           .time = int(now() - swap.begun)});
}

// Callers must pass a pointer of their own. Handing over the one inside Trading would empty it
// halfway, as that is reset here.
void end(PracticeServer& server, const std::shared_ptr<Swap>& swap, TradeEnd reason) {
    for (int i : {0, 1})
        if (PracticePlayer* player = server.player(swap->sides[i].who.playerId)) {
            player->data<Trading>() = {};
            player->send(GCTradeEndNotify{swap->id, reason, swap->sides[1 - i].who.name});
        }
}

// The id is 0 because no swap came about; real ones count from 1.
void refuse(PracticePlayer& asker, TradeEnd reason, const std::string& name) {
    asker.data<Trading>() = {};
    asker.send(GCTradeEndNotify{0, reason, name});
}

void takeBackQuestion(PracticePlayer& asker) {
    // Clears before telling, and returns the old question so the asked player can still be found.
    Trading old = std::exchange(asker.data<Trading>(), {});
    if (PracticePlayer* asked = old.asked.empty() ? nullptr : asker.server.player(old.asked))
        asked->send(GCTradeEndNotify{0, TradeEnd::Cancelled, asker.role.roleName});
}

void begin(PracticePlayer& asker, const PlayerInfo& other) {
    auto swap = std::make_shared<Swap>();
    swap->id = ++asker.server.common.data<LastSwap>().id;
    swap->begun = now();
    swap->sides[0].who = practiceInfo(asker);
    swap->sides[1].who = other;
    // This also drops a question that the accepting player had open himself. A later answer to it
    // no longer matches and is told Cancelled.
    for (const Side& side : swap->sides)
        if (PracticePlayer* player = asker.server.player(side.who.playerId)) player->data<Trading>() = {swap};
    tell(asker.server, *swap);
}

// Nothing when he doesn't have what he offers, or may not give it away.
std::optional<TradeOffer> offerOf(PracticePlayer& player, const CGTradeReadyReq& request) {
    TradeOffer offer{.gold = request.gold, .tael = request.tael, .isReady = true};
    if (request.itemPosList.size() > MostItems || request.gold < 0 || request.tael < 0) return {};
    if (request.gold > player.prop(RoleProp::gold) || request.tael > player.prop(RoleProp::tael)) return {};
    for (auto [pos, count] : request.itemPosList) {
        const ItemRecord* item = player.itemAt(GameDef::BAGTYPE_BAG, pos);
        if (!item || !item->bind || count < 1 || count > item->count) return {};
        // One position may appear only once, since each count is checked against the full stack: 3
        // and 3 out of 5 would both pass.
        if (std::ranges::count(offer.itemList, pos, &ItemRecord::pos)) return {};
        offer.itemList.push_back(*item);
        // The record in the offer is a copy with the offered count; the bag keeps its stack.
        offer.itemList.back().count = count;
    }
    return offer;
}

bool isSame(TradeOffer one, TradeOffer other) {
    // Agreement isn't part of the offer, so it is made equal in these copies before their encoded
    // bytes are compared.
    one.isSure = other.isSure;
    Bytes first, second;
    encode(one, first), encode(other, second);
    return first == second;
}

// Both bags and purses are worked out first, and only then changed.
TradeEnd finish(PracticeServer& server, Swap& swap) {
    struct Change {
        PracticePlayer* player;
        PracticeBag bag;
        std::int64_t gold, tael;
    };
    std::vector<Change> changes;
    for (int i : {0, 1}) {
        const TradeOffer &gives = swap.sides[i].offer, &gets = swap.sides[1 - i].offer;
        PracticePlayer* player = server.player(swap.sides[i].who.playerId);
        if (!player) continue; // one of the people
        // Checked again, because he may have spent or moved things since he offered them. Trying
        // the bag without the gains first tells Changed apart from BagFull.
        bool hasAll = player->prop(RoleProp::gold) >= gives.gold && player->prop(RoleProp::tael) >= gives.tael &&
                      practiceBagAfter(*player, gives.itemList, {});
        if (!hasAll) return TradeEnd::Changed;
        auto bag = practiceBagAfter(*player, gives.itemList, gets.itemList);
        if (!bag) return TradeEnd::BagFull;
        // Money moves as one difference: giving 100 gold and getting 30 becomes -70.
        changes.push_back({player, std::move(*bag), gets.gold - gives.gold, gets.tael - gives.tael});
    }
    // Reached only when both sides passed, so a failure on the second leaves the first untouched.
    for (Change& change : changes) {
        practiceSetBag(*change.player, std::move(change.bag));
        if (change.gold) change.player->addProp(RoleProp::gold, change.gold);
        if (change.tael) change.player->addProp(RoleProp::tael, change.tael);
    }
    return TradeEnd::Done;
}

void agree(PracticeServer& server, const std::shared_ptr<Swap>& swap, int side) {
    swap->sides[side].offer.isSure = true;
    // The first to agree only marks his side and both are told; the Cancelled set here isn't sent.
    // The second triggers finish, and its result ends the swap, after a last tell if it is Done.
    TradeEnd reason = swap->sides[1 - side].offer.isSure ? finish(server, *swap) : TradeEnd::Cancelled;
    if (reason == TradeEnd::Done || !swap->sides[1 - side].offer.isSure) tell(server, *swap);
    if (swap->sides[1 - side].offer.isSure) end(server, swap, reason);
}

// People buy what the player gives a little below its price, and have gems for his gold.
TradeOffer peoplesOffer(const TradeOffer& players) {
    std::int64_t worth = 0;
    for (const ItemRecord& item : players.itemList) worth += practiceFairPrice(item.itemId) * item.count;
    // Items worth 1000 bring 900 gold. Offered gold buys whole gems, up to 99: 250 at a price of
    // 100 would give 2.
    TradeOffer offer{.gold = worth * 9 / 10, .isReady = true};
    if (int count = int(std::min<std::int64_t>(players.gold / practiceFairPrice(PeoplesGoods), 99)); count > 0)
        offer.itemList = {{.itemId = PeoplesGoods, .count = count, .bind = 1}};
    return offer;
}

} // namespace

ZK_ANSWER(CGTradeInviteReq) {
    Trading& own = player.data<Trading>();
    if (own.swap || request.playerId == player.role.playerId) return;
    // Asking someone else withdraws the earlier question first; asking the same one again just
    // restarts its time.
    if (own.asked != request.playerId) takeBackQuestion(player);
    PracticePlayer* other = request.playerId.empty() ? nullptr : player.server.player(request.playerId);
    const PlayerInfo* person = practiceOther(request.playerId);
    if (!other && !person)
        return refuse(player, TradeEnd::Away, practiceRole(player.server, request.playerId).roleName);
    if (other && other->data<Trading>().swap) return refuse(player, TradeEnd::Busy, other->role.roleName);
    own.asked = request.playerId;
    own.askedAt = now();
    // A simulated person gets no message. The asker's tick answers for him two seconds later.
    if (other) other->send(GCTradeInviteNotify{practiceInfo(player)});
}

ZK_ANSWER(CGTradeAnswerReq) {
    PracticePlayer* asker = request.playerId.empty() ? nullptr : player.server.player(request.playerId);
    // An answer counts only while the asker is still waiting for exactly this player. If he isn't,
    // an acceptance is told that the question has lapsed.
    if (!asker || asker->data<Trading>().asked != player.role.playerId) {
        if (request.isAccepted && !player.data<Trading>().swap)
            player.send(
                GCTradeEndNotify{0, TradeEnd::Cancelled, practiceRole(player.server, request.playerId).roleName});
        return;
    }
    if (!request.isAccepted)
        return refuse(*asker, request.isBusy ? TradeEnd::Busy : TradeEnd::Refused, player.role.roleName);
    if (player.data<Trading>().swap) return refuse(*asker, TradeEnd::Busy, player.role.roleName);
    begin(*asker, practiceInfo(player));
}

ZK_ANSWER(CGTradeReadyReq) {
    auto swap = player.data<Trading>().swap;
    if (!swap) return;
    auto offer = offerOf(player, request);
    TradeOffer& own = swap->sides[sideOf(*swap, player)].offer;
    // A ready offer is final. Sending the same again does nothing, while another one, or one he
    // can't cover, ends the swap, so nobody agrees to something that changed under him.
    if (!offer || (own.isReady && !isSame(own, *offer))) return end(player.server, swap, TradeEnd::Changed);
    if (own.isReady) return;
    own = std::move(*offer);
    tell(player.server, *swap);
}

ZK_ANSWER(CGTradeSureReq) {
    auto swap = player.data<Trading>().swap;
    // The id keeps a late confirmation of an earlier swap from agreeing to this one.
    if (!swap || swap->id != request.tradeId) return;
    if (swap->sides[0].offer.isReady && swap->sides[1].offer.isReady) agree(player.server, swap, sideOf(*swap, player));
}

ZK_ANSWER(CGTradeCancelReq) {
    Trading& own = player.data<Trading>();
    if (auto swap = own.swap) return end(player.server, swap, TradeEnd::Cancelled);
    takeBackQuestion(player);
}

ZK_ON_LEAVE {
    if (auto swap = player.data<Trading>().swap) end(player.server, swap, TradeEnd::Away);
    takeBackQuestion(player);
}

// Either player's tick can end the swap after 90 seconds; as end clears both, the other doesn't
// repeat it. A simulated partner acts only after 4 quiet seconds: once to answer a ready offer,
// and again to agree after the player is sure.
ZK_ON_SECOND {
    Trading& own = player.data<Trading>();
    if (!own.asked.empty()) {
        const PlayerInfo* person = player.server.player(own.asked) ? nullptr : practiceOther(own.asked);
        if (person && now() - own.askedAt >= AnswersAfter) return begin(player, *person);
        if (now() - own.askedAt < AskedFor) return;
        // The name is looked up first, because takeBackQuestion clears own.asked.
        std::string name = practiceRole(player.server, own.asked).roleName;
        takeBackQuestion(player);
        return refuse(player, TradeEnd::TimeOut, name);
    }
    auto swap = own.swap;
    if (!swap) return;
    if (now() - swap->begun >= Lasts) return end(player.server, swap, TradeEnd::TimeOut);
    int side = sideOf(*swap, player);
    const TradeOffer& players = swap->sides[side].offer;
    Side& other = swap->sides[1 - side];
    if (player.server.player(other.who.playerId) || !players.isReady || now() - swap->changed < ThinksFor) return;
    if (!other.offer.isReady) {
        other.offer = peoplesOffer(players);
        tell(player.server, *swap);
    } else if (players.isSure) {
        agree(player.server, swap, 1 - side);
    }
}

} // namespace zk
