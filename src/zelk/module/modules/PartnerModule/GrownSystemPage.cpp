/*
 * Runs the page of one growth system at a time: it reads the managers, hands plain values to
 * GrownSystemNode and turns taps into requests. onChosen() comes first, since it makes the node
 * and sets _type, by which answers and events for other systems are passed over. What a request
 * changes is drawn when its answer or event arrives, not at the tap. Two named timers run beside
 * this, one repeating attempts to advance and one playing blessings in turn; onUnload() stops
 * both.
 */
#include "module/modules/PartnerModule/GrownSystemPage.h"

#include "core/Language.h"
#include "core/RedPointManager.h"
#include "core/SchedulerCaller.h"
#include "loaddata/Partner.h"
#include "module/ModuleManager.h"
#include "module/manager/LinkManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/PartnerModule/GrownSystemNode.h"
#include "module/util/GameUtil.h"
#include "module/util/TopNode.h"
#include "module/util/UIUtil.h"
#include "state/growth/ChangeSkinManager.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/growth/SkinManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <cmath>

namespace zk {

ZK_PAGE(GrownSystemPage)

namespace {

constexpr std::string_view AutoTimer = "GrownSystemPage_AutoUpgrade", BlessingTimer = "GrownSystemPage_showExpEffect";
constexpr double AutoInterval = .8, BlessingTime = 5. / 3;
constexpr int GreatGain = 20;

GrowthSystemManager& manager() { return the<GrowthSystemManager>(); }
std::string itemIcon(ItemId itemId) { return itemId ? GameUtil::getItemIcon(itemId) : ""; }

} // namespace

int GrownSystemPage::level() const { return manager().getSystemLevel(_type); }
bool GrownSystemPage::isAtTop() const { return level() >= manager().getSystemMaxLevel(_type); }
// In the form with levels there is just one page; otherwise the worn level is turned into its
// step, which is also the page number.
int GrownSystemPage::wornPage() const { return _byLevels ? 1 : growthStep(manager().getSystemWearLevel(_type)); }
bool GrownSystemPage::isWorn(int page) const {
    // The form of a step counts as worn only while no other look hides it.
    return page == wornPage() && !the<ChangeSkinManager>().hidesForm(_type);
}
const GrowthConfig* GrownSystemPage::row(int level) const { return manager().getCfg(_type, level); }

void GrownSystemPage::registerAll(bool isRegister) {
    // The same list serves to register and to unregister, so a handler added here is also taken
    // off again.
    registerCmd(&GrownSystemPage::onGCGrowthSystemRsp, isRegister);
    registerCmd(&GrownSystemPage::onGCSwitchWearLevelRsp, isRegister);
    registerCmd(&GrownSystemPage::onGCUpgradeGrowthRsp, isRegister);
    registerCmd(&GrownSystemPage::onGCClearBlessingNotify, isRegister);
    registerCmd(&GrownSystemPage::onGCUseGrowthDanNotify, isRegister);
    registerCmd(&GrownSystemPage::onGCUseQualityDanNofity, isRegister);
    registerCmd(&GrownSystemPage::onGCDressGrowthEquipRsp, isRegister);
    registerCmd(&GrownSystemPage::onGCUpgradeGrowthSkillRsp, isRegister);
    registerCmd(&GrownSystemPage::onGCUpgradePracticeRsp, isRegister);
    registerCmd(&GrownSystemPage::onGCError, isRegister);
    addEvent(EventName::GROWTH_SYSTEM_MANAGER_STOP_AUTO_UPGRADE_STATE, &GrownSystemPage::removeSchedule, isRegister);
    addEvent(EventName::GROWTH_SYSTEM_MANAGER_HUAN_HUA_STATE, &GrownSystemPage::onLookChange, isRegister);
    addEvent(EventName::GROWN_SYSTEM_PAGE_SHOW_BLESSING_ADDON, &GrownSystemPage::onShowAddon, isRegister);
    addEvent(EventName::SHOW_GET_ITEM_TIPS, &GrownSystemPage::onItemChange, isRegister);
    for (std::string_view event :
         {EventName::UP_RED_EVENT_MOUNT, EventName::UP_RED_EVENT_PET, EventName::UP_RED_EVENT_WING,
          EventName::UP_RED_EVENT_FAQI, EventName::UP_RED_EVENT_SHENBING, EventName::SKIN_RED_EVENT_MOUNT,
          EventName::SKIN_RED_EVENT_PET, EventName::SKIN_RED_EVENT_WING, EventName::SKIN_RED_EVENT_FAQI,
          EventName::SKIN_RED_EVENT_SHENBING})
        addEvent(event, &GrownSystemPage::updateRed, isRegister);
}

// The host shows each system of its tabs on this page, all in the same form.
void GrownSystemPage::onChosen(const Data& data) {
    const GrownPageData& asked = data.as<GrownPageData>();
    // The node is kept while the form stays the same and only its contents change; the two forms
    // have different buttons and cells, so a change of form needs a new one.
    if (!_node || _byLevels != asked.byLevels) build(asked.byLevels);
    // Attempts read _type when they run, so they have to stop before it changes; otherwise they
    // would go on with the new system. It also comes after build(), because it writes the button's
    // text for the present form.
    removeSchedule();
    _type = asked.growType;
    _node->equipBtn->text(L(manager().wearsEquip(_type) ? "growth_equips" : "growth_forms"));
    update();
}

void GrownSystemPage::build(bool byLevels) {
    if (_node) _node->remove();
    _byLevels = byLevels;
    _node = _root->add<GrownSystemNode>(byLevels);
    for (Button* arrow : {_node->leftBtn, _node->rightBtn}) arrow->onTap({this, &GrownSystemPage::changeAvatar});
    _node->wear->onWear({this, &GrownSystemPage::goOutClick});
    _node->equipBtn->onTap({this, [this] { the<ModuleManager>().openOrTell(GrowthUpData{_type}); }});
    _node->looksBtn->onTap({this, [this] { the<ModuleManager>().openOrTell(SkinData::key, Data(SkinData{_type})); }});
    _node->hideBtn->onChange({this, &GrownSystemPage::hide});
    _node->autoBtn->onTap({this, &GrownSystemPage::autoUpgrade});
    // This button exists only in the form with levels, and only there are all three item cells
    // filled.
    if (_node->upBtn) _node->upBtn->onTap({this, &GrownSystemPage::upgrade});
    if (byLevels)
        for (ItemCell* cell : _node->itemCells) cell->onTap({this, &GrownSystemPage::onItemClick});
    _node->link->onLink({this, [](const LinkEvent& link) { the<LinkManager>().gotoLink(link.target); }});
}

void GrownSystemPage::onUnload() {
    removeSchedule();
    the<SchedulerCaller>().removeCaller(BlessingTimer);
    // Back to 0, because onShowAddon() starts the chain only when the count rises to 1. A count
    // left over would keep later blessings from playing.
    _blessings = 0;
    if (_node) _node->disposeAllMovie();
    BasePage::onUnload();
}

void GrownSystemPage::update() {
    updateSkillList();
    updateDanYaoList();
    updateAvatarList();
    updateProList();
    updateRewardList();
    // A star still in flight would redraw the row with its own count on landing, so it is taken
    // away before the row is set.
    _node->stopStar();
    if (!_byLevels) _node->updateHeartNode(growthStar(level()));
    updateUpgradeNode();
    updateRed();
}

void GrownSystemPage::updateBelongings() {
    // Leaves the figures alone, so the page the player has turned to stays open.
    updateDanYaoList();
    updateProList();
    updateRed();
}

// ---- the figure

void GrownSystemPage::updateAvatarList() {
    std::vector<GrownSystemNode::Avatar> avatars;
    if (_byLevels) {
        // A single figure, that of the worn level; without a row for it the page stays empty.
        if (const GrowthConfig* worn = row(manager().getSystemWearLevel(_type))) {
            avatars.push_back({growth::formOf(*worn)});
            avatars.back().levelPic.clear();
        }
    } else {
        // One for each step that the player has reached, and the next one.
        for (int at = 1; at <= std::max(1, level()) + GrowthLevelsInStep; at += GrowthLevelsInStep) {
            // If a step had ten levels and the player were at 25, at would run 1, 11, 21, 31, and
            // only 31, being above 25, would be marked as a preview. A missing row ends the list,
            // so after the last step there is no preview.
            const GrowthConfig* step = row(at + 1);
            if (!step) break;
            avatars.push_back({growth::formOf(*step), at > level()});
        }
    }
    _node->updateAvatarNode(avatars, wornPage(), isWorn(wornPage()));
    _node->hideBtn->visible(_type != GrowthSystemType::E_MOUNT);
    int count = _node->pageView->count();
    // The list opens at the worn page, so the arrows follow from that: on page 2 of 4 both show,
    // on page 1 only the right one.
    _node->leftBtn->visible(!_byLevels && wornPage() > 1);
    _node->rightBtn->visible(!_byLevels && wornPage() < count);
}

void GrownSystemPage::changeAvatar(Button* button) {
    PageView* pages = _node->pageView;
    int to = pages->page() + (button == _node->leftBtn ? -1 : 1);
    // The arrows and the sign follow only if the page view did turn.
    if (pages->turnTo(to)) _node->changeAvatar(to, isWorn(to), pages->count());
}

void GrownSystemPage::goOutClick() {
    // The page becomes the first level of its step again: with ten levels to a step, page 3 gives
    // 2 * 10 + 1 = 21. The form with levels has no pages to choose from and sends the level
    // already worn.
    manager().onCGSwitchWearLevelReq(_type, _byLevels ? manager().getSystemWearLevel(_type)
                                                      : (_node->pageView->page() - 1) * GrowthLevelsInStep + 1);
}

void GrownSystemPage::updateHidden() {
    const GrowthData* data = manager().getGrowthData(_type);
    // The box says hidden while the data says shown, hence the negation. Without data it stays
    // unticked.
    _node->hideBtn->selected(data && !data->showFlag);
}

void GrownSystemPage::updateWorn() {
    updateHidden();
    // With levels the figure itself depends on the worn level and is made anew; with steps the
    // sign and arrows are enough, and the open page stays.
    if (_byLevels) return updateAvatarList();
    int page = _node->pageView->page();
    _node->changeAvatar(page, isWorn(page), _node->pageView->count());
}

void GrownSystemPage::onGCSwitchWearLevelRsp(const GCSwitchWearLevelRsp& worn) {
    if (worn.growthType == _type) updateWorn();
}
void GrownSystemPage::onLookChange(const GrowthStateEvent& changed) {
    // Tests _node because this may be called before a system has been chosen.
    if (_node && changed.type == _type) updateWorn();
}

void GrownSystemPage::hide(bool isHidden) {
    const GrowthData* data = manager().getGrowthData(_type);
    // When the player ticks the box, isHidden and showFlag are both true and the request goes out.
    // When updateHidden() sets it from the data, showFlag is already false, the two differ, and
    // nothing is sent back.
    if (!data || data->showFlag != isHidden) return; // it only shows what is so already
    if (_type == GrowthSystemType::E_SHEN_BING) request(CGSetSpecialWeaponImageFlagReq{!isHidden});
    else request(CGSetGrowthShowFlagReq{_type, !isHidden});
}

// ---- what it gives

void GrownSystemPage::updateProList() {
    _node->updateProNode(growth::propsOf(manager().getGrowthData(_type)),
                         std::llround(manager().getCurSystemUpPower(_type)));
}

void GrownSystemPage::updateRewardList() {
    // Asked first, since there is no next gift to look for at the top. The empty list hides both
    // reward cells.
    if (isAtTop()) return _node->updateRewardNode({}, L("child_flyup_yimanjie"));
    auto gift = manager().getNextLevelCanGetGift(_type);
    if (gift.rewards.empty()) return _node->updateRewardNode({}, ""); // the last levels bring none
    _node->updateRewardNode(gift.rewards, growth::giftTitle(_type, gift.nextGiftLevel + 1));
}

void GrownSystemPage::updateSkillList() {
    std::vector<GrownSystemNode::Skill> skills;
    for (const GrowthSkillConfig* skill : manager().getSkillNewCfg(_type))
        skills.push_back({"icon/skill/" + skill->icon, skill->openLevel <= level()});
    _node->updateSkillNode(skills);
    // Attached after each update, because updateSkillNode() may have made new buttons. Each
    // handler keeps its own copy of the index.
    for (std::size_t i = 0; i < skills.size(); ++i)
        _node->skillBtns[i]->onTap({this, [this, i] { onShowSkillInfo(int(i)); }});
}

void GrownSystemPage::onShowSkillInfo(int index) {
    auto skills = manager().getSkillNewCfg(_type);
    // The list is fetched again at the tap, so the index is checked against it once more.
    if (index >= int(skills.size())) return;
    SkillUpgradeData skill{.type = _type, .skillId = skills[std::size_t(index)]->skillId};
    the<ModuleManager>().openOrTell(SkillUpgradeData::key, Data(skill));
}

void GrownSystemPage::updateDanYaoList() {
    auto& systems = manager();
    std::vector<GrownSystemNode::Pill> pills;
    // This order is the meaning of the index: 0 and 1 are the two quality pills, 2 the growth
    // pill. onShowDanYaoInfo() chooses by the same numbers, so both have to change together.
    for (const auto& kind :
         {systems.getQualityDanNumTab(_type), systems.getQualityDan2NumTab(_type), systems.getGrowthDanNumTab(_type)})
        pills.push_back({itemIcon(kind.itemId), kind.useItemNum, kind.canUse() > 0});
    _node->updateDanYaoNode(pills);
    for (std::size_t i = 0; i < pills.size(); ++i)
        _node->pillBtns[i]->onTap({this, [this, i] { onShowDanYaoInfo(int(i)); }});
}

// Takes one; what can't be taken tells about itself.
void GrownSystemPage::onShowDanYaoInfo(int index) {
    auto& systems = manager();
    auto pill = index == 0   ? systems.getQualityDanNumTab(_type)
                : index == 1 ? systems.getQualityDan2NumTab(_type)
                             : systems.getGrowthDanNumTab(_type);
    if (!pill.itemId) return;
    // With none to take, the window about the pill opens instead; otherwise one is used at once.
    if (pill.canUse() < 1) {
        DanyaoUseData about{.type = _type, .itemId = pill.itemId, .useTimes = pill.useItemNum};
        the<ModuleManager>().openOrTell(DanyaoUseData::key, Data(about));
    } else if (index == 0) systems.useQualityDan(_type);
    else if (index == 1) systems.useQualityDan2(_type);
    else systems.useGrowthDan(_type);
}

// ---- advancing

void GrownSystemPage::updateUpgradeNode() {
    updateHidden();
    updateBlessing();
    _node->link->set(manager().getDanYaoSource(_type));
    // Fills the cells before selectHeld() looks for the one to mark, as a cell without data can't
    // be marked.
    updateItems();
    selectHeld();
}

void GrownSystemPage::updateBlessing() {
    const GrowthData* data = manager().getGrowthData(_type);
    // At the top there is nothing left to fill, so the bar is hidden.
    _node->blessing->visible(!isAtTop());
    _node->blessing->show(data ? data->blessing : 0, manager().getCurMaxBlessingValue(_type));
}

void GrownSystemPage::selectHeld() {
    auto items = manager().getConsumeItemList(_type);
    if (items.empty()) return;
    // The first item that the bag holds wins: with 0, 4 and 2 in the bag it is the second. If all
    // are at 0, the first is chosen, so that there is still something to name and to offer.
    auto held = std::ranges::find_if(items, [](ItemId item) { return the<BagManager>().getItemCount(item) > 0; });
    selectItem(held == items.end() ? items.front() : *held);
}

void GrownSystemPage::updateItems() {
    std::vector<ItemCount> items;
    for (ItemId item : manager().getConsumeItemList(_type))
        items.push_back({item, the<BagManager>().getItemCount(item)});
    _node->updateItems(items);
    if (_byLevels) _node->updateLevel("Lv." + std::to_string(level()));
    // Comes after the cells and counts are set, since choosing another item marks its cell.
    if (!the<BagManager>().getItemCount(_useItemId)) selectHeld(); // he goes on with what he has
}

void GrownSystemPage::selectItem(ItemId itemId) {
    _useItemId = itemId;
    // With steps there is only one item, so it is remembered for the request but needs no mark or
    // name.
    if (!_byLevels) return;
    const ItemConfig* cfg = the<BagManager>().getCfg(itemId);
    _node->updateUpgradeSelectItem(itemId, L("GrownthUp_parnerModule_useItem_name") + (cfg ? cfg->name : ""));
}

// The first tap chooses an item, the next one tells about it.
void GrownSystemPage::onItemClick(const Ref<ItemData>& item) {
    if (!item) return;
    if (item->getItemId() == _useItemId) GameUtil::clickItemDataHandler(item.get());
    else selectItem(item->getItemId());
}

void GrownSystemPage::upgrade() {
    // Both buttons come through here, and so does each tick of the timer; that is why the two
    // cases that can't go on stop the timer before telling the player.
    if (isAtTop()) {
        removeSchedule();
        return the<TipsWordManager>().showKey("child_flyup_yimanjie");
    }
    int held = the<BagManager>().getItemCount(_useItemId);
    if (!_byLevels && held > 1) _node->pageAvatarNode(isWorn(_node->pageView->count()));
    if (held > 0) return manager().onCGUpgradeGrowthReq(_type, _useItemId);
    removeSchedule();
    growth::offerMaterial(_type);
}

void GrownSystemPage::autoUpgrade() {
    // The timer itself is the state: if it is there, this tap means stop.
    if (the<SchedulerCaller>().hasCaller(AutoTimer)) return removeSchedule();
    // Each tick first looks whether the button is covered, and then stops instead of spending more
    // items. upgrade() ends the run by itself at the top or when the items are used up.
    auto goOn = [this] { isCovered(_node->autoBtn) ? removeSchedule() : upgrade(); };
    the<SchedulerCaller>().addCaller(AutoTimer, {this, goOn}, 0, AutoInterval);
    _node->autoBtn->text(L(_byLevels ? "GrownthUp_parnerModule_stop_one_up" : "MountUpgradePanel_stop_one_upgrade"));
}

void GrownSystemPage::removeSchedule() {
    the<SchedulerCaller>().removeCaller(AutoTimer);
    // Also called when no timer runs, and then only restores the text. There may be no node yet,
    // for instance when the page unloads before anything was chosen.
    if (_node) _node->autoBtn->text(L(_byLevels ? "GrownthUp_parnerModule_one_up" : "MountUpgradePanel_one_upgrade"));
}

void GrownSystemPage::onGCUpgradeGrowthRsp(const GCUpgradeGrowthRsp& tried) {
    if (tried.growthType != _type) return;
    // Stops here already, so that no further tick comes just to report that the top is reached.
    if (isAtTop()) removeSchedule();
    updateBlessing();
    updateRewardList();
    updateProList();
    updateItems();
}

void GrownSystemPage::onShowAddon(const BlessingGainEvent& gain) {
    if (gain.growthType != _type || gain.addon <= 0) return;
    // Only the gain that starts the count plays at once; those that come meanwhile just raise it.
    // Two in quick succession make it 2: the first plays, the count falls to 1, the second plays,
    // and at 0 the effect is cleared.
    if (gain.exp == GreatGain && ++_blessings == 1) showNextBlessing();
    _node->blessing->showAddon(gain.addon, gain.exp == GreatGain);
    if (!gain.starMovie) return;
    growth::showSuccess(_node->stage);
    updateSkillList();
    updateProList();
    updateDanYaoList();
    if (_byLevels) return;
    // The star flies to the place of the new level. If that is the first of a step, the figures
    // are made anew too, since one more step is reached and the preview moves on.
    _node->updateStarMovie(growthStar(level()));
    if (growthStar(level()) == 1) updateAvatarList(); // a new step has begun
}

// Each plays to its end before the next one.
void GrownSystemPage::showNextBlessing() {
    // Clears the movie that has just ended, also when another follows. When none is left this is
    // the final state, with the figure grey again in the form with steps.
    _node->playBlessing(false);
    if (_blessings <= 0) return;
    _node->playBlessing(true);
    the<SchedulerCaller>().addCaller(BlessingTimer,
                                     {this,
                                      [this] {
                                          // Lowered before the next call, which decides by this
                                          // number whether to play again.
                                          --_blessings;
                                          showNextBlessing();
                                      }},
                                     1, BlessingTime);
}

void GrownSystemPage::onItemChange(const ItemChangeEvent&) {
    // May also change the chosen item, if the last of it has left the bag.
    updateItems();
    updateDanYaoList();
    updateRed();
}

void GrownSystemPage::updateRed() {
    UIUtil::updateObjRedWid(_node->equipBtn, manager().hasMoreToDo(_type));
    // The mark goes to the button for a single attempt where there is one; with steps upBtn is
    // null, and autoBtn takes it.
    UIUtil::updateObjRedWid(_byLevels ? _node->upBtn : _node->autoBtn, manager().isGrowthSystemUpgarde(_type));
    UIUtil::updateObjRedWid(_node->looksBtn, the<RedPointManager>().getRedState(SkinManager::redId(_type)));
}

} // namespace zk
