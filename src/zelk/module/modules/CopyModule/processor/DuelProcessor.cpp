#include "module/modules/CopyModule/processor/DuelProcessor.h"

#include "module/modules/CopyModule/processor/Processor0.h"
#include "state/copy/CopyManager.h"
#include "state/world/HangupManager.h"

namespace zk {

void DuelProcessor::onEnterWorld(int worldId, WorldConfig* worldCfg) {
    _isOver = false;
    BaseProcessor::onEnterWorld(worldId, worldCfg);
}

void DuelProcessor::toNextScene() {
    auto* global = dynamic_cast<Processor0*>(the<CopyManager>().getProcessor0());
    if (_isOver && global && global->getActTime(_room) > 0) BaseProcessor::toNextScene();
    else reqExitCopy();
}

void DuelProcessor::end() {
    _isOver = true;
    the<HangupManager>().setHangup(false);
}

} // namespace zk
