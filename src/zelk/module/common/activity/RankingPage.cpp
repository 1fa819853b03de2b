/*
 * Lays out a ranking activity with the head on top, the board at the left and the rewards at the
 * right below it. showRanks() takes the places and the closing time, fills the board and calls
 * arrived(); draw() brings head and rewards up to date from cfg() and _end.
 */
#include "module/common/activity/RankingPage.h"

#include "core/Language.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/common/activity/ActivityHead.h"

namespace zk {
namespace {

constexpr float HeadHeight = 92, Gap = 6, Lists = ActivityPage::Room.height - HeadHeight - Gap, PlaceHeight = 46;
constexpr Size Board{345, Lists}, Tier{256, 100};
constexpr std::int64_t Day = 86400;

} // namespace

RankingPage::RankingPage(Node* container, RankBoardOptions board, std::string_view title) : ActivityPage(container) {
    // The middle of the space below the head: both lists are Lists high and stand around it, one
    // flush with each side of the room.
    float y = -(HeadHeight + Gap) / 2;
    _head = _root->add<ActivityHead>(Size{Room.width, HeadHeight})->pos(0, (Room.height - HeadHeight) / 2);
    _head->title(title)->timeText(L("redpacket__countdown") + "%s");
    _head->button(L("consumerank_huodongxiangqing"), {this, &RankingPage::showRules});
    board.placeHeight = PlaceHeight;
    _board = _root->add<RankBoard>(Board, board)->pos((Board.width - Room.width) / 2, y);
    _rewards = _root->add<ListView>(Size{Tier.width, Lists}, Tier.height)->gap(4)->delayCreate();
    _rewards->pos((Room.width - Tier.width) / 2, y);
    _rewards->rows({this, [this] { return rankRewardCount(cfg()); }},
                   {this, [this](ListRow& row) { fillRankReward(row, cfg(), Tier); }});
}

void RankingPage::showRules() { the<ModuleManager>().openOrTell(HelpInfoData{{rules()}}); }

void RankingPage::hidePage() {
    ActivityPage::hidePage();
    askAgain();
}

void RankingPage::showRanks(std::vector<RankRow> places, std::int64_t ownAmount, std::int64_t closeTime,
                            std::array<std::string, 3> vacant) {
    // The countdown runs to a day before closeTime: 200000 gives 113600. A closeTime of a day or
    // less, such as 0, gives 0. It is set before arrived(), as draw() reads it.
    _end = closeTime > Day ? closeTime - Day : 0;
    _board->show(std::move(places), ownAmount, std::move(vacant));
    arrived();
}

void RankingPage::draw() {
    _head->show(cfg())->until(double(_end));
    _rewards->show(activityId());
}

} // namespace zk
