#pragma once
#include "module/modules/CopyModule/processor/BaseProcessor.h"
#include "protocol/FieldBoss.h"

namespace zk {

// Scenes of field bosses, copy types 53 to 55. The player can follow a boss, and is told before it is back.
class BossSceneProcessor : public BaseProcessor {
public:
    void setBossAttention(std::uint32_t bossId, int state) { // 1 follows it, 0 not
        _attention[bossId] = state;
        request(CGNewBossReliveCareReq{bossId, state});
    }
    std::optional<int> getBossAttention(std::uint32_t bossId) const { // nothing before the first choice
        auto found = _attention.find(bossId);
        return found == _attention.end() ? std::nullopt : std::optional(found->second);
    }

protected:
    // Goes in when the player says yes; he may silence the question for this login.
    void askAndEnter(std::string_view alertType, std::string question, std::function<void()> goOn);

private:
    std::map<std::uint32_t, int> _attention;
};

// To a boss of any scene, after what the rules there ask for. True when he is on his way.
bool goToBoss(int copyId, std::uint32_t bossId);

} // namespace zk
