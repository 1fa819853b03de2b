#pragma once
#include "core/Processable.h"
#include "protocol/RedPacket.h"
#include "tables/Offers.h"

namespace zk {

// The weekend of red packets: those that others have handed out, the player's own gains, and the prizes for logging in.
// One packet is the current one, which he looks at and opens.
class RedPacketManager : public BaseManager {
public:
    static constexpr int kWeekLogin = 470002; // the activity whose end is that of the whole weekend

    void registerAll(bool isRegister) override;
    void clear() override;

    // ---- packets
    void reqRedList(bool isLooking = true) { request(CGRedBagDataReq{isLooking}); } // which marks them as seen
    const std::vector<RedPacketRecord>& getList() const { return _packets.redBagList; }
    double getEndTime(const RedPacketRecord& packet) const { return _told + packet.invalidTime; } // when it expires
    void resetRedPacketId() { _current = 0; }
    void setCurRedPackage(int redBagId);
    const RedPacketRecord* getCurRedPackageData() const { return find(_current); }
    // Before and after the current one; nothing at the ends of the list.
    const RedPacketRecord* getNextLeftRedPackage() const { return beside(-1); }
    const RedPacketRecord* getNextRightRedPackage() const { return beside(1); }
    const RedPacketRecord* getFirstCanOpenRedPackage() const { return getNextCanRedPackage(0); }
    const RedPacketRecord* getNextCanRedPackage(int redBagId) const; // after that one
    void openRedPacket();
    void sendPacket(const CGSendRedBagReq& packet) { request(packet); }
    std::int64_t getOpenIncome() const { return _packets.openIncome; }
    std::int64_t openLimit() const { return _packets.openLimit; }
    std::int64_t getSendIncome() const { return _packets.sendIncome; }
    std::int64_t sendLimit() const { return _packets.sendLimit; }
    const RedPacketConfig* getredPacketConfig(ItemId itemId) const; // nothing for an item that is no red packet

    // ---- logging in
    void reqWeekLoginData(int activityId) { request(CGWeekLoginDataReq{activityId}); }
    void reqWeekendConvert(int activityId, int kind, int key = 0) {
        request(CGWeekendConvertReq{activityId, kind, key});
    }
    const GCWeekLoginDataRsp& getWeekLoginDataInfo() const { return _login; }

private:
    const RedPacketRecord* find(int redBagId) const;
    const RedPacketRecord* beside(int way) const;
    void onGCRedBagDataRsp(const GCRedBagDataRsp& packets);
    void onGCOpenRedBagRsp(const GCOpenRedBagRsp& opened);
    void onGCWeekLoginDataRsp(const GCWeekLoginDataRsp& login) { _login = login; }
    void onGCWeekendConvertRsp(const GCWeekendConvertRsp& taken);

    GCRedBagDataRsp _packets;
    double _told = 0; // when the packets were told
    int _current = 0;
    GCWeekLoginDataRsp _login;
};

} // namespace zk
