/*
 * Creates all parts of an activity's head once, in the constructor; later calls change only
 * pictures, texts and visibility. show fills it from a configuration and ends in until, which
 * builds the countdown's texts from _timeText. So timeText has to be called before show or until
 * to take effect.
 */
#include "module/common/activity/ActivityHead.h"

#include "engine/Sprite.h"
#include "loaddata/Common.h"
#include "module/ModuleManager.h"
#include "module/common/Countdown.h"
#include "module/common/NodeUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/OpenActivityManager.h"

namespace zk {
namespace {

constexpr std::string_view Strip = "image/kuafu_ditiao.png";
constexpr float StripHeight = 36, Margin = 28, TitleX = 56;
constexpr Size ButtonSize{130, 46};
constexpr Color Edge{20, 30, 38, 255};
constexpr Point ButtonPlace{-80, 68}, RulesPlace{28, -24}; // from the lower right, from the upper left corner

} // namespace

ActivityHead::ActivityHead(Size size) : NodeOf() {
    // The parameter hides the method of the same name, hence this.
    this->size(size)->anchor(.5f, .5f);
    float middle = StripHeight / 2;
    _banner = add<Sprite>()->pos(size.width / 2, size.height / 2);
    add<Sprite9>(Strip, Size{size.width, StripHeight})->pos(size.width / 2, middle);
    _progress = add<RichText>("", 18, Palette::COLOR_NEW_12)->anchor(0, .5f)->pos(Margin, middle);
    _left = add<Countdown>(18.f, Palette::COLOR_NEW_12);
    _left->anchor(1, .5f)->pos(size.width - Margin, middle);
    // The middle of what is left above the strip: at a height of 108, (108 + 36) / 2 = 72.
    _title = add<Sprite>()->scale(1.3f)->anchor(0, .5f)->pos(TitleX, (size.height + StripHeight) / 2);
    _ended = add<Sprite>("word/xiaofeipaihang_zi_huodongyijieshu.png")->visible(false);
    _ended->pos(size.width / 2, (size.height + StripHeight) / 2);
    _rules = add<Button>(UIUtil::HELP)->scale(.8f)->pos(RulesPlace.x, size.height + RulesPlace.y);
    // The text is read at the tap, so the button opens the rules of the latest show.
    _rules->onTap({this, [this] { showRules(_ruleText); }})->visible(false);
    _rulesWord = add<RichText>("#7df130<line:name>规则说明", 18)->outline(Edge)->anchor(0, .5f)->visible(false);
    _rulesWord->onLink({this, [this] { showRules(_ruleText); }})->pos(TitleX - 6, size.height + RulesPlace.y);
    _button = add<Button>(UIUtil::YELLOW, "", 18)->size(ButtonSize)->visible(false);
    _button->pos(size.width + ButtonPlace.x, ButtonPlace.y);
}

ActivityHead* ActivityHead::show(const ActivityConfig& cfg) {
    std::string usual = "image/banner_" + std::to_string(cfg.activityType) + ".png";
    // A configured picture goes first; otherwise type 7 gives image/banner_7.png. The size is set
    // again so that either fills the head.
    _banner->picture(cfg.title_path.empty() ? usual : cfg.title_path)->size(size());
    _ruleText = cfg.act_rule;
    _rules->visible(!_ruleText.empty());
    _rulesWord->visible(!_ruleText.empty());
    return until(double(OpenActivityManager::secondsOf(cfg.closeTime)));
}

ActivityHead* ActivityHead::until(double endTime) {
    // Cuts the text at "%s", so that the running and the final text share their beginning. Without
    // "%s" the whole text stands before the time and nothing after it.
    auto [before, after] = std::pair(_timeText.substr(0, _timeText.find("%s")), std::string());
    if (before.size() < _timeText.size()) after = "#f7fafa" + _timeText.substr(before.size() + 2);
    _left->options({.text = before + "#7df130%s" + after, .over = before + "#ff5a46已结束"});
    if (endTime < 0) _left->halt();
    else _left->until(endTime, {this, [this] { _ended->visible(true); }});
    // Read from the countdown's state, so an end that is already past shows the mark at once, and
    // a new end takes an old mark away.
    _ended->visible(endTime >= 0 && !_left->isRunning());
    return this;
}

ActivityHead* ActivityHead::title(std::string_view picture) {
    _title->picture(picture);
    // Emptied rather than hidden, since show may make it visible again and it would then cover the
    // title.
    if (!picture.empty()) _rulesWord->set(""); // it needs the place
    return this;
}

ActivityHead* ActivityHead::progress(std::string_view text) {
    _progress->set(text);
    return this;
}

ActivityHead* ActivityHead::button(std::string_view text, Callback<void()> onTap) {
    _button->text(text)->visible(!text.empty());
    _button->onTap({this, [onTap] { onTap(); }});
    return this;
}

void ActivityHead::showRules(const std::string& text) {
    the<ModuleManager>().open(
        RuleData{.titleTxt = "规则说明", .contentTxt = text, .winSize = {526, 320}, .defaulColor = true});
}

} // namespace zk
