#pragma once
#include "engine/Node.h"
#include "tables/Activity.h"

namespace zk {

class Label;
class Sprite;

// The picture and the name of an activity on a tall panel, left of all else on a page of the large windows. What a page
// adds is placed from its lower left corner, and has the room up to `Free`.
class ActivitySide : public NodeOf<ActivitySide> {
public:
    static constexpr Size Panel{292, 488};
    static constexpr float Free = 270;

    ActivitySide(); // stands at its place in the page
    ActivitySide* show(const ActivityConfig& cfg);

private:
    Sprite* _picture;
    Label* _name;
};

} // namespace zk
