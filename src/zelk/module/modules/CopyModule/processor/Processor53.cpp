/*
 * Puts questions before the entry to a boss scene and adjusts what follows a death there. Once the
 * fatigue has reached its limit he has to confirm, and a second time if no score is left. After a
 * death a full stack of the fatigue buff delays the way back, and a revive message brings up a
 * notice to wait.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "events/Copy.h"
#include "module/modules/CopyModule/processor/BossSceneProcessor.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"
#include "tables/Boss.h"

namespace zk {
namespace {

// Bosses that tire the player out, and give a score that is limited by the day.
class Processor53 : public BossSceneProcessor {
public:
    bool checkEnterCdt(const CopyEntry& entry, const EnterFunc& enterFunc) override {
        int most = the<CopyManager>().getBossOtherCfg().fatigue2MaxValue;
        // A limit of 0 or less switches the check off. The limit itself already counts as tired:
        // with 100, a value of 99 goes straight in and 100 asks.
        if (most <= 0 || the<RoleManager>().getProp(RoleProp::fatigueSecondValue) < most) return enterFunc(entry);
        // The question is answered after this call has returned, so the callback keeps copies of
        // the entry and of enterFunc. The false below tells the caller that nothing has been
        // entered yet.
        askAndEnter("boss_53_pilaoyiman", L("boss_pilaoyiman"), [=, this] { checkScore(entry, enterFunc); });
        return false;
    }
    void checkScore(const CopyEntry& entry, const EnterFunc& enterFunc) {
        if (entry.leftScore != 0) return void(enterFunc(entry));
        askAndEnter("boss_53_jifenbuzu", L("boss_jinrujifenbuzu"), [=] { enterFunc(entry); });
    }

    // Who has died too often waits longer for the way back.
    ReliveData getReliveData(const GCPlayerDeadNotify& death) override {
        constexpr int Worst = 5, Wait = 30;
        ReliveData data = BaseProcessor::getReliveData(death);
        const auto& buffs = the<SkillManager>().getBuffList();
        auto tired = buffs.find(the<CopyManager>().getBossOtherCfg().playerDieBuffId);
        // Without the buff, or with any number of layers but five, the base's choices stand.
        if (tired == buffs.end() || tired->second.overlayCount != Worst) return data;
        data.reliveList[1].btnGray = true;
        data.reliveList[1].greyTime = Wait;
        data.reliveList[1].txtMap = {{.text = L("boss_fuhuopilaozhong"), .size = 18, .color = "ff0000"}};
        return data;
    }

protected:
    void registerAll(bool isRegister) override { registerCmd(&Processor53::onRelive, isRegister); }

private:
    // It tells all types that somebody is back.
    void onRelive(const GCPlayerReliveRsp&) {
        if (&current() != this) return;
        the<EventManager>().dispatchEvent(EventName::LOCK_AND_WAIT_TIME,
                                          CopyWaitEvent{5, "word/jizhanboss_zi_chongxinjinruzhandou.png"});
    }
};

} // namespace
ZK_CLASS(Processor53)
} // namespace zk
