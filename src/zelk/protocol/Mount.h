#pragma once
#include "protocol/Records.h"

namespace zk {

// A player of the scene gets on his mount.
struct GCObjMountNotify {
    ObjId objId{};
    std::uint32_t mountId = 0; // its movie, 0 when he gets off
    ZK_FIELDS(objId, mountId)
};

// And leaves such marks where he walks.
struct GCObjFootmarkNotify {
    ObjId objId{};
    std::uint32_t footmarkId = 0; // their movie, 0 for none
    ZK_FIELDS(objId, footmarkId)
};

} // namespace zk
