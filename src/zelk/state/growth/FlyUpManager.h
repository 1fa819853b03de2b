#pragma once
#include "core/Processable.h"
#include "protocol/Growth.h"
#include "tables/FlyUp.h"

namespace zk {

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
    std::int64_t getTranslateGain(Conversion to) const;

    bool checkRedWidget() { return checkXianYuanRedWidget(); }
    bool checkXianYuanRedWidget(); // there is something to smelt

private:
    static const XianYuanConfig& rowAt(int level);
    static const XianYuanRulesConfig& rules();
    void onGCItemDevourRsp(const GCItemDevourRsp& devoured);
    void onGCXianYuanTranslateRsp(const GCXianYuanTranslateRsp& converted);
    void onGCXianYuanDataRsp(const GCXianYuanDataRsp& data);
    bool _red = false;
};

} // namespace zk
