#pragma once
#include "engine/Node.h"
#include "module/manager/AlertManager.h"

#include <string>

namespace zk {
class Label;
}

// What the windows of a home have in common.
namespace zk::home {

void showWaysTo(int currency);
void openGarden(int page = 1);                       // of the beast, or he is told when it will be there
std::string marked(bool isEnough, std::string text); // green, or red
// A question with the usual box, which calls for yes. Its not-again box is optional.
void ask(std::string_view alertType, std::string question, Callback<void()> onYes, std::string_view noShowTip = {});
void fit(Node* picture, Size room); // as large as it can be there

// Shines there whenever a level has risen since it was told last, and says so.
class Rise {
public:
    void tell(int level, Node* at = nullptr, std::string_view what = ""); // without a place it only remembers

private:
    int _level = 0;
};

// The home coins that the player holds, with the ways to more of them below. Its place is its right end.
class CoinLine : public NodeOf<CoinLine> {
public:
    CoinLine();
    void set(std::int64_t held);

private:
    Label* _held;
};

// Looks two at a time, with arrows to the others.
class LookPager : public NodeOf<LookPager> {
public:
    struct Look {
        std::string title, picture, note{}; // the note stands below
        bool isChosen = false;
    };
    LookPager(Size size, Callback<void(int look)> onTap); // counted from 1
    LookPager* show(std::vector<Look> looks);             // the page stays where it can
    LookPager* toPage(int page);
    int page() const { return _page; }

private:
    void turn(int by);
    void redrawPage();
    int pages() const { return std::max(1, (int(_looks.size()) + 1) / 2); }

    Size _room;
    std::vector<Look> _looks;
    int _page = 1;
    Node* _in;
    Callback<void(int)> _onTap;
};

} // namespace zk::home
