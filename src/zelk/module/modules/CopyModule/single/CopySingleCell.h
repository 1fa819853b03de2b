#pragma once
#include "base/Data.h"
#include "engine/Node.h"
#include "state/copy/CopyManager.h"

#include <string>

namespace zk {

// A family of copies, as the list of them tells it.
struct SingleCopyRow {
    int copyId = 0;
    std::string title{}, bg{};
    std::string time{};       // when it is open
    std::string openModule{}; // a scene's number to enter, or the key of a screen
    Data openData{};          // for that screen
};

// A card of such a list. A tap enters the copy, or opens its screen.
class CopySingleCell : public NodeOf<CopySingleCell> {
public:
    static constexpr Size Card{250, 420};

    CopySingleCell();
    CopySingleCell* setCopyInfo(SingleCopyRow row);
    void updateState(); // what changes with the player's progress
    std::vector<Reward> getRewardList() const;

private:
    const CopyConfig* cfg() const { return the<CopyManager>().getCopyCfg(_row.copyId); }
    void addRewards();
    void addBanner(const std::string& text);
    std::string whyClosed() const;
    void onTapped();
    void buy();
    void becomeVip();

    SingleCopyRow _row;
    Ref<Node> _state;
};

} // namespace zk
