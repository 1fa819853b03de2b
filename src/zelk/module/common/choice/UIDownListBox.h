#pragma once
#include "engine/Node.h"

#include <string>
#include <vector>

namespace zk {

class Button;
class Label;
class ScrollView;
class Sprite;
class Sprite9;

struct DownListOptions {
    std::vector<std::string> texts{};
    float width = 176, listItemHeight = 35; // of the field
    int selected = 1;                       // at first and after reset()
    bool up = false;                        // the panel opens over the field
    int col = 2, rowNum = 3;                // buttons in a row, rows before it scrolls
    Size btnSize{149, 55};
    float btnSpace = 0, btnTextSize = 20;
    Color btnTextColor = Color::rgb(0x4e6070), btnTextSelectColor = Color::rgb(0x4e6070);
    std::string btnImage = "#common2plist/cm_but_xialahongbai_normal.png";
    std::string btnPng = "#common2plist/tongyong_xianshikuang.png"; // the field
    std::string listBg = "#common2plist/tongyong_teshudiban.png";
    std::string btnText{};    // stays in the field whatever is chosen
    float arrowPercent = .5f; // where the arrow meets the panel, from its left edge
    Point arrowPos{-1, -1};   // its tip, none: the middle of the field's edge
    bool touchLayer = true;   // a touch beside the open panel closes it
    bool isNotShowArrow = false;
};

// A choice out of a grid of buttons, in a panel that opens at the field and stays on the screen. With the field hidden
// it is a menu at any point. The field's left edge stands on its origin.
class UIDownListBox : public NodeOf<UIDownListBox> {
public:
    UIDownListBox(DownListOptions options, Callback<void(int index)> onSelect);
    ~UIDownListBox() override;

    void showList(); // opens or closes it
    void closeList();
    bool isOpen() const;
    int getSelectedIndex() const { return _selected; } // from 1
    UIDownListBox* reset();                            // tells nobody
    UIDownListBox* resetArrowPosition(bool up, float arrowPercent);
    UIDownListBox* hostPanel(Node* host);       // it lies there, over everything else
    UIDownListBox* setArrowShow(bool to);       // the small one in the field
    UIDownListBox* setSeletedItemShow(bool to); // the whole field
    UIDownListBox* addButtonRedState(int index);

protected:
    void exiting() override { closeList(); }

private:
    std::string textOf(int index) const;
    void createList();
    void placePanel();
    void onChoose(int index);

    DownListOptions _options;
    Callback<void(int)> _onSelect;
    Ref<Sprite9> _field;
    Ref<Button> _fold;
    Ref<Label> _text;
    Ref<Node> _panel; // stands where the arrow points
    Weak<Node> _host;
    Ref<Sprite> _arrow;
    Ref<Sprite9> _ground;
    Ref<ScrollView> _scroll;
    std::vector<Ref<Button>> _buttons;
    int _selected;
};

} // namespace zk
