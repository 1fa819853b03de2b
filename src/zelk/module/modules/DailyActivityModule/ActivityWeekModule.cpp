/*
 * Draws the week's timetable as a grid, with a column of starting times and one column for each
 * weekday, and sets off the column of today. show() builds the whole table under _table and is
 * called on loading and again at each new day, so the highlight moves on while the window is open.
 * The rows come from the ActivityWeekConfig table, one starting time to a row.
 */
#include "core/Date.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "events/Day.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/util/Palette.h"
#include "tables/DailyActivity.h"

namespace zk {

using namespace Palette;

namespace {

constexpr int Days = 7;
constexpr Size WindowSize{841, 496}, View{800, 348};
// The time column gets what the days leave over: 800 - 7 * 97 - 8 = 113.
constexpr float BesideBar = 8, DayWidth = 97, TimeWidth = View.width - Days * DayWidth - BesideBar, RowHeight = 60,
                HeadY = 166, ListY = -28, HintY = -217;
constexpr Color Today{190, 70, 20, 255};

// Day 1 is at 113 + 48.5 = 161.5 and day 7 at 113 + 630.5 = 743.5. Heads, strips and names all use
// this, so they stay in line.
float columnX(int day) { return TimeWidth + DayWidth * (float(day) - .5f); } // its middle, from the left

} // namespace

// What begins when on each day of the week.
class ActivityWeekModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        addEvent(EventName::NEW_DAY, &ActivityWeekModule::show, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto* window = NodeUtil::newBgLevel3(_root.get(), {.size = WindowSize,
                                                           .title = "dailyactivity_huodongzhouli",
                                                           .closeFunc = {this, &ActivityWeekModule::closeSelf}});
        // Moved left by half the view, so x in the table counts from the left edge as columnX()
        // expects. It has to exist before show() is called.
        _table = window->add<Node>()->pos(-View.width / 2, 0);
        show();
    }

private:
    void show() {
        // A weekday of 0 becomes 7, because columns, head texts and config count the days from 1
        // to 7.
        int today = Date().getDayOfWeek() ? Date().getDayOfWeek() : Days;
        _table->removeChildren();
        auto strip = [this](std::string_view picture, float x, float width) {
            _table->add<Sprite9>(picture, Size{width, View.height + 36})->pos(x, ListY + 18);
        };
        strip("image/richang_zhouliansedi.png", TimeWidth / 2, TimeWidth);
        // Bands go behind the time column and days 2, 4 and 6. Today is left out here because it
        // gets a strip of another colour below.
        for (int day = 2; day < Days; day += 2)
            if (day != today) strip("image/richang_zhouliansedi.png", columnX(day), DayWidth);
        strip("image/richang_zhoulihuangsedi.png", columnX(today), DayWidth);
        _table->add<Sprite9>("image/richang_huangseanniu.png", Size{DayWidth - 4, 36})->pos(columnX(today), HeadY);
        _table->add<Label>(L("dailyactivity_kaiqishijian"), 20.f, COLOR_NEW_6)->pos(TimeWidth / 2, HeadY);
        for (int day = 1; day <= Days; ++day)
            _table
                ->add<Label>(L("dailyactivity_weekday") + L("dailyactivity_weekday_" + std::to_string(day)), 20.f,
                             day == today ? COLOR_BTN_YELLO : COLOR_NEW_6)
                ->outline({70, 40, 10, 255}, day == today ? 1 : 0)
                ->pos(columnX(day), HeadY);
        // The row pointers and today are copied into the list's callbacks, as rows are filled
        // after show() has returned.
        auto rows = rowsOf<ActivityWeekConfig>();
        auto* list = _table->add<ListView>(View, RowHeight)->anchor(0, .5f)->pos(0, ListY);
        list->rows({this, [count = int(rows.size())] { return count; }},
                   {this, [rows, today](ListRow& row) { fillRow(row, *rows[std::size_t(row.index()) - 1], today); }});
        _table->add<Sprite>("#common2plist/cm_but_gandanhao_normal.png")->scale(.6f)->pos(18, HintY);
        _table->add<Label>(L("dailyactivity_tips"), 16.f, COLOR_Q_2)->anchor(0, .5f)->pos(40, HintY);
    }
    static void fillRow(ListRow& row, const ActivityWeekConfig& time, int today) {
        row.removeChildren();
        // The line lies on a row's upper edge, so the first row goes without and lines appear only
        // between rows.
        if (row.index() > 1)
            row.add<Sprite9>("image/chengjiu_fengexian.png", Size{View.width - 10, 2})->pos(View.width / 2, RowHeight);
        // Four characters are read as hours and minutes, so "0930" becomes "09:30"; text of any
        // other length is shown unchanged.
        std::string text =
            time.openTime.size() == 4 ? time.openTime.substr(0, 2) + ":" + time.openTime.substr(2) : time.openTime;
        row.add<Sprite>("image/chenghao_shijian.png")->scale(.8f)->pos(20, RowHeight / 2);
        row.add<Label>(text, 20.f, COLOR_NEW_5)->anchor(0, .5f)->pos(36, RowHeight / 2);
        for (const auto& [day, name] : time.activity)
            if (day >= 1 && day <= Days)
                row.add<Label>(name, 18.f, day == today ? Today : COLOR_NEW_5)
                    ->wrap(DayWidth - 6)
                    ->align(Align::Centre)
                    ->anchor(.5f, .5f)
                    ->pos(columnX(day), RowHeight / 2);
    }

    Node* _table = nullptr;
};
ZK_MODULE(ActivityWeekModule)

} // namespace zk
