/*
 * Lists up to four grades of banquet with host, theme and room, and offers a way to join each or
 * to book one's own. The rows are built once with empty texts; loading asks for the data, and the
 * answer fills them from BoozeManager. The activity's clock runs beside that: readTime starts a
 * timer whose tick rewrites the caption and time until nothing is left.
 */
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "state/people/BoozeManager.h"

#include <cstdlib>

namespace zk {
namespace {

using namespace Palette;

constexpr Size WindowSize{726, 579}, Row{676, 99};
// The timer is added and removed by this name, so the calls must agree on it.
constexpr std::string_view Timer = "HangUpCopyInfoUI_tick";
constexpr Color Edge{20, 30, 38, 255};

// Banquets that are being held, and the way to them.
class BoozeGoingModule : public UIModule {
protected:
    void build() override {
        auto* window = _root->add<Window>(WindowSize, "word/yanhui_zi_yanhuijinxingzhong.png", WindowType::SecondLevel);
        window->onClose({this, &BoozeGoingModule::onClose});
        auto* head = window->add<Node>()->pos(0, 188);
        head->add<Sprite9>("image/duanzao_ditu.png", Size{Row.width, 66});
        _caption = head->add<Label>("剩余时间：", 20, COLOR_Q_9)->anchor(0, .5f)->pos(-316, 0);
        _time = head->add<Label>("", 20, COLOR_NEW_10)->anchor(0, .5f)->pos(-212, 0);
        head->add<Button>(UIUtil::YELLOW)
            ->face("word/yanhui_zi_woyeyaoyuyue.png")
            ->size(162, 52)
            ->pos(242, 0)
            ->onTap({this, [] { the<ModuleManager>().open("BoozeMain"); }});
        std::vector<const BoozeGrade*> grades = the<BoozeManager>().getBoozeCfg();
        // Bounded by both sizes: _rows has room for 4, and a shorter list of grades leaves the
        // last rows unbuilt.
        for (int i = 0; i < int(std::size(_rows)) && i < int(grades.size()); ++i)
            addRow(window, i, *grades[std::size_t(i)]);
    }
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&BoozeGoingModule::onGCGetBoozeDataRsp, isRegister);
        registerCmd(&BoozeGoingModule::onGCCopyActivityStateNotify, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // The rows show neither texts nor the "none" picture until the answer to this comes.
        the<BoozeManager>().requestGoingBooz();
        readTime();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &BoozeGoingModule::onClose});
    }
    void doUnLoad(const Data& loadData) override {
        // Otherwise tick would go on writing to the labels after the page is unloaded.
        the<SchedulerCaller>().removeCaller(Timer);
        UIModule::doUnLoad(loadData);
    }

private:
    struct GradeRow {
        // Parent of the three lines, so that they are shown and hidden together. Null marks a row
        // that was never built.
        Node* texts = nullptr;
        Label *host = nullptr, *theme = nullptr;
        Sprite* none = nullptr;
        Button* join = nullptr;
    };

    void addRow(Node* window, int i, const BoozeGrade& grade) {
        GradeRow& row = _rows[i];
        // Rows follow each other at 101, their height and a gap of 2: 98, -3, -104, -205.
        auto* at = window->add<Node>()->pos(0, 98 - (Row.height + 2) * float(i));
        at->add<Sprite9>("image/duanzao_ditu.png", Row);
        at->add<Sprite>("word/jiuyandi" + std::to_string(i + 1) + ".png")->scale(1.3f)->pos(-250, 0);
        row.texts = at->add<Node>()->visible(false);
        auto addLine = [&](float y, std::string_view caption, std::string_view text, Color color) {
            float x = -150;
            // Moves x past the caption, so the text begins where the caption ends: after a caption
            // 90 wide it starts at -60. The text's label is returned, for the answer to fill in.
            x += row.texts->add<Label>(caption, 18, COLOR_Q_9)->outline(Edge)->anchor(0, .5f)->pos(x, y)->width();
            return row.texts->add<Label>(text, 18, color)->outline(Edge)->anchor(0, .5f)->pos(x, y);
        };
        row.host = addLine(28, "摆宴玩家：", "", COLOR_NEW_12);
        row.theme = addLine(0, "摆宴主题：", "", COLOR_NEW_12);
        // Room in all: 5 tables for 10 each give 50. It comes from the grade's settings, so no
        // answer changes it.
        addLine(-28, "容纳人数：", std::to_string(grade.tableNum * grade.containNum), COLOR_NEW_3);
        row.none = at->add<Sprite>("word/yanhui_zi_yiduanzi.png")->visible(false);
        row.join = at->add<Button>(UIUtil::GREEN)->face("word/yanhui_zi_woyaocanyu.png")->size(142, 54)->pos(246, 0);
        // i is copied, as the tap comes long after this call. Row 0 stands for grade 1.
        row.join->onTap({this, [this, i] {
                             the<BoozeManager>().onClickHaninBooze(i + 1);
                             onClose();
                         }});
    }

    void onGCGetBoozeDataRsp(const GCGetBoozeDataRsp&) {
        for (int i = 0; i < int(std::size(_rows)); ++i) {
            GradeRow& row = _rows[i];
            if (!row.texts) continue;
            // Rows are matched by place, not by key, so getBoozeCfg has to list the grades in the
            // order 1, 2, 3, 4. Null means that none of this grade is going on, which swaps the
            // texts for the picture and greys the button.
            const BoozeRow* going = the<BoozeManager>().getGoing(i + 1);
            row.texts->visible(going);
            row.none->visible(!going)->grey(!going);
            row.join->grey(!going, true);
            if (going) row.host->text(going->playerName), row.theme->text(going->boozeName);
        }
    }

    // ---- the activity's time: above 0 it runs, below it is to open

    void onGCCopyActivityStateNotify(const GCCopyActivityStateNotify&) { readTime(); }
    void readTime() {
        // The timer is added before the first tick, because tick removes it when the time is 0;
        // the other way round it would run on after the end. The direct tick fills the labels
        // without waiting for the timer.
        the<SchedulerCaller>().addCaller(Timer, {this, &BoozeGoingModule::tick}, 0, 1);
        tick();
    }
    void tick() {
        int left = the<CopyManager>().getCopyActivityTime(CopyDef::COPY_BOOZE_ACT_ID);
        // Exactly 0 is the end: the timer stops, and a later state notice starts it again through
        // readTime.
        if (!left) {
            the<SchedulerCaller>().removeCaller(Timer);
            return void(_time->text("已结束"));
        }
        // The sign picks the caption and abs the length: 90 means 90 seconds left, -90 means that
        // it opens in 90 seconds.
        _caption->text(left > 0 ? "剩余时间：" : "开启时间：");
        _time->text(GameUtil::getCountTimeStr2(std::abs(left), true).value_or("00时00分00秒"));
    }

    GradeRow _rows[4];
    Label *_caption = nullptr, *_time = nullptr;
};

} // namespace
ZK_MODULE(BoozeGoingModule)
} // namespace zk
