#pragma once
#include "module/UIModule.h"
#include "protocol/Login.h"
#include "protocol/World.h"

#include <deque>

namespace zk {

// What lies over the world while the player is in the game. It opens its other screens one by one, keeps the processors
// that tell the player what he gains and answer for all screens, and then wakes the services that can wait.
//
// Its pages lie on its root. One comes in by its file alone: see Pages in the source file.
class MainModule : public UIModule {
public:
    void dispose() override;

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void openNextChild();
    void onAllDataLoadDone();
    void callNextDelayed();
    void onShowOrHide(bool show);
    void onKillLimit(const GCKillMonsterLimitNotify& notify);
    void onBrushBox(const GCBrushBoxNotify& notify);
    void onKillPeople();
    void onQuietSecond();
    void onDead(const GCPlayerDeadNotify& notify);
    void endStreak();

    std::vector<Ref<Processable>> _parts;
    std::deque<void (*)()> _delayed;
    int _nextChild = 0, _killPeople = 0, _killTime = 0;
    Ref<Node> _streak;
};

} // namespace zk
