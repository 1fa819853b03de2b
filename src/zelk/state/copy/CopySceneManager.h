#pragma once
#include "core/Processable.h"
#include "events/World.h"

#include <optional>

namespace zk {

// An entry into a scene or a copy.
struct CopyEntry {
    int worldId = 0;
    float x = 0, y = 0;
    int line = 0;                   // also a floor or a wave
    int autoBuy = 0;                // 1: the player has agreed to what it costs
    std::uint32_t monsterId = 0;    // to whom he goes there
    std::optional<int> leftScore{}; // that bosses still give him today, where it is known
    FindWaySelect selectData{};
};

class CopySceneManager : public Disposable {
public:
    bool checkAndEnterScene(const CopyEntry& entry); // true when he is on his way; a refusal has told its reason
    bool goOn(const CopyEntry& entry);               // from a copy that is done to where it leads, also as a dead man
    bool checkToSceneAndShowReason(int copyId);
    bool walkThere(const CopyEntry& entry); // false when he is in another scene, or has nothing to do there
    void enter(const CopyEntry& entry);     // where its price has been checked, or the server does it

private:
    static bool isKnown(int worldId);
};

} // namespace zk
