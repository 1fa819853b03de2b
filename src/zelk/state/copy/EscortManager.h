#pragma once
#include "core/Processable.h"
#include "protocol/DailyActivity.h"

#include <optional>

namespace zk {

// The escort that the player is on.
class EscortManager : public BaseManager {
public:
    struct Info {
        std::int64_t escortTime = 0; // second at which it is late
        int quality = 1;             // from 1
        bool isDouble = false;
        std::vector<Reward> rewards{};
    };

    void registerAll(bool isRegister) override;
    void clear() override { _info.reset(); }

    const std::optional<Info>& getEscortInfo() const { return _info; } // nothing while none runs
    ObjId getTakeNpcId() const { return "60111"; }
    ObjId getCommitNpcId() const { return "60211"; }

private:
    void onGCGetEscortTaskRsp(const GCGetEscortTaskRsp& escort);
    void onGCCommitEscortTaskRsp(const GCCommitEscortTaskRsp&) { _info.reset(); }

    std::optional<Info> _info;
};

} // namespace zk
