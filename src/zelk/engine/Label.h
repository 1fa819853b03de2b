#pragma once
#include "engine/Node.h"
#include "engine/text/TextLayout.h"

namespace zk {

// Plain text of one look. Its size is exact as soon as its text is set.
class Label : public NodeOf<Label> {
public:
    explicit Label(std::string_view text = "", float fontSize = 18, Color color = {});

    Label* text(std::string_view to);
    Label* fontSize(float to);
    Label* color(Color to);                       // of the text itself
    Label* outline(Color color, float width = 1); // width 0 takes it away
    Label* shadow(Color color, Point offset = {1, -1});
    Label* bold(bool to = true);
    Label* slant(bool to = true);
    Label* underline(bool to = true);
    Label* letterSpacing(float to);
    Label* lineSpacing(float to);
    Label* wrap(float width);              // breaks the lines there, 0 only at line ends
    Label* box(float width, float height); // the same, and keeps only the upper lines that fit
    Label* align(Align to);
    Label* upright(bool to = true); // one character a line

    const std::string& text() const { return _run.text; }
    float fontSize() const { return _box.size; }
    Color color() const { return _box.color; }
    Color outlineColor() const { return _box.outlineColor; }
    float letterSpacing() const { return _box.letterSpacing; }
    float lineSpacing() const { return _box.lineSpacing; }
    float wrapWidth() const { return _box.width; }
    using NodeOf<Label>::box; // where it lies in its parent
    Align align() const { return _box.align; }
    bool isUpright() const { return _upright; }
    int lines() const { return _layout.lines(); }

    std::string shownText() const override { return _run.text; }

protected:
    void draw(Canvas& canvas, const Affine& place, const Paint& paint) override;

private:
    Label* layOut();

    TextRun _run;
    TextBox _box;
    TextLayout _layout;
    Color _shadow{0, 0, 0, 0};
    Point _shadowOffset;
    bool _upright = false;
};

} // namespace zk
