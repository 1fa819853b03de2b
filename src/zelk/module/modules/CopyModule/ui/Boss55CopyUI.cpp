/*
 * Extends the panel with the hurt list by a second list for elite monsters, a display of the
 * player's anger and a countdown after which he is taken out. The kind of list last answered is
 * remembered, so that the regular refresh asks for the same one. A trigger each second drives both
 * the hint and the countdown.
 */
#include "core/ClassRegistry.h"
#include "core/Tables.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/ui/Boss54CopyUI.h"
#include "module/util/GameUtil.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "tables/Boss.h"

namespace zk {
namespace {

constexpr int HintTime = 10, LeaveTime = 30; // seconds
constexpr int Warning = 80;                  // anger at which he is warned
constexpr int RealBoss = 1, Lesser = 2;

// The forbidden land. Anger grows there until the player has to leave, and a second list tells its elite monsters.
class Boss55CopyUI : public Boss54CopyUI {
public:
    Boss55CopyUI() : Boss54CopyUI("boss_pilao55_tiaoti", "boss_pilao55_neirong") {}

protected:
    void registerAll(bool isRegister) override {
        Boss54CopyUI::registerAll(isRegister);
        registerCmd(&Boss55CopyUI::onUpdatePlayerDataRsp, isRegister);
        registerCmd(&Boss55CopyUI::onPilaoManRsp, isRegister);
    }
    void addOwn() override {
        _uiNode->setHd("ExchangeClicked", {this, &Boss55CopyUI::onExchangeClicked});
        _uiNode->showExchangeInfo(true);
        // Anger shows as 0 until a property change brings the real value.
        _uiNode->showAngryInfo(0);
    }

    void showBoss(const GCGetNewBossHurtListRsp& hurts) override {
        Boss54CopyUI::showBoss(hurts);
        // At a living boss the way to the other list is hidden; for a fallen one it is left to the
        // list that follows.
        if (hurts.hpRate > 0) _uiNode->showExchangeInfo({});
    }
    void onBossListRsp(const GCGetSceneNewBossHPListRsp& bosses) override {
        // Has to come first: the list beside the panel must not change which kind of main list is
        // remembered.
        if (bosses.way == OtherBosses) return showOtherBossList(bosses);
        bool isElite = bosses.way == Elite;
        // The exchange stores the new kind and returns the former one. Going from all to elite
        // gives a reload; the next elite list, five seconds later, gives none.
        showAllBossList(bosses, isElite != std::exchange(_isElite, isElite));
        endBoss();
        _uiNode->showExchangeInfo(_tipsLeftTime > 0);
    }
    void requestAllBossList() override { request(CGGetSceneNewBossHPListReq{_isElite ? Elite : AllBosses}); }

    bool isFollowed(std::uint32_t bossId) const override {
        // Lesser monsters stand in the list too, but coming near one doesn't switch the panel to
        // it.
        return BossCopyUI::isFollowed(bossId) && typeOf(bossId) == RealBoss;
    }
    bool hidesLife(std::uint32_t bossId) const override { return typeOf(bossId) == Lesser; }
    // Here the server sends a moment and not a span: 1000 with the timer at 940 gives 60 seconds.
    // A moment that has passed gives zero or less, which counts as being back.
    double backIn(double moment) const override { return moment - GameUtil::getTimerS(); }

    void updateLeftTime(std::int64_t now) override {
        Boss54CopyUI::updateLeftTime(now);
        // The first test stops the count at 0, so the hint is hidden once and not every second.
        if (_tipsLeftTime && --_tipsLeftTime == 0) _uiNode->showExchangeInfo(false);
        if (!_leaveLeftTime) return;
        // Counts from 30 down to 0 and then leaves; at 0 the return above keeps it from leaving
        // again.
        _uiNode->showAngryTips(--_leaveLeftTime);
        if (_leaveLeftTime == 0) the<CopyManager>().leave();
    }

private:
    static int typeOf(std::uint32_t bossId) {
        const auto* cfg = require<Boss55Config>().find(bossId);
        // A boss without an entry has type 0, so it is neither followed nor has its life hidden.
        return cfg ? cfg->monsterType : 0;
    }
    // Just asks: the kind of list changes when the answer arrives.
    void onExchangeClicked() { request(CGGetSceneNewBossHPListReq{_isElite ? AllBosses : Elite}); }
    void onUpdatePlayerDataRsp(const GCPlayerDataUpdata& change) {
        auto angry = RoleManager::valueIn(change, RoleProp::fatigueValue);
        if (!angry) return;
        _uiNode->showAngryInfo(int(*angry));
        if (*angry == Warning) the<TipsWordManager>().showKey("boss_nuqizhiyiman80");
    }
    void onPilaoManRsp(const GCNewBossFatigueCdNotify&) {
        _leaveLeftTime = LeaveTime;
        _uiNode->showAngryTips(LeaveTime);
    }

    bool _isElite = false;        // the list tells the elite
    int _tipsLeftTime = HintTime; // seconds that the hint at it stays
    int _leaveLeftTime = 0;       // seconds until he is taken out, 0 while he may stay
};

} // namespace
ZK_CLASS(Boss55CopyUI)
} // namespace zk
