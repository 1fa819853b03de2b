/*
 * Draws the window for inviting players and sends the requests behind its buttons. The lists come
 * in with the load data and are replaced whole by the server's answers; the chosen tab picks one
 * of them, and rows are drawn from that pick when the list asks for them. The module's name
 * decides between team and room, and with it which request goes out; for a room, the data is taken
 * from CopyTeamManager at the moment of the tap. The set of invited ids turns buttons grey and,
 * for a team, tells whether a newcomer closes the window.
 */
#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/choice/TabRow.h"
#include "module/common/window/Window.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Team.h"
#include "state/copy/CopyTeamManager.h"
#include "state/people/GangManager.h"

#include <set>

namespace zk {
namespace {

using namespace Palette;

constexpr std::string_view RestTimer = "copy_team_invite_cding";
constexpr double Rest = 5; // seconds between two refreshes
constexpr Size WindowSize{550, 500}, Tab{145, 46}, Head{515, 34}, List{515, 257}, Row{505, 60};
constexpr float HeadY = 112, ListY = -38;
constexpr Point TabsAt{-256, 158}, RefreshAt{-100, -204}, CallAt{100, -204};
// The heading and the rows both read these x positions, so a change here moves a column in both.
constexpr float Columns[] = {96, 226, 326, 440}; // name, level, power, what can be done
// A tab holds a pointer to a member, not to a list, so it reads whatever _lists holds at the
// moment.
constexpr struct {
    std::string_view name;
    std::vector<CopyRoomInvitee> GCCopyRoomInviteListRsp::*list;
} Tabs[] = {{"附近", &GCCopyRoomInviteListRsp::nearList},
            {"好友", &GCCopyRoomInviteListRsp::friendList},
            {"仙盟", &GCCopyRoomInviteListRsp::gangMemberList}};
// It has to stay last: a player without a gang gets no such tab, and the numbers of the tabs
// before it must still fit their places in Tabs.
constexpr auto* GangTab = &Tabs[2];

// Invites others into the room that the player sits in or, as "TeamsAddMembers", into his team of the open world.
class CopyTeamInviteModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&CopyTeamInviteModule::onList, isRegister);
        registerCmd(&CopyTeamInviteModule::onTeamGrows, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _lists = loadData.as<CopyTeamInviteData>();
        // The team's lists are asked for at once, without a copy or a power limit. Until onList
        // brings the answer, the window shows what came with the load data.
        if (isForTeam()) request(CGCopyRoomInviteListReq{});
        _invited.clear();
        // Unloading removes the timer that would clear this flag, so it has to be cleared here, or
        // refreshing could stay blocked after the window is opened again.
        _isResting = false;
        auto* window = _root->add<Window>(WindowSize, "邀请成员", WindowType::SecondLevel);
        window->onClose({this, &CopyTeamInviteModule::onClose});
        std::vector<std::string> names;
        for (const auto& tab : Tabs)
            if (&tab != GangTab || the<GangManager>().isGangMember()) names.emplace_back(tab.name);
        _tabs = window->add<TabRow>(names, Tab, Callback<void(int)>{this, &CopyTeamInviteModule::select})->pos(TabsAt);
        auto* head = window->add<Sprite9>("image/huoyuedu_taitou.png", Head)->pos(0, HeadY);
        int column = 0;
        for (std::string_view key : {"copy_new_mingcheng", "copy_new_dengji", "copy_new_zhanli", "copy_new_caozuo"})
            head->add<Label>(L(key), 18, COLOR_NEW_6)->pos(Columns[column++], Head.height / 2);
        _list = window->add<ListView>(List, Row.height)->anchor(.5f, .5f)->pos(0, ListY);
        _list->rows({this, [this] { return int(shown().size()); }}, {this, &CopyTeamInviteModule::fill});
        _nobody = window->add<Label>("现在没有可以邀请的人", 20, COLOR_NEW_5)->pos(0, ListY);
        window->add<Button>(UIUtil::BLUE, "刷新列表")
            ->size(150, 54)
            ->pos(RefreshAt)
            ->onTap({this, &CopyTeamInviteModule::refresh});
        window->add<Button>(UIUtil::YELLOW_FLOWER, "喊话邀请")
            ->size(150, 54)
            ->pos(CallAt)
            ->onTap({this, &CopyTeamInviteModule::callAll});
        // This comes after the list and the label are made, because selecting a tab goes on to
        // showList, which uses both.
        select(1);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &CopyTeamInviteModule::onClose});
    }
    void doUnLoad(const Data& loadData) override {
        the<SchedulerCaller>().removeCaller(RestTimer);
        UIModule::doUnLoad(loadData);
    }

private:
    bool isForTeam() const { return getModuleName() == "TeamsAddMembers"; }
    // Tabs count from 1, so tab 3 reads Tabs[2], the gang's list. A selection below 1 is read as
    // the first tab. The result refers into _lists and is meant for use at once, since onList
    // overwrites it.
    const std::vector<CopyRoomInvitee>& shown() const { return _lists.*Tabs[std::max(1, _tabs->selected()) - 1].list; }

    void select(int tab) {
        _tabs->select(tab);
        showList();
    }
    void showList() {
        _list->show(_tabs->selected());
        _nobody->visible(shown().empty());
    }

    // The row is emptied first because the same row can be filled again, as after an invitation.
    // Rows count from 1, so row 1 shows the player at index 0.
    void fill(ListRow& row) {
        const CopyRoomInvitee& player = shown()[std::size_t(row.index()) - 1];
        float middle = Row.height / 2;
        row.removeChildren();
        row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{Row.width, Row.height - 4})
            ->anchor(0, 0)
            ->pos(5, 2);
        // The name is cut to a width of 160 at font size 18, and the dots are added only if
        // something was really cut off.
        std::string name = GameUtil::getStringByWidth(player.playerName, 160, 18);
        row.add<Label>(name + (name == player.playerName ? "" : "…"), 18, COLOR_NEW_5)->pos(Columns[0], middle);
        row.add<Label>(std::to_string(player.state), 18, COLOR_NEW_5)->pos(Columns[1], middle);
        row.add<Label>(GameUtil::getNumShow(double(player.power)), 18, COLOR_NEW_5)->pos(Columns[2], middle);
        bool isInvited = _invited.contains(player.playerId);
        // The tap keeps a copy of the id, not the row's player, because a new answer may replace
        // the lists before the button is tapped.
        row.add<Button>(UIUtil::YELLOW, L(isInvited ? "friendnode_yiyaoqing" : "copy_new_yaoqing"), 18.f)
            ->greyLocks()
            ->grey(isInvited)
            ->pos(Columns[3], middle)
            ->onTap({this, [this, id = player.playerId] { invite(id); }});
    }

    // The player counts as invited as soon as the request is sent, without waiting for an answer.
    // With neither a team nor a room nothing is sent, and his button stays as it was.
    void invite(const PlayerId& playerId) {
        const CopyRoomData* room = the<CopyTeamManager>().getRoomData();
        if (isForTeam()) request(CGInviteTeamReq{playerId});
        else if (room) request(CGCopyRoomInviteReq{playerId, room->copyId});
        else return;
        _invited.insert(playerId);
        _list->refresh();
    }

    void refresh() {
        const CopyRoomData* room = the<CopyTeamManager>().getRoomData();
        // The order matters: the flag is set only if there is a room or a team, so a vain tap
        // starts no rest. The exchange gives back the old value, so the first tap goes on and a
        // second one within 5 seconds stops here.
        if (!(room || isForTeam()) || std::exchange(_isResting, true)) return;
        the<SchedulerCaller>().addCaller(RestTimer, {this, [this] { _isResting = false; }}, 1, Rest);
        // The room may be null here for a team, and is read only in the other case, where the
        // check above has made sure of it.
        request(isForTeam() ? CGCopyRoomInviteListReq{} : CGCopyRoomInviteListReq{room->copyId, room->limitPower});
    }
    void onList(const GCCopyRoomInviteListRsp& lists) {
        // Marks of invited players outlast the new lists, as they are kept by id in _invited.
        _lists = lists;
        showList();
    }
    void onTeamGrows(const GCJoinTeamNotify& joined) { // others come by themselves, while he still chooses
        if (isForTeam() && _invited.contains(joined.member.playerId)) closeSelf();
    }

    // The end of the wait is kept in CopyTeamManager, so closing the window doesn't shorten it,
    // and room and team share it. With an end at 1000 and a server time of 988 the player is told
    // 12 and nothing is sent.
    void callAll() {
        auto& team = the<CopyTeamManager>();
        std::int64_t left = team.getSendBroadcastEndTime() - the<SchedulerCaller>().getServerTime();
        if (left > 0) return the<TipsWordManager>().showKey("copy_new_miaohoukeyaoqing", left);
        team.resetSendBroadcastTime();
        if (isForTeam()) request(CGTeamBroadcastReq{});
        else request(CGCopyRoomBroadcastReq{});
    }

    GCCopyRoomInviteListRsp _lists;
    std::set<PlayerId> _invited; // since it was opened
    bool _isResting = false;
    Ref<TabRow> _tabs;
    Ref<ListView> _list;
    Ref<Label> _nobody;
};

} // namespace
ZK_MODULE(CopyTeamInviteModule)
} // namespace zk
