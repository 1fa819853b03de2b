#pragma once
#include "module/modules/CopyModule/processor/BaseProcessor.h"

namespace zk {

// The fights of a duel. As long as their activity runs, the way leads from the result back to the waiting room.
class DuelProcessor : public BaseProcessor {
public:
    void onEnterWorld(int worldId, WorldConfig* worldCfg) override;
    void toNextScene() override;

protected:
    explicit DuelProcessor(int room) : _room(room) {}
    void end(); // the result is there

private:
    int _room; // the activity
    bool _isOver = false;
};

} // namespace zk
