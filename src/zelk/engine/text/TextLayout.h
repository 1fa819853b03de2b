#pragma once
#include "base/Data.h"
#include "engine/draw/Canvas.h"
#include "engine/text/GlyphCache.h"

#include <span>
#include <string>
#include <vector>

namespace zk {

enum class Align { Left, Centre, Right };

// A stretch of text of one look, or a picture in the line, or a break.
struct TextRun {
    std::string text{};
    float size = 0;          // 0 takes the widget's
    Color color{0, 0, 0, 0}; // without an alpha the widget's
    float outline = 0;       // 0 takes the widget's
    Color outlineColor{0, 0, 0, 255};
    bool bold = false;
    bool underline = false;
    std::string link{};    // a tap on it tells this
    std::string picture{}; // shown in place of the text
    float scale = 1;       // of the picture
    bool breaks = false;   // a new line; size is its height
    Data data{};           // whatever the caller keeps with it
};

struct TextBox {
    float width = 0;  // 0 for one line until a break
    float height = 0; // of a fixed box, which keeps its upper lines; 0 grows with the text
    Align align = Align::Left;
    float lineSpacing = 0;
    float letterSpacing = 0;
    bool bold = false;
    bool slant = false;
    // What runs take that don't say it themselves.
    float size = 18;
    Color color{};
    float outline = 0;
    Color outlineColor{0, 0, 0, 255};
};

// Where each sign of a text stands, worked out once and drawn as often as needed.
class TextLayout {
public:
    void set(std::span<const TextRun> runs, const TextBox& box);
    // Both from the lower left corner.
    void draw(Canvas& canvas, const Affine& place, const Paint& paint) const;
    void drawShadow(Canvas& canvas, const Affine& place, const Paint& paint, Color color) const;

    Size size() const { return _size; }
    int lines() const { return _lines; }

    // The links, in points from the lower left corner; one that wraps has several boxes.
    struct Link {
        std::string target;
        std::vector<Rect> boxes;
    };
    const std::vector<Link>& links() const { return _links; }

private:
    class Maker;
    struct Item { // a sign or a picture
        const Glyph* glyph = nullptr;
        const Glyph* outline = nullptr;
        Point at; // pen on the base line; of a picture its lower left corner
        float width = 0;
        std::uint32_t look = 0;
    };
    struct Look { // of a run
        Color color, outlineColor;
        Ref<Picture> picture;
    };
    struct Rule { // an underline
        Rect box;
        Color color;
    };
    std::vector<Item> _items;
    std::vector<Look> _looks;
    std::vector<Rule> _rules;
    std::vector<Link> _links;
    Size _size;
    int _lines = 0;
};

// The width of a text, and the longest start of it that is no wider.
float textWidth(std::string_view text, float fontSize);
std::string textByWidth(std::string_view text, float width, float fontSize);

} // namespace zk
