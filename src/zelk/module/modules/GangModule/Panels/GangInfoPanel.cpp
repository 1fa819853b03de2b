/*
 * Shows a guild's leader, figures and notice, and offers the player his wage, ways to leave or
 * dismiss the guild and, if he leads it, a new name or notice. updateData redraws the whole from
 * GangManager when the panel is chosen or guild data arrives; smaller changes go straight to
 * updateContent, updateOptions or showWage. The leader's looks come from a separate request,
 * unless the player leads. _shownLeader and _optionsFor remember what was last drawn, so that
 * unchanged parts can be left alone.
 */
#include "base/Utf8.h"
#include "core/Language.h"
#include "core/Lexicon.h"
#include "engine/Button.h"
#include "engine/EditBox.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "events/Guild.h"
#include "loaddata/Bag.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/activity/PrizeButton.h"
#include "module/common/choice/UIDownListBox.h"
#include "module/common/looks/RoleFigure.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/GangModule/GangProcessor.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/people/GangManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <optional>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Figure{556, 496}, Scroll{492, 496}, Notice{420, 68}, Pen{50, 40}, Small{128, 46}, Wide{170, 58};
constexpr float FigureX = -252, ScrollX = 284, Left = -212, Right = 212, RowGap = 32;
// The order has to match values in updateContent, which is written into the labels by index.
constexpr std::string_view Rows[] = {"gang_info_name",    "copy_new_xianmengmengzhu", "gang_info_paiming",
                                     "gang_info_level",   "gang_bang_pai_zhan_li",    "gang_bang_pai_ren_shu",
                                     "gang_bang_ping_ji", "gang_info_money"};
constexpr int LowestGrade = 5, NoticeVip = 3, NoticeLevel = 65;
constexpr std::size_t NoticeLength = 80;
constexpr double SecondQuestionAfter = .1;

// The second question comes once the first box is gone.
void askAgain(Object* owner, std::string key, std::string_view text, std::function<void()> yes) {
    // The text is copied, because the view may point to something gone by the time the question is
    // asked. owner is a plain pointer, so the caller has to be removed by its key before owner
    // goes, as dispose does.
    the<SchedulerCaller>().addCaller(key,
                                     {owner,
                                      [owner, text = std::string(text), yes](double) {
                                          UIUtil::showComfirmAlert(text, {owner, yes});
                                      }},
                                     1, SecondQuestionAfter);
}

} // namespace

// The guild: its leader, its figures and notice, and what the player can do with it.
class GangInfoPanel : public BasePage {
public:
    explicit GangInfoPanel(Node* container) : BasePage(container) {
        addLeader();
        addScroll();
    }

    void onChosen(const Data&) override { updateData(); }
    void dispose() override {
        // A second question may still be waiting, and it must not come up for a page that is gone.
        the<SchedulerCaller>().removeCaller(Question);
        BasePage::dispose();
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&GangInfoPanel::onGCGetPlayerDetailInfoRsp, isRegister);
        registerCmd(&GangInfoPanel::onGCGetGangGiftStatusRsp, isRegister);
        registerCmd(&GangInfoPanel::onGCGangInfoRsp, isRegister);
        registerCmd(&GangInfoPanel::onGCGangChangeNotify, isRegister);
        addEvent(EventName::GANG_INFO_PANEL_UPDATE, &GangInfoPanel::updateContent, isRegister);
    }

private:
    // Leaving and dismissing share this key, so dispose has one caller to remove whichever was
    // chosen.
    static constexpr const char* Question = "GangInfoPanel.secondQuestion";

    // ---- what is always there

    void addLeader() {
        Node* board = _root->add<Sprite9>("image/duanzao_ditu.png", Figure)->pos(FigureX, 0);
        auto* in = board->add<Node>()->pos(Figure.width / 2, Figure.height / 2);
        _leader = in->add<RoleFigure>()->pos(0, -6);
        in->add<Sprite>("word/xianmeng_zimengzhu.png")->pos(-212, 206);
        in->add<RichText>("仙盟每日工资：" + std::string(COLOR_NEW_10_STR) + "2小时离线挂机时间", 18, COLOR_NEW_12)
            ->anchor(0, .5f)
            ->pos(-254, -150);
        _wage = in->add<PrizeButton>(PrizeLook{.size = Small, .fontSize = 20})->pos(184, -150);
        _wage->onTake({this, &GangInfoPanel::takeWage});
        in->add<Button>(UIUtil::BLUE, "仙盟驻地", 20)->size(Small)->pos(184, -208)->onTap({this, [] {
                                                                                               the<GangManager>()
                                                                                                   .enterGangCity();
                                                                                           }});
        _options = in->add<Node>()->pos(-254, -208);
    }

    void addScroll() {
        Node* scroll = _root->add<Sprite9>("image/xianmeng_juanchou.png", Scroll)->pos(ScrollX, 0);
        auto* in = scroll->add<Node>()->pos(Scroll.width / 2, Scroll.height / 2);
        in->add<Label>("仙盟信息", 20, COLOR_NEW_6)->pos(0, 216);
        for (int i = 0; i < int(std::size(Rows)); ++i) {
            // The eight rows fall from 182 to 182 - 7 * 32 = -42, which leaves room for the
            // notice's heading at -86; a ninth would come to -74.
            float y = 182 - float(i) * RowGap;
            in->add<Label>(L(Rows[i]), 18, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, y);
            _values[i] = in->add<Label>("", 18, COLOR_NEW_5)->anchor(0, .5f)->pos(Left + 116, y);
        }
        _rename = in->add<Button>("image/cm_but_gaiming_normal.png")->pos(Right - 16, 182);
        _rename->onTap({this, [] { the<ModuleManager>().openOrTell(NameChangeData{GameDef::NAME_CHANGE_GANG}); }});

        in->add<Label>(L("gang_gong_gao"), 20, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, -86);
        in->add<Sprite>("image/cm_but_gaiming_normal.png")->pos(Right - 16, -86);
        // The box covers just the pen picture and its text is fully transparent. What is typed
        // appears in _notice instead, through typeNotice.
        _typed = in->add<EditBox>(Pen)->name("notice")->anchor(.5f, .5f)->pos(Right - 16, -86)->textColor({0, 0, 0, 0});
        _typed->limit(int(NoticeLength));
        _typed->onBegin({this, &GangInfoPanel::beginNotice});
        _typed->onChange({this, &GangInfoPanel::typeNotice});
        _typed->onEnd({this, &GangInfoPanel::endNotice});
        _noticeView = in->add<ScrollView>(Notice)->anchor(0, 1)->pos(Left, -106);
        _notice = _noticeView->content()->add<RichText>("", 18, COLOR_NEW_5)->wrap(Notice.width - 6)->anchor(0, 1);
        in->add<Button>(UIUtil::YELLOW_FLOWER, "捐献")
            ->size(Wide)
            ->pos(0, -206)
            ->onTap({this, [] { the<ModuleManager>().openOrTell("GangDonate"); }});
    }

    // ---- the guild as it is now

    void updateData() {
        updateOptions();
        updateContent();
        showWage();
        const GangMember* leader = the<GangManager>().getBangZhuInfo();
        if (!leader) return;
        // The old id is compared and replaced in one step. onGCGangChangeNotify relies on the
        // stored one to notice a change of leader.
        bool isNew = std::exchange(_shownLeader, leader->memberId) != leader->memberId;
        // The player's own record is at hand, so no request is needed for his looks.
        if (leader->memberId == the<RoleManager>().getPlayerId())
            return _leader->show(*the<RoleManager>().getHumanData(), "");
        // A name and a level stand in for the new leader until the answer comes. For the same
        // leader this is skipped, or each update would strip the looks already shown.
        if (isNew) showLeader({.roleName = leader->memberName, .level = leader->level}); // his looks come later
        request(CGGetPlayerDetailInfoReq{.playerId = leader->memberId});
    }
    void showLeader(RoleRecord role) {
        Ref<PlayerRecord> player = new PlayerRecord(std::move(role));
        _leader->show(*player, "");
    }

    void updateContent() {
        auto& gang = the<GangManager>();
        const GangRecord& record = gang.getGangInfoData();
        const GangConfig* cfg = gang.getGangCfg();
        // Without the config there are no maximum values to show, so the whole content, notice
        // included, stays as it is.
        if (!cfg) return;
        const GangMember* leader = gang.getBangZhuInfo();
        // The grade is kept within 1 to 5: 3 stays 3, 7 becomes 5, and 0 or less also counts as 5,
        // the lowest.
        std::string values[] = {record.name,
                                leader ? leader->memberName : "",
                                std::to_string(record.gangRank),
                                std::to_string(record.level),
                                GameUtil::getNumShow(double(gang.getGangPower())),
                                std::to_string(record.memberCount) + "/" + std::to_string(cfg->memberCount),
                                L("gang_comment_level" +
                                  std::to_string(record.grade > 0 ? std::min(record.grade, LowestGrade) : LowestGrade)),
                                std::to_string(record.gangExp) + "/" + std::to_string(cfg->gangExp)};
        for (std::size_t i = 0; i < std::size(values); ++i) _values[i]->text(values[i]);
        showNotice(record.notice);
    }

    // The player may be choosing one: they stay as long as they are the same.
    void updateOptions() {
        auto& gang = the<GangManager>();
        std::pair now{gang.getPlayerPost(), gang.getHaveRequest()};
        // _optionsFor is empty at first, so the first call gets past this. Afterwards a list the
        // player has opened isn't torn down by an update that changes nothing in it.
        if (std::exchange(_optionsFor, now) == now) return;
        _rename->visible(gang.isGangBangZhu());
        _options->removeChildren();
        auto options = GangProcessor::getBtnTexts(gang.getPlayerPost());
        // A post without options gets a single button for leaving instead of a list.
        if (options.texts.empty()) {
            _options->add<Button>(UIUtil::BLUE, L("GangInfoPanel_exit"), 20)
                ->size(Small)
                ->pos(Small.width / 2, 0)
                ->onTap({this, &GangInfoPanel::exit});
            return;
        }
        // The list counts its entries from 1, hence the - 1 in the callback, where entry 1 is
        // texts[0]. The texts are copied into it because options ends with this method.
        auto* list = _options->add<UIDownListBox>(DownListOptions{.texts = options.texts,
                                                                  .width = 150,
                                                                  .listItemHeight = 44,
                                                                  .up = true,
                                                                  .col = 1,
                                                                  .rowNum = int(options.texts.size()),
                                                                  .btnSize = {150, 50},
                                                                  .btnTextColor = COLOR_4,
                                                                  .btnTextSelectColor = COLOR_4,
                                                                  .btnImage = std::string(UIUtil::YELLOW.normal),
                                                                  .btnPng = std::string(UIUtil::BLUE.normal),
                                                                  .btnText = L("GangInfoPanel_option")},
                                                  Callback<void(int)>{this, [this, texts = options.texts](int index) {
                                                                          onOption(texts[std::size_t(index) - 1]);
                                                                      }});
        list->setArrowShow(false);
        // With a request waiting, both the entries given by applyList and the closed list get a
        // red mark; the empty node, about as big as the list's button, is there to carry the
        // second one.
        if (gang.getHaveRequest() != 1) return;
        list->addButtonRedState(options.applyList);
        UIUtil::updateObjRedWid(_options->add<Node>()->size(150, 44)->anchor(0, .5f), true);
    }

    // Entries are told apart by their text, so the keys here must give the same words as
    // GangProcessor::getBtnTexts. What matches none of the three is taken for mail.
    void onOption(const std::string& option) {
        if (option == L("GangInfoPanel_shengqing")) {
            // Clearing this first changes the pair that updateOptions compares, so the list is
            // rebuilt without its red marks.
            the<GangManager>().setHaveRequest(0);
            updateOptions();
            the<ModuleManager>().openOrTell("GangApply");
        } else if (option == L("GangInfoPanel_tuichu")) exit();
        else if (option == L("gang_jie_shan")) dismiss();
        else if (the<FuncManager>().checkLevelAndShowError(GangManager::GANG_MAIL_FUNID))
            the<ModuleManager>().openOrTell("GangMail");
    }

    // Leaving asks once, and a second time when the room money is above 0. Dismissing takes two
    // questions in either case.
    void exit() {
        UIUtil::showComfirmAlert("gang_que_ren_tui_chu", {this, [this] {
                                                              if (the<GangManager>().getRoomMoneyValue() <= 0)
                                                                  return request(CGExitGangReq{});
                                                              askAgain(this, Question,
                                                                       "GangInfoPanel_Tips_DelRoomMoney",
                                                                       [this] { request(CGExitGangReq{}); });
                                                          }});
    }
    void dismiss() {
        UIUtil::showComfirmAlert("gang_que_ren_jie_shan", {this, [this] {
                                                               askAgain(this, Question, "gang_que_ren_jie_shan_again",
                                                                        [this] { request(CGDeleteGangReq{}); });
                                                           }});
    }

    // ---- the wage

    void showWage() { _wage->state(the<GangManager>().getGiftState() > 0 ? AMState::kGot : AMState::kCanGet); }
    void takeWage() {
        if (the<GangManager>().getGiftState() > 0) return the<TipsWordManager>().showKey("gang_get_level_gift_error");
        request(CGGetGangGiftReq{});
    }

    // ---- the notice

    static bool canChangeNotice() {
        // Being the leader is a must; then either limit will do. A leader with VIP level 0 and
        // level 70 passes, one with 2 and 64 doesn't.
        auto& role = the<RoleManager>();
        return the<GangManager>().isGangBangZhu() &&
               (role.getProp(RoleProp::vipLevel) >= NoticeVip || role.getLevel() >= NoticeLevel);
    }
    void showNotice(std::string_view text) {
        _notice->set({TextRun{.text = std::string(text)}});
        _noticeView->show();
    }
    // A player without the right gets a tip but the box isn't closed here; typeNotice and
    // endNotice then ignore what he types.
    void beginNotice() {
        _typed->setText("");
        if (!canChangeNotice()) the<TipsWordManager>().showKey("GangInfoPanel_notCanChangeNotice");
    }
    void typeNotice() {
        // This shows a draft that isn't stored yet; endNotice replaces it with what GangManager
        // holds.
        if (canChangeNotice()) showNotice(_typed->text());
    }
    void endNotice() {
        // The cut counts characters and not bytes, and comes before the filter. The box's own
        // limit is the same 80.
        std::string text = Lexicon::filter(utf8::cutCharacters(_typed->text(), NoticeLength));
        _typed->setText("");
        // An empty text changes nothing, so a notice can be replaced here but not emptied.
        if (!text.empty() && canChangeNotice()) {
            the<GangManager>().setNoticeText(text);
            request(CGChangeNoticeReq{text});
        }
        // This runs in either case: after a refusal or an empty text it puts the stored notice
        // back in place of the draft.
        showNotice(the<GangManager>().getGangInfoData().notice);
    }

    // ---- what the server tells

    void onGCGetPlayerDetailInfoRsp(const GCGetPlayerDetailInfoRsp& answer) {
        const GangMember* leader = the<GangManager>().getBangZhuInfo();
        if (leader && leader->memberId == answer.humanData.playerId) showLeader(answer.humanData);
    }
    void onGCGetGangGiftStatusRsp(const GCGetGangGiftStatusRsp&) { showWage(); }
    void onGCGangInfoRsp(const GCGangInfoRsp&) { updateData(); }
    void onGCGangChangeNotify(const GCGangChangeNotify& change) {
        const GangMember* leader = the<GangManager>().getBangZhuInfo();
        // A new leader needs the figure redrawn too, and updateData covers the rest.
        if (leader && leader->memberId != _shownLeader) return updateData();
        // updateContent would write the stored notice over the draft while the player types. The
        // options depend on his own post and on waiting requests, so changes to other members
        // alone don't touch them.
        if (EditBox::focused() != _typed) updateContent();
        if (change.intData.haveRequest || change.memberMap.contains(the<RoleManager>().getPlayerId())) updateOptions();
    }

    RoleFigure* _leader;
    PlayerId _shownLeader;
    PrizeButton* _wage;
    Button* _rename; // for the leader
    Ref<Node> _options;
    std::optional<std::pair<GangPost, int>> _optionsFor; // his post, and whether somebody waits for an answer
    Label* _values[std::size(Rows)];
    EditBox* _typed;
    ScrollView* _noticeView;
    RichText* _notice;
};
ZK_PAGE(GangInfoPanel)

} // namespace zk
