#pragma once
#include "core/Processable.h"

namespace zk {

// The player's day on the hunting map.
class HuntManager : public Disposable {
public:
    int getHangupAddExpState() const { return _doubleState; } // CopyDef::ActStateDoing while the double time runs
    void addGetExp(std::int64_t gain) { _exp += gain; }
    void addGetBindTeal(std::int64_t gain) { _bindTael += gain; }
    std::int64_t exp() const { return _exp; } // earned today
    std::int64_t bindTael() const { return _bindTael; }

private:
    std::int64_t _exp = 0, _bindTael = 0;
    int _doubleState = 0;
};

} // namespace zk
