/*
 * Turns text with marks into runs of equal look, has a TextLayout arrange them, and takes the
 * node's size from the result. Each setter ends in layOut, so size, links and drawing stay in step
 * with the runs and the box. Touches are matched against the link boxes of that same layout, after
 * a way back from the screen to the node's own points.
 */
#include "engine/RichText.h"

#include <charconv>

namespace zk {
namespace {

constexpr float LargestSize = 200;
constexpr std::size_t LongestMark = 500; // bytes; a text full of half marks is read in one pass too

// A size in points; anything else is no mark.
bool readSize(std::string_view digits, float& size) {
    auto [end, fault] = std::from_chars(digits.data(), digits.data() + digits.size(), size);
    // The number must fill the whole value: 18.5 is a size, while 18px stops at the p and is
    // refused.
    return fault == std::errc() && end == digits.data() + digits.size() && size >= 1 && size <= LargestSize;
}

// Exactly six hexadecimal digits behind a #; the seventh character is text again.
bool readColor(std::string_view text, Color& color) {
    if (text.size() < 7 || text[0] != '#') return false;
    std::uint32_t hex = 0;
    auto [end, fault] = std::from_chars(text.data() + 1, text.data() + 7, hex, 16);
    // Parsing stops early at a character that is not hexadecimal, so #12345g is refused and stays
    // text.
    if (fault != std::errc() || end != text.data() + 7) return false;
    color = Color::rgb(hex);
    return true;
}

// A mark such as <fs18>, whose value stands behind its name. It never reaches over a line.
bool readMark(std::string_view text, std::string_view name, std::string_view& value, std::size_t& length) {
    if (!text.starts_with(name)) return false;
    // Whichever comes first decides: a line end before the > means no mark. For <fs18> the end is
    // at 5, which gives the value 18 and a length of 6.
    std::size_t end = text.substr(0, LongestMark).find_first_of(">\n");
    if (end == std::string_view::npos || text[end] != '>') return false;
    value = text.substr(name.size(), end - name.size());
    length = end + 1;
    return true;
}

} // namespace

std::vector<TextRun> RichText::parse(std::string_view text) {
    std::vector<TextRun> runs;
    TextRun run;
    auto next = [&] {
        if (!run.text.empty()) runs.push_back(run);
        run.text.clear();
        // Colour and size carry over to the next run, but a link lasts only until the next valid
        // mark of any kind. So #ff0000Hi<fs20>you gives two runs, both in ff0000, the second at
        // size 20.
        run.link.clear();
    };
    for (std::size_t at = 0; at < text.size();) {
        std::string_view rest = text.substr(at);
        std::string_view value;
        std::size_t length = 0;
        if (Color color; rest[0] == '#' && readColor(rest, color)) {
            next();
            run.color = color;
            at += 7;
        } else if (float size = 0; readMark(rest, "<fs", value, length) && readSize(value, size)) {
            next();
            run.size = size;
            at += length;
        } else if (readMark(rest, "<line:", value, length)) {
            next();
            run.link = value;
            at += length;
        } else if (rest.starts_with("\\n")) { // as tables write a line end
            run.text += '\n';
            at += 2;
        } else {
            // A mark that was refused also ends up here: its first character becomes text and
            // reading goes on right behind it. Copying byte by byte keeps UTF-8 whole, since every
            // mark begins with an ASCII character.
            run.text += rest[0];
            ++at;
        }
    }
    next();
    return runs;
}

RichText::RichText(std::string_view text, float fontSize, Color color) {
    anchor(.5f, .5f);
    set(text, fontSize, color);
}

RichText* RichText::set(std::string_view text, float fontSize, Color color) {
    // A size of 0 or a fully transparent colour keeps the present value.
    if (fontSize > 0) _box.size = fontSize;
    if (color.a) _box.color = color;
    return set(parse(text));
}

RichText* RichText::set(std::vector<TextRun> runs) {
    _runs = std::move(runs);
    return layOut();
}

// An empty text still has the height of a line.
static std::span<const TextRun> orEmptyLine(const std::vector<TextRun>& runs) {
    // Static, because the span that is returned only points to it.
    static const TextRun empty;
    return runs.empty() ? std::span(&empty, 1) : std::span(runs);
}

RichText* RichText::layOut() {
    _layout.set(orEmptyLine(_runs), _box);
    size(_layout.size());
    redraw();
    return this;
}

Size RichText::sizeAt(float width) const {
    TextBox box = _box;
    // Measures on a copy, so the node's own wrapping and layout stay as they are.
    box.width = width;
    TextLayout layout;
    layout.set(orEmptyLine(_runs), box);
    return layout.size();
}

RichText* RichText::wrap(float width) { return _box.width = width, layOut(); }
RichText* RichText::align(Align to) { return _box.align = to, layOut(); }
RichText* RichText::lineSpacing(float to) { return _box.lineSpacing = to, layOut(); }
RichText* RichText::letterSpacing(float to) { return _box.letterSpacing = to, layOut(); }
RichText* RichText::outline(Color color, float width) {
    return _box.outlineColor = color, _box.outline = width, layOut();
}

RichText* RichText::onLink(Callback<void(const LinkEvent&)> handler) {
    _onLink = std::move(handler);
    return this;
}

std::string RichText::shownText() const {
    std::string all;
    for (const TextRun& run : _runs) all += run.text;
    return all;
}

const TextLayout::Link* RichText::linkAt(Point screen) const {
    constexpr float Around = 4; // fingers are wide
    Point own = fromScreen(screen);
    // The margin is in the node's own points and so scales with it. Where the widened boxes of two
    // links overlap, the earlier link wins. The result points into _layout and should not be kept
    // across a new layout.
    for (const TextLayout::Link& link : _layout.links())
        for (const Rect& box : link.boxes)
            if (Rect{box.x - Around, box.y - Around, box.width + 2 * Around, box.height + 2 * Around}.contains(own))
                return &link;
    return nullptr;
}

bool RichText::isHit(Point screen) const {
    // Without touch handling of its own, the text is hit only on its links, and touches beside
    // them are left to other nodes.
    return Node::takesTouches() ? Node::isHit(screen) : linkAt(screen) != nullptr;
}

bool RichText::touch(const TouchEvent& event) {
    // A tapped link comes before the node's own handlers, which do not get that event.
    if (event.isTap() && !event.scrolling && _onLink)
        if (const TextLayout::Link* link = linkAt(event.at)) {
            _onLink(LinkEvent{link->target, event.at});
            return true;
        }
    // Without such handlers the answer depends on where the touch began, so it stays the same for
    // every phase, even when the finger has left the link.
    return Node::takesTouches() ? Node::touch(event) : linkAt(event.start) != nullptr;
}

void RichText::draw(Canvas& canvas, const Affine& place, const Paint& paint) { _layout.draw(canvas, place, paint); }

} // namespace zk
