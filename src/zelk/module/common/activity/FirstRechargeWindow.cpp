/*
 * Builds the frame from a background picture, a close button that calls closeFun, and a title if
 * one is given.
 */
#include "module/common/activity/FirstRechargeWindow.h"

#include "engine/Sprite.h"
#include "module/common/NodeUtil.h"

namespace zk {

FirstRechargeWindow::FirstRechargeWindow(Callback<void()> closeFun, std::string_view title) {
    add<Sprite>("image/shouchong_beijing.png")->onTouch({this, [](const TouchEvent&) {}});
    // Counted from the middle: 860 / 2 - 14 = 416 to the right and 520 / 2 - 14 = 246 up.
    add<Button>(UIUtil::CLOSE)->z(10)->pos(Frame.width / 2 - 14, Frame.height / 2 - 14)->onTap({this, [closeFun] {
                                                                                                    closeFun();
                                                                                                }});
    if (!title.empty()) setTitle(title);
}

// The first call creates the title, later ones change its picture in place.
FirstRechargeWindow* FirstRechargeWindow::setTitle(std::string_view picture) {
    if (!_title) _title = add<Sprite>(picture)->pos(0, Frame.height / 2 - 30);
    _title->picture(picture);
    return this;
}

} // namespace zk
