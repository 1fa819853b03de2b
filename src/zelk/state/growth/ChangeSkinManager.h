#pragma once
#include "core/Processable.h"
#include "events/Bag.h"
#include "protocol/Fashion.h"
#include "state/growth/GrowthvaryEntry.h"
#include "state/item/ItemData.h"

#include <set>

namespace zk {

struct GCObjFootmarkNotify;

// The wardrobe: all looks that the player can put on himself and on what grows with him, and the suits that they make
// up. Its level raises what the skins give.
class ChangeSkinManager : public BaseManager {
public:
    static constexpr int LevelUp = 10000; // the line of the wardrobe's own level

    void registerAll(bool isRegister) override;
    void clear() override;

    std::vector<GrowthvaryMenu> getShowGrowthvaryMenuCfg() const;
    const std::map<int, std::vector<Ref<GrowthvaryEntry>>>& getGrowthvaryCfgMap(); // by line of the menu
    GrowthvaryEntry* getDefaulData();     // the first one that he has, or that there is
    std::vector<int> getChangeShowType(); // lines whose looks can be exchanged for items
    SkinState checkSkinState(int id, bool isFashon = false) const;
    bool checkSkinCanCompound(int id, bool isFashon = false) const; // it can be had now
    static bool isReadyFor(const GrowthvaryConfig& skin);           // he and the system are grown enough to wear it
    bool hidesForm(int growthType) const; // a skin or a fashion is worn over what the system itself looks like
    int getOwnCount(int type);
    int getMaxCount(int type);

    bool checkIsCanGetSuitSkin(int suitId) const; // he has all parts, but not yet the suit
    bool checkIsGetSuitSkin(int suitId) const { return _suits.contains(suitId); }

    // The level.
    bool isSkinUpOpen() const { return getIsExitGrowthSkin(); }
    const GCVaryChipDevourRsp& getSkinLevelData() const { return _level; }
    int getVarylevelMax() const;
    bool checkIsLevelUpMax() const { return _level.varyLevel >= getVarylevelMax(); }
    double getAddRate(bool next = false) const;         // fraction that the skins give more, now or on the next level
    bool getIsExitGrowthSkin() const;                   // he has a skin, not only fashions
    std::vector<ItemAttr> getAllGrowthSkinProp() const; // what the skins give, without the level
    // What can be fed to the wardrobe: pieces of skins that he has for good, and of none that he lacks.
    std::vector<ItemData*> getCanEatItemDataList() const;
    bool checkCanLevelUp() const { return isSkinUpOpen() && !checkIsLevelUpMax() && !getCanEatItemDataList().empty(); }
    bool updateRedWind(); // works the red dots of its icon and of its shop out anew

private:
    void onGCVaryChipDevourRsp(const GCVaryChipDevourRsp& level) { _level = level; }
    void onGCActivateVarySuitRsp(const GCActivateVarySuitRsp& gained) { _suits.insert(gained.suitId); }
    void onItemChange(const ItemChangeEvent& change);
    template <class News> void onNewLook(const News&) { updateRedWind(); } // it may complete a suit
    void onGCObjFootmarkNotify(const GCObjFootmarkNotify& worn);

    std::map<int, std::vector<Ref<GrowthvaryEntry>>> _entries;
    std::set<int> _suits;
    GCVaryChipDevourRsp _level;
};

} // namespace zk
