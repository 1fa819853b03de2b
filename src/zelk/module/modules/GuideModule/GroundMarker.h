#pragma once
#include "state/world/WorldObj.h"

namespace zk {

// Shows on the ground where the hero is to go.
namespace GroundMarker {
inline const ObjId Id = "2500853761";
void show(Point place);
void hide();
} // namespace GroundMarker

} // namespace zk
