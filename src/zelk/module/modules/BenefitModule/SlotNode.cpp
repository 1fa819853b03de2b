/*
 * Turns a column of nodes past a clipped window and stops at a chosen one. start sets _goal, the
 * number of nodes to go by; update moves _passed towards it and place turns that into positions.
 * The end is announced by event, at once if there is nothing to turn.
 */
#include "module/modules/BenefitModule/SlotNode.h"

#include "core/EventManager.h"
#include "events/Activity.h"

#include <algorithm>
#include <cmath>

namespace zk {

static constexpr float PerNode = .15f; // seconds

SlotNode::SlotNode(Size window, float least, const std::vector<Ref<Node>>& children)
    : NodeOf(window), _children(children), _least(least) {
    for (const Ref<Node>& child : children) addChild(child.get());
    place();
}

void SlotNode::start(int stopIndex) {
    int count = int(_children.size());
    if (count <= 1) return the<EventManager>().dispatchEvent(EventName::SIGNIN_SCROLL_END);
    int fewest = int(std::lround(_least / .05f));
    // Whole rounds are added, so the stop stays the same. With 4 nodes, stopIndex 3 and fewest 10,
    // the goal goes 2, 6, 10, and 10 % 4 is again 2, the third node.
    _goal = (std::max(1, stopIndex) - 1) % count;
    while (_goal < fewest) _goal += count;
    _passed = 0;
    needsUpdate(true);
}

void SlotNode::update(float dt) {
    _passed = std::min(float(_goal), _passed + dt / PerNode);
    place();
    if (_passed < float(_goal)) return;
    // Cleared before the event, so that listeners already find isTurning false and a new start
    // from one of them isn't undone.
    _goal = 0;
    needsUpdate(false);
    the<EventManager>().dispatchEvent(EventName::SIGNIN_SCROLL_END);
}

// They come from above, one after another, and those that have left below come again.
void SlotNode::place() {
    float count = float(_children.size());
    for (std::size_t i = 0; i < _children.size(); ++i) {
        // 0 fills the window and -1 is just below it. fmod keeps the minus sign: with 4 nodes and
        // _passed 2.5, node 1 gets -1.5 and moves up to 2.5, while node 2 at -.5 is still half in
        // view.
        float at = std::fmod(float(i) - _passed, count);
        if (at <= -1) at += count;
        _children[i]->pos(width() / 2, (at + .5f) * height());
    }
}

} // namespace zk
