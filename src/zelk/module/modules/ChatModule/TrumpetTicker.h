#pragma once
#include "engine/Movie.h"
#include "events/Chat.h"

#include <deque>

namespace zk {

class ClipNode;

// The strip over all screens through which players' trumpets scroll, one after the other. It goes after the last one.
class TrumpetTicker : public NodeOf<TrumpetTicker> {
public:
    explicit TrumpetTicker(const TrumpetEvent& first);
    void append(const TrumpetEvent& trumpet) { _waiting.push_back(trumpet); }
    bool hasEnded() const { return _waiting.empty(); }

private:
    void start();
    void ended();

    ClipNode* _clip;
    std::deque<TrumpetEvent> _waiting; // the first one is on show
};

} // namespace zk
