/*
 * Draws the season screen that several battles share: the player's own grade with the way to the
 * next on one side, and a list of grades with their prizes on the other. A derived class supplies
 * the data through season() and sends the claim. The screen works on its own copy, _season, in
 * which a claimed prize is marked before the server answers. An error takes that mark back, and
 * fresh data replaces the whole copy.
 */
#include "module/modules/CopyModule/SeasonRewards.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/item/ItemCell.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Player.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr Size Row{500, 104}, Own{420, 560};
// The filling is 22 shorter than its track, which leaves 11 at either end when it is full.
constexpr float TrackWidth = 250, FillWidth = 228;
constexpr std::string_view Paper = "#common2plist/tongyong_toudi1.png";

} // namespace

void SeasonRewards::registerAll(bool isRegister) {
    FullScreenModule::registerAll(isRegister);
    registerCmd(&SeasonRewards::onError, isRegister);
}

void SeasonRewards::build() {
    FullScreenModule::build();
    _fullScreenBg->picture("image/kuafugongchengzhan_beijing.png")->fillScreen();
}

void SeasonRewards::doLoad(const Data& loadData) {
    FullScreenModule::doLoad(loadData);
    // The copy has to be there before addOwn and the list, which both read from it.
    _season = season();
    _asked = 0;
    _own = _root->add<Node>();
    addOwn();
    auto* board = _root->add<Sprite9>(Paper, Size{Row.width + 24, Own.height})->pos(240, -40);
    // A title picture takes 44 from the list: 560 - 24 - 44 = 492, against 536 without one.
    float title = _season.listTitle.empty() ? 0 : 44;
    if (title > 0) board->add<Sprite>(_season.listTitle)->pos(board->width() / 2, Own.height - 30);
    _list = board->add<ListView>(Size{Row.width, Own.height - 24 - title}, Row.height)->gap(6);
    _list->anchor(0, 0)->pos(12, 12);
    // The lowest grade has no row, so 5 grades make 4 rows. The maximum keeps an empty list of
    // grades from giving -1.
    _list->rows({this, [this] { return std::max(0, int(_season.grades.size()) - 1); }},
                {this, &SeasonRewards::fillRow});
}

// What was claimed while the connection was lost can be claimed again.
void SeasonRewards::renew() {
    _season = season();
    // With nothing pending any more, an error that comes later can't undo a mark in the fresh
    // data.
    _asked = 0;
    addOwn();
    _list->refresh();
}

// How far it is to the next grade.
void SeasonRewards::addOwn() {
    // The names are bound by position, so a change to the fields of Season or their order has to
    // be made here too.
    const auto& [heading, listTitle, score, grades, taken, facts] = _season;
    _own->removeChildren();
    if (grades.empty()) return;
    // This relies on the grades being sorted by rising score. A score equal to a grade's counts as
    // having reached it. With grades at 0, 100 and 300 and a score of 150, next is 300 and own is
    // 100: the progress is 50/200, the bar a quarter full and 150 points are missing.
    auto next =
        std::ranges::find_if(grades, [score = score](const SeasonGrade* grade) { return grade->score > score; });
    // Below the lowest grade there is none before next, so the lowest one is shown.
    const SeasonGrade& own = next == grades.begin() ? *grades.front() : **(next - 1);
    auto* board = _own->add<Sprite9>(Paper, Own)->pos(-260, -40);
    float middle = Own.width / 2, y = Own.height - 28;
    board->add<Label>(heading, 20, COLOR_NEW_6)->pos(middle, y);
    board->add<Sprite>(own.icon1)->pos(middle, y -= 76);
    board->add<Sprite>(own.nameImg)->pos(middle, y -= 76);
    // These values stand for the highest grade: a full bar, no numbers on it and the text that
    // nothing higher is left.
    float share = 1;
    std::string progress, missing = L("peakbattle_yidadaozuigaoduanwei");
    if (next != grades.end()) {
        std::int64_t gained = std::int64_t(score) - own.score, span = std::int64_t((*next)->score) - own.score;
        // The span is at least 1, so two grades with the same score don't divide by zero, and the
        // share stays between 0 and 1.
        share = std::clamp(float(gained) / float(std::max<std::int64_t>(1, span)), 0.f, 1.f);
        progress = std::to_string(gained) + "/" + std::to_string(span);
        missing = L("serverbattle_haichajifen1", std::int64_t((*next)->score) - score, (*next)->name);
    }
    board->add<Sprite9>("image/zhujiemian_jindutiaodi.png", Size{TrackWidth, 22})->pos(middle, y -= 36);
    // An empty bar is left out instead of being drawn with no width. The left anchor lets it grow
    // to the right from a fixed edge.
    if (share > 0)
        board->add<Sprite9>("image/zhujiemian_jindutiao.png", Size{FillWidth * share, 14})
            ->name("progress")
            ->anchor(0, .5f)
            ->pos(middle - FillWidth / 2, y);
    board->add<Label>(progress, 16, COLOR_NEW_12)->outline({20, 30, 38, 255})->pos(middle, y);
    board->add<RichText>(missing, 18, COLOR_Q_3)->pos(middle, y -= 30);
    y -= 10;
    for (const auto& [caption, value] : facts) {
        board->add<Label>(caption, 18, COLOR_NEW_6)->anchor(0, .5f)->pos(50, y -= 34);
        board->add<Label>(value, 18, COLOR_NEW_5)->anchor(1, .5f)->pos(Own.width - 50, y);
    }
}

void SeasonRewards::fillRow(ListRow& row) {
    // Rows count from 1 and the lowest grade is skipped, so row 1 stands for grade 2, which is
    // grades[1]. This number, not the row's, goes to claim() and into taken.
    int number = row.index() + 1;
    const SeasonGrade& grade = *_season.grades[std::size_t(number) - 1];
    row.removeChildren();
    row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Row)->anchor(0, 0);
    row.add<Sprite>(grade.icon2)->pos(38, 46);
    std::string plain = std::string("<fs18>") + COLOR_NEW_5_STR;
    row.add<RichText>("<fs22>" + grade.nameColor + grade.name + plain + L("serverbattle_jifendadao1") + COLOR_Q_6_STR +
                          std::to_string(grade.score) + COLOR_NEW_5_STR + L("serverbattle_jifendadao2"),
                      18, COLOR_NEW_5)
        ->anchor(0, .5f)
        ->pos(14, Row.height - 18);
    // Each cell takes the present x and moves it on by 68: 76, 144, 212 and so on.
    float x = 76;
    for (const Reward& reward : grade.awards)
        row.add<ItemCell>(reward)->scale(.8f)->anchor(0, .5f)->pos(std::exchange(x, x + 68), 38);
    constexpr Point End{Row.width - 70, 40};
    // A grade without an entry reads as not taken; the lookup adds it as false.
    bool isTaken = _season.taken[number];
    // A grade above the score shows as not reached whatever its mark says. The button is made just
    // for a grade that is reached and not taken.
    if (grade.score > _season.score || isTaken)
        return void(row.add<Sprite>(grade.score > _season.score ? "word/kuafugongchengzhan_weidacheng.png"
                                                                : "word/kuafugongchengzhan_yilingqu.png")
                        ->pos(End));
    row.add<Button>(UIUtil::GREEN, L("viprewarddaily_lingqu"), 20)
        ->size(110, 46)
        ->name("take" + std::to_string(row.index()))
        ->pos(End)
        ->onTap({this, [this, number](Button*) {
                     claim(number);
                     // Remembered so that onError knows which mark to take back. The redraw then
                     // puts the picture for a taken prize in place of the button.
                     _asked = number;
                     _season.taken[number] = true; // it counts as taken at once
                     _list->refresh();
                 }});
}

// What was refused can be taken later.
void SeasonRewards::onError(const GCError&) {
    // The pending grade is cleared in the same step, so a second error finds 0 and changes
    // nothing.
    int refused = std::exchange(_asked, 0);
    // Fresh data is asked whether the prize was given after all; if so, the mark stays.
    if (!refused || season().taken[refused]) return;
    _season.taken[refused] = false;
    _list->refresh();
}

} // namespace zk
