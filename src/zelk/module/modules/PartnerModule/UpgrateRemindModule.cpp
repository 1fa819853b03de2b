/*
 * Warns the player of a blessing that is about to run out. BlessingReminder searches his growth
 * data for the next end, tells of it once he is in the game, and keeps one named timer for the
 * moment an hour before an end. Both growth responses and each warning from the timer set that
 * timer anew. UpgrateRemind is the window that gets opened: it draws the blessing of the type it
 * was given and draws it again when the server clears it.
 */
#include "core/InGame.h"
#include "core/SchedulerCaller.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "loaddata/Partner.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/Countdown.h"
#include "module/common/window/PopWindow.h"
#include "module/manager/ByItself.h"
#include "module/modules/PartnerModule/GrowthParts.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/growth/GrowthSystemManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size Frame{471, 455}, Bar{360, 20}, Wide{210, 52};
constexpr float Left = -200;
// isRaising and leave both go through this list, so a screen entered here counts as raising and is
// also closed when the player puts it off.
constexpr std::string_view Screens[] = {PartnerData::key, PetData::key, GrowthUpData::key, "Child"};

bool isRaising() {
    return std::ranges::any_of(Screens, [](std::string_view key) { return the<ModuleManager>().isOpen(key); });
}

// The blessing of a growth system, and when it will be gone. Whoever is raising one can go on or leave it.
class UpgrateRemind : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&UpgrateRemind::onGCClearBlessingNotify, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto asked = loadData.as<UpgrateRemindData>();
        _type = asked.type;
        auto* window = _root->add<PopWindow>(PopWindowOptions{.winSize = Frame,
                                                              .isMask = true,
                                                              .isCloseBtn = false,
                                                              .onExitCallBack = {this, &UpgrateRemind::closeSelf},
                                                              .btnMode = PopWindowOptions::None});
        window->add<Sprite>("word/zhujiemian_zi_jinjiezhufuzhi.png")->pos(0, 194);
        window->add<Sprite9>("image/lingchong_jindudi.png", Size{Bar.width + 10, Bar.height + 8})->pos(0, 150);
        _strip = window->add<ProgressBar>("image/lingchong_jindutiao.png", Bar)->anchor(.5f, .5f)->pos(0, 150);
        _stripValue = window->add<Label>("", 16, COLOR_NEW_12)->outline({20, 30, 38, 255})->pos(0, 150);
        auto* caption = window->add<Label>("祝福值清空倒记时:", 18, COLOR_NEW_12)->anchor(0, .5f)->pos(Left, 114);
        // The countdown starts 8 after the measured end of the caption, so another wording moves
        // it along.
        _time = window->add<Countdown>(18.f, COLOR_NEW_14)->anchor(0, .5f)->pos(Left + caption->width() + 8, 114);
        float y = 84;
        auto line = [&](std::string_view text, Color color) {
            // exchange hands out the present y and lowers it by 28 for the next line, so the eight
            // lines run from 84 down to -112, above the buttons at -188.
            window->add<Label>(text, 18, color)->anchor(0, .5f)->pos(Left, std::exchange(y, y - 28));
        };
        line("祝福值可以增加人物的临时属性", COLOR_NEW_12);
        line("祝福值清零时，临时属性也将消失", COLOR_NEW_12);
        line("什么是祝福值", COLOR_Q_9);
        line("进阶失败后获得祝福值，祝福值越高成功的几率", COLOR_NEW_12);
        line("越大", COLOR_NEW_12);
        line("祝福值清空时间", COLOR_Q_9);
        line("24小时后祝福值將被清空，一次性完成进阶", COLOR_NEW_12);
        line("可避免祝福值损失", COLOR_NEW_12);
        auto button = [&](std::string_view words, float x, void (UpgrateRemind::*handler)()) {
            window->add<Button>(UIUtil::GREEN)->face(words)->size(Wide)->pos(x, -188)->onTap({this, handler});
        };
        // tell sets isBtn when a raising screen is open: there the player can stay or leave,
        // elsewhere one button merely closes the window.
        if (asked.isBtn) {
            button("word/zhujiemian_zi_qiangshijianjixujinjie.png", -112, &UpgrateRemind::stay);
            button("word/zhujiemian_zi_shaohouzaishuo.png", 112, &UpgrateRemind::leave);
        } else {
            button("word/fubentongguan_zi_wozhidaole.png", 0, &UpgrateRemind::stay);
        }
        // This comes last because update writes to the bar, the number and the countdown made
        // above.
        update();
    }

private:
    void update() {
        const GrowthData* data = the<GrowthSystemManager>().getGrowthData(_type);
        std::int64_t value = data ? data->blessing : 0, most = the<GrowthSystemManager>().getCurMaxBlessingValue(_type);
        // The division is done in double, as whole numbers would give 0 for each value below the
        // maximum; 300 of 1200 fills 25 percent.
        _strip->percent(float(100 * double(value) / double(most)));
        _stripValue->text(std::to_string(value));
        growth::showBlessingTime(_time, _type);
    }
    void stay() { closeSelf(); }
    void leave() {
        closeSelf();
        for (std::string_view screen : Screens) the<ModuleManager>().close(screen);
    }
    // The message merely says which type was cleared; the value shown is read again from the
    // manager.
    void onGCClearBlessingNotify(const GCClearBlessingNotify& cleared) {
        if (cleared.growthType == _type) update();
    }

    int _type = 1;
    ProgressBar* _strip = nullptr;
    Label* _stripValue = nullptr;
    Countdown* _time = nullptr;
};
ZK_MODULE(UpgrateRemind)
ZK_COMES_AS(Greeting, [](const Data& loadData) { // the blessing is still there
    // A type without growth data counts as having no blessing, just like one whose blessing is 0.
    const GrowthData* data = the<GrowthSystemManager>().getGrowthData(loadData.as<UpgrateRemindData>().type);
    return data && data->blessing > 0;
})

// Tells after the login of a blessing that will run out, and again when its last hour begins.
class BlessingReminder : public BaseManager {
public:
    // Either response can bring other blessings or other end times, so each of them replaces the
    // timer.
    void registerAll(bool isRegister) override {
        Processable::registerCmd(&BlessingReminder::onGCGrowthSystemRsp, isRegister);
        Processable::registerCmd(&BlessingReminder::onGCUpgradeGrowthRsp, isRegister);
    }
    void clear() override { the<SchedulerCaller>().removeCaller(Timer); }

    // Unlike schedule, this takes the earliest end however near it is, so a blessing already in
    // its last hour is told of too.
    void remind() {
        int type = 0;
        if (!isRaising() && endOfNext(type)) tell(type); // else he sees it anyway
    }

private:
    static constexpr std::string_view Timer = "BlessingReminder_lastHour";
    static constexpr double LastHour = 3600;

    void onGCGrowthSystemRsp(const GCGrowthSystemRsp&) { schedule(); }
    void onGCUpgradeGrowthRsp(const GCUpgradeGrowthRsp&) { schedule(); }

    // The blessing that runs out next after that moment; 0 when none does.
    static double endOfNext(int& type, double after = 0) {
        auto& manager = the<GrowthSystemManager>();
        double next = 0;
        for (const auto& [system, data] : manager.getMyGrowthSystemData()) {
            // surplusTime counts from the moment that getTimeStart gives for the system, not from
            // now, so the sum is a fixed point in time.
            double end = double(manager.getTimeStart(system)) + data.surplusTime;
            // Passes over systems without time or blessing, ends not later than the given moment,
            // and ends no earlier than the best so far. With ends at 5000 and 9000 and after at
            // 6000, the result is 9000. Of two equal ends the first one met stays, and type is
            // left alone if nothing fits.
            if (data.surplusTime <= 0 || data.blessing <= 0 || end <= after || (next && end >= next)) continue;
            next = end;
            type = system;
        }
        return next;
    }
    // Whether he is raising is asked now and not when the timer was set, as he may have opened or
    // closed a screen since.
    static void tell(int type) {
        UpgrateRemindData reminder{.type = type, .isBtn = isRaising()};
        if (reminder.isBtn) the<ModuleManager>().open(reminder); // over the screen that it is about
        else the<UIManager>().pushWaitingOpenModule(UpgrateRemindData::key, Data(reminder));
    }
    void schedule(double later = 0) { // seconds after this moment
        int type = 0;
        // At 10000, from is 13600. An end at 12000 is passed over, being less than an hour away,
        // while one at 15000 gives a wait of 1400 seconds, so the warning comes at 11400, exactly
        // 3600 before that end.
        double from = GameUtil::getTimerS() + LastHour, end = endOfNext(type, from + later);
        // The old timer goes before the check below, so that none is left behind when no blessing
        // qualifies any more.
        the<SchedulerCaller>().removeCaller(Timer);
        if (!type) return;
        auto begin = [this, type] {
            tell(type);
            // When the timer fires, the end just told of lies about at from. Searching from a
            // second later keeps the same blessing from being found and told of again.
            schedule(1);
        };
        the<SchedulerCaller>().addCaller(Timer, {this, begin}, 1, end - from);
    }
};
ZK_MANAGER(BlessingReminder)
ZK_IN_GAME(16, [] { the<BlessingReminder>().remind(); })

} // namespace
} // namespace zk
