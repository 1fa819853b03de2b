/*
 * Lists the rows of CopyHallConfig as activities with their hours, rewards and a button to join.
 * tellDay() turns the table into _acts through actOf(), which decides text and state, and the list
 * reads its row count and contents from _acts. So _acts must be filled before the list is
 * reloaded, and load() keeps that order. A timer then calls follow(), which builds _acts anew and
 * redraws only if something differs. The timer is removed on unload, as it calls into the page.
 */
#include "core/Date.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Boss.h"
#include "loaddata/Main.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/RewardRow.h"
#include "module/manager/LinkManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/CopyDef.h"
#include "state/battle/GangBattleManager.h"
#include "state/player/FuncManager.h"
#include "tables/CopyHall.h"

#include <algorithm>
#include <utility>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Board{1060, 560}, Row{1030, 130};
// The list is 560 - 20 = 540 high and a row takes 130 + 4 = 134, so four rows fit. Change it
// together with Board or Row.
constexpr int InView = 4;
constexpr std::string_view Timer = "HallPage.follow";

// The timed activities of the day.
class HallPage : public BasePage {
public:
    using BasePage::BasePage;

    void load(const Data& loadData) override {
        if (isLoaded()) return;
        BasePage::load(loadData);
        _root->removeChildren();
        tellDay();
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Board);
        _list = _root->add<ListView>(Size{Row.width, Board.height - 20}, Row.height + 4)->anchor(.5f, .5f);
        _list->rows({this, [this] { return int(_acts.size()); }}, {this, &HallPage::fillRow});
        _list->reload(firstToShow());
        the<SchedulerCaller>().addCaller(Timer, {this, &HallPage::follow}, 0, 1);
    }

protected:
    void onUnload() override { the<SchedulerCaller>().removeCaller(Timer); }

private:
    // The order matters: firstToShow() and fillRow() compare with Open, so states that can't be
    // joined any more today stand before it and Coming after it.
    enum State { NotToday, Over, Open, Coming };
    struct Act {
        const CopyHallConfig* cfg = nullptr;
        std::string time{};
        State state = NotToday;
        // follow() relies on this to notice a change of row, text or state. A new field is
        // compared too.
        bool operator==(const Act&) const = default;
    };

    // They begin and end while he looks on.
    void follow() {
        auto before = std::exchange(_acts, {});
        tellDay();
        if (_acts != before) _list->refresh();
    }

    void tellDay() {
        _acts.clear();
        // A row with index 0 is left out, and the gang battle's row appears only once its function
        // is open.
        for (const auto& [key, row] : require<CopyHallConfig>())
            if (row.index && (row.funcId != GangBattleManager::Function || hasWar())) _acts.push_back(actOf(row));
    }

    static Act actOf(const CopyHallConfig& row) {
        int day = GameUtil::getOpenServerDay();
        // The first limit that covers today wins, and its text replaces the hours. The end is
        // exclusive and 0 or a missing end means no end: {3, 8} closes days 3 to 7, {5} closes day
        // 5 and all later ones, and an empty list starts from 0.
        for (const auto& closed : row.closeLimit) {
            int from = closed.time.empty() ? 0 : closed.time[0], to = closed.time.size() < 2 ? 0 : closed.time[1];
            if (from <= day && (to <= 0 || day < to)) return {&row, closed.text, NotToday};
        }
        bool isDaily = row.copyId == CopyDef::COPY_ID_SIEGE && !hasWar();
        return {&row, isDaily ? L("copy_new_meitiankaiqi") : row.timeTxt, isToday(row) ? stateNow(row) : NotToday};
    }

    static bool hasWar() { return the<FuncManager>().getFuncState(GangBattleManager::Function); }
    static bool isToday(const CopyHallConfig& row) {
        if (row.copyId == CopyDef::COPY_ID_SIEGE || row.copyId == CopyDef::Copy_ID_LIGEAN)
            return the<GangBattleManager>().isHeldToday(row.copyId);
        int weekday = Date().getDayOfWeek();
        // The remainder lets a listed 7 match weekday 0, while 1 to 6 stay as they are. An empty
        // list matches no day.
        return std::ranges::any_of(row.day, [weekday](int listed) { return listed % 7 == weekday; });
    }

    // The four numbers are hour and minute of the start, then of the end; with fewer, the activity
    // is open all day. For {12, 30, 13, 0} the bounds are 750 and 780: 12:29 is 749 and Coming,
    // 13:00 is still Open, 13:01 is Over.
    static State stateNow(const CopyHallConfig& row) {
        if (row.time.size() < 4) return Open;
        Date now;
        int minute = now.getHour() * 60 + now.getMinute();
        if (minute > row.time[2] * 60 + row.time[3]) return Over;
        return minute < row.time[0] * 60 + row.time[1] ? Coming : Open;
    }

    // Gives a row counted from 1, held back so that the last rows fill the view. With 7 activities
    // and the sixth open, the limit is 7 - 4 + 1 = 4, so rows 4 to 7 show. With fewer than four
    // the limit drops below 1, and max() restores it.
    int firstToShow() const {
        auto next = std::ranges::find_if(_acts, [](const Act& act) { return act.state >= Open; });
        int row = next == _acts.end() ? 1 : int(next - _acts.begin()) + 1;
        return std::max(1, std::min(row, int(_acts.size()) - InView + 1));
    }

    void fillRow(ListRow& row) {
        row.removeChildren();
        const Act& act = _acts[std::size_t(row.index()) - 1];
        // This refers to the table's row and not to the Act, because the callbacks below outlive
        // the Act when follow() replaces _acts.
        const CopyHallConfig& cfg = *act.cfg;
        bool isGrey = act.state < Open;
        row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Row)->anchor(0, 0)->grey(isGrey);
        row.add<Sprite>(cfg.icon)->size(90, 90)->pos(70, 65)->grey(isGrey);
        row.add<Sprite>(cfg.title)->anchor(0, .5f)->pos(136, 98);
        row.add<RichText>(cfg.desc, 20, COLOR_NEW_5)->anchor(0, .5f)->pos(136, 62);
        row.add<RichText>(act.time, 20, COLOR_Q_11)->anchor(0, .5f)->pos(136, 28);
        auto* rewards = row.add<RewardRow>(RewardRowOptions{.scale = .9f, .mostWidth = 330});
        rewards->show(cfg.rewardItems)->pos(600, 65);
        row.add<Button>(UIUtil::HELP)->pos(810, 65)->onTap({this, [&cfg] {
                                                                the<ModuleManager>().openOrTell(
                                                                    HelpInfoData{{cfg.rule}});
                                                            }});
        auto* join = row.add<Button>(UIUtil::GREEN)->size(140, 60)->pos(935, 65);
        // A coming activity keeps its colours in the row, but its button is grey until it opens.
        join->face("word/huodongdating_zi_canjia.png")->grey(act.state != Open);
        join->onTap({this, [&cfg] { go(cfg); }});
    }

    static void go(const CopyHallConfig& cfg) {
        the<LinkManager>().gotoLink(cfg.link, {}, cfg.funcId);
        if (cfg.isClose) the<ModuleManager>().close(CopyHall2Data::key);
    }

    std::vector<Act> _acts;
    ListView* _list = nullptr;
};

} // namespace

ZK_PAGE(HallPage)

} // namespace zk
