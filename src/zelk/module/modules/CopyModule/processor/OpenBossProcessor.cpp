/*
 * Asks for the state of a copy's bosses, keeps the answer and tells the one who asked; the list
 * then joins the ids of that answer with the boss table.
 */
#include "module/modules/CopyModule/processor/OpenBossProcessor.h"

#include "core/Tables.h"
#include "state/copy/CopyManager.h"

namespace zk {

void OpenBossProcessor::dispose() {
    Processable::dispose();
    _update = {};
}

void OpenBossProcessor::askBossStatus(int copyId, Told callback) {
    const CopyConfig* copy = the<CopyManager>().getCopyCfg(copyId);
    if (!copy) return;
    _update = std::move(callback);
    request(CGGetOpenBossInfoReq{copy->sceneList});
}

void OpenBossProcessor::reflushBossUI(const GCGetOpenBossInfoRsp& status) {
    _status = status;
    // Called through a copy, since the callback may ask again and so replace _update while it
    // runs.
    if (Told update = _update) update(*this);
}

std::vector<OpenBossProcessor::LayerBoss> OpenBossProcessor::getCurrentLayerBossList() const {
    std::vector<LayerBoss> bosses;
    for (const auto& [id, state] : _status.bossList)
        if (const auto* cfg = require<Boss6Config>().find(id)) bosses.push_back({*cfg, id});
    return bosses;
}

} // namespace zk
