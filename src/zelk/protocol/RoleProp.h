#pragma once
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>

// The properties of a player. Those below battleAttrMax are what fights go by; numbers above 1000 are percentages.
// clang-format off
#define ZK_ROLE_PROPS(X) \
    X(hp, 1) X(maxHp, 2) X(mp, 3) X(maxMp, 4) X(attack, 5) X(defense, 6) X(hitRatio, 7) X(dodge, 8) X(crit, 9) \
    X(tenacit, 10) X(critEx, 11) X(tenacitEx, 12) X(critDamage, 13) X(critImmune, 14) X(critExDamage, 15) \
    X(critExImmune, 16) X(extraDamage, 17) X(extraImmune, 18) X(attributeAttack, 19) X(attributeDefense, 20) \
    X(holyDamage, 21) X(absorbHp, 22) X(resistVampirism, 23) X(moveSpeed, 24) X(extraDamageBoss, 25) \
    X(battleAttrMax, 100) X(level, 101) X(exp, 102) X(expMax, 103) X(power, 104) X(tael, 105) X(bindTael, 106) \
    X(gold, 107) X(bindGold, 108) X(circulateGold, 109) X(career, 110) X(camp, 111) X(transLevel, 112) \
    X(avatarId, 113) X(weaponId, 114) X(wingId, 115) X(immYouId, 116) X(immYouFairyId, 117) X(headId, 118) \
    X(headName, 119) X(awakeId, 120) X(curTitle, 121) X(realm, 122) X(gangMoney, 123) X(roleName, 124) \
    X(arenaMoney, 125) X(cellNum, 126) X(depotCellNum, 127) X(homeBi, 128) X(nimbus, 129) X(energy, 130) X(cult, 131) \
    X(exploit, 132) X(rubbleEssence, 133) X(rubbleFragment, 134) X(clothesFashionMoney, 135) \
    X(weaponFashionMoney, 136) X(honeyValue, 137) X(glamourValue, 138) X(immortalLuck, 139) X(xianYuanLevel, 140) \
    X(xianYuanExp, 141) X(soulLevel, 142) X(soulExp, 143) X(immMasterLevel, 144) X(gangId, 145) X(gangName, 146) \
    X(gangPost, 147) X(gangExp, 148) X(gangCurrency, 149) X(dayGangMoney, 150) X(punishTime, 151) \
    X(wisdomBookLastTime, 152) X(shield, 153) X(skillPower, 154) X(sprintCount, 155) X(escortTimes, 156) \
    X(treasureScore, 157) X(robTimes, 158) X(nextEscortQuality, 159) X(homeTreeTeal, 160) X(homeTreeExp, 161) \
    X(freeTimes, 162) X(pkMode, 163) X(honourMoney, 164) X(dayGangContribute, 165) X(gangContribute, 166) \
    X(reviveCount, 167) X(translateTimes, 168) X(dailyDevourExp, 169) X(immRefineLv, 170) X(immRefineExp, 171) \
    X(homeTreeLevel, 172) X(bossScore, 173) X(fatigueValue, 174) X(homeCallBoss, 175) X(taskDailyNum, 176) \
    X(dailyUpdateTimes, 177) X(flyStep, 178) X(sceneId, 179) X(line, 180) X(fatigueSecondValue, 181) \
    X(teamCopyScore, 182) X(copyId, 183) X(marryRoleName, 184) X(marryPlayerId, 185) X(childName, 186) \
    X(pkBuffTime, 187) X(serverOpenTime, 188) X(offlineTime, 189) X(vipLevel, 330) X(vipExp, 331) X(goldMember, 336)
// clang-format on

namespace zk::RoleProp {

enum Key : int {
#define X(name, number) name = number,
    ZK_ROLE_PROPS(X)
#undef X
};

const std::map<std::string, int, std::less<>>& propNum(); // keys by name
const std::map<int, std::string>& propKey();              // and names by key

bool isMoney(int key);
bool isPercent(int key);                                              // shown as one: above 1000, or named so
extern const std::set<std::string, std::less<>> attrPercentMap;       // shown as percentages
extern const std::set<std::string, std::less<>> attrPurePercentMap;   // without the added points in brackets
extern const std::set<std::string, std::less<>> attrPercent2ValueMap; // in the muted colour
extern const std::set<int> itemChangeIgnoreMap;                       // reasons without a tip and a log line
extern const std::set<int> needtoShowReasonMap;                    // reasons that are listed in the popup of things got
extern const std::map<std::uint32_t, std::string> needTipsRareMap; // rare item to the text of its notice
extern const std::map<std::uint32_t, std::string> vanishDataMap;   // item of which it is told that it runs out soon
extern const std::map<std::string, int, std::less<>>
    needFlyEffectMap; // property to the item whose icon flies on a gain

} // namespace zk::RoleProp

// Why properties and items change, as the server tells it.
namespace zk::PLAY_CHARGE_NOTIFY_REASON {
enum : int {
    playerLevelUpdata = 1,
    useItem,
    destroyItem,
    openGift,
    mallBuy,
    bagShopBuy,
    reportget,
    goldtotael,
    guaJiPrize,
    killMonster,
    teamPickMoney,
    teamOtherPick,
    questionExp,
    springExpPrize,
    JubaoPlateReward,
    upgradeImmortallChest,
    bagSort,
    moveItem,
    taskPrize,
    sitExp,
    gangBoss = 1606,
};
}
