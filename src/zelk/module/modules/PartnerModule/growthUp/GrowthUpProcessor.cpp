/*
 * Keeps the panels of a growth page and the two windows over them in line with the managers,
 * redrawing what a server answer or an event touches. openUpdate() chooses the system, and many
 * handlers first drop news about another type. Raising can run by itself while _autoState is set:
 * commonUpgrade() sends a request, its answer arms a timer, and goOn() sends the next one. A new
 * level, the top level, a lack of material or covered buttons end that run.
 */
#include "module/modules/PartnerModule/growthUp/GrowthUpProcessor.h"

#include "base/Clock.h"
#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "events/Role.h"
#include "module/manager/AlertShowManager.h"
#include "module/modules/PartnerModule/growthUp/BaseConsumePanel.h"
#include "module/modules/PartnerModule/growthUp/BaseUpgradePanel.h"
#include "module/modules/PartnerModule/growthUp/BaseViewPanel.h"
#include "module/modules/PartnerModule/growthUp/GrowthAdvancePanel.h"
#include "module/modules/PartnerModule/growthUp/GrowthPracticePanel.h"
#include "module/util/Palette.h"
#include "module/util/TopNode.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/item/BagManager.h"

#include <cmath>

namespace zk {
namespace {

constexpr std::string_view AutoTimer = "GrowthSystemOneUpgrade";
// Serves twice, as the least time between two taps that count and as the wait before the next
// automatic attempt.
constexpr double Pause = .6; // between two attempts
constexpr int AboveAll = 60;
// The event's name is also the key under which the choice to see no more offers is kept.
constexpr std::string_view NoOffer = EventName::GROWTH_SYSTEM_MANAGER_BUY_POP_TIPS_STATE;

GrowthSystemManager& manager() { return the<GrowthSystemManager>(); }
bool isAtTop(int type) { return manager().getSystemLevel(type) >= manager().getSystemMaxLevel(type); }
// An empty answer means that nothing stands in the way. The check for level 0 comes first, so a
// system that isn't open is never called finished.
std::string whyNotRaised(int type) {
    if (manager().getSystemLevel(type) < 1)
        return type == GrowthSystemType::E_CHILD_ADWANCE ? L("growth_no_child") : "系统未开启";
    return isAtTop(type) ? "已达到最大等级" : "";
}
// The least of what he holds, or else what can be bought.
ItemId consumeItem(int type) {
    for (ItemId item : manager().getConsumeItemList(type))
        if (the<BagManager>().getItemCount(item) > 0) return item;
    // The item to buy is taken from the row of level 1, whatever the present level; without that
    // row it is 0.
    const GrowthConfig* first = manager().getCfg(type, 1);
    return first ? first->item2.itemId : 0;
}
bool wantsNoOffer() { return the<AlertShowManager>().isNoNeedShow(NoOffer, AlertNoShowTips::NO_TIP_THIS_LOGIN); }

} // namespace

void GrowthUpProcessor::registerAll(bool isRegister) {
    registerCmd(&GrowthUpProcessor::onGCGrowthSystemRsp, isRegister);
    registerCmd(&GrowthUpProcessor::onGCUpgradeGrowthRsp, isRegister);
    registerCmd(&GrowthUpProcessor::onGCError, isRegister);
    registerCmd(&GrowthUpProcessor::onGCClearBlessingNotify, isRegister);
    registerCmd(&GrowthUpProcessor::onGCNewSkillNotify, isRegister);
    registerCmd(&GrowthUpProcessor::onGCUpgradeGrowthSkillRsp, isRegister);
    registerCmd(&GrowthUpProcessor::onGCUseGrowthDanNotify, isRegister);
    registerCmd(&GrowthUpProcessor::onGCUseQualityDanNofity, isRegister);
    registerCmd(&GrowthUpProcessor::onGCSwitchWearLevelRsp, isRegister);
    registerCmd(&GrowthUpProcessor::onGCDressGrowthEquipRsp, isRegister);
    registerCmd(&GrowthUpProcessor::onGCUpgradePracticeRsp, isRegister);
    registerCmd(&GrowthUpProcessor::onGCMateWelfareNotify, isRegister);
    registerCmd(&GrowthUpProcessor::onGCItemChangeNotify, isRegister);
    addEvent(EventName::GROWTH_SYSTEM_MANAGER_UPGREDE_GROWTH_SYSTEM, &GrowthUpProcessor::onUpgrade, isRegister);
    addEvent(EventName::GROWTH_SYSTEM_MANAGER_AUTO_UPGRADE_STATE, &GrowthUpProcessor::onAutoUpgrade, isRegister);
    addEvent(EventName::GROWTH_SYSTEM_MANAGER_BUY_POP_TIPS_STATE, &GrowthUpProcessor::onBuyTips, isRegister);
    addEvent(EventName::GROWTH_SYSTEM_MANAGER_SHOW_NEXT_PANEL, &GrowthUpProcessor::onNextPanel, isRegister);
    addEvent(EventName::GROWTH_SYSTEM_MANAGER_HUAN_HUA_STATE, &GrowthUpProcessor::onLookChange, isRegister);
    for (std::string_view event :
         {EventName::SKIN_RED_EVENT_MOUNT, EventName::SKIN_RED_EVENT_PET, EventName::SKIN_RED_EVENT_WING,
          EventName::SKIN_RED_EVENT_FAQI, EventName::SKIN_RED_EVENT_SHENBING})
        addEvent(event, &GrowthUpProcessor::onSkinRed, isRegister);
    addEvent(EventName::UPDATE_MONEY_SHOW, &GrowthUpProcessor::onMoney, isRegister);
    addEvent(EventName::GROWTH_SYSTEM_OPEN_UPGRADE_PANEL, &GrowthUpProcessor::openUpgradePanel, isRegister);
    addEvent(EventName::GROWTH_SYSTEM_MANAGER_REQUEST_SET_HIDE_SHEN_BING, &GrowthUpProcessor::onHide, isRegister);
}

// ---- what the panels show

void GrowthUpProcessor::openUpdate(int type) {
    // The automatic run and the open windows belong to the old type, so they end before _type
    // changes. Otherwise the pending attempt would go on with the new system.
    closeScheduler();
    closePanels();
    _type = type;
    _panels.mainViewPanel->setType(type);
    _panels.consumePanel->setType(type);
    update();
}

void GrowthUpProcessor::update() {
    updatePropAndWar();
    updataConsumePanel();
    updataMainPanel();
    _panels.mainViewPanel->showEquip();
    _panels.mainViewPanel->showSkill();
    _panels.mainViewPanel->showMateWelfare();
}

void GrowthUpProcessor::closeScheduler() {
    closeSchedulerUpgrade();
    // Lets the system chosen next be raised at once, without waiting out the pause of the last
    // attempt.
    _nextTry = 0;
}

void GrowthUpProcessor::updataMainPanel() {
    _panels.mainViewPanel->setSpineShow();
    auto gift = manager().getNextLevelCanGetGift(_type);
    _panels.reghtPanel->showUpgradeGiftPanel(growth::giftTitle(_type, gift.nextGiftLevel + 1), gift.rewards);
    int step = manager().getSystemStep(_type);
    // The way to the preview is offered only if the next step has a first level in the table. A
    // system at step 0 has none to show.
    _panels.reghtPanel->showNextStep(step > 0 && manager().getCfg(_type, step * GrowthLevelsInStep + 1));
}

void GrowthUpProcessor::updatePropAndWar() {
    _panels.reghtPanel->showPropertyList(growth::propsOf(manager().getGrowthData(_type)),
                                         manager().getTemporaryPropValue(_type));
    _panels.reghtPanel->setWar(std::llround(manager().getCurSystemUpPower(_type)));
}

// Runs the same call on the page's material panel and, while the upgrade window is open, on the
// one inside it, so that the two don't drift apart.
template <class Show> void GrowthUpProcessor::consumePanels(Show show) {
    show(*_panels.consumePanel);
    if (GrowthAdvancePanel* open = _upgradePanel.get()) show(*open->consumePanel());
}

void GrowthUpProcessor::updataConsumePanel() {
    consumePanels([this](BaseConsumePanel& panel) { fill(panel); });
}

// Draws one material panel from the current state, whichever of the two it is.
void GrowthUpProcessor::fill(BaseConsumePanel& panel) {
    const GrowthData* data = manager().getGrowthData(_type);
    panel.showInstead(whyNotRaised(_type));
    panel.setBlessing(data ? data->blessing : 0, manager().getCurMaxBlessingValue(_type));
    growth::showBlessingTime(panel.time(), _type, L("growth_blessing_ends"));
    ItemId item = consumeItem(_type);
    int held = the<BagManager>().getItemCount(item);
    // Reads as held against needed, "3/1" for three in the bag, since an attempt is offered with a
    // single item in hand. The colour of the first number changes when there is none.
    panel.setItemNumString((held ? Palette::COLOR_NEW_10_STR : Palette::COLOR_NEW_14_STR) + std::to_string(held) +
                           Palette::COLOR_NEW_10_STR + "/1");
    panel.updateMinPanel(item);
    panel.setCheckBoxBtn(wantsNoOffer());
    panel.setRed(manager().isGrowthSystemUpgarde(_type));
    panel.showUpgradeHint(manager().isPopUpgradeHint(_type));
    // A window opened during an automatic run has to show that run too.
    panel.showAuto(_autoState);
}

// ---- what opens over them

void GrowthUpProcessor::openUpgradePanel(const GrowthPanelEvent& asked) {
    // A second request while the window is open is ignored.
    if (!asked.isOpen || _upgradePanel.get()) return;
    _upgradePanel = _panels.popups->add<GrowthAdvancePanel>(_type)->z(AboveAll);
    // The new window only told its material panel the type, so its content is filled in here.
    updataConsumePanel();
}

void GrowthUpProcessor::openPractice() {
    if (!_practicePanel.get()) _practicePanel = _panels.popups->add<GrowthPracticePanel>(_type)->z(AboveAll);
}

void GrowthUpProcessor::closePanels() {
    if (Node* open = _upgradePanel.get()) open->remove();
    if (Node* open = _practicePanel.get()) open->remove();
}

// ---- raising it

void GrowthUpProcessor::onUpgrade(const GrowthStateEvent& asked) {
    double now = the<Clock>().running();
    // After an attempt at 10.0 seconds, _nextTry is 10.6: a tap at 10.4 is dropped, one at 10.6
    // counts.
    if (asked.type != _type || now < _nextTry) return;
    _nextTry = now + Pause;
    commonUpgrade();
}

// One attempt, by hand or automatic. It sends a request only below the top level and with material
// in the bag; in the other cases it ends the automatic run, and without material it also turns to
// the offer to get some.
void GrowthUpProcessor::commonUpgrade() {
    if (isAtTop(_type)) return closeSchedulerUpgrade();
    ItemId item = consumeItem(_type);
    if (the<BagManager>().getItemCount(item) > 0) manager().onCGUpgradeGrowthReq(_type, item);
    else {
        closeSchedulerUpgrade();
        growth::offerMaterial(_type, !wantsNoOffer());
    }
}

void GrowthUpProcessor::openSchedulerUpgrade() {
    // The state is set and shown before the first attempt, because commonUpgrade() may end the run
    // at once, and its showAuto(false) has to come last.
    _autoState = true;
    consumePanels([](BaseConsumePanel& panel) { panel.showAuto(true); });
    commonUpgrade();
}

// The timer's step. One automatic button in sight is enough: the upgrade window may cover the
// page's button while its own stays free. If something lies over both, the run ends rather than
// spending material unseen.
void GrowthUpProcessor::goOn() {
    bool isSeen = false;
    consumePanels([&](const BaseConsumePanel& panel) { isSeen |= !isCovered(panel.autoButton()); });
    isSeen ? commonUpgrade() : closeSchedulerUpgrade();
}

// Also takes back an attempt that is still waiting. A request already sent will be answered, but
// with _autoState off no other follows it.
void GrowthUpProcessor::closeSchedulerUpgrade() {
    _autoState = false;
    the<SchedulerCaller>().removeCaller(AutoTimer);
    consumePanels([](BaseConsumePanel& panel) { panel.showAuto(false); });
}

// A new level is a moment to stop at; else the next attempt follows its answer.
void GrowthUpProcessor::onGCUpgradeGrowthRsp(const GCUpgradeGrowthRsp& tried) {
    if (tried.growthType != _type) return;
    if (tried.addBlessing > 0)
        consumePanels([&](BaseConsumePanel& panel) { panel.showAddon(tried.addBlessing, tried.isLucky); });
    // Every answer redraws material and attributes, whether or not a level was won, because the
    // blessing counts in both.
    updataConsumePanel();
    updatePropAndWar();
    if (tried.resualt == 1) {
        closeSchedulerUpgrade();
        // A new level can bring a new form, other gifts and another next step, so the pages are
        // rebuilt too.
        updataMainPanel();
        if (GrowthAdvancePanel* open = _upgradePanel.get()) {
            open->update();
            open->cheer();
        } else growth::showSuccess(_panels.mainViewPanel);
    } else if (_autoState) {
        // The timer is armed by the answer and not by the request, so a slow server delays the run
        // instead of piling up attempts.
        the<SchedulerCaller>().addCaller(AutoTimer, {this, &GrowthUpProcessor::goOn}, 1, Pause);
    }
}

void GrowthUpProcessor::onBuyTips(const GrowthStateEvent& choice) {
    the<AlertShowManager>().setNoNeedShow(NoOffer, AlertNoShowTips::NO_TIP_THIS_LOGIN, choice.state);
}

// ---- what else changes

void GrowthUpProcessor::onNextPanel(const ShowEvent& next) { _panels.reghtPanel->showNextPanel(next.isShow); }

void GrowthUpProcessor::onGCGrowthSystemRsp(const GCGrowthSystemRsp&) {
    // This answer isn't checked for its type: any run is stopped and everything is drawn again
    // from the new state.
    closeScheduler();
    update();
}

void GrowthUpProcessor::onGCClearBlessingNotify(const GCClearBlessingNotify& cleared) {
    if (cleared.growthType != _type) return;
    // What the blessing lends to the attributes goes with it, so they are redrawn along with the
    // bar.
    updataConsumePanel();
    updatePropAndWar();
}

void GrowthUpProcessor::onGCNewSkillNotify(const GCNewSkillNotify& learned) {
    if (learned.growthType == _type) _panels.mainViewPanel->showSkill();
}
void GrowthUpProcessor::onGCUpgradeGrowthSkillRsp(const GCUpgradeGrowthSkillRsp&) { updatePaid(); }
void GrowthUpProcessor::onGCUpgradePracticeRsp(const GCUpgradePracticeRsp& raised) {
    if (raised.growthType != _type) return;
    // The window may have been closed before the answer came. If it is still there, the new level
    // is written before it is cheered.
    if (GrowthPracticePanel* open = _practicePanel.get()) {
        open->updatePanel();
        open->cheer();
    }
    updatePaid();
}

// For what was paid with taels: attributes and power have grown, and less money is left for the
// rest.
void GrowthUpProcessor::updatePaid() {
    updatePropAndWar();
    onMoney();
}

// Skills and practice take the same taels.
void GrowthUpProcessor::onMoney() {
    // Red marks on skills and on the practice button may depend on the money left. The pages
    // aren't rebuilt, so the player stays on the form he is looking at.
    _panels.mainViewPanel->showSkill();
    _panels.mainViewPanel->updateViewBtn();
}

void GrowthUpProcessor::onGCUseGrowthDanNotify(const GCUseGrowthDanNotify& used) {
    if (used.growthType == _type) updatePills();
}
void GrowthUpProcessor::onGCUseQualityDanNofity(const GCUseQualityDanNofity& used) {
    if (used.growthType == _type) updatePills();
}
// A pill taken changes both its own count and the attributes.
void GrowthUpProcessor::updatePills() {
    _panels.mainViewPanel->showGrowUp();
    updatePropAndWar();
}

void GrowthUpProcessor::onGCSwitchWearLevelRsp(const GCSwitchWearLevelRsp& worn) {
    // The pages are rebuilt around the form now worn, which also brings it to the front.
    if (worn.growthType == _type) _panels.mainViewPanel->setSpineShow();
}
void GrowthUpProcessor::onGCDressGrowthEquipRsp(const GCDressGrowthEquipRsp& dressed) {
    if (dressed.growthType != _type) return;
    _panels.mainViewPanel->showEquip();
    updatePropAndWar();
}
void GrowthUpProcessor::onLookChange(const GrowthStateEvent& changed) {
    if (changed.type == _type) _panels.mainViewPanel->updateViewBtn();
}

// The events of the different skins all end here without a type, as updateViewBtn() asks for the
// mark of the present one.
void GrowthUpProcessor::onSkinRed() { _panels.mainViewPanel->updateViewBtn(); }

void GrowthUpProcessor::onGCMateWelfareNotify(const GCMateWelfareNotify&) { _panels.mainViewPanel->showMateWelfare(); }
void GrowthUpProcessor::onGCItemChangeNotify(const GCItemChangeNotify&) {
    // Material, pills and better equipment are all counted from the bag, so these three are
    // redrawn. Attributes are left alone, since holding an item doesn't change them.
    updataConsumePanel();
    _panels.mainViewPanel->showGrowUp();
    _panels.mainViewPanel->showEquip();
}

} // namespace zk
