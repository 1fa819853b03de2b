/*
 * Runs the window where a player signs up for the peak battle, gathers a team and enters. Loading
 * builds the panel, ties its callbacks to methods here, draws what PeakBattleManager already holds
 * and then asks the server for fresh data. Most message handlers ignore the message's content and
 * redraw from the manager's data, so that data must be up to date when they run. updateEnterBtn
 * turns the phase into a button and a countdown, and onSecUpdate keeps the countdown running. Taps
 * mostly end in a request, and the window changes when the answer arrives.
 */
#include "base/Format.h"
#include "base/Numbers.h"
#include "core/Date.h"
#include "core/DateUtil.h"
#include "core/HeartBeat.h"
#include "core/Language.h"
#include "core/Notices.h"
#include "core/RedPointManager.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "core/TriggerManager.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/common/item/MoneyBar.h"
#include "module/common/window/FullScreenModule.h"
#include "module/manager/AlertManager.h"
#include "module/modules/CopyModule/PeakBattleModule/PeakBattlePanel.h"
#include "module/util/GameUtil.h"
#include "protocol/GameEnum.h"
#include "state/battle/PeakBattleManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/growth/ChangeBodyManager.h"
#include "state/player/RoleManager.h"
#include "tables/Battle.h"
#include "tables/Role.h"

#include <algorithm>

namespace zk {

ZK_SPENDS(CGCross3v3SignUpReq, GCCross3v3SignUpRsp)

namespace {

// The second trigger is added and removed under this name, so both calls must use the same one.
constexpr std::string_view Trigger = "peak_battle_module_update";
constexpr std::string_view EnterBattle = "word/dianfengduijue_zi_jinruzhanchang.png";
constexpr int SegmentReward = 99, Owner = 1; // a red dot; the flag of who owns a team
constexpr int TeamSize = 3;

// Signs up for the peak battle, forms a team of three and leads into the battle.
class PeakBattleModule : public FullScreenModule {
protected:
    std::string_view titleName() const override { return "word/dianfengduijue_zi_dianfengzhizhan.png"; }
    void build() override {
        FullScreenModule::build();
        _fullScreenBg->picture("image/kuafugongchengzhan_beijing.png")->fillScreen();
    }
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    using Manager = PeakBattleManager;
    static Manager& battle() { return the<Manager>(); }
    // A reference into the manager, not a copy: what onTimes writes here is what the other methods
    // read later.
    static Manager::Data& data() { return battle().getBattleData(); }
    static PlayerId ownId() { return the<RoleManager>().getPlayerId(); }
    static std::string headOf(int awakeId) { return rowOrNone<AwakeConfig>(awakeId).heroHeadImg; }
    // A score without a segment gives an empty row instead of null, so callers can read icon and
    // name directly. The row is static because a reference to it is returned.
    static const PeakSegmentConfig& segmentOf(int score) {
        static const PeakSegmentConfig none{};
        const PeakSegmentConfig* segment = battle().getSegment(score);
        return segment ? *segment : none;
    }
    void setTitle() {
        // Until a season is known the title is left as it is.
        if (data().season) _panel->setTitle(L("peakbattle_saijibiaoti", data().season)); // the server tells it
    }

    // ---- the way into the battle
    void updateEnterBtn();
    // The time is an end in server time, not a length; onSecUpdate subtracts the present from it.
    void count(std::string_view name, std::int64_t until) { _leftTimeMap[std::string(name)] = until; }
    void onSecUpdate(std::int64_t now);
    static std::string nextStart();
    void onEnterCallback();
    void onUseChangeBody(int awakeId);
    void buyEntry(int awakeId);

    // ---- people
    static std::vector<PeakInviteRow> initPlayerList(const PeakPlayerMap& players);
    void updateLists();
    void updateTeam();
    void onInviteCallback(const PlayerId& playerId);
    void onKickCallback(const PlayerId& playerId);
    static std::vector<PeakForm> getChangeBodyInfo();

    // ---- what the server says
    void onState(const GCCross3v3StateRsp&) { updateEnterBtn(), updateLists(); }
    void onBattleStart(const GCCross3v3BattleStartNotify&) { updateEnterBtn(); }
    // The button needs no call of its own, since updateTeam ends with updateEnterBtn.
    void onSignUpData(const GCGetCross3v3SignUpDataRsp&) { updateLists(), updateTeam(), setTitle(); }
    // Serves signing up, joining, kicking and leaving alike, because the team is redrawn from the
    // manager's data whoever came or went.
    template <class Message> void onTeam(const Message&) { updateTeam(); }
    void onPlayer(const GCCross3v3UpdatePlayerNotify& change);
    void onMorePlayers(const GCCross3v3AddPlayerListNotify& more);
    void onForm(const GCCross3v3ChangeAwakeNofity& change);
    void onTimes(const GCCross3V3CopyTimesRsp& times);
    // The id can be ignored, as SegmentReward is the one red dot this module listens to.
    void onRed(int, bool state) { _panel->showSegRewardRed(state); }

    // Made anew by each doLoad and disposed by doUnLoad; the handlers use it without a check.
    Ref<PeakBattlePanel> _panel;
    std::map<std::string, std::int64_t> _leftTimeMap; // until when, by the countdown's name
    // Filled by updateTeam in the order shown on screen, so that onForm can turn a player into a
    // place.
    std::vector<PlayerId> _team;                      // by place
};

// The same list serves for adding and removing, so a handler entered here is covered both ways.
void PeakBattleModule::registerAll(bool isRegister) {
    FullScreenModule::registerAll(isRegister);
    registerCmd(&PeakBattleModule::onState, isRegister);
    registerCmd(&PeakBattleModule::onBattleStart, isRegister);
    registerCmd(&PeakBattleModule::onSignUpData, isRegister);
    registerCmd(&PeakBattleModule::onTeam<GCCross3v3SignUpRsp>, isRegister);
    registerCmd(&PeakBattleModule::onTeam<GCCross3v3JoinNotify>, isRegister);
    registerCmd(&PeakBattleModule::onTeam<GCCross3v3KickNotify>, isRegister);
    registerCmd(&PeakBattleModule::onTeam<GCCross3v3ExitNotify>, isRegister);
    registerCmd(&PeakBattleModule::onPlayer, isRegister);
    registerCmd(&PeakBattleModule::onMorePlayers, isRegister);
    registerCmd(&PeakBattleModule::onForm, isRegister);
    registerCmd(&PeakBattleModule::onTimes, isRegister);
}

void PeakBattleModule::doLoad(const Data& loadData) {
    FullScreenModule::doLoad(loadData);
    updateMoney(_root.get());
    _panel = new PeakBattlePanel;
    _panel->init(_root.get());
    // The lambda keeps the module's name as a view, so it must be given text that outlives the
    // panel, such as the literals below.
    auto opens = [this](std::string_view callback, std::string_view module) {
        _panel->setCallback(callback, {this, [module](const Data&) { the<ModuleManager>().open(module); }});
    };
    opens("SegReward", "PeakBattleSegReward");
    opens("RewardShow", "PeakBattleReward");
    opens("SegShop", "PeakBattlePhase");
    opens("Rank", "PeakBattleRank");
    _panel->setCallback("Rule", {this, [](const Data&) {
                                     the<ModuleManager>().open(CopyRuleData{.title = L("peakbattle_shuomingbiaoti"),
                                                                            .rule = L("peakbattle_showmingneirong")});
                                 }});
    _panel->setCallback("Enter", {this, [this](const Data&) { onEnterCallback(); }});
    // The type taken out must be the one the panel puts in: a PlayerId for inviting and kicking,
    // an int for a form.
    _panel->setCallback("Invite", {this, [this](const Data& id) { onInviteCallback(id.as<PlayerId>()); }});
    _panel->setCallback("Kick", {this, [this](const Data& id) { onKickCallback(id.as<PlayerId>()); }});
    _panel->setCallback("ChangeBody", {this, [this](const Data& id) { onUseChangeBody(id.as<int>()); }});
    _panel->setForms(getChangeBodyInfo())->selectPlayerList("GangList");
    // Shows what is already known, so the window has content before the two requests below are
    // answered.
    setTitle();
    updateLists();
    updateTeam();
    the<TriggerManager>().addSecTrigger(Trigger, {this, &PeakBattleModule::onSecUpdate});
    request(CGGetCross3v3SignUpDataReq{});
    request(CGGetCross3v3PlayerDataReq{});
    // Comes after the panel is made, because onRed writes to it.
    the<RedPointManager>().addRedListTrigger({SegmentReward}, this, {this, &PeakBattleModule::onRed});
}

void PeakBattleModule::doUnLoad(const Data& loadData) {
    // Both triggers call into the panel, so they are taken off before it is disposed.
    the<RedPointManager>().delRedListTrigger({SegmentReward}, this);
    the<TriggerManager>().delSecTrigger(Trigger);
    _leftTimeMap.clear();
    _panel->dispose();
    FullScreenModule::doUnLoad(loadData);
}

// ---- the way into the battle

void PeakBattleModule::updateEnterBtn() {
    // Starts from nothing, so no countdown, text or button of an earlier phase survives. The
    // branches below then start at most one countdown.
    _leftTimeMap.clear();
    _panel->setLeftTime("")->setEndTime("")->delEnterBtn();
    const Manager::Data& now = data();
    bool isSignUp = now.state == PeakBattleState::SignUp;
    _panel->updateChangeBodyBtn(isSignUp && now.isApply);
    if (isSignUp) {
        if (!now.isApply) {
            count("ApplyTime", now.endTime);
            // Signing up goes by way of the form panel: this button opens it, and the form chosen
            // there is sent with the request.
            _panel->setEnterBtn("word/kuafugongchengzhan_zi_woyaobaoming.png", false);
        } else if (now.playerCount() < 2) {
            // Alone in the team there is a countdown but no button to leave; from two players on
            // the button appears and the countdown moves to the other text.
            count("StartTime1", now.endTime);
        } else {
            count("StartTime2", now.endTime);
            _panel->setEnterBtn("word/dianfengduijue_zi_tuichuzhengrong.png", false);
        }
        // The answer comes to onTimes, which fills in the entries left. It is asked for again
        // whenever this phase is redrawn.
        request(CGCross3V3CopyTimesReq{});
    } else if (now.state == PeakBattleState::Matching) {
        // While opponents are sought there is nothing to press, so just the countdown is shown.
        count("MatchTime", now.endTime);
    } else if (now.state == PeakBattleState::Over || now.isOver) {
        // Tested before the branch for entering: a player whose own battle is over must not get
        // the enter button while the phase still runs.
        _panel->setLeftTime(nextStart());
    } else if (now.isApply && now.matchSuccess) {
        // A value above zero is the time from which he may enter. The button is shown meanwhile
        // with its flag set, and onSecUpdate clears the flag when the time comes.
        std::int64_t next = battle().getNextEnterTime();
        if (next > 0) count("NextEnterTime", next);
        _panel->setEnterBtn(EnterBattle, next > 0);
    } else {
        _panel->setLeftTime(L("peakbattle_huodongzhandouzhong"))->setEndTime(nextStart()); // he may join that one
    }
    if (!isSignUp) _panel->setLeftEnterCount("");
    // Draws the new countdown at once instead of leaving the text empty until the next second. An
    // end that has already passed is cleared here as well.
    onSecUpdate(the<SchedulerCaller>().getServerTime());
}

void PeakBattleModule::onSecUpdate(std::int64_t now) {
    // Ties a countdown's name to its text, to the panel method that shows it and to the way its
    // time is written.
    struct Line {
        std::string_view name, text;
        PeakBattlePanel* (PeakBattlePanel::*show)(std::string_view);
        bool isClock = false;
    };
    // The names must match those given to count() in updateEnterBtn; one without a row here would
    // never be shown.
    constexpr Line Lines[] = {{"ApplyTime", "peakbattle_baomingjieshu", &PeakBattlePanel::setEndTime, true},
                              {"StartTime1", "peakbattle_kaishiduizhan", &PeakBattlePanel::setLeftTime},
                              {"StartTime2", "peakbattle_kaishiduizhan", &PeakBattlePanel::setEndTime},
                              {"MatchTime", "peakbattle_pipeiduishouzhong", &PeakBattlePanel::setLeftTime},
                              {"NextEnterTime", "peakbattle_kejinru", &PeakBattlePanel::setEndTime}};
    for (const Line& line : Lines) {
        auto running = _leftTimeMap.find(std::string(line.name));
        if (running == _leftTimeMap.end()) continue;
        // With an end of 1000 and a present of 990 there are 10 left. At 0 the countdown is over
        // and falls through to the clearing below.
        if (double left = double(running->second) - double(now); left > 0) {
            std::string time = line.isClock ? DateUtil::getTimeStr3(left) : DateUtil::getTimeStr4(left).value_or("");
            (_panel.get()->*line.show)(L(line.text, time));
            continue;
        }
        (_panel.get()->*line.show)("");
        // The loop runs over Lines and not over the map, so erasing does not disturb it. Without
        // the entry the text is not cleared again each second.
        _leftTimeMap.erase(running);
        // The wait is over without any word from the server, so the button is set again here with
        // its flag off.
        if (line.name == "NextEnterTime") _panel->setEnterBtn(EnterBattle, false);
    }
}

// It is when the server says, or as the table tells: a start still counts in its own minute, and after the last one of
// today the first one of tomorrow follows.
std::string PeakBattleModule::nextStart() {
    auto tell = [](int hour, int minute) {
        return L("peakbattle_kaishixiayichang", format("%02d:%02d", hour, minute));
    };
    bool isTold = data().endTime > the<SchedulerCaller>().getServerTime(); // when the phase ends
    // Between battles the end of the phase is itself the next start, so the table is not needed.
    if (data().state == PeakBattleState::Over && isTold) {
        Date start(data().endTime);
        return tell(start.getHour(), start.getMinute());
    }
    const auto& days = battle().getBattleCfg().actTime;
    using Starts = std::vector<PeakBattleConfig::StartTime>;
    // A weekday without its own entry takes the one under 1, and without that there are no starts.
    // This also serves the + 1 below when it runs past the last weekday in the table.
    auto startsOf = [&](int weekday) {
        auto day = days.find(weekday);
        if (day == days.end()) day = days.find(1);
        return day == days.end() ? Starts() : day->second;
    };
    // During another phase the search begins at its end, not now: if it ends at 20:30 and starts
    // are at 20:00 and 21:00, the answer is 21:00.
    Date now = isTold ? Date(data().endTime) : Date();
    // Pairs compare the hour first and then the minute, so 20:15 comes after 19:50.
    auto minuteOf = [](const PeakBattleConfig::StartTime& start) { return std::pair(start.hour, start.minute); };
    Starts today = startsOf(now.getWeekday()), tomorrow = startsOf(now.getWeekday() + 1);
    // Takes the first match, so a day's starts must be listed from early to late.
    auto next = std::ranges::find_if(
        today, [&](const auto& start) { return minuteOf(start) >= std::pair(now.getHour(), now.getMinute()); });
    // Must come before front(), which may not be called on an empty list.
    if (next == today.end() && tomorrow.empty()) return "";
    const auto& start = next == today.end() ? tomorrow.front() : *next;
    return tell(start.hour, start.minute);
}

void PeakBattleModule::onEnterCallback() {
    // One button, whose meaning depends on the phase: it leaves the team or opens the form panel
    // during sign-up and enters during the battle. In other phases a tap does nothing.
    const Manager::Data& now = data();
    if (now.state == PeakBattleState::SignUp) {
        if (now.isApply) request(CGCross3v3ExitReq{ownId()});
        else _panel->showChangeBodyPanel();
    } else if (now.state == PeakBattleState::Battle) {
        if (!now.matchSuccess) return tellKey("peakbattle_pipeishibai");
        // The wait is checked again at the tap, so a tap that comes too early gets the remaining
        // time as a message.
        if (std::int64_t next = battle().getNextEnterTime(); next > 0)
            return tellKey("peakbattle_kejinru",
                           DateUtil::getTimeStr4(double(next - the<SchedulerCaller>().getServerTime())).value_or(""));
        // A refusal leaves this window open; it closes after the event for entering has been sent.
        if (!the<CopySceneManager>().checkToSceneAndShowReason(ENUM::COPY_ID::PEAKBATTLE)) return;
        the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD,
                                          EnterWorldEvent{.worldId = ENUM::COPY_ID::PEAKBATTLE});
        closeSelf();
    }
}

void PeakBattleModule::onUseChangeBody(int awakeId) {
    const Manager::Data& now = data();
    // The order matters: one who has signed up just changes his form and spends no entry, a left
    // entry is used before one is offered for sale, and the message comes when neither is left.
    if (now.isApply) request(CGCross3v3ChangeAwakeReq{awakeId});
    else if (now.leftEnterCount > 0) request(CGCross3v3SignUpReq{0, awakeId});
    else if (now.leftBuyCount > 0) buyEntry(awakeId);
    else tellKey("peakbattle_cishubuzu");
}

void PeakBattleModule::buyEntry(int awakeId) {
    const PeakBattleConfig& cfg = battle().getBattleCfg();
    // Entries already bought choose the price: with 3 for sale and 2 left, 1 was bought, so the
    // price is buyMoney[1]. The max keeps a negative difference from becoming a huge index.
    auto bought = std::size_t(std::max(0, cfg.buyTimes - data().leftBuyCount));
    std::int64_t price = bought < cfg.buyMoney.size() ? cfg.buyMoney[bought].amount : 0;
    the<AlertManager>().showAlert({.alertType = "peak_battle_buy_enter_count",
                                   .content = L("peakbattle_goumaicishu", price),
                                   .finishHandler = {this,
                                                     [this, awakeId](AlertMode answer) {
                                                         // Any answer but YES sends nothing. The 1 marks a
                                                         // bought entry, where onUseChangeBody sends 0 for
                                                         // one he already has.
                                                         if (answer == AlertMode::YES)
                                                             request(CGCross3v3SignUpReq{1, awakeId});
                                                     }},
                                   .yesLabel = L("peakbattle_goumai"),
                                   .noLabel = L("moneyTree_quxiao")});
}

void PeakBattleModule::onTimes(const GCCross3V3CopyTimesRsp& times) {
    const PeakBattleConfig& cfg = battle().getBattleCfg();
    // What the table grants, less those used, plus those bought: 3 granted, 2 used and 1 bought
    // leave 2. The counts are kept in every phase, since onUseChangeBody and buyEntry read them,
    // but shown during sign-up alone.
    data().leftEnterCount = addClamped(subClamped(cfg.copyTimes, times.cross3v3CopyTimes), times.cross3v3CopyBuyTimes);
    data().leftBuyCount = subClamped(cfg.buyTimes, times.cross3v3CopyBuyTimes);
    bool isSignUp = data().state == PeakBattleState::SignUp;
    _panel->setLeftEnterCount(isSignUp ? L("peakbattle_shengyuceshu", data().leftEnterCount) : "");
}

// ---- people

std::vector<PeakInviteRow> PeakBattleModule::initPlayerList(const PeakPlayerMap& players) {
    enum { Matched = 2, Offline = 3 };
    const Manager::Data& now = data();
    // A text for the whole phase. Once the battle runs or is over it replaces what a single
    // player's flag would say.
    std::string all;
    if (now.state == PeakBattleState::Over) all = L("peakbattle_yijieshu");
    if (now.state == PeakBattleState::Battle)
        all = L(now.isOver ? "peakbattle_yijieshu" : "peakbattle_zhengzaizhandouzhong");
    std::vector<PeakInviteRow> rows;
    for (const auto& [id, player] : players) {
        const PeakSegmentConfig& segment = segmentOf(player.score);
        std::string own = player.leaderFlag == Matched   ? L("peakbattle_pipeizhong")
                          : player.leaderFlag == Offline ? L("peakbattle_lixian")
                                                         : "";
        rows.push_back({.playerId = player.playerId,
                        .roleName = player.roleName,
                        .segIcon = segment.icon2,
                        .segName = segment.name,
                        .stateTxt = all.empty() ? own : all,
                        .state = player.leaderFlag,
                        .careerImg = headOf(player.awakeId),
                        .btnGray = now.state != PeakBattleState::SignUp});
    }
    // Lower flags come first, so those being matched and those offline sink to the end. Equal
    // flags keep the order of the map, so rows do not jump between redraws.
    std::ranges::stable_sort(rows, {}, &PeakInviteRow::state);
    return rows;
}

void PeakBattleModule::updateLists() {
    _panel->setRows("GangList", initPlayerList(data().gangMap));
    _panel->setRows("FriendList", initPlayerList(data().friendMap));
}

void PeakBattleModule::updateTeam() {
    std::vector<PeakPlayer> team;
    for (const auto& [id, player] : data().playerMap) team.push_back(player);
    // The owner's flag is 1, so the descending order puts him ahead of members with 0; equal flags
    // keep the map's order.
    std::ranges::stable_sort(team, std::greater(), &PeakPlayer::leaderFlag);
    _team.clear();
    // Goes through all three places even when the team is smaller, so the place of one who left is
    // overwritten with the free look.
    for (std::size_t i = 0; i < TeamSize; ++i) {
        std::string nobody = L("copySingleNoThisTime");
        // A free place carries the player's own id, which onKickCallback ignores, so pressing its
        // button does nothing.
        PeakTeamer place{.playerId = ownId(),
                         .careerIcon = "image/juexing_weizhi.png",
                         .roleName = nobody,
                         .opIcon = "image/dianfengduijue_siwang.png",
                         .opTxt = nobody,
                         .segTxt = std::vector<TextRun>()};
        if (i < team.size()) {
            const PeakPlayer& player = team[i];
            const PeakSegmentConfig& segment = segmentOf(player.score);
            bool isOwner = player.leaderFlag == Owner;
            _team.push_back(player.playerId);
            place = {.playerId = player.playerId,
                     .careerIcon = headOf(player.awakeId),
                     .roleName = player.roleName,
                     .opIcon = isOwner ? "image/dianfengduijue_fangzhu.png" : "image/dianfengduijue_tichu.png",
                     .opTxt = L(isOwner ? "peakbattle_fangzhu" : "teamLeaderDelete"),
                     .segTxt = std::vector<TextRun>{
                         {.picture = segment.icon2},
                         {.text = segment.name, .size = 20, .color = GameUtil::parseColor3b(segment.nameColor)}}};
        }
        _panel->setTeamerInfo(int(i) + 1, place);
    }
    // The team's size and whether he has signed up decide button and countdown, so they are
    // redrawn with the team.
    updateEnterBtn();
    // Before he has joined a team he is not in the map, and the form in use is left as it is.
    if (auto own = data().playerMap.find(ownId()); own != data().playerMap.end())
        _panel->setUseAwakeId(own->second.awakeId);
}

void PeakBattleModule::onPlayer(const GCCross3v3UpdatePlayerNotify& change) {
    // Someone can be both in the gang and a friend, so these are two separate checks; a list
    // without him is not redrawn.
    if (data().gangMap.contains(change.playerId)) _panel->setRows("GangList", initPlayerList(data().gangMap));
    if (data().friendMap.contains(change.playerId)) _panel->setRows("FriendList", initPlayerList(data().friendMap));
}
void PeakBattleModule::onMorePlayers(const GCCross3v3AddPlayerListNotify& more) {
    if (more.where == 1) _panel->setRows("GangList", initPlayerList(data().gangMap));
    else _panel->setRows("FriendList", initPlayerList(data().friendMap));
}

void PeakBattleModule::onForm(const GCCross3v3ChangeAwakeNofity& change) {
    // The message may concern someone who is not on screen, and then nothing changes. Index 1 in
    // _team is place 2, since places count from 1.
    auto place = std::ranges::find(_team, change.playerId);
    if (place == _team.end()) return;
    _panel->setTeamerInfo(int(place - _team.begin()) + 1, {.careerIcon = headOf(change.awakeId)});
    if (change.playerId == ownId()) _panel->setUseAwakeId(change.awakeId);
}

void PeakBattleModule::onInviteCallback(const PlayerId& playerId) {
    constexpr double Pause = 5;
    // These checks come before the request so that an invitation not sent neither claims to be
    // sent nor starts the pause for that player.
    if (battle().isCdTiming(playerId)) return tellKey("peakbattle_yaoqinglengquezhong");
    if (data().state != PeakBattleState::SignUp) return;
    if (!data().isApply) return tellKey("peakbattle_xianbaoming");
    if (the<HeartBeat>().refuses()) return;
    request(CGCross3v3InviteReq{playerId});
    tellKey("peakbattle_yaoqingyifasong");
    battle().addCdTime(playerId, Pause);
}

void PeakBattleModule::onKickCallback(const PlayerId& playerId) {
    if (playerId == ownId()) return; // his own place, and those that are free
    auto own = data().playerMap.find(ownId());
    // A player without a team gets the same answer as a member who is not the owner.
    if (own == data().playerMap.end() || own->second.leaderFlag != Owner)
        return tellKey("peakbattle_fangzhucainengtiren");
    request(CGCross3v3KickReq{playerId});
}

std::vector<PeakForm> PeakBattleModule::getChangeBodyInfo() {
    std::vector<GrowthAwake> owned = the<ChangeBodyManager>().getAwakeData();
    // Highest first, by level and then by sublevel: 5-1 comes before 4-9.
    std::ranges::stable_sort(owned, std::greater(),
                             [](const GrowthAwake& form) { return std::pair(form.level, form.subLevel); });
    std::vector<PeakForm> forms;
    for (const GrowthAwake& form : owned)
        if (const AwakeConfig* cfg = require<AwakeConfig>().find(form.awakeId))
            forms.push_back(
                {form.awakeId, cfg->heroNameImg, cfg->heroHeadImg, L("peakbattle_jieji", form.level, form.subLevel)});
    return forms;
}

} // namespace
ZK_MODULE(PeakBattleModule)
} // namespace zk
