#pragma once
#include "engine/Node.h"
#include "protocol/Duel.h"

#include <optional>

namespace zk {

// Two players and the four whom they fight, face to face. Once it is over, each side tells how it has done.
class VersusNode : public NodeOf<VersusNode> {
public:
    static constexpr float Height = 230;
    VersusNode(const std::vector<DuelFighter>& team2, const std::vector<DuelFighter>& team4,
               std::optional<bool> hasTeam2Won = {});

private:
    void addSide(const std::vector<DuelFighter>& team, float x, std::string_view word);
};

} // namespace zk
