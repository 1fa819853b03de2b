#pragma once
#include "protocol/Records.h"

namespace zk {

// Players of one scene see each other walk.

// The player walks, or has stopped where both places are the same.
struct CGMoveReq {
    MapPos from{};
    MapPos to{};
    int speed = 0; // points a second, 0 for his usual one
    ZK_FIELDS(from, to, speed)
};

// Somebody else in the scene does.
struct GCObjMoveNotify {
    ObjId objId{};
    MapPos from{};
    MapPos to{};
    int speed = 0;
    MapPos facing{}; // what he turns to, 0, 0 for where he goes
    ZK_FIELDS(objId, from, to, speed, facing)
};

} // namespace zk
