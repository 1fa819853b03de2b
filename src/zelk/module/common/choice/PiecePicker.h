#pragma once
#include "engine/Node.h"
#include "state/item/ItemData.h"

#include <vector>

namespace zk {

class ListRow;
class ListView;
class Window;

// Things of the bag to choose from, in a small window beside where the chosen one goes. It removes itself.
class PiecePicker : public NodeOf<PiecePicker> {
public:
    static constexpr Size Frame{330, 380};
    PiecePicker(std::string_view title, std::string_view word, std::vector<Ref<ItemData>> pieces,
                Callback<void(const Ref<ItemData>& piece)> onPick);
    void addAction(std::string_view label, Callback<void()> onTap); // in place of choosing
    PiecePicker* rowName(std::string_view instead);                 // of every row, in place of the things' own names
    // So that it stands beside a place of its parent, within such a panel around the parent's origin.
    PiecePicker* beside(Point place, Size panel);

private:
    void fillRow(ListRow& row);

    Window* _window;
    ListView* _list;
    std::string _word, _rowName;
    std::vector<Ref<ItemData>> _pieces;
    Callback<void(const Ref<ItemData>&)> _onPick;
};

} // namespace zk
