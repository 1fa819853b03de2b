/*
 * Shows a table of guilds, either as a plain ranking or with buttons to apply, cancel, apply
 * quickly or found a guild. Loading sends a request, and its answer fills _guilds, from which the
 * rows are drawn by index. The page with buttons derives from the plain one and overrides how a
 * row is filled and how the list is received. It keeps the player's applications in _applied,
 * which the server's answers change before the rows are refreshed. The echo of an application
 * makes it ask for the guild's data, which decides between reopening the guild module and asking
 * for the list again.
 */
#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Guild.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/NpcTips.h"
#include "module/common/activity/RankRow.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/people/GangManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr auto Paper = "#common2plist/tongyong_toudi1.png";
constexpr Size Row{930, 56}, RowButton{84, 35}, MainButton{170, 58};
constexpr float Head = 40, ButtonRoom = 74;
// Text key and x of each column, counted from the left edge of a row. The last one belongs to the
// buttons and is left out where a page has none.
constexpr std::pair<std::string_view, float> Columns[] = {
    {"GangListModule_paiming", 52}, {"GangListModule_name", 190},       {"GangListModule_bang_zhu", 350},
    {"GangListModule_level", 470},  {"GangListModule_role_count", 560}, {"GangListModule_bangpaizhanli", 670},
    {"GangListModule_option", 868}};
// Lies between the power column at 670 and the button column at 868, so the stamp covers neither.
constexpr float StampX = 776;
constexpr std::string_view PauseTimer = "GangListPanel.pauseApply";
constexpr int CloseSound = 2002;

} // namespace

// All guilds of the server, best first, in a room of 1060 x `height`.
class GangListPanelByJoin : public BasePage {
public:
    // Takes one column less than the table has, which drops the button column and makes the others
    // spread out. Nothing is kept free below the list.
    explicit GangListPanelByJoin(Node* container) : GangListPanelByJoin(container, 496, 0, std::size(Columns) - 1) {}

    void load(const Data& loadData) override {
        if (isLoaded()) return;
        BasePage::load(loadData);
        ask();
    }

protected:
    // `below` is the height kept free under the paper, for buttons. The paper shrinks by it and
    // moves up by half of it, so its top edge stays at height / 2. With 560 and 74 it is 486 high
    // and reaches from -206 to 280.
    GangListPanelByJoin(Node* container, float height, float below, std::size_t columns) : BasePage(container) {
        _root->add<Sprite9>(Paper, Size{Row.width + 24, height - below})->pos(0, below / 2);
        float top = height / 2;
        if (columns < std::size(Columns)) _spread = 1.28f;
        // columnX counts from the left edge of a row while the root has its origin in the middle,
        // hence the shift by half a row: the first heading stands at 52 - 465 = -413.
        for (std::size_t i = 0; i < columns; ++i)
            _root->add<Label>(L(Columns[i].first), 20, COLOR_NEW_6)->pos(columnX(i) - Row.width / 2, top - 24);
        // Hangs from its top edge under the headings. With a height of 496 it is 444 high and
        // reaches from 204 down to -240, which leaves 8 above the lower edge of the paper.
        _list = _root->add<ListView>(Size{Row.width, height - below - Head - 12}, Row.height)->gap(3)->anchor(.5f, 1);
        _list->pos(0, top - Head - 4);
        // fillRow is virtual, so this pointer reaches the override of a derived page although it
        // is bound here. The count is read through the lambda and follows _guilds.
        _list->rows({this, [this] { return int(_guilds.size()); }}, {this, &GangListPanelByJoin::fillRow});
    }

    void registerAll(bool isRegister) override { registerCmd(&GangListPanelByJoin::onGCGangListRsp, isRegister); }
    void ask() { request(CGGangListReq{}); }

    virtual void fillRow(ListRow& row) {
        // Rows count from 1, the vector from 0. The row number also serves as the rank, so the
        // order of the answer is the order shown.
        const GangListRow& guild = _guilds[std::size_t(row.index()) - 1];
        // A level that has no config gives null. The room for members is then shown as 0, such as
        // "12/0".
        const GangConfig* cfg = require<GangConfig>().find(guild.level);
        std::string members = std::to_string(guild.memberCount) + "/" + std::to_string(cfg ? cfg->memberCount : 0);
        fillRank(row, row.index(),
                 {{columnX(1), guild.name},
                  {columnX(2), guild.gangMaster},
                  {columnX(3), std::to_string(guild.level)},
                  {columnX(4), members},
                  {columnX(5), GameUtil::getNumShow(double(guild.gangPower))}},
                 guild.id == _own, Row);
    }

    virtual void onGCGangListRsp(const GCGangListRsp& answer) {
        _guilds = answer.gangList;
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        // Set anew with each answer and before the rows are drawn, since fillRow compares it with
        // each guild to mark the player's own.
        _own = human ? human->getGangId() : "";
        _list->show();
        // The word tells whether the list holds guilds, not whether the player belongs to one.
        the<EventManager>().dispatchEvent(EventName::GUIDE_GANG_LIST_EVENT,
                                          std::string(_guilds.empty() ? "nomember" : "member"));
    }

    float columnX(std::size_t column) const {
        // Stretches the distances from the first column, which itself stays at 52. With a spread
        // of 1.28 the column at 670 moves to 52 + 618 * 1.28 = 843, still inside the row of 930. A
        // spread of 1 changes nothing.
        return Columns[0].second + (Columns[column].second - Columns[0].second) * _spread;
    }

    std::vector<GangListRow> _guilds;
    GangId _own;
    ListView* _list;
    float _spread = 1; // of its columns, where none of them holds buttons
};
ZK_PAGE(GangListPanelByJoin)

// The same for a player without a guild, who can apply to them or found one.
class GangListPanel : public GangListPanelByJoin {
public:
    // Takes the whole table, the button column included, so the columns keep their own places and
    // the row button can use Columns[6] directly.
    explicit GangListPanel(Node* container) : GangListPanelByJoin(container, 560, ButtonRoom, std::size(Columns)) {
        // Gives -247. The buttons, 58 high, then reach from -276 to -218 and fit into the free
        // strip between -280 and -206.
        float low = ButtonRoom / 2 - 284;
        _root->add<Button>(UIUtil::BLUE, "创建仙盟")
            ->size(MainButton)
            ->pos(-110, low)
            ->onTap({this, &GangListPanel::create});
        _root->add<Button>(UIUtil::YELLOW_FLOWER, "快速加入")
            ->size(MainButton)
            ->pos(110, low)
            ->onTap({this, &GangListPanel::applyToSome});
        _empty = _root->add<NpcTips>(L("GangListModule_chuangjianyigebangpai"), NpcTipsOptions{.scale = .8f});
        // Hidden until an answer shows that there are no guilds, so the tip does not appear while
        // the list is still awaited.
        _empty->pos(0, -20)->visible(false);
    }

    void load(const Data& loadData) override {
        if (isLoaded()) return;
        GangListPanelByJoin::load(loadData);
        the<GangManager>().updateRadInfo("noGang", false);
    }
    void dispose() override {
        // The timer is held by the scheduler under a name, not by this page, so it has to be
        // removed here. A page opened afterwards starts without the pause.
        the<SchedulerCaller>().removeCaller(PauseTimer);
        GangListPanelByJoin::dispose();
    }

protected:
    void registerAll(bool isRegister) override {
        GangListPanelByJoin::registerAll(isRegister);
        registerCmd(&GangListPanel::onGCApplyJoinGangRsp, isRegister);
        registerCmd(&GangListPanel::onGCCancelApplyGangRsp, isRegister);
        registerCmd(&GangListPanel::onGCGangOneKeyApplyRsp, isRegister);
        registerCmd(&GangListPanel::onGCApplyJoinGangEchoRsp, isRegister);
        registerCmd(&GangListPanel::onGCGangInfoRsp, isRegister);
        registerCmd(&GangListPanel::onGCCreateGangRsp, isRegister);
        // These events run the same methods as the buttons, so the pause and the checks for an
        // empty list apply to them too.
        addEvent(EventName::GUIDE_GANG_SHOW_CREATE_PANEL, &GangListPanel::create, isRegister);
        addEvent(EventName::GANG_LIST_BTN_DRESS, &GangListPanel::applyToSome, isRegister);
        addEvent(EventName::GUIDE_GANG_APPLY_EVENT, &GangListPanel::applyToFirst, isRegister);
    }

    void fillRow(ListRow& row) override {
        GangListPanelByJoin::fillRow(row);
        // A copy, because the tap handler keeps it and _guilds may have been replaced by a newer
        // answer when the tap comes.
        GangId id = _guilds[std::size_t(row.index()) - 1].id;
        bool applied = hasApplied(id);
        if (applied) row.add<Sprite>("word/bangpai_yishengqing")->pos(StampX, Row.height / 2);
        row.add<Button>(applied ? "#common2plist/cm_but_huangsexiao_normal.png"
                                : "#common2plist/cm_but_qianhuang_normal.png",
                        L(applied ? "GangListModule_cancelApply" : "GangListModule_jiaru2"), 18)
            ->size(RowButton)
            ->pos(Columns[6].second, Row.height / 2)
            ->onTap({this, [this, id] {
                         // Looks the state up at the time of the tap rather than using `applied`
                         // from the drawing, so the request fits the latest answers.
                         if (hasApplied(id)) request(CGCancelApplyGangReq{id});
                         else request(CGApplyJoinGangReq{id});
                     }});
    }

    void onGCGangListRsp(const GCGangListRsp& answer) override {
        // Must come before the base method, which shows the list: fillRow reads _applied to choose
        // the stamp and the button.
        _applied = answer.applyGangIdMap;
        GangListPanelByJoin::onGCGangListRsp(answer);
        _empty->visible(_guilds.empty());
    }

private:
    bool hasApplied(const GangId& id) const {
        auto found = _applied.find(id);
        // An entry alone is not enough, for the server's map may carry other values: a guild
        // listed with 0 counts as not applied to.
        return found != _applied.end() && found->second == 1;
    }

    void create() { the<ModuleManager>().openOrTell("GangCreate"); }

    void applyToFirst() {
        // Sends nothing for an empty list or a guild already applied to, so a repeated event
        // neither applies twice nor cancels.
        if (!_guilds.empty() && !hasApplied(_guilds[0].id)) request(CGApplyJoinGangReq{_guilds[0].id});
    }

    // Applies to guilds of the server's choice, with a pause between requests. An empty list gives
    // only a tip and starts no pause.
    void applyToSome() {
        if (the<SchedulerCaller>().hasCaller(PauseTimer)) return;
        if (_guilds.empty()) return the<TipsWordManager>().showKey("GangListPanel_quick_join_fail");
        request(CGGangOneKeyApplyReq{});
        // The callback does nothing. What counts is that the caller exists, since hasCaller above
        // turns further taps away as long as it does.
        the<SchedulerCaller>().addCaller(PauseTimer, {this, [](double) {}}, 1, 1);
    }

    void onGCApplyJoinGangRsp(const GCApplyJoinGangRsp& answer) {
        the<TipsWordManager>().showWord(L("GangListModule_yiXiang") + answer.name + L("GangListModule_shengQian"));
        // Without an id there is no row to mark, so the answer ends with the message.
        if (answer.gangId.empty()) return;
        _applied[answer.gangId] = 1;
        _list->refresh();
    }
    void onGCCancelApplyGangRsp(const GCCancelApplyGangRsp& answer) {
        _applied.erase(answer.gangId);
        _list->refresh();
    }
    void onGCGangOneKeyApplyRsp(const GCGangOneKeyApplyRsp& answer) {
        the<TipsWordManager>().showKey("GangListModule_yitijiaoshenqing");
        // Adds to the marks already there instead of replacing them. Each id in the answer is
        // marked with 1, whatever value came with it.
        for (const auto& [id, state] : answer.applyGangIdMap) _applied[id] = 1;
        _list->refresh();
    }

    // Whether he is in now, or has a guild of his own, the guild's data tell.
    void onGCApplyJoinGangEchoRsp(const GCApplyJoinGangEchoRsp&) {
        request(CGGangInfoReq{});
        // Lets the next guild data be taken as the outcome of this application.
        _waits = true;
    }
    void onGCGangInfoRsp(const GCGangInfoRsp&) {
        // Read and cleared before any return, so one application leads to at most one new request
        // for the list. Guild data that come unasked find it false and leave a player without a
        // guild where he is.
        bool waits = std::exchange(_waits, false);
        if (!_root->parent()) return; // he is a member, and has other pages
        if (the<GangManager>().isGangMember()) the<GangManager>().reOpenGangModule();
        else if (waits) ask(); // refused: he can apply again
    }
    // The window in which he has founded it tells so.
    void onGCCreateGangRsp(const GCCreateGangRsp&) { the<AudioManager>().playAudio(CloseSound); }

    std::map<GangId, int> _applied; // 1 for each guild that he has applied to
    NpcTips* _empty;
    bool _waits = false;
};
ZK_PAGE(GangListPanel)

} // namespace zk
