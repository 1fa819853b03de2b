/*
 * Keeps the list of red packets that the player can see and answers what he can still do with
 * each. The full answer of the server replaces the list, while single notices and opened packets
 * go through keep(), which updates or adds one. Whether a packet can be opened and what the player
 * got from it are worked out from its list of takers at each call, so no separate state has to be
 * kept in step. Kinds of packets come from the config table and are matched with the bag.
 */
#include "state/people/LuckyMoneyManager.h"

#include "base/PlayerText.h"
#include "core/Notices.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "loaddata/LuckyMoney.h"
#include "state/item/BagManager.h"
#include "state/people/GangManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <charconv>

namespace zk {

ZK_MANAGER(LuckyMoneyManager)
ZK_SPENDS(CGSendRedGiftReq, GCSendRedGiftRsp)

namespace {

constexpr std::size_t MostPackets = 200;

// Names and messages are written by other players, so every packet passes through here before it
// is stored. The screens can then show the list as it is.
RedGiftRecord tidy(RedGiftRecord packet) {
    makePlainName(packet.sendPlayer);
    packet.detail = plainLine(packet.detail);
    return packet;
}

} // namespace

void LuckyMoneyManager::registerAll(bool isRegister) {
    registerCmd(&LuckyMoneyManager::onGCRedGiftDataRsp, isRegister);
    registerCmd(&LuckyMoneyManager::onGCRedGiftNotify, isRegister);
    registerCmd(&LuckyMoneyManager::onGCOpenRedGiftRsp, isRegister);
}

// ---- kinds

std::vector<const RedGiftConfig*> LuckyMoneyManager::getredPacketConfigByType(RedGiftKind kind) const {
    std::vector<const RedGiftConfig*> list;
    for (const auto& [key, row] : require<RedGiftConfig>())
        if (row.openType == kind) list.push_back(&row);
    return list;
}

const RedGiftConfig* LuckyMoneyManager::getredPacketConfigByItemId(ItemId itemId) const {
    return require<RedGiftConfig>().find(itemId);
}

bool LuckyMoneyManager::isRed(RedGiftKind kind) const {
    // Items for a guild packet are of no use outside a guild, so they light nothing there.
    if (kind == RedGiftKind::Guild && !the<GangManager>().isGangMember()) return false;
    return std::ranges::any_of(getredPacketConfigByType(kind), [](const RedGiftConfig* row) {
        return the<BagManager>().getItemCount(row->itemId) > 0;
    });
}

int LuckyMoneyManager::getGuildPlayerNum() const { return int(the<GangManager>().getGangMemberData().size()); }

void LuckyMoneyManager::SendRedGiftRsq(ItemId itemId, int count, RedGiftSplit type, const std::string& message) {
    request(CGSendRedGiftReq{itemId, count, type, message});
}

// ---- packets

void LuckyMoneyManager::RedGiftDataReq() { request(CGRedGiftDataReq{}); }
void LuckyMoneyManager::OpenRedGiftReq(std::int64_t redBagId) { request(CGOpenRedGiftReq{redBagId}); }

void LuckyMoneyManager::onGCRedGiftDataRsp(const GCRedGiftDataRsp& answer) {
    // The answer is the whole list, so the old one goes first. Its order is kept, and what exceeds
    // MostPackets is dropped from the end.
    _packets.clear();
    for (const RedGiftRecord& packet : answer.redGiftList)
        if (_packets.size() < MostPackets) _packets.push_back(tidy(packet));
}

void LuckyMoneyManager::onGCRedGiftNotify(const GCRedGiftNotify& notify) { keep(notify.redGift); }

void LuckyMoneyManager::onGCOpenRedGiftRsp(const GCOpenRedGiftRsp& answer) {
    keep(answer.redGift);
    openScreen(LuckyMoneyGainData{answer.redGift.redBagId});
}

void LuckyMoneyManager::keep(RedGiftRecord packet) {
    // A known packet is replaced where it stands, so opening an old one doesn't move it to the
    // top. A new one goes to the front, and with 200 held already the last one falls out.
    auto known = std::ranges::find(_packets, packet.redBagId, &RedGiftRecord::redBagId);
    if (known != _packets.end()) return void(*known = tidy(std::move(packet)));
    _packets.insert(_packets.begin(), tidy(std::move(packet)));
    if (_packets.size() > MostPackets) _packets.pop_back();
}

const RedGiftRecord* LuckyMoneyManager::getRedPacketInfoById(std::int64_t redBagId) const {
    auto known = std::ranges::find(_packets, redBagId, &RedGiftRecord::redBagId);
    return known == _packets.end() ? nullptr : &*known;
}

std::int64_t LuckyMoneyManager::getMoneyFromPacket(std::int64_t redBagId) const {
    const RedGiftRecord* packet = getRedPacketInfoById(redBagId);
    // 0 stands both for an unknown packet and for one that the player hasn't taken from.
    if (!packet) return 0;
    auto own = std::ranges::find(packet->openPlayerList, the<RoleManager>().getPlayerId(), &RedGiftTaker::playerId);
    return own == packet->openPlayerList.end() ? 0 : own->number;
}

bool LuckyMoneyManager::isCanOpen(std::int64_t redBagId) const {
    const RedGiftRecord* packet = getRedPacketInfoById(redBagId);
    // Needs shares left, membership for a guild packet, and no entry of the player among the
    // takers, since each may take once.
    if (!packet || packet->lastTimes <= 0) return false;
    if (packet->openType == RedGiftKind::Guild && !the<GangManager>().isGangMember()) return false;
    return std::ranges::count(packet->openPlayerList, the<RoleManager>().getPlayerId(), &RedGiftTaker::playerId) == 0;
}

std::int64_t LuckyMoneyManager::getUnOpenPacketId() const {
    for (const RedGiftRecord& packet : _packets)
        if (isCanOpen(packet.redBagId)) return packet.redBagId;
    return 0;
}

void LuckyMoneyManager::openPacket(std::string_view redBagId) {
    // Text that isn't a number, or is too large for one, leaves 0 here. No packet is expected
    // under 0, as getUnOpenPacketId() uses it for none, so such text ends in the notice below.
    std::int64_t id = 0;
    std::from_chars(redBagId.data(), redBagId.data() + redBagId.size(), id);
    if (isCanOpen(id)) openScreen(LuckyMoneyTipsData{id});
    else if (getRedPacketInfoById(id)) openScreen(LuckyMoneyGainData{id});
    else tellKey("chat_packet_gone");
}

} // namespace zk
