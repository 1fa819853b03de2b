/*
 * Builds the pad of skill buttons, sends their taps on and shows the cooldowns that follow. A tap
 * enters at onBtnClicked and goes by the button's name to a skill, the target search, auto-fight
 * or the extra buttons. useSkill merely asks the world to attack; the cooldown starts when a cast
 * event comes back to onStartCdEvent. Slots take their contents from the managers and are refilled
 * when the server reports a change, while _cdMap carries running cooldowns over such a refill.
 * Everything that doLoad builds is taken down by onUnload, so handlers count on a loaded page.
 */
#include "module/modules/MainModule/ui/SkillPage.h"

#include "base/Numbers.h"
#include "core/ClassRegistry.h"
#include "core/Notices.h"
#include "engine/Action.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Combat.h"
#include "events/Guide.h"
#include "events/Main.h"
#include "loaddata/Origin.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/manager/CDManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/MainModule/icon/NewFunctionEffect.h"
#include "module/modules/MainModule/ui/SkillCooldowns.h"
#include "module/modules/MainModule/ui/SkillExtraButtons.h"
#include "module/util/GameUtil.h"
#include "state/growth/ChangeBodyManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "state/world/LockManager.h"
#include "state/world/SkillManager.h"
#include "state/world/TargetManager.h"
#include "state/world/WorldCfgManager.h"
#include "state/world/WorldManager.h"
#include "state/world/WorldProcessManager.h"
#include "tables/Role.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace zk {

ZK_CLASS(SkillPage)

namespace {

constexpr std::string_view SlotPicture = "#main2plist/cm_but_jineng_normal.png",
                           AttackPicture = "#main2plist/cm_but_putonggongji_normal.png",
                           LockPicture = "#main2plist/xinshouyindao_jinengsuo.png",
                           HangupPicture = "#main2plist/cm_but_guaji_normal.png",
                           HangupOffWord = "#main2plist/zhujiemian_zi_guaji.png",
                           HangupOnWord = "#main2plist/zhujiemian_zi_guajizhong.png";

// The slots, from the corner of the screen.
constexpr struct {
    // Doubles as the key of the slot's cooldown and as what onBtnClicked compares, so it must be
    // unique among all buttons of the pad.
    std::string_view name;
    // Counted from one: createSlots takes entry index - 1, so 7 reads skillList[6].
    int index; // among the skills of a career
    // Copied into Slot::iconIndex, by which the open state is looked up and onOpenBtn finds the
    // slot.
    int func;  // that opens it
    int origin;
    Point at;
} Places[] = {{"Skill1", 1, 101, 0, {-98, 97}},
              {"Skill2", 2, 102, 10001, {-201, 48}},
              {"Skill3", 3, 103, 10003, {-204, 140}},
              {"Skill4", 4, 104, 10004, {-140, 202}},
              {"Skill5", 7, 107, 10005, {-45, 200}}};
constexpr std::string_view TabName = "Tab", HangupName = "HangUp";
// Measured from the root, which stands at the right edge of the screen, so a negative x leads to
// the left.
constexpr Point TabAt{-35, 41}, HangupAt{-42, 293}, HangupBesideChat{-620, 135};
constexpr float CornerSize = 140; // where a touch beside the buttons doesn't lead the hero away
constexpr float AboveExpBar = 12;
constexpr float SlideWay = 500, SlideTime = .5f;

constexpr int HangupFunc = 105, HangupOpenFunc = 106; // both open auto-fight
constexpr int PatientTaps = 5;                        // one more frees a hero whom somebody forgot to unlock
constexpr int RealmScene = 1901, RealmFatigue = 3;

// In milliseconds, added to the configured cooldown before the sum is turned into seconds.
constexpr double AfterSkill = 150;
constexpr int CommonGroup = 10000; // the only one that shows on the pad
constexpr double CommonCdTime = .85;
// Appended to a button's name to key the shared cooldown apart from its own, as in "Skill2" and
// "Skill2Common".
constexpr std::string_view CommonCd = "Common";

Point middle(const Node* node) { return {node->width() / 2, node->height() / 2}; }

// Null if there is no module "Main" or it is not a UIModule, since dynamic_cast passes null
// through.
Node* mainRoot() {
    auto* main = dynamic_cast<UIModule*>(the<ModuleManager>().getModule("Main"));
    return main ? main->getRoot() : nullptr;
}

void tellClick(std::string what) { the<EventManager>().dispatchEvent(EventName::BUTTON_CLICK_EVENT, what); }

// Everybody in the scene who can be fought, the nearest first.
std::vector<ObjId> getTabPlayerList() {
    // Ids are kept instead of pointers because the list outlives the tap, and whoever it names may
    // have left by the next one; selectNext looks each id up again.
    const GameWorld& world = the<WorldManager>().getQuarnel();
    std::vector<std::pair<float, ObjId>> found;
    for (const auto& [id, obj] : world.getObjs()) {
        bool isFighter = obj->getCategory() == ObjCategory::HUMAN || obj->getCategory() == ObjCategory::MONSTER;
        if (isFighter && obj.get() != world.getHero())
            found.emplace_back(distance(obj->getPosition(), world.getHero()->getPosition()), id);
    }
    // Pairs compare by distance first and by id on a tie, so equal distances still give a fixed
    // order.
    std::ranges::sort(found);
    std::vector<ObjId> ids;
    for (auto& [far, id] : found) ids.push_back(std::move(id));
    return ids;
}

} // namespace

// Both helpers are made once with the page and stay through unloading, which just empties or stops
// them.
SkillPage::SkillPage() : BasePage(mainRoot()), _cooldowns(new SkillCooldowns), _opening(new NewFunctionEffect) {}
// Defaulted here, where the classes that the header only declares are complete.
SkillPage::~SkillPage() = default;

// The same list serves to add and to remove, so a handler entered here is also taken off again.
void SkillPage::registerAll(bool isRegister) {
    BasePage::registerAll(isRegister);
    registerCmd(&SkillPage::onGCPlayerDataUpdata, isRegister);
    registerCmd(&SkillPage::onGCSwitchSkillRsp, isRegister);
    registerCmd(&SkillPage::onGCGetSkillDataRsp, isRegister);
    registerCmd(&SkillPage::onGCAddNewSkillNotify, isRegister);
    registerCmd(&SkillPage::onGCUpdataFuncRsp, isRegister);
    addEvent(EventName::SKILL_PANEL_CLEAR_TAB_INFO, &SkillPage::clearTabInfo, isRegister);
    addEvent(EventName::SKILL_MOVE_GUA_JI_TO_LEFT, &SkillPage::moveHangup, isRegister);
    addEvent(EventName::SKILL_PAGE_CHANGE_HANGUP_VISIBLE, &SkillPage::changeHangupVisible, isRegister);
    addEvent(EventName::SKILL_PAGE_RELOAD_HERO_SKILL, &SkillPage::onReloadHeroSkill, isRegister);
    addEvent(EventName::UPDATE_MAIN_PANEL_SKILL_STATUS, &SkillPage::updateSkillState, isRegister);
    addEvent(EventName::MAP_AUTO_ATTACK, &SkillPage::showHangup, isRegister);
    addEvent(EventName::BTN_AUTO_ATTACK, &SkillPage::onBtnAutoAttack, isRegister);
    addEvent(EventName::OPEN_MAIN_ICON_START, &SkillPage::onOpenBtn, isRegister);
    addEvent(EventName::SKILL_ICON_MOVE, &SkillPage::slide, isRegister);
    addEvent(EventName::SKILL_PAGE_START_CD, &SkillPage::onStartCdEvent, isRegister);
    addEvent(EventName::SKILL_EFFECT_CLEAR_SKILLS_CD, &SkillPage::clearSkillCdEvent, isRegister);
}

void SkillPage::doLoad(const Data& loadData) {
    BasePage::doLoad(loadData);
    _root->pos(the<Scene>().size().width, AboveExpBar)->pin(1, 0);
    // An empty handler on a square of 140 by 140 left of the corner takes the touches that miss a
    // button. It is added ahead of both groups, so the buttons come after it.
    _root->add<Node>()->pos(-CornerSize, 0)->size(CornerSize, CornerSize)->onTouch([](const TouchEvent&) {});
    _fixedNode = _root->add<Node>();
    _movedNode = _root->add<Node>();
    // Slots and the auto-fight button must exist before updateSkillState, which touches all of
    // them.
    createSlots();
    // The extra buttons share this page's cooldowns and report their taps to onBtnClicked, so the
    // checks there hold for them too.
    _extras = new SkillExtraButtons(_movedNode, _cooldowns.get(), {this, &SkillPage::onBtnClicked});
    _extras->load();
    newButton(_movedNode, TabName, "#main2plist/cm_but_huhuan1_normal.png", TabAt)->z(1);
    createHangupButton();
    _extras->updateAngrySkill();
    _extras->updateLingBaoSkill();
    updateSkillState();
}

// Cooldowns are cleared while the buttons they run on still exist, and the references to buttons
// are dropped before the root loses its children.
void SkillPage::onUnload() {
    _opening->stop();
    _cooldowns->clearAll();
    _extras->dispose();
    _extras = nullptr;
    _slots = {};
    _hangup = nullptr;
    _hangupWord = nullptr;
    _root->removeChildren();
    // Without these two, a later load would restore old cooldowns and skip telling the cooldown
    // manager of its skills.
    _cdMap.clear();
    _registered.clear();
    clearTabInfo();
    _lockTime = 0;
    BasePage::onUnload();
}

Button* SkillPage::newButton(Node* group, std::string_view name, std::string_view picture, Point at) {
    Button* button = group->add<Button>(picture)->pos(at)->name(name);
    return button->hitCircle(button->width() / 2)->onTap({this, &SkillPage::onBtnClicked});
}

void SkillPage::createSlots() {
    // Read by slot number, so it must have at least as many entries as there are slots; an entry
    // may be null.
    std::vector<PlayerSkill*> skills = the<SkillManager>().getBattleSkill();
    for (std::size_t i = 0; i < _slots.size(); ++i) {
        Slot& slot = _slots[i];
        slot.iconIndex = Places[i].func;
        const CareerConfig* career = the<RoleManager>().getCareerCfg();
        std::size_t index = std::size_t(Places[i].index);
        // A stand-by for a slot without a battle skill: the career's own skill at level 1, or type
        // 0 if there is no career or its list is too short. With five skills listed, index 7 gives
        // 0.
        slot.skillData = {.skillType = career && index <= career->skillList.size() ? career->skillList[index - 1] : 0,
                          .skillLevel = 1};
        resetNormalSkillBtnData(slot, skills[i]);
        slot.button = newButton(_movedNode, Places[i].name, i == 0 ? AttackPicture : SlotPicture, Places[i].at);
        updateSkillSprite(slot);
    }
}

void SkillPage::createHangupButton() {
    _hangup = newButton(_fixedNode, HangupName, "#main2plist/zhujiemian_kaiqitubiaodi.png", HangupAt)->scale(1.05f);
    _hangup->countsOnce();
    _hangup->add<Sprite>(HangupPicture)->scale(.95f)->pos(middle(_hangup.get()));
    // Added without a picture; showHangup sets it, so that call has to come after this line.
    _hangupWord = _hangup->add<Sprite>()->scale(.95f)->pos(middle(_hangup.get()) - Point{0, 18});
    showHangup(the<HangupManager>().getHangup());
}

// ---- taps

void SkillPage::onBtnClicked(Button* button) {
    const std::string& name = button->name();
    const Hero* hero = the<WorldManager>().getHero();
    // Comes before everything else, so in this state even auto-fight and the target search are
    // refused.
    if (hero && hero->isShenQi()) return the<TipsWordManager>().showKey("serverbattle_bunengyongjineng");
    if (_cooldowns->isRunning(name)) return;
    // Asked ahead of isSkillDisabled, so auto-fight can still be switched while skills are
    // disabled.
    if (name == HangupName) return onHangupTap();
    if (the<SkillManager>().isSkillDisabled()) return;
    if (name == TabName) return findPlayer();
    if (name == "Dodge") return _extras->useDodge();
    if (name == "AngrySkill") return _extras->useAngrySkill();
    if (name == "LingBaoSkill") return _extras->useLingBaoSkill();
    for (std::size_t i = 0; i < _slots.size(); ++i)
        if (name == Places[i].name) return useSkill(i);
}

void SkillPage::useSkill(std::size_t index) {
    const Slot& slot = _slots[index];
    auto& tips = the<TipsWordManager>();
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    if (human && human->getSceneId() == RealmScene && human->getFatigueSecondValue() >= RealmFatigue)
        tips.showKey("copy_tips_full_weary_mijing_2");
    auto& world = the<WorldManager>();
    if (world.getHero()->isInCage() && !slot.worksInCage) return;
    if (slot.needCloned && !world.getQuarnel().getHeroCloned()) return tips.showKey("skill_fenshenbucunzai");
    // The slot holds a copy made at the last refill, so the level is read anew at the tap and the
    // copy serves if the skill isn't found.
    const PlayerSkill* learned = the<SkillManager>().getSkill(slot.skillData.skillType); // it may have been raised
    int level = learned ? learned->skillLevel : slot.skillData.skillLevel;
    if (level < 1) return tips.showKey("serverbattle_lianzhaoweijihuo");
    // No cooldown starts here; that waits for SKILL_PAGE_START_CD, so an attack that brings no
    // such event leaves the button free.
    the<WorldProcessManager>().getObjSkillProcessor().attack(slot.skillData.skillType, level);
    tellClick("skillBtn" + std::to_string(index + 1));
}

// ---- slots

void SkillPage::resetNormalSkillBtnData(Slot& slot, const PlayerSkill* skill) {
    slot.isOpen = the<FuncManager>().getFuncState(slot.iconIndex);
    // With null the slot keeps the data it had, which on creation is the career's skill.
    if (skill) slot.skillData = *skill;
    int type = slot.skillData.skillType;
    const SkillConfig* found = the<SkillManager>().getSkillCfg(type);
    // An unknown type gets a default config, so the lines below need no null checks and overwrite
    // what the former skill left.
    const SkillConfig cfg = found ? *found : SkillConfig();
    slot.icon = found ? GameUtil::getSkillIcon(cfg.icon) : "";
    slot.commonCDId = cfg.commonCDID;
    slot.commonCdTime = cfg.commonCDID == CommonGroup ? CommonCdTime : 0;
    // Milliseconds become seconds: a cooldown of 7850 gives (7850 + 150) / 1000 = 8.
    slot.cdTime = (cfg.cooldownTime + AfterSkill) / 1000;
    // Both levels are checked for being empty before the first word of the first effect is read.
    slot.needCloned = !cfg.effect1.empty() && !cfg.effect1[0].empty() && cfg.effect1[0][0].starts_with("swap");
    slot.worksInCage = cfg.skillPos == 1;
    // insert tells whether the type is new, so each is handed over once per load however often the
    // slots are refilled.
    if (_registered.insert(type).second)
        the<CDManager>().getInstance(the<RoleManager>().getPlayerId()).addSkillToCommonCDMap(type);
}

// The plain attack has its picture; a closed slot is grey under a lock that takes its taps.
void SkillPage::updateSkillSprite(Slot& slot) {
    // Old children go first, found by the names given below; otherwise each refresh would pile up
    // another icon or lock. The plain attack is told by its address, so the argument must be an
    // element of _slots and not a copy.
    Button* button = slot.button.get();
    button->removeChild("Icon");
    button->removeChild("Lock");
    if (&slot != &_slots[0] && !slot.icon.empty()) button->add<Sprite>(slot.icon)->pos(middle(button))->name("Icon");
    if (!slot.isOpen)
        button->add<Sprite>(LockPicture)->pos(middle(button))->name("Lock")->onTouch([](const TouchEvent&) {});
    button->grey(!slot.isOpen, true);
}

// Refreshes what is open and leaves skills and cooldowns alone, unlike changeToNormalSkill.
void SkillPage::updateSkillState() {
    for (Slot& slot : _slots) {
        slot.isOpen = the<FuncManager>().getFuncState(slot.iconIndex);
        updateSkillSprite(slot);
    }
    _hangup->visible(the<FuncManager>().getFuncState(HangupFunc));
}

void SkillPage::changeToNormalSkill() {
    std::vector<PlayerSkill*> skills = the<SkillManager>().getBattleSkill();
    for (std::size_t i = 0; i < _slots.size(); ++i) {
        Slot& slot = _slots[i];
        // The cooldown belonged to the skill that was here. restoreCd looks up the new one by
        // type, so a skill that moves to another slot takes its remaining time along. The first
        // slot is left out because the plain attack is not entered in _cdMap.
        _cooldowns->clear(Places[i].name);
        resetNormalSkillBtnData(slot, skills[i]);
        updateSkillSprite(slot);
        if (i > 0) restoreCd(slot);
    }
}

void SkillPage::updateSkills() {
    changeToNormalSkill();
    _extras->updateAngrySkill();
    _extras->updateLingBaoSkill();
}

void SkillPage::onGCPlayerDataUpdata(const GCPlayerDataUpdata& update) {
    auto shape = RoleManager::valueIn(update, RoleProp::awakeId);
    // Does nothing if the update carries no shape, or one that has skill data of its own.
    if (shape && !the<ChangeBodyManager>().getSkillDataByAwakeId(clampTo<int>(*shape))) changeToNormalSkill();
}

void SkillPage::onReloadHeroSkill() {
    const Hero* hero = the<WorldManager>().getHero();
    // A hero in another shape keeps the slots as they are; without a hero they are refilled.
    if (!hero || !hero->isBodyShift()) changeToNormalSkill();
}

// ---- cooldowns

void SkillPage::onStartCdEvent(const SkillIdEvent& cast) {
    // The treasure's skill is dealt with there, and the slots are then not searched.
    if (_extras->onSkillCast(cast.id)) return;
    auto slot =
        std::ranges::find_if(_slots, [&](const Slot& s) { return s.isOpen && s.skillData.skillType == cast.id; });
    if (slot == _slots.end()) return;
    // The plain attack shows no cooldown of its own, yet it can still start the shared one below.
    if (slot != _slots.begin()) {
        const std::string& name = slot->button->name();
        // Both timers of the button go, so that the own cooldown replaces a shared one still
        // running.
        _cooldowns->clear(name + std::string(CommonCd));
        _cooldowns->clear(name);
        _cooldowns->start(name, slot->button.get(), slot->cdTime);
        // An end time instead of a remainder needs no ticking: cast at 100 with 8 seconds, it
        // holds 108.
        _cdMap[cast.id] = GameUtil::getTimerS() + slot->cdTime;
    }
    if (slot->commonCDId > 0) updateSkillCommonCd(*slot);
}

void SkillPage::updateSkillCommonCd(const Slot& cast) {
    // Skips the plain attack, the slot just cast, closed slots and other groups. A slot with its
    // own cooldown running is passed over too, so the shared one isn't laid over it.
    for (const Slot& slot : std::span(_slots).subspan(1)) {
        const std::string& name = slot.button->name();
        if (slot.isOpen && &slot != &cast && slot.commonCDId == cast.commonCDId && !_cooldowns->isRunning(name))
            _cooldowns->start(name + std::string(CommonCd), slot.button.get(), slot.commonCdTime);
    }
}

void SkillPage::restoreCd(const Slot& slot) {
    auto end = _cdMap.find(slot.skillData.skillType);
    // A skill without an entry, or whose end has passed, gives 0 or less and starts nothing. With
    // an end at 108 and a cooldown of 8, at 105 there are 3 seconds left; 3 / 8 * 100 = 37.5 is
    // rounded up, and the ring starts at 38 percent.
    double left = end == _cdMap.end() ? 0 : end->second - GameUtil::getTimerS();
    if (left > 0)
        _cooldowns->start(slot.button->name(), slot.button.get(), left, float(std::ceil(left / slot.cdTime * 100)));
}

void SkillPage::clearSkillCdEvent(const std::vector<int>& skills) {
    bool isOurs = _extras->clearCooldown(skills);
    for (int skill : skills) {
        // The end time must go as well, or the next refill would bring the cooldown back through
        // restoreCd.
        _cdMap.erase(skill);
        for (const Slot& slot : _slots)
            if (slot.skillData.skillType == skill) {
                _cooldowns->clear(slot.button->name());
                isOurs = true;
            }
    }
    // The manager is told when at least one of the skills is on the pad, and then gets the whole
    // list.
    if (isOurs)
        the<CDManager>().getInstance(the<RoleManager>().getPlayerId()).clearCdList({skills.begin(), skills.end()});
}

// ---- the next target

// Each tap goes on to the next nearest; after the last one, or once all others have left, it starts anew.
void SkillPage::findPlayer() {
    // True for an empty list too. With three in it, taps one to three pick them in turn; at the
    // fourth the index is 3 and the list is made anew.
    bool isFresh = _curIndex >= _playerList.size();
    if (!isFresh && selectNext()) return;
    _playerList = getTabPlayerList();
    _curIndex = 0;
    // If nobody is around, this finds nothing and the present target stays.
    selectNext();
}

bool SkillPage::selectNext() {
    auto& world = the<WorldManager>();
    while (_curIndex < _playerList.size()) {
        // The index moves on before the check, so one who has left is skipped for good and the
        // loop ends.
        const ObjId& id = _playerList[_curIndex++];
        if (!world.getObj(id)) continue;
        the<TargetManager>().setCurrSelectObjId(world.getQuarnel().getHeroId(), id);
        return true;
    }
    return false;
}

// An empty list makes the next findPlayer gather everybody afresh, beginning with the nearest.
void SkillPage::clearTabInfo() {
    _playerList.clear();
    _curIndex = 0;
}

// ---- auto-fight

void SkillPage::onHangupTap() {
    if (the<LockManager>().islock()) return refuseHangup();
    // A tap that gets through breaks the row of refused ones.
    _lockTime = 0;
    auto& fighting = the<HangupManager>();
    bool isOn = fighting.getHangup();
    if (!isOn) {
        const WorldConfig* scene = the<WorldCfgManager>().getWorldCfg(the<RoleManager>().getSceneId());
        // Asked when switching on, so auto-fight can be stopped in any scene. A scene without a
        // config is let through.
        if (scene && !scene->autoAttack) return the<TipsWordManager>().showKey("SkillPanel_wuFaGuaJi");
        clearTabInfo();
    }
    fighting.removeResumeCaller();
    // The word on the button is not changed here; it follows MAP_AUTO_ATTACK through showHangup.
    fighting.setHangup(!isOn);
    tellClick("HangupBtn");
}

void SkillPage::refuseHangup() {
    the<HangupManager>().setHangup(false);
    // Taps one to five count up to 5; the sixth makes 6 > 5 and clears the lock. That tap is still
    // refused with the tip, and the next one can switch.
    if (++_lockTime > PatientTaps) {
        the<LockManager>().clear();
        _lockTime = 0;
    }
    the<TipsWordManager>().showKey("SkillPanel_yiSuoDing");
}

void SkillPage::onBtnAutoAttack(const AutoAttackEvent& event) { the<HangupManager>().setHangup(event.on); }
// Changes the picture and leaves the manager alone, so showing a state doesn't set it again.
void SkillPage::showHangup(bool on) { _hangupWord->picture(on ? HangupOnWord : HangupOffWord); }

void SkillPage::onGCUpdataFuncRsp(const GCUpdataFuncRsp& changes) {
    // The message lists changes, so without an entry for auto-fight the button stays as it is.
    for (const auto& change : changes.funcState)
        if (change.id == HangupFunc) _hangup->visible(change.state > 0);
}

void SkillPage::changeHangupVisible(bool visible) {
    _hangup->visible(visible);
    // Hiding also stops the fight, as the player would have no button to end it; showing the
    // button again doesn't resume it.
    if (!visible) the<HangupManager>().setHangup(false);
}

void SkillPage::moveHangup(bool toLeft) { _hangup->pos(toLeft ? HangupBesideChat : HangupAt); }

// ---- new buttons

void SkillPage::onOpenBtn(int funcId) {
    // Ids that belong to neither auto-fight nor a slot are ignored.
    if (funcId == HangupFunc || funcId == HangupOpenFunc) return openHangup(funcId);
    for (const Slot& slot : _slots)
        if (slot.iconIndex == funcId) return openSlot(slot);
}

// The origin that the skill comes from is shown first; it opens the slot.
void SkillPage::openSlot(const Slot& slot) {
    // The distance from the start of the array is the slot's number, so the reference must point
    // into _slots: the third slot gives 2 and origin 10003.
    int origin = Places[&slot - _slots.data()].origin;
    openScreen(OriginGetData{.btn = slot.button, .needFly = true, .iconIndex = slot.iconIndex, .originId = origin});
}

void SkillPage::openHangup(int funcId) {
    bool started = _opening->start({.name = std::string(HangupOffWord),
                                    .image = std::string(HangupPicture),
                                    .target = [this] { return _fixedNode->toScreen(_hangup->pos()); },
                                    .done = {this, [this, funcId] { finishOpening(funcId); }},
                                    .title = "word/jineng_huodexinjineng.png"});
    // Hidden only if the effect has started, because it is finishOpening that sets the visibility
    // again.
    if (started) _hangup->visible(false);
}

void SkillPage::finishOpening(int funcId) {
    // The state is set first because updateSkillState reads it; listeners hear of it once the pad
    // is up to date.
    the<FuncManager>().setFuncState(funcId, true);
    updateSkillState();
    the<EventManager>().dispatchEvent(EventName::OPEN_MAIN_ICON_DONE, funcId);
}

// Both ends are fixed places, so a repeated call doesn't push the group further. Auto-fight hangs
// on the other node and stays.
void SkillPage::slide(bool out) { _movedNode->run(moveTo(SlideTime, {out ? SlideWay : 0, 0})->ease("backOut")); }

} // namespace zk
