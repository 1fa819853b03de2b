#pragma once
#include "core/Processable.h"
#include "protocol/Records.h"

namespace zk {

// Numbers that rise over somebody in the world.
class WorldTipManager : public Disposable {
public:
    void showEXPEffect(const ObjId& objId, std::int64_t exp);
};

} // namespace zk
