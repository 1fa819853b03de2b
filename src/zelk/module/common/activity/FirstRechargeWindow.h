#pragma once
#include "engine/Node.h"

namespace zk {

class Sprite;

// The frame of the screens that reward recharging, with a close button. Content is placed from its middle.
class FirstRechargeWindow : public NodeOf<FirstRechargeWindow> {
public:
    static constexpr Size Frame{860, 520};

    explicit FirstRechargeWindow(Callback<void()> closeFun, std::string_view title = {}); // a picture, or none
    FirstRechargeWindow* setTitle(std::string_view picture);

private:
    Ref<Sprite> _title;
};

} // namespace zk
