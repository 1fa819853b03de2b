/*
 * Handles team requests, entry counts and the invitation into the werewolf copy. An instance with
 * a callback passes team changes on to its owner, while WerewolfKillInvitations keeps one of its
 * own for messages that come at any time. An invitation opens a countdown and, for members who
 * neither lead nor follow, a question with a timer. An answer, the timeout, a refusal by a
 * teammate or the entry itself stops that timer, which all instances share by its name.
 */
#include "module/modules/CopyModule/processor/WerewolfKillProcessor.h"

#include "base/Numbers.h"
#include "core/Spending.h"
#include "events/Copy.h"
#include "events/World.h"
#include "loaddata/Copy.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/EntrySale.h"
#include "module/modules/CopyModule/page/HallPages.h"
#include "module/util/GameUtil.h"
#include "state/copy/CopyManager.h"
#include "state/people/TeamsManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_SPENDS(CGEnterTeamCopyReq, GCTeamCopyNotify)

namespace {

constexpr std::string_view InviteTimer = "WerewolfKillInvite";

// The first difficulty's config stands for all five when entries and purchases are counted.
const CopyConfig* sharedCfg() { return the<CopyManager>().getCopyCfg(WerewolfKillProcessor::COPY_LIST[0]); }

} // namespace

// Each of these messages can change the team. Their contents are ignored, since the callback takes
// no arguments.
void WerewolfKillProcessor::registerAll(bool isRegister) {
    registerCmd(&WerewolfKillProcessor::updateTeamUI<GCGetTeamDataRsp>, isRegister);
    registerCmd(&WerewolfKillProcessor::updateTeamUI<GCCreateTeamRsp>, isRegister);
    registerCmd(&WerewolfKillProcessor::updateTeamUI<GCUpdateTeamDataNotify>, isRegister);
    registerCmd(&WerewolfKillProcessor::updateTeamUI<GCJoinTeamNotify>, isRegister);
    registerCmd(&WerewolfKillProcessor::updateTeamUI<GCDeleteMemberTeamNotify>, isRegister);
    registerCmd(&WerewolfKillProcessor::updateTeamUI<GCLeaderChangeNotify>, isRegister);
    registerCmd(&WerewolfKillProcessor::updateTeamUI<GCQuitTeamNotify>, isRegister);
}

void WerewolfKillProcessor::dispose() {
    // The timer's name is shared, so an instance that never asked must not remove the timer that
    // another one started.
    if (_hasInvited) the<SchedulerCaller>().removeCaller(InviteTimer);
    _updateTeamUI = {};
    Processable::dispose();
}

// ---- requests

void WerewolfKillProcessor::requestEnterFight(int copyId) {
    // The count can fall below 0, so the test is not for 0 alone.
    if (getCopySurplusTimes() <= 0) return the<TipsWordManager>().showKey("sheng_yu_ci_shu_bu_zu");
    request(CGEnterTeamCopyReq{copyId});
}

void WerewolfKillProcessor::requestTeamBroadcastReq(int copyId) {
    if (copyId) request(CGTeamBroadcastReq{copyId});
}

void WerewolfKillProcessor::requestAddCopyTimes(int copyId) {
    if (copyId) the<EntrySale>().buy(copyId);
}

// ---- the invitation

void WerewolfKillProcessor::showTeamCopyNotify(const GCTeamCopyNotify& invitation) {
    // Who is already in that copy needs neither the countdown nor the question.
    if (invitation.copyId == the<RoleManager>().getCopyId()) return;
    FightWaitData wait{.funcName = "waitStart", .layer = LAYER::PLOT_LAYER, .time = INVIST};
    the<ModuleManager>().open(FightWaitData::key, Data(std::move(wait)), true);
    auto& teams = the<TeamsManager>();
    // The leader and those who follow him see the countdown but are not asked, so no timer starts
    // for them.
    if (teams.isLeader() || teams.isFollowingLeader()) return;
    const CopyConfig* copy = the<CopyManager>().getCopyCfg(invitation.copyId);
    if (!copy) return;
    const TeamMember* leader = teams.getTeamLeaderInfo();
    the<AlertManager>().showAlert({.alertType = AlertType::Werewolf_Kill_Invite,
                                   .content = L("werewolf_team_copy_ask", leader ? leader->name : "", copy->name),
                                   .finishHandler = {this, &WerewolfKillProcessor::onConfirmEnterTeamCopy},
                                   .layer = LAYER::PLOT_LAYER,
                                   .clickMaskHandler = [] {}});
    _hasInvited = true;
    // The timer gets the same INVIST as the countdown window, so the refusal by timeout belongs to
    // the time the player sees.
    the<SchedulerCaller>().addCaller(InviteTimer, {this, &WerewolfKillProcessor::onTimeOver}, 1, INVIST);
}

// The timer goes first, or a refusal by timeout could follow the answer already given. Whatever is
// not YES is sent as a refusal.
void WerewolfKillProcessor::onConfirmEnterTeamCopy(AlertMode answer) {
    the<SchedulerCaller>().removeCaller(InviteTimer);
    request(CGEnterTeamCopyEchoReq{answer == AlertMode::YES ? AGRESS : REFUSE});
}

// Time running out counts as a no. The windows are cleared before the refusal is sent, as nobody
// has closed them by answering.
void WerewolfKillProcessor::onTimeOver() {
    endInvitation();
    onConfirmEnterTeamCopy(AlertMode::NO);
}

void WerewolfKillProcessor::showTeamCopyEchoNotify(const GCTeamCopyEchoNotify& answer) {
    // Consent needs no reaction here. A single refusal is shown with the member's name and ends
    // the invitation on this side.
    if (answer.echo == AGRESS) return;
    const TeamMember* member = the<TeamsManager>().getMemberInfo(answer.playerId);
    the<TipsWordManager>().showKey("team_copy_jujuejinru",
                                   GameUtil::getServerAndName(answer.playerId, member ? member->name : ""));
    endInvitation();
}

// Called for a timeout, a refusal and the arrival in the copy, so it clears timer, question and
// countdown together, whichever of them are there.
void WerewolfKillProcessor::endInvitation() {
    the<SchedulerCaller>().removeCaller(InviteTimer);
    the<AlertManager>().clearAlert(AlertType::Werewolf_Kill_Invite);
    the<ModuleManager>().close(FightWaitData::key);
}

void WerewolfKillProcessor::updataCopyData() {
    the<EventManager>().dispatchEvent(EventName::WEREWOLF_KILL_PAGE_UPDATE_COPY_TIMES);
}

// ---- entries

int WerewolfKillProcessor::boughtTimes() {
    // Takes the first count that isn't 0 and does not add them up: with 0, 2, 0, 2, 0 the answer
    // is 2, not 4.
    for (int copyId : COPY_LIST)
        if (const CopyProgress* progress = the<CopyManager>().getCopyItem(copyId); progress && progress->buyTimes)
            return progress->buyTimes;
    return 0;
}

int WerewolfKillProcessor::getCopySurplusTimes() const {
    const CopyConfig* cfg = sharedCfg();
    if (!cfg) return 0;
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    const CopyProgress* progress = the<CopyManager>().getCopyItem(COPY_LIST[0]);
    // With 2 free entries, 1 more for gold members, 3 bought and 4 used, 2 + 1 + 3 - 4 leaves 2.
    // Without player data the gold member's share is left out.
    int free = addClamped(cfg->times, human && human->getGoldMember() > 0 ? cfg->goldMemberCount : 0);
    return subClamped(addClamped(free, boughtTimes()), progress ? progress->times : 0);
}

int WerewolfKillProcessor::getCanBuyTimes() const {
    const CopyConfig* cfg = sharedCfg();
    if (!cfg) return 0;
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // A VIP level that has no row adds nothing. With a basic 2, 3 more for the level and 4 already
    // bought, 1 is left to buy.
    auto ofVip = cfg->vipBuyCount.find(human ? int(human->getVipLevel()) : 0);
    int most = addClamped(cfg->buyCount, ofVip == cfg->vipBuyCount.end() ? 0 : ofVip->second);
    return subClamped(most, boughtTimes());
}

// Despite its name this is a count. A difficulty without progress data counts as not open.
int WerewolfKillProcessor::getCurCanIndex() const {
    return int(std::ranges::count_if(COPY_LIST, [](int copyId) {
        const CopyProgress* progress = the<CopyManager>().getCopyItem(copyId);
        return progress && progress->state != CopyDef::StateNotOpen;
    }));
}

// ---- what comes wherever he is, whether or not the hall is open

namespace {

// Listens for invitations, answers and copy data through its own processor, independent of any
// page. It remembers the copy of the last invitation, so that arriving there can clear the
// countdown and close the hall.
class WerewolfKillInvitations : public BaseManager {
public:
    void registerAll(bool isRegister) override {
        constexpr int AfterTheState = MsgManager::MSG_NORMAL_LEVEL;
        registerCmd(&WerewolfKillInvitations::onInvited, isRegister, AfterTheState);
        registerCmd(&WerewolfKillInvitations::onAnswered, isRegister, AfterTheState);
        registerCmd(&WerewolfKillInvitations::onCopyData, isRegister, AfterTheState);
        addEvent(EventName::WORLD_ENTER_END, &WerewolfKillInvitations::onEntered, isRegister);
    }
    // The remembered copy goes along with the timer, or a later entry into it would still count as
    // following the invitation.
    void clear() override { _invitedTo = 0, the<SchedulerCaller>().removeCaller(InviteTimer); }
    void dispose() override {
        _processor->dispose();
        BaseManager::dispose();
    }

private:
    void onInvited(const GCTeamCopyNotify& invitation) {
        // Stored before the processor decides what to show, because a leader gets the countdown
        // without a question and it has to be closed for him too.
        _invitedTo = invitation.copyId;
        _processor->showTeamCopyNotify(invitation);
    }
    void onAnswered(const GCTeamCopyEchoNotify& answer) { _processor->showTeamCopyEchoNotify(answer); }
    void onCopyData(const GCUpdateCopyDataNotify&) { _processor->updataCopyData(); }
    // The countdown would lie over the copy, and the hall as well.
    void onEntered() {
        // Entering some other world leaves the invitation alone. The test for 0 comes first, so
        // that a copy id of 0 can't pass for an invited one.
        if (!_invitedTo || the<RoleManager>().getCopyId() != _invitedTo) return;
        _invitedTo = 0;
        _processor->endInvitation();
        CopyHall::close();
    }

    // Built without a callback, since only the invitation and copy data methods are called on it
    // here.
    Ref<WerewolfKillProcessor> _processor = new WerewolfKillProcessor;
    int _invitedTo = 0; // copy
};
ZK_MANAGER(WerewolfKillInvitations)

} // namespace
} // namespace zk
