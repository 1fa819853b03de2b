#pragma once
#include "engine/Node.h"
#include "state/item/ItemData.h"

#include <array>
#include <map>
#include <set>

namespace zk {

struct RunesOptions {
    double delayRendTime = 0;                                 // between two layers of a redraw, 0 for all at once
    std::string_view otherUrl = "image/fuli_qiandao_gou.png"; // an extra mark
    int otherZorder = 9;
    Point otherPos{};
    Size runesSize{86, 86};
    bool showDesc = false; // with what each rune gives
    bool noShowName = false;
    bool showTips = false; // a tap opens the tips of a rune
};

// A whole grid of runes as one node, made to be filled again and again while a list scrolls. Cells count from 1.
class RunesCells : public NodeOf<RunesCells> {
public:
    static constexpr float WIDTH = 86;
    enum class Marks { Off, OnRunes, OnAll };

    explicit RunesCells(const RunesOptions& options = {});

    // With a number of rows the cells fill column by column, else row by row. At least `least` cells.
    RunesCells* setLayoutData(int rows, int columns, Size space = {33, 33}, int least = 0);
    RunesCells* setPositionList(std::map<int, Point> centres);    // in place of a computed layout
    RunesCells* setItemDatas(std::map<int, Ref<ItemData>> runes); // draws nothing yet
    RunesCells* rendCells();
    int updateItemData(const Ref<ItemData>& rune, int key = 0); // nothing empties the cell; the cell, 0 for none

    RunesCells* setOtherEnabled(Marks to) { return _marks = to, this; }
    RunesCells* setOtherValueMap(std::set<int> marked) { return _marked = std::move(marked), this; } // by key
    RunesCells* setOtherByCellKey(bool value, int key);
    bool getOtherByCellKey(int key) const { return _marked.contains(key); }
    RunesCells* setShowBg(bool to) { return _showBg = to, this; } // behind empty cells too
    RunesCells* setClickFunction(Callback<void(const Ref<ItemData>& rune, int cell)> listener) {
        return _click = std::move(listener), this;
    }

    int cellAt(Point screen) const;          // 0 for none
    std::vector<Point> markedPlaces() const; // middles of the runes with the extra mark, on the screen
    // The key of a rune: its place in the bag, or its cell.
    static int keyOf(const ItemData& rune, int cell) { return rune.getPos() > 0 ? rune.getPos() : cell; }

    bool takesTouches() const override { return true; }
    bool touch(const TouchEvent& event) override;
    std::string shownText() const override { return {}; }

protected:
    void exiting() override;

private:
    enum Layer { Bg, Icon, Name, Other, Desc, LayerCount };
    void layOut();
    void drawLayer(Layer layer);
    void drawCell(Layer layer, int cell);
    void drawWholeCell(int cell);
    bool isShown(Layer layer) const;
    Node* render(Layer layer, int cell);
    int cellOf(int key) const;
    int cellCount() const;
    std::string delayKey() const;

    RunesOptions _options;
    int _rows = 0, _columns = 0, _least = 0;
    Size _space{33, 33};
    Point _centre;
    bool _hasOwnPlaces = false, _showBg = false;
    Marks _marks = Marks::Off;
    std::map<int, Point> _places;
    std::map<int, Ref<ItemData>> _runes;
    std::set<int> _marked;
    std::array<Ref<Node>, LayerCount> _layers;
    std::array<std::map<int, Ref<Node>>, LayerCount> _renders;
    Callback<void(const Ref<ItemData>&, int)> _click;
    std::uint64_t _guid;
};

} // namespace zk
