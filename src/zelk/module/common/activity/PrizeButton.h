#pragma once
#include "engine/Button.h"
#include "module/common/NodeUtil.h"
#include "protocol/Activity.h"

namespace zk {

class Label;
class Sprite;

struct PrizeLook {
    std::string_view text = "领取";
    ButtonImages images = UIUtil::GREEN;
    Size size{140, 50};
    float fontSize = 22;
    std::string_view got = "word/fuli_yilingqu.png"; // the mark once it has been taken
    bool isAlive = false; // it takes taps while it is grey, too, and the server says what is missing
};

// Where a prize is taken: a button with a red dot while it can be, grey before, and a mark in its place afterwards. It
// may tell above how far the player is:
//
//     row.add<PrizeButton>()->pos(520, 56)->progress(paid, prize.needs)->state(prize.state)->onTake({this, &X::take});
class PrizeButton : public NodeOf<PrizeButton> {
public:
    explicit PrizeButton(const PrizeLook& look = {});

    PrizeButton* state(AMState to);
    PrizeButton* progress(std::int64_t has, std::int64_t needs) { return progress(has, needs, has >= needs); }
    PrizeButton* progress(std::int64_t has, std::int64_t needs, bool isEnough); // red until it is
    PrizeButton* progress(std::string_view text, Color color);                  // an empty one takes it away
    PrizeButton* onTake(Callback<void()> handler);
    Button* button() const { return _button; }

private:
    void place();

    Button* _button;
    Sprite* _got;
    Label* _progress;
    AMState _state = AMState::kDisable;
    bool _isAlive, _hasHandler = false;
};

} // namespace zk
