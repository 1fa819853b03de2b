#pragma once
#include "engine/Sprite.h"

#include <span>

namespace zk {

// How a battle is won: a picture with its steps, one below the other.
class StrategyPicture : public NodeOf<StrategyPicture, Sprite> {
public:
    StrategyPicture(std::string_view picture, Size size, std::span<const std::string_view> steps);
};

} // namespace zk
