/*
 * Shows a figure with a speech bubble that is measured anew whenever its text changes. The
 * constructor makes the optional link before it sets the text, because fit needs the sizes of
 * both.
 */
#include "module/common/NpcTips.h"

#include "engine/RichText.h"
#include "engine/Sprite.h"

namespace zk {
namespace {

constexpr std::string_view Figure = "image/hecheng_juese.png";
constexpr Point FigurePlace{-120, 0}, BubblePlace{-62, 40};
constexpr float TextMargin = 70, LeastWidth = 150, LeastHeight = 84, WidestText = 420, LinkSize = 18, Tail = 8;

} // namespace

NpcTips::NpcTips(std::string_view text, const NpcTipsOptions& options) : _fontSize(options.lableSize) {
    scale(options.scale);
    add<Sprite>(Figure)->scale(.5f)->pos(FigurePlace);
    _bubble = add<Sprite9>(options.bubble)->anchor(0, .5f)->pos(BubblePlace);
    _text = _bubble->add<RichText>("", _fontSize, options.color)->anchor(.5f, .5f);
    if (!options.linkText.empty()) {
        _link = _bubble->add<RichText>("#118fee<line:go>" + options.linkText, LinkSize)->anchor(.5f, .5f);
        _link->onLink({this, [handler = options.linkHandler] { handler(); }});
    }
    setText(text);
}

NpcTips* NpcTips::setText(std::string_view text) {
    // The old wrapping is lifted first, so that the natural width is measured and a short text
    // after a long one gets a narrow bubble again.
    _text->wrap(0)->set(text, _fontSize);
    if (_text->width() > WidestText) _text->wrap(WidestText);
    fit();
    return this;
}

void NpcTips::fit() {
    float below = _link ? _link->height() + 6 : 0;
    float width = std::max({LeastWidth, _text->width() + TextMargin, _link ? _link->width() + TextMargin : 0});
    // A text 60 high over a link 20 high gives 60 + 26 + 36 = 122. The text then sits at 74 and
    // the link at 28, with 6 between them.
    float height = std::max(LeastHeight, _text->height() + below + 36);
    _bubble->size(width, height);
    _text->pos(width / 2 + Tail, height / 2 + below / 2);
    if (_link) _link->pos(width / 2 + Tail, height / 2 - _text->height() / 2 - 3);
}

} // namespace zk
