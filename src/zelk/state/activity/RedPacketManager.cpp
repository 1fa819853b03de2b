/*
 * Keeps the list of red packets and the weekend login data, and patches both with the answers to
 * opening and converting, so neither has to be asked for again. The current packet is remembered
 * by id and looked up at each use, so the choice survives a new list as long as the packet is
 * still in it. Pointers to packets lead into the list and end with its replacement.
 */
#include "state/activity/RedPacketManager.h"

#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Activity.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(RedPacketManager)
ZK_SPENDS(CGOpenRedBagReq, GCOpenRedBagRsp)
ZK_SPENDS(CGSendRedBagReq, GCSendRedBagRsp)
ZK_SPENDS(CGWeekendConvertReq, GCWeekendConvertRsp)

void RedPacketManager::registerAll(bool isRegister) {
    registerCmd(&RedPacketManager::onGCRedBagDataRsp, isRegister);
    registerCmd(&RedPacketManager::onGCOpenRedBagRsp, isRegister);
    registerCmd(&RedPacketManager::onGCWeekLoginDataRsp, isRegister);
    registerCmd(&RedPacketManager::onGCWeekendConvertRsp, isRegister);
}

void RedPacketManager::clear() {
    _packets = {};
    _login = {};
    _current = 0;
}

void RedPacketManager::onGCRedBagDataRsp(const GCRedBagDataRsp& packets) {
    _packets = packets;
    // The expiry of a packet is told relative to this answer, so getEndTime needs the moment it
    // came.
    _told = the<Clock>().now();
}

void RedPacketManager::onGCOpenRedBagRsp(const GCOpenRedBagRsp& opened) {
    _packets.openIncome = opened.openIncome;
    auto found = std::ranges::find(_packets.redBagList, opened.redBagId, &RedPacketRecord::redBagId);
    // The income above counts even when the opened packet is not in the list.
    if (found == _packets.redBagList.end()) return;
    found->isOpen = RedPacketStatus::Opened;
    if (found->lastTimes > 0) --found->lastTimes;
}

void RedPacketManager::onGCWeekendConvertRsp(const GCWeekendConvertRsp& taken) {
    // Only these three fields are taken over; the rest of the login data stays as last told.
    _login.loginPrize = taken.loginPrize;
    _login.extraPrize = taken.extraPrize;
    _login.convertMap = taken.convertMap;
}

const RedPacketRecord* RedPacketManager::find(int redBagId) const {
    auto found = std::ranges::find(_packets.redBagList, redBagId, &RedPacketRecord::redBagId);
    return found == _packets.redBagList.end() ? nullptr : &*found;
}

const RedPacketRecord* RedPacketManager::beside(int way) const {
    const RedPacketRecord* current = getCurRedPackageData();
    if (!current) return nullptr;
    // The index is signed, so a step left from the first packet gives -1 and is turned down by the
    // check below.
    std::ptrdiff_t place = current - _packets.redBagList.data() + way;
    return place < 0 || place >= std::ssize(_packets.redBagList) ? nullptr : &_packets.redBagList[std::size_t(place)];
}

void RedPacketManager::setCurRedPackage(int redBagId) {
    _current = redBagId;
    // Sent after the id is set, so that listeners already find the new packet.
    the<EventManager>().dispatchEvent(EventName::SELECT_CUR_SHOW_RED_PACKET_EVENT);
}

const RedPacketRecord* RedPacketManager::getNextCanRedPackage(int redBagId) const {
    const RedPacketRecord* after = find(redBagId);
    // Addresses within the vector follow list order, so a greater one means a later packet. An id
    // that is not found, such as the 0 of getFirstCanOpenRedPackage, lets the search start at the
    // front.
    for (const RedPacketRecord& packet : _packets.redBagList)
        if ((!after || &packet > after) && packet.isOpen == RedPacketStatus::Unopened && packet.lastTimes > 0)
            return &packet;
    return nullptr;
}

void RedPacketManager::openRedPacket() {
    if (getCurRedPackageData()) request(CGOpenRedBagReq{_current});
}

const RedPacketConfig* RedPacketManager::getredPacketConfig(ItemId itemId) const {
    return require<RedPacketConfig>().find(itemId);
}

} // namespace zk
