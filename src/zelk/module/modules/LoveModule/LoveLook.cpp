/*
 * Builds the pieces shared by the love pages: a percent formatter, a text the player can edit, a
 * comparison of two levels and a sheet of attributes. The widgets create their child nodes in the
 * constructor and get their content afterwards through set() or show(), which can be called again
 * to refresh them. The attribute sheet also owns a movie that lives from entered() to exiting(),
 * and its list calls back into fill(), which reads the lines that show() has stored.
 */
#include "module/modules/LoveModule/LoveLook.h"

#include "engine/Action.h"
#include "engine/Button.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <cmath>

namespace zk::love {

using namespace Palette;

// Rounds to tenths of a percent and leaves out a zero tenth: .05 becomes 50 tenths and gives "5",
// .1234 becomes 123 and gives "12.3". The clamp limits the product to 1e9, which fits a long of 32
// bits. The result carries no percent sign.
std::string percentText(double rate) {
    long tenths = std::lround(std::clamp(rate, -1e6, 1e6) * 1000);
    return std::to_string(tenths / 10) + (tenths % 10 ? "." + std::to_string(std::abs(tenths % 10)) : "");
}

// ---- words

OwnWords::OwnWords(Size size, std::string_view heading, std::string_view button, std::string (*tidy)(std::string_view))
    : _tidy(tidy) {
    constexpr float Line = 40;
    float top = (size.height - Line) / 2;
    add<Label>(heading, 20, COLOR_NEW_6)->anchor(0, .5f)->pos(-size.width / 2, top);
    _shown = add<RichText>("", 18, COLOR_NEW_5)->wrap(size.width)->anchor(0, 1);
    _shown->pos(-size.width / 2, top - Line / 2 - 4);
    _input = add<EditBox>(Size{size.width, size.height - Line - 4})->anchor(.5f, .5f)->pos(0, -Line / 2);
    // Writing starts from the button's focus() call instead, which is where a refusal can stop it.
    _input->touchable(false);
    _input->onBegin({this, [this] { _shown->visible(false); }});
    // Empty input keeps the former words. Anything else is tidied before set() stores it; then the
    // box is emptied and the label that onBegin hid comes back.
    _input->onEnd({this, [this] { // whether he has confirmed it or gone on to something else
                       if (!_input->text().empty()) set(_tidy(_input->text()));
                       _input->setText(""), _shown->visible(true);
                   }});
    add<Button>(UIUtil::YELLOW, button, 18)
        ->size(104, Line)
        ->pos(size.width / 2 - 52, top)
        ->onTap({this, [this] {
                     if (_refusal.empty()) _input->focus();
                     else the<TipsWordManager>().showKey(_refusal);
                 }});
}
// Takes the words as given; only typed text goes through _tidy.
OwnWords* OwnWords::set(std::string text) {
    _text = std::move(text);
    _shown->set(_text);
    return this;
}
// An empty key lifts the refusal, as the button tests for emptiness. Only a view is kept, so the
// characters of the key must outlive this node.
OwnWords* OwnWords::refuse(std::string_view textKey) { return _refusal = textKey, this; }

// ---- the bonus

BonusLines::BonusLines(Texts texts) : _texts(std::move(texts)) {
    constexpr float Beside = 150;
    // The caption ends at x + 14 and the value begins at x + 22, so the gap of 8 stays whatever
    // the length of either.
    auto addLevel = [this](float x, const std::string& caption) {
        add<Sprite9>("image/qianghua_dengjidi.png", Size{270, 34})->pos(x, 0);
        add<Label>(caption, 18, COLOR_Q_9)->anchor(1, .5f)->pos(x + 14, 0);
        return add<Label>("", 20, COLOR_NEW_12)->anchor(0, .5f)->pos(x + 22, 0);
    };
    _own = addLevel(-Beside, _texts.own);
    _other = addLevel(Beside, _texts.other);
    _total = add<Label>("", 20, COLOR_NEW_10);
    _hint = add<Label>("", 16, COLOR_9)->anchor(0, .5f);
}

// A level that holds the next rate back gets its own colour: with nextLevel 5 and levels 5 and 3,
// only the 3 takes COLOR_NEW_3.
void BonusLines::show(const Bonus& bonus, int own, int other, bool isDivorced) {
    constexpr float Y = -38, Gap = 10;
    _own->text(L(_texts.level, own))->color(bonus.isBelowNext(own) ? COLOR_NEW_3 : COLOR_NEW_12);
    _other->text(L(_texts.level, other))->color(bonus.isBelowNext(other) ? COLOR_NEW_3 : COLOR_NEW_12);
    _total->text(L(_texts.total, percentText(bonus.rate)));
    _hint->visible(bonus.nextRate.has_value());
    if (bonus.nextRate) _hint->text(L(_texts.next, percentText(*bonus.nextRate), bonus.nextLevel));
    if (isDivorced) _hint->text("(结婚后可百分比提升属性)");
    // Total and hint are centred as one group, so their texts must be set before the widths are
    // read. Widths of 100 and 150 make 260 with the gap: the total starts at -130 and the hint at
    // -20.
    float width = _total->width() + (_hint->visible() ? Gap + _hint->width() : 0);
    _total->anchor(0, .5f)->pos(-width / 2, Y);
    _hint->pos(-width / 2 + _total->width() + Gap, Y);
}

// ---- attributes

AttributeSheet::AttributeSheet(float height, float fadeOut, float fadeIn) : _fadeOut(fadeOut), _fadeIn(fadeIn) {
    constexpr float Row = 36, Heading = 50, PowerRoom = 62;
    add<Sprite9>(Paper, Size{Side.width, height});
    add<Label>(L("popTips_suxingjiacheng"), 20, COLOR_NEW_6)->pos(0, height / 2 - 26);
    _list = add<ListView>(Size{Side.width - 24, height - Heading - PowerRoom}, Row);
    _list->anchor(.5f, 1)->pos(0, height / 2 - Heading);
    _list->rows({this, [this] { return int(_lines.size()); }}, {this, &AttributeSheet::fill});
    float y = -height / 2 + PowerRoom / 2;
    add<Sprite9>("image/qianghua_dengjidi.png", Size{300, 40})->pos(0, y);
    add<Sprite>("#common2plist/juese_zi_zhanli.png")->pos(-80, y)->z(2);
    _power = add<Node>()->anchor(0, .5f)->pos(-40, y)->z(2);
}
AttributeSheet::~AttributeSheet() = default;

void AttributeSheet::entered() {
    _glow = ZelkUtil::playMovie(
        {.movieName = PowerGlow, .parent = this, .y = _power->y(), .loopTime = -1, .scaleX = 1.6f, .zorder = 1});
}
// The exchange empties _glow before dispose(), so a second call finds nothing left to release.
void AttributeSheet::exiting() {
    if (Ref<MoviePlayer> glow = std::exchange(_glow, {})) glow->dispose();
}

void AttributeSheet::show(std::vector<Line> lines, double power) {
    // The lines must be in place before the list is shown, because the row count and fill() both
    // read them.
    _lines = std::move(lines);
    _list->show();
    // The clamp keeps the cast within 64 bits and turns a negative power into 0; fractions round
    // up, so 12.1 shows as 13.
    GameUtil::numToPic(_power, std::int64_t(std::ceil(std::clamp(power, 0., 1e15))), NumCol::ZHUJIEMIANVIP);
}

void AttributeSheet::fill(ListRow& row) {
    // Rows count from 1, so row 1 shows _lines[0].
    const auto& [key, value, more] = _lines[std::size_t(row.index()) - 1];
    auto& role = the<RoleManager>();
    float middle = row.height() / 2;
    row.removeChildren();
    row.add<Sprite9>(Strip, Size{row.width() - 8, row.height() - 4})->pos(row.width() / 2, middle);
    std::string name = GameUtil::stringToLenString(GameUtil::getAttrNameByKey(key, true), 4) + "：";
    row.add<Label>(name, 18, COLOR_NEW_6)->anchor(0, .5f)->pos(26, middle);
    row.add<Label>(role.getAttrValue(key, value), 18, COLOR_NEW_5)->anchor(0, .5f)->pos(126, middle);
    if (!more) return;
    row.add<Label>("+" + role.getAttrValue(key, more), 18, COLOR_Q_3)
        ->anchor(0, .5f)
        ->pos(236, middle)
        ->run(sequence({fadeTo(_fadeOut, 0), fadeTo(_fadeIn, 255)})->forever());
}

} // namespace zk::love
