/*
 * Shows copies as a row of cards that scrolls sideways, for pages that say through count(), card()
 * and enter() what is on them and what a tap does. addCards() builds the list and its arrows and
 * has to run before showCards(), which fills or refreshes them. The list then calls fill() for its
 * rows, which asks for the card and builds it from nothing. Taps on a card and on its button both
 * end in enter().
 */
#include "module/modules/CopyModule/page/CopyCards.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/item/RewardRow.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

using namespace Palette;

constexpr std::string_view UsualPicture = "image/fuben_changjing1.jpg";
// ViewWidth is three cards and the two gaps between them: 3 * 254 + 2 * 34 = 830. It has to change
// along with CardWidth, Gap or InView.
constexpr float CardWidth = 254, ViewWidth = 830, Middle = CardWidth / 2;
constexpr float Gap = 34, ArrowX = 478, TurnTime = .2f; // three whole cards fill the view
constexpr Size ButtonSize{140, 50}, Ribbon{234, 72};
constexpr float SceneryWidth = 234, SceneryPart = .287f; // of the card's height
constexpr float RewardHeight = 64, CellScale = .78f, CellsX = 158, ButtonY = 38, LineY = 78, FootHeight = 94,
                LowFoot = 66;
constexpr int MostCells = 2, InView = 3;
constexpr Color Edge{20, 30, 38, 255};

// Decides both whether a tap on the card counts and which card the row opens at.
bool isPlayable(const CopyCard& card) { return !card.button.empty() && !card.isLocked; }

void addRewards(Node* card, std::string_view word, const std::vector<Reward>& rewards, float y) {
    card->add<Label>(word, 18, COLOR_NEW_6)->anchor(0, .5f)->pos(14, y);
    card->add<RewardRow>(RewardRowOptions{.step = 84, .scale = CellScale, .most = MostCells})
        ->show(rewards)
        ->pos(CellsX + 12, y);
}

} // namespace

void CopyCards::addCards(float height, float y) {
    _cards =
        _root->add<ListView>(Size{ViewWidth, height}, CardWidth, ListView::Horizontal)->anchor(.5f, .5f)->pos(0, y);
    _cards->gap(Gap)->rows({this, &CopyCards::count}, {this, &CopyCards::fill});
    // The row reports taps on locked cards as well, so they are filtered here before enter() is
    // called.
    _cards->onRowTap({this, [this](ListRow& row, Point) {
                          if (isPlayable(card(row.index()))) enter(row.index());
                      }});
    // The way -1 goes to slot 0 and 1 to slot 1. The picture is used as it is for the way back and
    // mirrored for the way on.
    for (int way : {-1, 1})
        _arrows[way > 0] = _root->add<Button>("#common2plist/tongyong_jiantou.png")
                               ->scaleX(float(-way))
                               ->name(way < 0 ? "back" : "on")
                               ->pos(float(way) * ArrowX, y)
                               ->onTap({this, [this, way] { turn(way); }});
    _cards->onScroll({this, [this](const ScrollView::Event&) { showArrows(); }});
}

// With anew the row opens at the group of three that holds the first playable card; otherwise the
// scroll position is left alone.
void CopyCards::showCards(bool anew) {
    if (anew) {
        _cards->reload();
        int first = 1;
        while (first <= count() && !isPlayable(card(first))) ++first;
        // The division rounds down to whole views: if card 5 is the first playable one, (5 - 1) /
        // 3 * 3 = 3 cards are skipped and 4 to 6 are seen. If none is playable, the row starts at
        // its beginning.
        int before = first > count() ? 0 : (first - 1) / InView * InView;
        // A last group of fewer than three cards would start beyond the end of the row, hence the
        // clamp.
        _cards->scroll({float(before) * (CardWidth + Gap), 0})->clampScroll();
    } else {
        _cards->refresh();
    }
    showArrows();
}

void CopyCards::turn(int way) {
    // One view and one gap are 864, just three cards with their gaps, so a turn from the start of
    // a group ends at the start of the next.
    float to = _cards->scroll().x + float(way) * (ViewWidth + Gap);
    _cards->scrollTo({std::clamp(to, 0.f, _cards->range().x), 0}, TurnTime);
}

void CopyCards::showArrows() {
    // A tolerance of 1 keeps an arrow from staying when scrolling stops a fraction short of the
    // end.
    _arrows[0]->visible(_cards->scroll().x > 1);
    _arrows[1]->visible(_cards->scroll().x < _cards->range().x - 1);
}

// An unknown copy or one without scenes is passed over silently; otherwise the first scene is the
// one entered.
void CopyCards::start(int copyId) {
    const CopyConfig* cfg = the<CopyManager>().getCopyCfg(copyId);
    if (!cfg || cfg->sceneList.empty()) return;
    if (copyId == the<RoleManager>().getCopyId()) return the<TipsWordManager>().showKey("copyEnterSameCopy");
    CopyHall::enter({.worldId = cfg->sceneList.front(), .autoBuy = 1});
}

// The blocks between picture and button share the room that there is.
void CopyCards::fill(ListRow& row) {
    CopyCard shown = card(row.index());
    // Heights count from the bottom, and top is the lower edge of the picture. For a card of 460
    // the picture is round(132.02) = 132 high and top is 460 - 12 - 132 = 316.
    float height = _cards->height(), scenery = std::round(height * SceneryPart), top = height - 12 - scenery;
    // Rows are filled again on a refresh, so what an earlier fill added has to go first.
    row.removeChildren();
    row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{CardWidth - 8, height})->anchor(0, 0)->pos(4, 0);
    CopyHall::addScene(&row, shown.picture.empty() ? UsualPicture : shown.picture, {SceneryWidth, scenery})
        ->grey(shown.isGrey)
        ->pos(Middle, top + scenery / 2);
    row.add<Label>(shown.title, 22, COLOR_NEW_12)->outline(Edge, 2)->pos(Middle, top + 20);
    if (shown.isDouble) row.add<Sprite>("word/fuben_shuangbei.png")->pos(40, top + scenery - 20);
    if (shown.comesBack) row.add<Sprite>("word/fubentongguan_zi_xiacichongzhi.png")->pos(Middle, top + 64);

    // The higher foot is needed just where a line stands above a button.
    float foot = shown.line.empty() || shown.button.empty() ? LowFoot : FootHeight;
    // The spare room is split evenly. At height 460 with line and button, two blocks leave (316 -
    // 94 - 128) / 3, about 31; with the ribbon it is (316 - 94 - 128 - 72) / 4 = 5.5. A lower card
    // or higher blocks soon make this negative.
    float gap = (top - foot - 2 * RewardHeight - (shown.first.empty() ? 0 : Ribbon.height)) /
                (shown.first.empty() ? 3 : 4),
          y = top - gap;
    if (!shown.first.empty()) {
        auto* ribbon =
            row.add<Sprite9>("image/fuben_tongguanjianglidi.png", Ribbon)->pos(Middle, y - Ribbon.height / 2);
        ribbon->add<Label>(L("copy_new_shoutongjiangli_1"), 18, COLOR_NEW_12)->pos(48, Ribbon.height / 2);
        ribbon->add<RewardRow>(RewardRowOptions{.scale = CellScale, .mostWidth = 134})
            ->show(shown.first)
            ->pos(CellsX, Ribbon.height / 2);
        y -= Ribbon.height + gap;
    }
    // y is the upper edge of the next block, while addRewards() wants the middle, hence the half
    // heights.
    addRewards(&row, "通关奖励", shown.rewards, y - RewardHeight / 2);
    addRewards(&row, "掉落奖励", shown.drops, y - RewardHeight * 1.5f - gap);

    // Without a button its place is taken by a plate with the line, and the rest of the method
    // must not run.
    if (shown.button.empty()) {
        auto* plate = row.add<Sprite9>("image/fuben_zi_shaodangdi.png", Size{210, 50})->pos(Middle, ButtonY);
        plate->add<RichText>(shown.line, 20, COLOR_NEW_12)->pos(105, 25);
        return;
    }
    row.add<RichText>(shown.line, 18, COLOR_NEW_5)->pos(Middle, LineY);
    auto* button = row.add<Button>(UIUtil::YELLOW_FLOWER)->size(ButtonSize)->pos(Middle, ButtonY);
    // The ending tells a picture's path from plain text.
    if (shown.button.ends_with(".png")) button->face(shown.button);
    else button->text(shown.button);
    button->greyLocks()->grey(shown.isLocked);
    button->onTap({this, [this, place = row.index()] { enter(place); }});
}

} // namespace zk
