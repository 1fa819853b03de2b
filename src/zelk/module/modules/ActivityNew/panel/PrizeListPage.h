#pragma once
#include "module/common/activity/ActivityPage.h"
#include "module/common/activity/ActivitySide.h"

#include <string>
#include <vector>

namespace zk {

class Countdown;
class ListRow;
class ListView;

// Prizes in a list beside the picture of their activity: first those that can be claimed, then those to come. A claimed
// one keeps its place until the page is drawn again.
class PrizeListPage : public ActivityPage {
protected:
    struct Entry {
        std::string title{}; // rich text for a dark ground
        AMState state = AMState::kDisable;
        std::int64_t process = 0, target = 0;
        std::string left{}; // how many there still are, in place of the progress
    };

    // Above the list there is room for more than the time left, below it for a line.
    PrizeListPage(Node* container, std::string_view timeCaption, float above = 40, float below = 0);
    void addRecharging(); // to the side: what he has paid, and the way to pay more

    virtual Entry entryOf(int key) const = 0;
    virtual bool isListed(int) const { return true; }
    virtual std::int64_t placeOf(int key) const; // lower ones come first: by state, unless a subclass knows better

    virtual void fillEntry(ListRow& row, int key, const Entry& entry, const std::vector<Prize>& prizes);
    void draw() override;
    void onClaimed(int) override;
    const ActivityReward& reward(int key) const { return cfg().reward[std::size_t(key) - 1]; }
    bool hasGot(int key) const;
    AMState stateOf(int key, bool reached) const;

    static constexpr Size Row{Wide.width - ActivitySide::Panel.width - 16, 112};
    float _left; // where the list begins
    ListView* _list;
    ActivitySide* _side;

private:
    void fillRow(ListRow& row);

    Countdown* _time;
    class RichText* _paid = nullptr;
    std::vector<int> _order; // keys of the prizes
};

} // namespace zk
