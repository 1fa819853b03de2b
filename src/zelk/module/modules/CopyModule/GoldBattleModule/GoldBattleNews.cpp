#include "core/Language.h"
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
#include "tables/Contests.h"

#include <deque>

namespace zk {
namespace {

// Leads the player through the championship: what he has to know or to do comes to him, though not in the middle of
// something else.
class GoldBattleNews : public BaseManager {
public:
    void registerAll(bool isRegister) override {
        constexpr int AfterScreens = MsgManager::MSG_LOW_LEVEL;
        registerCmd(&GoldBattleNews::onPhase, isRegister, AfterScreens);
        registerCmd(&GoldBattleNews::onResult, isRegister, AfterScreens);
        registerCmd(&GoldBattleNews::onChampion, isRegister, AfterScreens);
        addEvent(EventName::WORLD_ENTER_END, &GoldBattleNews::onEnterWorld, isRegister);
    }
    void clear() override {
        _news.clear();
        _hasInvited = false;
        the<SchedulerCaller>().removeCaller(Timer);
    }
    void dispose() override {
        clear();
        BaseManager::dispose();
    }

private:
    static constexpr std::string_view Timer = "GoldBattleNews";
    struct News {
        std::string key;
        Data data{};
        GoldBattlePhase phase; // with which they are out of date
        int round = 0;
    };

    void onPhase(const GCCrossPVPUpdateNotify& now) {
        auto& battle = the<GoldBattleManager>();
        bool isIn = battle.getBattleData().battleId > 0;
        if (now.state == GoldBattlePhase::SignUp && !_hasInvited && mayTakePart()) {
            _hasInvited = true; // once a login
            push(GoldBattleTipsData::key, GoldBattleTipsData{.func = "showApplyStartPage"});
        } else if (now.state == GoldBattlePhase::Prepare && now.round == 1 && isIn) {
            push(GoldBattleTipsData::key, GoldBattleTipsData{.func = "showSignUpSuccessPage"});
        } else if (now.state == GoldBattlePhase::Fight && battle.isInRound() &&
                   !the<ModuleManager>().isOpen("GoldBattleReady")) {
            push("GoldBattleReady", {}); // the way into his duel
        }
    }
    static bool mayTakePart() {
        return the<RoleManager>().getLevel() >= ENUM::GOLDBATTLE_DEFINE::APPLY_LEVEL &&
               the<FuncManager>().getFuncState(GoldBattleManager::ServersFunction);
    }
    void onChampion(const GCCrossPVPChampionNotify& champion) {
        GoldBattleChampionData data;
        static_cast<GCCrossPVPChampionNotify&>(data) = champion;
        push(GoldBattleChampionData::key, data);
    }

    // His opponent may have begun the duel, whatever the player was looking at.
    void onEnterWorld() {
        if (the<RoleManager>().getCopyId() != CopyDef::COPY_ID_GOLD_BATTLE) return;
        for (std::string_view key : {"GoldBattle", "GoldBattleReady", "GoldBattleList", "GoldBattleGuess",
                                     "GoldBattleTips", "GoldBattleSeeReward", "GoldBattleInfo"})
            the<ModuleManager>().close(key);
    }

    void push(std::string_view key, Data data) {
        const GoldBattleInfo& now = the<GoldBattleManager>().getBattleData().battleInfo;
        _news.push_back({std::string(key), std::move(data), now.state, now.round});
        showNext();
    }
    void showNext() {
        constexpr double Every = 1;
        const GoldBattleInfo& now = the<GoldBattleManager>().getBattleData().battleInfo;
        std::erase_if(_news, [&](const News& one) {
            return one.key != GoldBattleChampionData::key && (one.phase != now.state || one.round != now.round);
        });
        auto& modules = the<ModuleManager>();
        // Only the call to sign up can wait until he has closed his windows.
        bool mayCome = !_news.empty() && (_news.front().key == "GoldBattleTips" ? isPlayerFree() : !isPlayerBusy());
        if (mayCome && modules.isOpen("Main") && !modules.isOpen(_news.front().key)) {
            News first = std::move(_news.front());
            _news.pop_front();
            modules.open(first.key, first.data);
        }
        if (_news.empty()) the<SchedulerCaller>().removeCaller(Timer);
        else the<SchedulerCaller>().addCaller(Timer, {this, &GoldBattleNews::showNext}, 1, Every);
    }

    static std::string sentenceOf(const GCCrossPVPResultNotify& result) {
        if (!result.isWon) return L("gold_battle_bisaishibai", result.round);
        bool isFinal = result.round == int(require<CrossPvpRoundConfig>().size());
        return isFinal ? L("gold_battle_juesaishengli") : L("gold_battle_bisaishengli", result.round);
    }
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
    bool _hasInvited = false;
};
ZK_MANAGER(GoldBattleNews)

} // namespace
} // namespace zk
