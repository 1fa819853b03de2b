#pragma once
#include "module/UIModule.h"

namespace zk {

class Label;
class ListRow;
class ListView;

// Who has how many points in a siege, best first, and below them the player's own side.
class SiegeScores : public UIModule {
protected:
    struct Look {               // text keys
        std::string_view title; // empty for none
        std::string_view heads[3];
        std::string_view rank, point; // of his own side
        std::string footnote{};       // a text
    };
    struct Side {
        std::string name;
        int point = 0;
        bool isOwn = false;
    };
    void addWindow(const Look& look);
    void showSides(std::vector<Side> sides);

private:
    void fillRow(ListRow& row);
    void showOwn(std::size_t rank, int point);

    std::vector<Side> _sides;
    std::string _rankWord, _pointWord;
    ListView* _list = nullptr;
    Label *_rank = nullptr, *_point = nullptr;
};

} // namespace zk
