/*
 * Keeps a row of pulsing icons, a banner for automatic walking or fighting, and a line shared by
 * the experience rate and timed tips. Everything is driven by events and one server notice, and
 * drawn into nodes that doLoad creates. Icons live in _entries, whose order gives their places, so
 * each change ends in placeEntries(). The banner is the single node _act: while it is set no other
 * is put up, and hideActTips() clears it together with the way it stands for. A tip hides the
 * experience rate until its text is empty again.
 */
#include "module/modules/MainModule/TipsIconModule.h"

#include "base/Log.h"
#include "core/Tables.h"
#include "core/TriggerManager.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Combat.h"
#include "events/Module.h"
#include "module/manager/Busy.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/GameEnum.h"
#include "state/player/FuncManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldManager.h"
#include "tables/Copy.h"
#include "tables/Main.h"

namespace zk {

ZK_MODULE(TipsIconModule)

namespace {

constexpr std::string_view Second = "tips_left_time_update";
constexpr float SlotWidth = 56;
constexpr Point Place{-205, 165}; // from the middle of the lower edge
constexpr Size ControlSize{110, 38};

} // namespace

void TipsIconModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::MAIN_SHOW_TIPS_ICON, &TipsIconModule::onShowTipsIconEvent, isRegister);
    addEvent(EventName::SKILL_ICON_MOVE, &TipsIconModule::onSkillMove, isRegister);
    addEvent(EventName::TIPS_ICON_SET_VISIBLE, &TipsIconModule::onVisible, isRegister);
    addEvent(EventName::HERO_TASK_AUTO_MOVING, &TipsIconModule::onShowFindWay, isRegister);
    addEvent(EventName::HERO_BATTLE_AUTO_FIGHTING, &TipsIconModule::onShowBattle, isRegister);
    addEvent(EventName::TIPSICON_FLYBTN_DRESS_EFFECT, &TipsIconModule::fly, isRegister);
    addEvent(EventName::TIPS_ADD_TEXT_EVENT, &TipsIconModule::onShowTips, isRegister);
    addEvent(EventName::WORLD_ENTER_END, &TipsIconModule::onEnterWorldEnd, isRegister);
    // Any window opening or closing may change whether the player is talking, so both events check
    // the banner again.
    addEvent(EventName::MODULABLE_LOADED, &TipsIconModule::onScreen, isRegister);
    addEvent(EventName::MODULABLE_UNLOADED, &TipsIconModule::onScreen, isRegister);
    registerCmd(&TipsIconModule::onExpRate, isRegister);
}

void TipsIconModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    // Place is an offset from the middle: on a scene 1280 wide x is 640 - 205 = 435, and the pin
    // ties it to the middle of the lower edge.
    _root->pos(the<Scene>().size().width / 2 + Place.x, Place.y)->pin(.5f, 0);
    _icons = _root->add<Node>();
    _controls = _root->add<Node>(); // stay while the icons make room
    // The rate and the tip below lie in almost the same spot, so the code that shows one has to
    // look at the other.
    _exp = _root->add<Node>()->pos(200, -45)->visible(false);
    _exp->add<Sprite9>("#main2plist/zhujiemian_xitongtishitiao.png", Size{240, 27});
    _exp->add<Sprite>("#main2plist/zhujiemian_jingyanfen_6.png")->pos(-60, 0);
    _expText = _exp->add<Label>("", 18.f, Palette::COLOR_6)->anchor(0, .5f)->pos(-35, 0);
    _tip =
        _root->add<Label>("", 22.f, Palette::COLOR_8)->outline({30, 30, 30, 255}, 2)->anchor(.5f, .5f)->pos(205, -45);
    // Neither value is cleared on unloading, so a new load starts them afresh to match its empty
    // labels.
    _earns = false, _tipEnd = 0;
}

void TipsIconModule::doUnLoad(const Data& loadData) {
    // Stops the tick before the label it would write to goes away.
    the<TriggerManager>().delSecTrigger(Second);
    _entries.clear();
    _act = nullptr;
    UIModule::doUnLoad(loadData);
}

// ---- icons

void TipsIconModule::onShowTipsIconEvent(const TipsIconEvent& event) {
    if (!event.isShow) return removeIcon(event.index);
    // The index identifies an entry: a second event for it changes the one that is there instead
    // of adding another icon.
    auto found =
        std::find_if(_entries.begin(), _entries.end(), [&](const Entry& entry) { return entry.index == event.index; });
    // Wraps what a tap should do. The index and the callback are copied, since the event is gone
    // by the time of the tap. Without a callback the tap takes the icon away, and its control with
    // it.
    auto act = [this, index = event.index](const Callback<void(int)>& wanted) {
        return Callback<void(Button*)>(this, [this, index, wanted] { wanted ? wanted(index) : removeIcon(index); });
    };
    if (found == _entries.end()) {
        const TipsIconConfig* cfg = require<TipsIconConfig>().find(event.index);
        if (!cfg) {
            if (LOG_LEVEL > 0) WRITE_ERROR("get tips icon cfg error index=" + std::to_string(event.index), "Main");
            return;
        }
        auto* icon = _icons->add<Button>("#main2plist/" + cfg->image);
        icon->name("tip" + std::to_string(event.index))->onTap(act(event.callback));
        icon->run(sequence({scaleTo(.25f, 1.05f), scaleTo(.25f, .95f)})->forever());
        // Insertion can move the vector's storage, so found is taken from its result and stays
        // valid for the control below.
        found = _entries.insert(_entries.end(), Entry{event.index, icon, nullptr});
    }
    // The control follows the latest event: the old one goes first, and a new one comes only if
    // the event carries controlData.
    if (found->control) std::exchange(found->control, nullptr)->remove();
    if (event.controlData) {
        auto* control =
            _controls->add<Button>("#common2plist/cm_but_qianhuang_normal.png", event.controlData->name, 18.f);
        control->size(ControlSize)->onTap(act(event.controlData->clickFun));
        found->control = control;
    }
    placeEntries();
}

// An index that is not in the list removes nothing. Both nodes have to be taken from their parents
// here, since erasing the entry only drops its references.
void TipsIconModule::removeIcon(int index) {
    std::erase_if(_entries, [index](const Entry& entry) {
        if (entry.index != index) return false;
        entry.icon->remove();
        if (entry.control) entry.control->remove();
        return true;
    });
    placeEntries();
}

// Places come from the order alone, so a gap closes by itself: three entries stand at -130, -74
// and -18, and after the first is removed the others move to -130 and -74.
void TipsIconModule::placeEntries() {
    float x = -130;
    for (const Entry& entry : _entries) {
        entry.icon->pos(x, 0);
        if (entry.control) entry.control->pos(x, -45);
        x += SlotWidth;
    }
}

// ---- what the hero does by himself: one banner at a time

void TipsIconModule::onShowFindWay(const WayTarget& target) {
    // A target without a scene means that the walk is over.
    if (!target.sceneId) return hideActTips();
    // A target that comes while a banner is up is not stored, so _way keeps belonging to the walk
    // that its banner announced.
    if (_act) return;
    const WorldConfig* scene = the<WorldManager>().getWorldCfg(the<WorldManager>().getQuarnel().getWorldId());
    _way = target;
    showAct("word/zhujiemian_zi_zidongxunlu.png",
            the<FuncManager>().getFuncState(ENUM::FUNC_ID::FLY) && scene && scene->flyCfg != 1);
}

// The end of a fight takes down whichever banner is up; the start of one puts up its own only if
// the place is free. There is no flying from it, as a fight has no target.
void TipsIconModule::onShowBattle(bool fights) {
    if (!fights) hideActTips();
    else if (!_act) showAct("word/zhujiemian_zi_zidongzhandou.png", false);
}

void TipsIconModule::showAct(std::string_view words, bool canFly) {
    // The banner is created even while the player talks, only hidden, so that onScreen can bring
    // it back afterwards.
    _act = _root->add<Node>()->pos(205, 45)->visible(!isPlayerTalking());
    auto* banner = _act->add<Sprite>(words);
    for (int dot = 0; dot < 2; ++dot) {
        auto* sprite =
            _act->add<Sprite>("image/zhujiemian_zi_dian.png")->pos(banner->width() / 2 + 12 + float(dot) * 12, -6);
        // The two delays of a dot add up to .25, so both loops last .85 seconds and the second dot
        // stays a quarter of a second behind the first for good.
        sprite->run(
            sequence({delay(.25f * float(dot)), fadeOut(.3f), fadeIn(.3f), delay(.25f * float(1 - dot))})->forever());
    }
    if (canFly)
        _act->add<Button>("#main2plist/cm_but_feixie_normal.png")
            ->name("fly")
            ->pos(banner->width() / 2 + 70, 0)
            ->onTap({this, &TipsIconModule::fly});
}

// They would stand between the buttons of a result, and behind the choice of a dead man.
void TipsIconModule::onScreen(const std::string&) {
    if (_act) _act->visible(!isPlayerTalking());
}

void TipsIconModule::hideActTips() {
    // The search data is reset only when a banner was really up; repeated end events do nothing.
    if (!_act) return;
    std::exchange(_act, nullptr)->remove();
    _way = {};
    the<TaskFindWayManager>().resetOldFindInfo();
}

void TipsIconModule::fly() {
    // This is reached by the button and by an event from outside. Asking for the button's node
    // makes the event obey the same conditions under which showAct offered flying.
    if (_act && _act->child("fly") && _way.sceneId) the<TaskFindWayManager>().flyway(_way);
}

// ---- what he earns, and lines of a copy in its place

void TipsIconModule::onExpRate(const GCPlayerOnLineExpRateNotify& notify) {
    _earns = notify.onLineExpRate > 0;
    _expText->text(GameUtil::getQMoneyNumShow(double(notify.onLineExpRate)));
    // The rate is stored and written even under a tip, so it is up to date when the tip ends.
    _exp->visible(_earns && _tip->text().empty());
}

void TipsIconModule::onShowTips(const CopyTip& tip) {
    _tip->text(tip.text);
    _exp->visible(_earns && tip.text.empty());
    // The end is a point on the running clock: a tip of 5 seconds put up at 100 ends with the
    // first tick at 105 or later. A new tip overwrites both text and end.
    _tipEnd = the<Clock>().running() + tip.time;
    if (tip.text.empty()) the<TriggerManager>().delSecTrigger(Second);
    else the<TriggerManager>().addSecTrigger(Second, {this, &TipsIconModule::onSecond});
}

void TipsIconModule::onSecond() {
    // An empty tip clears the text, brings the rate back if there is one, and stops this tick.
    if (the<Clock>().running() >= _tipEnd) onShowTips({});
}

void TipsIconModule::onEnterWorldEnd() {
    // A rate belongs to the world just left; the next notice has to bring a new one.
    _earns = false;
    _exp->visible(false);
}

} // namespace zk
