#pragma once
#include "base/Geometry.h"

#include <cstdint>
#include <optional>
#include <string_view>

// Where guides point.
namespace zk::GuidePlaces {

// The control on which this can be read, or that has this name, if a touch reaches it now. The key of its screen may
// stand in front: "Forge:强化".
std::optional<Rect> find(std::string_view where);
std::optional<Rect> findItem(std::uint32_t itemId); // its cell in an open bag

} // namespace zk::GuidePlaces
