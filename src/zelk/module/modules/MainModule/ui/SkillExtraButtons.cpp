/*
 * Runs three buttons beside the skill pad: the rage skill, the dodge and the magic treasure.
 * Player data drives the rage ring and the dodge's charges, while events and taps lead to the
 * casts, which go through the world's skill and movement processors. Rage and treasure can also
 * cast themselves during hangup; the rage skill tries again on a short timer until it can. The
 * sweeps lie in a SkillCooldowns object shared with the caller, so the names used here must stay
 * unique in it.
 */
#include "module/modules/MainModule/ui/SkillExtraButtons.h"

#include "engine/Action.h"
#include "engine/Movie.h"
#include "engine/ProgressTimer.h"
#include "engine/Sprite.h"
#include "events/Combat.h"
#include "events/Guide.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/MainModule/ui/SkillCooldowns.h"
#include "module/util/GameUtil.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "state/copy/EscortManager.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"
#include "state/world/HangupManager.h"
#include "state/world/SkillManager.h"
#include "state/world/WorldManager.h"
#include "state/world/WorldProcessManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr Point AngryAt{-242, 215}, DodgeAt{-285, 45}, LingBaoAt{-287, 48};
constexpr float DodgeAboveY = 135; // it makes room for the treasure
constexpr float DodgeIconScale = .67f;
// Offsets from the button's middle and turns for three marks, which together form a ring around
// the icon.
constexpr struct {
    Point at;
    float rotation;
} Charges[] = {{{0, -23}, 0}, {{-20, 11}, 120}, {{20, 11}, -120}};

constexpr float DimOpacity = 100, FullOpacity = 255;
constexpr std::uint32_t FullRageMovie = 0x93100012;
constexpr int TapInterval = 1000; // milliseconds
constexpr int DodgeSkill = 201;   // whose row tells the dodge's picture
// Milliseconds added to the treasure's own cooldown.
constexpr double AfterSkill = 150;
constexpr int RetryTag = 1;
constexpr float RetryTime = .1f;

constexpr int CopyOnlySkill = 100; // a rage skill that is cast by itself only in these copies
constexpr int CopiesForIt[] = {CopyDef::Hangup, CopyDef::ExpTower, CopyDef::MiJing, CopyDef::NewTeam};

constexpr std::string_view DodgeName = "Dodge", LingBaoName = "LingBaoSkill";

Point middle(const Node* node) { return {node->width() / 2, node->height() / 2}; }

bool isRageFull() {
    int most = the<SkillManager>().getAngeryMax();
    // A maximum of zero counts as never full, or an unset maximum would start casts without rage.
    return most > 0 && the<RoleManager>().getProp(RoleProp::skillPower) >= most;
}

} // namespace

SkillExtraButtons::SkillExtraButtons(Node* parent, SkillCooldowns* cooldowns, Callback<void(Button*)> onTap)
    : _cooldowns(cooldowns) {
    // All three buttons share one callback, which is handed the button that was tapped.
    createDodgeButton(parent, onTap);
    createAngryButton(parent, onTap);
    _lingBao = parent->add<Button>("#main2plist/cm_but_jineng_normal.png")->pos(LingBaoAt)->name(LingBaoName);
    // Hidden and without a picture until updateLingBaoSkill finds a treasure.
    _lingBao->hitCircle(_lingBao->width() / 2)->clickInterval(TapInterval)->onTap(onTap)->visible(false);
    _lingBao->add<Sprite>()->pos(middle(_lingBao.get()))->name("Icon");
}

void SkillExtraButtons::createAngryButton(Node* parent, const Callback<void(Button*)>& onTap) {
    _angry = parent->add<Button>("#main2plist/cm_but_jinengdazhao_normal.png")->pos(AngryAt)->name("AngrySkill");
    // The ring and its ground must fade with the button, because showRage changes the opacity of
    // the button alone.
    _angry->hitCircle(_angry->width() / 2)->clickInterval(TapInterval)->onTap(onTap)->cascadeOpacity(true);
    _angry->add<Sprite>("#main2plist/zhujiemian_jienng_jindutiaodi.png")->pos(middle(_angry.get()))->name("Ring");
    _rageRing = _angry->add<ProgressTimer>("#main2plist/zhujiemian_jienng_jindutiao.png")->reverse(true);
    _rageRing->anchor(.5f, .5f)->pos(middle(_angry.get()))->name("AngrySkillProgress");
}

void SkillExtraButtons::createDodgeButton(Node* parent, const Callback<void(Button*)>& onTap) {
    _dodge = parent->add<Button>("#main2plist/cm_but_tiaoyue_normal.png")->pos(DodgeAt)->name(DodgeName);
    _dodge->hitCircle(_dodge->width() / 2)->onTap(onTap);
    // Without a row for the skill the button simply has no icon; the charge marks are still made.
    if (const SkillConfig* cfg = the<SkillManager>().getSkillCfg(DodgeSkill))
        _dodge->add<Sprite>(cfg->icon)->scale(DodgeIconScale)->pos(middle(_dodge.get()))->name("Icon");
    int number = 0;
    for (const auto& charge : Charges)
        _dodge->add<Sprite>("#main2plist/zhujiemian_lvtiao.png")
            ->pos(middle(_dodge.get()) + charge.at)
            ->rotation(charge.rotation)
            ->name("Count" + std::to_string(++number));
}

void SkillExtraButtons::registerAll(bool isRegister) {
    registerCmd(&SkillExtraButtons::onGCPlayerDataUpdata, isRegister);
    addEvent(EventName::SKILL_USE_ANGERY_SKILL, &SkillExtraButtons::useAngrySkill, isRegister);
    addEvent(EventName::SETTING_AUTO_ANGRY_SKILL, &SkillExtraButtons::autoUseAngrySkill, isRegister);
    addEvent(EventName::SHOW_ANGRY_BTN, &SkillExtraButtons::showAngryBtn, isRegister);
    addEvent(EventName::SKILLPANEL_DRESS_EFFECT, &SkillExtraButtons::useDodge, isRegister);
    addEvent(EventName::GUIDE_TOUCH_LINGBAO_SKILL, &SkillExtraButtons::useLingBaoSkill, isRegister);
    addEvent(EventName::DISABLED_JUMP_EVENT, &SkillExtraButtons::updateDodgeCd, isRegister);
}

void SkillExtraButtons::onGCPlayerDataUpdata(const GCPlayerDataUpdata& update) {
    if (auto count = RoleManager::valueIn(update, RoleProp::sprintCount)) updateDodgeCount(int(*count));
    if (RoleManager::valueIn(update, RoleProp::skillPower)) updateAngrySkill();
}

// ---- rage

void SkillExtraButtons::updateAngrySkill() {
    const PlayerSkill* skill = the<SkillManager>().getAngerySkill();
    // A skill that is missing or still at level 0 hides the button, and then the ring is not kept
    // up to date.
    _angry->visible(skill && skill->skillLevel > 0);
    if (_angry->visible()) showRage(the<RoleManager>().getProp(RoleProp::skillPower));
}

void SkillExtraButtons::showRage(std::int64_t rage) {
    int most = the<SkillManager>().getAngeryMax();
    float share = most > 0 ? std::clamp(float(rage) / float(most), 0.f, 1.f) : 0;
    _rageRing->percent(share * 100);
    // Half the rage gives 100 + 0.5 * 155 = 177.5. Only a full share reaches 255, and
    // useAngrySkill takes that opacity as its sign that the rage is full.
    _angry->opacity(DimOpacity + share * (FullOpacity - DimOpacity));
    if (share < 1) {
        // The reference is emptied along with the removal, so the next full bar makes a new movie.
        if (_fullRage) std::exchange(_fullRage, nullptr)->remove();
        return;
    }
    // Updates may go on while the rage stays full; the movie is made only for the first of them.
    if (!_fullRage) {
        _fullRage = _angry->add<Movie>(FullRageMovie)->pos(middle(_angry.get()));
        _fullRage->play(0);
    }
    autoUseAngrySkill();
}

void SkillExtraButtons::autoUseAngrySkill() {
    // These tests also end the retries: once the rage is spent, the setting is off or hangup
    // stops, no new attempt is planned.
    if (!the<SettingManager>().getSetting("autoAngrySkill") || !isRageFull() || !the<HangupManager>().getHangup())
        return;
    const PlayerSkill* skill = the<SkillManager>().getAngerySkill();
    // Outside the listed copies this skill is left to the player's own tap.
    if (skill->skillType == CopyOnlySkill &&
        std::ranges::find(CopiesForIt, the<RoleManager>().getCopyType()) == std::end(CopiesForIt))
        return;
    // Without a foe it waits for one.
    const auto& caster = the<WorldProcessManager>().getObjSkillProcessor();
    // Skills must be allowed, this one ready and a target chosen. If one of these is lacking, the
    // attempt is repeated a tenth of a second later.
    if (!the<SkillManager>().isSkillDisabled() && caster.isReady(skill->skillType) && caster.target())
        return useAngrySkill();
    // Several paths lead here, such as a rage update or the setting's event. Dropping the waiting
    // retry first keeps a single one alive instead of one for each call.
    _angry->stopAction(RetryTag);
    _angry->run(sequence({delay(RetryTime), call({this, &SkillExtraButtons::autoUseAngrySkill})})->tag(RetryTag));
}

void SkillExtraButtons::useAngrySkill() {
    // Opacity stands for the rage here, so showRage must have run with the current value.
    if (_angry->opacity() < FullOpacity) return the<TipsWordManager>().showKey("nu_qi_bu_zu_tips");
    const PlayerSkill* skill = the<SkillManager>().getAngerySkill();
    if (!skill || skill->skillLevel <= 0) return;
    the<WorldProcessManager>().getObjSkillProcessor().attackCustom(skill->skillType, skill->skillLevel,
                                                                   L("skill_angry_meiyoumubiao"));
    the<EventManager>().dispatchEvent(EventName::BUTTON_CLICK_EVENT, std::string("onUseAngerySkill"));
}

// ---- the dodge

void SkillExtraButtons::updateDodgeCount(int count) {
    _dodgeCount = count;
    // With 2 charges Count1 and Count2 show and Count3 hides; more than 3 look like 3.
    for (int number = 1; number <= int(std::size(Charges)); ++number)
        _dodge->child("Count" + std::to_string(number))->visible(number <= count);
}

// A sweep that is still running stays as it is, and a time of zero or less starts none.
void SkillExtraButtons::updateDodgeCd(double seconds) { _cooldowns->start(DodgeName, _dodge.get(), seconds); }

void SkillExtraButtons::useDodge() {
    auto& tips = the<TipsWordManager>();
    const Hero* hero = the<WorldManager>().getHero();
    // The checks go in order: the first that applies shows its tip and ends the attempt.
    if (hero && hero->isInCage()) return tips.showKey("laolongzhong");
    if (the<EscortManager>().getEscortInfo()) return tips.showKey("escort_dangqianhusongzhong");
    const CopyProcessor* copy = the<CopyManager>().getCurProcessor();
    if (copy && !copy->isCanUseDodge() && _dodgeCount < 1) return tips.showKey("copy_tips_ketiaoyuebuzu");
    the<WorldProcessManager>().getExtremeMoveProcessor().jumpForward();
}

// ---- the magic treasure

void SkillExtraButtons::updateLingBaoSkill() {
    const PlayerSkill* skill = the<SkillManager>().getLingBaoSkill();
    // A blank skill stands for having no treasure; onSkillCast and clearCooldown rely on its
    // skillType being zero.
    _treasure = skill ? *skill : PlayerSkill();
    _lingBao->visible(skill != nullptr);
    // The treasure's place at y 48 almost covers the dodge's usual one at 45, so the dodge goes up
    // to 135 and comes back when the treasure is gone.
    _dodge->pos(DodgeAt.x, skill ? DodgeAboveY : DodgeAt.y);
    if (!skill) return;
    const SkillConfig* cfg = the<SkillManager>().getSkillCfg(skill->skillType);
    _lingBao->child<Sprite>("Icon")->picture(cfg ? GameUtil::getSkillIcon(cfg->icon)
                                                 : "#main2plist/cm_but_jinengdazhao_normal.png");
    autoUseLingbaoSkill();
}

void SkillExtraButtons::autoUseLingbaoSkill() {
    // This is tried once for each call; unlike the rage skill it plans no retry.
    if (_treasure.isAuto == 1 && the<HangupManager>().getHangup()) useLingBaoSkill();
}

void SkillExtraButtons::useLingBaoSkill() {
    const PlayerSkill* skill = the<SkillManager>().getLingBaoSkill();
    if (!skill || skill->skillLevel <= 0) return;
    the<WorldProcessManager>().getObjSkillProcessor().attackCustom(skill->skillType, skill->skillLevel);
    the<EventManager>().dispatchEvent(EventName::BUTTON_CLICK_EVENT, std::string("onUseLingbaoSkill"));
}

bool SkillExtraButtons::onSkillCast(int skillType) {
    // False tells the caller that the cast was not the treasure's.
    if (!_treasure.skillType || skillType != _treasure.skillType) return false;
    const SkillConfig* cfg = the<SkillManager>().getSkillCfg(skillType);
    // start leaves a running sweep alone, so the old one must go first for the new cast to count
    // from the beginning.
    _cooldowns->clear(LingBaoName);
    // The table's time is in milliseconds: 8000 gives (8000 + 150) / 1000 = 8.15 seconds, shown at
    // first as 9. Without a row only the 0.15 seconds remain.
    _cooldowns->start(LingBaoName, _lingBao.get(), ((cfg ? cfg->cooldownTime : 0) + AfterSkill) / 1000);
    return true;
}

bool SkillExtraButtons::clearCooldown(const std::vector<int>& skills) {
    // Only the treasure's sweep is handled here, and only if its skill is in the list; the result
    // says whether it was.
    if (!_treasure.skillType || std::ranges::find(skills, _treasure.skillType) == skills.end()) return false;
    _cooldowns->clear(LingBaoName);
    return true;
}

} // namespace zk
