#pragma once
#include "events/Bag.h"
#include "events/Growth.h"
#include "module/BasePage.h"
#include "protocol/Growth.h"
#include "protocol/Player.h"
#include "tables/Growth.h"

#include <map>

namespace zk {

class Button;
class GrownSystemNode;

// What a tab asks its page to show.
struct GrownPageData {
    int growType = 1;
    bool byLevels = false; // its level counts, not its steps and stars
    ZK_FIELDS(growType, byLevels)
};

// One growth system: how it looks, what it gives, and all that makes it grow.
class GrownSystemPage : public BasePage {
public:
    explicit GrownSystemPage(Node* container) : BasePage(container) {}
    void onChosen(const Data& data) override;
    void removeSchedule(); // advances by itself no longer

protected:
    void registerAll(bool isRegister) override;
    void onUnload() override;

private:
    void build(bool byLevels);
    void update(); // all of it
    void updateAvatarList();
    void updateProList();
    void updateRewardList();
    void updateSkillList();
    void updateDanYaoList();
    void updateUpgradeNode();
    void updateBlessing();
    void updateItems();
    void updateRed();
    void updateBelongings(); // what else makes it stronger

    // What the player does.
    void changeAvatar(zk::Button* button);
    void goOutClick();
    void onItemClick(const Ref<ItemData>& item);
    void selectItem(ItemId itemId);
    void selectHeld(); // the least that he has
    void onShowSkillInfo(int index);
    void onShowDanYaoInfo(int index);
    void upgrade();
    void autoUpgrade();
    void hide(bool isHidden);

    void onGCGrowthSystemRsp(const GCGrowthSystemRsp&) { update(); }
    void onGCClearBlessingNotify(const GCClearBlessingNotify&) { updateUpgradeNode(); }
    void onGCSwitchWearLevelRsp(const GCSwitchWearLevelRsp& worn);
    void onGCUpgradeGrowthRsp(const GCUpgradeGrowthRsp& tried);
    void onGCUseGrowthDanNotify(const GCUseGrowthDanNotify&) { updateBelongings(); }
    void onGCUseQualityDanNofity(const GCUseQualityDanNofity&) { updateBelongings(); }
    void onGCDressGrowthEquipRsp(const GCDressGrowthEquipRsp&) { updateBelongings(); }
    void onGCUpgradeGrowthSkillRsp(const GCUpgradeGrowthSkillRsp&) { updateBelongings(); }
    void onGCUpgradePracticeRsp(const GCUpgradePracticeRsp&) { updateBelongings(); }
    void onGCError(const GCError&) { removeSchedule(); } // one that was refused would be again
    void onLookChange(const GrowthStateEvent& changed);
    void onShowAddon(const BlessingGainEvent& gain);
    void onItemChange(const ItemChangeEvent&);
    void showNextBlessing();

    int wornPage() const;
    bool isWorn(int page) const; // and seen
    void updateWorn();
    void updateHidden();
    int level() const;
    bool isAtTop() const;
    const GrowthConfig* row(int level) const;

    int _type = 0;
    bool _byLevels = false;
    GrownSystemNode* _node = nullptr;
    ItemId _useItemId = 0; // that the next attempt takes
    int _blessings = 0;    // effects that are still to play, one after another
};

} // namespace zk
