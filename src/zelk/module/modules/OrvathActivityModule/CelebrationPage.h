#pragma once
#include "engine/Button.h"
#include "module/common/activity/ActivityPage.h"
#include "tables/Celebration.h"

#include <string_view>

namespace zk {

class Countdown;

struct CelebrationLook {
    std::string_view ground = "image/orvathshengdian_di2.png";
    Point title{0, 186}, left{0, 138};
    float leftSize = 18; // of the time's text
};

// The dark board that the pages of a celebration stand on, with the title and the time left.
class CelebrationBoard : public NodeOf<CelebrationBoard> {
public:
    explicit CelebrationBoard(std::string_view title, const CelebrationLook& look = {});
    void countTo(std::int64_t closeTime, std::string_view overColor = "#ff5a46"); // in seconds of the server

private:
    Countdown* _left;
};

int celebrationKey(int funcId, int activityId); // whose row of the tables holds for it

// What the pages of a celebration have in common: the board, and mostly one large button at the bottom. Between them
// there is room from 118 down to -128.
class CelebrationPage : public ActivityPage {
protected:
    // The button's interval where a claim may leave a way elsewhere in its place.
    static constexpr int DoubleTap = 250;

    CelebrationPage(Node* container, std::string_view title, const CelebrationLook& look = {});

    const CelebrationConfig& game() const; // an empty one where there is none
    Button* addButton(std::string_view text, Callback<void()> onTap);
    void countTo(std::int64_t closeTime, std::string_view overColor = "#ff5a46") {
        _board->countTo(closeTime, overColor);
    }
    void flyOut(const Prize& prize, Point from); // what he has won, into his bag

private:
    CelebrationBoard* _board;
};

} // namespace zk
