#pragma once
#include "module/modules/CopyModule/processor/BaseProcessor.h"
#include "protocol/CopyRoom.h"

namespace zk {

// The copy in which a team gains experience.
class Processor11 : public BaseProcessor {
public:
    void load(const Data& loadData = {}) override;
    void onEnterWorld(int worldId, WorldConfig* scene) override;
    void onLeaveWorld() override;
    CopyOverData getResultData(const GCCopyResultNotify& result,
                               std::optional<GCCopyPickItemInfoRsp> pickData = {}) override;
    bool checkJoinTeamCdt(int copyId); // may he join a team for that copy? A refusal tells why

protected:
    void registerAll(bool isRegister) override;

private:
    void onKills(const GCCopyRoomExpDataNotify& notify) { _killMonsterNum = notify.killMonsterNum; }
    std::int64_t _killMonsterNum = 0;
};

} // namespace zk
