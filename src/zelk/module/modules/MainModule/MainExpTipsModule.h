#pragma once
#include "module/UIModule.h"
#include "protocol/Player.h"
#include "protocol/World.h"

#include <deque>

namespace zk {

// Each gain of experience rises as a number, such as e+1200 or, with a bonus, e+1200(+20%).
class MainExpTipsModule : public UIModule {
public:
    void dispose() override;
    void showExpWord(std::string text);

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    void onPlayerData(const GCPlayerDataUpdata& update);
    void onMonsterDead(const GCMonsterDeadNotify& notify);
    void onTiming();
    std::int64_t gainTo(std::int64_t exp);

    std::deque<std::string> _toShowWords;
    std::int64_t _oldExpValue = 0;
    int _oldLevel = 0;
    bool _isKillTold = false; // and its experience hasn't come yet
};

} // namespace zk
