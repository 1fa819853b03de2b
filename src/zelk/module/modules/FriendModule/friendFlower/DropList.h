#pragma once
#include "engine/Button.h"
#include "engine/ListView.h"

#include <string>

namespace zk {

// A field whose touch opens a list below it to choose from. Rows are made as they come into view.
class DropList : public NodeOf<DropList> {
public:
    static constexpr Size Row{200, 42};

    struct Entry {
        std::string text;
        Color color;
    };
    DropList(Callback<int()> count, Callback<Entry(int index)> entry, Callback<void(int index)> choose); // from 1

    DropList* text(std::string_view to); // in the field
    DropList* reload();
    void close();
    DropList* onOpening(Callback<void()> handler); // to close the lists beside it, and to tell why this one is empty

private:
    void toggle();
    void fill(ListRow& row);

    Callback<Entry(int)> _entry;
    Callback<void(int)> _choose;
    Callback<void()> _opening;
    Label* _text;
    Node* _panel;
    ListView* _list;
};

} // namespace zk
