/*
 * Shows a button for the attacker that is reported and turns a tap on it into an attack event. A
 * career in HOSTILITY_CHANGE_EVENT builds the button or changes its face, and 0 takes it away.
 * Apart from that, MAIN_CHAT_MOVE slides the whole root sideways, so the button can come and go
 * while the root is out of its place.
 */
#include "module/modules/HostilityModule/HostilityModule.h"

#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Scene.h"
#include "events/Combat.h"
#include "events/Main.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/TipsWordManager.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"

namespace zk {

ZK_MODULE(HostilityModule)

namespace {

constexpr std::string_view Background = "#main2plist/zhujiemian_huhuandi.png", TipTimer = "hostility_lock_tips";
constexpr Point FromCorner{-376, 147}; // from the lower right corner, beside the dodge
constexpr int LeastLevel = 40;
constexpr double TipPause = 10;
constexpr float Away = 500;
constexpr std::uint32_t GlowMovie = 0x94100029;

// Worked out at each call from the present screen: a width of 1136 gives x = 1136 - 376 = 760.
Point home() { return {the<Scene>().size().width + FromCorner.x, FromCorner.y}; }
std::string_view faceOf(int career) {
    return career == 2 ? "#main2plist/cm_but_nv_normal.png" : "#main2plist/cm_but_nan_normal.png";
}

} // namespace

void HostilityModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::HOSTILITY_CHANGE_EVENT, &HostilityModule::updateIcon, isRegister);
    addEvent(EventName::MAIN_CHAT_MOVE, &HostilityModule::onMovePanel, isRegister);
}

void HostilityModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    // The root may have been left moved away or pressed small by the last showing. Place, scale
    // and _isAway are reset together, since onMovePanel relies on the flag matching the place.
    _root->pos(home())->pin(1, 0)->scale(1);
    _isAway = false;
}

void HostilityModule::doUnLoad(const Data& loadData) {
    clear();
    the<SchedulerCaller>().removeCaller(TipTimer);
    UIModule::doUnLoad(loadData);
}

void HostilityModule::clear() {
    // The glow hangs on the root, not on the button, so removing the button alone would leave it
    // playing.
    if (_glow) std::exchange(_glow, nullptr)->dispose();
    if (_button) _button->remove();
    _button = nullptr, _face = nullptr;
}

void HostilityModule::updateIcon(int career) {
    if (career == 0) return clear(); // also when the player was raised meanwhile
    if (the<RoleManager>().getLevel() < LeastLevel) return;
    if (!_button) {
        _button = _root->add<Node>();
        _button->add<Sprite>(Background)->onTouch({this, &HostilityModule::onSelect});
        // The background's own shape, slightly smaller, is the stencil that cuts the face, so the
        // rim stays visible around it.
        auto* clip = _button->add<StencilNode>(Ref<Node>((new Sprite(Background))->scale(.95f)), 0.f);
        _face = clip->add<Sprite>(faceOf(career));
        _glow = ZelkUtil::playMovie({.movieName = GlowMovie, .parent = _root.get(), .loopTime = -1});
    }
    _face->picture(faceOf(career));
    showTips();
}

void HostilityModule::showTips() {
    int copyType = the<CopyManager>().getCopyType();
    // The tip belongs to these two copies only, and it is held back while the caller from the last
    // tip still waits.
    if ((copyType != CopyDef::Escort && copyType != CopyDef::WorldBoss) || the<SchedulerCaller>().hasCaller(TipTimer))
        return;
    // The call itself does nothing. Its presence for ten seconds is what hasCaller asks about
    // above.
    the<SchedulerCaller>().addCaller(TipTimer, {this, [](double) {}}, 1, TipPause);
    the<TipsWordManager>().showKey("copy_new_fanjimoshigongji");
}

Claim HostilityModule::onSelect(const TouchEvent& event) {
    constexpr int BackTag = 1;
    if (event.phase == TouchEvent::Began || event.phase == TouchEvent::Moved) {
        _root->scale(.8f);
    } else if (!_root->action(BackTag)) {
        _root->run(scaleTo(.2f, 1)->ease("backOut")->tag(BackTag));
        // A touch that stops in some other way only lets the button spring back.
        if (event.phase == TouchEvent::Ended) the<EventManager>().dispatchEvent(EventName::HOSTILITY_ATTACK_EVENT);
    }
    return true;
}

void HostilityModule::onMovePanel(const std::string& way) {
    bool away = way != "up";
    // A repeated message for the same state starts no new slide. The goal is counted from home(),
    // not from where the root is, so a slide begun during another one still ends at the right
    // place.
    if (std::exchange(_isAway, away) != away) _root->run(moveXTo(.3f, home().x + (away ? Away : 0))->ease("backOut"));
}

} // namespace zk
