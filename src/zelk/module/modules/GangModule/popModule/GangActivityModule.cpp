/*
 * Pops up a window about one guild activity, with its picture, description, a running countdown
 * and a button into the guild's city. The index in the load data picks the config, and GangManager
 * supplies the time, which countDown turns into text. A start notice from the server starts the
 * timer again, and arriving in the city closes the window.
 */
#include "base/Numbers.h"
#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Guild.h"
#include "events/Main.h"
#include "loaddata/Gang.h"
#include "module/common/window/PopWindow.h"
#include "module/modules/GangModule/popModule/GangPopup.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameEnum.h"
#include "protocol/World.h"
#include "state/people/GangManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size Frame{470, 390}, Stage{430, 168};
constexpr Color Edge{20, 30, 38, 255};

// The sign of time carries the state: 0 is not begun, above 0 is running, below 0 is the time left
// until it begins. So -125 becomes 125 and is shown as 2 and 5. The clamped subtraction is there
// because negating the smallest int would overflow.
std::string textOf(int time) {
    if (time == 0) return L("gang_wei_kai_shi");
    if (time > 0) return L("gang_huo_dong_jin_xing");
    int left = subClamped(0, time);
    return L("gang_huo_dong_kai_shi", left / 60, left % 60);
}

} // namespace

// Tells of an activity of the guild, and leads to its city.
class GangActivityModule : public GangPopup {
protected:
    void registerAll(bool isRegister) override {
        GangPopup::registerAll(isRegister);
        registerCmd(&GangActivityModule::showTime, isRegister);
        registerCmd(&GangActivityModule::onGCEnterSceneRsp, isRegister);
    }

    void doLoad(const Data& loadData) override {
        GangPopup::doLoad(loadData);
        const GangActivityConfig* cfg = require<GangActivityConfig>().find(loadData.as<GangActivityData>().index);
        // A copy, which countDown later compares by id. With an unknown index the window still
        // opens, on the default values.
        _activity = cfg ? *cfg : GangActivityConfig{};
        auto* window = _root->add<PopWindow>(PopWindowOptions{.winSize = Frame,
                                                              .isMask = true,
                                                              .onExitCallBack = {this, &GangActivityModule::closeSelf},
                                                              .btnMode = PopWindowOptions::None});
        window->add<Sprite>(_activity.name)->pos(0, 166);
        window->add<Sprite>(_activity.image)->size(Stage)->pos(0, 62);
        window->add<Label>(_activity.desc, 20, COLOR_NEW_12)->wrap(Stage.width)->anchor(.5f, .5f)->pos(0, -46);
        _time = window->add<Label>("", 24, COLOR_NEW_10)->outline(Edge)->pos(0, -88);
        window->add<Button>(UIUtil::YELLOW_FLOWER, L("gang_li_ke_qian_wang"))
            ->size(250, 65)
            ->pos(0, -144)
            ->onTap({this, [] { the<GangManager>().enterGangCity(); }});
        // The handler doesn't read its message, so an empty one will do to start the timer and
        // fill in the text at once. It must come after _time is made, because countDown writes to
        // that label.
        showTime({});

        auto& events = the<EventManager>();
        events.dispatchEvent(EventName::GANG_REMOVE_BTN_STATE, std::string("activity"));
        events.dispatchEvent(EventName::ICON_FULL_STATE_CHANGE_EVENT,
                             IconStateEvent{.state = "delete", .type = ENUM::ICON_ID::GANG});
        the<GangManager>().setActivityState();
    }
    void doUnLoad(const Data& loadData) override {
        // The timer is registered by name with a scheduler outside this window, so it has to be
        // removed here; otherwise countDown could go on writing to a label that is gone.
        the<SchedulerCaller>().removeCaller(Timer);
        GangPopup::doUnLoad(loadData);
    }

private:
    static constexpr std::string_view Timer = "Gang_Activity_Timer";

    void onGCEnterSceneRsp(const GCEnterSceneRsp& entered) {
        // Entering other scenes leaves the window open.
        if (entered.sceneId == GangManager::CITY_SCENE) closeSelf();
    }
    void showTime(const GCGangActivityStartNotify&) {
        the<SchedulerCaller>().addCaller(Timer, {this, &GangActivityModule::countDown}, 0, 1);
        // Called directly too, so that the label is right before the timer's first turn.
        countDown();
    }
    void countDown() {
        auto running = the<GangManager>().getActivityData();
        // With no activity, or with another one than this window is about, left is 0: the text
        // says that it hasn't begun and the timer stops.
        int left = running && running->cfg.id == _activity.id ? running->time : 0; // below 0 until it begins
        _time->text(textOf(left));
        // At 0 there is nothing left to count. A later start notice adds the timer again through
        // showTime.
        if (!left) the<SchedulerCaller>().removeCaller(Timer);
    }

    GangActivityConfig _activity;
    Label* _time = nullptr;
};
ZK_MODULE(GangActivityModule)

} // namespace zk
