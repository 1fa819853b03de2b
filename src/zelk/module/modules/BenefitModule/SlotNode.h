#pragma once
#include "engine/Clip.h"

#include <vector>

namespace zk {

// A reel that shows one of its nodes at a time. It turns for a moment, stops where it is told to, and then says
// SIGNIN_SCROLL_END.
class SlotNode : public NodeOf<SlotNode, ClipNode> {
public:
    SlotNode(Size window, float least, const std::vector<Ref<Node>>& children); // least: seconds that it turns
    void start(int stopIndex);                                                  // from 1
    bool isTurning() const { return _goal > 0; }

protected:
    void update(float dt) override;

private:
    void place();

    std::vector<Ref<Node>> _children;
    float _least, _passed = 0; // nodes that have gone by
    int _goal = 0;             // at which it stops
};

} // namespace zk
