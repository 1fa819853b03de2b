#pragma once
#include "engine/Node.h"
#include "engine/text/TextLayout.h"

namespace zk {

// Plain text of one look. Its size is exact as soon as its text is set.
class Label : public NodeOf<Label> {
public:
    explicit Label(std::string_view text = "", float fontSize = 18, Color color = {});

    Label* text(std::string_view to);
    const std::string& text() const { return _run.text; }
    Label* fontSize(float to);
    float fontSize() const { return _run.size; }
    Label* color(Color to); // of the text itself
    Color color() const { return _run.color; }
    Label* outline(Color color, float width = 1); // width 0 takes it away
    Label* shadow(Color color, Point offset = {1, -1});
    Label* bold(bool to = true);
    Label* slant(bool to = true);
    Label* underline(bool to = true);
    Label* letterSpacing(float to);
    Label* lineSpacing(float to);
    Label* wrap(float width); // breaks the lines there, 0 only at line ends
    Label* align(Align to);
    Label* upright(bool to = true); // one character a line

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
