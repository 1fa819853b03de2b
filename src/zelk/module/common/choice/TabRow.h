#pragma once
#include "engine/CheckBox.h"

namespace zk {

// The tabs in a row above what they choose between. Its place is the middle of its left end.
//
//     _tabs = _root->add<TabRow>(std::vector{L("shop_gold"), L("shop_honour")}, Size{145, 51},
//                                Callback<void(int)>{this, &X::showShelf}); // hears taps, also on the chosen one
//     _tabs->select(1);                                                     // tells nobody
class TabRow : public NodeOf<TabRow, TabGroup> {
public:
    TabRow(const std::vector<std::string>& labels, Size tab, Callback<void(int index)> onSelect, float fontSize = 20);
    void red(int index, bool state); // its red dot
};

} // namespace zk
