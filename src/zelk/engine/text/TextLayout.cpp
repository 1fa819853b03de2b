/*
 * Turns runs of text and pictures into placed items, underlines and link boxes, and draws them. A
 * Maker lives for one call of set: it appends items at a pen and breaks lines as they overflow,
 * then measures and trims the lines, and last places them, since alignment needs the final size.
 * Items name their run by index, which also finds its look and height. Coordinates are points from
 * the lower left corner. Glyphs are borrowed from the cache, so it must outlive the layout.
 */
#include "engine/text/TextLayout.h"

#include "base/Utf8.h"

#include <algorithm>

namespace zk {
namespace {

constexpr char32_t Space = U' ';
// At or above 0x2E80 and thus no part of a word, so a line may end beside a picture unless
// punctuation forbids it.
constexpr char32_t PictureCode = 0xFFFC;
constexpr float PictureMiddle = .35f; // pictures stand around the middle of the signs, so much of their size up

// Latin words and numbers stay whole; between Chinese characters a line may end anywhere.
bool isWordPart(char32_t code) { return code > Space && code < 0x2E80 && code != U'-' && code != U'/'; }

bool mayNotStart(char32_t code) {
    constexpr std::u32string_view Closing = U"，。！？；：、）》」』】〕”’…％,.!?;:)]}%";
    return Closing.find(code) != std::u32string_view::npos;
}
bool mayNotEnd(char32_t code) {
    constexpr std::u32string_view Opening = U"（《「『【〔“‘([{";
    return Opening.find(code) != std::u32string_view::npos;
}

float onPixel(float points) { return PictureCache::onPixel(points); }

// Signs that begin between two pixels would look washed out.
Affine onPixel(Affine place) {
    if (place.upright() && place.a == 1 && place.d == 1) place.tx = onPixel(place.tx), place.ty = onPixel(place.ty);
    return place;
}

} // namespace

// Puts the signs one behind the other, ends lines where they are full, and then gives each line its place.
class TextLayout::Maker {
public:
    Maker(TextLayout& to, std::span<const TextRun> runs, const TextBox& box) : _to(to), _runs(runs), _box(box) {}

    void make() {
        for (std::uint32_t index = 0; index < _runs.size(); ++index) {
            const TextRun& run = _runs[index];
            float size = sizeOf(run);
            _heights.push_back({_glyphs.ascent(size), _glyphs.descent(size)});
            // One look for each run, breaks included, so that an item's index fits both lists. The
            // outline's colour follows its width: a run without an outline of its own takes both
            // from the box.
            _to._looks.push_back(
                {run.color.a ? run.color : _box.color, run.outline > 0 ? run.outlineColor : _box.outlineColor, {}});
            if (run.breaks) endLine(index);
            else if (!run.picture.empty()) addPicture(run, index);
            else addText(run, index);
        }
        _lines.back().last = _to._items.size();
        measure();
        place();
    }

private:
    struct Height {
        float over = 0, under = 0; // the base line
        void hold(Height other) { over = std::max(over, other.over), under = std::max(under, other.under); }
    };
    struct Line {
        std::size_t first = 0, last = 0;
        float width = 0;
        Height height{};
    };

    float sizeOf(const TextRun& run) const { return run.size > 0 ? run.size : _box.size; }

    void addText(const TextRun& run, std::uint32_t index) {
        FontStyle style{sizeOf(run), run.bold || _box.bold, _box.slant};
        float outline = run.outline > 0 ? run.outline : _box.outline;
        for (std::size_t at = 0, length = 0; at < run.text.size(); at += length) {
            length = utf8::length(run.text, at);
            char32_t code = utf8::decode(run.text, at);
            if (code == U'\n') endLine(index);
            if (code < Space) continue;
            const Glyph& glyph = _glyphs.get(code, style);
            add({&glyph, outline > 0 ? &_glyphs.get(code, style, outline) : nullptr, {}, glyph.advance, index}, code);
        }
        // An empty text still has the height of a line.
        if (_to._items.size() == _lines.back().first) _lines.back().height.hold(_heights[index]);
    }

    void addPicture(const TextRun& run, std::uint32_t index) {
        Ref<Picture> picture = the<PictureCache>().get(run.picture);
        // With a picture 40 high and signs of 20, half is 20 and middle 7: it reaches 27 over the
        // base line and 13 under it, where the signs alone need 5.
        float half = picture->size.height * run.scale / 2, middle = sizeOf(run) * PictureMiddle;
        _heights[index] = {half + middle, std::max(_heights[index].under, half - middle)};
        add({nullptr, nullptr, {}, picture->size.width * run.scale, index}, PictureCode);
        _to._looks[index].picture = std::move(picture);
    }

    void add(const Item& item, char32_t code) {
        _to._items.push_back(item);
        _to._items.back().at.x = _pen;
        _codes.push_back(code);
        _pen += item.width + _box.letterSpacing;
        // The spacing behind the last sign doesn't count: three signs of 30 with spacing 5 bring
        // the pen to 105 and still fit 100. A blank may hang over the edge; the sign after it
        // wraps.
        if (_box.width > 0 && code != Space && _pen - _box.letterSpacing > _box.width + .01f) wrap();
    }

    void endLine(std::uint32_t run) {
        // Without this a line that holds nothing but a break would have no height.
        _lines.back().height.hold(_heights[run]);
        startLine(_to._items.size());
    }

    // Closes the line before item at; items from there on move to the new line, with the pen
    // counted again from 0.
    void startLine(std::size_t at) {
        _lines.back().last = at;
        _lines.push_back({at, at});
        _pen = 0;
        for (std::size_t i = at; i < _to._items.size(); ++i) { // what the last line could not hold
            _to._items[i].at.x = _pen;
            _pen += _to._items[i].width + _box.letterSpacing;
        }
    }

    bool mayEndBefore(std::size_t at) const {
        return !(isWordPart(_codes[at]) && isWordPart(_codes[at - 1])) && !mayNotStart(_codes[at]) &&
               !mayNotEnd(_codes[at - 1]);
    }

    // Runs after a sign that overflows and searches backwards from it. If "one two" overflows at
    // the w, it passes t and w, which belong together, and ends the line behind the blank, so "tw"
    // moves down.
    void wrap() {
        std::size_t first = _lines.back().first, last = _to._items.size() - 1, at = last;
        // A single sign wider than the box stays; moving it would only leave an empty line behind
        // and overflow again.
        if (last == first) return;
        while (at > first && !mayEndBefore(at)) --at;
        startLine(at == first ? last : at); // a word wider than the line is cut
    }

    void measure() {
        float height = 0, widest = 0;
        int kept = 0;
        for (Line& line : _lines) {
            for (std::size_t i = line.first; i < line.last; ++i) {
                const Item& item = _to._items[i];
                line.height.hold(_heights[item.look]);
                // Blanks at the end of a line count only where nothing wraps.
                if (_codes[i] != Space || _box.width <= 0) line.width = item.at.x + item.width;
            }
            float with = height + line.height.over + line.height.under + (kept ? _box.lineSpacing : 0);
            // The first line stays even if it is too high, so back() below finds one. In a height
            // of 50, lines of 24 with spacing 4 need 24, then 52: one is kept.
            if (kept && _box.height > 0 && with > _box.height + .01f) break;
            height = with;
            widest = std::max(widest, line.width);
            ++kept;
        }
        _lines.resize(std::size_t(kept));
        _to._items.resize(_lines.back().last);
        _to._lines = kept;
        // A box that wraps shrinks to its widest line only if it is aligned left and its height is
        // free.
        bool fills = _box.width > 0 && (_box.align != Align::Left || _box.height > 0);
        _to._size = {fills ? _box.width : widest, _box.height > 0 ? _box.height : height};
    }

    void place() {
        float top = _to._size.height;
        for (const Line& line : _lines) {
            float base = onPixel(top - line.height.over);
            float free = _to._size.width - line.width;
            float start = _box.align == Align::Left ? 0 : _box.align == Align::Centre ? free / 2 : free;
            for (std::size_t i = line.first; i < line.last; ++i) {
                Item& item = _to._items[i];
                item.at = {onPixel(item.at.x + start), base};
                if (const Picture* picture = _to._looks[item.look].picture.get()) {
                    const TextRun& run = _runs[item.look];
                    // The item's y becomes the picture's lower edge: for one 40 high among signs
                    // of 20 that is 7 - 20 = -13 from the base line.
                    item.at.y += sizeOf(run) * PictureMiddle - picture->size.height * run.scale / 2;
                }
            }
            markRuns(line, base);
            top -= line.height.over + line.height.under + _box.lineSpacing;
        }
    }

    // Underlines and links, one box for each run in a line.
    void markRuns(const Line& line, float base) {
        for (std::size_t from = line.first, to = from; from < line.last; from = to) {
            std::uint32_t index = _to._items[from].look;
            while (to < line.last && _to._items[to].look == index) ++to;
            const TextRun& run = _runs[index];
            if (!run.underline && run.link.empty()) continue;
            const Item& last = _to._items[to - 1];
            float left = _to._items[from].at.x, width = last.at.x + last.width - left, size = sizeOf(run);
            float thick = std::max(1.f, onPixel(size / 16));
            _to._rules.push_back({{left, onPixel(base - size * .12f) - thick, width, thick}, _to._looks[index].color});
            if (run.link.empty()) continue;
            // A run that goes on in the next line adds a box to its link instead of a second link.
            // _linked starts at 0, which is also the first run, hence the check for an empty list.
            if (_linked != index || _to._links.empty()) _to._links.push_back({run.link, {}});
            _linked = index;
            _to._links.back().boxes.push_back(
                {left, base - line.height.under, width, line.height.over + line.height.under});
        }
    }

    TextLayout& _to;
    std::span<const TextRun> _runs;
    const TextBox& _box;
    GlyphCache& _glyphs = the<GlyphCache>();
    // Begins with one empty line, so back() is valid before the first sign and for no runs at all.
    std::vector<Line> _lines{1};
    std::vector<char32_t> _codes; // of the items
    std::vector<Height> _heights; // of the runs
    std::uint32_t _linked = 0;    // the run of the last link
    float _pen = 0;
};

void TextLayout::set(std::span<const TextRun> runs, const TextBox& box) {
    _items.clear();
    _looks.clear();
    _rules.clear();
    _links.clear();
    Maker(*this, runs, box).make();
}

namespace {

void drawGlyph(Canvas& canvas, const Affine& place, const Glyph& glyph, Point at, const Paint& paint) {
    if (!glyph.picture) return;
    Size size = glyph.picture->size;
    canvas.picture(*glyph.picture, place, {at.x + glyph.offset.x, at.y + glyph.offset.y, size.width, size.height},
                   paint);
}

Paint tinted(const Paint& paint, Color color) {
    Paint own = paint;
    // Each colour channel is scaled by the paint's, 200 with 128 giving 100; the alpha is the
    // colour's alone.
    own.tint = {std::uint8_t(color.r * paint.tint.r / 255), std::uint8_t(color.g * paint.tint.g / 255),
                std::uint8_t(color.b * paint.tint.b / 255), color.a};
    return own;
}

} // namespace

void TextLayout::draw(Canvas& canvas, const Affine& at, const Paint& paint) const {
    Affine place = onPixel(at);
    // All outlines first, so that none lies over its neighbour.
    for (const Item& item : _items)
        if (item.outline)
            drawGlyph(canvas, place, *item.outline, item.at, tinted(paint, _looks[item.look].outlineColor));
    for (const Item& item : _items) {
        // The run's scale isn't kept, so the height follows from the width: a 30 by 20 picture
        // laid out 60 wide becomes 40 high.
        const Look& look = _looks[item.look];
        if (item.glyph) drawGlyph(canvas, place, *item.glyph, item.at, tinted(paint, look.color));
        else if (Size size = look.picture->size; size.width > 0)
            canvas.picture(*look.picture, place,
                           {item.at.x, item.at.y, item.width, item.width / size.width * size.height}, paint);
    }
    for (const Rule& rule : _rules) canvas.fill(place, rule.box, tinted(paint, rule.color));
}

void TextLayout::drawShadow(Canvas& canvas, const Affine& at, const Paint& paint, Color color) const {
    Affine place = onPixel(at);
    Paint own = tinted(paint, color);
    // The outlined glyph covers more, so it alone casts the shadow; pictures cast none.
    for (const Item& item : _items)
        if (const Glyph* glyph = item.outline ? item.outline : item.glyph)
            drawGlyph(canvas, place, *glyph, item.at, own);
    for (const Rule& rule : _rules) canvas.fill(place, rule.box, own);
}

// Measures in the plain style without letter spacing, so bold text can come out wider than this
// says.
static float advanceAt(std::string_view text, std::size_t at, float fontSize) {
    char32_t code = utf8::decode(text, at);
    return code < Space ? 0 : the<GlyphCache>().get(code, {fontSize}).advance;
}

float textWidth(std::string_view text, float fontSize) {
    float width = 0;
    for (std::size_t at = 0; at < text.size(); at += utf8::length(text, at)) width += advanceAt(text, at, fontSize);
    return width;
}

std::string textByWidth(std::string_view text, float width, float fontSize) {
    // The width is used up sign by sign: 20 with signs of 9 leaves 11, 2, then -7, so two are
    // kept. Cutting at a sign's start keeps its bytes together.
    std::size_t at = 0;
    while (at < text.size() && (width -= advanceAt(text, at, fontSize)) >= -.01f) at += utf8::length(text, at);
    return std::string(text.substr(0, at));
}

} // namespace zk
