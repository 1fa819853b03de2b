/*
 * Keeps the growth systems of each player, lets him advance them and shows them to others. The
 * stored list of systems is at the same time the answer sent to the client. Changes to level,
 * blessing, pills, practice or skills that should count for his attributes go through change(),
 * which compares what the system gives before and after. Looks are worked out from the form worn,
 * the flag that shows or hides it and any skin, and practiceShowGrowth() passes them on.
 * tellSystems() first adds the systems that have become due, then refreshes the time left of
 * blessings, and sends the list last.
 */
#include "protocol/Growth.h"

#include "base/Clock.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Forge.h"
#include "practice/Marriage.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/GameDef.h"
#include "protocol/Mount.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"
#include "tables/Growth.h"
#include "tables/Main.h"

#include <algorithm>

// The mounts, pets, wings and weapons of the players. An attempt to advance may succeed by luck; each that fails leaves
// a blessing, with enough of which the next one is sure to.
namespace zk {
namespace {

constexpr int Mount = 1, Wings = 2, MagicWeapon = 3, Pet = 4, DivineWeapon = 8, Child = 9;
constexpr int Worth[] = {5, 10, 30}; // blessing from the lesser item, the usual one and the better one
constexpr int BlessingLasts = 24 * 60 * 60;
enum Error : int { TooLittleMaterial = 5, NotUsable = 8, TooLittleTael = 129001 };

struct BlessingEnds {
    // The moment at which a blessing ends, by the clock of the server. The surplusTime of a system
    // is worked out from it, so the two have to be set and cleared together.
    std::map<int, std::int64_t> moments{}; // by system
    ZK_FIELDS(moments)
};

// Points into the stored list. Adding a system may move the list, so look it up again after
// tellSystems().
GrowthData* systemOf(PracticePlayer& player, int type) {
    auto& systems = player.data<GCGrowthSystemRsp>().growthDataList;
    auto found = std::ranges::find(systems, type, &GrowthData::type);
    return found == systems.end() ? nullptr : &*found;
}

const GrowthConfig* rowOf(const GrowthData& system) {
    return require<GrowthConfig>().find(growthKey(system.type, system.level));
}

// How a system looks on him, in the form that he has chosen: 0 while it is hidden.
std::int64_t lookOf(PracticePlayer& player, int type) {
    const GrowthData* system = systemOf(player, type);
    const GrowthConfig* row =
        system && system->showFlag ? require<GrowthConfig>().find(growthKey(type, system->wearLevel)) : nullptr;
    std::int64_t skin = row ? practiceSkinLook(player, type) : 0;
    // A skin goes before the form of the system. Without a row for the form worn, or while it is
    // hidden, no skin is asked for and the look is 0.
    return skin ? skin : row ? row->avatar1 : 0;
}

// He rides where there is room for it: not in copies.
GCObjMountNotify mountOf(PracticePlayer& player) {
    bool isOutside = !player.data<PracticeScene>().copyId;
    return {player.role.playerId, isOutside ? std::uint32_t(lookOf(player, Mount)) : 0};
}
GCObjFollowersNotify followersOf(PracticePlayer& player) {
    return {player.role.playerId, std::uint32_t(lookOf(player, Pet)), std::uint32_t(lookOf(player, MagicWeapon))};
}
void tellCompany(PracticePlayer& player) {
    // The mount stands for the systems as a whole here: before he has one, neither it nor his
    // followers are told.
    if (!systemOf(player, Mount)) return;
    practiceTell(player, mountOf(player));
    practiceTell(player, followersOf(player));
}

// The items are compared with those in the row of level 1, whatever level the system has now. The
// result is 0 for an item of no use; item 0 is refused first, so that it cannot match an empty
// place in the row.
int worthOf(int type, ItemId item) {
    const GrowthConfig* first = require<GrowthConfig>().find(growthKey(type, 1));
    if (!first || !item) return 0;
    if (item == first->item1.itemId) return Worth[0];
    if (item == first->item2.itemId) return Worth[1];
    return item == first->item3.itemId ? Worth[2] : 0;
}

// Whatever changes a system changes its owner's attributes by what it gives more or less.
template <class Make> void change(PracticePlayer& player, GrowthData& system, Make make) {
    // Looks up the row anew at each call, so after a rise the attributes come from the row of the
    // new level. What the blessing lends is added only if it has a key.
    auto worth = [&system] {
        const GrowthConfig* row = rowOf(system);
        std::vector<ItemAttr> all = row ? row->propOf(system) : std::vector<ItemAttr>();
        if (ItemAttr lent = row ? row->blessingProp(system.blessing) : ItemAttr(); lent.key) all.push_back(lent);
        return all;
    };
    // Has to be taken before make() runs, or the difference would be lost.
    auto before = worth();
    make();
    practiceChangeAttributes(player, before, worth());
}

// Those that its level has opened; gives back the new ones.
std::vector<int> learnSkills(GrowthData& system) {
    // Places are tried from 1 until the table has no row, so a gap would hide the skills behind
    // it. A skill that he has keeps its level and is not reported again, so this can be called
    // after each change of level.
    std::vector<int> learned;
    for (int place = 1; const auto* skill = require<GrowthSkillConfig>().find(growthKey(system.type, place)); ++place)
        if (skill->openLevel <= system.level && system.skillMap.try_emplace(skill->skillId, 1).second)
            learned.push_back(skill->skillId);
    return learned;
}

void endBlessing(PracticePlayer& player, GrowthData& system) {
    player.data<BlessingEnds>().moments.erase(system.type);
    system.surplusTime = 0;
    // The blessing lends attributes while it lasts, so it must be cleared through change() for
    // them to go as well.
    change(player, system, [&] { system.blessing = 0; });
}

// The type of a system that he has just reached, 0 for none. Who has begun at level 1 gets each with its function;
// others have the first ones from the start. A child must have been born.
int newSystem(PracticePlayer& player) {
    constexpr std::pair<int, int> First[] = {{Mount, 68}, {Pet, 71}, {Wings, 69}, {MagicWeapon, 70}},
                                  Later[] = {{DivineWeapon, 368}, {5, 121005}, {6, 121006}, {7, 121007}, {Child, 587}};
    // Due means that the function exists in the table, his level reaches its limit and he does not
    // have the system yet. For a child its name must be set, too.
    auto isDue = [&player](std::pair<int, int> system) {
        const FuncConfig* cfg = require<FuncConfig>().find(system.second);
        return cfg && player.role.level >= cfg->limit && !systemOf(player, system.first) &&
               (system.first != Child || !player.role.baseAttrString[RoleProp::childName].empty());
    };
    // Gives one type at a time, the first that is due in the order of the list, and gives the same
    // one again until it has been added.
    if (player.isBeginner)
        for (auto system : First)
            if (isDue(system)) return system.first;
    // The later systems wait until he has wings, whatever his level.
    if (systemOf(player, Wings))
        for (auto system : Later)
            if (isDue(system)) return system.first;
    return 0;
}

void tellSystems(PracticePlayer& player) {
    GCGrowthSystemRsp& all = player.data<GCGrowthSystemRsp>();
    // Ends because each round adds the system that was due, which then no longer is. The reference
    // to it holds only until the next one is added.
    while (int type = newSystem(player)) {
        GrowthData& system = all.growthDataList.emplace_back(GrowthData{.type = type});
        // Set inside change() so that what level 1 gives reaches his attributes.
        change(player, system, [&] { system.level = 1; });
        learnSkills(system);
        for (const auto& [piece, row] : require<GrowthEquipConfig>()) // something to begin with
            if (row.growthType == type && row.dressPos == 1 && row.limitLevel == 1)
                player.giveItem(ItemId(piece.number), 1);
        constexpr int FirstTries = 5;
        if (player.isBeginner) player.giveItem(rowOf(system)->item2.itemId, FirstTries);
    }
    // Who has chosen no form yet wears the level that he has. This must come before his looks are
    // shown, which go by wearLevel.
    for (GrowthData& system : all.growthDataList)
        if (system.wearLevel < 1) system.wearLevel = system.level;
    double now = the<Clock>().now();
    // At least one second is told, even if the moment has passed: the blessing still counts until
    // the check made each second has ended it.
    for (const auto& [type, end] : player.data<BlessingEnds>().moments)
        if (GrowthData* system = systemOf(player, type)) system->surplusTime = int(std::max(1., double(end) - now));
    practiceShowGrowth(player);
    player.send(all);
}

// The three members choose the kind of pill: how many were taken, which item it is and how many
// the level allows. The pills go to the first system whose present row names that item. Gives back
// how many were used, 0 for none.
template <int GrowthData::*Taken, ItemId GrowthConfig::*Pill, int GrowthConfig::*Most>
int takePill(PracticePlayer& player, ItemId item, int count) {
    for (GrowthData& system : player.data<GCGrowthSystemRsp>().growthDataList) {
        const GrowthConfig* row = rowOf(system);
        if (!row || row->*Pill != item) continue;
        // With 10 allowed, 8 taken and 5 offered, 2 are used. If more were taken than the row
        // allows, the result is 0 and not negative.
        int taken = std::clamp(row->*Most - system.*Taken, 0, count);
        if (!taken) return 0;
        change(player, system, [&] { system.*Taken += taken; });
        if constexpr (Taken == &GrowthData::growthDan) player.send(GCUseGrowthDanNotify{system.type, system.growthDan});
        else player.send(GCUseQualityDanNofity{system.type, system.qualityDan, system.qualityDan2});
        return taken;
    }
    return 0;
}

const PracticeItemKind
    pills([](ItemId item) { return ObjType::isGrowDan(item) || ObjType::isGrowQualityDan(item); },
          [](PracticePlayer& player, ItemId item, int count) {
              using Data = GrowthData;
              using Row = GrowthConfig;
              // One kind is tried after the other, and only while nothing was used, so a call
              // never uses more than one. The count given back is what has to leave the bag.
              int taken = takePill<&Data::growthDan, &Row::growthDanItemId, &Row::growthDan>(player, item, count);
              if (!taken)
                  taken = takePill<&Data::qualityDan, &Row::qualityDanItemId, &Row::qualityDan>(player, item, count);
              if (!taken)
                  taken = takePill<&Data::qualityDan2, &Row::qualityDan2ItemId, &Row::qualityDan2>(player, item, count);
              if (!taken) player.error(NotUsable);
              return taken;
          });

// Those of somebody who is no player follow from his level.
GrowthData systemOfOther(PracticeServer& server, const PlayerId& playerId, int type) {
    // A number other than 0 means one of the people of the practice game, whose system is made up
    // on the spot and stored nowhere. Somebody unknown, or without that system, gets an answer
    // with nothing but the type filled in.
    if (int number = practicePersonNumber(playerId)) {
        int level = practiceGrowthLevel(number, practicePerson(number).level, type);
        GrowthData system{.type = type, .level = level, .wearLevel = level};
        learnSkills(system);
        return system;
    }
    if (PracticeRole* role = server.roleOf(playerId))
        for (const GrowthData& system : role->data<GCGrowthSystemRsp>().growthDataList)
            if (system.type == type) return system;
    return {.type = type};
}

} // namespace

int practiceGrowthLevel(int number, int level, int type) {
    // Zeal runs from 1 to 10 and stays the same for a person and a type. Number 23 with type 1
    // gives 23 + 1 * 3 = 26, so a zeal of 7, and at level 60 a growth of 60 * 7 / 20 = 21.
    int zeal = (number + type * (number / 10 + 1)) % 10 + 1; // each cares for something else
    return std::clamp(level * zeal / 20, 1, type < 5 || type == DivineWeapon ? 100 : 50);
}

// All that he has raised is seen with him, unless a skin or a fashion covers it.
void practiceShowGrowth(PracticePlayer& player) {
    // Passes a look on only if it differs from the property that he has, so this function can be
    // called after whatever might have changed it.
    auto show = [&player](int key, std::int64_t look) {
        if (player.prop(key) != look) practiceShowLook(player, key, look);
    };
    tellCompany(player);
    if (!systemOf(player, Wings)) return;
    show(RoleProp::wingId, lookOf(player, Wings));
    // A fashion for the weapon covers the divine weapon; without one the look of the system is
    // used, which may be 0.
    std::int64_t fashion = practiceWeaponLook(player);
    show(RoleProp::weaponId, fashion ? fashion : lookOf(player, DivineWeapon));
}

// Works both ways: his own company is told, then he gets the mount and followers of each other
// player there who has a mount.
void practiceMeetMounts(PracticePlayer& player) {
    tellCompany(player);
    for (const auto& other : practiceOthersIn(player)) {
        if (!systemOf(*other, Mount)) continue;
        player.send(mountOf(*other));
        player.send(followersOf(*other));
    }
}

ZK_NEW_ROLE {
    auto& systems = player.data<GCGrowthSystemRsp>().growthDataList;
    if (!systems.empty()) return;
    systems = {{.type = 1, .level = 12}, {.type = 2, .level = 8}, {.type = 3, .level = 5}, {.type = 4, .level = 10}};
    for (GrowthData& system : systems) learnSkills(system);
    for (ItemId item : {0x20E15201u, 0x20E15203u, 0x20820003u, 0x20830001u, 0x20830002u, 0x20830011u})
        player.addItem(item, 3);
    for (ItemId piece : {0x164030A0u, 0x165030A0u, 0x168030A0u, 0x170030A0u}) player.addItem(piece, 1); // to put on
}

ZK_ANSWER(CGGrowthSystemReq) { tellSystems(player); }
ZK_ON_ENTER { tellSystems(player); }

// Walks over a copy of the moments, because endBlessing() erases from the stored map and would
// break the loop. The systems that are due are looked for first, so one opened by a new level
// appears within a second.
ZK_ON_SECOND {
    if (newSystem(player)) tellSystems(player);
    for (auto [type, end] : std::map(player.data<BlessingEnds>().moments))
        if (GrowthData* system = systemOf(player, type); system && double(end) <= the<Clock>().now()) {
            endBlessing(player, *system);
            player.send(GCClearBlessingNotify{type});
        }
}

ZK_ANSWER(CGUpgradeGrowthReq) {
    GrowthData* system = systemOf(player, request.growthType);
    const GrowthConfig* row = system ? rowOf(*system) : nullptr;
    int worth = worthOf(request.growthType, request.itemId);
    // A row without a maximum of blessing cannot be advanced. This is checked before the item is
    // taken, so a refusal costs nothing.
    if (!row || row->maxBlessing <= 0 || !worth) return player.error(NotUsable);
    if (!player.takeItem(request.itemId, 1)) return player.error(TooLittleMaterial);
    // Counts attempts and not successes, and those with the mount only.
    if (system->type == Mount) practiceDid(player, Deed::Advanced);
    bool isLucky = randomInt(1, 8) == 1;
    std::int64_t gain = isLucky ? 2 * worth : worth, blessing = system->blessing + gain;
    // The gain of this attempt already counts. With a maximum of 100 and a blessing of 45 + 5 = 50
    // it rises if a draw from 1 to 500 gives 50 or less; at 100 it rises without a draw.
    bool rises = blessing >= row->maxBlessing || randomInt(1, 5 * row->maxBlessing) <= blessing;
    // Kept because the system itself is changed below, and the steps before and after have to be
    // compared.
    int level = system->level;
    if (rises) {
        // A rise uses up the whole blessing; what went beyond the maximum is not carried over to
        // the next level.
        endBlessing(player, *system);
        change(player, *system, [&] { ++system->level; });
        // The form worn moves on only when the rise begins a new step and he wears one of the step
        // just left. An older form that he has chosen stays.
        if (growthStep(level + 1) > growthStep(level) && growthStep(system->wearLevel) == growthStep(level)) {
            system->wearLevel = level + 1; // who wears his latest form goes on with the next one
            player.send(GCSwitchWearLevelRsp{system->type, system->wearLevel});
        }
        constexpr std::size_t HisOwn = 2; // the third one goes to his spouse
        // The smaller of the two sizes keeps the range inside a list with fewer gifts: of three he
        // gets two, of one just that one.
        practiceGive(player, {row->gift.begin(), row->gift.begin() + long(std::min(HisOwn, row->gift.size()))});
        for (int skill : learnSkills(*system)) player.send(GCNewSkillNotify{system->type, skill});
        practiceShowGrowth(player);
        if (system->type == Child && row->gift.size() > HisOwn) practiceChildGrew(player);
    } else {
        // A failure stores the gathered blessing, and its attributes count from now on. The time
        // starts anew with each failure, so 24 hours run from the last attempt and not from the
        // first.
        change(player, *system, [&] { system->blessing = blessing; });
        system->surplusTime = BlessingLasts;
        player.data<BlessingEnds>().moments[system->type] = std::int64_t(the<Clock>().now()) + BlessingLasts;
    }
    player.send(GCUpgradeGrowthRsp{.growthType = system->type,
                                   .resualt = rises,
                                   .level = system->level,
                                   .blessing = system->blessing,
                                   .addBlessing = gain,
                                   .isLucky = isLucky,
                                   .surplusTime = system->surplusTime});
}

ZK_ANSWER(CGUpgradePracticeReq) {
    GrowthData* system = systemOf(player, request.growthType);
    const FuncConfig* func = require<FuncConfig>().find(growthPracticeFunc(request.growthType));
    // Practice rises by one and cannot pass the level of the system: at level 6 it goes from 5 to
    // 6 and is then refused. With no next row, it has reached its end. Payment comes after these
    // checks, as nothing is paid back.
    const auto* next = system ? require<GrowthPracticeConfig>().find(system->practice + 1) : nullptr;
    if (!next || system->practice >= system->level || !func || player.role.level < func->limit)
        return player.error(NotUsable);
    if (!player.pay(RoleProp::tael, next->upTael)) return player.error(TooLittleTael);
    change(player, *system, [&] { ++system->practice; });
    player.send(GCUpgradePracticeRsp{system->type, system->practice});
}

ZK_ANSWER(CGUpgradeGrowthSkillReq) {
    GrowthData* system = systemOf(player, request.growthType);
    auto skills = rowsOf<GrowthSkillConfig>();
    // The table is ordered by system and place, so a skill known by its id alone has to be
    // searched for.
    auto row = std::ranges::find(skills, request.skillId, [](const auto* skill) { return skill->skillId; });
    if (!system || row == skills.end() || !system->skillMap.contains(request.skillId)) return player.error(NotUsable);
    // The check above makes sure that the skill is there; otherwise this would add it at level 0.
    int& level = system->skillMap[request.skillId];
    std::int64_t price = (*row)->priceAfter(level);
    // A price of 0 means that there is no further level. A skill also cannot go beyond the step
    // that its system has reached.
    if (!price || level >= growthStep(system->level)) return player.error(NotUsable);
    if (!player.pay(RoleProp::tael, price)) return player.error(TooLittleTael);
    change(player, *system, [&] { ++level; });
    player.send(GCUpgradeGrowthSkillRsp{request.skillId, level});
}

// The flag is set before the looks are worked out, since lookOf() reads it. The divine weapon has
// an answer of its own.
static void show(PracticePlayer& player, GrowthData& system, bool isShown) {
    system.showFlag = isShown;
    practiceShowGrowth(player);
    if (system.type == DivineWeapon) player.send(GCGetSpecialWeaponImageFlagRsp{isShown});
    else player.send(GCSetGrowthShowFlagRsp{system.type, isShown});
}

// Does nothing for a system that is already shown, so no needless answer is sent.
void practiceRevealGrowth(PracticePlayer& player, int type) {
    if (GrowthData* system = systemOf(player, type); system && !system->showFlag) show(player, *system, true);
}

ZK_ANSWER(CGSwitchWearLevelReq) {
    GrowthData* system = systemOf(player, request.growthType);
    // He can wear what he has reached, from 1 to his level; another choice is dropped without an
    // answer.
    if (!system || request.wearLevel < 1 || request.wearLevel > system->level) return;
    system->wearLevel = request.wearLevel;
    // Uncovering comes first, since a skin would go before the form just chosen. Revealing
    // refreshes the looks only if the system was hidden, so they are shown once more below for the
    // other case.
    practiceUncoverGrowth(player, system->type);
    practiceRevealGrowth(player, system->type);
    practiceShowGrowth(player);
    player.send(GCSwitchWearLevelRsp{system->type, system->wearLevel});
}

ZK_ANSWER(CGSetGrowthShowFlagReq) {
    if (GrowthData* system = systemOf(player, request.growthType)) show(player, *system, request.showFlag);
}
ZK_ANSWER(CGSetSpecialWeaponImageFlagReq) {
    if (GrowthData* weapon = systemOf(player, DivineWeapon)) show(player, *weapon, request.specialWeaponImageFlag);
}

ZK_ANSWER(CGOtherGrowthDataReq) {
    player.send(GCOtherGrowthDataRsp{request.otherPlayerId,
                                     systemOfOther(player.server, request.otherPlayerId, request.growthType)});
}
ZK_ANSWER(CGOtherPlayerWingedLevelReq) {
    player.send(GCOtherPlayerWingedLevelRsp{systemOfOther(player.server, request.otherPlayerId, Wings)});
}
ZK_ANSWER(CGGetPlayerMagicWeaponDataReq) {
    player.send(GCGetPlayerMagicWeaponDataRsp{systemOfOther(player.server, request.playerId, MagicWeapon)});
}

// He has given them all that he had. Only his mount he can still bring on.
ZK_HAS_PLAYED {
    constexpr int Grown = 6;
    tellSystems(player); // the later ones come, too
    for (GrowthData& system : player.data<GCGrowthSystemRsp>().growthDataList) {
        // A system beyond the sixth level keeps its own; the others are raised to it.
        change(player, system, [&] { system.level = std::max(system.level, Grown); });
        // Comes before the skill levels are set, so that the skills opened by the raised level get
        // theirs, too.
        learnSkills(system);
        for (auto& [skill, level] : system.skillMap) level = growthStep(system.level);
        system.practice = system.level;
        // The row of level 1 names the items that worthOf() accepts for this system, so these are
        // the ones that have been used up.
        const GrowthConfig* first = require<GrowthConfig>().find(growthKey(system.type, 1));
        if (first && system.type != Mount)
            for (ItemId item : {first->item1.itemId, first->item2.itemId, first->item3.itemId})
                player.takeItem(item, player.itemCount(item));
    }
    for (const auto& [pos, item] : std::map(player.items[GameDef::BAGTYPE_BAG]))
        if (ObjType::isGrowDan(item.itemId) || ObjType::isGrowQualityDan(item.itemId))
            player.takeItem(item.itemId, PracticeItemKind::of(item.itemId)(player, item.itemId, item.count));
    practiceWearBest(player);
}

} // namespace zk
