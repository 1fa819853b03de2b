#pragma once
#include "engine/Node.h"

#include <string_view>

namespace zk {

class Button;
class ItemData;
class ListRow;

// A piece of equipment in a list, with its icon and name; what else there is to say of it stands from (94, 30).
Button* fillPieceRow(ListRow& row, Size size, ItemData* piece, bool isChosen, Callback<void()> onTap,
                     std::string_view behindName = {});

// A line of the board beside such a list: an attribute, its value, and what it gains behind an arrow upwards, or what
// it becomes behind one to the right.
enum class AttrChange { Gain, Next };
void addAttrLine(Node* board, float y, std::string_view name, std::string_view value, std::string_view change = {},
                 AttrChange kind = AttrChange::Gain);

} // namespace zk
