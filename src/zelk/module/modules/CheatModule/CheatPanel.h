#pragma once
#include "core/Processable.h"
#include "engine/Node.h"

#include <deque>
#include <string>
#include <vector>

namespace zk {

class CheatModule;
class ListRow;
class ListView;

// Lines of text on a dark ground, each as high as it needs; a tap on one calls.
class TextList : public NodeOf<TextList> {
public:
    struct Entry {
        std::string text; // rich text
        Callback<void()> onTap;
    };
    TextList(Size size, std::vector<Entry> entries);
    void show(std::vector<Entry> entries);

private:
    std::vector<Entry> _entries;
    ListView* _list;
};

// Lists beside the console: what was run from here, ready-made commands, and widgets to look at.
class CheatPanel : public Disposable {
public:
    explicit CheatPanel(CheatModule& console);
    void load();
    void dispose() override;
    void doit(const std::string& line);

private:
    void updateHistory();
    void updateQuick();
    void updateContent();
    void showEditBox();

    CheatModule& _console;
    Ref<Node> _root, _preview;
    std::deque<std::string> _lines; // the latest first
    TextList *_history, *_quick, *_content;
};

} // namespace zk
