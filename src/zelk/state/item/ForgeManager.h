#pragma once
#include "core/Processable.h"
#include "protocol/Forge.h"
#include "state/item/ItemData.h"
#include "tables/Equip.h"
#include "tables/FlyEquip.h"
#include "tables/Forge.h"

#include <optional>
#include <set>

namespace zk {

// What can be made of the player's equipment. What is made belongs to the slot: any piece worn there has it.
class ForgeManager : public BaseManager {
public:
    // Pages of the forge.
    enum typeList : int {
        type_intensify = 1,
        type_gemmounting,
        type_equipSuit,
        type_advance,
        type_wash,
        type_smelt,
        type_enchant,
        type_equipRefine,
        type_equiplevel
    };
    // The function that opens a page.
    static constexpr int openFunction(typeList page) {
        constexpr int openFunList[] = {4, 112002, 112003, 112004, 138005, 138006, 138007, 138008, 138009};
        return openFunList[page - 1];
    }

    void registerAll(bool isRegister) override;
    void clear() override;

    void setSelectedIndex(int page) { _selectedPage = page; } // that the forge shows
    int getSelectedIndex() const { return _selectedPage; }
    // Worn pieces that can be forged, in the order of their slots.
    std::vector<ItemData*> getNormalEquipList(const std::map<int, Ref<ItemData>>& equips) const;

    // ---- intensifying
    IntensifyConfig* getIntensifyCfg(int level) const; // of the way up from that level; nothing at the last one
    int getEquipIntensifyMax(ItemId itemId) const;     // the highest level that counts for a piece
    std::vector<ItemAttr> getIntensifyAttrList(ItemId itemId, int level) const; // all that a level gives to its slot
    std::map<int, std::int64_t> getIntensifyAttrMap(ItemId itemId, int level) const;

    // ---- gems
    GemConfig* getGemCfg(ItemId gemId) const;
    struct GemHoleCfg {
        int gemType = 0;
        std::map<int, ItemId> gemMap{}; // by hole, from 1; empty ones have no entry
        std::map<int, int> holeMap{};   // open hole to its place among them, from 1; closed ones have no entry
        bool canMount = false;          // the bag has a gem for an empty hole, or a better one
        const GemHoleConfig* orgCfg = nullptr;
    };
    GemHoleCfg getGemHoleCfgbyItem(const ItemData& worn) const;
    struct BagGems {
        std::vector<ItemData*> gems;
        std::map<int, int> maxLevel; // by gem type
    };
    BagGems getGemsInBag() const;
    bool isItemDataHasGem(const ItemData& item) const;
    static std::map<int, ItemId> getBetterGemInList(const std::vector<std::map<int, ItemId>>& lists);
    // A row for each hole as the tips of a piece show it.
    struct GemTips {
        std::string gemImg, gemName; // picture; rich text
        bool hasGem = false;
        std::string propStr;
        int viplevel = 0; // that opens the hole, 0 for others
    };
    std::vector<GemTips> getTipsShowCfg(const ItemData& item, const EqstreData& slot) const;

    // ---- suits
    enum SuitType : int { Earth = 1, Heaven = 2 };
    static const std::vector<std::string>& getSuitfontNameList(); // names of the two types
    static std::map<int, std::vector<int>> getSuitGroups();       // slots in their order
    struct SuitStep {
        int suitStep = 0;  // of the suit that the group has, of this piece while it has none
        int suitIndex = 0; // place of its name and attributes in the lists of a step, from 1
        int suitType = 0;  // of this slot, 0 none
        struct Active {
            int suitType = 0, suitStep = 0;
        };
        std::map<int, Active> actPosStepMap{}; // slots that have a suit
        std::vector<int> posList{};            // all slots of the group
        explicit operator bool() const { return suitIndex > 0; }
    };
    SuitStep getSuitStepDataByPos(int slot, int step) const; // false where there is no such suit
    static std::string getSuitName(int suitStep, int suitIndex);
    static std::vector<ItemAttr> getSuitAttrs(int suitStep, int suitIndex, int type);
    std::vector<ItemCount> getSuitCost(const ItemData& worn, int type) const;
    // 0 when it can be forged, else the number of the text "suit_fail_str" that tells why not.
    enum SuitFail : int { Forged = 1, WrongSlot, LowStep, LowQuality, FewStars, NeedsEarth, FewMaterials };
    int checkEquipCanSuitByType(const ItemData& worn, int type) const;

    // ---- advancing
    EquipAdvanceConfig* getAdvanceCfg(ItemId itemId) const; // nothing for a piece that cannot

    // ---- refining, washing and flying equipment
    std::vector<ItemAttr> getRefineAttrList(const std::map<int, int>& burnishMap) const; // attack, defence and life
    ItemId getRefineMaterialItemId(int index) const;                                     // of these, from 1
    int getEquipRefineMax(const ItemData& piece) const;                                  // 0: it cannot be refined
    ItemData* getCnaRefineItemData() const; // a worn piece that can be refined further; nothing when none can
    std::vector<ItemAttr> getWashAttrList(const std::vector<ItemAttr>& washed) const; // with stars for quality
    static int getQulityBuyWashStar(int star); // the quality whose colour shows it
    // What a flying piece has rolled; for its power only what the player's growth systems make count.
    std::vector<ItemAttr> getFlyEquipBaseAttrList(const ItemData& item, bool forPower = false) const;
    bool getFlyEquipOpen(int level) const;
    bool getFlyEquipForgeOpen() const;
    static int getFlyEquipIntensifyMaX(int flyStep);
    static int getImmFairyAttrLevel(const std::vector<ItemAttr>& fairyAttrs); // the fairy grade, 0 none

    // ---- equipment levels
    int getEquipLevelMax() const;
    std::int64_t getEquipLevelCost(int level) const; // of the way to that level
    std::vector<ItemAttr> getEquipLevelAttrList(ItemId itemId, int level) const;

    // ---- flying equipment that he and his child wear
    std::vector<ItemData*> getFlyEquipList() const;
    std::vector<ItemData*> getWashEquipList() const { return getFlyEquipList(); }
    std::vector<ItemData*> getEnchantEquipList() const; // those that can be enchanted, or are
    EnchantConfig* getEnchantCfg(ItemId itemId) const;
    std::vector<ItemData*> getNotSpecailAttrEquipList(ItemId itemId) const; // such pieces in the bag, not enchanted
    int getEquipDataEnchatLevel(const ItemData* piece) const;               // 0 for none
    struct EnchantSuit {
        bool isMax = false;
        int suitLevel = 0; // that all have reached, 0 for none
        std::vector<int> suitPostList{};
        // The level of pieces that the next suit, or the last one, asks for.
        int asked() const { return isMax ? suitLevel : suitLevel ? suitLevel + 1 : FirstEnchantSuit; }
        int number() const { return asked() - FirstEnchantSuit + 1; } // of that suit
    };
    static constexpr int FirstEnchantSuit = 5;
    std::optional<EnchantSuit> getEnchantSuitData(int pos) const; // nothing for a slot without a suit
    int getWashOwnStar() const;                                   // of all that he wears himself
    int getWashSuitLevel(int star) const;                         // that so many stars reach, 0 for none

    // ---- red dots: each works its pages out anew, and tells whether something can be done there
    bool checkCanForgeWidget(bool isGet = false, int redType = 0); // intensifying, suits, advancing
    bool checkCanGemMountWidget(bool isGet = false, int redType = 0);
    void checkRedWidget();
    void setBlockCheckRed(int page, bool on); // while it changes with every blow; then it is worked out once
    const std::set<int>& getRedRedState(int page) { return _red[page]; } // slots with something to do

private:
    void onGCAddEquipGemRsp(const GCAddEquipGemRsp& set) { setGem(set.equipPos, set.pos, set.gemId); }
    void onGCDecEquipGemRsp(const GCDecEquipGemRsp& taken) { setGem(taken.equipPos, taken.pos, 0); }
    void onGCEquipSuiltRsp(const GCEquipSuiltRsp& forged);
    void setGem(int slot, int hole, ItemId gemId);
    bool canIntensify(const ItemData& worn) const;
    bool canMountGem(const ItemData& worn) const { return getGemHoleCfgbyItem(worn).canMount; }
    bool canSuit(const ItemData& worn) const;
    bool canAdvance(const ItemData& worn) const;
    bool check(int page, bool (ForgeManager::*can)(const ItemData& worn) const);

    int _selectedPage = type_intensify;
    std::map<int, std::set<int>> _red;
    std::set<int> _blocked;
};

} // namespace zk
