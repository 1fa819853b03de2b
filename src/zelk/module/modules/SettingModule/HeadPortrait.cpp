#include "module/modules/SettingModule/HeadPortrait.h"

namespace zk {

constexpr float FrameWidth = 2.4f; // of the portrait's radius, so that its inner edge lies on the rim

HeadPortrait::HeadPortrait(float radius, std::string_view photo, std::string_view frame) : _radius(radius) {
    anchor(.5f, .5f);
    size(2 * radius, 2 * radius);
    _photo = add<RoundPicture>(photo, radius)->pos(radius, radius);
    _frame = add<Sprite>()->pos(radius, radius);
    this->frame(frame);
}

HeadPortrait* HeadPortrait::frame(std::string_view picture) {
    _frame->picture(picture);
    _frame->scale(_radius * FrameWidth / _frame->width());
    return this;
}

} // namespace zk
