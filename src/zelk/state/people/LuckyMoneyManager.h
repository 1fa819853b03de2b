#pragma once
#include "core/Processable.h"
#include "protocol/Chat.h"
#include "tables/Chat.h"

#include <string_view>

namespace zk {

// The red packets that players give each other.
class LuckyMoneyManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _packets.clear(); }

    // ---- kinds, each by the item that it takes
    std::vector<const RedGiftConfig*> getredPacketConfigByType(RedGiftKind kind) const;
    const RedGiftConfig* getredPacketConfigByItemId(ItemId itemId) const; // nothing for other items
    bool isRed(RedGiftKind kind) const;                                   // the player can give one
    int getGuildPlayerNum() const;
    void SendRedGiftRsq(ItemId itemId, int count, RedGiftSplit type, const std::string& message);

    // ---- packets, the latest first
    void RedGiftDataReq();
    const std::vector<RedGiftRecord>& getRedPacketList() const { return _packets; }
    const RedGiftRecord* getRedPacketInfoById(std::int64_t redBagId) const; // nothing for an unknown one
    bool isCanOpen(std::int64_t redBagId) const;
    std::int64_t getMoneyFromPacket(std::int64_t redBagId) const; // that the player has got, 0 for nothing
    std::int64_t getUnOpenPacketId() const;                       // 0 for none
    void OpenRedGiftReq(std::int64_t redBagId);
    void openPacket(std::string_view redBagId); // opens it, or shows what has come of it

private:
    void onGCRedGiftDataRsp(const GCRedGiftDataRsp& answer);
    void onGCRedGiftNotify(const GCRedGiftNotify& notify);
    void onGCOpenRedGiftRsp(const GCOpenRedGiftRsp& answer);
    void keep(RedGiftRecord packet);

    std::vector<RedGiftRecord> _packets;
};

} // namespace zk
