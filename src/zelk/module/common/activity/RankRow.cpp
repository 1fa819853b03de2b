/*
 * Fills a list row with one place of a ranking: the ground, a frame for the player's own, a number
 * where there is no medal, and the given texts.
 */
#include "module/common/activity/RankRow.h"

#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/util/Palette.h"

#include <algorithm>

namespace zk {
namespace {

// Indexed by rank, with entry 0 for the places without a medal.
constexpr std::string_view Grounds[] = {"#common2plist/juezhanhuashan_di2.png", "#common2plist/tongyong_paimingb.png",
                                        "#common2plist/tongyong_paiminga.png",
                                        "#common2plist/tongyong_paimingd.png"}; // the first three have a medal
constexpr std::string_view Own = "image/paihangbang_xuanzhongzhuangtai.png";
constexpr Rect Stretched{136, 30, 1, 1};
constexpr float MostWidth = 168, Margin = 6;

} // namespace

// Moves left in proportion to the height in rows lower than 57: at 46 it is 52 * 46 / 57, about
// 42. Higher rows keep 52.
float rankX(Size place) {
    constexpr float InFull = 52, FullHeight = 57;
    return InFull * std::min(1.f, place.height / FullHeight);
}

void fillRank(ListRow& row, int rank, const std::vector<RankText>& texts, bool own, Size size) {
    bool hasMedal = rank >= 1 && rank <= 3;
    float middle = size.height / 2;
    row.removeChildren();
    row.add<Sprite9>(Grounds[hasMedal ? rank : 0], size, Stretched)->anchor(0, 0);
    if (own) row.add<Sprite9>(Own, size)->anchor(0, 0);
    if (!hasMedal)
        row.add<Label>(rank > 0 ? std::to_string(rank) : "--", 24, Palette::COLOR_NEW_5)->pos(rankX(size), middle);
    for (const RankText& each : texts) {
        auto* label = row.add<Label>(each.text, 18, each.color.value_or(Palette::COLOR_NEW_5))->pos(each.x, middle);
        // A text is centred on its x, so twice the distance to the right edge is what it may take:
        // at x 460 of 536 that is 2 * (536 - 460 - 6) = 140. Wider texts are scaled down to fit,
        // and 168 is the limit elsewhere.
        float room = std::min(MostWidth, 2 * (size.width - each.x - Margin));
        label->scale(std::min(1.f, room / std::max(1.f, label->width())));
    }
}

} // namespace zk
