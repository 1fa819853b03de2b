#pragma once
#include "engine/ListView.h"
#include "protocol/Records.h"
#include "tables/Activity.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace zk {

class Label;
class Sprite;

struct RankBoardOptions {
    std::string_view headings{}; // place, name, amount: a text with wide blanks between its words
    std::string_view ownRank = "word/xiaofeipaihang_zi_wodepaiming.png"; // captions of the player's own place below the
    std::string_view ownAmount = "word/xiaofeipaihang_zi_yuanbaoshuliang.png"; // others, as pictures or texts
    std::string_view icon{};                                                   // of what is counted, behind his amount
    float placeHeight = 52;
};

// A ranking by some amount on a panel of its own. The first three places always show, also while nobody holds them:
//
//     _board = _root->add<RankBoard>(Size{352, 360}, RankBoardOptions{.headings = L("consumerank_paimingbiaoti")});
//     _board->show(answer.rankList, answer.number);
class RankBoard : public NodeOf<RankBoard> {
public:
    RankBoard(Size size, const RankBoardOptions& options);

    // Best first. What a vacant place of the first three asks for stands in place of its amount.
    RankBoard* show(std::vector<RankRow> places, std::int64_t ownAmount, std::array<std::string, 3> vacant = {});
    RankBoard* clear();
    int ownRank() const { return _rank; } // 0 without a place

private:
    void addHeadings(std::string_view text);
    void fillPlace(ListRow& row);

    std::vector<RankRow> _places;
    std::array<std::string, 3> _vacant;
    ListView* _list;
    Node* _own;
    Label *_ownRank, *_ownAmount;
    Sprite* _icon = nullptr;
    Size _placeSize;
    int _rank = 0;
};

// What the places of such a ranking pay, a row each, and the prize of all who take part in the last one:
//
//     _rewards->rows({this, [this] { return rankRewardCount(cfg()); }},
//                    {this, [this](ListRow& row) { fillRankReward(row, cfg(), {258, 100}); }});
int rankRewardCount(const ActivityConfig& cfg);
void fillRankReward(ListRow& row, const ActivityConfig& cfg, Size size);

} // namespace zk
