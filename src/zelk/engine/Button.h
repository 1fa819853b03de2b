#pragma once
#include "engine/Node.h"

namespace zk {

class Label;
class Sprite;

// The pictures of a button. A missing pressed one is the normal one, a missing disabled one the pressed one.
struct ButtonImages {
    std::string_view normal{}, pressed{}, disabled{};
};

// A push button: a press that ends on it is a click.
//
//     window->add<Button>(UIUtil::BLUE, "确定")->pos(0, -80)->onTap({this, &NameChangeModule::onConfirm});
class Button : public NodeOf<Button> {
public:
    explicit Button(std::string_view picture, std::string_view label = "", float fontSize = 22);
    explicit Button(const ButtonImages& images, std::string_view label = "", float fontSize = 22);

    Button* onTap(Callback<void(Button* target)> handler);
    Button* onPress(Callback<void(const TouchEvent&)> handler);   // the finger comes down
    Button* onRelease(Callback<void(const TouchEvent&)> handler); // and goes up, wherever
    void click();                                                 // as if the player had

    Button* images(const ButtonImages& images);
    Button* text(std::string_view to);
    Button* labelColor(Color to);
    Button* labelOutline(Color color, float width = 1); // width 0 for none
    Button* labelOffset(float x, float y);
    Button* labelSize(float fontSize);
    Label* label() const { return _label.get(); }
    // A label of its own while it is pressed or disabled. A missing disabled one is the pressed one.
    enum State { Normal, Pressed, Disabled };
    Button* stateLabel(State state, std::string_view text, Color color = {}, Color outline = {42, 26, 10, 190});
    Button* face(std::string_view picture); // a word picture in place of the label

    Button* enabled(bool to); // a disabled one takes no clicks, but lets no touch through either
    bool enabled() const { return _enabled; }
    Button* clickInterval(int milliseconds); // sooner clicks are dropped
    Button* greyLocks(bool to = true);       // no clicks while it is grey
    Button* countsOnce(bool to = true);      // a double tap is one tap: it would lead back, or pay twice
    Button* grows(bool to = true);           // while it is touched, in place of shrinking
    Button* hitCircle(float radius);         // takes touches only in a circle around its middle
    Button* hitChild(Node* child);           // or only where that child lies, such as its icon

    // Plays for every click, unless the button is silent.
    static inline std::function<void()> tapSound = [] {};
    Button* silent(bool to = true);
    // Answers clicks on buttons that nobody has given a handler.
    static inline std::function<void()> unanswered = [] {};
    bool answers() const { return _onTap || _onPress || _onRelease; }

    bool takesTouches() const override { return true; }
    bool touch(const TouchEvent& event) override;
    bool isHit(Point screen) const override;

protected:
    void draw(Canvas& canvas, const Affine& place, const Paint& paint) override;
    void drawAll(Canvas& canvas, const Affine& parent, const Paint& paint) override;
    void update(float dt) override;
    void resized() override;
    void exiting() override;

private:
    void showPressed(bool to);
    State state() const { return !_enabled ? Disabled : _pressed ? Pressed : Normal; }
    void showLabel();
    void placeLabel();

    Ref<Picture> _normal, _pressedPicture, _disabled;
    Ref<Label> _label, _stateLabels[3];
    Weak<Node> _hitChild;
    Ref<Sprite> _face;
    Point _labelOffset;
    Callback<void(Button*)> _onTap;
    Callback<void(const TouchEvent&)> _onPress, _onRelease;
    std::int64_t _lastClick = 0;
    int _interval = 0;
    float _circle = 0, _squeeze = 1;
    bool _enabled = true, _held = false, _pressed = false, _greyLocks = false, _grows = false, _silent = false,
         _countsOnce = false;
};

} // namespace zk
