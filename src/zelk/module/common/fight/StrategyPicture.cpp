/*
 * Draws a picture of a given size with numbered steps on strips, from the top down.
 */
#include "module/common/fight/StrategyPicture.h"

#include "engine/Label.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"

namespace zk {

StrategyPicture::StrategyPicture(std::string_view picture, Size size, std::span<const std::string_view> steps)
    : NodeOf(picture) {
    constexpr Size Line{430, 50};
    constexpr Color Edge{20, 30, 38, 255};
    this->size(size);
    // The first strip's centre lies 46 below the top edge and each further one 62 lower, which
    // leaves 12 between strips 50 high.
    float y = size.height - 46;
    int number = 0;
    for (std::string_view step : steps) {
        auto* line = add<Sprite9>("#common2plist/tongyong_tipsdiban.png", Line)->pos(Line.width / 2 + 20, y);
        line->add<Label>(GameUtil::numToChineseNum(++number), 24, Palette::COLOR_Q_9)->outline(Edge)->pos(34, 25);
        line->add<Label>(step, 20, Palette::COLOR_NEW_12)->outline(Edge)->anchor(0, .5f)->pos(66, 25);
        y -= 62;
    }
}

} // namespace zk
