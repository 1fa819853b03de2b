#pragma once
#include "core/Processable.h"
#include "events/Battle.h"
#include "protocol/DailyActivity.h"

#include <optional>

namespace zk {

// The escort that the player is on. Panels are told when it begins and ends.
class EscortManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _info.reset(); }

    std::optional<EscortInfo> getEscortInfo() const; // nothing while none runs
    ObjId getTakeNpcId() const { return "60111"; }
    ObjId getCommitNpcId() const { return "60211"; }
    double getVipAddonRatio() const; // by which a VIP earns more, 0 for none
    void enterEscortScene();
    void toTakeAgain(); // walks to where the next one begins, if he has one left today

private:
    void onGCGetEscortTaskRsp(const GCGetEscortTaskRsp& escort);
    void onGCCommitEscortTaskRsp(const GCCommitEscortTaskRsp& result);
    void onGCRobEscortNotify(const GCRobEscortNotify& robbed);

    std::optional<EscortInfo> _info;
    std::int64_t _endTime = 0; // second at which it is late
};

} // namespace zk
