#pragma once
#include <cstddef>

namespace zk {

// Where a person's hand is, from his feet and with y downward, and where it points: 0 to the right, 90 down. Movies of
// the kind "weapon" have one picture, whose middle lies in the hand; they are played in front of the person, action by
// action.
struct HandPlace {
    float x = 0, y = 0, angle = 0;
};

// At a picture of an action, from 0; nothing while the hands are empty.
const HandPlace* findHand(int action, bool isBack, std::size_t frame);

} // namespace zk
