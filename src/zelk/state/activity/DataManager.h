#pragma once
#include "core/Processable.h"
#include "protocol/Hangup.h"

#include <optional>

namespace zk {

// How far the player is in the activities of the city.
class DataManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _collected = 0, _roastExp = 0; }

    int getCurCollectCount() const { return _collected; } // chests of the day

    struct RoastData {
        int time = 0;         // seconds until the bonfire is out; below 0 until it burns
        std::int64_t exp = 0; // that it has given so far
    };
    std::optional<RoastData> getRoastData() const; // nothing while none is near

private:
    void onGCGetCityCollectCountRsp(const GCGetCityCollectCountRsp& answer) { _collected = answer.count; }
    void onGCCityCollectCountNotify(const GCCityCollectCountNotify& notify) { _collected = notify.count; }
    void onGCRoastDataNotify(const GCRoastDataNotify& notify) { _roastExp = notify.exp; }

    int _collected = 0;
    std::int64_t _roastExp = 0;
};

} // namespace zk
