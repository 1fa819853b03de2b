#pragma once
#include "core/SchedulerCaller.h"
#include "module/manager/Busy.h"

#include <algorithm>
#include <deque>

namespace zk {

// How tips of one kind leave: a batch, one after another, and then a pause. Each kind has timers of its own.
struct TipsPace {
    std::string_view showTimer, restTimer, checkTimer;
    std::size_t batch = 1; // most tips in one
    double gap = 1;        // seconds from one to the next
    double rest = 0;       // after a batch, until another one may begin
    double check = 0;      // and until it does by itself
};

// Tips that wait for their turn.
template <class Tip> class TipsQueue : public Object {
public:
    using Show = Callback<void(const Tip& tip, int index)>; // index in its batch, from 1

    TipsQueue(const TipsPace& pace, Show show) : _pace(pace), _show(std::move(show)) {}

    void push(Tip tip) { _waiting.push_back(std::move(tip)); }
    template <class Test> Tip* find(Test test) { // that waits
        auto found = std::ranges::find_if(_waiting, test);
        return found == _waiting.end() ? nullptr : &*found;
    }

    // Begins a batch, unless one is under way or nothing waits.
    void check() {
        if (_isGoing || _waiting.empty()) return;
        _isGoing = true;
        _index = 0;
        _last = int(std::min(_pace.batch, _waiting.size()));
        the<SchedulerCaller>().addCaller(_pace.showTimer, {this, &TipsQueue::onTiming}, 0, _pace.gap);
        onTiming();
    }

    void clear() {
        for (std::string_view timer : {_pace.showTimer, _pace.restTimer, _pace.checkTimer})
            the<SchedulerCaller>().removeCaller(timer);
        _waiting.clear();
        _isGoing = false;
    }

private:
    void onTiming() {
        if (_index == _last) return endBatch();
        if (isPlayerTalking()) return; // it would run over what he reads
        Tip next = std::move(_waiting.front());
        _waiting.pop_front();
        _show(next, ++_index);
    }

    void endBatch() {
        auto& timers = the<SchedulerCaller>();
        timers.removeCaller(_pace.showTimer);
        timers.addCaller(_pace.restTimer, {this, [this] { _isGoing = false; }}, 1, _pace.rest);
        timers.addCaller(_pace.checkTimer, {this, &TipsQueue::check}, 1, _pace.check);
    }

    TipsPace _pace;
    Show _show;
    std::deque<Tip> _waiting;
    int _index = 0, _last = 0; // of the batch: the tip that has left last, and the one that will
    bool _isGoing = false;
};

} // namespace zk
