#include "engine/Label.h"

#include "base/Utf8.h"

namespace zk {

Label::Label(std::string_view text, float fontSize, Color color) {
    anchor(.5f, .5f);
    _run.text = text;
    _run.size = fontSize;
    _run.color = color;
    layOut();
}

Label* Label::layOut() {
    TextRun run = _run;
    if (_upright) {
        run.text.clear();
        for (std::size_t at = 0; at < _run.text.size(); at += utf8::length(_run.text, at))
            run.text.append(at ? "\n" : "").append(_run.text, at, utf8::length(_run.text, at));
    }
    _layout.set({run}, _box);
    size(_layout.size());
    redraw();
    return this;
}

Label* Label::text(std::string_view to) {
    if (_run.text == to) return this;
    _run.text = to;
    return layOut();
}

Label* Label::fontSize(float to) {
    if (_run.size == to) return this;
    _run.size = to;
    return layOut();
}

Label* Label::color(Color to) {
    if (_run.color == to) return this;
    _run.color = to;
    return layOut();
}

Label* Label::outline(Color color, float width) {
    _run.outlineColor = color;
    _run.outline = width;
    return layOut();
}

Label* Label::shadow(Color color, Point offset) {
    _shadow = color;
    _shadowOffset = offset;
    redraw();
    return this;
}

Label* Label::bold(bool to) { return _box.bold = to, layOut(); }
Label* Label::slant(bool to) { return _box.slant = to, layOut(); }
Label* Label::underline(bool to) { return _run.underline = to, layOut(); }
Label* Label::letterSpacing(float to) { return _box.letterSpacing = to, layOut(); }
Label* Label::lineSpacing(float to) { return _box.lineSpacing = to, layOut(); }
Label* Label::wrap(float width) { return _box.width = width, layOut(); }
Label* Label::align(Align to) { return _box.align = to, layOut(); }
Label* Label::upright(bool to) { return _upright = to, layOut(); }

void Label::draw(Canvas& canvas, const Affine& place, const Paint& paint) {
    if (_shadow.a) {
        Paint dark = paint;
        dark.tint = {0, 0, 0, 255};
        dark.alpha *= _shadow.a / 255.f;
        _layout.draw(canvas, place * Affine{1, 0, 0, 1, _shadowOffset.x, _shadowOffset.y}, dark);
    }
    _layout.draw(canvas, place, paint);
}

} // namespace zk
