#include "module/modules/OrvathActivityModule/CelebrationPage.h"

#include "core/Language.h"
#include "engine/Sprite.h"
#include "module/common/Countdown.h"
#include "module/util/Palette.h"

namespace zk {
namespace {

constexpr float TitleY = 186, LeftY = 138, ButtonY = -168;
constexpr Size Strip{300, 30}, LargeButton{190, 62};

} // namespace

CelebrationPage::CelebrationPage(Node* container, std::string_view title, std::string_view ground)
    : ActivityPage(container) {
    _root->add<Sprite9>(ground, Room);
    _root->add<Sprite>(title)->scale(1.4f)->pos(0, TitleY);
    _root->add<Sprite9>("image/orvathshengdian_shijiandi.png", Strip)->pos(0, LeftY);
    _left = _root->add<Countdown>(18.f, Palette::COLOR_NEW_10)->anchor(.5f, .5f)->pos(0, LeftY);
}

Button* CelebrationPage::addButton(std::string_view text, Callback<void()> onTap) {
    auto* button = _root->add<Button>("image/cm_but_tiandibaokuhuangse_normal.png", text)->size(LargeButton);
    return button->pos(0, ButtonY)->onTap({this, [onTap] { onTap(); }});
}

void CelebrationPage::countTo(std::int64_t closeTime, std::string_view overColor) {
    std::string text = L("consumerank_huodongdaojishi");
    _left->options({.text = text, .over = std::string(overColor) + format(text, L("consumerank_yijieshu"))});
    _left->until(double(closeTime));
}

} // namespace zk
