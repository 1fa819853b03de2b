#pragma once
#include "engine/Node.h"

namespace zk {

// The time that the player has something before him that has come by itself. It rests while a window, a talk or a guide
// covers the node that this is added to, so that nothing goes unread:
//
//     banner->add<SeenFor>()->lasts(3, {this, &X::closeSelf});
class SeenFor : public NodeOf<SeenFor> {
public:
    SeenFor() { needsUpdate(true); }
    void lasts(double seconds, Callback<void()> done); // from now on
    double left() const { return _left; }

protected:
    void update(float dt) override;

private:
    bool isSeen() const;

    double _left = 0, _untilLook = 0;
    bool _wasSeen = false; // at the last look
    Callback<void()> _done;
};

} // namespace zk
