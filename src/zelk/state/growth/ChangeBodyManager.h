#pragma once
#include "core/Processable.h"
#include "protocol/Growth.h"

namespace zk {

// What the player can change into.
class ChangeBodyManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _owned.clear(); }

    const std::vector<GrowthAwake>& getAwakeData() const { return _owned; }

private:
    void onGCAwakeDataRsp(const GCAwakeDataRsp& answer) { _owned = answer.awakeData; }

    std::vector<GrowthAwake> _owned;
};

} // namespace zk
