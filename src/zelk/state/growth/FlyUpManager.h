#pragma once
#include "core/Processable.h"
#include "protocol/Growth.h"
#include "protocol/Player.h"
#include "tables/FlyUp.h"

namespace zk {

class ItemData;

// Ascension and immortal affinity, which grows from things that are smelted.
class FlyUpManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;

    // Into what affinity can be converted: also the transType of the request.
    enum Conversion { EXPID = 102, GOLDID = 107, BINDGOLDID = 108 };

    int getMaxXianYuanLevel() const;
    std::int64_t getUpgradeExpByLevel(int level) const { return rowAt(level).expMax; }
    int getEffectAddtionByLevel(int level) const { return rowAt(level).effect; }
    struct Gain {
        ItemAttr now;
        std::int64_t next = 0; // that the next level adds
    };
    std::vector<Gain> getBasePropAndNextLevelAddition() const; // of the player's level
    std::int64_t getDailyDevourLimit(int vipLevel) const;
    int getOpenSysYuanLevel() const { return rules().translateLevel; }
    std::int64_t getTranslateCost(int level) const { return rowAt(level).translateCost; }
    int getExChangeXianYuanLevel(int level, std::int64_t exp) const; // to which one conversion leads
    struct GrowSysData {
        std::int64_t upExp = 0;              // what a conversion brings
        std::int64_t curExp = 0, sumExp = 0; // how far he is with it, where it adds up to levels
        int funLevel = 0;                    // from which he can have it
        bool funState = false;               // he has reached that
    };
    GrowSysData makeGrowSysData(Conversion to) const;
    std::int64_t getLeftToday() const; // experience that smelting may still bring

    bool canSmelt(const ItemData& item) const;

    bool checkRedWidget() { return checkXianYuanRedWidget(); }
    bool checkXianYuanRedWidget(); // there is something to smelt, and room for it

private:
    static const XianYuanConfig& rowAt(int level);
    static const XianYuanRulesConfig& rules();
    void onGCItemDevourRsp(const GCItemDevourRsp& devoured);
    void onGCXianYuanTranslateRsp(const GCXianYuanTranslateRsp& converted);
    void onGCXianYuanDataRsp(const GCXianYuanDataRsp& data);
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes);
    bool _red = false;
};

} // namespace zk
