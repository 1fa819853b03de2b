#pragma once
#include "engine/CheckBox.h"

namespace zk {

// The tabs in a column beside what they choose between, with one character a line. Its place is the middle of its top.
//
//     _tabs = _root->add<TabColumn>(std::vector<std::string>{"疯狂砸蛋", "砸蛋福利"}, Size{50, 130},
//                                   Callback<void(int)>{this, &X::showView}); // hears taps, also on the chosen one
//     _tabs->select(1);                                                       // tells nobody
class TabColumn : public NodeOf<TabColumn, TabGroup> {
public:
    TabColumn(const std::vector<std::string>& labels, Size tab, Callback<void(int index)> onSelect,
              float fontSize = 20);
    void red(int index, bool state); // its red dot
};

} // namespace zk
