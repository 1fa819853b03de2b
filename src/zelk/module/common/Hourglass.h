#pragma once
#include "engine/Clip.h"

#include <cstdint>

namespace zk {

// The sand in an hourglass, as high as the offline time that is left. Its frame is the caller's; at a scale of 1 the
// glass is 256 x 320.
//
//     _glass = board->add<Hourglass>()->scale(.5f)->pos(at);
//     _glass->show(the<SettingManager>().getOfflineTime());
class Hourglass : public NodeOf<Hourglass, StencilNode> {
public:
    Hourglass();
    Hourglass* show(std::int64_t seconds, float time = 0); // it moves there in that time
    Node* sand() const { return _sand; }                   // whose place is its top

private:
    Node* _sand;
};

} // namespace zk
