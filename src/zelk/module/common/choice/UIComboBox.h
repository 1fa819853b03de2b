#pragma once
#include "engine/Node.h"

#include <map>
#include <string>
#include <vector>

namespace zk {

class CheckBox;
class Label;
class ListRow;
class ListView;
class Sprite9;

struct ComboBoxOptions {
    std::vector<std::string> texts{};
    std::string off = "image/shouchong_kuozhandib.png", on = "image/shouchong_kuozhandia.png"; // the list closed, open
    Size listSize{145, 90};
    Point listOffset{};
    std::string listBg{};
    bool up = false; // the list stands over the button
    int selIndex = 1;
    float btnTextSize = 18;
    Color btnTextColor{};
    Point btnTextOffset{};
    Size listItemSize{};                                          // none: all entries fill the list
    std::map<int, Color> listItemTextColors{};                    // by entry
    Color listItemTextColor{0, 0, 0, 0};                          // of the others, none: as the button's
    std::string btnBg = "#common2plist/tongyou_kuozhananniu.png"; // behind each entry
    Point listItemLabelOffset{};
    std::string_view shownUntil{}; // the button shows a text only up to there, such as a name up to its "("
};

// A choice of one text: a button with the chosen one opens the list of all.
class UIComboBoxEx : public NodeOf<UIComboBoxEx> {
public:
    // While a choice is told, getSelectedIndex() still gives the one before.
    UIComboBoxEx(ComboBoxOptions options, Callback<void(int index)> onSelect);

    int getSelectedIndex() const { return _selected; } // from 1
    const std::string& getSelectedValue() const;
    UIComboBoxEx* setButtonSelectIndex(int index);          // tells nobody
    UIComboBoxEx* setButtonSelected(bool open);             // opens or closes the list
    UIComboBoxEx* setButtonGray(bool to);                   // and locks it
    UIComboBoxEx* setTexts(std::vector<std::string> texts); // the choice and the button's text stay
    UIComboBoxEx* onOpening(Callback<void()> handler);      // to close the lists beside it
    bool isOpen() const;

private:
    const std::string& text(int index) const;
    void showText(int index);
    void onOpen(bool open);
    void fillRow(ListRow& row);
    void onRow(ListRow& row);

    ComboBoxOptions _options;
    Callback<void(int)> _onSelect;
    Callback<void()> _opening;
    Ref<CheckBox> _button;
    Ref<Node> _list; // with its background
    Ref<ListView> _rows;
    int _selected;
};

struct PlainComboBoxOptions {
    std::vector<std::string> texts{};
    float width = 210;
    int selected = 1;
    bool up = false;
    float listHeight = 150, listItemHeight = 35;
};

// The same as a text field with an arrow. The field's left edge stands on its origin.
class UIComboBox : public NodeOf<UIComboBox> {
public:
    UIComboBox(PlainComboBoxOptions options, Callback<void(int index)> onSelect);
    int getSelectedIndex() const { return _selected; }
    void showList(); // opens or closes it
    void closeList() { _list->visible(false); }
    bool isOpen() const;

private:
    void fillRow(ListRow& row);
    void onRow(ListRow& row);

    PlainComboBoxOptions _options;
    Callback<void(int)> _onSelect;
    Ref<Label> _text;
    Ref<Node> _list;
    int _selected;
};

} // namespace zk
