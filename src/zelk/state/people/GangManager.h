#pragma once
#include "core/Processable.h"
#include "protocol/Guild.h"

namespace zk {

// The player's guild.
class GangManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _gang = {}; }

    bool isGangMember() const;
    bool isGangBangZhu() const; // he leads it
    GangRecord& getGangInfoData() { return _gang; }
    double getRewardRate() const { return 1 + .05 * (_gang.level - 1); } // members of a greater guild gain more with it
    // The guild's screen, or the list of guilds for a player who has none.
    void openGangModule();
    void openGangMainModule() { openGangModule(); }

private:
    void onGCGangInfoRsp(const GCGangInfoRsp& answer) { _gang = answer.gangData; }

    GangRecord _gang;
};

} // namespace zk
