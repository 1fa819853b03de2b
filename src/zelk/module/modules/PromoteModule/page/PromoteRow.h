#pragma once
#include "engine/Button.h"
#include "state/player/PromoteManager.h"

namespace zk {

struct PromoteRowLook {
    Size size{846, 80};
    std::string_view ground = "image/woyaobianqiang_di.png";
    bool showsDesc = true;
    int stars = 0;
    ButtonImages go{"#common2plist/cm_but_lvse_normal.png"};
    Size goSize{145, 60};
    std::string_view goWord = "word/woyaobianqiang_zi_qianwang.png"; // picture or text on the button
};

// A way to grow: what it is, and at its right end the button that leads there, why it is closed, or that it is over.
// Tells the button, nothing where there is none.
Button* fillPromoteRow(Node* row, const PromoteRecord& record, const PromoteRowLook& look);
void followPromoteWay(const PromoteConfig& way); // and closes the screen

} // namespace zk
