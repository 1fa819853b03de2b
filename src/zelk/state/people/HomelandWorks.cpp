/*
 * Works out what the player can do with the home held in _home, by setting its levels, looks, beds
 * and times against the config tables. Upgrades turn on one lookup, getUpgradeCfg, where a missing
 * row means the top is reached; texts, needs and costs all build on it. The field methods check
 * the beds before they send a request, and the answer comes back through onHome. The tree is the
 * exception: its level and stock are role properties, and treeFill turns them into the share on
 * which window, piles and texts depend.
 */
#include "base/Format.h"
#include "base/Numbers.h"
#include "core/DateUtil.h"
#include "core/Language.h"
#include "core/Notices.h"
#include "core/Tables.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"
#include "state/people/HomelandManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/FirstRechargeManager.h"
#include "state/shop/ShopManager.h"

#include <algorithm>

// What a player makes of his home: its levels, its looks, its field, its tree and its banquets.
namespace zk {

// ---- levels

int HomelandManager::getUpgradeLevel(int part) const {
    // An unknown part has level 0, the same as one not yet built.
    switch (part) {
    case int(HomeUpgradeType::Build): return _home.homeLevel;
    case int(HomeUpgradeType::Wall): return _home.gateLevel;
    case int(HomeUpgradeType::Spa): return _home.wenLevel;
    case HomeGarden: return _home.bossGardenLevel;
    default: return 0;
    }
}

// No row means no such level. The upgrade methods read that as the top, so a gap in the table
// would end a part's upgrades there.
const HomeUpgradeConfig* HomelandManager::getUpgradeCfg(int part, int level) const {
    return require<HomeUpgradeConfig>().find(homeKey(part, level));
}

Price HomelandManager::getUpgradeCostUpgradeType(int part, int level) const {
    const HomeUpgradeConfig* row = getUpgradeCfg(part, level);
    return row ? row->cost : Price{};
}

std::string HomelandManager::getResumeTextByUpgradeType(int part, int level) const {
    Price cost = getUpgradeCostUpgradeType(part, level);
    // Currency 0 means there is no price, and the text stays empty. The currency's word comes from
    // the language table, under propWord and its number.
    return cost.currency ? std::to_string(cost.amount) + L("propWord" + std::to_string(cost.currency)) : "";
}

std::string HomelandManager::getUpgradeNeedByUpgradeType(int part, int level) const {
    const HomeUpgradeConfig* next = getUpgradeCfg(part, addClamped(level, 1));
    if (!next) return "已满级";
    std::string needs;
    // The first entry fixes the pair type, which lets the others be bare braces. Needs of 0 are
    // left out: house 5 and wall 3 alone give "宅邸5级 围墙3级".
    for (auto [name, needed] : {std::pair{"宅邸", next->houseLevel},
                                {"围墙", next->wallLevel},
                                {"兽园", next->gardenLevel},
                                {"温泉", next->spaLevel}})
        if (needed > 0) needs += (needs.empty() ? "" : " ") + format("%s%d级", name, needed);
    return needs.empty() ? "无" : needs;
}

std::string HomelandManager::getUpgradeEffectByUpgradeType(int part, int level) const {
    const HomeUpgradeConfig* next = getUpgradeCfg(part, addClamped(level, 1));
    return next ? next->effect : "已满级";
}

std::string HomelandManager::getUpgradeTitleByUpgradeType(int part, int level) const {
    // Level 0 normally has no row, so the title says the part is not built and names what the
    // first upgrade brings.
    const HomeUpgradeConfig *now = getUpgradeCfg(part, level), *next = getUpgradeCfg(part, addClamped(level, 1));
    std::string name = now ? now->title : "尚未建造";
    return next ? format("%s，升级后为%s", name, next->title) : name;
}

std::string HomelandManager::getPartImage(int part, int level) const {
    // Not every level has a picture of its own, so this walks down to the nearest that has: with
    // pictures at 1 and 5, level 7 shows that of 5. The cap of 99 keeps a huge level from making
    // the loop long.
    for (level = std::min(level, 99); level > 0; --level)
        if (const HomeUpgradeConfig* row = getUpgradeCfg(part, level); row && !row->image.empty()) return row->image;
    return "";
}

std::vector<HomelandManager::Preview> HomelandManager::getPriviewCfgByUpgradeType(int part) const {
    std::vector<Preview> previews;
    // Ends at the first level without a row, so levels must run from 1 without gaps. A level that
    // keeps the old look has no image and is passed over.
    for (int level = 1; const HomeUpgradeConfig* row = getUpgradeCfg(part, level); ++level)
        if (!row->image.empty()) previews.push_back({level, format("%d级%s", level, row->title), row->image});
    return previews;
}

int HomelandManager::getUpgradeBossGardenNeedHouseLevelByLevel(int level) const {
    const HomeUpgradeConfig* row = getUpgradeCfg(HomeGarden, level);
    return row ? row->houseLevel : 0;
}

int HomelandManager::getMissingPart(int part) const {
    // Names one part at a time, in a fixed order: wall, house, garden, spring. If the next level
    // needs wall 3 and house 5 and he has 2 and 4, the wall is named; once it is raised, the
    // house. At the top nothing is missing, which is why isEngouhNeedByUpgradeType asks isMaxLevel
    // as well.
    const HomeUpgradeConfig* next = getUpgradeCfg(part, addClamped(getUpgradeLevel(part), 1));
    if (!next) return 0;
    if (_home.gateLevel < next->wallLevel) return int(HomeUpgradeType::Wall);
    if (_home.homeLevel < next->houseLevel) return int(HomeUpgradeType::Build);
    if (_home.bossGardenLevel < next->gardenLevel) return HomeGarden;
    return _home.wenLevel < next->spaLevel ? int(HomeUpgradeType::Spa) : 0;
}

bool HomelandManager::isEngouhNeedByUpgradeType(int part) const { return !isMaxLevel(part) && !getMissingPart(part); }

// Looks at the money alone. Whether other parts hold the upgrade back is for
// isEngouhNeedByUpgradeType to say.
bool HomelandManager::isEngouhCostByUpgradeType(int part) const {
    const HomeUpgradeConfig* next = getUpgradeCfg(part, addClamped(getUpgradeLevel(part), 1));
    return next && the<RoleManager>().getProp(next->cost.currency) >= next->cost.amount;
}

HomeBossRipenConfig* HomelandManager::getHomeBossRipenCfgByLevel(int level) const {
    return require<HomeBossRipenConfig>().find(level);
}
std::vector<HomeBossRipenConfig*> HomelandManager::getHomeBossRipenCfg() const { return rowsOf<HomeBossRipenConfig>(); }

// ---- looks

std::vector<HomelandManager::SkinRow> HomelandManager::getOptionPriviewCfg() const {
    // The rows must stand in the order of SetSkinType, as a look goes to row setType - 1. The
    // range check below keeps a setType outside 1 to 3 from indexing past them.
    std::vector<SkinRow> rows{{"宅邸形象", {}}, {"围墙形象", {}}, {"护院神兽", {}}};
    for (const auto& [key, look] : require<HomeSkinConfig>())
        if (look.setType >= HouseSkin && look.setType <= SeeDoorDog)
            rows[std::size_t(look.setType) - 1].listData.push_back(int(key.number));
    return rows;
}

const HomeSkinConfig* HomelandManager::getSkinCfg(int skinType) const {
    return require<HomeSkinConfig>().find(skinType);
}

// Without a chosen one a building wears the best look that came with its level.
int HomelandManager::getSkinWorn(int setType) const {
    // The dog has no look that comes with a level, so its key is returned as it is, 0 for none.
    if (setType == SeeDoorDog) return _home.seeDoorDogKey;
    int chosen = setType == HouseSkin ? _home.houseImage : _home.wallImage;
    int level = setType == HouseSkin ? _home.homeLevel : _home.gateLevel;
    if (chosen) return chosen;
    // The loop doesn't stop at a match: the last fitting row in table order wins. With looks for
    // levels 1, 5 and 10 in that order, level 7 wears the one for 5.
    for (const auto& [key, look] : require<HomeSkinConfig>())
        if (look.setType == setType && look.level > 0 && look.level <= level) chosen = int(key.number);
    return chosen;
}

bool HomelandManager::isActiveSkinBySkinId(int skinType) const {
    const HomeSkinConfig* look = getSkinCfg(skinType);
    if (!look) return false;
    // A look with a level comes with the building and can't be had otherwise. One without is
    // active when it is in skinList or when its item lies in the bag.
    if (look->level > 0) return look->level <= (look->setType == HouseSkin ? _home.homeLevel : _home.gateLevel);
    return std::ranges::count(_home.skinList, skinType) || the<BagManager>().getItemCount(look->itemId) > 0;
}

Price HomelandManager::getBuySkinCostBySkinId(int skinType) const {
    const HomeSkinConfig* look = getSkinCfg(skinType);
    // A look that is unknown or not on sale gives an empty Price, whose currency can be tested.
    const ShopConfig* goods = look ? the<ShopManager>().getShopCfgById(look->shopId) : nullptr;
    return goods ? Price{goods->buyPriceType, goods->price()} : Price{};
}

std::string HomelandManager::getHomeSeeDoorDogName() const {
    const HomeSkinConfig* dog = getSeeDoorDog();
    return dog ? dog->name : "无";
}

// ---- closing

int HomelandManager::getCloseHomeRetainTime() const {
    // closeTime is what was left at the time _told, and it runs down only in state Close. With 600
    // left at 1000, 350 remain at 1250. Past the end it stays at 0.
    std::int64_t passed = _home.state == HomeState::Close ? the<SchedulerCaller>().getServerTime() - _told : 0;
    return clampTo<int>(std::max<std::int64_t>(0, _home.closeTime - passed));
}
std::string HomelandManager::getCloseHomeRetainTimeStr() const {
    return DateUtil::getTimeStr3(getCloseHomeRetainTime());
}

// ---- the field

std::vector<Ref<ItemData>> HomelandManager::getGrassSeedChoseListData() const {
    std::vector<Ref<ItemData>> seeds;
    for (ItemData* item : the<BagManager>().getBagProps())
        if (require<HomeSeedConfig>().find(item->getItemId())) seeds.push_back(item);
    return seeds;
}

bool HomelandManager::isRipe(const HomeBed& bed) const {
    // A bed without seed is never ripe, and one whose ripeTime is this very second already is. The
    // server's clock is used, since ripeTime is compared with it.
    return bed.seed && bed.ripeTime <= the<SchedulerCaller>().getServerTime();
}

void HomelandManager::waterField() const {
    // Only a bed that is sown, unwatered and still growing calls for water. Without one the player
    // is told so and no request is sent.
    bool isDry = std::ranges::any_of(_home.beds,
                                     [this](const HomeBed& bed) { return bed.seed && !bed.isWatered && !isRipe(bed); });
    if (!isDry) return tellPlayer("灵田中没有需要浇水的作物");
    the<MsgManager>().request(CGHomeFieldReq{HomeFieldWork::Water});
}

std::int64_t HomelandManager::getRipenCost() const {
    // The price is per growing bed; empty and ripe ones cost nothing. At 20 a bed, three growing
    // and two ripe make 60.
    return getHomeSteadCfg().ripenCost *
           std::ranges::count_if(_home.beds, [this](const HomeBed& bed) { return bed.seed && !isRipe(bed); });
}

void HomelandManager::harvest(int bed) const {
    // Asks whether any bed is ripe, even when one is named; the bed itself is passed on in the
    // request.
    bool isThere = std::ranges::any_of(_home.beds, [this](const HomeBed& one) { return isRipe(one); });
    if (!isThere) return tellPlayer("灵田中没有成熟的作物");
    the<MsgManager>().request(CGHomeFieldReq{HomeFieldWork::Harvest, bed});
}

// ---- the tree

bool HomelandManager::isActivitySuperRabbit() const { return the<FirstRechargeManager>().getTopUpGold() > 0; }

double HomelandManager::treeFill() const {
    const HomeSteadConfig& stead = getHomeSteadCfg();
    auto& role = the<RoleManager>();
    // The product is taken in double, so big values can't overflow an integer. With 2 tael, 600
    // minutes and level 5 the tree holds 6000, and 3000 in stock fill it to 0.5. The rabbit
    // triples the room to 18000, so the same stock then fills a sixth. Level 0 gives no room, and
    // the check keeps that from being divided by.
    double most = double(stead.treeTael) * stead.treeMinutes * double(role.getProp(RoleProp::homeTreeLevel)) *
                  (isActivitySuperRabbit() ? 3 : 1);
    return most > 0 ? std::clamp(double(role.getProp(RoleProp::homeTreeTeal)) / most, 0., 1.) : 0;
}

void HomelandManager::popTreeWindow() {
    // The flag is set only when the window opens, so a call that finds the tree not yet full
    // doesn't use up the one showing.
    if (_treeShown || treeFill() < 1) return;
    _treeShown = true;
    openScreen("TreeActivity");
}

HomelandManager::Piles HomelandManager::getMoenyExpAnimationId() const {
    constexpr std::uint32_t Money = 0x9830003A, Exp = 0x9830003D;
    double fill = treeFill();
    // The three pictures of each pile have ids in a row, so the state is added to the first. A
    // fill of 0.5 gives state 1: ids 0x9830003B and 0x9830003E, and moneyState 2, which counts
    // from 1.
    int state = fill >= .7 ? 2 : fill >= .3 ? 1 : 0;
    return {Money + std::uint32_t(state), Exp + std::uint32_t(state), state + 1};
}

std::vector<std::string> HomelandManager::getRabbitTexts() const {
    const HomeSteadConfig& stead = getHomeSteadCfg();
    // At level 0 the texts show what level 1 would yield, rather than nothing.
    std::int64_t level = std::max<std::int64_t>(1, the<RoleManager>().getProp(RoleProp::homeTreeLevel));
    auto text = [&](int times) {
        return format("#4e6070每小时铜钱 #0b8109+%d\n#4e6070每小时经验 #0b8109+%d", stead.treeTael * 60 * level * times,
                      stead.treeExp * 60 * level * times);
    };
    return {text(1), text(2)};
}
std::string HomelandManager::getRabbitHelpText() const {
    return isActivitySuperRabbit() ? "#0b8109超级月兔助阵，收益提升至3倍" : "#994e17激活超级月兔，每秒比别人多赚2倍";
}
std::string HomelandManager::getRabbitStockTexts() const {
    auto& role = the<RoleManager>();
    // The mark for full goes by the money alone, as treeFill doesn't look at the experience.
    return format("#4e6070铜钱库存：#0b8109%d%s\n#4e6070经验库存：#0b8109%d", role.getProp(RoleProp::homeTreeTeal),
                  treeFill() >= 1 ? "#da1a27(已满)" : "", role.getProp(RoleProp::homeTreeExp));
}

// ---- banquets

std::vector<const BoozeGrade*> HomelandManager::getHomeBoozeCfg() const {
    std::vector<const BoozeGrade*> grades;
    for (const HomeBoozeConfig* grade : rowsOf<HomeBoozeConfig>()) grades.push_back(grade);
    return grades;
}
const BoozeGrade* HomelandManager::getHomeBoozeCfgByType(int boozeType) const {
    return require<HomeBoozeConfig>().find(boozeType);
}

int HomelandManager::getBoozeTimeLongCfgByType(int boozeType, int timeType) const {
    const BoozeGrade* grade = getHomeBoozeCfgByType(boozeType);
    // timeType counts from 1: with times "10" and "30", type 2 gives 30. An unknown grade or a
    // type outside the list gives 0, and so does a text that doesn't start with a number.
    if (!grade || timeType < 1 || timeType > int(grade->bookTime.size())) return 0;
    return std::atoi(grade->bookTime[std::size_t(timeType) - 1].c_str());
}

std::string HomelandManager::getBoozeDetailStr(int boozeType) const {
    const BoozeGrade* grade = getHomeBoozeCfgByType(boozeType);
    if (!grade) return "";
    return format("#fffbe5在自己的家园设下#f7b71e%s#fffbe5，\n持续#7df13010分钟#"
                  "fffbe5。宾客赴宴可得经验，\n来客越多，主人收益越高。",
                  grade->name);
}

} // namespace zk
