#include "state/copy/CopyProcessor.h"

#include "state/copy/CopyManager.h"

namespace zk {

void CopyProcessor::onEnterWorld(int worldId, WorldConfig* worldCfg) {
    _sceneId = worldId;
    _sceneCfg = worldCfg;
    _copyId = the<CopyManager>().getCopyId(worldId);
    _copyCfg = _copyId ? the<CopyManager>().getCopyCfg(_copyId) : nullptr;
}

std::string CopyProcessor::getPkModeChangeTips(int mode) const {
    if (!_typeCfg) return "";
    auto found = _typeCfg->noPkMode.find(mode);
    return found == _typeCfg->noPkMode.end() ? "" : found->second;
}

} // namespace zk
