/*
 * Keeps a text with its look and lays it out anew whenever one of them changes, so that size and
 * line count are right at once. The setters write into _run or _box and end in layOut(), which
 * feeds _layout and takes the node's size from it. Only the shadow stays outside the layout and is
 * applied in draw().
 */
#include "engine/Label.h"

#include "base/Utf8.h"

namespace zk {

Label::Label(std::string_view text, float fontSize, Color color) {
    anchor(.5f, .5f);
    _run.text = text;
    _box.size = fontSize;
    _box.color = color;
    layOut();
}

Label* Label::layOut() {
    // The column is built in a copy, so text() still returns what was set. Line ends in the text
    // are dropped: "ab", a line end and "c" become three lines, not four.
    if (_upright) {
        TextRun column = _run;
        column.text.clear();
        for (std::size_t at = 0, length = 0; at < _run.text.size(); at += length) {
            length = utf8::length(_run.text, at);
            if (_run.text[at] != '\n')
                column.text.append(column.text.empty() ? "" : "\n").append(_run.text, at, length);
        }
        TextBox box = _box;
        if (box.align == Align::Left) box.align = Align::Centre; // narrow signs stand in the middle of the column
        _layout.set({&column, 1}, box);
    } else {
        _layout.set({&_run, 1}, _box);
    }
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
    if (_box.size == to) return this;
    _box.size = to;
    return layOut();
}

// Even a colour needs a new layout, since draw() passes none of _box on.
Label* Label::color(Color to) {
    if (_box.color == to) return this;
    _box.color = to;
    return layOut();
}

Label* Label::outline(Color color, float width) {
    if (_box.outlineColor == color && _box.outline == width) return this;
    _box.outlineColor = color;
    _box.outline = width;
    return layOut();
}

// Changes neither lines nor size, so drawing again is enough.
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
// Sets the height to 0 too, which lifts a limit set by box().
Label* Label::wrap(float width) { return box(width, 0); }
Label* Label::box(float width, float height) { return _box.width = width, _box.height = height, layOut(); }
Label* Label::align(Align to) { return _box.align = to, layOut(); }
Label* Label::upright(bool to) { return _upright = to, layOut(); }

// The shadow goes first so that the text covers it; with alpha 0 there is none.
void Label::draw(Canvas& canvas, const Affine& place, const Paint& paint) {
    if (_shadow.a)
        _layout.drawShadow(canvas, place * Affine{1, 0, 0, 1, _shadowOffset.x, _shadowOffset.y}, paint, _shadow);
    _layout.draw(canvas, place, paint);
}

} // namespace zk
