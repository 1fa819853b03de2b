/*
 * Drives the screen of a guild siege: an info page that stays up, and windows with rankings, buffs
 * and rules over it. initUI() builds the info page and hands it callbacks, several of which do no
 * more than send a request; the answer arrives later in one of the handlers from registerAll().
 * Those handlers either pass a few changed fields to the info page through update() or fill a
 * window and open it through showPopup(), which keeps one such window at a time. The final result
 * opens a separate closing panel, and closing that leaves the copy.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "core/Questions.h"
#include "core/Tables.h"
#include "engine/Scene.h"
#include "events/World.h"
#include "loaddata/Copy.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/PageHost.h"
#include "module/common/window/HelpInfoPage.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/CopyModule/ui/ScoreSteps.h"
#include "module/modules/MainModule/InfoPage/PVPBossInfoPage.h"
#include "module/util/GameUtil.h"
#include "protocol/GuildContest.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/TaskFindWayManager.h"
#include "tables/Siege.h"
#include "tables/Skill.h"

#include <cstdlib>

namespace zk {

ZK_ASKS(CGSiegeBossHpRateReq)

namespace {

enum : int { DefendingCamp = 10001, AttackingCamp = 10002 };
constexpr int ResultTime = 10, HonourShop = 4;

// Guilds fight for a divine general: one holds it, the others want it.
class PVPBossCopyUI : public CopyInfoUI {
public:
    void dispose() override {
        if (!isDisposed()) {
            // Also closes the windows, so a new PageHost has to be added to the list in
            // onUnload().
            onUnload();
            the<CopyManager>().setExitBtnState(false);
            the<CopyManager>().showActLeftTime(false);
        }
        CopyInfoUI::dispose();
    }

protected:
    void initUI() override;
    void registerAll(bool isRegister) override;
    void onUnload() override {
        for (PageHost* pages : {&_info, &_popup, &_rules}) pages->dispose();
    }

private:
    // What a side piles up by defeating the monsters of a place.
    struct Buff {
        // An id of 0 means that the entry has not been filled; onBuff() refuses it.
        int id = 0;
        std::string icon{}, text{}; // the text takes what all layers give, and one
        double value = 0;           // percent of a layer
        SideBuffData page{};
        MapPos place{};
    };

    static const SiegeConfig& cfg() { return rowOrNone<SiegeConfig>(); }
    // Whatever is not the attacking camp gets the defenders' picture, also the 0 that initUI()
    // passes when there is no player record.
    static std::string sideOf(int camp) {
        return camp == AttackingCamp ? "word/xianmengzhengba_zi_gong.png" : "word/xianmengzhengba_zi_shou.png";
    }

    void readBuff(Buff& buff, int id, std::string_view color, std::string_view side, MapPos place);
    PVPBossInfoData scoreData() const;
    // Callers fill just the fields they have news of. If the info page is not up, the cast gives
    // null and the news is dropped.
    void update(const PVPBossInfoData& data) {
        if (auto* page = dynamic_cast<PVPBossInfoPage*>(_info.current())) page->updatePage(data);
    }

    void onBossLife(const GCSiegeBossHpRateRsp& boss) {
        // The rate is a fraction and the page takes percent: 0.35 becomes 35. A boss without a
        // guild gets a fixed text in place of the name.
        update({.progress = boss.hpRate * 100, .gangName = boss.gangName.empty() ? L("SearchPop_wu") : boss.gangName});
    }
    void onScore(const GCSiegeDataBrodcast& own) {
        // Kept because scoreData() works from _score, not from the message.
        _score = own.myPoint;
        update(scoreData());
    }
    void onPlayer(const GCPlayerDataUpdata& player) {
        // A player update need not carry the camp. Values other than the two siege camps are left
        // out here, since sideOf() would show them as defenders.
        auto camp = RoleManager::valueIn(player, RoleProp::camp);
        if (camp && (*camp == DefendingCamp || *camp == AttackingCamp)) update({.groupImg = sideOf(int(*camp))});
    }

    // Windows over the fight. A second answer to the same question changes nothing.
    void showPopup(std::string_view subject, std::string_view page, const Data& data);
    void closePopup() {
        // The rules window belongs to the ranking beneath it and goes with it. Closing the rules
        // alone leaves the ranking open.
        _popup.dispose();
        _rules.dispose(); // of its rewards
    }
    void showRules(std::string_view text);
    void place(PageHost& pages) const {
        // Pages are children of _root, so the middle of the screen is first turned into its
        // coordinates.
        Point middle = _root->fromScreen(the<Scene>().centre());
        if (auto* page = pages.current()) page->pos(middle.x, middle.y);
    }
    PVPBossRankData2 ranking(std::string_view title, std::string_view button, std::string_view rules);
    void onHurts(const GCAskHurtListRsp& list);
    void onGangs(const GCAskGangPointListRsp& list);
    void onPlayers(const GCAskPlayerPointListRsp& list);
    void onBuff(const GCSiegeBuffInfoRsp& own);

    void onResult(const GCSiegeResultNotify& result);

    int _score = 0;
    Buff _buffs[2]; // of the defenders, of the attackers
    std::string _subject;
    PageHost _info, _popup, _rules;
};

// One list serves both for adding and for removing the handlers, as isRegister says.
void PVPBossCopyUI::registerAll(bool isRegister) {
    registerCmd(&PVPBossCopyUI::onBossLife, isRegister);
    registerCmd(&PVPBossCopyUI::onScore, isRegister);
    registerCmd(&PVPBossCopyUI::onPlayer, isRegister);
    registerCmd(&PVPBossCopyUI::onHurts, isRegister);
    registerCmd(&PVPBossCopyUI::onGangs, isRegister);
    registerCmd(&PVPBossCopyUI::onPlayers, isRegister);
    registerCmd(&PVPBossCopyUI::onBuff, isRegister);
    registerCmd(&PVPBossCopyUI::onResult, isRegister);
}

void PVPBossCopyUI::initUI() {
    request(CGSiegeBossHpRateReq{});
    // The order is fixed: the callbacks below find an entry by side - 1, so side 1 is the
    // defenders' and side 2 the attackers'.
    readBuff(_buffs[0], cfg().strongBuff, "#0b8109", "copy_new_shoufang", cfg().attackPosition);
    readBuff(_buffs[1], cfg().weakenBuff, "#ba03fe", "copy_new_gongfang", cfg().defendPosition);
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // _score is still 0 here unless a score has already come; onScore() puts in the real one.
    PVPBossInfoData data = scoreData();
    data.groupImg = sideOf(human ? human->getCamp() : 0);
    // A full bar stands until onBossLife() brings the answer to the request above.
    data.progress = 100;
    data.gangName = human ? human->getGangName() : "";
    data.bufficon1 = _buffs[0].icon, data.bufficon2 = _buffs[1].icon;
    data.findBossFunc = {this, [] { fightAt(cfg().bossPosition); }};
    // Only asks; the window opens in onBuff() when the answer is there, with the layers as the
    // server counts them.
    data.showSkillInfoFunc = {this, [this](int side) { request(CGSiegeBuffInfoReq{_buffs[side - 1].id}); }};
    data.findResPosFunc = {this, [this](int side) { fightAt(_buffs[side - 1].place); }};
    data.showHurtRankPageFunc = {this, [this] { request(CGAskHurtListReq{}); }};
    data.showGangRankPageFunc = {this, [this] { request(CGAskGangPointListReq{}); }};
    data.showPlayerRankPageFunc = {this, [this] { request(CGAskPlayerPointListReq{}); }};
    _info.show("PVPBossInfoPage", _root.get(), data);
    the<CopyManager>().setExitBtnState(true);
    the<CopyManager>().showActLeftTime(true);
}

void PVPBossCopyUI::readBuff(Buff& buff, int id, std::string_view color, std::string_view side, MapPos place) {
    // Set before the row is looked up. Without a row the name, icon and text stay empty, but the
    // entry can still be found by its id and its place can still be walked to.
    buff.id = id, buff.place = place;
    buff.page = {.floor = 1, .group = L(side)};
    const BuffConfig* row = require<BuffConfig>().find(id);
    if (!row) return;
    buff.page.name = std::string(color) + row->name;
    buff.icon = "icon/buff/" + row->icon;
    // The text depends on the property the buff changes: key 7 takes the text ending in _7.
    buff.text = "copy_new_shuxingtisheng_" + std::to_string(row->effect.key);
    // Stored in hundredths of a percent, and without its sign, since a weakening may be negative:
    // -250 becomes 2.5.
    buff.value = std::abs(double(row->effect.value)) / 100;
}

PVPBossInfoData PVPBossCopyUI::scoreData() const {
    // Finds the next step of the score awards from the siege's own table; used for the first page
    // and again after each change of score.
    OwnScore own = ownScore(_score, rowsOf<SiegeGradeAwardsConfig>());
    return {.score = _score,
            .nextScore = L("copy_new_daodajifenjiangli2", own.nextScore),
            .nextItems = std::move(own.itemList)};
}

// ---- windows

void PVPBossCopyUI::showPopup(std::string_view subject, std::string_view page, const Data& data) {
    // _subject keeps its value after a window is closed, so it counts only while a window is up.
    // Another subject replaces the open window.
    if (_popup.current() && _subject == subject) return;
    closePopup();
    _subject = subject;
    _popup.show(page, _root.get(), data);
    place(_popup);
}

void PVPBossCopyUI::showRules(std::string_view text) {
    // A second tap while the rules are open does nothing.
    if (_rules.current()) return;
    _rules.show("HelpInfoPage", _root.get(),
                HelpInfoPageData{.infoList = {L(text)}, .closeFunc = {this, [this] { _rules.dispose(); }}});
    place(_rules);
}

// Fills what the three rankings share; the caller adds rows and texts. The callback keeps rules as
// a view, not a copy, so it must be text that outlives the window, as the literals of the callers
// do.
PVPBossRankData2 PVPBossCopyUI::ranking(std::string_view title, std::string_view button, std::string_view rules) {
    return {.title = std::string(title),
            .btnTxt = L(button),
            .showRewardFunc = {this, [this, rules] { showRules(rules); }},
            .closeFunc = {this, &PVPBossCopyUI::closePopup}};
}

void PVPBossCopyUI::onHurts(const GCAskHurtListRsp& list) {
    PVPBossRankData2 data = ranking("word/xianmengzhengba_zi_shenjiangxianmeng.png", "copy_new_shanghaipaimingjiangli",
                                    "copy_new_xianmengpaimingjianglishuoming");
    data.title3 = L("copy_new_shanghai");
    // Places come from the order of the list: the size before the row is added, plus one, so the
    // first row gets 1. The rates are fractions, and 0.25 is shown as 25 percent.
    for (const ContestHurtRow& row : list.hurtList)
        data.rankInfo.push_back({int(data.rankInfo.size()) + 1, row.gangName, FightLook::percent(row.rate * 100)});
    data.txt1 = L("copy_new_xianmengpaimings", list.myGangHurtRank);
    data.txt2 = L("copy_new_xianmengshanghai", FightLook::percent(list.myGanghurtRate * 100));
    data.txt3 = L("copy_new_xianmengshanghaishuoming");
    showPopup("hurts", "PVPBossRankPage2", data);
}

void PVPBossCopyUI::onGangs(const GCAskGangPointListRsp& list) {
    PVPBossRankData2 data = ranking("word/xianmengzhengba_zi_quanfuxianmeng.png", "copy_new_jifenpaimingjiangli",
                                    "copy_new_xianmengjifenjianglishuoming");
    data.title3 = L("towerdefensecopy_jifen");
    // Numbered by position as well, so the list has to arrive in the order of rank.
    for (const ContestGangRow& row : list.gangPointList)
        data.rankInfo.push_back({int(data.rankInfo.size()) + 1, row.name, std::to_string(row.point)});
    data.txt1 = L("copy_new_xianmengpaimings", list.myGangPointRank);
    data.txt2 = L("copy_new_xianmengjifen", list.myGangPoint);
    data.txt3 = L("copy_new_xianmengjishenshuoming");
    showPopup("guilds", "PVPBossRankPage2", data);
}

void PVPBossCopyUI::onPlayers(const GCAskPlayerPointListRsp& list) {
    PVPBossRankData2 data = ranking("word/xianmengzhengba_zi_quanfuwanjia.png", "copy_new_jifenpaimingjiangli",
                                    "copy_new_xianmengjifenjianglishuoming");
    // Only this list replaces title2, because its rows are players; the two guild lists keep the
    // default.
    data.title2 = L("new_wanjia");
    data.title3 = L("towerdefensecopy_jifen");
    for (const ContestPlayerRow& row : list.playerPointList)
        data.rankInfo.push_back({int(data.rankInfo.size()) + 1, GameUtil::getServerAndName(row.playerId, row.name),
                                 std::to_string(row.point)});
    data.txt1 = L("copy_new_dangqianpaiming", list.myPointRank);
    data.txt2 = L("copy_new_dangqianjifen", list.myPoint);
    data.txt3 = L("copy_new_gerenjifenshuoming");
    showPopup("players", "PVPBossRankPage2", data);
}

void PVPBossCopyUI::onBuff(const GCSiegeBuffInfoRsp& own) {
    // The answer names the buff by id alone, and the id leads back to the side. The 0 test keeps
    // an answer without a buff from matching an unfilled entry.
    auto buff = std::ranges::find(_buffs, own.buffId, &Buff::id);
    if (buff == std::end(_buffs) || !own.buffId) return;
    buff->page.floor = own.count;
    buff->page.res = own.res;
    // The text takes the sum and then the share of one layer: 3 layers of 2.5 give 7.5 and 2.5.
    buff->page.curTxt = L(buff->text, own.count * buff->value, buff->value);
    buff->page.closeFunc = {this, &PVPBossCopyUI::closePopup};
    // The place is copied into the callback. The window is closed first, so that it does not cover
    // the walk and the fight.
    buff->page.findResource = {this, [this, at = buff->place](Node*) {
                                   closePopup();
                                   fightAt(at);
                               }};
    // Both sides share one subject, so the window that is open stays as it is until it is closed.
    showPopup("buff", "SkillInfoPage", buff->page);
}

// ---- the end

void PVPBossCopyUI::onResult(const GCSiegeResultNotify& result) {
    // Copied because the steps are added to it. The server's list lacks the awards of the score
    // steps, so each step below his points adds its own: 250 points bring those of 100 and 200,
    // not that of 300. mergeItems() then joins the whole.
    std::vector<Reward> items = result.awards;
    for (const SiegeGradeAwardsConfig* step : rowsOf<SiegeGradeAwardsConfig>())
        if (step->point < result.myPoint) items.insert(items.end(), step->autoAwards.begin(), step->autoAwards.end());
    CopyOverData::Click shop{.txt = L("copy_new_lilianduihuan"),
                             .func = {this, [] { the<ModuleManager>().open(ShopData{.openPage = HonourShop}); }}};
    the<ModuleManager>().open(
        CopyOverData{.funcName = "createPanel7",
                     .stateName = "word/xianmengzhengba_zi_xianmengzhengbaa.png",
                     .rightClick = CopyOverData::Click{.img = "word/fubentongguan_zi_queding.png"},
                     .otherClick = std::move(shop),
                     .leftTime = ResultTime,
                     .closeFunc = {this, [] { the<CopyManager>().leave(); }}, // unless he is out already
                     .itemList = GameUtil::mergeItems(items),
                     .rank = result.myGangPointRank,
                     .gangName = result.winGangName,
                     .playerName = result.masterName});
}

} // namespace
ZK_CLASS(PVPBossCopyUI)
} // namespace zk
