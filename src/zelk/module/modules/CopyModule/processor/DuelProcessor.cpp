#include "module/modules/CopyModule/processor/DuelProcessor.h"

#include "state/copy/CopyManager.h"
#include "state/world/HangupManager.h"

namespace zk {

void DuelProcessor::onEnterWorld(int worldId, WorldConfig* worldCfg) {
    _isOver = false;
    BaseProcessor::onEnterWorld(worldId, worldCfg);
}

// Back into the waiting room, also for who is too young to see the activity's icon.
void DuelProcessor::toNextScene() {
    if (_isOver && the<CopyManager>().getCopyActivityTime(_room) > 0) BaseProcessor::toNextScene();
    else reqExitCopy();
}

void DuelProcessor::end() {
    _isOver = true;
    the<HangupManager>().setHangup(false);
}

} // namespace zk
