/*
 * Shows the fairyland's picture, rewards and entrance beside a list of the player's team. build
 * lays out the window; doLoad fills the list and closes the window again if the player's present
 * scene does not allow it. Team messages either redraw the list or ask for the team's data, whose
 * arrival then redraws it. show turns a team into the sorted _places, from which the list takes
 * its row count and fillRow its contents. The buttons that create, join or remove only send
 * requests, so the list changes when messages come back.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/RewardRow.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/page/HallPages.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyTeamManager.h"
#include "state/people/TeamsManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr Size Frame{820, 540}, Picture{404, 352}, Team{352, 352}, List{332, 300}, Row{330, 85};
// A shorter team is filled up to three rows with invitations. Three rows of 85 + 4 take 267 of the
// list's height of 300, so they fit without scrolling.
constexpr std::size_t LeastRows = 3;
constexpr int RewardsShown = 4;
constexpr int OpenFrom[] = {CopyDef::MainScene, CopyDef::WorldBoss, CopyDef::Hangup, CopyDef::Escort};

// The way into the fairyland, and the team with which the player goes there.
class FairylandEnterModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&FairylandEnterModule::onTeam<GCGetTeamDataRsp>, isRegister);
        registerCmd(&FairylandEnterModule::onTeam<GCUpdateTeamDataNotify>, isRegister);
        registerCmd(&FairylandEnterModule::onTeam<GCQuitTeamNotify>, isRegister);
        registerCmd(&FairylandEnterModule::onTeam<GCLeaderChangeNotify>, isRegister);
        registerCmd(&FairylandEnterModule::onCreated, isRegister);
        registerCmd(&FairylandEnterModule::onJoined, isRegister);
        registerCmd(&FairylandEnterModule::onRemoved, isRegister);
    }

    void build() override {
        auto* window = _root->add<Window>(Frame, "word/yuxuxianjing_zi_yuxuxianjing.png", WindowType::SecondLevel);
        window->onClose({this, &FairylandEnterModule::onClose});
        CopyHall::addScene(window, "image/yuxuxianjing_ditu.jpg", Picture)->pos(-184, 26);
        auto* team = window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Team)->pos(206, 26);
        team->add<Label>(L("fairyland_wodeduiwu"), 20, COLOR_NEW_6)->pos(Team.width / 2, Team.height - 24);
        team->add<Button>(UIUtil::HELP)
            ->pos(Team.width - 30, Team.height - 24)
            ->onTap({this, [](Button*) {
                         the<ModuleManager>().openOrTell(
                             CopyRuleData{.title = L("fairyland_rule_title"), .rule = L("fairyland_rule_content")});
                     }});
        _list = team->add<ListView>(List, Row.height + 4)->anchor(0, 0)->pos(10, 6);
        _list->rows({this, [this] { return int(_places.size()); }}, {this, &FairylandEnterModule::fillRow});
        window->add<Label>(L("fairyland_huodongjiangli"), 20, COLOR_NEW_6)->anchor(0, .5f)->pos(-380, -202);
        window->add<RewardRow>(RewardRowOptions{.step = 83, .most = RewardsShown, .mostWidth = 330})
            ->show(the<CopyManager>().getBossSceneOtherCfg().itemShow)
            ->pos(-90, -202);
        window->add<Button>(UIUtil::GREEN)
            ->size(160, 60)
            ->face("word/ditu_zi_lijijingru.png")
            ->pos(284, -202)
            ->onTap({this, [this](Button*) { onEnter(); }});
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        showTeam();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &FairylandEnterModule::onClose});
        const CopyConfig* here = the<CopyManager>().getCopyCfg(the<RoleManager>().getSceneId());
        // A scene without a copy config counts as the main scene, which is on the list. From a
        // copy of a type that is not on it, the player gets a tip and the window closes.
        if (std::ranges::count(OpenFrom, here ? here->copyType : int(CopyDef::MainScene))) return;
        the<TipsWordManager>().showKey("fairyland_bunengdaikai");
        closeSelf();
    }

private:
    // What a place of the team shows; the texts of the buttons are numbered by it.
    enum State { Create = 1, QuickJoin = 2, Member = 3, Leader = 4, Invite = 5 };
    // who is filled for Member and Leader only; the other states leave it at its defaults.
    struct Place {
        State state;
        TeamMember who{};
    };

    void showTeam() { show(the<TeamsManager>().getTeamData()); }

    // Members before their leader, then the places that are left.
    void show(const TeamData& team) {
        // The list is made anew from the team given. A leader with one member becomes Member,
        // Leader, Invite. An empty team is shown as none at all, with the two ways to get one:
        // Create and QuickJoin.
        _places.clear();
        for (const TeamMember& member : team.memberList)
            _places.push_back({member.playerId == team.leaderId ? Leader : Member, member});
        if (_places.empty()) _places = {{Create}, {QuickJoin}};
        else
            while (_places.size() < LeastRows) _places.push_back({Invite});
        // Sorts by the numbers of State, which puts the leader after the members and the
        // invitations last. Being stable, it keeps the members in the order of memberList. Other
        // numbers in State would change this order as well as the button texts.
        std::ranges::stable_sort(_places, {}, &Place::state);
        _list->show();
    }

    void fillRow(ListRow& row) {
        row.removeChildren();
        // Rows count from 1 and _places from 0, so row 1 shows _places[0].
        const Place& place = _places[std::size_t(row.index()) - 1];
        row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Row)->anchor(0, 0);
        if (place.state == Member || place.state == Leader) return fillMember(row, place);
        // The key of the text ends in the state's number: Create uses fairyland_duiwu_1 and Invite
        // fairyland_duiwu_5. The tap keeps its own copy of the state, because show may have
        // replaced _places by then.
        row.add<Button>(UIUtil::BLUE, L("fairyland_duiwu_" + std::to_string(place.state)))
            ->size(170, 54)
            ->pos(Row.width / 2, Row.height / 2)
            ->onTap({this, [this, state = place.state](Button*) { onPlace(state); }});
    }

    void fillMember(ListRow& row, const Place& place) {
        row.add<Sprite>(the<CopyTeamManager>().getCareerIcon(place.who.career))->size(64, 64)->pos(44, Row.height / 2);
        row.add<Label>(place.who.name, 20, COLOR_NEW_5)->anchor(0, .5f)->pos(86, 56);
        row.add<Label>(L("fairyland_zhanli") + std::to_string(place.who.power), 18, COLOR_NEW_6)
            ->anchor(0, .5f)
            ->pos(86, 28);
        // The leader's row ends in a mark, so a leader gets no button to remove himself. The other
        // rows have the button only if this player leads the team. Its tap holds a copy of
        // playerId, since place refers into _places, which show clears.
        Point end{Row.width - 44, Row.height / 2};
        if (place.state == Leader) row.add<Sprite>("word/duorenfuben_dui.png")->pos(end);
        else if (the<TeamsManager>().isLeader())
            row.add<Button>(UIUtil::BLUE, L("fairyland_tichu"), 18.f)
                ->size(70, 40)
                ->pos(end)
                ->onTap({this, [this, id = place.who.playerId](Button*) { request(CGDeleteMemberTeamReq{id}); }});
    }

    // Member and Leader rows have no button that leads here, so the last branch serves Invite
    // alone.
    void onPlace(State state) {
        if (state == Create) request(CGCreateTeamReq{});
        else if (state == QuickJoin) request(CGApplyJoinReq{});
        else the<ModuleManager>().openOrTell("TeamsAddMembers");
    }

    void onEnter() {
        // A time of 0 or below means that the fairyland is not open now. The player gets a tip and
        // the window stays, so he can go on with his team.
        if (the<CopyManager>().getCopyActivityTime(CopyDef::COPY_ID_FAIRYLAND) <= 0)
            return the<TipsWordManager>().showKey("copy_tips_huodongweikaiqi");
        the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD,
                                          EnterWorldEvent{.worldId = CopyDef::COPY_ID_FAIRYLAND});
        closeSelf();
    }

    // The message itself is not read: the list shows what TeamsManager holds at that moment.
    template <class News> void onTeam(const News&) { showTeam(); }
    // Takes the team from the answer itself. An answer without members is passed over, because
    // show would draw it as having no team and offer Create again.
    void onCreated(const GCCreateTeamRsp& answer) {
        if (!answer.teamData.memberList.empty()) show(answer.teamData);
    }
    // This notice and the next are not used as a source for the list. They ask for the team's
    // data, and GCGetTeamDataRsp then redraws the list through onTeam.
    void onJoined(const GCJoinTeamNotify&) { request(CGGetTeamDataReq{}); }
    void onRemoved(const GCDeleteMemberTeamNotify&) { request(CGGetTeamDataReq{}); }

    std::vector<Place> _places;
    ListView* _list = nullptr;
};

} // namespace

ZK_MODULE(FairylandEnterModule)

} // namespace zk
