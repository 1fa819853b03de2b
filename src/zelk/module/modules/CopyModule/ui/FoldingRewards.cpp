/*
 * Lays rewards out in a grid of three columns inside a scroll box, whose height an arrow switches
 * between one row and two; show fills it and fold sets the sizes.
 */
#include "module/modules/CopyModule/ui/FoldingRewards.h"

#include "engine/Button.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"

namespace zk {
namespace {

constexpr float Width = 260, Side = 12, CellStep = 74, CellScale = .8f;
constexpr std::size_t Columns = 3;
constexpr Size Row{230, 76};

} // namespace

FoldingRewards::FoldingRewards() {
    _ground = add<Sprite9>("#main2plist/zhujiemian_renwubiaotidi.png", Size{Width, Row.height + 12})->anchor(0, 1);
    _box = add<ScrollView>(Row)->anchor(0, 1)->pos(Side, -6);
    _arrow = add<Button>("#main2plist/cm_but_renwu_jiantou_normal.png")->name("unfold");
    _arrow->countsOnce()->onTap({this, [this] { fold(!_isFolded); }});
    visible(false);
}

void FoldingRewards::show(const RewardList& rewards) {
    visible(!rewards.empty());
    _arrow->visible(rewards.size() > Columns);
    _box->content()->removeChildren();
    // Cells fill row by row. With i = 4 the column is 1 and the row is the second, so the cell
    // lies at x 74, y -148.
    for (std::size_t i = 0; i < rewards.size(); ++i)
        _box->content()
            ->add<ItemCell>(rewards[i])
            ->scale(CellScale)
            ->pos(CellStep * float(i % Columns), -CellStep * float(i / Columns + 1));
    // Keeps the player's choice across new rewards, but three or fewer fold it again, as the arrow
    // is then hidden.
    fold(_isFolded || rewards.size() <= Columns);
}

void FoldingRewards::fold(bool isFolded) {
    _isFolded = isFolded;
    float height = Row.height * (isFolded ? 1 : 2);
    _box->size(Row.width, height);
    _box->clampScroll();
    _ground->size(Width, height + 12);
    _arrow->rotation(isFolded ? -90 : 90)->pos(Width / 2, -height - 24);
}

} // namespace zk
