#pragma once

// What people and things in the world are, do and wear.
namespace zk {

// Eight directions, clockwise from south.
namespace ObjDirection {
enum : int { SOUTH = 1, SOUTH_WEST, WEST, NORTH_WEST, NORTH, NORTH_EAST, EAST, SOUTH_EAST };
}
namespace ObjAction {
enum : int { STAND = 2, RUN = 3, ATTACK = 4, HURT = 5 };
}
namespace ObjCategory {
enum : int { HUMAN = 1, MONSTER = 2, NPC = 3, COLLECT = 4, GATE = 5, MARKER = 7 };
}
namespace ObjStatus {
enum : int { NORMAL = 0, DEAD = 8 };
}
// What a figure is dressed in, and how it is carried.
namespace AvatarLayer {
enum : int { CLOTHES = 1, WEAPON = 2, MOUNT_1 = 3, MOUNT_2 = 4 };
}
namespace AvatarStatus {
enum : int { NORMAL = 0, MOUNT_STATE = 1 };
}

} // namespace zk
