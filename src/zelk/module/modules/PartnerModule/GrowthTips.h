#pragma once
#include "module/UIModule.h"

#include <string>

namespace zk {

// A few words about a skill or a pill of a growth system, over everything else. A tap beside them closes them.
class GrowthTips : public UIModule {
protected:
    static constexpr float Width = 286, Inner = 256, Header = 104; // room at the top for what every one has

    struct Head {
        std::string frame{}, icon{}, name{}, kind{}; // the last one is rich text
        int quality = 5;
        bool closesInside = true; // by a tap on them, too
    };
    Node* addFrame(const Head& head, float height); // its origin is its middle
};

} // namespace zk
