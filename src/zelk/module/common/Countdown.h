#pragma once
#include "engine/RichText.h"

#include <string>

namespace zk {

struct CountdownOptions {
    std::string text = "%s";                         // what stands around the time, with marks for colours
    std::string over = "#da1a27已结束";              // shown from the end on; empty for nothing
    std::string (*format)(double seconds) = nullptr; // of the seconds left; without one "1天01时02分05秒"
};

// The time left until a moment, told anew every second. It counts by the server's clock and ends with its node:
//
//     banner->add<Countdown>(18, COLOR_NEW_12, CountdownOptions{.text = "剩余时间 #7df130%s"})->until(closeTime);
//     _left->lasts(30, {this, &X::onOver}); // in place of what it counted before
class Countdown : public NodeOf<Countdown, RichText> {
public:
    explicit Countdown(float fontSize = 18, Color color = {}, CountdownOptions options = {});

    // `done` is called once, when the end comes while the label is on the screen, or when it gets there too late. An
    // end that is past already only shows as such.
    Countdown* until(double endTime, Callback<void()> done = {});
    Countdown* lasts(double seconds, Callback<void()> done = {});
    Countdown* halt(std::string_view text = {}); // and shows this instead
    Countdown* options(CountdownOptions options);
    bool isRunning() const { return _end > 0; }
    std::int64_t left() const; // whole seconds, 0 from the end on

protected:
    void update(float dt) override;

private:
    void show();

    CountdownOptions _options;
    Callback<void()> _done;
    double _end = 0; // 0 while it rests
    std::int64_t _shown = -1;
};

} // namespace zk
