/*
 * Holds the lookup tables for player properties and for how changes of them and of items are
 * shown. ZK_ROLE_PROPS is the one source of names and numbers: propNum is expanded from it, and
 * propKey is propNum turned round, so a property added to the macro turns up in both. The two
 * money and percentage tests work on keys, while the percentage sets hold names, which is why
 * isPercent goes through propKey.
 */
#include "protocol/RoleProp.h"

namespace zk::RoleProp {

// Built at the first call, so initialisers in other files may use it too.
const std::map<std::string, int, std::less<>>& propNum() {
    static const std::map<std::string, int, std::less<>> numbers{
#define X(name, number) {#name, number},
        ZK_ROLE_PROPS(X)
#undef X
    };
    return numbers;
}

const std::map<int, std::string>& propKey() {
    // Numbers must stay unique in the macro: of two names with one number, only the alphabetically
    // later would be left here.
    static const std::map<int, std::string> names = [] {
        std::map<int, std::string> made;
        for (const auto& [name, number] : propNum()) made[number] = name;
        return made;
    }();
    return names;
}

bool isMoney(int key) {
    static const std::set<int> kinds{tael,
                                     bindTael,
                                     gold,
                                     bindGold,
                                     arenaMoney,
                                     honourMoney,
                                     homeBi,
                                     gangMoney,
                                     treasureScore,
                                     bossScore,
                                     teamCopyScore,
                                     rubbleEssence,
                                     honeyValue,
                                     clothesFashionMoney,
                                     weaponFashionMoney,
                                     gangContribute,
                                     circulateGold};
    return kinds.contains(key);
}

bool isPercent(int key) {
    // 1001 is a percentage without being listed; 1000 and below need a name in attrPercentMap, and
    // an unknown key gives false.
    if (key > 1000) return true;
    auto name = propKey().find(key);
    return name != propKey().end() && attrPercentMap.contains(name->second);
}

const std::set<std::string, std::less<>> attrPercentMap{"critDamage",   "critImmune",      "critExDamage",
                                                        "critExImmune", "extraDamage",     "extraImmune",
                                                        "absorbHp",     "resistVampirism", "extraDamageBoss"};
// A copy, so it has to stay below attrPercentMap, which is filled first.
const std::set<std::string, std::less<>> attrPurePercentMap = attrPercentMap;
const std::set<std::string, std::less<>> attrPercent2ValueMap{};
const std::set<int> itemChangeIgnoreMap{PLAY_CHARGE_NOTIFY_REASON::bagSort, PLAY_CHARGE_NOTIFY_REASON::moveItem};
const std::set<int> needtoShowReasonMap{PLAY_CHARGE_NOTIFY_REASON::openGift,
                                        PLAY_CHARGE_NOTIFY_REASON::JubaoPlateReward};
const std::map<std::uint32_t, std::string> needTipsRareMap{{0x20700001, "#4e6070温顺的灵宠，会一直跟随在你身边。"},
                                                           {0x20A00001, "#4e6070传说中的羽衣，穿上它可以改变外观。"}};
const std::map<std::uint32_t, std::string> vanishDataMap{{0x20020002, "双倍经验符"}, {0x20710004, "离线挂机卡"}};
// The 0xA ids don't fit an int, and braces refuse to narrow them without the cast.
const std::map<std::string, int, std::less<>> needFlyEffectMap{
    {"tael", int(0xA0300001)}, {"bindGold", 0x20000001}, {"gold", int(0xA0100001)}};

} // namespace zk::RoleProp
