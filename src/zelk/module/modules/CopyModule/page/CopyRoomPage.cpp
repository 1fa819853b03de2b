/*
 * Runs the half of a team copy page that lists rooms or team mates and offers what can be done
 * about them. Room messages are filtered by copy and lead to updateInfo, which by default reads
 * the room from CopyTeamManager or asks for the list of rooms. The result becomes a vector of rows
 * for the panel and a mode for the two boxes and two buttons. These controls are shared by all
 * modes: updateOption renames them, and onEnterCopy acts on the name a control has when it is
 * tapped. Derived pages choose the copy and build the left half.
 */
#include "module/modules/CopyModule/page/CopyRoomPage.h"

#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "engine/CheckBox.h"
#include "engine/Clip.h"
#include "engine/ListView.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/UIUtilWidgets.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/page/HallPages.h"
#include "module/modules/CopyModule/ui/RewardBox.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyTeamManager.h"
#include "state/player/RoleManager.h"

#include <utility>

namespace zk {
namespace {

using namespace Palette;

constexpr std::string_view CloseTimer = "copy_team_module_delay_close";
constexpr int JoinsAfter = 10; // seconds
constexpr std::size_t Seats = CopyTeamManager::Seats;
constexpr std::string_view Paper = "#common2plist/tongyong_toudi1.png",
                           Card = "#common2plist/tongyong_wenzidikuang.png";
constexpr std::string_view Off = "#common2plist/tongyong_gouxuankuang.png", On = "#common2plist/tongyong_gouxuan.png";
constexpr float BoxY = -98;
constexpr Size PanelRow{394, 89}, Panel{394, 276}, ButtonSize{170, 58};

} // namespace

void CopyRoomPage::registerAll(bool isRegister) {
    registerCmd(&CopyRoomPage::onRoomList, isRegister);
    registerCmd(&CopyRoomPage::onJoin, isRegister);
    registerCmd(&CopyRoomPage::onInviteList, isRegister);
    registerCmd(&CopyRoomPage::onRoom, isRegister);
    // Exit, kick and ready messages differ in type only; onChange takes the copy id from each and
    // has the room read again.
    registerCmd(&CopyRoomPage::onChange<GCCopyRoomExitNotify>, isRegister);
    registerCmd(&CopyRoomPage::onChange<GCCopyRoomKickNotify>, isRegister);
    registerCmd(&CopyRoomPage::onChange<GCCopyRoomReadyNotify>, isRegister);
}

void CopyRoomPage::load(const Data& loadData) {
    BasePage::load(loadData);
    // A first load that is refused builds nothing, so _panel and the boxes are still null. The
    // message handlers therefore test _isRefused before they draw.
    _isRefused = !the<CopyManager>().canJoinTeamCopy();
    if (_isRefused) {
        the<TipsWordManager>().showKey("copy_tips_dangqianchangjingbunengzudui");
        // The closing is left to the scheduler, so load isn't still running on this page when the
        // hall goes.
        the<SchedulerCaller>().addCaller(CloseTimer, {this, [] { CopyHall::close(); }}, 1, 0);
        return;
    }
    if (_root->children().empty()) {
        addRoomPanel();
        addControls();
        addCopies();
    }
    const CopyData& asked = loadData.as<CopyData>();
    // Has to be set before begin, which may lead to a list of rooms, and the first such list uses
    // it up.
    _quickJoin = asked.quickJoin;
    begin(asked, !loadData.empty());
    // The manager writes its delay into the same label that counts down to joining. updateOption
    // stops that countdown at each change of mode.
    the<CopyTeamManager>().setUpdateDelayTimeToPage(
        {this, [this](const std::string& text) { _countdown->text(text); }});
}

void CopyRoomPage::unload() {
    if (isLoaded()) {
        // The manager holds a callback into this page's label, so it is taken back here along with
        // both timers. Otherwise they would go on working on a page that is no longer shown.
        the<CopyTeamManager>().setUpdateDelayTimeToPage();
        the<SchedulerCaller>().removeCaller(CloseTimer);
        stopCountdown();
    }
    BasePage::unload();
}

// ---- building

void CopyRoomPage::addRoomPanel() {
    // The half spans 116 to 530, so its middle is 323. The paper is centred on 0 and 2 * 248 high,
    // which puts its upper edge at Top.
    constexpr float Middle = PanelX + PanelWidth / 2;
    _root->add<Sprite9>(Paper, Size{PanelWidth, 2 * Top})->pos(Middle, 0);
    _name = _root->add<Label>("", 20.f, COLOR_NEW_6)->pos(Middle, Top - 26);
    _root->add<Button>(UIUtil::HELP)
        ->name("rule")
        ->size(36, 36)
        ->pos(PanelX + PanelWidth - 28, Top - 26)
        ->onTap({this, [] {
                     the<ModuleManager>().openOrTell(
                         CopyRuleData{.title = L("rule_team_title"), .rule = L("rule_team_content")});
                 }});
    // Three rows fit without scrolling: 3 * 89 and two gaps of 4 make 275 of the 276 in height.
    _panel = _root->add<ListView>(Panel, PanelRow.height)->gap(4)->anchor(.5f, 1)->pos(Middle, Top - 50);
    // Both callbacks read _rows when the list asks, so the vector can be replaced without setting
    // them again.
    _panel->rows({this, [this] { return int(_rows.size()); }}, {this, &CopyRoomPage::fillRow});
    _nobody = _root->add<Label>(L("copy_new_dangqianmeiduiwu"), 18.f, COLOR_NEW_5)->pos(Middle, Top - 190);
}

void CopyRoomPage::addControls() {
    constexpr float Left = PanelX + 16, Middle = PanelX + PanelWidth / 2, ButtonY = -154;
    auto addBox = [&](float x) {
        auto* box = _root->add<CheckBox>(Off, On, L("copy_new_zidongjiaruduiwu"), 18.f)->labelColor(COLOR_NEW_5);
        // Setting a box from code also gets here, and _isSetting tells that from a tap. The name
        // is read at the time of the tap, since the second box is AutoReady in one mode and
        // AutoStart in another.
        box->anchor(0, .5f)->pos(x, BoxY)->onChange({this, [this](bool isOn, CheckBox* target) {
                                                         if (!_isSetting) onEnterCopy(target->name(), isOn);
                                                     }});
        return box;
    };
    _first = addBox(Left);
    _second = addBox(Middle + 48);
    _countdown = _root->add<Label>("", 18.f, COLOR_Q_3)->anchor(0, .5f);
    auto addButton = [&](const ButtonImages& images, std::string_view label, float x) {
        auto* button = _root->add<Button>(images, label)->size(ButtonSize)->pos(x, ButtonY);
        // One handler serves both buttons for good; giving a button another name in updateOption
        // is enough to change what it does.
        return button->onTap({this, [this](Button* target) { onEnterCopy(target->name()); }});
    };
    _green = addButton(UIUtil::GREEN, "开始战斗", Middle - 96);
    _yellow = addButton(UIUtil::YELLOW_FLOWER, "快速加入", Middle + 96);
}

// ---- who is there

void CopyRoomPage::updateRoom() {
    // A room of another copy is left before the list is asked for, as this page can show only the
    // copy that is chosen. The mode stays as it was until the list arrives in onRoomList.
    const CopyRoomData* room = the<CopyTeamManager>().getRoomData();
    if (room && room->copyId == getCopyId()) {
        resetShowList(*room);
        return updateOption(the<CopyTeamManager>().isCaptain() ? Mode::Captain : Mode::Member);
    }
    if (room) request(CGCopyRoomExitReq{});
    request(CGCopyRoomListReq{getCopyId()});
}

void CopyRoomPage::resetShowList(const CopyRoomData& room) {
    bool isCaptain = the<CopyTeamManager>().isCaptain();
    std::vector<Row> rows;
    for (const CopyRoomMember& member : room.memberList) {
        bool isLeader = member.playerId == room.captainId;
        rows.push_back({.playerId = member.playerId,
                        .career = member.career,
                        .name = shownName(member.playerId, member.playerName),
                        .caption = L("arena_zhanli"),
                        .value = GameUtil::getNumShow(double(member.power)),
                        .isReady = member.state > 0,
                        .mark = isLeader ? "word/fubendating_dui.png" : ""});
        // Only the captain gets buttons to remove members, and none on his own row. For everyone
        // else the rows are without action.
        if (!isCaptain || isLeader) continue;
        rows.back().action = "copy_new_tichu";
        // The id is copied into the action, because the member belongs to the manager's room data,
        // which may change before the tap.
        rows.back().act = [this, id = member.playerId] { request(CGCopyRoomKickReq{id}); };
    }
    // One row without a player is added for the captain while a seat is free, however many are.
    // Its empty playerId makes fillRow draw the wide button.
    if (isCaptain && rows.size() < Seats)
        rows.push_back({.action = "copy_new_yaoqingduiyou", .act = [this] { invite(); }});
    showRows(std::move(rows));
}

void CopyRoomPage::resetShowList(const std::vector<CopyRoomRow>& rooms) {
    std::vector<Row> rows;
    for (const CopyRoomRow& room : rooms) {
        // A full room keeps its row but gets a picture in place of the button, so there is nothing
        // to tap.
        bool isFull = room.count >= int(Seats);
        rows.push_back({.playerId = room.captainId,
                        .career = room.captainCareer,
                        .name = shownName(room.captainId, room.captainName),
                        .caption = L("copy_new_duiwurenshu"),
                        .value = "(" + std::to_string(room.count) + "/" + std::to_string(Seats) + ")",
                        .mark = isFull ? "word/duorenfuben_manyuan.png" : ""});
        if (isFull) continue;
        rows.back().action = "GangListModule_jiaru2";
        // mayJoin is asked at the tap and not while the rows are built, so the answer is the one
        // that holds at that moment.
        rows.back().act = [this, id = room.roomId] {
            if (mayJoin()) join(id);
        };
    }
    showRows(std::move(rows));
}

void CopyRoomPage::showRows(std::vector<Row> rows) {
    // The rows must be in place before show, which makes the panel fetch them through fillRow.
    _rows = std::move(rows);
    _panel->show(getCopyId(), the<CopyTeamManager>().getRoomData() != nullptr);
    _nobody->visible(_rows.empty());
}

void CopyRoomPage::fillRow(ListRow& row) {
    constexpr float Radius = 37.5f, HeadX = 46, Middle = PanelRow.height / 2, TextX = 96, ActionX = PanelRow.width - 56;
    // List rows count from 1. The row node may have been used for another entry, so it is emptied
    // and built anew.
    const Row& shown = _rows[std::size_t(row.index()) - 1];
    row.removeChildren();
    row.add<Sprite9>(Card, PanelRow)->anchor(0, 0);
    // The action is copied into the button. The reference shown points into _rows, which showRows
    // replaces while buttons may still be there.
    auto act = [act = shown.act] { act(); };
    if (shown.playerId.empty())
        return void(row.add<Button>(UIUtil::YELLOW, L(shown.action), 20.f)
                        ->name("invite")
                        ->size(150, 50)
                        ->pos(PanelRow.width / 2, Middle)
                        ->onTap({this, act}));
    row.add<RoundPicture>(UIUtil::getPlayerHead(shown.playerId, false, shown.career), Radius)->pos(HeadX, Middle);
    row.add<Sprite>(UIUtil::getPictureFrame(shown.playerId, false, shown.career))->scale(.9f)->pos(HeadX, Middle);
    if (shown.isReady) row.add<Sprite>("word/duorenwfuben_zi_yizhunbei.png")->pos(HeadX, 20);
    // With a button at the right the name has to end before it: 96 + 190 is 286, and the button,
    // 84 wide around 338, begins at 296. Without one it may run to 376 of the 394.
    float room = shown.mark.empty() && shown.action.empty() ? 280 : 190;
    std::string name = GameUtil::getStringByWidth(shown.name, room, 20);
    row.add<Label>(name + (name == shown.name ? "" : "…"), 20.f, COLOR_NEW_6)->anchor(0, .5f)->pos(TextX, Middle + 16);
    auto* caption = row.add<Label>(shown.caption, 18.f, COLOR_NEW_5)->anchor(0, .5f)->pos(TextX, Middle - 16);
    // The value follows the measured width of the caption, since the caption differs between rooms
    // and members and with the language.
    row.add<Label>(shown.value, 18.f, COLOR_NEW_5)->anchor(0, .5f)->pos(TextX + caption->width() + 10, Middle - 16);
    if (!shown.action.empty())
        row.add<Button>(UIUtil::YELLOW, L(shown.action), 18.f)->size(84, 42)->pos(ActionX, Middle)->onTap({this, act});
    else if (!shown.mark.empty()) row.add<Sprite>(shown.mark)->pos(ActionX, Middle);
}

// ---- what he can do

void CopyRoomPage::setBox(CheckBox* box, std::string_view name, std::string_view textKey, bool isOn) {
    // Without the flag, selected would fire the change handler and the page would act as if the
    // player had tapped, for instance by sending that he is ready.
    _isSetting = true;
    box->name(name)->selected(isOn);
    box->label()->text(L(textKey));
    _isSetting = false;
}

void CopyRoomPage::updateOption(Mode mode) {
    // Each change of mode ends the countdown, so a player who has got into a room isn't sent to
    // another one by an old timer.
    stopCountdown();
    _first->visible(mode == Mode::List);
    _countdown->pos(PanelX + (mode == Mode::List ? 168 : 16), BoxY); // beside the first box, or in its place
    if (mode != Mode::List) _countdown->text("");
    auto set = [](Button* button, std::string_view name, std::string_view label) { button->name(name)->text(label); };
    // Puts leaving on the colour that the page wants and the other action on the button that is
    // left. If leavesOnGreen is true for a captain, green reads exit and yellow start.
    auto offer = [&](bool leavesOnGreen, std::string_view name, std::string_view label) {
        set(leavesOnGreen ? _green : _yellow, "exit", "退出队伍");
        set(leavesOnGreen ? _yellow : _green, name, label);
    };
    auto& team = the<CopyTeamManager>();
    if (mode == Mode::List) {
        _autoReady = true;
        setBox(_first, "QuickJoin", "copy_new_zidongjiaruduiwu", true);
        setBox(_second, "AutoReady", "copy_new_zidongzhunbei", true);
        set(_green, "create", "创建队伍");
        set(_yellow, "join", "快速加入");
        // The wish to join at once is used up here, so a later list starts the ordinary countdown
        // instead.
        if (std::exchange(_quickJoin, false)) onEnterCopy("join");
        else onAutoCreateClick(true);
    } else if (mode == Mode::Member) {
        bool isReady = team.getReadyState();
        setBox(_second, "AutoReady", "copy_new_zidongzhunbei", _autoReady);
        offer(_ways.memberLeavesOnGreen, isReady ? "cancel" : "ready", isReady ? "取消准备" : "准 备");
        // Runs only while he isn't ready, so the update that follows his getting ready doesn't
        // send it again.
        if (_autoReady && !isReady) onEnterCopy("AutoReady", true);
    } else {
        // Either source is enough to tick the box: the manager's state or the choice made on this
        // page. To switch it off, both have to be cleared, which is why the handlers set them
        // together.
        bool startsItself = team.getAutoStartState() || _autoReady;
        setBox(_second, "AutoStart", "copy_new_zidongkaishi", startsItself);
        team.setAutoStartState(startsItself); // as the box says
        offer(_ways.captainLeavesOnGreen, "start", "开始战斗");
    }
}

// The names are those given in updateOption and have to match them exactly; an unknown one only
// stops the countdown. Whatever is tapped, the player has taken over, so the timer goes first.
void CopyRoomPage::onEnterCopy(std::string_view name, bool isOn) {
    auto& team = the<CopyTeamManager>();
    stopCountdown();
    if (name == "create") {
        if (mayJoin()) openCreate();
    } else if (name == "join") {
        if (mayJoin()) join(0);
    } else if (name == "exit") {
        request(CGCopyRoomExitReq{});
    } else if (name == "ready") {
        team.readyStart();
    } else if (name == "start") {
        team.startCopyTeam();
    } else if (name == "cancel") {
        request(CGCopyRoomReadyReq{0});
        // The box has to be cleared too, or the next update in member mode would find it ticked
        // and make him ready again.
        changeAutoReadyBtn(false);
    } else if (name == "QuickJoin") {
        if (mayJoin()) onAutoCreateClick(isOn);
    } else if (name == "AutoReady") {
        _autoReady = isOn;
        team.setAutoStartState(isOn);
        // In the list of rooms there is nothing to be ready for, so the tick is only remembered
        // and updateOption uses it once he is a member.
        if (isOn && team.getRoomData() && !team.getReadyState()) team.readyStart();
    } else if (name == "AutoStart") {
        _autoReady = isOn; // or the next one who comes would tick it again
        team.setAutoStartState(isOn);
        if (isOn) team.startAuto();
    }
}

void CopyRoomPage::openCreate() {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // The dialog gets the tick as it stands now and hands a change back through
    // changeAutoReadyBtn. Without player data the power is 0.
    the<ModuleManager>().openOrTell(CopyTeamCreateData{.copyId = getCopyId(),
                                                       .power = human ? human->getPower() : 0,
                                                       .state = _autoReady,
                                                       .changeFunc = {this, &CopyRoomPage::changeAutoReadyBtn}});
}

// Changes the second box, whichever it is at the time, together with the two states behind it. It
// sends nothing, as the change handler is kept quiet.
void CopyRoomPage::changeAutoReadyBtn(bool to) {
    _isSetting = true;
    _second->selected(to);
    _isSetting = false;
    _autoReady = to;
    the<CopyTeamManager>().setAutoStartState(to);
}

// Room 0 stands for no particular one, as the quick join and the countdown use it; a row of the
// list passes its own id.
void CopyRoomPage::join(int roomId) { request(CGCopyRoomQuickJoinReq{roomId, getCopyId()}); }

void CopyRoomPage::invite() {
    const CopyRoomData* room = the<CopyTeamManager>().getRoomData();
    if (!room || the<ModuleManager>().isOpen(CopyTeamInviteData::key)) return;
    // Only asks; the dialog opens when the answer comes. The flag marks that answer as wanted by
    // this page.
    _isInviting = true;
    request(CGCopyRoomInviteListReq{room->copyId, room->limitPower});
}

// ---- joining by itself

void CopyRoomPage::onAutoCreateClick(bool isOn) {
    // The label goes back to 10 even when the box is unticked, but only a tick starts the timer.
    _joinsIn = JoinsAfter;
    _countdown->text(std::to_string(_joinsIn));
    if (isOn) the<SchedulerCaller>().addCaller(_ways.timer, {this, &CopyRoomPage::countDown}, JoinsAfter, 1);
}

void CopyRoomPage::countDown() {
    // Called once a second, it shows 9 after the first call and 0 after the tenth, and then joins.
    // The timer is removed before the request goes out.
    _countdown->text(std::to_string(--_joinsIn));
    if (_joinsIn > 0) return;
    stopCountdown();
    join(0);
}

void CopyRoomPage::stopCountdown() { the<SchedulerCaller>().removeCaller(_ways.timer); }

// ---- messages

void CopyRoomPage::onRoomList(const GCCopyRoomListRsp& answer) {
    // The player may have chosen another copy while the answer was under way; such a late list
    // must not replace the rows of the new one.
    if (_isRefused || !getCopyId() || answer.copyId != getCopyId()) return;
    resetShowList(answer.roomList);
    updateOption(Mode::List);
}

void CopyRoomPage::onRoomOf(int copyId) {
    // Of the message only the copy id is used. What is drawn comes from the manager's room, so the
    // manager has to know of the change by then.
    if (!_isRefused && getCopyId() && concerns(copyId)) updateInfo();
}

void CopyRoomPage::onJoin(const GCCopyRoomJoinNotify& notify) {
    // Tested here as well as in onRoomOf, so that joining a room that isn't this page's concern
    // leaves the invitation dialog open.
    if (!concerns(notify.copyId)) return;
    onRoomOf(notify.copyId);
    the<ModuleManager>().close(CopyTeamInviteData::key);
}

// The dialog asks for newer ones itself, and may be closed before they come.
void CopyRoomPage::onInviteList(const GCCopyRoomInviteListRsp& lists) {
    if (std::exchange(_isInviting, false)) the<ModuleManager>().openOrTell(CopyTeamInviteData{lists});
}

} // namespace zk
