/*
 * Follows the player's current origin and plays its progress as a chain of steps. refresh sets
 * title and icon at once, but a changed percentage goes through a delay, then playEffect, then
 * showBar when the movie has ended, then countOn until the number has arrived. _target is where
 * the number should end and _shown is what it says now; later steps read _target afresh, so they
 * use the newest value.
 */
#include "module/modules/MainModule/InfoPage/OriginStrip.h"

#include "core/Notices.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/RichText.h"
#include "loaddata/Origin.h"
#include "module/common/ZelkUtil.h"
#include "module/util/Palette.h"
#include "state/growth/OriginManager.h"

#include <algorithm>

namespace zk {

namespace {

constexpr Size BarSize{177, 16};
constexpr float IconX = 32, IconSize = 42, BarX = 62, BarY = 15, TitleY = 38, TitleWidth = 190;
constexpr float EffectDelay = 1, CountTime = .03f, LeastBar = 6; // percent: less can't be seen
constexpr std::uint32_t ProgressMovie = 0x94200003;
constexpr int FirstOrigin = 10001;

} // namespace

OriginStrip::OriginStrip(Node* effects) : _effects(effects) {
    size(Width, Height)->anchor(0, 0);
    _icon = add<Sprite>("#main2plist/benyuan_texiao.png")->pos(IconX, Height / 2);
    _title = add<RichText>("本源系统章节", 16, Palette::COLOR_Q_9)->wrap(TitleWidth)->anchor(0, .5f)->pos(BarX, TitleY);
    auto* tray = add<Sprite9>("#main2plist/benyuan_jindutiaodi.png", Size{BarSize.width, 18})->anchor(0, .5f);
    tray->pos(BarX, BarY);
    _bar = tray->add<ProgressBar>("#main2plist/benyuan_jindutia0.png", BarSize)->anchor(0, .5f)->pos(0, 9);
    _bar->visible(false);
    _percent = tray->add<Label>("", 16.f)->outline({20, 30, 45, 255})->anchor(.5f, .5f)->pos(BarSize.width / 2, 9);
}

void OriginStrip::openOrigin() {
    OriginManager::Current current = the<OriginManager>().getCurCfgAndData(ORIGIN_TYPE::TYPE1);
    // Without a current chapter the screen opens at FirstOrigin.
    openScreen(
        OriginLoadData{.openPage = 2, .index = ORIGIN_TYPE::TYPE1, .id = current.cfg ? current.cfg->id : FirstOrigin});
}

void OriginStrip::refresh() {
    OriginManager::Current current = the<OriginManager>().getCurCfgAndData(ORIGIN_TYPE::TYPE1);
    if (current.cfg) {
        _title->set(current.cfg->name);
        _icon->picture(current.cfg->taskIconUrl);
        // Fits the longer edge to 42: a picture of 84 by 60 is scaled by .5. The inner 1 keeps an
        // empty picture from dividing by zero.
        _icon->scale(IconSize / std::max(1.f, std::max(_icon->width(), _icon->height())));
    }
    int percent = current.data ? current.data->percent : 0;
    // Compares and stores in one step. _target starts at -1, so even a first value of 0 counts as
    // a change and gets its text.
    if (percent == std::exchange(_target, percent)) return;
    // Drops a delay or count still waiting from the last change, before a new chain starts.
    stopActions();
    run(sequence({delay(EffectDelay), call({this, &OriginStrip::playEffect})}));
}

void OriginStrip::playEffect() {
    ZelkUtil::playMovie({.movieName = ProgressMovie,
                         .parent = _effects.get(),
                         .completeFunc = {this, &OriginStrip::showBar},
                         .playEndRemove = true});
}

void OriginStrip::showBar() {
    // At 2 percent the bar is drawn at 6 while the number still ends at 2; at 0 the bar is hidden.
    _bar->visible(_target > 0)->percent(std::max(LeastBar, float(_target)));
    countOn();
}

void OriginStrip::countOn() {
    // From 40 to a target of 43 it shows 41, 42 and 43, one each .03 seconds. A lower target is
    // taken at once, without counting down.
    _shown = std::min(_shown + 1, _target);
    _percent->text(format("%d%%", _shown));
    if (_shown < _target) run(sequence({delay(CountTime), call({this, &OriginStrip::countOn})}));
}

} // namespace zk
