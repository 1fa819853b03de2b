/*
 * Runs the werewolf copy as two pages that replace each other under one root: the identity cards,
 * then the fight. Server messages and the card page's callback set _state, and a poll ten times a
 * second opens the page that belongs to it. Copy info is kept here and handed to the fight page,
 * which may open later than the info arrives. Beside the pages, a timer restarted by each copy
 * info puts up a ten second countdown before the next wave. dispose removes both timers and both
 * pages before the base class goes.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "module/common/GameUtilNodes.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/ui/CopyIDSelectUI.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/CopyModule/ui/WerewolfKillInfoCopyUI.h"
#include "protocol/Combat.h"
#include "protocol/World.h"
#include "state/copy/CopyManager.h"
#include "tables/World.h"

namespace zk {
namespace {

constexpr std::string_view StateTimer = "WerewolfKillCopyUI.checkState", WaveTimer = "WerewolfKillCopyUI.countDown";
constexpr int WaveCountdown = 10; // seconds before a wave
constexpr float CountdownY = 120, CountdownTitleY = 50, DigitScale = 1.5f;

// Beside the werewolf copy: first the cards with the identities, then the fight.
class WerewolfKillCopyUI : public CopyInfoUI {
public:
    void dispose() override {
        if (isDisposed()) return;
        // Both callers hold this object, so they are removed before the pages and the base are
        // taken down.
        for (std::string_view timer : {StateTimer, WaveTimer}) the<SchedulerCaller>().removeCaller(timer);
        closePages();
        the<CopyManager>().setExitBtnState(false);
        CopyInfoUI::dispose();
    }

    // The cards lie in the middle of the screen and stay there.
    void expand(bool isExpand) override {
        // Remembered even while the cards are up, so that showInfoUI can collapse the panel once
        // they are gone.
        _isExpanded = isExpand;
        if (!_choice) CopyInfoUI::expand(isExpand);
    }

    void updateUI(const GCGetCopyInfoRsp& copyInfo, const CopyConfig*, const WorldConfig* sceneCfg) override {
        // Each copy info starts the wait afresh; without the removal an older schedule could fire
        // at the wrong moment.
        the<SchedulerCaller>().removeCaller(WaveTimer);
        // brushtime is in milliseconds: 40000 gives 40 - 10 = 30 seconds of waiting, then the
        // countdown fills the last 10. At 10 seconds or less between waves there is no countdown.
        int interval = sceneCfg ? sceneCfg->brushtime / 1000 - WaveCountdown : 0;
        bool isLast = sceneCfg && sceneCfg->maxwave > 0 && copyInfo.wave >= sceneCfg->maxwave;
        if (interval > 0 && !isLast)
            the<SchedulerCaller>().addCaller(WaveTimer, {this, &WerewolfKillCopyUI::onCountDown}, 0, interval);
        // Compared before _copyInfo is overwritten below, or the change of wave would go
        // unnoticed.
        if (_copyInfo && _copyInfo->wave != copyInfo.wave) endCountDown(); // it has come
        _copyInfo = copyInfo;
        if (_info) _info->updateUI(copyInfo);
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&WerewolfKillCopyUI::onGetTeamCopyHeroInfo, isRegister);
        registerCmd(&WerewolfKillCopyUI::onGCTeamCopyChoiceHeroNotify, isRegister);
        registerCmd(&WerewolfKillCopyUI::onCopyTeamTowerIdNotify, isRegister);
        registerCmd(&WerewolfKillCopyUI::onObjPropChange, isRegister);
        registerCmd(&WerewolfKillCopyUI::onCopyResultNotify, isRegister);
        registerCmd(&WerewolfKillCopyUI::onPlayerDead, isRegister, MsgManager::MSG_MAX_LEVEL);
    }
    void doLoad(const Data& loadData) override {
        CopyInfoUI::doLoad(loadData);
        the<CopyManager>().setExitBtnState(true, "", {this, &WerewolfKillCopyUI::showExitCopyBtn});
        the<SchedulerCaller>().addCaller(StateTimer, {this, &WerewolfKillCopyUI::onCheckState}, 0, .1);
    }

private:
    enum State { SELECT_STATE = 0, FIGHT_STATE = 2 };

    // ---- the two pages

    void onCheckState() {
        // While _state is empty neither comparison holds, so no page opens.
        if (_state == SELECT_STATE) showSelectUI();
        else if (_state == FIGHT_STATE) showInfoUI();
    }

    template <class Page> static void close(Ref<Page>& page) {
        // The member is null before dispose runs, so anything called from there already finds the
        // page gone.
        if (page) std::exchange(page, nullptr)->dispose();
    }
    void closePages() { close(_choice), close(_info); }

    void showSelectUI() {
        // The poll comes here again and again while the cards are up; an open page is left alone.
        if (_choice) return;
        close(_info);
        // Stopped first, since an action still running could move the root away from 0 again.
        _root->stopActions();
        _root->x(0);
        // The callback just sets the state. The next poll swaps the pages, so the card page is not
        // disposed of from inside its own callback.
        _choice = new CopyIDSelectUI(_root.get(), {this, [this] { _state = FIGHT_STATE; }});
        _choice->load();
        // The cards tell the time until the fight.
        the<EventManager>().dispatchEvent(EventName::COPY_INFO_SET_LEFT_TIME, CopyTimesEvent{.startLeftTime = 0});
    }

    void showInfoUI() {
        if (!_info) {
            // _choice has to be null before the panel is collapsed or the fight page is built, as
            // the two pages share the root.
            close(_choice);
            if (!_isExpanded) CopyInfoUI::expand(false);
            _info = new WerewolfKillInfoCopyUI(_root.get());
            _info->load();
        }
        // Repeated with each poll; the page itself returns early when the wave has not changed.
        if (_copyInfo) _info->updateUI(*_copyInfo);
    }

    void onGetTeamCopyHeroInfo(const GCGetTeamCopyHeroInfoRsp& info) {
        // Time left to choose means the cards; with none left the fight has begun, as for a player
        // who joins late.
        _state = info.surplusTime > 0 ? SELECT_STATE : FIGHT_STATE;
        // Opened at once instead of at the next poll, so that the page exists to receive this very
        // message.
        if (_state == SELECT_STATE) showSelectUI();
        if (_choice) _choice->onGetTeamCopyHeroInfo(info);
    }
    void onGCTeamCopyChoiceHeroNotify(const GCTeamCopyChoiceHeroNotify& drawn) {
        if (_choice) _choice->onGCTeamCopyChoiceHeroNotify(drawn);
    }

    // ---- the next wave

    void onCountDown() {
        // A countdown runs one at a time, and there is none during the choice or before wave 1.
        if (_countdown || _state != FIGHT_STATE || !_copyInfo || _copyInfo->wave < 1) return;
        _countdown = _root->add<Node>()->pin(.5f, .5f);
        _countdown->pos(_root->fromScreen(the<Scene>().centre() + Point{0, CountdownY}));
        _countdown->add<Sprite>("word/langrensha_xiayibo.png")->pos(0, CountdownTitleY);
        _countdown->add<Node>()->name("number")->anchor(.5f, .5f)->scale(DigitScale);
        _secondsLeft = WaveCountdown;
        // Draws the number and then lowers it, so ten rounds show 10 down to 1 and the node goes
        // before a 0 is drawn.
        auto second =
            call({this, [this] { GameUtil::numToPic(_countdown->child("number"), _secondsLeft--, NumCol::TEQUAN); }});
        _countdown->run(sequence(
            {sequence({second, delay(1)})->times(WaveCountdown), call({this, &WerewolfKillCopyUI::endCountDown})}));
    }
    // May be called with no countdown running: the new wave, the result and the end of the
    // sequence all come here.
    void endCountDown() {
        if (_countdown) std::exchange(_countdown, nullptr)->remove();
    }
    void onCopyResultNotify(const GCCopyResultNotify&) {
        the<SchedulerCaller>().removeCaller(WaveTimer);
        endCountDown();
    }

    // ---- what happens

    void onCopyTeamTowerIdNotify(const GCCopyTeamTowerIdNotify& tower) { _towerId = tower.id; }
    void onObjPropChange(const GCPlayerAttrBroadcast& changed) {
        // The broadcast covers other objects too; those whose id is not the tower's are passed
        // over.
        if (_info && changed.playerId == _towerId) _info->updateTowerHp(_towerId);
    }
    void onPlayerDead(const GCPlayerDeadNotify&) { the<TipsWordManager>().showKey("copy_tips_kill_mijing"); }

    void showExitCopyBtn() {
        the<AlertManager>().showAlert({.alertType = AlertType::COPY_LEAVE,
                                       .content = L("werewolf_kill_exit_tips"),
                                       .finishHandler = {this, [](AlertMode answer) {
                                                             if (answer == AlertMode::YES) the<CopyManager>().leave();
                                                         }}});
    }

    std::optional<State> _state; // none before the server has told of the identities
    Ref<CopyIDSelectUI> _choice;
    Ref<WerewolfKillInfoCopyUI> _info;
    // The latest info, empty until the first one; the fight page is filled from it on opening.
    std::optional<GCGetCopyInfoRsp> _copyInfo;
    ObjId _towerId;
    // Doubles as the sign that a countdown is running.
    Ref<Node> _countdown;
    int _secondsLeft = 0;
    bool _isExpanded = true;
};

} // namespace
ZK_CLASS(WerewolfKillCopyUI)
} // namespace zk
