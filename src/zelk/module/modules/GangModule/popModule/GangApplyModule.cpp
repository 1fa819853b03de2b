/*
 * Lists the players who ask to join the guild and lets an officer accept or refuse them, singly or
 * all together. The window opens with the applicants that GangManager already has and then asks
 * the server for the current list, which replaces them. A single answer takes the applicant out of
 * the local list at once; an answer to all closes the window. A check box holds the setting for
 * automatic joining and sends it when changed.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/common/NodeUtil.h"
#include "module/common/NpcTips.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/GangModule/popModule/GangPopup.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/people/GangManager.h"

namespace zk {

using namespace Palette;

namespace {
constexpr Size Row{638, 58}, Answer{80, 36};
// Measured from the left edge of a row: three for the texts, then one each for the refusing and
// the accepting button.
constexpr float Columns[] = {130, 270, 380, 500, 586};
} // namespace

// Who wants to join the guild.
class GangApplyModule : public GangPopup {
protected:
    void registerAll(bool isRegister) override {
        GangPopup::registerAll(isRegister);
        registerCmd(&GangApplyModule::onGCApplyGangListRsp, isRegister);
        registerCmd(&GangApplyModule::onGCSetVipAutoAddRsp, isRegister);
        registerCmd(&GangApplyModule::onGCGangChangeNotify, isRegister);
    }

    void doLoad(const Data& loadData) override {
        GangPopup::doLoad(loadData);
        auto* window = NodeUtil::newBgLevel2(
            _root.get(), {.size = {690, 500}, .title = "申请列表", .closeFunc = {this, &GangApplyModule::closeSelf}});
        constexpr std::string_view Heads[] = {"GangMemberModule_name", "GangMemberModule_level",
                                              "GangMemberModule_zhandouli", "GangListModule_option"};
        // Four headings stand over five columns, so the last is moved to the middle of the two
        // buttons: 500 + 43 = 543, halfway between 500 and 586. Taking off half the row's width,
        // 319, turns a distance from the row's edge into one from the window's centre, here 224.
        for (int i = 0; i < 4; ++i)
            window->add<Label>(L(Heads[i]), 20, COLOR_NEW_6)
                ->pos(Columns[i] + (i == 3 ? 43.f : 0.f) - Row.width / 2, 180);
        _list = window->add<ListView>(Size{Row.width, 300}, Row.height)->gap(3)->anchor(.5f, 1)->pos(0, 160);
        _list->rows({this, [this] { return int(_applicants.size()); }}, {this, &GangApplyModule::fillRow});
        _list->onRowTap({this, [this](ListRow& row, Point) {
                             // The id is kept rather than the row number, so the mark stays with
                             // the same player when others leave the list or a new list arrives.
                             _chosen = _applicants[std::size_t(row.index()) - 1].memberId;
                             _list->refresh();
                         }});
        _empty = window->add<NpcTips>(L("GangApplyModule_noapply"), NpcTipsOptions{.scale = .78f})->pos(0, 10);
        _vip = window->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png", "#common2plist/tongyong_gouxuan.png",
                                     L("GangApplyModule_vip"), 18);
        // The stored setting is put in before onChange is attached, so that showing it can't send
        // a request.
        _vip->labelColor(COLOR_NEW_5)->selected(the<GangManager>().isVipAutoJoinGang())->pos(-320, -200);
        _vip->onChange({this, [this](bool on, CheckBox*) { request(CGSetVipAutoAddReq{on}); }});
        window->add<Button>(UIUtil::BLUE, "全部拒绝", 20)->size(130, 50)->pos(110, -188)->onTap({this, [this] {
                                                                                                     answerAll(0);
                                                                                                 }});
        window->add<Button>(UIUtil::YELLOW_FLOWER, "全部同意", 20)->size(130, 50)->pos(252, -188)->onTap({this, [this] {
                                                                                                              answerAll(
                                                                                                                  1);
                                                                                                          }});
        // What is known already fills the window without waiting. ask comes second, so that its
        // reply replaces the older list.
        show(the<GangManager>().getApplyInfo());
        ask();
    }

private:
    void ask() {
        // Others send no request and keep seeing what the manager had when the window opened.
        if (the<GangManager>().isOfficer()) request(CGApplyGangListReq{});
    }
    void onGCGangChangeNotify(const GCGangChangeNotify& change) { // somebody else wants to join, or was answered
        if (change.intData.haveRequest) ask();
    }
    void show(std::vector<GangApplicant> applicants) {
        // The list's callbacks read _applicants, so it must be replaced before the list is
        // refreshed.
        _applicants = std::move(applicants);
        _list->refresh();
        _empty->visible(_applicants.empty());
    }

    void fillRow(ListRow& row) {
        const GangApplicant& each = _applicants[std::size_t(row.index()) - 1];
        row.removeChildren();
        row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Row)->anchor(0, 0);
        if (each.memberId == _chosen) row.add<Sprite9>("image/bangpai_xuanxiangzhezhao.png", Row)->anchor(0, 0);
        // The name is cut to a width of 180 at font size 18, to keep a long one from running into
        // the level beside it.
        std::string texts[] = {GameUtil::getStringByWidth(each.memberName, 180, 18), std::to_string(each.level),
                               GameUtil::getNumShow(double(each.power))};
        for (int i = 0; i < 3; ++i) row.add<Label>(texts[i], 18, COLOR_NEW_5)->pos(Columns[i], Row.height / 2);
        // echo is both the answer sent and the step to the column: 0 refuses at Columns[3], 1
        // accepts at Columns[4]. The handler captures the applicant by value, because the vector
        // behind the reference may have been replaced by the time of the tap.
        for (int echo : {0, 1})
            row.add<Button>(echo ? UIUtil::YELLOW : UIUtil::BLUE,
                            L(echo ? "GangApplyModule_itemyes" : "GangApplyModule_itemno"), 18)
                ->size(Answer)
                ->pos(Columns[3 + echo], Row.height / 2)
                ->onTap({this, [this, each, echo] { answer(each, echo); }});
    }

    void answer(const GangApplicant& applicant, int echo) {
        request(CGApplyJoinGangEchoReq{applicant.memberId, echo});
        the<TipsWordManager>().showKey(echo ? "gang_Consent_1" : "gang_reject_1", applicant.memberName);
        // The server's reply isn't awaited: the row goes as soon as the request is sent. applicant
        // lives in the handler of a button that show may remove with its row, so its last use must
        // come before show.
        auto left = _applicants;
        std::erase_if(left, [&](const GangApplicant& each) { return each.memberId == applicant.memberId; });
        show(left);
    }
    void answerAll(int echo) {
        auto& tips = the<TipsWordManager>();
        // With nobody waiting, no request is sent and the window stays open.
        if (_applicants.empty()) return tips.showKey("GangApplyModule_noplayer");
        tips.showKey(echo ? "GangApplyModule_agreeTip" : "GangApplyModule_disagreeTip");
        // The id "0" takes the place of a single applicant's id and makes the answer count for all
        // of them.
        request(CGApplyJoinGangEchoReq{"0", echo});
        closeSelf();
    }

    void onGCApplyGangListRsp(const GCApplyGangListRsp& answer) { show(answer.applyList); }
    // The manager learns the setting only once the server has replied. The value comes from the
    // check box as it stands then, not from the reply.
    void onGCSetVipAutoAddRsp(const GCSetVipAutoAddRsp&) { the<GangManager>().setVipAutoJoinGang(_vip->selected()); }

    std::vector<GangApplicant> _applicants;
    PlayerId _chosen; // marked in the list
    ListView* _list = nullptr;
    NpcTips* _empty = nullptr;
    CheckBox* _vip = nullptr;
};
ZK_MODULE(GangApplyModule)

} // namespace zk
