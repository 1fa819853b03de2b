/*
 * Two holiday pages that get by on configuration alone: a calendar of what is on day by day, and a
 * board of limited drops. Both build their nodes once in the constructor and fill them in draw()
 * from cfg(). For the calendar, draw() turns the entries into dated rows and sorts them, and the
 * list then calls back into fillDay. Following a link also closes the holiday windows.
 */
#include "base/Format.h"
#include "core/Date.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/HolidayActivity.h"
#include "module/ModuleManager.h"
#include "module/common/activity/HeadedPage.h"
#include "module/common/item/RewardRow.h"
#include "module/manager/LinkManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/OpenActivityManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Below = HeadedPage::Below, Row{Below.width, 62};
constexpr std::int64_t DaySeconds = 86400;

// Makes a day comparable as one number: 3 May becomes 5 * 100 + 3 = 503. The year is left out, so
// the order holds within one calendar year.
int numberOf(const Date& date) { return date.getMonth() * 100 + date.getDay(); }

void leaveHoliday() {
    for (std::string_view window : {HolidayActivityData::key, HolidayActivity2Data::key})
        the<ModuleManager>().close(window);
}

} // namespace

// Pages that only tell: the server has nothing to add.
class TellingPage : public HeadedPage {
protected:
    using HeadedPage::HeadedPage;
    bool ask() override { return false; }
};

// What is on during a holiday, day by day. Today's entries come first and lead there.
class HolidayActPanel : public TellingPage {
public:
    explicit HolidayActPanel(Node* container) : TellingPage(container) {
        _head->timeText("活动倒计时：%s(每天24点刷新)");
        _list = _root->add<ListView>(Below, Row.height)->gap(4)->delayCreate()->pos(0, BelowY);
        _list->rows({this, [this] { return int(_days.size()); }}, {this, &HolidayActPanel::fillDay});
    }

protected:
    void draw() override {
        TellingPage::draw();
        _today = numberOf(Date::now());
        _days.clear();
        // The rows point into cfg().reward instead of copying it, so they are made anew on each
        // draw and must not outlive that table.
        for (const ActivityReward& entry : cfg().reward) _days.push_back({&entry, dateOf(entry)});
        // Today and later days go first in rising order, then the past ones with the latest on
        // top. With today 503, the days 501, 502, 503, 504 come out as 503, 504, 502, 501. Being
        // stable, the sort keeps entries of one day as configured.
        std::ranges::stable_sort(_days, {}, [this](const Day& day) {
            return day.date >= _today ? std::pair(0, day.date) : std::pair(1, -day.date);
        });
        _list->show(activityId());
    }

private:
    struct Day {
        const ActivityReward* entry;
        int date; // month * 100 + day
    };

    // An entry without a month tells a day of the activity.
    int dateOf(const ActivityReward& entry) const {
        if (entry.month > 0) return entry.month * 100 + entry.day;
        std::int64_t opened = OpenActivityManager::secondsOf(cfg().openTime);
        // Half a day is added to land away from the edges of a day. Opened at midnight on 3 May,
        // day 3 gives 2 * 86400 + 43200 seconds, noon on 5 May, so 505.
        return numberOf(Date(opened + (entry.day - 1) * DaySeconds + DaySeconds / 2));
    }

    void fillDay(ListRow& row) {
        // Rows count from 1, _days from 0.
        const Day& day = _days[std::size_t(row.index()) - 1];
        bool isToday = day.date == _today;
        row.removeChildren();
        auto* button = row.add<Button>(isToday ? "#common2plist/cm_but_tuhuanga_pressed.png"
                                               : "#common2plist/cm_but_tuhuanga_normal.png");
        button->size(Row)->pos(Row.width / 2, Row.height / 2)->touchable(isToday)->grey(day.date < _today);
        Color color = isToday ? COLOR_NEW_6 : COLOR_NEW_5;
        float y = Row.height / 2;
        button->add<Label>(format("%d月%d日", day.date / 100, day.date % 100), 22, color)->pos(100, y);
        button->add<Label>(day.entry->name, 22, color)->pos(Row.width / 2 + 10, y);
        if (!isToday) return;
        if (day.entry->linkId) button->add<Label>("前往 >", 20, COLOR_Q_3)->pos(Row.width - 70, y);
        // The link is copied into the handler, so a tap does not depend on _days, which the next
        // draw empties. With a link of 0 the tap does nothing.
        button->onTap({this, [link = day.entry->linkId] {
                           if (!link) return;
                           the<LinkManager>().gotoLink(link);
                           leaveHoliday();
                       }});
    }

    ListView* _list;
    std::vector<Day> _days;
    int _today = 0;
};
ZK_PAGE(HolidayActPanel)

// What drops only while the activity runs, and where.
class LimitDropPanel : public TellingPage {
public:
    explicit LimitDropPanel(Node* container) : TellingPage(container) {
        constexpr int TeamCopies = 21006, WorldBosses = 1008;
        _head->timeText("活动倒计时：%s");
        auto* board = _root->add<Sprite9>("image/duanzao_ditu.png", Below)->pos(0, BelowY);
        float x = Below.width / 2;
        board->add<Label>("活动期间限时掉落", 24, COLOR_Q_9)->pos(x, Below.height - 44);
        _drops = board->add<RewardRow>(RewardRowOptions{.step = 104, .mostWidth = Below.width - 60});
        _drops->pos(x, Below.height / 2 + 20);
        addLink(board, "组队副本", x - 80, TeamCopies);
        addLink(board, "世界BOSS", x + 80, WorldBosses);
    }

protected:
    void draw() override {
        TellingPage::draw();
        // Just the first entry is shown; without entries the row gets an empty list.
        _drops->show(cfg().reward.empty() ? std::vector<Prize>() : cfg().reward[0].prize);
    }

private:
    void addLink(Node* board, std::string_view text, float x, int link) {
        auto follow = [link] {
            leaveHoliday();
            the<LinkManager>().gotoLink(link);
        };
        board->add<Button>(UIUtil::GREEN, text)->size(140, 58)->pos(x, 66)->onTap({this, follow});
    }

    RewardRow* _drops;
};
ZK_PAGE(LimitDropPanel)

} // namespace zk
