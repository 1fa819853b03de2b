#pragma once
#include "base/SecondsLeft.h"
#include "core/Processable.h"
#include "protocol/Spring.h"

namespace zk {

// Whoever shows the contest.
class SpringView {
public:
    virtual ~SpringView() = default;
    virtual void updateLeftTime(int seconds) = 0;
    virtual void updateStateStr(const std::string& text) = 0;
    virtual void updateSelfLeftTimes(int count) = 0;                   // guesses that the player has left
    virtual void updateRankData(const std::map<int, int>& places) = 0; // of the swimmers in the last heat
};

// Keeps the hot spring's contest going between two words of the server, and tells its owner.
class SpringProcessor : public Processable {
public:
    explicit SpringProcessor(SpringView* owner) : _owner(owner) {}
    void dispose() override;
    const GCSpringDataRsp& state() const { return _state; }

protected:
    void registerAll(bool isRegister) override;
    void onUnload() override;

private:
    void onState(const GCSpringDataRsp& state);
    void onSecond();

    SpringView* _owner; // which ends it before itself
    GCSpringDataRsp _state;
    SecondsLeft _left; // of the heat or the pause
};

} // namespace zk
