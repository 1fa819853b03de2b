/*
 * Shows a ranking from the places it keeps, with the player's own place on a line below, and fills
 * the rows that list what a ranking pays. show() stores the places, finds the player among them,
 * fills gaps in the first three and then has the list drawn, which comes back through fillPlace()
 * for each row. Headings and row texts use the same shares of _placeSize.width, so they stay in
 * line.
 */
#include "module/common/activity/RankBoard.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/common/activity/RankRow.h"
#include "module/common/item/RewardRow.h"
#include "module/util/Palette.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr std::string_view Paper = "#common2plist/tongyong_toudi1.png",
                           Card = "#common2plist/tongyong_wenzidikuang.png";
constexpr float HeadHeight = 34, OwnHeight = 40, Margin = 8, IconSize = 26;
constexpr float Name = .42f, Amount = .8f; // shares of the width

// A caption and what stands behind it.
Label* addOwn(Node* own, std::string_view caption, Point at) {
    // The ending decides whether the caption is a picture or a text. The returned label starts
    // empty, 6 behind the caption, and show() fills it.
    Node* word = caption.ends_with(".png") ? static_cast<Node*>(own->add<Sprite>(caption))
                                           : own->add<Label>(caption, 18, COLOR_NEW_12);
    word->anchor(0, .5f)->pos(at);
    return own->add<Label>("", 18, COLOR_NEW_12)->anchor(0, .5f)->pos(at.x + word->width() + 6, at.y);
}

} // namespace

RankBoard::RankBoard(Size size, const RankBoardOptions& options)
    : _placeSize(size.width - 2 * Margin, options.placeHeight) {
    this->size(size)->anchor(.5f, .5f);
    add<Sprite9>(Paper, size)->anchor(0, 0);
    addHeadings(options.headings);
    _list =
        add<ListView>(Size{_placeSize.width, size.height - HeadHeight - OwnHeight - Margin}, _placeSize.height)->gap(3);
    _list->anchor(0, 0)->pos(Margin, OwnHeight + Margin / 2);
    // The list asks for count and content through these, so _places has to be complete before it
    // is told to show or reload.
    _list->rows({this, [this] { return int(_places.size()); }}, {this, &RankBoard::fillPlace});
    _own = add<Node>()->visible(false);
    float y = OwnHeight / 2 + 2;
    _own->add<Sprite9>("#main2plist/zhujiemian_landi.png", Size{_placeSize.width, OwnHeight - 6})
        ->pos(size.width / 2, y);
    _ownRank = addOwn(_own, options.ownRank, {Margin + 12, y});
    _ownAmount = addOwn(_own, options.ownAmount, {size.width * .48f, y});
    if (!options.icon.empty()) _icon = _own->add<Sprite>(options.icon)->size(IconSize, IconSize);
}

void RankBoard::addHeadings(std::string_view text) {
    constexpr std::string_view Blank = "　";
    // Takes one word per column and skips several blanks in a row. The last word runs to the end
    // of the text, and a missing one leaves its heading empty. Rows start at Margin within the
    // board, hence the x + Margin.
    for (float x : {rankX(_placeSize), _placeSize.width * Name, _placeSize.width * Amount}) {
        while (text.starts_with(Blank)) text.remove_prefix(Blank.size());
        std::string_view word = text.substr(0, text.find(Blank));
        add<Label>(word, 18, COLOR_NEW_6)->pos(x + Margin, height() - HeadHeight / 2 - 2);
        text.remove_prefix(word.size());
    }
}

RankBoard* RankBoard::show(std::vector<RankRow> places, std::int64_t ownAmount, std::array<std::string, 3> vacant) {
    _places = std::move(places);
    _vacant = std::move(vacant);
    // Has to come before the vacant places are inserted: they would invalidate the iterator, and
    // the rank is read from it right here.
    auto own = std::ranges::find(_places, the<RoleManager>().getPlayerId(), &RankRow::playerId);
    _rank = own == _places.end() ? 0 : own->rank;
    _ownRank->text(_rank > 0 ? std::to_string(_rank) : "-");
    _ownAmount->text(std::to_string(ownAmount));
    // The amount's width changes with its digits, so the icon is placed anew behind it each time.
    if (_icon) _icon->pos(_ownAmount->x() + _ownAmount->width() + IconSize / 2 + 4, _ownAmount->y());
    // Puts a vacant place wherever one of the first three ranks is missing, which relies on the
    // places coming best first. With ranks 1 and 3 held, the second entry has rank 3 instead of 2,
    // so a 2 is inserted before it and the third then fits. An empty ranking gets all three.
    for (int i = 0; i < int(_vacant.size()); ++i)
        if (i >= int(_places.size()) || _places[std::size_t(i)].rank != i + 1)
            _places.insert(_places.begin() + i, {.rank = i + 1, .roleName = L("consumerank_xuweiyidai")});
    _own->visible(true);
    _list->show();
    return this;
}

// Hides the player's own line as well, until show() brings it back.
RankBoard* RankBoard::clear() {
    _places.clear();
    _own->visible(false);
    _list->reload();
    return this;
}

void RankBoard::fillPlace(ListRow& row) {
    const RankRow& place = _places[std::size_t(row.index()) - 1];
    // Inserted places have no playerId, which marks them as vacant. They show the demand from
    // _vacant in place of the 0 in number.
    bool isVacant = place.playerId.empty();
    std::string amount = std::to_string(place.number);
    if (isVacant) amount = row.index() <= int(_vacant.size()) ? _vacant[std::size_t(row.index()) - 1] : "";
    fillRank(row, place.rank, {{_placeSize.width * Name, place.roleName}, {_placeSize.width * Amount, amount}},
             !isVacant && place.playerId == the<RoleManager>().getPlayerId(), _placeSize);
}

// One more than the tiers, for the prize of all who take part.
int rankRewardCount(const ActivityConfig& cfg) { return int(cfg.reward.size()) + 1; }

void fillRankReward(ListRow& row, const ActivityConfig& cfg, Size size) {
    constexpr Size Title{200, 26};
    std::size_t tier = std::size_t(row.index()) - 1;
    // Rows count from 1: with 3 tiers, row 4 gives tier 3, which is past the end and means the
    // prize for taking part. cfg.reward must not be indexed with it, so title and prizes both
    // check this first.
    bool isForAll = tier >= cfg.reward.size();
    std::string title = L("consumerank_cangyujiang");
    if (!isForAll) {
        auto [first, last] = cfg.reward[tier].rankRange;
        title =
            L("consumerank_jianglimingci", std::to_string(first) + (first == last ? "" : "-" + std::to_string(last)));
    }
    Point top{size.width / 2, size.height - Title.height / 2 - 4};
    row.removeChildren();
    row.add<Sprite9>(Card, size)->anchor(0, 0);
    row.add<Sprite9>("image/xiaofeipaihang_paimingdi.png", Size{size.width - 16, Title.height})->pos(top);
    row.add<Label>(title, 18, COLOR_NEW_6)->pos(top);
    row.add<RewardRow>(RewardRowOptions{.step = 80, .scale = .8f, .mostWidth = size.width - 16})
        ->show(isForAll ? cfg.otherParam.participatePrize : cfg.reward[tier].prize)
        ->anchor(0, .5f)
        ->pos(10, (size.height - Title.height) / 2);
}

} // namespace zk
