#pragma once
#include "engine/Node.h"
#include "tables/Activity.h"

namespace zk {

class Label;
class Sprite;

// The picture and the name of an activity on a tall panel, left of all else on a page of the large windows. Below them
// somebody welcomes the player. A page that needs the room calls free(), and places what it adds from the lower left
// corner, up to `Free`.
class ActivitySide : public NodeOf<ActivitySide> {
public:
    static constexpr Size Panel{292, 488};
    static constexpr float Free = 270;

    ActivitySide(); // stands at its place in the page
    ActivitySide* show(const ActivityConfig& cfg);
    ActivitySide* free();

private:
    Sprite* _picture;
    Label* _name;
    Ref<Node> _host;
};

} // namespace zk
