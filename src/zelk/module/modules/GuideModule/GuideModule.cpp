/*
 * Keeps the running guides in a map by id and turns guide events into calls on them. A start event
 * opens a guide at a step, jump and kill events move a running one on, and a done event takes it
 * out of the map and disposes of it. The standing guide is opened on load and again after it is
 * done, as long as the player's level is at most 40 and GuideManager allows it.
 */
#include "base/Log.h"
#include "events/Guide.h"
#include "module/Modulable.h"
#include "module/modules/GuideModule/Guide.h"
#include "state/player/RoleManager.h"
#include "state/task/GuideManager.h"

namespace zk {

// Runs the guides of the tutorial over all other screens, as long as the main screen is there.
class GuideModule : public Modulable {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data&) override { startOtherGuide(); }
    void doUnLoad(const Data&) override { clearGuide(); }

private:
    void openGuide(int guideId, int step);
    void killGuide(int guideId);
    void clearGuide();
    void startOtherGuide();
    void onStart(const GuideStep& start);
    void onJump(const GuideJumpEvent& jump);
    void onDone(int guideId);

    std::map<int, Ref<Guide>> _guides;
};

ZK_MODULE(GuideModule)

namespace {

// A guide that stands by for whoever is new, and begins again whenever it has ended.
constexpr int Standing = 9999991, LastLevel = 40;
constexpr std::string_view SoundTimer = "delay_preload_audio_schedule";
constexpr double SoundDelay = .3;

} // namespace

void GuideModule::registerAll(bool isRegister) {
    addEvent(EventName::GUIDE_START_EVENT, &GuideModule::onStart, isRegister);
    addEvent(EventName::GUIDE_DONE_EVENT, &GuideModule::onDone, isRegister);
    addEvent(EventName::GUIDE_KILL_GUIDE_EVENT, &GuideModule::killGuide, isRegister);
    addEvent(EventName::GUIDE_JUMP_GUIDE_EVENT, &GuideModule::onJump, isRegister);
}

void GuideModule::startOtherGuide() {
    if (the<RoleManager>().getLevel() <= LastLevel && the<GuideManager>().isAllowed()) openGuide(Standing, 1);
}

void GuideModule::onStart(const GuideStep& start) {
    openGuide(start.id, start.step);
    // The id is copied into the lambda because start is a reference that need not outlive this
    // call, while the timer fires .3 seconds later.
    the<SchedulerCaller>().addCaller(SoundTimer, {this, [id = start.id] { the<GuideManager>().preloadAudio(id); }}, 1,
                                     SoundDelay);
}

void GuideModule::openGuide(int guideId, int step) {
    if (guideId <= 0 || step <= 0) return;
    if (_guides.contains(guideId)) {
        if (LOG_LEVEL > 0) WRITE_ERROR("guide had begin. guide id is " + std::to_string(guideId), "guide");
        return;
    }
    Ref<Guide> guide = new Guide;
    if (!guide->load(guideId)) return;
    // The entry has to be made before startGuide(): onDone() looks guides up here, so one that
    // ended inside that call would be missed and its late entry would block the id.
    _guides[guideId] = guide; // it may be over at once
    guide->startGuide(step);
}

void GuideModule::killGuide(int guideId) {
    // The Ref made here keeps the guide alive through jumpToStep(), should the jump end it and
    // onDone() erase its entry.
    if (auto found = _guides.find(guideId); found != _guides.end()) Ref(found->second)->jumpToStep();
}

void GuideModule::onJump(const GuideJumpEvent& jump) {
    if (auto found = _guides.find(jump.guideId); found != _guides.end()) Ref(found->second)->jumpToStep(jump.step);
}

void GuideModule::onDone(int guideId) {
    auto found = _guides.find(guideId);
    if (found == _guides.end()) return;
    Ref<Guide> guide = found->second;
    the<EventManager>().dispatchEvent(EventName::GUIDE_STEP_CHANGE, GuideStep{guideId, 0});
    guide->dispose();
    // Erased by id and not through found, since the event and dispose() run other code that may
    // have changed the map by now.
    _guides.erase(guideId);
    WRITE_INFO("guide done. guide id is " + std::to_string(guideId), "guide");
    // The entry is gone by now, so openGuide() does not refuse the id as already running.
    if (guideId == Standing && isLoaded()) startOtherGuide();
}

void GuideModule::clearGuide() {
    the<SchedulerCaller>().removeCaller(SoundTimer);
    // The map is emptied first, so an onDone() set off by a jump finds nothing and cannot disturb
    // the loop.
    for (auto& [id, guide] : std::exchange(_guides, {})) {
        guide->jumpToStep();
        guide->dispose();
    }
}

} // namespace zk
