/*
 * Turns the time left in a copy into stars and shows them on a badge that counts down to the next
 * loss. updateUI takes the limits from the copy's table and, on the first state only, flies the
 * badge in; from then on onSecondUpdate drives it. _score holds falling limits in milliseconds
 * with the whole time in front, and getStar and getLeftTime both measure the time passed against
 * it.
 */
#include "module/modules/CopyModule/ui/StarCopyUI.h"

#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "module/modules/CopyModule/ui/CopyFlyingStar.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/copy/CopyManager.h"
#include "state/world/HangupManager.h"
#include "tables/World.h"

#include <algorithm>
#include <utility>

namespace zk {

void StarCopyUI::initUI() {
    addTexts();
    float y = _style.badgeY;
    _badge = _root->add<CopyFlyingStar>(FlyingStarOptions{{1600, y}, {671, y}, {PanelWidth / 2, -304}, " "});
    _badge->z(1)->hide();
}

void StarCopyUI::registerAll(bool isRegister) { registerCmd(&StarCopyUI::onCopyResultNotify, isRegister); }

// _wave and _desc are set here and used unchecked in showState, so a class that replaces this
// method without calling it must replace showState too.
void StarCopyUI::addTexts() {
    addGround(250);
    auto* label = addLine(20, std::string("#f7b71e") + std::string(_style.label));
    _wave = addLine(20)->x(LineX + label->width());
    addHeading(48, "副本说明");
    auto* box = _root->add<ScrollView>(Size{PanelWidth - 2 * LineX, 180})->anchor(0, 1)->pos(LineX, -64);
    _desc = box->content()->add<RichText>("???", 18.f, Palette::COLOR_NEW_12);
    _desc->wrap(PanelWidth - 2 * LineX)->lineSpacing(2)->anchor(0, 1);
}

void StarCopyUI::dispose() {
    if (!isDisposed()) the<CopyManager>().showExitBtn(false);
    CopyInfoUI::dispose();
}

void StarCopyUI::updateUI(const GCGetCopyInfoRsp& state, const CopyConfig* copy, const WorldConfig* scene) {
    bool isFirst = !_time;
    _time = state.time;
    if (copy) readStars(*copy);
    showState(state, copy, scene);
    // The steps below belong to the start. Run again, they would fly the badge in at every state.
    if (!isFirst) return;
    the<CopyManager>().showExitBtn(true, state.time);
    updateStarNodeText(getStar());
    the<HangupManager>().setHangup(true);
}

void StarCopyUI::showState(const GCGetCopyInfoRsp& state, const CopyConfig* copy, const WorldConfig* scene) {
    int waves = scene ? scene->maxwave : 0;
    // At wave 3 of 10 this reads 3/10, or 7/10 if the style tells what is left.
    _wave->set(std::to_string(_style.tellsLeft ? subClamped(waves, state.wave) : state.wave) + "/" +
               std::to_string(waves));
    // copy is tested first, so a state without a table row doesn't use up the one chance to write
    // the text.
    if (copy && !std::exchange(_isDescribed, true))
        _desc->set(copy->copyDesc.empty() ? copy->copyTxt : copy->copyDesc.front());
}

// Without limits of its own a copy gives a star for each quarter of its time that is left.
void StarCopyUI::readStars(const CopyConfig& copy) {
    _score = copy.score, _awards = copy.scoreAward;
    if (!_score.empty() || copy.copyTime <= 0) return;
    // A copyTime of 600 seconds gives 600000, 450000, 300000 and 150000.
    for (int quarters = 4; quarters > 0; --quarters) _score.push_back(clampTo<int>(250. * copy.copyTime * quarters));
}

int StarCopyUI::getStar() const {
    if (_score.empty()) return 0;
    // With those limits and 400 seconds left, 200000 have passed. Three limits are not yet
    // exceeded; the first is the whole time and earns nothing, so 2 stars remain.
    double passed = _score.front() - 1000. * _time.value_or(0);
    return std::max(0, int(std::ranges::count_if(_score, [=](int limit) { return passed <= limit; })) - 1);
}

double StarCopyUI::getLeftTime() const {
    double left = 0;
    if (_score.empty()) return left;
    double passed = _score.front() - 1000. * _time.value_or(0);
    for (int limit : _score) {
        // Relies on falling limits: the last one not yet passed is the next to go. With 200000
        // passed that is 300000, which leaves 100 seconds.
        if (passed > limit) break;
        left = (limit - passed) / 1000;
    }
    return left;
}

void StarCopyUI::updateStarNodeText(int star) {
    _star = star;
    if (_score.empty()) return; // nothing to lose
    _badge->setStar(star)->setText(std::size_t(star) < _awards.size() ? _awards[std::size_t(star)]
                                                                      : L("copyui_flystar_now", star));
    _badge->flyIn();
}

// It is over: no star can be lost any more.
void StarCopyUI::onCopyResultNotify(const GCCopyResultNotify&) { _badge->hide(); }

void StarCopyUI::onSecondUpdate(std::int64_t, std::optional<int> leftTime) {
    if (!_time || !leftTime) return;
    _time = leftTime;
    // A hidden badge stays hidden, be it for want of limits or because the result has come.
    if (_badge->isFlying() || !_badge->visible()) return;
    if (int star = getStar(); star < _star) return updateStarNodeText(star); // the clock was set past the moment
    double left = getLeftTime();
    if (left > 0) {
        std::string text = GameUtil::getCountTimeStr2(left).value_or("");
        _badge->setText(_star ? L("copyui_flystar_countdown", text, _star - 1)
                              : L("copyui_flystar_countdown_fail", text));
    } else if (_star > 0) {
        updateStarNodeText(_star - 1);
    } else {
        _badge->hide();
    }
}

} // namespace zk
