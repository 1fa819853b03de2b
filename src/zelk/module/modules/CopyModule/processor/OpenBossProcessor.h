#pragma once
#include "core/Processable.h"
#include "protocol/Boss.h"
#include "tables/Boss.h"

namespace zk {

// When the bosses of a copy of the secret realm are back. Whoever wants to know has one of his own, which keeps the
// last answer:
//
//     _states = new OpenBossProcessor; _states->load();
//     _states->askBossStatus(copyId, {this, &X::onStates});
class OpenBossProcessor : public Processable {
public:
    using Told = Callback<void(OpenBossProcessor& states)>;
    struct LayerBoss : Boss6Config {
        std::uint32_t bossId = 0;
    };

    void dispose() override;
    void askBossStatus(int copyId, Told callback); // in place of one who still waits
    // Seconds by boss: 0 it is there, -1 nobody knows yet.
    const std::map<std::uint32_t, int>& getCurrentLayerBossStatus() const { return _status.bossList; }
    std::vector<LayerBoss> getCurrentLayerBossList() const; // by id

protected:
    void registerAll(bool isRegister) override { registerCmd(&OpenBossProcessor::reflushBossUI, isRegister); }

private:
    void reflushBossUI(const GCGetOpenBossInfoRsp& status);

    GCGetOpenBossInfoRsp _status;
    Told _update;
};

} // namespace zk
