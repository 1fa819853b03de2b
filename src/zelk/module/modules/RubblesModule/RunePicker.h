#pragma once
#include "engine/Node.h"
#include "state/item/ItemData.h"

#include <functional>
#include <set>
#include <vector>

namespace zk {

class ListRow;
class ListView;
struct RuneConfig;

// Check boxes for qualities of runes.
class QualityBoxes : public NodeOf<QualityBoxes> {
public:
    QualityBoxes(std::initializer_list<int> qualities, std::string_view ending, float step, Callback<void()> onChange);
    bool has(int quality) const { return _chosen.contains(quality); }

private:
    std::set<int> _chosen;
    Callback<void()> _onChange;
};

struct RunePickerLook {
    Size view;
    int columns = 4;
    int lines = 1; // of runes in a row of the list
    float rowHeight = 0;
    Size space{33, 33};
    Size rune{86, 86};
    bool showDesc = false;
};

// The rune bag as a list in which the player ticks what he wants to take apart.
class RunePicker : public NodeOf<RunePicker> {
public:
    using Wants = std::function<bool(const ItemData& rune, const RuneConfig& cfg)>;
    RunePicker(const RunePickerLook& look, Callback<void()> onChange);

    void showBag();                    // as it is now; what is picked and still lies there stays so
    void pickOnly(const Wants& wants); // and nothing else any more
    void pickAlso(const Wants& wants);
    void clearPicked();
    void tapInFirstRow(int index);           // from 1; the tutorial does so
    void resolve();                          // asks the server to take them apart
    std::vector<Point> pickedPlaces() const; // on the screen, of those in sight

    bool isEmpty() const { return _runes.empty(); }
    std::int64_t essence() const; // that the picked ones bring

private:
    void fillRow(ListRow& row);
    void onRune(const Ref<ItemData>& rune);
    int perRow() const { return _look.columns * _look.lines; }

    RunePickerLook _look;
    Callback<void()> _onChange;
    ListView* _list;
    std::vector<Ref<ItemData>> _runes;
    std::set<int> _picked; // places in the bag
};

} // namespace zk
