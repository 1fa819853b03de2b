#pragma once
#include "engine/PageView.h"
#include "state/item/BagManager.h"

#include <functional>
#include <vector>

namespace zk {

class ItemCell;
class Label;

struct PagedCellsOptions {
    int columns = 5, rows = 5;
    int pages = 1;
    std::string_view owner; // names its timers
};

// Many places for items on pages that the player turns. However many there are, only the present page and its
// neighbours have cells. These are made and filled row after row, the present page first, so that none costs a frame.
class PagedCells : public NodeOf<PagedCells> {
public:
    static constexpr float Step = 84; // from cell to cell

    PagedCells(const PagedCellsOptions& options, Callback<void(ItemCell* cell, int pos)> fill);
    ~PagedCells() override;

    // A tap waits for a second one, unless `tapsAtOnce` says that none is expected.
    PagedCells* onTap(Callback<void(int pos)> handler) { return _onTap = std::move(handler), this; }
    PagedCells* onDoubleTap(Callback<void(int pos)> handler, Callback<bool()> tapsAtOnce) {
        return _onDoubleTap = std::move(handler), _tapsAtOnce = std::move(tapsAtOnce), this;
    }

    // What lies in a place, with its tick; and how it compares with what the player wears, which an arrow tells.
    static BagManager::EquipState showItem(ItemCell* cell, ItemData* item, bool isOpen, bool isTicked);

    void refresh();                                                           // all, one row after another
    void refresh(int first, int last);                                        // these places at once
    ItemCell* cell(int pos) const;                                            // nothing for a place that has none now
    void each(const std::function<void(ItemCell* cell, int pos)>& act) const; // that has one
    void gotoPage(int page);
    int page() const { return _page; }
    void stop(); // what is still to be filled or tapped
    void pauseMovies(bool pause);

private:
    static constexpr int Nodes = 3;
    class Ring;
    struct PageNode {
        int page = 0; // that it shows
        Ref<Node> area;
        std::vector<ItemCell*> cells; // as many rows as have been in sight, or next to it
    };
    PageNode& nodeOf(int page) { return _nodes[(page - 1) % Nodes]; }
    int cellsInPage() const { return _options.columns * _options.rows; }
    void addPageNode(PageNode& made);
    void makeRows(PageNode& node, int rows);
    void addArrow(float x, int way);
    void onTurned();
    void show();
    void fillLater(int page);
    void touched(const PageNode& node, const TouchEvent& event);
    void tapped(int pos);
    void settleTap();

    PagedCellsOptions _options;
    Callback<void(ItemCell*, int)> _fill;
    Callback<void(int)> _onTap, _onDoubleTap;
    Callback<bool()> _tapsAtOnce;
    PageNode _nodes[Nodes];
    Ring* _ring;
    Ref<Node> _arrows[2]; // to the left, to the right
    Label* _label;
    std::string _fillTimer, _tapTimer;
    int _page = 1, _waiting = 0;     // for a second tap, at that place
    static constexpr int Rests = -1; // a third one so soon means nothing
};

} // namespace zk
