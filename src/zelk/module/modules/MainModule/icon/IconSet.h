#pragma once
#include "events/Main.h"
#include "module/common/item/IconCell.h"
#include "tables/Main.h"

#include <functional>
#include <map>
#include <vector>

namespace zk {

// An icon of the main view, with its cell where it has one.
struct MainIcon {
    int id = 0;
    MainIconConfig* cfg = nullptr;
    int parentId = 0; // the icon that opens it, 0 for none
    Ref<IconCell> cell;
    int red = 0; // its own mark and those below it
};

// The icons of one bar or menu, made from the rows of the table, with their red dots: an icon shows one while it or any
// icon behind it has something to do, and the bar's own button while any icon has.
class IconSet : public Object {
public:
    static constexpr int Root = 0; // stands for the bar's button

    // Icons of these rows, and those that they open.
    void build(const std::vector<int>& rows, IconCell::Listener onTap);
    void clear();

    MainIcon* find(int id);
    IconCell* cell(int id);                             // nothing for an icon without one
    std::vector<MainIcon*> inRow(int row, bool folded); // in their order; those without a place there are left out

    // Whether its function is open and the player's level allows it.
    bool isOpen(const MainIcon& icon) const;
    std::vector<Ref<Node>> openChildren(const MainIcon& icon); // cells
    bool setClientState(int id, bool open);                    // of icons without a function; false when it was so
    bool setClosed(int id, bool closed);                       // by the client

    // Switches one source of red on or off. `onRoot` shows the dot of the bar's button.
    void setRed(int id, bool on);
    std::function<void(bool)> onRoot = [](bool) {};

    // The player comes back from a screen: the icons that lead there flash.
    void showReturn(std::string_view moduleName);

    std::map<int, MainIcon>& all() { return _icons; }

private:
    void add(int id, MainIconConfig& cfg, int parentId, const IconCell::Listener& onTap);

    std::map<int, MainIcon> _icons;
    std::map<int, bool> _clientStates, _closed;
    std::multimap<std::string, int, std::less<>> _ofModule;
    int _rootRed = 0;
};

// Items fly to a place of that row and vanish there.
void flyItems(const ItemFlightEvent& event, Node* row, Point to);

// Opens the screen of an icon: a module key, perhaps with "|" and a page. The player hears of one that is not there
// yet.
void openFeature(std::string_view moduleName);

} // namespace zk
