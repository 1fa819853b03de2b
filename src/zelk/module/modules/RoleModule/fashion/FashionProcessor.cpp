/*
 * Feeds a FashionPanel with what it draws for the selected menu entry. The server's answers and
 * the decomposition event end in update, which draws the entry's details and then the state of the
 * menu. Both upgrade answers also make the page cheer, and an item change goes through a timer
 * first. What is drawn comes from the FashionManager and the entry's config, not from the messages
 * themselves.
 */
#include "module/modules/RoleModule/fashion/FashionProcessor.h"

#include "events/Growth.h"
#include "module/modules/RoleModule/FashionPanel.h"
#include "state/growth/FashionManager.h"

namespace zk {
namespace {

constexpr std::string_view ItemsTimer = "FashionProcessor_items";

} // namespace

void FashionProcessor::registerAll(bool isRegister) {
    registerCmd(&FashionProcessor::onGCDressFashionRsp, isRegister);
    registerCmd(&FashionProcessor::onGCAddFashionNotify, isRegister);
    registerCmd(&FashionProcessor::onGCUpgradeFashionStarRsp, isRegister);
    registerCmd(&FashionProcessor::onGCUpgradeFashionLevelRsp, isRegister);
    registerCmd(&FashionProcessor::onGCItemChangeNotify, isRegister);
    addEvent(EventName::FASHION_DECOMPOSITION, &FashionProcessor::update, isRegister);
}

void FashionProcessor::load(const Data& loadData) {
    // The menu must be filled before an entry of it is selected. The closing update also refreshes
    // the menu's state when there is no default entry.
    _page.initMenuList(the<FashionManager>().getShowGrowthvaryMenuCfg());
    Processable::load(loadData);
    if (GrowthvaryEntry* entry = the<FashionManager>().getDefaulData()) _page.select(entry);
    update();
}

// A deferred update must not run once the page is unloaded.
void FashionProcessor::onUnload() { the<SchedulerCaller>().removeCaller(ItemsTimer); }

void FashionProcessor::onSelectData(GrowthvaryEntry* entry) {
    _selectData = entry;
    updateData();
}

void FashionProcessor::update() {
    updateData();
    _page.updateMenuState();
}

// One purchase or gift changes several things at once.
void FashionProcessor::onGCItemChangeNotify(const GCItemChangeNotify&) {
    the<SchedulerCaller>().addCaller(ItemsTimer, {this, &FashionProcessor::update}, 1, 0);
}

void FashionProcessor::onGCUpgradeFashionStarRsp(const GCUpgradeFashionStarRsp&) {
    update();
    _page.cheer();
}

void FashionProcessor::onGCUpgradeFashionLevelRsp(const GCUpgradeFashionLevelRsp&) {
    update();
    _page.cheer();
}

void FashionProcessor::updateData() {
    if (!_selectData || !_selectData->fashion) return;
    const FashionConfig& cfg = *_selectData->fashion;
    _page.updateName(cfg.name);
    // An entry that is no fashion itself stands for a shared level, so the player's own look is
    // shown with that level's attributes.
    if (!cfg.isFashion()) {
        _page.updateRoleAvartar(LookShowcase::Look::ofPlayer());
        _page.updateGradeArrtrList(_selectData->id == GrowthvaryEntry::Clothes ? FashionType::Clothes
                                                                               : FashionType::Weapon);
    } else {
        _page.updateRoleAvartar(LookShowcase::Look::of(cfg));
        int star = the<FashionManager>().getFashionStar(_selectData->id);
        std::vector<ItemAttr> now = cfg.attrsAt(std::max(0, star)), next;
        // With a negative star the values count from zero: an attribute worth 50 at star 0 shows 0
        // now and 50 next. With star 2 and a growthType above 0, stars 2 and 3 are compared;
        // otherwise next stays empty.
        if (star < 0) {
            next = now;
            for (ItemAttr& attr : now) attr.value = 0;
        } else if (cfg.growthType > 0) next = cfg.attrsAt(star + 1);
        _page.updateAttrList(now, next);
        _page.updateBtn(*_selectData);
    }
}

} // namespace zk
