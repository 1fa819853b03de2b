/*
 * A tab button with an optional icon above a word, which is either a picture, known by its .png
 * ending, or text set once as the button's label. choose() switches background, icon and picture
 * word between their normal and chosen forms; a chosen form that isn't given is the normal one.
 * The sprites are made when first needed and then reused.
 */
#include "module/common/choice/TabButton.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/util/UIUtil.h"

#include <algorithm>

namespace zk {
namespace {

constexpr ButtonImages Plain{"#common2plist/tab_but_a_normal.png", "#common2plist/tab_but_a_pressed.png"};
constexpr ButtonImages Chosen{Plain.pressed};
constexpr std::string_view WordBack = "#common2plist/tongyong_yeqianwenzidi.png";
constexpr Size TabSize{98, 94}, MostIcon{84, 46}, MostWord{84, 40};
constexpr float IconY = 58, WordY = 20, TextSize = 20;
constexpr Point RedPlace{36, 34}; // from its middle

bool isPicture(std::string_view word) { return word.ends_with(".png"); }

} // namespace

TabButton::TabButton(BgTab tab) : NodeOf(Plain), _tab(std::move(tab)) {
    size(TabSize);
    if (_tab.iconPressed.empty()) _tab.iconPressed = _tab.iconNormal;
    if (_tab.wordPressed.empty()) _tab.wordPressed = _tab.wordNormal;
    if (!_tab.wordNormal.empty() && !isPicture(_tab.wordNormal)) {
        text(textOrKey(_tab.wordNormal))->labelSize(TextSize);
        // Shrinks long text but never enlarges short text: a label 120 wide and 20 high gets 84 /
        // 120 = .7.
        label()->scale(std::min({1.f, MostWord.width / std::max(1.f, label()->width()),
                                 MostWord.width / std::max(1.f, label()->height())})); // it may run downward
        // Moves the text from the middle, at 47, down to 20, to leave room for the icon.
        if (!_tab.iconNormal.empty()) labelOffset(0, WordY - TabSize.height / 2);
    } else if (isPicture(_tab.wordNormal)) {
        _wordBack = add<Sprite>(WordBack)->opacity(100)->pos(TabSize.width / 2, WordY);
    }
    choose(false);
}

TabButton* TabButton::choose(bool to) {
    _chosen = to;
    images(to ? Chosen : Plain)->size(TabSize);
    if (_wordBack) _wordBack->visible(to);
    show(_icon, to ? _tab.iconPressed : _tab.iconNormal, IconY, MostIcon);
    if (isPicture(_tab.wordNormal)) show(_word, to ? _tab.wordPressed : _tab.wordNormal, WordY, MostWord);
    return this;
}

void TabButton::show(Ref<Sprite>& part, const std::string& picture, float y, Size most) {
    if (picture.empty()) return;
    if (!part) part = add<Sprite>(picture)->z(1)->pos(TabSize.width / 2, y);
    part->picture(picture);
    // Worked out anew for each picture, as the two forms may differ in size: an icon of 168 by 46
    // is halved to fit 84 by 46. The lower bound of 1 avoids dividing by the size of an empty
    // picture.
    part->scale(
        std::min({1.f, most.width / std::max(1.f, part->width()), most.height / std::max(1.f, part->height())}));
}

TabButton* TabButton::red(bool state, bool pulses) {
    UIUtil::updateObjRedWid(this, state, RedPlace, pulses);
    return this;
}

} // namespace zk
