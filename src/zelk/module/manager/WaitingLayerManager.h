#pragma once
#include "core/Processable.h"
#include "engine/Node.h"
#include "events/Module.h"

#include <map>
#include <string>

namespace zk {

// Keeps the player from touching anything while something that can't wait is on its way. It stands until all who asked
// for it are done.
class WaitingLayerManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    bool isWaiting() const { return !_waiting.empty(); }

private:
    void onOpen(const WaitingLayerEvent& event);
    void onClose(const WaitingLayerEvent& event);
    void onSecond();
    void show();

    std::map<std::string, double> _waiting; // who waits, until when
    Ref<Node> _layer;
};

} // namespace zk
