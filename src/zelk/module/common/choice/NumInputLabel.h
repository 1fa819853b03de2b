#pragma once
#include "engine/Label.h"

namespace zk {

// A whole number that is edited with the number keyboard when it is tapped. The first digit replaces what it showed at
// the start.
class NumInputLabel : public NodeOf<NumInputLabel, Label> {
public:
    explicit NumInputLabel(std::string_view text = "0", float fontSize = 20, Color color = {});

    NumInputLabel* onChange(Callback<void(std::int64_t number)> listener) {
        return _changeListen = std::move(listener), this;
    }
    NumInputLabel* onClose(Callback<void()> callback) { return _closeCallback = std::move(callback), this; }
    NumInputLabel* maxLen(int digits) { return _maxLen = digits, this; }
    NumInputLabel* typedAnew() { return _isTypedAnew = true, this; } // the first digit always replaces what it shows
    NumInputLabel* setNumber(std::string_view text);                 // and tells it
    std::int64_t number() const;
    const std::string& getNumText() const { return _numText; }

    static std::string calculate(std::string_view number);     // 1234567 as "1,234,567"
    static std::string calculateWithCn(std::string_view text); // and back, "1.5万" as 15000

    bool takesTouches() const override { return true; }
    bool isHit(Point screen) const override; // a finger's breadth around it, too: one digit is narrow
    bool touch(const TouchEvent& event) override;

private:
    void show(std::string_view number);
    void onKey(int code);

    Callback<void(std::int64_t)> _changeListen;
    Callback<void()> _closeCallback;
    std::string _defaultText, _numText;
    int _maxLen = 7;
    bool _isTypedAnew = false;
};

} // namespace zk
