#include "engine/text/TextLayout.h"

#include "base/Utf8.h"

#include <algorithm>

namespace zk {
namespace {

constexpr char32_t Space = U' ';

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

} // namespace

void TextLayout::set(const std::vector<TextRun>& runs, const TextBox& box) {
    _items.clear();
    _rules.clear();
    _links.clear();
    _size = {};
    _lines = 0;
    auto& glyphs = the<GlyphCache>();

    struct Line {
        std::size_t first = 0, last = 0;
        float width = 0, ascent = 0, descent = 0;
    };
    std::vector<Line> lines(1);
    std::vector<char32_t> codes;                  // of the items
    std::vector<std::pair<float, float>> extents; // above and below the base line
    float pen = 0;

    auto endLine = [&](std::size_t at) {
        lines.back().last = at;
        lines.push_back({at, at});
        pen = 0;
        for (std::size_t i = at; i < _items.size(); ++i) { // what was carried over
            _items[i].at.x = pen;
            pen += _items[i].width + box.letterSpacing;
        }
    };
    auto wrap = [&] {
        std::size_t first = lines.back().first, count = _items.size();
        if (box.width <= 0 || count <= first + 1 || pen - box.letterSpacing <= box.width + .01f ||
            codes.back() == Space)
            return;
        std::size_t at = count - 1;
        while (at > first && ((isWordPart(codes[at]) && isWordPart(codes[at - 1])) || mayNotStart(codes[at]) ||
                              mayNotEnd(codes[at - 1])))
            --at;
        endLine(at == first ? count - 1 : at); // a word wider than the line is cut
    };

    for (std::size_t index = 0; index < runs.size(); ++index) {
        const TextRun& run = runs[index];
        float size = run.size > 0 ? run.size : 18;
        float ascent = glyphs.ascent(size), descent = glyphs.descent(size);
        if (run.breaks) {
            lines.back().ascent = std::max(lines.back().ascent, ascent);
            lines.back().descent = std::max(lines.back().descent, descent);
            endLine(_items.size());
            continue;
        }
        if (!run.picture.empty()) {
            Ref<Picture> picture = the<PictureCache>().get(run.picture);
            Item item;
            item.picture = picture;
            item.width = picture->size.width * run.scale;
            item.at = {pen, 0};
            item.run = index;
            item.color = {255, 255, 255, 255};
            _items.push_back(std::move(item));
            codes.push_back(0xFFFC);
            float height = picture->size.height * run.scale;
            extents.push_back({height / 2 + size * .35f, std::max(descent, height / 2 - size * .35f)});
            pen += _items.back().width + box.letterSpacing;
            wrap();
            continue;
        }
        FontStyle style{size, run.bold || box.bold, box.slant};
        for (std::size_t at = 0; at < run.text.size();) {
            std::size_t length = utf8::length(run.text, at);
            char32_t code = utf8::decode(run.text, at);
            at += length;
            if (code == U'\n') {
                lines.back().ascent = std::max(lines.back().ascent, ascent);
                lines.back().descent = std::max(lines.back().descent, descent);
                endLine(_items.size());
                continue;
            }
            if (code < Space) continue;
            Item item;
            item.glyph = &glyphs.get(code, style);
            if (run.outline > 0) item.outline = &glyphs.get(code, style, run.outline);
            item.width = item.glyph->advance;
            item.at = {pen, 0};
            item.color = run.color;
            item.outlineColor = run.outlineColor;
            item.run = index;
            _items.push_back(std::move(item));
            codes.push_back(code);
            extents.push_back({ascent, descent});
            pen += _items.back().width + box.letterSpacing;
            wrap();
        }
        if (_items.size() == lines.back().first) { // an empty text still has the height of a line
            lines.back().ascent = std::max(lines.back().ascent, ascent);
            lines.back().descent = std::max(lines.back().descent, descent);
        }
    }
    lines.back().last = _items.size();

    float height = 0, widest = 0;
    for (Line& line : lines) {
        for (std::size_t i = line.first; i < line.last; ++i) {
            line.ascent = std::max(line.ascent, extents[i].first);
            line.descent = std::max(line.descent, extents[i].second);
            if (codes[i] != Space || i + 1 < line.last) line.width = _items[i].at.x + _items[i].width;
        }
        height += line.ascent + line.descent;
        widest = std::max(widest, line.width);
    }
    _lines = int(lines.size());
    height += box.lineSpacing * float(_lines - 1);
    _size = {box.width > 0 && box.align != Align::Left ? box.width : widest, height};

    float base = height;
    for (const Line& line : lines) {
        base -= line.ascent;
        float start = box.align == Align::Left ? 0 : (_size.width - line.width) / (box.align == Align::Centre ? 2 : 1);
        for (std::size_t i = line.first; i < line.last; ++i) {
            Item& item = _items[i];
            const TextRun& run = runs[item.run];
            float size = run.size > 0 ? run.size : 18;
            item.at = {item.at.x + start,
                       item.picture ? base + size * .35f - item.picture->size.height * run.scale / 2 : base};
            Rect cell{item.at.x, base - line.descent, item.width + box.letterSpacing, line.ascent + line.descent};
            bool joins = i > line.first && _items[i - 1].run == item.run;
            if (run.underline || !run.link.empty()) {
                if (joins) _rules.back().box.width += cell.width;
                else _rules.push_back({{cell.x, base - size * .16f, cell.width, std::max(1.f, size / 16)}, run.color});
            }
            if (run.link.empty()) continue;
            if (_links.empty() || _links.back().target != run.link ||
                (i > 0 && !joins && _items[i - 1].run + 1 < item.run))
                _links.push_back({run.link, {}});
            if (joins) _links.back().boxes.back().width += cell.width;
            else _links.back().boxes.push_back(cell);
        }
        base -= line.descent + box.lineSpacing;
    }
}

void TextLayout::draw(Canvas& canvas, const Affine& place, const Paint& paint) const {
    auto tinted = [&paint](Color color) {
        Paint own = paint;
        own.tint = {std::uint8_t(color.r * paint.tint.r / 255), std::uint8_t(color.g * paint.tint.g / 255),
                    std::uint8_t(color.b * paint.tint.b / 255), color.a};
        return own;
    };
    auto glyph = [&](const Glyph& sign, Point at, Color color) {
        if (!sign.picture) return;
        canvas.picture(
            *sign.picture, place,
            {at.x + sign.offset.x, at.y + sign.offset.y, sign.picture->size.width, sign.picture->size.height},
            tinted(color));
    };
    for (const Item& item : _items)
        if (item.outline) glyph(*item.outline, item.at, item.outlineColor);
    for (const Item& item : _items) {
        if (item.glyph) glyph(*item.glyph, item.at, item.color);
        else if (item.picture)
            canvas.picture(
                *item.picture, place,
                {item.at.x, item.at.y, item.width, item.width / item.picture->size.width * item.picture->size.height},
                paint);
    }
    for (const Rule& rule : _rules) canvas.fill(place, rule.box, tinted(rule.color));
}

float TextLayout::penAfter(std::size_t characters) const {
    if (_items.empty() || characters == 0) return 0;
    const Item& last = _items[std::min(characters, _items.size()) - 1];
    return last.at.x + last.width;
}

float textWidth(std::string_view text, float fontSize) {
    float width = 0;
    for (std::size_t at = 0; at < text.size(); at += utf8::length(text, at))
        width += the<GlyphCache>().get(utf8::decode(text, at), {fontSize}).advance;
    return width;
}

std::string textByWidth(std::string_view text, float width, float fontSize) {
    std::size_t at = 0;
    while (at < text.size()) {
        width -= the<GlyphCache>().get(utf8::decode(text, at), {fontSize}).advance;
        if (width < 0) break;
        at += utf8::length(text, at);
    }
    return std::string(text.substr(0, at));
}

} // namespace zk
