#pragma once
#include "protocol/Records.h"

namespace zk {

// A player of the scene gets on his mount.
struct GCObjMountNotify {
    ObjId objId{};
    std::uint32_t mountId = 0; // its movie, 0 when he gets off
    ZK_FIELDS(objId, mountId)
};

// What goes with him, as movies, 0 for none.
struct GCObjFollowersNotify {
    ObjId objId{};
    std::uint32_t petId = 0;
    std::uint32_t magicWeaponId = 0;
    ZK_FIELDS(objId, petId, magicWeaponId)
};

// And leaves such marks where he walks.
struct GCObjFootmarkNotify {
    ObjId objId{};
    std::uint32_t footmarkId = 0; // their movie, 0 for none
    ZK_FIELDS(objId, footmarkId)
};

} // namespace zk
