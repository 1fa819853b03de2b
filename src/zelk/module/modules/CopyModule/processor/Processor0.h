#pragma once
#include "base/SecondsLeft.h"
#include "module/modules/CopyModule/processor/BaseProcessor.h"
#include "protocol/Duel.h"
#include "protocol/FieldBoss.h"

namespace zk {

// What all copies have in common, wherever the player is: deaths, results and the way out, the timed activities, and
// auto-fight that comes back. What depends on the type is asked of the processor of the present one.
class Processor0 : public BaseProcessor {
public:
    void load(const Data& loadData = {}) override;
    void unload() override;
    void dispose() override;
    void onEnterWorld(int sceneId, WorldConfig* sceneCfg) override;

    int getActTime(int actId) const; // seconds left of an activity, 0 for players whom it doesn't concern yet
    void setActTime(int actId, int time) { _actTimes[actId] = time; }
    // The latest state of the copy that he is in, with the seconds that are left now; nothing where none has come.
    const std::optional<GCGetCopyInfoRsp>& getCopyState() const { return _state; }
    void showRelive(const GCPlayerDeadNotify& death);
    static std::string getKillerNameSys(const GCPlayerDeadNotify& death);

protected:
    void registerAll(bool isRegister) override;

private:
    void onGCPlayerDeadNotify(const GCPlayerDeadNotify& death);
    void onGCMonsterDeadNotify(const GCMonsterDeadNotify& death);
    void onGCCopyActivityStateNotify(const GCCopyActivityStateNotify& notify);
    void onGCCopyResultNotify(const GCCopyResultNotify& result);
    void onGCGetAccomplishRewardRsp(const GCGetAccomplishRewardRsp& sweep);
    void onGCCopyPickItemInfoRsp(const GCCopyPickItemInfoRsp& items);
    void onGCGetCopyInfoRsp(const GCGetCopyInfoRsp& state);
    void onGCPVPAwardNotify(const GCPVPAwardNotify& award);
    void onGCNewBossRelivePreNotify(const GCNewBossRelivePreNotify& boss);
    void onAutoAttack(bool isOn);
    void onAtExit();

    void onSecond();
    void countActivities();
    void updateAct(int actId, int leftTime);
    void showResult(const GCCopyResultNotify& result);
    void leaveSoon(const GCCopyResultNotify& result);

    std::map<int, SecondsLeft> _actTimes; // by activity
    std::set<int> _announced;             // activities that are yet to open
    std::optional<GCGetCopyInfoRsp> _state;
    std::optional<GCCopyResultNotify> _result;
    std::optional<GCCopyPickItemInfoRsp> _picked;
    SecondsLeft _copyTime; // of that state
    std::optional<SecondsLeft> _leaveLeftTime;
    std::optional<int> _hangupLeftTime;
    Ref<BaseProcessor> _current;
};

} // namespace zk
