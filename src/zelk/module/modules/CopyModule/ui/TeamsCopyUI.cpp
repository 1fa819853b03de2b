/*
 * Lists the player's teammates in the copy panel, with the team's experience bonus and buttons to
 * open or leave the team below them. initUI builds the list and three hidden rows, and doLoad then
 * asks for the team. Answers and notices that carry team data go to updateTeam, which refills the
 * list and chooses the rows to show; the other team notices only lead to a new request. Nothing is
 * changed locally by a tap.
 */
#include "module/modules/CopyModule/ui/TeamsCopyUI.h"

#include "core/ClassRegistry.h"
#include "engine/Button.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/people/TeamsManager.h"
#include "state/player/RoleManager.h"

namespace zk {

ZK_CLASS(TeamsCopyUI)

namespace {

constexpr std::string_view RowGround = "#main2plist/zhujiemian_renwukuang.png";
constexpr Size ListSize{250, 190}, MemberSize{250, 40}, RowSize{250, 46}, ButtonSize{105, 40};
constexpr float Left = 5, MemberHeight = 49, FirstRow = 25, ButtonsBelow = 53;
constexpr int Figures = 3;

} // namespace

// ---- building

void TeamsCopyUI::initUI() {
    _list = _root->add<ListView>(ListSize, MemberHeight)->anchor(0, 1)->pos(Left, 0);
    _list->bounces(false);
    // The count is read from _others through the callback, so updateTeam only has to replace that
    // vector and show the list again.
    _list->rows({this, [this] { return int(_others.size()); }}, {this, &TeamsCopyUI::fillRow});
    // All three rows start hidden at the same height, since it takes team data to tell which are
    // needed and how far down.
    auto addRow = [this] {
        auto* row = _root->add<Sprite9>(RowGround, RowSize)->anchor(0, .5f)->pos(Left, -FirstRow);
        return row->visible(false);
    };
    _joinRow = addRow();
    _joinRow->add<Button>("#common2plist/cm_null.png", "点击进入组队界面", 18.f)
        ->size(240, 40)
        ->pos(RowSize.width / 2, RowSize.height / 2)
        ->onTap({this, &TeamsCopyUI::onOpenTeams});
    _expRow = addRow();
    addExpRow();
    _buttonRow = addRow();
    addButtonRow();
}

void TeamsCopyUI::addExpRow() {
    constexpr float FigureX = 26, FigureStep = 32, ArrowX = 124, WordX = 164, BonusX = 190;
    float middle = RowSize.height / 2;
    // The figures stand at 26, 58 and 90, which leaves the arrow at 124 just after the last. A
    // fourth would run into it.
    for (int i = 0; i < Figures; ++i)
        _figures.push_back(
            _expRow->add<Sprite>("image/zudui_duiyuan.png")->pos(FigureX + FigureStep * float(i), middle));
    _expRow->add<Sprite>("image/zudui_jiantou.png")->pos(ArrowX, middle);
    _expRow->add<Sprite>("word/zudui_zi_exp.png")->pos(WordX, middle);
    _bonus = _expRow->add<DigitText>("+0%", NumCol::TEAMS, -1)->anchor(0, .5f)->pos(BonusX, middle);
}

void TeamsCopyUI::addButtonRow() {
    struct Entry {
        const ButtonImages& images;
        std::string_view label;
        void (TeamsCopyUI::*onTap)();
        float x;
    };
    for (const Entry& entry : {Entry{UIUtil::YELLOW, "打开组队", &TeamsCopyUI::onOpenTeams, 66},
                               Entry{UIUtil::BLUE, "离开组队", &TeamsCopyUI::onLeave, 184}})
        _buttonRow->add<Button>(entry.images, entry.label, 20.f)
            ->size(ButtonSize)
            ->pos(entry.x, RowSize.height / 2)
            ->onTap({this, entry.onTap});
}

void TeamsCopyUI::fillRow(ListRow& row) {
    constexpr float LevelX = 8, NameX = 70, PlaceX = 242;
    float middle = MemberHeight / 2;
    // The children are built once for each new row and found by name afterwards, so the names here
    // must match those used below.
    if (row.isNew()) {
        row.add<Sprite9>(RowGround, MemberSize)->anchor(0, .5f)->pos(0, middle);
        row.add<Label>("", 18.f, Palette::COLOR_Q_9)->name("level")->anchor(0, .5f)->pos(LevelX, middle);
        row.add<Label>("", 20.f, Palette::COLOR_1)->name("name")->anchor(0, .5f)->pos(NameX, middle);
        row.add<Label>("", 18.f)->name("place")->anchor(1, .5f)->pos(PlaceX, middle);
    }
    // Row indices start at 1: row 1 shows _others[0].
    const TeamMember& member = _others[std::size_t(row.index()) - 1];
    bool isNear = member.sceneId == the<RoleManager>().getSceneId();
    row.child<Label>("level")->text(format("Lv.%d", member.level));
    row.child<Label>("name")->text(member.name);
    row.child<Label>("place")->text(isNear ? "附近" : "远离")->color(isNear ? Palette::COLOR_6 : Palette::COLOR_1);
}

// ---- what it shows

void TeamsCopyUI::registerAll(bool isRegister) {
    registerCmd(&TeamsCopyUI::onGCGetTeamDataRsp, isRegister);
    registerCmd(&TeamsCopyUI::onGCUpdateTeamDataNotify, isRegister);
    registerCmd(&TeamsCopyUI::onGCJoinTeamNotify, isRegister);
    registerCmd(&TeamsCopyUI::onGCQuitTeamNotify, isRegister);
    registerCmd(&TeamsCopyUI::onGCDeleteMemberTeamNotify, isRegister);
    registerCmd(&TeamsCopyUI::onGCLeaderChangeNotify, isRegister);
    registerCmd(&TeamsCopyUI::onGCLeadingSettingRsp, isRegister);
}

void TeamsCopyUI::doLoad(const Data& loadData) {
    CopyInfoUI::doLoad(loadData);
    // The rows stay as they are until the answer arrives in updateTeam.
    reqTeamData();
}

void TeamsCopyUI::updateTeam(const std::optional<TeamData>& team) {
    if (!team) return;
    _others = team->memberList;
    // The player is in the member list himself. Without him the size is the number of teammates,
    // on which the rows below depend.
    std::erase_if(_others,
                  [](const TeamMember& member) { return member.playerId == the<RoleManager>().getPlayerId(); });
    _list->show();
    int count = int(_others.size());
    _joinRow->visible(count == 0);
    // The row moves down by the length of the list: two teammates give -25 - 98 = -123, and the
    // buttons follow at -176.
    _expRow->visible(count > 0)->y(-FirstRow - MemberHeight * float(count));
    // It takes its height from _expRow, so that row has to be placed first.
    _buttonRow->visible(count > 0)->y(_expRow->y() - ButtonsBelow);
    // The first figure stands for the player himself, so one teammate lights figures 0 and 1 and
    // leaves figure 2 grey. From two on, all three are lit.
    for (int i = 0; i < Figures; ++i) _figures[std::size_t(i)]->grey(i > count);
    _bonus->set(format("+%d%%", the<TeamsManager>().getExpAddition()));
}

// ---- taps

void TeamsCopyUI::onOpenTeams() {
    if (the<TeamsManager>().isCanTeamsScene()) the<ModuleManager>().openOrTell("Teams");
    else the<TipsWordManager>().showWord("当前场景不可进入组队");
}

void TeamsCopyUI::onLeave() {
    the<AlertManager>().showAlert({.alertType = AlertType::SHOP_CLICK_BUY,
                                   .content = "您当前正在操作退出队伍，是否确定退出队伍？",
                                   .finishHandler = {this, &TeamsCopyUI::onLeaveAnswer},
                                   .yesLabel = "退出",
                                   .noLabel = "取消",
                                   .size = {480, 270},
                                   .btnConY = -90});
}

void TeamsCopyUI::onLeaveAnswer(AlertMode answer) {
    // Only a yes sends the request. The panel itself changes when team data arrives, not here.
    if (answer == AlertMode::YES) request(CGQuitTeamReq{});
}

} // namespace zk
