#pragma once
#include "engine/Button.h"
#include "tables/Activity.h"

#include <string>
#include <string_view>

namespace zk {

class Countdown;
class RichText;
class Sprite;

// The head of an activity's page: its banner with the time left and, where there are any, the player's progress, the
// rules, and a button that leads on:
//
//     _head = _root->add<ActivityHead>()->pos(0, 178);
//     _head->show(cfg())->progress("已充值 3280 元宝")->button("前往充值", {this, &X::recharge});
class ActivityHead : public NodeOf<ActivityHead> {
public:
    explicit ActivityHead(Size size = {607, 108});

    ActivityHead* show(const ActivityConfig& cfg); // its picture, time and rules
    ActivityHead* until(double endTime);           // another end than the activity's, below 0 for none
    ActivityHead* title(std::string_view picture); // words at the left, where the banner leaves room
    // What stands around the time left: "活动倒计时：%s". Once there is none, a mark tells that it is over.
    ActivityHead* timeText(std::string text) { return _timeText = std::move(text), this; }
    ActivityHead* progress(std::string_view text);                            // rich text; an empty one takes it away
    ActivityHead* button(std::string_view text, Callback<void()> onTap = {}); // no text, no button

    static void showRules(const std::string& text);

private:
    Sprite *_banner, *_title, *_ended;
    RichText *_progress, *_rulesWord;
    Countdown* _left;
    Button *_rules, *_button;
    std::string _ruleText, _timeText = "活动剩余时间：%s";
};

} // namespace zk
