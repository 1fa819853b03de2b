#pragma once
#include "engine/Clip.h"

namespace zk {

// Something that hides what lies below it until a finger wipes it away.
class ScratchCover : public NodeOf<ScratchCover, RenderNode> {
public:
    ScratchCover(std::string_view picture, Size size);
    ScratchCover* renew(); // whole again
    void wipe(Point screen);

private:
    std::string _picture;
    Point _last;
    bool _isWiping = false;
};

} // namespace zk
