#pragma once
#include "core/Processable.h"
#include "protocol/Growth.h"
#include "state/item/ItemData.h"
#include "tables/Growth.h"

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
    int getSystemStep(int type) const;                                      // of ten levels each
    int getSystemWearLevel(int type) const;                                 // whose look is worn
    GrowthConfig* getCfg(int type, int level) const;                        // nothing past the top
    double getCurSystemUpPower(int type) const;
    std::vector<GrowthSkillConfig*> getSkillNewCfg(int type) const;
    bool isGrowthSystemUpgarde(int type) const; // the player holds what the next level takes

    // Its equipment. A growth count is how often a piece has grown.
    GrowthEquipConfig* getEquipCfgById(ItemId itemId) const;
    ItemData* getEquipDataByPos(int type, int slot) const; // worn
    std::vector<ItemData*> getAllGrowthUpEquipWear() const;
    static int getEquipQuality(ItemId itemId, int growthCount);
    int getEquipLimitLevel(ItemId itemId) const;         // the step of the system that wearing it takes
    static int getEquipExtraCount(const ItemData& item); // its growth count
    bool isEquipSmelt(const ItemData& item) const; // lesser than what is worn, so that it may be smelted with others
    static std::string getDetailLevel(int level);  // "3阶5星"

    // Pills that would still have an effect, as many as the bag holds.
    int getCanUseGrowthDanNun(ItemId itemId) const;
    int getCanUseQualityDanNum(ItemId itemId) const;

    // Red dots: each works out one system anew, and tells whether something can be done there.
    bool checkPartnerRedwidMount(bool = false, int = 0) { return checkRed(GrowthSystemType::E_MOUNT); }
    bool checkPartnerRedwidPet(bool = false, int = 0) { return checkRed(GrowthSystemType::E_PET); }
    bool checkPartnerRedwidRoleWing(bool = false, int = 0) { return checkRed(GrowthSystemType::E_ROLE_WING); }
    bool checkPartnerRedwidFaqi(bool = false, int = 0) { return checkRed(GrowthSystemType::E_FA_QI); }
    bool checkPartnerRedwidShenBin(bool = false, int = 0) { return checkRed(GrowthSystemType::E_SHEN_BING); }

private:
    void onGCGrowthSystemRsp(const GCGrowthSystemRsp& all);
    void onGCUpgradeGrowthRsp(const GCUpgradeGrowthRsp& tried);
    void onGCClearBlessingNotify(const GCClearBlessingNotify& cleared);
    void onGCSwitchWearLevelRsp(const GCSwitchWearLevelRsp& worn) {
        _systems[worn.growthType].wearLevel = worn.wearLevel;
    }
    void onGCNewSkillNotify(const GCNewSkillNotify& learned) {
        _systems[learned.growthType].skillMap.try_emplace(learned.skillId, 1);
    }
    void onGCUpgradeGrowthSkillRsp(const GCUpgradeGrowthSkillRsp& raised);
    void onGCUseGrowthDanNotify(const GCUseGrowthDanNotify& used) {
        _systems[used.growthType].growthDan = used.growthDan;
    }
    void onGCUseQualityDanNofity(const GCUseQualityDanNofity& used);
    void onGCDressGrowthEquipRsp(const GCDressGrowthEquipRsp& dressed);
    void onGCSetGrowthShowFlagRsp(const GCSetGrowthShowFlagRsp& shown) {
        _systems[shown.growthType].showFlag = shown.showFlag;
    }
    void wear(int type, const ItemRecord& record);
    bool checkRed(int type);
    void tellUpgrade(int type) const;

    std::map<int, GrowthData> _systems;
    std::map<int, std::map<int, Ref<ItemData>>> _worn; // by system and slot
    std::map<int, bool> _red;
};

} // namespace zk
