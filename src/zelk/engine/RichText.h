#pragma once
#include "engine/Node.h"
#include "engine/text/TextLayout.h"

namespace zk {

struct LinkEvent {
    std::string target; // what the link was marked with
    Point at;           // of the touch, on the screen
};

// Text of many looks. Marks in the text change what follows them: "#e06a00" the colour, "<fs18>" the size,
// "<line:TARGET>" a link up to the next mark, such as "<line:>", a line end breaks the line. Or it is told as runs.
class RichText : public NodeOf<RichText> {
public:
    explicit RichText(std::string_view text = "", float fontSize = 18, Color color = {});

    RichText* set(std::string_view text, float fontSize = 0, Color color = {0, 0, 0, 0}); // 0 keeps the present ones
    RichText* set(std::vector<TextRun> runs);
    RichText* wrap(float width); // its height then grows with the text
    RichText* align(Align to);
    RichText* lineSpacing(float to);
    RichText* letterSpacing(float to);
    RichText* outline(Color color, float width = 1); // of runs without one of their own
    // Only links take touches, and only with a handler.
    RichText* onLink(Callback<void(const LinkEvent&)> handler);

    const std::vector<TextRun>& runs() const { return _runs; }
    float fontSize() const { return _box.size; }
    float wrapWidth() const { return _box.width; }
    Align align() const { return _box.align; }
    float lineSpacing() const { return _box.lineSpacing; }
    float letterSpacing() const { return _box.letterSpacing; }
    int lines() const { return _layout.lines(); }
    Size sizeAt(float width) const; // of the same content wrapped there, or with 0 in one line until a break

    std::string shownText() const override;
    bool isHit(Point screen) const override;
    bool takesTouches() const override { return bool(_onLink) || Node::takesTouches(); }
    bool touch(const TouchEvent& event) override;

    static std::vector<TextRun> parse(std::string_view text);

protected:
    void draw(Canvas& canvas, const Affine& place, const Paint& paint) override;

private:
    const TextLayout::Link* linkAt(Point screen) const;
    RichText* layOut();

    std::vector<TextRun> _runs;
    TextBox _box;
    TextLayout _layout;
    Callback<void(const LinkEvent&)> _onLink;
};

} // namespace zk
