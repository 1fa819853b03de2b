/*
 * Keeps the ready page of the championship in step with the battle data of GoldBattleManager.
 * Server answers, notices and the end of a world change lead to updatePage, which rebuilds _info
 * from that data, hands it to the page and restarts the countdown. _info is also what the taps act
 * on: its button name decides where onEnter leads, and its life and price decide what a refill
 * does. While lives are missing in the preparation phase, a timer repeats a reminder until
 * isRefillDue turns false or the module unloads.
 */
#include "core/Language.h"
#include "core/Notices.h"
#include "core/Spending.h"
#include "events/World.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/Countdown.h"
#include "module/common/UIUtilWidgets.h"
#include "module/manager/GameUtilMoney.h"
#include "module/modules/CopyModule/GoldBattleModule/GoldBattleReadyPage.h"
#include "module/util/GameUtil.h"
#include "protocol/CopyDef.h"
#include "state/battle/GoldBattleManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_SPENDS(CGCrossPVPBuyLifeReq, GCCrossPVPBuyLifeRsp)

namespace {

constexpr std::string_view Reminder = "update_tips_schedule";
constexpr int MaxLife = GoldBattleReadyPage::MaxLife;

// Where a fighter of the championship waits for his next duel.
class GoldBattleReadyModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&GoldBattleReadyModule::onBuyLifeRsp, isRegister);
        registerCmd(&GoldBattleReadyModule::onGameRsp, isRegister);
        registerCmd(&GoldBattleReadyModule::onUpdateNotify, isRegister);
        addEvent(EventName::WORLD_ENTER_END, &GoldBattleReadyModule::updatePage, isRegister); // another way leads on
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        resetInfo();
        _page = _root->add<GoldBattleReadyPage>(
            _info, GoldBattleReadyPage::Taps{.close = {this, &GoldBattleReadyModule::onClose},
                                             .refill = {this, &GoldBattleReadyModule::onFullLifeClick},
                                             .enter = {this, &GoldBattleReadyModule::onEnter},
                                             .zones = {this, [] { the<ModuleManager>().open("GoldBattleInfo"); }}});
        the<UIManager>().addUIShowEffect(_root.get(), {});
        showTime();
        // The answer comes to onGameRsp, which draws the page again. Until then the page shows
        // what the manager already holds.
        if (battle().knowsRival()) request(CGCrossPVPGetGameReq{});
        urgeRefill();
    }
    void doUnLoad(const Data& loadData) override {
        // The timer calls back into this object, so it has to go before the module does.
        the<SchedulerCaller>().removeCaller(Reminder);
        UIModule::doUnLoad(loadData);
    }

private:
    static GoldBattleManager& battle() { return the<GoldBattleManager>(); }
    static const GoldBattleData& data() { return battle().getBattleData(); }

    static std::string stageName() {
        constexpr std::string_view Stages[] = {"gold_battle_guanjunsai", "gold_battle_4sai",  "gold_battle_8sai",
                                               "gold_battle_16sai",      "gold_battle_32sai", "gold_battle_64sai"};
        // With a last round of 9, round 9 gives 0 and the name of the final, round 7 gives 2 and
        // "gold_battle_8sai", and round 3 gives 6, which is past the six names and falls back to
        // the general one. A round beyond the last gives a negative number and the same fallback.
        std::int64_t before = std::int64_t(battle().getMaxRound()) - data().battleInfo.round; // the final
        return L(before >= 0 && before < std::ssize(Stages) ? Stages[before] : "gold_battle_taotaisai");
    }
    void resetInfo() {
        const GoldBattleInfo& now = data().battleInfo;
        const CrossPvpRoundConfig* round = battle().getBattleRoundConfig(now.round);
        const CrossPvpBattleConfig* zone = battle().getBattleListConfig(now.battleId);
        // The price below multiplies the missing lives, so a count outside 0 to 5 would make it
        // negative or too high.
        int life = std::clamp(data().lifeCount, 0, MaxLife);
        // The whole struct is assigned anew, so rival and bet texts of an earlier round fall back
        // to their defaults unless they are filled again below. The price is per missing life:
        // with 3 lives and a moneyCount of 10 it is 20. Without a config for the round it is 0.
        _info = {.title = L("gold_battle_dijichangzhunbei", now.round),
                 .name = stageName(),
                 .life = life,
                 .goldCount = round ? round->moneyCount * (MaxLife - life) : 0,
                 .buyBtnGray = now.state == GoldBattlePhase::Fight,
                 .zoneName = zone ? zone->battleName : "",
                 .rivalPower = L("PetBasePanel_lvl") + "? ? ?",
                 .btnName = "OpenGuess",
                 .btnImg = "word/kuafuzhenba_qianwangjingcai.png"};
        if (round)
            if (auto awards = round->winAward.find(now.battleId); awards != round->winAward.end())
                _info.itemList = awards->second;
        // Both conditions are needed, since rivalInfo is dereferenced here. Otherwise the page
        // keeps the question marks.
        if (battle().knowsRival() && data().rivalInfo) {
            const GoldBattleRival& rival = *data().rivalInfo;
            _info.rivalImg = UIUtil::getPlayerHead(rival.playerId, false, rival.career);
            _info.rivalName = GameUtil::getServerAndName(rival.playerId, rival.roleName);
            _info.rivalPower = L("PetBasePanel_lvl") + std::to_string(rival.level);
            _info.guessNum = std::to_string(data().selfBetCount) + L("needday_bangyuan");
            _info.rivalGuessNum =
                L("gold_battle_huodebangyuantouzhu") + std::to_string(rival.betCount) + L("needday_bangyuan");
        }
        // Being outside the main scene comes first, so there the button leads to the main world
        // even during a fight. In the main scene it leads into the battle only while the current
        // round is the player's own and not yet over for him. In the remaining cases it stays
        // "OpenGuess".
        if (the<RoleManager>().getCopyType() != CopyDef::MainScene)
            _info.btnName = "EnterMain", _info.btnImg = "word/kuafuzhenba_zi-qianwangshengdu.png";
        else if (now.state == GoldBattlePhase::Fight && data().playerRound == now.round && !battle().isSelfRoundOver())
            _info.btnName = "EnterBattle", _info.btnImg = "word/fuben_zi_qianwangcanyu.png";
    }
    void updatePage() {
        resetInfo();
        _page->update(_info);
        showTime();
    }
    void showTime() {
        // The text tells what the countdown runs to: the next preparation during a fight, the
        // start in the other phases.
        bool fights = data().battleInfo.state == GoldBattlePhase::Fight;
        std::string text = "(" + L(fights ? "gold_battle_houkeyizhunbei" : "gold_battle_kaishidaojishi") + ")";
        _page->countdown()->options({text, "", GameUtil::getTimerString})->lasts(battle().getPhaseTime());
    }

    // ---- what the server says

    void onGameRsp(const GCCrossPVPGetGameRsp&) { updatePage(); }
    void onUpdateNotify(const GCCrossPVPUpdateNotify& notify) {
        if (battle().isOut()) tellKey("gold_battle_bisaishibai", data().playerRound); // he has missed his duel
        // Closing comes before any drawing or request, so a player who is out or a round that has
        // ended gets neither. The message above must be told before this return.
        if (battle().isOut() || !battle().isRoundOn()) return closeSelf();
        updatePage();
        if (notify.state == GoldBattlePhase::Prepare && battle().knowsRival()) request(CGCrossPVPGetGameReq{});
        urgeRefill();
    }
    void onBuyLifeRsp(const GCCrossPVPBuyLifeRsp&) { updatePage(); }

    // ---- lives

    static bool isRefillDue() {
        // Also checked on each tick of the timer, so the reminder ends by itself once the lives
        // are full, the phase has moved on or the player is out.
        return data().battleInfo.state == GoldBattlePhase::Prepare && data().lifeCount < MaxLife && !battle().isOut();
    }
    void urgeRefill() {
        constexpr double Every = 20;
        if (!isRefillDue()) return _page->showRefillArrow(false);
        the<SchedulerCaller>().addCaller(Reminder, {this, &GoldBattleReadyModule::remind}, 0, Every);
        // Told directly as well, so the first reminder does not depend on the timer's interval of
        // 20.
        remind();
        _page->showRefillArrow(true);
    }
    void remind() {
        if (isRefillDue()) tellKey("gold_battle_duishouhuixue");
        else the<SchedulerCaller>().removeCaller(Reminder);
    }
    void onFullLifeClick() {
        // Full lives are turned away before the price is looked at. The request is sent only after
        // a YES, and the hearts change only when onBuyLifeRsp arrives.
        if (_info.life >= MaxLife) return tellKey("gold_battle_dangqianmanxue");
        GameUtil::checkGoldEnough(
            {.needGoldCount = _info.goldCount, .finishHandler = {this, [this](AlertMode answer) {
                                                                     if (answer == AlertMode::YES)
                                                                         request(CGCrossPVPBuyLifeReq{});
                                                                 }}});
    }

    // ---- the way on

    void onEnter() {
        // The names are those set in resetInfo, so a new one there needs its way here too. Any
        // name other than "OpenGuess" and "EnterBattle" leads to the world of RoastID. The room
        // closes in each case.
        if (_info.btnName == "OpenGuess") {
            the<ModuleManager>().open("GoldBattleList");
        } else {
            int worldId = _info.btnName == "EnterBattle" ? int(CopyDef::COPY_ID_GOLD_BATTLE) : int(CopyDef::RoastID);
            the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD, EnterWorldEvent{.worldId = worldId});
        }
        onClose();
    }

    GoldBattleReadyInfo _info;
    GoldBattleReadyPage* _page = nullptr;
};

} // namespace
ZK_MODULE(GoldBattleReadyModule)
} // namespace zk
