/*
 * Brings the events of the championship to the player as windows. Server messages become entries
 * in a queue through push; showNext throws out what is out of date, opens at most one entry whose
 * moment has come, and keeps a timer running while others wait. onEnterWorld calls him again to a
 * duel that is still on when he comes back from a copy, and clears the windows away once he is in
 * the duel. Results of a duel don't queue but open at once.
 */
#include "core/Language.h"
#include "core/Notices.h"
#include "core/Tables.h"
#include "events/World.h"
#include "loaddata/Battle.h"
#include "loaddata/Copy.h"
#include "module/ModuleManager.h"
#include "module/manager/Busy.h"
#include "protocol/CopyDef.h"
#include "protocol/GameEnum.h"
#include "state/battle/GoldBattleManager.h"
#include "state/copy/CopyManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/world/TaskFindWayManager.h"
#include "tables/Contests.h"

#include <algorithm>
#include <deque>

namespace zk {
namespace {

// Leads the player through the championship: what he has to know or to do comes to him, though not in the middle of
// something else.
class GoldBattleNews : public BaseManager {
public:
    void registerAll(bool isRegister) override {
        // push and isHisDuelOn read the phase from GoldBattleManager and not from the message, so
        // the manager must have taken the message in before these handlers run.
        constexpr int AfterScreens = MsgManager::MSG_LOW_LEVEL;
        registerCmd(&GoldBattleNews::onPhase, isRegister, AfterScreens);
        registerCmd(&GoldBattleNews::onResult, isRegister, AfterScreens);
        registerCmd(&GoldBattleNews::onChampion, isRegister, AfterScreens);
        addEvent(EventName::WORLD_ENTER_END, &GoldBattleNews::onEnterWorld, isRegister);
    }
    void clear() override {
        _news.clear();
        _hasInvited = _isCalledAway = false;
        // Without this the timer would go on calling showNext after the queue has been emptied.
        the<SchedulerCaller>().removeCaller(Timer);
    }
    void dispose() override {
        clear();
        BaseManager::dispose();
    }

private:
    static constexpr std::string_view Timer = "GoldBattleNews";
    // A waiting window, with the phase and round in which it was queued; showNext compares them
    // with the present ones.
    struct News {
        std::string key;
        Data data{};
        GoldBattlePhase phase; // with which they are out of date
        int round = 0;
    };

    void onPhase(const GCCrossPVPUpdateNotify& now) {
        auto& battle = the<GoldBattleManager>();
        bool isIn = battle.getBattleData().battleId > 0;
        // At most one entry comes from a notice, by the first case that fits. If he was already
        // invited, or may not take part, the later cases are still tried.
        if (now.state == GoldBattlePhase::SignUp && !_hasInvited && mayTakePart()) {
            _hasInvited = true; // once a login
            push(GoldBattleTipsData::key, GoldBattleTipsData{.func = "showApplyStartPage"});
        } else if (now.state == GoldBattlePhase::Prepare && now.round == 1 && isIn) {
            push(GoldBattleTipsData::key, GoldBattleTipsData{.func = "showSignUpSuccessPage"});
        } else if (isHisDuelOn()) {
            push("GoldBattleReady", {}); // the way into his duel
        }
    }
    static bool mayTakePart() {
        return the<RoleManager>().getLevel() >= ENUM::GOLDBATTLE_DEFINE::APPLY_LEVEL &&
               the<FuncManager>().getFuncState(GoldBattleManager::ServersFunction);
    }
    void onChampion(const GCCrossPVPChampionNotify& champion) {
        GoldBattleChampionData data;
        // Copies the message into the base part of the window's data and leaves the window's own
        // fields at their defaults.
        static_cast<GCCrossPVPChampionNotify&>(data) = champion;
        push(GoldBattleChampionData::key, data);
    }

    static bool isHisDuelOn() {
        auto& battle = the<GoldBattleManager>();
        return battle.getBattleData().battleInfo.state == GoldBattlePhase::Fight && battle.isInRound();
    }
    void onEnterWorld() {
        auto& role = the<RoleManager>();
        // The order of the tests matters: the flag is cleared on reaching the main scene and
        // survives a change into another copy. If the duel is over by then, it is cleared without
        // a call.
        if (role.getCopyType() == CopyDef::MainScene && std::exchange(_isCalledAway, false) && isHisDuelOn())
            push("GoldBattleReady", {}); // from here he can go into it
        // His opponent may have begun the duel, whatever the player was looking at.
        if (role.getCopyId() != CopyDef::COPY_ID_GOLD_BATTLE) return;
        for (std::string_view key : {"GoldBattle", "GoldBattleReady", "GoldBattleList", "GoldBattleGuess",
                                     "GoldBattleTips", "GoldBattleSeeReward", "GoldBattleInfo"})
            the<ModuleManager>().close(key);
    }

    void push(std::string_view key, Data data) {
        const GoldBattleInfo& now = the<GoldBattleManager>().getBattleData().battleInfo;
        _news.push_back({std::string(key), std::move(data), now.state, now.round});
        // Tried at once; if the player is busy, the timer set there tries again.
        showNext();
    }
    void showNext() {
        constexpr double Every = 1;
        const GoldBattleInfo& now = the<GoldBattleManager>().getBattleData().battleInfo;
        bool isCalled = isHisDuelOn() && the<RoleManager>().getCopyId() != CopyDef::COPY_ID_GOLD_BATTLE &&
                        !the<ModuleManager>().isOpen("GoldBattleReady"); // the way in lies before him
        // An invitation queued in the preparation of round 1 goes as soon as its fight begins. The
        // call to a duel also goes when he is already in it or has its window open, and the news
        // of the champion stays however late it is.
        std::erase_if(_news, [&](const News& one) {
            bool isLate = one.phase != now.state || one.round != now.round;
            return one.key == "GoldBattleReady" ? isLate || !isCalled
                                                : isLate && one.key != GoldBattleChampionData::key;
        });
        auto& modules = the<ModuleManager>();
        // Takes the first entry that may come now, not simply the front one, so a tip that has to
        // wait doesn't hold up the call to a duel behind it.
        auto next =
            std::ranges::find_if(_news, [&](const News& one) { return mayCome(one.key) && !modules.isOpen(one.key); });
        if (next != _news.end() && modules.isOpen("Main")) {
            // Moved out before the erase, which makes the iterator invalid, and off the queue
            // before its window opens.
            News first = std::move(*next);
            _news.erase(next);
            // Remembers that he was reached outside the main scene, for onEnterWorld to call him
            // once more when he is back.
            _isCalledAway = the<RoleManager>().getCopyType() != CopyDef::MainScene;
            modules.open(first.key, first.data);
            if (first.key == "GoldBattleReady") tellKey("gold_battle_bisaikaishi", now.round);
        }
        if (_news.empty()) the<SchedulerCaller>().removeCaller(Timer);
        else the<SchedulerCaller>().addCaller(Timer, {this, &GoldBattleNews::showNext}, 1, Every);
    }

    // The call to sign up can wait until he has closed his windows and is where he goes, maybe to talk to somebody, but
    // his duel won't wait until he has fought another copy to its end: it would be lost.
    static bool mayCome(std::string_view key) {
        if (key == "GoldBattleReady") return !isPlayerTalking();
        return key == "GoldBattleTips" ? isPlayerFree() && !the<TaskFindWayManager>().isOnWay() : !isPlayerBusy();
    }

    static std::string sentenceOf(const GCCrossPVPResultNotify& result) {
        if (!result.isWon) return L("gold_battle_bisaishibai", result.round);
        // The final is the round whose number equals the count of rows in the round table, so this
        // relies on rounds being numbered from 1 without gaps: with 10 rows it is round 10. A lost
        // final gets the common sentence for a defeat, as that is tested first.
        bool isFinal = result.round == int(require<CrossPvpRoundConfig>().size());
        return isFinal ? L("gold_battle_juesaishengli") : L("gold_battle_bisaishengli", result.round);
    }
    // Opens directly, past the queue and its tests, since the duel is over and closing this window
    // is what leads him out of the copy.
    void onResult(const GCCrossPVPResultNotify& result) {
        CopyOverData data{.funcName = result.isWon ? "createGoldBattleWin" : "createGoldBattleLose",
                          .leftClick = CopyOverData::Click{.img = "word/fubentongguan_zi_queding.png"},
                          .leftTime = 10,
                          .closeFunc = {this, [] { the<CopyManager>().leave(); }},
                          .itemList = result.awards,
                          .text = sentenceOf(result),
                          .tipsTxt = L("gold_battle_bisaijiangli"),
                          .reasonTxt = L("gold_battle_shibaiyuanyin", result.otherLifeCount),
                          .wave = result.round,
                          .life = result.lifeCount};
        if (!result.isWon) data.stateName = "word/fubendating_tiaozhnashibai.png";
        the<ModuleManager>().open(CopyOverData::key, Data(std::move(data)), true);
    }

    std::deque<News> _news;
    // Nothing but clear resets it, so later sign-up notices don't invite him again.
    bool _hasInvited = false;
    bool _isCalledAway = false; // from a copy
};
ZK_MANAGER(GoldBattleNews)

} // namespace
} // namespace zk
