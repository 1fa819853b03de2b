/*
 * Builds the pieces of a result screen as children of the node it is given: band, stars, reward
 * heading and flying cells. Nothing is kept between calls. Places are fixed and measured from that
 * node, so the pieces fit together only when they share one root.
 */
#include "module/modules/CopyModule/CopyRewards.h"

#include "engine/Action.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/common/ZelkUtil.h"
#include "module/common/item/ItemCell.h"

#include <algorithm>

namespace zk::CopyRewards {
namespace {

constexpr float BandHeight = 280, TitleY = 172, StarsY = 262, RewardTitleY = 116, RowY = 10, SecondRowUp = 30;
constexpr Point SideStar{84, -25};
constexpr float SideScale = .9f, SideTurn = 30, GlowScale = 1.3f, GlowTurn = 5;
constexpr int Most = 8, Columns = 4;
constexpr float CellStep = 92, FlyFrom = 1000;
constexpr std::uint32_t FirstEffect = 0x94100006;

} // namespace

void addBand(Node* root, std::string_view title) {
    root->add<Sprite9>("image/chongwufuben_di.png", Size{the<Scene>().size().width, BandHeight});
    root->add<Sprite>(title)->pos(0, TitleY);
}

void addStars(Node* root, int lit) {
    if (lit > 0)
        root->add<Sprite>("image/wingNewBg.png")
            ->scale(GlowScale)
            ->pos(0, StarsY)
            ->run(rotateBy(GlowTurn, 360)->forever());
    // The middle star stays upright at full size. The left one has side -1 and goes to (-84, 237),
    // turned by -30. A count above 3 lights all three, and one of 0 or less lights none.
    for (int i = 0; i < 3; ++i) {
        auto* star =
            root->add<Sprite>(i < lit ? "image/chongwufuben_daxingxing.png" : "image/chongwufuben_daxingxinghui.png");
        float side = float(i - 1);
        star->pos(0, StarsY);
        if (side != 0) star->scale(SideScale)->pos(side * SideStar.x, StarsY + SideStar.y)->rotation(side * SideTurn);
    }
}

void addTitle(Node* root) {
    root->add<Sprite>("word/tongguan_zi_huodejiangli.png")->scale(.8f)->pos(0, RewardTitleY);
    root->add<Sprite>("image/youjian_huawen.png")->rotation(180)->pos(-110, RewardTitleY);
    root->add<Sprite>("image/youjian_huawen.png")->pos(110, RewardTitleY);
}

void addCells(Node* root, const std::vector<Reward>& rewards, bool marksFirst) {
    int count = std::min(int(rewards.size()), Most);
    if (!count) return;
    // Centres the upper row. Five rewards give 4 columns and left = -184, so cell 0 stands at -138
    // from the middle. The second row starts again at the left, with cell 4 under cell 0.
    float left = -CellStep * float(std::min(count, Columns)) / 2;
    auto* row = root->add<Node>()->pos(left, RowY + (count > Columns ? SecondRowUp : 0));
    // Each cell starts one step after the last, and all have landed within .7 seconds: five cells
    // take .14 each, while one or two take .3.
    float step = std::min(.3f, .7f / float(count));
    for (int i = 0; i < count; ++i) {
        Point place{CellStep * (float(i % Columns) + .5f), -CellStep * float(i / Columns)};
        auto* cell = row->add<ItemCell>(rewards[std::size_t(i)])->setShowQualityEffect(true);
        cell->anchor(.5f, .5f)->pos(FlyFrom, place.y);
        cell->run(sequence({delay(step * float(i)), moveTo(step, place)->ease("backOut")}));
        if (i || !marksFirst) continue;
        ZelkUtil::playMovie({.movieName = FirstEffect,
                             .parent = cell,
                             .x = ItemCell::WIDTH / 2,
                             .y = ItemCell::WIDTH / 2,
                             .loopTime = -1});
        // Hangs on the root, not on the cell, so it waits in place while the cell flies in beneath
        // it.
        root->add<Sprite>("word/fuben_zi_shoutongjiangli.png")->pos(left + CellStep / 2, row->y() + CellStep / 2 + 10);
    }
}

} // namespace zk::CopyRewards
