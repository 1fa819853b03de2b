#pragma once
#include "engine/Node.h"

#include <string_view>

namespace zk {

class Button;
class NumInputLabel;

struct SetNumbOptions {
    std::int64_t minCount = 1;
    std::int64_t maxCount = 1;
    std::int64_t initCount = 1;
    std::int64_t var = 1;   // a step
    float speedTime = .05f; // between steps while a button is held
    bool keybord = false;   // a tap on the number opens the keyboard
    float width = 120;      // of the number's box
    std::string_view addBtnImage = "#common2plist/cm_but_jiahao_normal.png";
    std::string_view subBtnImage = "#common2plist/cm_but_jianhao_normal.png";
    std::string_view maxBtnImage{}; // none without one
    // In place of the number at an end, where the button that leads beyond it then vanishes.
    std::string minText{}, maxText{};
};

// Minus, a number, plus. It tells every change, also one by the program:
//
//     _count = window->add<SetNumbBar>(SetNumbOptions{.maxCount = held, .keybord = true},
//     Callback<void(std::int64_t)>{this, &X::onCount});
class SetNumbBar : public NodeOf<SetNumbBar> {
public:
    explicit SetNumbBar(const SetNumbOptions& options, Callback<void(std::int64_t count)> callBack = {});

    SetNumbBar* setMinCount(std::int64_t count); // a smaller value comes up to it
    SetNumbBar* setMaxCount(std::int64_t count); // a larger value comes down to it
    SetNumbBar* setCurCount(std::int64_t count); // the nearest that it can be
    SetNumbBar* setStep(std::int64_t step) { return _options.var = step, this; }
    std::int64_t count() const { return _count; }

protected:
    void exiting() override { hold(0); }

private:
    Button* addStepButton(std::string_view image, float x, int direction);
    void hold(int direction); // 0 lets go
    void onHeld(float dt);
    void onTyped(std::int64_t number);
    void show();
    std::int64_t clamped(std::int64_t count) const;
    void change(std::int64_t count);

    SetNumbOptions _options;
    Callback<void(std::int64_t)> _callBack;
    NumInputLabel* _number;
    Button *_less, *_more;
    std::int64_t _count;
    float _heldTime = 0;
    int _direction = 0;
    bool _showing = false;
};

} // namespace zk
