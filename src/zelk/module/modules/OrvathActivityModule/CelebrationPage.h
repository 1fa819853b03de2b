#pragma once
#include "engine/Button.h"
#include "module/common/ActivityPage.h"

#include <string_view>

namespace zk {

class Countdown;

// What the pages of a celebration have in common: a dark board with the title, the time left below it, and mostly one
// large button at the bottom. Between them there is room from 118 down to -128.
class CelebrationPage : public ActivityPage {
protected:
    CelebrationPage(Node* container, std::string_view title, std::string_view ground = "image/orvathshengdian_di2.png");

    Button* addButton(std::string_view text, Callback<void()> onTap);
    void countTo(std::int64_t closeTime, std::string_view overColor = "#ff5a46"); // in seconds of the server

private:
    Countdown* _left;
};

} // namespace zk
