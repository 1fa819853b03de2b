/*
 * A label that holds a whole number twice: as the text shown, with commas or a unit sign, and as
 * plain digits in _numText, which editing and number() use. A tap opens the keyboard, whose keys
 * come to onKey(); it builds the new digits and hands them to setNumber(), which updates both
 * forms and tells the listener, even if the value is the same.
 */
#include "module/common/choice/NumInputLabel.h"

#include "core/Language.h"
#include "loaddata/Common.h"
#include "module/ModuleManager.h"

#include <charconv>
#include <cmath>

namespace zk {
namespace {

constexpr int Delete = 8, Ok = 10;
constexpr float Around = 15;

} // namespace

NumInputLabel::NumInputLabel(std::string_view text, float fontSize, Color color) : NodeOf(text, fontSize, color) {
    show(text);
    _defaultText = _numText;
}

std::string NumInputLabel::calculate(std::string_view number) {
    if (number.find(langText("numinput_wan")) != std::string_view::npos) return std::string(number);
    std::string digits(number), grouped;
    std::erase(digits, ',');
    for (std::size_t i = 0; i < digits.size(); ++i) {
        // A comma goes in where the digits left are a multiple of three: in 1234567 before the 2,
        // with six left, and before the 5, with three left.
        if (i > 0 && (digits.size() - i) % 3 == 0) grouped += ',';
        grouped += digits[i];
    }
    return grouped;
}

std::string NumInputLabel::calculateWithCn(std::string_view text) {
    std::string digits(text);
    std::erase(digits, ',');
    std::size_t sign = digits.find(langText("numinput_wan"));
    if (sign == std::string::npos) return digits;
    double number = 0;
    std::from_chars(digits.data(), digits.data() + sign, number);
    // The small addition keeps a product that falls just short of a whole number, such as
    // 14999.9999999, from being floored to 14999.
    return std::to_string(std::int64_t(std::floor(number * 10000 + 1e-6)));
}

void NumInputLabel::show(std::string_view number) {
    text(calculate(number));
    _numText = calculateWithCn(number);
    if (_numText.empty()) _numText = "0";
}

NumInputLabel* NumInputLabel::setNumber(std::string_view number) {
    show(number);
    _changeListen(this->number());
    return this;
}

std::int64_t NumInputLabel::number() const {
    std::int64_t value = 0;
    // Digits beyond the range of 64 bits leave value at 0.
    std::from_chars(_numText.data(), _numText.data() + _numText.size(), value);
    return value;
}

void NumInputLabel::onKey(int code) {
    if (code == Ok || (code == Delete && _numText == "0")) return;
    if (code == Delete) return void(setNumber(_numText.size() <= 1 ? "0" : _numText.substr(0, _numText.size() - 1)));
    int length = int(_numText.size());
    bool replaces = _numText == "0" || (!_defaultText.empty() && _numText == _defaultText);
    if (length == _maxLen || (length > _maxLen && !replaces)) return;
    // Other key codes are the characters themselves, so 53 types a 5.
    std::string typed(1, char(code));
    if (replaces) _defaultText.clear();
    setNumber(replaces ? typed : _numText + typed);
}

bool NumInputLabel::isHit(Point screen) const {
    Point own = fromScreen(screen);
    return own.x >= -Around && own.y >= -Around && own.x <= width() + Around && own.y <= height() + Around;
}

bool NumInputLabel::touch(const TouchEvent& event) {
    if (event.phase != TouchEvent::Ended || event.scrolling) return true;
    // Taking the present number as the default at each opening makes onKey() replace it with the
    // first digit.
    if (_isTypedAnew) _defaultText = _numText;
    Point at = toScreen(Point{width() / 2, height() / 2});
    the<ModuleManager>().open(
        KeyboardData{.x = at.x, .y = at.y, .callback = {this, &NumInputLabel::onKey}, .closeCallback = _closeCallback});
    return true;
}

} // namespace zk
