#pragma once
#include "core/Processable.h"
#include "protocol/Artifacts.h"

namespace zk {

// The player's artifacts, as the server has told them last.
class ArtifactsManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _data = {}; }

    int getOnlineDays() const { return _data.onlineDays; } // 0 while they are unknown

private:
    void onData(const GCGetArtifactsDataRsp& data) { _data = data; }

    GCGetArtifactsDataRsp _data;
};

} // namespace zk
