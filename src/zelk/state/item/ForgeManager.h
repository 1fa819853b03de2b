#pragma once
#include "core/Processable.h"
#include "protocol/Forge.h"
#include "state/item/ItemData.h"
#include "tables/Equip.h"

#include <set>

namespace zk {

// What can be made of the player's equipment.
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

    void registerAll(bool isRegister) override;
    void clear() override;

    IntensifyConfig* getIntensifyCfg(int level) const; // of the way to that level; nothing past the last one
    std::vector<ItemAttr> getIntensifyAttrList(int slot, int level) const; // all that a level gives to a slot
    int getEquipIntensifyMax(ItemId itemId) const;                         // the highest level that counts for a piece
    GemConfig* getGemCfg(ItemId gemId) const;
    static int gemTypeOf(int slot); // the gems that its holes take
    bool isItemDataHasGem(const ItemData& item) const;
    static int getImmFairyAttrLevel(const std::vector<ItemAttr>& fairyAttrs); // the fairy grade, 0 none

    // Red dots of the pages: each works out one anew, and tells whether something can be done there.
    bool checkCanForgeWidget(bool isGet = false, int redType = 0);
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
    bool canMountGem(const ItemData& worn) const;
    bool check(int page, bool (ForgeManager::*can)(const ItemData& worn) const);

    std::map<int, std::set<int>> _red;
    std::set<int> _blocked;
};

} // namespace zk
