#pragma once
#include "engine/Node.h"
#include "state/world/WorldObj.h"

namespace zk {

// A portrait of somebody in the world. Its origin is its upper left corner.
class ObjHeader : public Node {
public:
    virtual void showHeader(const ObjInfo& objInfo) = 0;   // builds it anew
    virtual void updateHeader(const ObjInfo& objInfo) = 0; // takes over what such an info knows, and redraws
    virtual void updateHeaderImage(const PlayerId&) {}     // a player has another photo or frame
    virtual void clear() { removeChildren(); }

protected:
    const ObjRecord& record() const { return _objInfo->record; }
    Ref<ObjInfo> _objInfo = new ObjInfo;
};

} // namespace zk
