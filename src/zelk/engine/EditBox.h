#pragma once
#include "engine/Label.h"
#include "engine/Sprite.h"

namespace zk {

class ColorLayer;

// A box for typed text. A tap gives it the focus; whoever has the focus gets the text of the keyboard. It tells when it
// begins, at each change, when the player confirms, and then when it ends. Text set by the program tells nothing.
class EditBox : public NodeOf<EditBox> {
public:
    explicit EditBox(Size size, std::string_view background = "image/cm_null.png");
    ~EditBox() override;

    EditBox* onBegin(Callback<void()> handler);
    EditBox* onChange(Callback<void()> handler);
    EditBox* onReturn(Callback<void()> handler);
    EditBox* onEnd(Callback<void()> handler);

    EditBox* setText(std::string_view text);
    const std::string& text() const { return _text; }
    EditBox* hint(std::string_view text); // shown while it is empty
    EditBox* fontSize(float to);
    EditBox* textColor(Color to);
    EditBox* align(Align to);
    EditBox* limit(int characters); // 0 for none
    EditBox* digitsOnly(bool to = true);
    EditBox* secret(bool to = true);          // shows dots
    EditBox* changeOnConfirm(bool to = true); // onChange is called once, when the player confirms, not at each edit

    void focus();
    void blur();
    static EditBox* focused();
    static void touchBegins(Point screen); // a touch beside the box with the focus ends the typing
    void blink(); // shows or hides the caret as the time tells, so that it needs no frames of its own

    // What the keyboard does.
    void insertText(std::string_view text);
    void deleteBackward();
    void confirm();
    void clear() { setText(""); }
    void setComposition(std::string_view text); // typed but not yet chosen

    std::string shownText() const override;
    bool takesTouches() const override { return true; }
    bool touch(const TouchEvent& event) override;

protected:
    void exiting() override;
    void resized() override;

private:
    void showText();
    void changed();
    void placeKeyboard() const;

    Ref<Sprite9> _background;
    Ref<Label> _label;
    Ref<Label> _composing;
    Ref<ColorLayer> _caret;
    std::string _text, _composition, _hint;
    Callback<void()> _onBegin, _onChange, _onReturn, _onEnd;
    Color _textColor{78, 96, 112, 255};
    Align _align = Align::Left;
    int _limit = 0;
    bool _digitsOnly = false, _secret = false, _changeOnConfirm = false;
    double _caretShown = 0; // since when
};

} // namespace zk
