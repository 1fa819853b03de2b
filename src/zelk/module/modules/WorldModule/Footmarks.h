#pragma once
#include "engine/Node.h"
#include "protocol/Records.h"

namespace zk {

// The ground of a scene with the marks that some people leave where they walk. They fade soon.
class Footmarks : public NodeOf<Footmarks> {
public:
    Footmarks() { needsUpdate(true); }

protected:
    void update(float dt) override;

private:
    std::map<ObjId, Point> _last; // of each
};

} // namespace zk
