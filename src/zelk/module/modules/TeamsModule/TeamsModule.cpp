#include "base/Format.h"
#include "core/Language.h"
#include "engine/CheckBox.h"
#include "engine/Clip.h"
#include "engine/ListView.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NpcTips.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/people/TeamsManager.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

using namespace Palette;

constexpr Size Frame{600, 470}, Row{540, 92}, ButtonSize{170, 54};
constexpr int Seats = 3;
constexpr float ListY = 24, ActionY = -182, ButtonX = 100;
constexpr float HeadX = 50, HeadRadius = 34, FrameSize = 80, TextX = 104, ActionX = Row.width - 66;

// The player's team in the open world, and the ways into one and out of it.
class TeamsModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&TeamsModule::onTeam<GCGetTeamDataRsp>, isRegister);
        registerCmd(&TeamsModule::onTeam<GCCreateTeamRsp>, isRegister);
        registerCmd(&TeamsModule::onTeam<GCUpdateTeamDataNotify>, isRegister);
        registerCmd(&TeamsModule::onTeam<GCJoinTeamNotify>, isRegister);
        registerCmd(&TeamsModule::onTeam<GCDeleteMemberTeamNotify>, isRegister);
        registerCmd(&TeamsModule::onTeam<GCLeaderChangeNotify>, isRegister);
        registerCmd(&TeamsModule::onTeam<GCQuitTeamNotify>, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto* window = _root->add<Window>(Frame, L("fairyland_wodeduiwu"), WindowType::SecondLevel);
        window->onClose({this, &TeamsModule::onClose});
        _alone = window->add<Node>();
        _alone->add<NpcTips>("与人组队打怪，可得更多经验", NpcTipsOptions{.scale = .8f})->pos(-62, ListY);
        addButton(_alone, UIUtil::BLUE, L("teamPlatformCreateTeam"), -ButtonX, [this] { request(CGCreateTeamReq{}); });
        addButton(_alone, UIUtil::YELLOW_FLOWER, L("GangListModule_yijianshenqing"), ButtonX,
                  [this] { request(CGApplyJoinReq{}); });

        _together = window->add<Node>();
        _list = _together->add<ListView>(Size{Row.width, Row.height * Seats}, Row.height)->anchor(.5f, .5f);
        _list->pos(0, ListY)->bounces(false);
        _list->rows({this, [] { return Seats; }}, {this, &TeamsModule::fillSeat});
        _leave = addButton(_together, UIUtil::BLUE, "离开队伍", 0, [this] {
            UIUtil::showComfirmAlert("是否确定退出队伍？", {this, [this] { request(CGQuitTeamReq{}); }});
        });
        _follow = _together->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png",
                                           "#common2plist/tongyong_gouxuan.png", "跟随队长进入副本");
        _follow->labelColor(COLOR_NEW_5)->pos(-240, ActionY);
        _follow->onChange({this, [this](bool isOn, CheckBox*) {
                               if (isOn != the<TeamsManager>().isFollowingLeader()) request(CGLeadingSettingReq{isOn});
                           }});
        show();
        request(CGGetTeamDataReq{});
        the<UIManager>().addUIShowEffect(_root.get(), {this, &TeamsModule::onClose});
    }

private:
    template <class Message> void onTeam(const Message&) { show(); }

    template <class Call>
    Button* addButton(Node* to, const ButtonImages& look, std::string_view text, float x, Call onTap) {
        return to->add<Button>(look, text)->size(ButtonSize)->pos(x, ActionY)->onTap({this, onTap});
    }

    void show() {
        const auto& teams = the<TeamsManager>();
        _alone->visible(!teams.hasTeam());
        _together->visible(teams.hasTeam());
        _follow->visible(!teams.isLeader())->selected(teams.isFollowingLeader());
        _leave->x(teams.isLeader() ? 0 : ButtonX);
        _list->refresh();
    }

    void fillSeat(ListRow& row) {
        const auto& teams = the<TeamsManager>();
        const std::vector<TeamMember>& members = teams.getTeamData().memberList;
        constexpr float Middle = Row.height / 2;
        row.removeChildren();
        row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{Row.width, Row.height - 6})
            ->pos(Row.width / 2, Middle);
        if (row.index() > int(members.size()))
            return void(row.add<Button>(UIUtil::BLUE, L("teamProcessorWorldBossMemberMatch"), 20.f)
                            ->size(150, 50)
                            ->pos(Row.width / 2, Middle)
                            ->onTap({this, [] { the<ModuleManager>().open("TeamsAddMembers"); }}));
        const TeamMember& member = members[std::size_t(row.index()) - 1];
        row.add<RoundPicture>(UIUtil::getPlayerHead(member.playerId, false, member.career), HeadRadius)
            ->pos(HeadX, Middle);
        row.add<Sprite>(UIUtil::getPictureFrame(member.playerId, false, member.career))
            ->size(FrameSize, FrameSize)
            ->pos(HeadX, Middle);
        row.add<Label>(GameUtil::getStringByWidth(member.name, 200, 20), 20, COLOR_NEW_6)
            ->anchor(0, .5f)
            ->pos(TextX, Middle + 15);
        bool isNear = member.sceneId == the<RoleManager>().getSceneId();
        row.add<Label>(format("Lv.%d   %s%s   %s", member.level, L("consign_pop_power"),
                              GameUtil::getNumShow(double(member.power)), isNear ? "附近" : "远离"),
                       18, COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(TextX, Middle - 15);
        if (member.playerId == teams.getLeaderId())
            row.add<Sprite>("word/langrensha_duizhang.png")->pos(ActionX, Middle);
        else if (teams.isLeader())
            row.add<Button>(UIUtil::YELLOW, "请离", 18.f)
                ->size(84, 42)
                ->pos(ActionX, Middle)
                ->onTap({this, [this, id = member.playerId, name = member.name] {
                             UIUtil::showComfirmAlert(format("是否将%s请离队伍？", name),
                                                      {this, [this, id] { request(CGDeleteMemberTeamReq{id}); }});
                         }});
    }

    Node *_alone = nullptr, *_together = nullptr;
    ListView* _list = nullptr;
    CheckBox* _follow = nullptr;
    Button* _leave = nullptr;
};

} // namespace
ZK_MODULE(TeamsModule)
} // namespace zk
