#pragma once
#include "core/Processable.h"
#include "protocol/Fashion.h"
#include "state/growth/GrowthvaryEntry.h"
#include "state/item/BagManager.h"

namespace zk {

// The fashions that the player has and wears.
class FashionManager : public BaseManager {
public:
    using Fashions = std::map<int, FashionRecord>; // by fashion
    void registerAll(bool isRegister) override;
    void clear() override;

    const Fashions* getFashionData() const { return _known ? &_fashions : nullptr; } // nothing until they are known
    void setCallBack(Callback<void()> known) { _onKnown = std::move(known); }        // called once they are
    struct Worn {
        int avatarId = 0; // 0 none, and so is the next
        int weaponId = 0;
    };
    Worn getWearFashion() const { return _worn; }

    void wear(int id, bool on = true); // or takes it off; the other part stays as it is
    int getFashionStar(int id) const;  // -1 while it is not activated or has run out
    int getOwnedCount() const;
    FashionConfig* getFashionCfg(int id) const; // also by the id of its item
    std::vector<GrowthvaryMenu> getShowGrowthvaryMenuCfg() const;
    const std::map<int, std::vector<Ref<GrowthvaryEntry>>>& getGrowthvaryCfgMap(); // by menu
    GrowthvaryEntry* getDefaulData(); // what he wears, or else the first clothes that he has, or could have
    SkinState checkSkinState(int id, bool = true) const;  // of a fashion, also by its item
    bool checkSkinCanCompound(int id, bool = true) const; // the bag holds what its activation or next star takes
    bool isCanUpdateStar(FashionType type) const;         // the same of any of them

    int getFashionLevel(FashionType type) const { return _levels[type == FashionType::Weapon]; }
    std::int64_t getLevelCost(FashionType type) const; // of the next one in essence, 0 at the top
    bool isCanUpdateLevel(FashionType type) const;
    // What the activated ones with stars give together, and by how many ten-thousandths that level raises it.
    std::vector<ItemAttr> getStarTotals(FashionType type) const;
    static const std::vector<ItemAttr>& getLevelRates(FashionType type, int level);
    static std::vector<ItemAttr> raised(std::vector<ItemAttr> attrs, const std::vector<ItemAttr>& rates);

    std::vector<int> getFashionList() const;       // all that there are
    std::vector<ItemAttr> getPropartyList() const; // what those that he has give together
    double getFashionAllPower() const { return BagManager::power(getPropartyList()); }

    bool checkFashionRedWidget() const; // something can be activated, raised or given a star
    bool checkCanGemMountWidget(bool isGet = false, int redType = 0);

private:
    void onGCAddFashionNotify(const GCAddFashionNotify& gained);
    void onGCDressFashionRsp(const GCDressFashionRsp& dressed);
    void onGCUpgradeFashionStarRsp(const GCUpgradeFashionStarRsp& raised);
    void onGCUpgradeFashionLevelRsp(const GCUpgradeFashionLevelRsp& levels);
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes);

    Fashions _fashions;
    Worn _worn;
    int _levels[2] = {1, 1}; // of clothes and weapons
    std::map<int, std::vector<Ref<GrowthvaryEntry>>> _entries;
    bool _known = false;
    Callback<void()> _onKnown;
};

} // namespace zk
