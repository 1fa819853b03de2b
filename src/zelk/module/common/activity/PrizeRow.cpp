/*
 * Fills a list row with a card, a strip with the title, the prizes and a PrizeButton, which it
 * returns for the caller to go on with. Below a width of 450 it uses smaller sizes and another
 * arrangement: the strip takes the full width and the button moves below it.
 */
#include "module/common/activity/PrizeRow.h"

#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/item/RewardRow.h"
#include "module/util/Palette.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::string_view Card = "#common2plist/tongyong_wenzidikuang.png",
                           Strip = "#common2plist/tongyong_jinbiwenzidi.png";
constexpr float Margin = 8, StripHeight = 28, Narrow = 450;

} // namespace

PrizeButton* fillPrize(ListRow& row, std::string_view title, const RewardList& prizes, AMState state,
                       const PrizeRowOptions& options) {
    Size size = options.size;
    bool isNarrow = size.width < Narrow;
    PrizeLook look{.size = isNarrow ? Size{96, 42} : Size{140, 50},
                   .fontSize = isNarrow ? 18.f : 22.f,
                   .isAlive = options.isAlive};
    // right is the column of the button with its margins. At a width of 607 it is 140 + 16 = 156,
    // which leaves 607 - 156 - 16 = 435 for title and prizes.
    float right = look.size.width + 2 * Margin, words = size.width - right - 2 * Margin;
    row.removeChildren();
    row.add<Sprite9>(Card, size)->anchor(0, 0);
    Point strip{Margin, size.height - Margin / 2 - StripHeight / 2};
    float stripWidth = isNarrow ? size.width - 2 * Margin : words;
    row.add<Sprite9>(Strip, Size{stripWidth, StripHeight})->anchor(0, .5f)->pos(strip);
    auto* text = row.add<RichText>(title, isNarrow ? 16.f : 18.f, Palette::COLOR_NEW_12);
    text->anchor(0, .5f)->pos(strip.x + Margin, strip.y);
    // Shrinks a title that is too long, but doesn't enlarge a short one. The lower bound of 1
    // avoids dividing by the zero width of an empty text.
    text->scale(std::min(1.f, (stripWidth - 2 * Margin) / std::max(1.f, text->width())));
    auto* cells = row.add<RewardRow>(RewardRowOptions{.scale = isNarrow ? .75f : .85f, .mostWidth = words});
    cells->show(prizes)->got(state == AMState::kGot);
    cells->anchor(0, .5f)->pos(Margin + 2, (size.height - StripHeight) / 2);
    auto* button = row.add<PrizeButton>(look)->state(state);
    button->pos(size.width - right / 2, (size.height - (isNarrow ? StripHeight : 0)) / 2);
    // The button is hidden as a whole but still returned, so callers can chain on it as usual.
    // Once the prize is taken the word is left out and the button's mark shows.
    if (!options.instead.empty() && state != AMState::kGot) {
        row.add<Label>(options.instead, 18, Palette::COLOR_NEW_6)->pos(button->pos());
        button->visible(false);
    }
    return button;
}

} // namespace zk
