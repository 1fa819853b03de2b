/*
 * Passes server answers and client events on to a SkillPanel, and casts the rage skill, on demand
 * or by itself when auto-fight and the setting allow it. Handlers filter or unpack what they get
 * and call _page, which decides what to draw. Rage, setting and auto-fight are read afresh from
 * their managers for each check, so the processor keeps no copy that could go stale. The panel has
 * to live until dispose().
 */
#include "module/modules/MainModule/processor/SkillProcessor.h"

#include "events/Combat.h"
#include "events/Guide.h"
#include "events/Main.h"
#include "protocol/Combat.h"
#include "protocol/CopyDef.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"
#include "state/world/HangupManager.h"
#include "state/world/SkillManager.h"
#include "state/world/WorldManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::string_view PageName = "mainSkillPanel";
constexpr int FirstButton = 101, LastButton = 106; // functions that open buttons of the pad
constexpr int RageCopies[] = {CopyDef::Hangup, CopyDef::ExpTower, CopyDef::MiJing, CopyDef::NewTeam};
constexpr double CastTime = .56;

} // namespace

void SkillProcessor::registerAll(bool isRegister) {
    registerCmd(&SkillProcessor::onGCPlayerDataUpdata, isRegister);
    registerCmd(&SkillProcessor::onGCGetRingCDRsp, isRegister);
    registerCmd(&SkillProcessor::onGCGetSkillDataRsp, isRegister);
    registerCmd(&SkillProcessor::onGCSwitchSkillRsp, isRegister);
    registerCmd(&SkillProcessor::onGCUpdataFuncRsp, isRegister);
    registerCmd(&SkillProcessor::onGCGetArtifactsDataRsp, isRegister);
    registerCmd(&SkillProcessor::onGCOpenArtiDataNotify, isRegister);
    registerCmd(&SkillProcessor::onGCSwitchArtiSkillRsp, isRegister);
    addEvent(EventName::SKILL_MOVE_GUA_JI_TO_LEFT, &SkillProcessor::onMoveHangup, isRegister);
    addEvent(EventName::SKILL_ICON_MOVE, &SkillProcessor::onSkillIconMove, isRegister);
    addEvent(EventName::ADD_GUIDE_SKILL_BTNS, &SkillProcessor::onAddGuideBtns, isRegister);
    addEvent(EventName::REMOVE_GUIDE_SKILL_BTNS, &SkillProcessor::onRemoveGuideBtns, isRegister);
    addEvent(EventName::ADD_GUIDE_SKILL_BTNS_EFFECT, &SkillProcessor::onGuideBtnsEffect, isRegister);
    addEvent(EventName::PAGE_SHOW_HIDE_EVENT, &SkillProcessor::onPageShow, isRegister);
    addEvent(EventName::BTN_AUTO_ATTACK, &SkillProcessor::onBtnAutoAttack, isRegister);
    addEvent(EventName::MAP_AUTO_ATTACK, &SkillProcessor::onMapAutoAttack, isRegister);
    addEvent(EventName::OPEN_MAIN_ICON_START, &SkillProcessor::onOpenIcon, isRegister);
    addEvent(EventName::SKILL_USE_ANGERY_SKILL, &SkillProcessor::doUseAngerySkill, isRegister);
    addEvent(EventName::SETTING_AUTO_ANGRY_SKILL, &SkillProcessor::checkAutoUseAngrySkill, isRegister);
}

void SkillProcessor::dispose() {
    Processable::dispose();
    // Handlers use _page without a null test, so the pointer is dropped only after the base class
    // has been disposed.
    _page = nullptr;
}

void SkillProcessor::onGCPlayerDataUpdata(const GCPlayerDataUpdata& update) {
    // The tests are for presence, not size: a rage of 0 that comes with the update is still shown.
    if (auto rage = RoleManager::valueIn(update, RoleProp::skillPower)) _page->updateAngerySkillShow(*rage);
    if (auto count = RoleManager::valueIn(update, RoleProp::sprintCount)) _page->updateSprintCount(*count);
}

void SkillProcessor::updateArtifacts() {
    _page->updateArtifactsSkillOpen();
    _page->updateArtifactsSkill();
}

void SkillProcessor::onPageShow(const PageShowEvent& event) {
    if (event.page != PageName) return;
    if (event.show) _page->showPage();
    else _page->hidePage();
}

void SkillProcessor::onOpenIcon(int funcId) {
    // Both ends count: 101 and 106 reach the pad, 100 and 107 don't.
    if (funcId >= FirstButton && funcId <= LastButton) _page->onOpenIcon(funcId);
}

void SkillProcessor::onMapAutoAttack(bool on) {
    _page->updateHangup(on);
    // Rage may already be full when auto-fight starts, so the cast is tried at once. Switching off
    // tries nothing.
    if (on) checkAutoUseAngrySkill();
}

// ---- rage

void SkillProcessor::checkAutoUseAngrySkill() {
    // A maximum of 0 would let an empty bar pass as full, hence the test for most > 0. With a
    // maximum of 100, a rage of 100 casts and 99 doesn't; auto-fight must also be on and the
    // current copy be one of RageCopies.
    int most = the<SkillManager>().getAngeryMax();
    auto& role = the<RoleManager>();
    if (the<SettingManager>().getSetting("autoAngrySkill") && most > 0 && role.getProp(RoleProp::skillPower) >= most &&
        the<HangupManager>().getHangup() && std::ranges::find(RageCopies, role.getCopyType()) != std::end(RageCopies))
        doUseAngerySkill();
}

// On the spot: it hits everybody around him.
void SkillProcessor::doUseAngerySkill() {
    const PlayerSkill* skill = the<SkillManager>().getAngerySkill();
    Hero* hero = the<WorldManager>().getHero();
    // Without a skill of at least level 1 and a hero there is no cast. The amount of rage isn't
    // tested here; the automatic way does that before it calls.
    if (!skill || skill->skillLevel <= 0 || !hero) return;
    Point at = hero->getPosition();
    // The hero strikes at once, without waiting for the server's answer.
    hero->act(ObjAction::ATTACK, CastTime);
    the<WorldManager>().changed();
    request(CGUseSkillReq{.casterId = the<RoleManager>().getPlayerId(),
                          .skillType = skill->skillType,
                          .skillLevel = skill->skillLevel,
                          .targetPos = {at.x, at.y},
                          .destPos = {at.x, at.y},
                          .targetId = "0"});
    // Goes out for automatic casts as well as for those asked for by event.
    the<EventManager>().dispatchEvent(EventName::BUTTON_CLICK_EVENT, std::string("onUseAngerySkill"));
}

} // namespace zk
