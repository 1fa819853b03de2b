#pragma once
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"

#include <vector>

namespace zk {

// Off or on, with a label beside it. It tells each change, by a tap or by the program.
class CheckBox : public NodeOf<CheckBox> {
public:
    CheckBox(std::string_view off, std::string_view on, std::string_view label = "", float fontSize = 20);
    CheckBox(const ButtonImages& off, const ButtonImages& on, std::string_view label = "", float fontSize = 20);

    CheckBox* onChange(Callback<void(bool selected, CheckBox* target)> handler);
    CheckBox* selected(bool to); // setting what it is already tells nothing
    bool selected() const { return _selected; }
    CheckBox* enabled(bool to);
    bool enabled() const { return _enabled; }
    CheckBox* labelColor(Color off, Color on);
    CheckBox* labelColor(Color both) { return labelColor(both, both); }
    CheckBox* labelOffset(float x, float y); // of a label on the picture, from its middle
    Label* label() const { return _label.get(); }
    Sprite9* picture() const { return _picture.get(); }

    bool takesTouches() const override { return true; }
    bool touch(const TouchEvent& event) override;
    bool isHit(Point screen) const override { return contentBox().contains(fromScreen(screen)); } // its label too

protected:
    void resized() override;
    void exiting() override;

private:
    struct Images {
        std::string normal, pressed, disabled;
    };
    static Images imagesOf(const ButtonImages& images);
    void show();
    void showPressed(bool to);

    Images _off, _on;
    Ref<Sprite9> _picture;
    Ref<Label> _label;
    Color _offColor, _onColor;
    Point _labelOffset;
    Callback<void(bool, CheckBox*)> _onChange;
    bool _selected = false, _enabled = true, _pressed = false;
};

// Tabs of which one is chosen, in a row or a column. It tells taps only, also one on the chosen tab.
struct TabGroupLook {
    std::string_view off, on;
    float fontSize = 20;
    Color offColor{}, onColor{};
    bool inRow = false;
    bool upright = false; // one character a line
    float margin = 10;
    Size tabSize{}; // none for the picture's own
};
class TabGroup : public NodeOf<TabGroup> {
public:
    TabGroup(const std::vector<std::string>& labels, const TabGroupLook& look, Callback<void(int index)> onSelect);

    TabGroup* select(int index); // from 1, by the program; so does selecting a tab itself
    int selected() const { return _selected; }
    CheckBox* tab(int index) const;
    int count() const { return int(_tabs.size()); }

private:
    std::vector<Ref<CheckBox>> _tabs;
    Callback<void(int)> _onSelect;
    int _selected = 0;
};

} // namespace zk
