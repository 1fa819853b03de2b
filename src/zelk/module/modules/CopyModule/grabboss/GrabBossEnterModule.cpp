/*
 * Draws the window around the two pages and keeps a countdown under them. doLoad builds the frame,
 * writes the countdown once, starts a repeating timer if there is something to count, and then
 * shows the requested page through choose. Tabs, if the look has them, lead to the same choose.
 * The look given to the constructor settles title, countdown texts and tabs, so a derived class
 * needs no code of its own beyond it.
 */
#include "module/modules/CopyModule/grabboss/GrabBossEnterModule.h"

#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "engine/CheckBox.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Boss.h"
#include "module/UIManager.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"

namespace zk {
namespace {

constexpr std::string_view Timer = "GrabBossEnterModule:updateLeftTime";
constexpr std::string_view Names[] = {"GrabBossActPanel", "GrabBossRankPanel"};
constexpr Size Frame{666, 440}, Place{638, 326};
constexpr Point PlaceAt{0, -6};

// The sign carries the state: negative until the opening, positive until the end, zero when
// closed.
int leftTime() { return the<CopyManager>().getCopyActivityTime(CopyDef::COPY_ID_GRAB_BOSS); }

} // namespace

GrabBossEnterModule::GrabBossEnterModule()
    : GrabBossEnterModule(Look{"word/bangpai_zi_shachangzhengba.png", "copy_grab_boss_open_last_time",
                               "copy_grab_boss_close_last_time", "copy_grab_boss_open_time"}) {}

void GrabBossEnterModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    auto* window = _root->add<Window>(Frame, "", WindowType::SpecialLevel);
    window->onClose({this, &GrabBossEnterModule::onClose});
    float top = Frame.height / 2 - 34;
    window->add<Sprite9>("image/zhanchang_biaotou.png", Size{420, 46})->pos(0, top);
    window->add<Sprite>(_look.title)->pos(0, top);
    window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Place)->pos(PlaceAt);
    // A pointer from an earlier load must not survive, since choose takes a non-null _tabs as a
    // sign that there are tabs to select.
    _tabs = nullptr;
    if (_look.hasTabs) addTabs(window);
    _left = window->add<RichText>("", 24, Palette::COLOR_NEW_6);
    _left->pos(0, -Frame.height / 2 + 32);
    updateLeftTime();
    // When closed, the text written just above stays as it is and no timer is needed.
    if (leftTime() != 0) the<SchedulerCaller>().addCaller(Timer, {this, &GrabBossEnterModule::updateLeftTime}, 0, 1);
    // Has to exist before choose, which shows the page inside it.
    _place = window->add<Node>()->pos(PlaceAt);
    choose(loadData.as<GrabBossEnterData>().openPage);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &GrabBossEnterModule::onClose});
}

void GrabBossEnterModule::doUnLoad(const Data& loadData) {
    // The timer writes to _left, so it is removed before the base class unloads.
    the<SchedulerCaller>().removeCaller(Timer);
    UIModule::doUnLoad(loadData);
}

// Beside the left edge, with pictures that are drawn for the right one.
void GrabBossEnterModule::addTabs(Node* window) {
    TabGroupLook look{.off = "#common2plist/tab_but_b_normal.png",
                      .on = "#common2plist/tab_but_b_pressed.png",
                      .fontSize = 24,
                      .offColor = Palette::COLOR_NEW_12,
                      .onColor = Palette::COLOR_NEW_12,
                      .upright = true};
    _tabs = window->add<TabGroup>(std::vector{L("grabbossenter_huodong"), L("grabbossenter_jifen")}, look,
                                  Callback<void(int)>{this, [this](int page) { choose(page); }});
    // Mirrors the whole group to turn its pictures round. That would mirror the captions too, so
    // the loop below flips them again: -1 times -1 makes them readable.
    _tabs->scaleX(-1)->pos(-Frame.width / 2 - 24, Frame.height / 2 - 60);
    for (int i = 1; i <= _tabs->count(); ++i) _tabs->tab(i)->label()->scaleX(-1);
}

void GrabBossEnterModule::choose(int page) {
    // Pages count from 1, so page 2 is Names[1]. Any other number, such as 0, hides the page and
    // leaves the tabs alone.
    if (page < 1 || page > int(std::size(Names))) return _pages.hide();
    if (_tabs) _tabs->select(page);
    _pages.show(Names[page - 1], _place);
}

void GrabBossEnterModule::updateLeftTime() {
    int time = leftTime();
    std::string_view key = time < 0 ? _look.opensIn : time > 0 ? _look.closesIn : _look.closed;
    // The timer text is made from a positive number: -90 is shown as 90 seconds to go.
    std::string text = L(key), left = GameUtil::getTimerString(time < 0 ? -double(time) : time);
    // Closed shows its text without a time. Otherwise the time replaces %s if the translation has
    // one, and is appended if not.
    if (time == 0) _left->set(text);
    else _left->set(text.find("%s") == std::string::npos ? text + left : format(text, left));
}

ZK_MODULE(GrabBossEnterModule)

} // namespace zk
