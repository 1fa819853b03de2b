/*
 * Draws a boss's line with its life or the time until its return, and a short ranking table. In a
 * boss line the rate and the countdown share one place, so life and backIn each put the other's
 * display out of use. In the table the head stays, while show replaces all rows below it.
 */
#include "module/common/PanelLines.h"

#include "base/Format.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/Countdown.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

constexpr Color Edge{20, 30, 38, 255};
constexpr Size Tray{160, 16}, Filled{156, 12}, GoSize{68, 34};
constexpr float Left = 12, NameY = -16, BarY = -40, GoX = 214, GoY = -30;
constexpr float Columns[] = {30, 123, 216}, Widest[] = {50, 110, 70};
constexpr float TextSize = 16;

std::string clock(double seconds) {
    // The limit is 99:59:59, the most that two digits for hours can show. 3599 gives 59:59 and
    // 3725 gives 01:02:05.
    int left = int(std::clamp(seconds, 0., 359999.));
    return left < 3600 ? format("%02d:%02d", left / 60, left % 60)
                       : format("%02d:%02d:%02d", left / 3600, left / 60 % 60, left % 60);
}

} // namespace

BossLine::BossLine(std::string_view name) {
    add<RichText>(name, 18.f)->outline(Edge)->anchor(0, .5f)->pos(Left, NameY);
    add<Sprite9>("image/zhujiemian_jindutiaodi.png", Tray)->anchor(0, .5f)->pos(Left, BarY);
    _life = add<ProgressBar>("image/zhujiemian_jindutiao.png", Filled)->percent(0);
    // The filling is 4 narrower than its tray, so 2 more on the left centres it.
    _life->anchor(0, .5f)->pos(Left + 2, BarY);
    Point middle{Left + Tray.width / 2, BarY};
    _rate = add<Label>("", TextSize)->outline(Edge)->pos(middle);
    _back = add<Countdown>(TextSize, Palette::COLOR_NEW_12, CountdownOptions{"%s后刷新", "", clock})->pos(middle);
}

BossLine* BossLine::life(double rate) {
    // A rate from a division by zero counts as 0; clamp alone would let NaN through.
    rate = std::isfinite(rate) ? std::clamp(rate, 0., 1.) : 0;
    _back->halt();
    _life->percent(float(rate * 100));
    _rate->text(RankLines::share(rate));
    return this;
}

BossLine* BossLine::backIn(double seconds, Callback<void()> back) {
    _life->percent(0);
    _rate->text("");
    _back->lasts(seconds, std::move(back));
    return this;
}

BossLine* BossLine::onGo(Callback<void(Button*)> go) {
    // The button appears with the first call; later ones only change what it does.
    if (!_go) _go = add<Button>(UIUtil::YELLOW, "前往", 18.f)->size(GoSize)->pos(GoX, GoY);
    _go->onTap(std::move(go));
    return this;
}

RankLines::RankLines(std::array<std::string_view, 3> head) {
    // The head hangs on this node and not on _rows, so show can clear the rows without it.
    addLine(head, Palette::COLOR_Q_9, -LineHeight / 2, this);
    _rows = add<Node>();
}

RankLines* RankLines::show(const std::vector<Row>& rows, std::size_t most) {
    constexpr Color Colors[] = {Palette::COLOR_NEW_14, Palette::COLOR_NEW_3, Palette::COLOR_NEW_4,
                                Palette::COLOR_NEW_11};
    _rows->removeChildren();
    for (std::size_t i = 0; i < std::min(rows.size(), most); ++i) {
        std::string place = std::to_string(i + 1);
        // From the fourth row on all share the last colour. The first row stands 1.5 line heights
        // down, just below the head.
        addLine({place, rows[i].name, rows[i].value}, Colors[std::min<std::size_t>(i, 3)],
                -LineHeight * (float(i) + 1.5f), _rows);
    }
    return this;
}

std::string RankLines::share(double rate) { return format("%.1f%%", rate * 100); }

void RankLines::addLine(const std::array<std::string_view, 3>& texts, Color color, float y, Node* to) {
    for (std::size_t i = 0; i < texts.size(); ++i) {
        std::string text = GameUtil::getStringByWidth(texts[i], Widest[i], TextSize);
        // A shorter result means that the text was cut. The ellipsis comes on top of the column's
        // width.
        if (text.size() < texts[i].size()) text += "…";
        to->add<Label>(text, TextSize, color)->outline(Edge)->pos(Columns[i], y);
    }
}

} // namespace zk
