/*
 * Shows one match of the championship and lets the player bet on one of its two fighters. All
 * drawing goes through show, which asks mode what phase and bet allow and then builds the page
 * anew, so the handlers merely change _data and call it. A bet runs from choose and onAmount
 * through onGuessClick to the server; onBetRsp records it, while onError gives the window back.
 * Notices and fresh battle data move the match on until it is over.
 */
#include "core/Language.h"
#include "core/Notices.h"
#include "core/Spending.h"
#include "engine/CheckBox.h"
#include "engine/Clip.h"
#include "engine/Sprite.h"
#include "loaddata/Battle.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/Countdown.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/choice/UIComboBox.h"
#include "module/common/window/Window.h"
#include "module/modules/CopyModule/GoldBattleModule/GoldBattleBracket.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Player.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

// Ties the bet request to its answer; onDataRsp relies on this when it asks whether a bet is still
// awaited.
ZK_SPENDS(CGCrossPVPBetReq, GCCrossPVPBetRsp)

namespace {

using namespace Palette;

constexpr float Aside = 150, Radius = 37.5f, RowHeight = 30;
constexpr std::string_view BetPlaced = "word/kuafuzhenba_zi_yixiazhu.png",
                           Confirm = "word/kuafuzhenba_zi_querenxiezhu.png";
constexpr std::string_view TooLate = "word/kuafuzhenba_yiguoqi.png";

// A match of the championship: who fights, the player's bet, and what has come of it. It follows the match from phase
// to phase.
class GoldBattleGuessModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        // Runs for registering and for unregistering alike, so a handler added here is also taken
        // off again.
        UIModule::registerAll(isRegister);
        registerCmd(&GoldBattleGuessModule::onUpdateNotify, isRegister);
        registerCmd(&GoldBattleGuessModule::onDataRsp, isRegister);
        registerCmd(&GoldBattleGuessModule::onBetRsp, isRegister);
        registerCmd(&GoldBattleGuessModule::onError, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _data = loadData.as<GoldBattleGuessData>();
        // The rest of the class reads entries 0 and 1 without asking; missing fighters become
        // default players.
        _data.fightList.resize(2);
        // Without a bet selectIndex may be 0, but amounts count from 1, so the first is
        // preselected.
        _select = std::max(1, _data.selectIndex);
        _chosen = 0;
        _asked = false;
        // Turns the remaining time into a point in time, so that a later show continues the
        // countdown and doesn't restart it.
        _endsAt = GameUtil::getTimerS() + _data.time;
        the<UIManager>().addUIShowEffect(_root.get(), {this, &GoldBattleGuessModule::onClose});
        _window = _root->add<Window>(Size{500, 400}, "", WindowType::SpecialLevel);
        _window->onClose({this, &GoldBattleGuessModule::onClose});
        // Holds everything that show rebuilds, while the window around it stays.
        _page = _window->add<Node>();
        show();
    }

private:
    static CrossPvpRoundConfig cfgOf(int round) {
        // A round without configuration yields a default one, which spares the callers a test for
        // null.
        const CrossPvpRoundConfig* cfg = the<GoldBattleManager>().getBattleRoundConfig(round);
        return cfg ? *cfg : CrossPvpRoundConfig();
    }
    static int amount(const std::vector<int>& amounts, int betType) {
        // Bet types count from 1. With amounts 100 and 500, type 2 gives 500, while 0 and 3 give
        // 0.
        return betType >= 1 && betType <= int(amounts.size()) ? amounts[std::size_t(betType) - 1] : 0;
    }
    int betSide() const { // of the player's bet, 0 when it isn't on this match
        // The test for an empty id keeps a player without a bet from matching a fighter whose id
        // is empty too.
        for (int side : {1, 2})
            if (!_data.guessId.empty() && _data.fightList[std::size_t(side) - 1].playerId == _data.guessId) return side;
        return 0;
    }

    // What the phase and the player's bet make of the window.
    struct Mode {
        std::string winTxt{};
        // What a mode doesn't set stays at a closed bet: the expired picture, no choice, no
        // countdown.
        std::string_view btnImg = TooLate;
        bool isOpen = false, showsTime = false;
    };
    Mode mode() const {
        CrossPvpRoundConfig cfg = cfgOf(_data.round);
        // Taken from the recorded bet, not from _select, which is merely what the combo box shows.
        int side = betSide(), type = _data.selectIndex, stake = amount(cfg.bet, type);
        if (_data.isOver) {
            if (!side) return {L("gold_battle_meijingcai")};
            // The texts tell the net result. With a stake of 100, a win that pays 180 is told as
            // 80, and a loss that returns 30 as 70.
            return side == winner() ? Mode{L("gold_battle_caiduile", amount(cfg.betWin, type) - stake)}
                                    : Mode{L("gold_battle_caicuole", stake - amount(cfg.betLose, type))};
        }
        // Nobody can bet any more during the fight; those who did are told to wait for the result.
        if (_data.state == GoldBattlePhase::Fight)
            return {L(side ? "gold_battle_dengdaijieguo" : "gold_battle_meijingcai")};
        if (side) return {L("gold_battle_dengdaijieguo"), BetPlaced, false, true};
        // Betting is open only while no bet is known. A guessId that fits neither fighter leaves
        // the button grey.
        return {"", Confirm, _data.guessId.empty(), true};
    }
    // Side 1 or 2, by the same rule as the bracket. It means something only when the match is
    // over, and is asked for only then.
    int winner() const { return GoldBattleBracket::isFirstWinner(_data.fightList[0], _data.fightList[1]) ? 1 : 2; }

    // ---- the window

    void show() {
        Mode now = mode();
        // Takes the old button, boxes and labels away, so the members that point to them are set
        // again below. _returns is renewed only while betting is open, and only then is there a
        // combo box that leads to onAmount.
        _page->removeChildren();
        _boxes.clear();
        _page->add<Sprite9>("#common2plist/tongyong_biaotilan_b.png", Size{300, 36})->pos(0, 170);
        _page->add<Label>(L("gold_battle_dijichangjingcai", _data.round), 22, COLOR_NEW_6)->pos(0, 170);
        _page->add<Label>(L("gold_battle_suoshuzhanqu") + _data.zoneName, 18, COLOR_NEW_5)->pos(0, 138);
        _page->add<Sprite>("word/xianmenglingdi_zi_vs.png")->scale(1.5f)->pos(0, 84);
        for (int side : {1, 2}) addSide(side, now.isOpen);
        if (now.showsTime)
            _page
                ->add<Countdown>(18, COLOR_Q_3,
                                 CountdownOptions{"%s" + L("copy_new_houjingcaiguanbi"), "", GameUtil::getTimerString})
                ->until(_endsAt)
                ->pos(0, 40);
        addAmounts(now.isOpen);
        _page->add<Label>(now.winTxt, 18, COLOR_NEW_6)->pos(0, -96);
        _confirm = _page->add<Button>(UIUtil::YELLOW_FLOWER)->size(170, 54)->name("confirm")->pos(0, -150);
        // The look and the touch go together: a closed bet is grey and doesn't react.
        _confirm->face(now.btnImg)->grey(!now.isOpen)->touchable(now.isOpen);
        _confirm->onTap({this, &GoldBattleGuessModule::onGuessClick});
    }
    void addSide(int side, bool isOpen) {
        const GoldBattlePlayer& player = _data.fightList[std::size_t(side) - 1];
        float x = side == 1 ? -Aside : Aside;
        _page->add<RoundPicture>(UIUtil::getPlayerHead(player.playerId, false, player.career), Radius)->pos(x, 88);
        if (_data.isOver)
            _page->add<Sprite>(side == winner() ? "word/kuafuzhenba_jinji.png" : "word/kuafuzhenba_taotai.png")
                ->pos(x, 88);
        _page->add<Label>(L("PetBasePanel_lvl") + std::to_string(player.level), 16, COLOR_NEW_5)->pos(x, 36);
        std::string name = GameUtil::getServerAndName(player.playerId, player.roleName);
        _page->add<Label>(GameUtil::getStringByWidth(name, 180, 18), 18, COLOR_NEW_5)->pos(x, 12);
        auto* box =
            _page->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png", "#common2plist/tongyong_gouxuan.png");
        box->name("side" + std::to_string(side))->pos(x, -20);
        // While betting is open the tick follows the choice made here, so it survives a rebuild;
        // afterwards it marks the fighter the player has bet on.
        box->selected(isOpen ? _chosen == side : betSide() == side)->enabled(isOpen)->touchable(isOpen);
        // Unticking is reported as side 0, which choose takes as an attempt to drop the choice.
        box->onChange({this, [this, side](bool on, CheckBox*) { choose(on ? side : 0); }});
        _boxes.emplace_back(box);
    }
    // Makes the two boxes work as one choice: from the first tick on, exactly one stays ticked.
    void choose(int side) {
        if (!side && _chosen) { // the chosen one stays ticked
            if (!_boxes[std::size_t(_chosen) - 1]->selected()) _boxes[std::size_t(_chosen) - 1]->selected(true);
            return;
        }
        // Also ends the call that ticking the chosen box again may set off.
        if (!side || side == _chosen) return;
        // Set before the other box is unticked: should that report a change, choose(0) finds the
        // new choice ticked and leaves it alone.
        _chosen = side;
        // The other box: side 1 gives index 1, side 2 gives index 0.
        _boxes[std::size_t(2 - side)]->selected(false);
    }
    void addAmounts(bool isOpen) {
        CrossPvpRoundConfig cfg = cfgOf(_data.round);
        _page->add<Label>(L("gold_battle_xiazhujine"), 18, COLOR_NEW_6)->anchor(1, .5f)->pos(-70, -58);
        _page->add<Label>(L("needday_bangyuan"), 18, COLOR_NEW_6)->anchor(0, .5f)->pos(70, -58);
        // The amounts must not be empty, or the clamp below would have an upper bound under its
        // lower one.
        if (isOpen && !cfg.bet.empty()) {
            std::vector<std::string> texts;
            for (int each : cfg.bet) texts.push_back(std::to_string(each));
            // A selection from the load data may lie beyond this round's amounts: with three of
            // them, 5 becomes 3.
            _select = std::clamp(_select, 1, int(texts.size()));
            PlainComboBoxOptions options{.texts = texts, .width = 126, .selected = _select, .up = true};
            // The list is as high as its rows plus 10, so three amounts take 100.
            options.listItemHeight = RowHeight, options.listHeight = RowHeight * float(texts.size()) + 10;
            _page->add<UIComboBox>(options, Callback<void(int)>{this, &GoldBattleGuessModule::onAmount})
                ->name("amount")
                ->z(10)
                ->pos(-63, -58);
            // Stands where show puts winTxt, which is empty as long as betting is open, so the two
            // texts don't overlap.
            _returns = _page->add<Label>("", 18, COLOR_NEW_5);
            _returns->pos(0, -96);
            // Fills the new label for the preselected amount; it has to exist by now.
            onAmount(_select);
        } else {
            _page->add<Sprite9>("#common2plist/tongyong_xianshikuang.png", Size{126, 32})->pos(0, -58);
            _page->add<Label>(std::to_string(amount(cfg.bet, _select)), 18, COLOR_NEW_5)->pos(0, -58);
        }
    }
    void onAmount(int index) {
        CrossPvpRoundConfig cfg = cfgOf(_data.round);
        std::string unit = L("needday_bangyuan");
        _select = index;
        // Both figures are the full payments from the configuration, unlike the net results that
        // mode tells afterwards.
        _returns->text(L("gold_battle_caiduishouyi") + std::to_string(amount(cfg.betWin, index)) + unit + "    " +
                       L("gold_battle_caicuofanhuan") + std::to_string(amount(cfg.betLose, index)) + unit);
    }

    // ---- the bet

    void onGuessClick() {
        // Each check ends the click before anything is locked or sent.
        if (!_chosen) return tellKey("gold_battle_xuanzexiazhuwanjia");
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        // A player without a record is treated like one who can't pay.
        if (!human || human->getBindGold() < amount(cfgOf(_data.round).bet, _select))
            return tellKey("gold_battle_bangyuanbuzu");
        // Locked at once, before the answer, so that a second tap can't send the bet twice.
        _confirm->face(BetPlaced)->grey(true)->touchable(false);
        // Lets onError tell a refused bet from errors that have nothing to do with this window.
        _asked = true;
        request(
            CGCrossPVPBetReq{_data.battleId, _data.round, _data.fightList[std::size_t(_chosen) - 1].playerId, _select});
        _data.onGuessFunc();
    }
    void onBetRsp(const GCCrossPVPBetRsp& bet) {
        _asked = false;
        // An answer for another round ends the waiting but mustn't be recorded as a bet on this
        // match.
        if (bet.round != _data.round) return;
        // The server's player and amount count from here on, and with guessId set mode closes the
        // bet.
        _data.guessId = bet.playerId, _data.selectIndex = _select = bet.betType;
        show();
    }
    // A bet that was refused hasn't been placed, here and in the bracket.
    void onError(const GCError&) {
        // Reads and clears the flag in one step, so one refusal is handled once.
        if (!std::exchange(_asked, false)) return;
        // guessId was never set by the click, so the rebuild opens the button again and keeps side
        // and amount.
        show();
        the<GoldBattleManager>().reqBattleData();
    }

    // ---- the match goes on

    void onUpdateNotify(const GCCrossPVPUpdateNotify& notify) {
        if (_data.isOver) return;
        // Kept even when the notice is for another round; only the drawing is left out then.
        _data.state = notify.state;
        if (notify.round == _data.round) show(); // otherwise its result is on the way
    }
    void onDataRsp(const GCCrossPVPGetDataRsp&) {
        auto& battle = the<GoldBattleManager>();
        const GoldBattleData& now = battle.getBattleData();
        // While a bet is under way a rebuild would unlock the button, as guessId isn't set yet. A
        // finished match doesn't change any more.
        if (_data.isOver || the<SpendingRequests>().isAwaited<CGCrossPVPBetReq>()) return;
        for (GoldBattlePlayer& player : _data.fightList) {
            const auto& top = now.battleInfo.topList;
            auto known = std::ranges::find(top, player.playerId, &GoldBattlePlayer::playerId);
            // Without both fighters in the list the match can't be judged, so the window stays as
            // it is.
            if (known == top.end()) return;
            player = *known;
        }
        // The same test as in the bracket. With rounds 7 and 6 and the battle in round 7 the match
        // is over; with 7 and 7 it is still to be decided.
        _data.isOver = std::min(_data.fightList[0].round, _data.fightList[1].round) < battle.getBattleRound();
        // Bets are kept by round. Without one for this round the known bet stays.
        if (auto bet = now.betList.find(_data.round); bet != now.betList.end())
            _data.guessId = bet->second.playerId, _data.selectIndex = bet->second.betType;
        _data.state = now.battleInfo.state;
        // The new phase has its own end, so the countdown gets a new target before show uses it.
        _endsAt = GameUtil::getTimerS() + battle.getPhaseTime();
        show();
    }

    // The module's own copy, which the handlers update.
    GoldBattleGuessData _data;
    int _select = 1, _chosen = 0; // amount and side, from 1
    bool _asked = false;          // for a bet
    double _endsAt = 0;
    Window* _window = nullptr;
    // This pointer and the two after it are owned by the node tree and don't outlast their nodes.
    Node* _page = nullptr;
    Button* _confirm = nullptr;
    Label* _returns = nullptr;
    // Box of side 1 first, in the order in which show adds them.
    std::vector<Ref<CheckBox>> _boxes;
};

} // namespace
ZK_MODULE(GoldBattleGuessModule)
} // namespace zk
