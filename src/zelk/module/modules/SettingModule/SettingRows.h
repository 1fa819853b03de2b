#pragma once
#include "engine/CheckBox.h"
#include "engine/ListView.h"

// What the pages of the settings are made of.
namespace zk::SettingRows {

using OnSwitch = Callback<void(bool on)>;

inline constexpr Size Row{560, 54};

// A bar with its text on the left; its control goes to the right.
Node* addRow(ListView* list, std::string_view text, std::string_view hint = {});
CheckBox* addSwitch(Node* row, Point at, bool on, OnSwitch onSwitch);
CheckBox* addBox(Node* row, Point at, std::string_view text, bool on, OnSwitch onSwitch);
// Whether the hero may fly by himself on his way.
void addAutoFly(ListView* list);
// Shows nothing where the text table lacks the key.
void tell(std::string_view key);

} // namespace zk::SettingRows
