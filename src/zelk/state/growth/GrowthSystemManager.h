#pragma once
#include "base/Numbers.h"
#include "core/Processable.h"
#include "protocol/Growth.h"
#include "state/item/ItemData.h"
#include "tables/Growth.h"

#include <algorithm>

namespace zk {

namespace GrowthSystemType {
enum : int {
    E_MOUNT = 1,
    E_ROLE_WING,
    E_FA_QI,
    E_PET,
    E_PET_EQUIP,
    E_PET_MOUNT,
    E_PET_WING,
    E_SHEN_BING,
    E_CHILD_ADWANCE,
    E_CAPE
};
}

// What grows beside the player: mount, wings, magic weapon, pet and the like.
class GrowthSystemManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    std::map<int, GrowthData>& getMyGrowthSystemData() { return _systems; } // by system; empty until they are known
    const GrowthData* getGrowthData(int type) const;                        // nothing while the player has none
    int getSystemLevel(int type) const;                                     // then 0
    int getSystemStep(int type) const;                                      // growthStep() of that
    int getSystemWearLevel(int type) const;                                 // whose look is worn
    int getSystemMaxLevel(int type) const;
    GrowthConfig* getCfg(int type, int level) const; // nothing past the top
    double getCurSystemUpPower(int type) const;      // with all that belongs to it
    double powerOf(const GrowthData& system) const;  // the same for anybody's
    std::vector<GrowthSkillConfig*> getSkillNewCfg(int type) const;
    struct NextGift {
        int nextGiftLevel = 0; // it is won by advancing from this level, 0 when none is left
        std::vector<Reward> rewards{};
    };
    NextGift getNextLevelCanGetGift(int type) const;

    // Advancing. What it takes, the least first; one attempt uses up one of them.
    std::vector<ItemId> getConsumeItemList(int type) const;
    std::string getDanYaoSource(int type) const;    // ways to get it, as rich text whose links are link ids
    bool isGrowthSystemUpgarde(int type) const;     // the player holds what the next level takes
    bool isPopUpgradeHint(int type) const;          // more than half of the blessing is there
    int getCurMaxBlessingValue(int type) const;     // with which an attempt is sure to succeed, at least 1
    ItemAttr getTemporaryPropValue(int type) const; // what the present blessing adds, as long as it lasts
    // When surplusTime was told, and whether the blessing runs out after it.
    std::int64_t getTimeStart(int type) const;
    bool getTemporaryValueLimitTime(int type) const;

    // Skills and practice cost taels. The price of the next level, 0 while there can't be one.
    int getSkillPrice(int type, const GrowthSkillConfig& skill) const;
    int getPracticePrice(int type) const;
    bool isSkillUpgarde(int type, const GrowthSkillConfig& skill) const; // he can pay it
    bool isPracticeRed(int type) const;                                  // the same, once practice is open

    // Another player's systems, as far as the server was asked for them. They are forgotten with the next player.
    void lookAt(const PlayerId& playerId);
    void askOther(const PlayerId& playerId, int type); // unless it is known
    const GrowthData* getOtherGrowthData(int type) const;

    void onCGGrowthSystemReq() { request(CGGrowthSystemReq{}); }
    void onCGUpgradeGrowthReq(int type, ItemId itemId) { request(CGUpgradeGrowthReq{type, itemId}); }
    void onCGSwitchWearLevelReq(int type, int level) { request(CGSwitchWearLevelReq{type, level}); }
    void upgradeSkill(int type, int skillId) { request(CGUpgradeGrowthSkillReq{type, skillId}); }
    void upgradePractice(int type) { request(CGUpgradePracticeReq{type}); }

    // Its equipment. A growth count is how often a piece has grown.
    GrowthEquipConfig* getEquipCfgById(ItemId itemId) const;
    ItemData* getEquipDataByPos(int type, int slot) const; // worn
    std::vector<ItemData*> getAllGrowthUpEquipWear() const;
    std::vector<ItemData*> getEquipPosList(int type, int slot) const; // in the bag, what it can put on there
    bool wearsEquip(int type) const;                                  // there is equipment for it
    bool canDress(int type) const;                  // some slot could take something, or something better
    bool canRaiseMore(int type) const;              // there, its skills or its practice
    bool hasMoreToDo(int type) const;               // the same, or anything with what belongs to it
    bool hasToDo(int type) const;                   // canRaiseMore, or by an advance, a pill or a gift that waits
    bool isWearEquip(int type, int slot) const;     // the slot is empty, and there is something
    bool isHeveGoodEquip(int type, int slot) const; // there is something better than what is worn
    static int getEquipQuality(ItemId itemId, int growthCount);
    int getEquipLimitLevel(ItemId itemId) const;         // the step of the system that wearing it takes
    static int getEquipExtraCount(const ItemData& item); // its growth count
    bool isEquipSmelt(const ItemData& item) const; // lesser than what is worn, so that it may be smelted with others
    static std::string getDetailLevel(int level);  // "3阶5星"

    // The pills of one kind that a system takes on its level.
    struct Pills {
        ItemId itemId = 0; // 0: it takes none
        int useItemNum = 0, maxNum = 0, bagNum = 0;
        int canUse() const { return std::clamp(subClamped(maxNum, useItemNum), 0, bagNum); }
    };
    Pills getGrowthDanNumTab(int type) const;
    Pills getQualityDanNumTab(int type) const;
    Pills getQualityDan2NumTab(int type) const;
    void useGrowthDan(int type) { use(getGrowthDanNumTab(type)); } // one, if it still has an effect
    void useQualityDan(int type) { use(getQualityDanNumTab(type)); }
    void useQualityDan2(int type) { use(getQualityDan2NumTab(type)); }
    // Those that would still have an effect, as many as the bag holds.
    int getCanUseGrowthDanNun(ItemId itemId) const;
    int getCanUseQualityDanNum(ItemId itemId) const;

    static int redId(int type) { return 121000 + type; } // of the dot at its tab
    // Red dots: each works out one system anew, and tells whether something can be done there.
    bool checkPartnerRedwidMount(bool = false, int = 0) { return checkRed(GrowthSystemType::E_MOUNT); }
    bool checkPartnerRedwidPet(bool = false, int = 0); // with what belongs to the pet, and the child
    bool checkPartnerRedwidRoleWing(bool = false, int = 0) { return checkRed(GrowthSystemType::E_ROLE_WING); }
    bool checkPartnerRedwidFaqi(bool = false, int = 0) { return checkRed(GrowthSystemType::E_FA_QI); }
    bool checkPartnerRedwidShenBin(bool = false, int = 0) { return checkRed(GrowthSystemType::E_SHEN_BING); }
    void showAllRed();      // what he could do before he came
    bool showRed(int type); // without telling him that it can advance

private:
    void onGCGrowthSystemRsp(const GCGrowthSystemRsp& all);
    void onGCUpgradeGrowthRsp(const GCUpgradeGrowthRsp& tried);
    void onGCOtherGrowthDataRsp(const GCOtherGrowthDataRsp& other);
    void onGCOtherPlayerWingedLevelRsp(const GCOtherPlayerWingedLevelRsp& other);
    void onGCGetPlayerMagicWeaponDataRsp(const GCGetPlayerMagicWeaponDataRsp& other);
    void onGCClearBlessingNotify(const GCClearBlessingNotify& cleared);
    void onGCSwitchWearLevelRsp(const GCSwitchWearLevelRsp& worn) {
        _systems[worn.growthType].wearLevel = worn.wearLevel;
    }
    void onGCGetSpecialWeaponImageFlagRsp(const GCGetSpecialWeaponImageFlagRsp& shown) {
        _systems[GrowthSystemType::E_SHEN_BING].showFlag = shown.specialWeaponImageFlag;
    }
    void onGCNewSkillNotify(const GCNewSkillNotify& learned) {
        _systems[learned.growthType].skillMap.try_emplace(learned.skillId, 1);
    }
    void onGCUpgradeGrowthSkillRsp(const GCUpgradeGrowthSkillRsp& raised);
    void onGCUpgradePracticeRsp(const GCUpgradePracticeRsp& raised);
    void onGCUseGrowthDanNotify(const GCUseGrowthDanNotify& used);
    void onGCUseQualityDanNofity(const GCUseQualityDanNofity& used);
    void onGCDressGrowthEquipRsp(const GCDressGrowthEquipRsp& dressed);
    void onGCSetGrowthShowFlagRsp(const GCSetGrowthShowFlagRsp& shown) {
        _systems[shown.growthType].showFlag = shown.showFlag;
    }
    void wear(int type, const ItemRecord& record);
    Pills pills(int type, ItemId GrowthConfig::*itemId, int GrowthConfig::*most, int GrowthData::*taken) const;
    void use(const Pills& pills);
    bool checkRed(int type);
    void tellUpgrade(int type) const;

    std::map<int, GrowthData> _systems, _others; // the latter of the player _lookedAt
    PlayerId _lookedAt{};
    std::map<int, std::map<int, Ref<ItemData>>> _worn; // by system and slot
    std::map<int, std::int64_t> _toldAt;               // when its surplusTime came, by system
    std::map<int, bool> _red;
};

} // namespace zk
