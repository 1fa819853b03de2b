/*
 * Keeps one list of red packets in the server's common data, which players and the others both
 * give to and open from. A new packet goes to the front of the list and is announced to those who
 * may open it; opening takes one piece off it and notes the taker in its record. The handlers make
 * the checks that these steps rely on: the item is paid for, a piece is left, and the taker has
 * had none yet. A tick, run for one player on behalf of all, lets the others give and open.
 */
#include "base/PlayerText.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Company.h"
#include "protocol/Chat.h"
#include "tables/Chat.h"

#include <algorithm>

// Red packets: everybody on the server gives and opens the same ones.
namespace zk {
namespace {

constexpr std::size_t MostPackets = 100;
constexpr int FirstGift = 40, GiftEvery = 300, OthersOpenEvery = 4; // seconds
constexpr ItemId OthersGive = 0x20E0F011;
constexpr int NotEnough = 1521, NotAllowed = 6;

struct Packet {
    RedGiftRecord record{};
    std::int64_t guild = 0; // whose members may open it, 0 for all
    RedGiftSplit split = RedGiftSplit::Random;
};
struct Packets {
    std::vector<Packet> all; // the latest first
    // Raised before use, so ids begin at 1 and are not used again when old packets drop out. It
    // also decides which of the others gives next.
    std::int64_t lastId = 0;
    int untilGift = FirstGift;
};

bool mayOpen(const PracticePlayer& player, const Packet& packet) {
    return packet.guild == 0 || packet.guild == player.prop(RoleProp::gangId);
}

// near only lends its server. Nothing is taken from the giver here, so the caller must have been
// paid already.
void give(PracticePlayer& near, const RedGiftConfig& kind, int pieces, RedGiftSplit split, std::string wishes,
          const PlayerInfo& giver, std::int64_t guild) {
    auto& packets = near.server.common.data<Packets>();
    Packet packet{{.redBagId = ++packets.lastId,
                   .openType = kind.openType,
                   .sendPlayer = giver.name,
                   .sex = giver.career,
                   .detail = std::move(wishes),
                   .moneyType = kind.moneyType,
                   .realMoney = kind.money,
                   .lastMoney = kind.money,
                   .openTimes = pieces,
                   .lastTimes = pieces},
                  guild,
                  split};
    packets.all.insert(packets.all.begin(), packet);
    // Each call adds one packet, so dropping one from the back, the oldest, is enough to keep the
    // limit.
    if (packets.all.size() > MostPackets) packets.all.pop_back();
    practiceEach(
        near.server, [&](PracticePlayer& one) { return mayOpen(one, packet); },
        [&](PracticePlayer& one) {
            one.send(GCRedGiftNotify{packet.record, giver});
        });
}

// Whoever opens the last piece gets what is left, so nothing is lost or made.
std::int64_t take(Packet& packet, const PlayerInfo& taker) {
    RedGiftRecord& record = packet.record;
    // Callers must make sure that a piece is left, or this divides by zero. With 100 left in 5
    // pieces usual is 20 and a random piece is 1 to 39, so at least 61 stays for the other four.
    std::int64_t usual = record.lastMoney / record.lastTimes, amount = usual;
    if (record.lastTimes == 1) amount = record.lastMoney;
    else if (packet.split == RedGiftSplit::Random && usual > 1) amount = randomInt(1, int(2 * usual - 1));
    record.lastMoney -= amount;
    --record.lastTimes;
    record.openPlayerList.push_back({taker.playerId, taker.name, amount});
    // Found anew after each piece. On a tie the earlier taker stays the lucky one, since
    // max_element returns the first of equals.
    record.luckyPlayerId = std::ranges::max_element(record.openPlayerList, {}, &RedGiftTaker::number)->playerId;
    return amount;
}

bool hasTaken(const Packet& packet, const PlayerId& id) {
    return std::ranges::count(packet.record.openPlayerList, id, &RedGiftTaker::playerId) > 0;
}

} // namespace

ZK_ANSWER(CGRedGiftDataReq) {
    GCRedGiftDataRsp answer;
    for (const Packet& packet : player.server.common.data<Packets>().all)
        if (mayOpen(player, packet)) answer.redGiftList.push_back(packet.record);
    player.send(answer);
}

ZK_ANSWER(CGSendRedGiftReq) {
    const RedGiftConfig* kind = require<RedGiftConfig>().find(request.itemId);
    if (!kind || request.count < kind->minCount || request.count > kind->maxCount) return;
    std::int64_t guild = kind->openType == RedGiftKind::Guild ? player.prop(RoleProp::gangId) : 0;
    // Without this a player who has no guild would give a packet with guild 0, which everybody may
    // open.
    if (kind->openType == RedGiftKind::Guild && !guild) return player.error(NotAllowed);
    // Taken after the other checks, so that a refused request costs nothing.
    if (!player.takeItem(request.itemId, 1)) return player.error(NotEnough, request.itemId);
    player.send(GCSendRedGiftRsp{request.itemId});
    give(player, *kind, request.count, request.type, plainLine(request.message), practiceInfo(player), guild);
}

// Who comes too late, or again, sees what has come of it.
ZK_ANSWER(CGOpenRedGiftReq) {
    auto& all = player.server.common.data<Packets>().all;
    auto packet = std::ranges::find_if(all, [&](const Packet& one) { return one.record.redBagId == request.redBagId; });
    if (packet == all.end() || !mayOpen(player, *packet)) return;
    // take needs at least one piece left, and one player may have only one piece of a packet.
    if (packet->record.lastTimes > 0 && !hasTaken(*packet, player.role.playerId))
        player.addProp(packet->record.moneyType, take(*packet, practiceInfo(player)));
    player.send(GCOpenRedGiftRsp{packet->record});
}

ZK_NEW_ROLE {
    for (const auto& [key, kind] : require<RedGiftConfig>()) player.addItem(kind.itemId, 2);
}

// The others open what players give, and give something now and then.
ZK_ON_SECOND {
    auto& packets = player.server.common.data<Packets>();
    if (player.server.player() != &player) return; // once for all
    const RedGiftConfig* kind = require<RedGiftConfig>().find(OthersGive);
    const PlayerInfo& other = practiceOthers()[std::size_t(packets.lastId) % practiceOthers().size()];
    if (--packets.untilGift <= 0 && kind) {
        packets.untilGift = GiftEvery;
        give(player, *kind, kind->minCount, RedGiftSplit::Random, kind->anounce.front(), other, 0);
    } else if (packets.untilGift % OthersOpenEvery == 0 && !packets.all.empty()) {
        // The others open just the newest packet, one taker at a time, and leave guild packets and
        // the last piece to players.
        Packet& latest = packets.all.front();
        for (const PlayerInfo& taker : practiceOthers())
            if (!latest.guild && latest.record.lastTimes > 1 && !hasTaken(latest, taker.playerId))
                return void(take(latest, taker));
    }
}

} // namespace zk
