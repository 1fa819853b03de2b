#pragma once
#include "module/common/activity/ActivityPage.h"
#include "module/common/activity/RankBoard.h"

#include <string>
#include <string_view>

namespace zk {

class ActivityHead;

// The page of an activity that ranks players by an amount: its places, and beside them what they pay. Others go on
// meanwhile, so it asks at each showing. A subclass asks, and shows the answer:
//
//     void onGCFoolRankDataRsp(const GCFoolRankDataRsp& told) { showRanks(told.rankList, told.number, told.closeTime);
//     }
class RankingPage : public ActivityPage {
public:
    void hidePage() override;

protected:
    RankingPage(Node* container, RankBoardOptions board, std::string_view title = {}); // a picture for the head

    virtual std::string rules() const = 0;
    void draw() override;
    // The ranking ends a day before the activity.
    void showRanks(std::vector<RankRow> places, std::int64_t ownAmount, std::int64_t closeTime,
                   std::array<std::string, 3> vacant = {});

private:
    void showRules();

    ActivityHead* _head;
    RankBoard* _board;
    ListView* _rewards;
    std::int64_t _end = 0;
};

} // namespace zk
