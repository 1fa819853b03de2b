/*
 * Keeps each player's fashions, skins, suits and their levels in one Wardrobe, and turns them into
 * attributes and into looks that others see. Requests check and pay first, then alter the Wardrobe
 * through change, which compares the worth before and after, and then send the new state. What is
 * worn is kept apart from what is owned: wearing changes looks only, while owning gives the
 * attributes. Every second endLooks retires what has run out and meetFootmarks shows footmarks to
 * those in a new scene.
 */
#include "protocol/Fashion.h"

#include "base/Clock.h"
#include "core/Tables.h"
#include "practice/Forms.h"
#include "practice/World.h"
#include "protocol/GameDef.h"
#include "protocol/Growth.h"
#include "protocol/Mount.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"
#include "tables/Fashion.h"
#include "tables/Item.h"
#include "tables/Main.h"
#include "tables/Role.h"

#include <algorithm>
#include <cstdlib>
#include <set>

// Fashions and skins of the players: everybody sees what they wear.
namespace zk {
namespace {

enum Error : int { TooLittleMaterial = 5, NotUsable = 8 };
// Types used as keys of wornSkins; wearSkin treats these two specially.
constexpr int DivineWeapon = 8, Footmarks = 100;
constexpr int FeastLasts = 7 * 24 * 60 * 60; // seconds that a fashion of an activity can be worn

// Fashions and skins stay in their maps when their time is over and are listed in ended instead,
// so ask has, not the maps, whether he owns one. An id in ended counts as lost for both maps, and
// gaining it again must take it out of there.
struct Wardrobe {
    std::map<int, FashionRecord> fashions{};
    GCDressFashionRsp worn{};
    GCUpgradeFashionLevelRsp levels{1, 1};
    std::map<int, GCActivateVaryNotify> skins{};
    std::map<int, int> wornSkins{}; // by type
    std::vector<int> suits{};
    GCVaryChipDevourRsp level{};
    std::vector<int> ended{}; // fashions and skins whose time is over: they give nothing any more
    bool isWelcomed = false;  // has got his first looks
    ZK_FIELDS(fashions, worn, levels, skins, wornSkins, suits, level, ended, isWelcomed)

    bool has(int id) const { return (fashions.contains(id) || skins.contains(id)) && !std::ranges::count(ended, id); }
};

// Null for items that are no fashion.
const FashionConfig* fashionOf(ItemId item) {
    for (const FashionConfig* row : rowsOf<FashionConfig>())
        if (row->propId == item) return row;
    return nullptr;
}
// Compares addresses, so it needs a reference into the table itself; a copy of a row would give 0.
int idOf(const FashionConfig& fashion) {
    for (const auto& [key, row] : require<FashionConfig>())
        if (&row == &fashion) return int(key.number);
    return 0;
}

// All that his looks give him, with what the levels add.
std::vector<ItemAttr> worthOf(const Wardrobe& own) {
    // Entries are not summed: the same key can occur several times, once for each look that gives
    // it.
    std::vector<ItemAttr> worth;
    for (const auto& [id, fashion] : own.fashions) {
        const FashionConfig* row = require<FashionConfig>().find(id);
        if (!row || !own.has(id)) continue;
        bool isWeapon = row->type == int(FashionType::Weapon);
        const FashionLevelConfig* level = require<FashionLevelConfig>().find(isWeapon ? own.levels.weaponFashionLevel
                                                                                      : own.levels.clothesFashionLevel);
        for (const ItemAttr& attr : row->attrsAt(fashion.fashionStar)) {
            std::int64_t rate = 0;
            // Fashions with a growthType of 0 or less, the ones that raise gives an end, get
            // nothing from the level.
            if (level && row->growthType > 0)
                for (const ItemAttr& more : isWeapon ? level->weaponFashionAttrRate : level->clothesFashionAttrRate)
                    if (more.key == attr.key) rate = more.value;
            // The rate is in ten-thousandths: 200 at a rate of 1500 gives 200 * 11500 / 10000 =
            // 230.
            worth.push_back({.key = attr.key, .value = attr.value * (10000 + rate) / 10000});
        }
    }
    // Here attrRate is in percent: 200 at a rate of 15 gives 230. Without a row for the level the
    // plain value counts.
    const VaryLevelConfig* level = require<VaryLevelConfig>().find(own.level.varyLevel);
    for (const auto& [id, skin] : own.skins)
        if (const GrowthvaryConfig* row = require<GrowthvaryConfig>().find(id); row && own.has(id))
            for (const ItemAttr& attr : row->prop)
                worth.push_back({.key = attr.key, .value = attr.value * (100 + (level ? level->attrRate : 0)) / 100});
    for (int id : own.suits)
        if (const VarySuitConfig* suit = require<VarySuitConfig>().find(id))
            worth.insert(worth.end(), suit->prop.begin(), suit->prop.end());
    return worth;
}

// Whatever worthOf reads has to be altered inside make. A change made outside would be in both
// lists or in neither, and his attributes would not follow.
template <class Change> void change(PracticePlayer& player, Change make) {
    Wardrobe& own = player.data<Wardrobe>();
    auto before = worthOf(own);
    make(own);
    practiceChangeAttributes(player, before, worthOf(own));
}

// Activates it, or gives it its next star; what that takes has been paid.
void raise(PracticePlayer& player, int id, const FashionConfig& row) {
    Wardrobe& own = player.data<Wardrobe>();
    // One whose time was over counts as new and begins at star 0 again, whatever stars it had.
    bool isNew = !own.has(id);
    FashionRecord fashion{id, isNew ? 0 : own.fashions[id].fashionStar + 1, 0};
    // An endTime of 0 means that it lasts for good, which is what the others keep.
    if (row.growthType <= 0) fashion.endTime = std::int64_t(the<Clock>().now()) + FeastLasts;
    change(player, [&](Wardrobe& his) {
        // Both steps belong in the same change: while the id is still in ended, worthOf would skip
        // the fashion.
        std::erase(his.ended, id);
        his.fashions[id] = fashion;
    });
    if (isNew) player.send(GCAddFashionNotify{{fashion}});
    player.send(GCUpgradeFashionStarRsp{id, fashion.fashionStar});
}

// With lasts at 0 the skin has no end, which also turns a borrowed skin into a lasting one.
void gainSkin(PracticePlayer& player, int id, const GrowthvaryConfig& row, int lasts = 0) {
    GCActivateVaryNotify skin{row.type, id, lasts ? std::int64_t(the<Clock>().now()) + lasts : 0};
    change(player, [&](Wardrobe& his) {
        std::erase(his.ended, id);
        his.skins[id] = skin;
    });
    player.send(skin);
}

// Uses one item at most, however many are offered. The result is the number used up, so 0 leaves
// the item with him.
const PracticeItemKind fashions(ObjType::isFashion, [](PracticePlayer& player, ItemId item, int) {
    const FashionConfig* row = fashionOf(item);
    bool isNew = row && !player.data<Wardrobe>().has(idOf(*row));
    if (isNew) raise(player, idOf(*row), *row);
    if (!isNew) player.error(NotUsable); // it is his already
    return int(isNew);
});

// The item that stands for a skin, not one of the pieces that it is made from. 0 for others.
int skinOf(ItemId item) {
    // A row whose costItem is the item itself does not count, as that item is a piece and goes
    // through CGConvertVaryItemReq.
    for (const auto& [key, row] : require<GrowthvaryConfig>())
        if (row.itemId == item && row.costItem.itemId != item) return int(key.number);
    return 0;
}

const PracticeItemKind skins([](ItemId item) { return skinOf(item) != 0; },
                             [](PracticePlayer& player, ItemId item, int) {
                                 int id = skinOf(item);
                                 Wardrobe& own = player.data<Wardrobe>();
                                 // A skin with an end may be gained once more, and then stays for
                                 // good; one without an end is refused.
                                 bool isNew = !own.has(id) || own.skins[id].endTime;
                                 if (isNew) gainSkin(player, id, *require<GrowthvaryConfig>().find(id));
                                 if (!isNew) player.error(NotUsable);
                                 return int(isNew);
                             });

bool canWear(PracticePlayer& player, std::optional<int> id, FashionType type) {
    // No id leaves the part as it is and 0 takes it off, so neither needs to be owned.
    if (!id || !*id) return true;
    const FashionConfig* row = require<FashionConfig>().find(*id);
    return row && row->type == int(type) && player.data<Wardrobe>().has(*id);
}

// He is grown enough for it, and so is what wears it.
bool isReadyFor(PracticePlayer& player, const GrowthvaryConfig& skin) {
    // Stays 0 for a growth system that he does not have yet; growthStep then gets 0.
    int level = 0;
    for (const GrowthData& system : player.data<GCGrowthSystemRsp>().growthDataList)
        if (system.type == skin.type) level = system.level;
    return growthStep(level) >= skin.condition.growthStep && player.role.level >= skin.condition.level;
}

// A form that he has changed into hides them.
void showClothes(PracticePlayer& player) {
    const FashionConfig* row = require<FashionConfig>().find(player.data<Wardrobe>().worn.avatarId);
    const AwakeConfig* form = require<AwakeConfig>().find(player.prop(RoleProp::awakeId));
    // The form comes first, then the fashion for his career, then 0. spineId is read as
    // hexadecimal, so "1F" would be 31.
    std::int64_t look = form  ? std::strtoll(form->spineId.c_str(), nullptr, 16)
                        : row ? row->imageOf(player.role.career)
                              : 0;
    practiceShowLook(player, RoleProp::avatarId, look);
}

void showWeapon(PracticePlayer& player) {
    // Without a weapon fashion the look is 0, and what his growth gives is shown instead.
    if (std::int64_t look = practiceWeaponLook(player)) practiceShowLook(player, RoleProp::weaponId, look);
    else practiceShowGrowth(player);
}

GCObjFootmarkNotify footmarkOf(PracticePlayer& player) {
    return {player.role.playerId, std::uint32_t(practiceSkinLook(player, Footmarks))};
}

// In whose scene he has seen all footmarks, and they his.
struct SeenFootmarks {
    // Only compared, never followed, so it does not matter if that scene is gone.
    const PracticeScene* in = nullptr;
};

void meetFootmarks(PracticePlayer& player) {
    const PracticeScene* scene = &player.data<PracticeScene>();
    // Stores the present scene and stops if it is the one from the last second, so the exchange
    // with the others happens once per scene.
    if (std::exchange(player.data<SeenFootmarks>().in, scene) == scene) return;
    practiceTell(player, footmarkOf(player));
    for (const auto& other : practiceOthersIn(player)) player.send(footmarkOf(*other));
}

// A skin of 0 takes off what is worn of that type. Nothing is checked here, so callers must have
// made sure that he owns it and may wear it.
void wearSkin(PracticePlayer& player, int type, int skin) {
    Wardrobe& own = player.data<Wardrobe>();
    // Has to come first, since footmarkOf reads it through practiceSkinLook.
    own.wornSkins[type] = skin;
    if (type == Footmarks) practiceTell(player, footmarkOf(player));
    if (skin) practiceRevealGrowth(player, type);
    // The exchange clears the weapon fashion and gives the old one, so the message goes out only
    // if there was one.
    if (type == DivineWeapon && skin && std::exchange(own.worn.weaponId, 0)) player.send(own.worn); // it would cover it
    practiceShowGrowth(player);
    player.send(GCUseGrowthVaryRsp{type, skin});
}

// Type 0 stands for a fashion, which may be clothes or a weapon; any other type is looked up among
// the worn skins.
bool wears(const Wardrobe& own, int part, int type) {
    if (!type) return own.worn.avatarId == part || own.worn.weaponId == part;
    auto worn = own.wornSkins.find(type);
    return worn != own.wornSkins.end() && worn->second == part;
}

void takeOffSuits(PracticePlayer& player) {
    Wardrobe& own = player.data<Wardrobe>();
    for (int id : own.suits) {
        const VarySuitConfig* suit = require<VarySuitConfig>().find(id);
        // Only a suit worn completely is taken off. This is asked anew for each suit, so one that
        // shares a part with a suit just removed no longer counts as worn, and its other parts
        // stay on.
        if (!suit || !std::ranges::all_of(suit->condition,
                                          [&own](const auto& part) { return wears(own, part.first, part.second); }))
            continue;
        for (auto [part, type] : suit->condition) {
            // A part of type 0 is known to be worn, so if it is not the clothes it must be the
            // weapon.
            if (type) wearSkin(player, type, 0);
            else (own.worn.avatarId == part ? own.worn.avatarId : own.worn.weaponId) = 0;
        }
        showClothes(player);
        showWeapon(player);
        player.send(own.worn);
    }
}

// Whose time is over is taken off.
void endLooks(PracticePlayer& player) {
    Wardrobe& own = player.data<Wardrobe>();
    double now = the<Clock>().now();
    std::vector<int> over;
    auto check = [&](int id, std::int64_t end) {
        // An end of 0 never comes, and has leaves out those already in ended, so nothing is
        // retired twice.
        if (end > 0 && double(end) <= now && own.has(id)) over.push_back(id);
    };
    for (const auto& [id, fashion] : own.fashions) check(id, fashion.endTime);
    for (const auto& [id, skin] : own.skins) check(id, skin.endTime);
    if (over.empty()) return;
    // The attributes go for everything that is over, worn or not; the loop below deals with looks
    // alone.
    change(player, [&](Wardrobe& his) { his.ended.insert(his.ended.end(), over.begin(), over.end()); });
    for (int id : over) {
        if (id == own.worn.avatarId || id == own.worn.weaponId) {
            (id == own.worn.avatarId ? own.worn.avatarId : own.worn.weaponId) = 0;
            showClothes(player);
            showWeapon(player);
            player.send(own.worn);
        }
        // Walks a copy because wearSkin writes to wornSkins.
        for (auto [type, skin] : std::map(own.wornSkins))
            if (skin == id) wearSkin(player, type, 0);
    }
}

} // namespace

void practiceUncoverGrowth(PracticePlayer& player, int type) {
    Wardrobe& own = player.data<Wardrobe>();
    // contains is asked first so that the lookup adds no entry for a type he has never worn.
    if (own.wornSkins.contains(type) && own.wornSkins[type]) wearSkin(player, type, 0);
    // Needed besides wearSkin, which clears the weapon fashion only when a skin is put on, not
    // when one is taken off.
    if (type == DivineWeapon && std::exchange(own.worn.weaponId, 0)) player.send(own.worn);
}

void practiceShowClothes(PracticePlayer& player) { showClothes(player); }

void practiceChangeForm(PracticePlayer& player, int awakeId) {
    // Stops here if he has that form already, so that nothing is shown twice.
    if (player.prop(RoleProp::awakeId) == awakeId) return;
    practiceShowLook(player, RoleProp::awakeId, awakeId);
    // Must follow the new awakeId, by which showClothes chooses between form and clothes.
    showClothes(player);
}

// 0 if he wears no weapon fashion, which showWeapon takes as a sign to show his growth.
std::int64_t practiceWeaponLook(PracticePlayer& player) {
    const FashionConfig* row = require<FashionConfig>().find(player.data<Wardrobe>().worn.weaponId);
    return row ? row->imageOf(player.role.career) : 0;
}

// 0 if nothing of that type is worn; a worn skin of 0 has the same result unless the table has a
// row 0.
std::int64_t practiceSkinLook(PracticePlayer& player, int type) {
    const auto& worn = player.data<Wardrobe>().wornSkins;
    auto skin = worn.find(type);
    const GrowthvaryConfig* row = skin == worn.end() ? nullptr : require<GrowthvaryConfig>().find(skin->second);
    return row ? row->avatar1 : 0;
}

// Who has it already has it longer.
void practiceLendFashion(PracticePlayer& player, ItemId item, int seconds) {
    const FashionConfig* row = fashionOf(item);
    if (!row) return;
    int id = idOf(*row);
    Wardrobe& own = player.data<Wardrobe>();
    // Read before raise, which makes him an owner and may set an end of its own. For one he does
    // not have, the time starts now.
    std::int64_t now = std::int64_t(the<Clock>().now()), end = own.has(id) ? own.fashions[id].endTime : now;
    if (!own.has(id)) raise(player, id, *row);
    // With an end at 1000, now at 400 and 600 seconds lent, it ends at 1600. A fashion without an
    // end keeps none, and seconds of 0 or less make it last for good.
    own.fashions[id].endTime = end && seconds > 0 ? std::max(end, now) + seconds : 0;
    // raise has sent a new one with the end it chose, so the record goes out again with the right
    // one.
    player.send(GCAddFashionNotify{{own.fashions[id]}});
}

// He wears some, can have more, and has things over that only feed his wardrobe.
ZK_NEW_ROLE {
    constexpr int Robe = 10001, FeastRobe = 10003, Crane = 102, Lotuses = 901, Butterfly = 202, Day = 24 * 60 * 60;
    Wardrobe& own = player.data<Wardrobe>();
    if (!own.fashions.empty()) return;
    for (int id : {Robe, Robe, FeastRobe}) raise(player, id, *require<FashionConfig>().find(id));
    for (int id : {Crane, Lotuses}) gainSkin(player, id, *require<GrowthvaryConfig>().find(id));
    gainSkin(player, Butterfly, *require<GrowthvaryConfig>().find(Butterfly), Day);
    own.worn.avatarId = Robe;
    showClothes(player);
    for (int id : {Crane, Lotuses}) own.wornSkins[require<GrowthvaryConfig>().find(id)->type] = id;
    constexpr std::pair<ItemId, int> Things[] = {
        {0x20A00001, 3},  {0x20A00003, 2},  {0x20A10001, 1},  {0x20A10003, 2},
        {0x20E16101, 26}, {0x20E16102, 30}, {0x20E16106, 12}, {0x20E16006, 1}}; // clothes, weapons, pieces, a zither
    for (auto [item, count] : Things) player.addItem(item, count);
    player.addProp(RoleProp::clothesFashionMoney, 26);
    player.addProp(RoleProp::weaponFashionMoney, 8);
}

// Sends the lists of what he has before what he wears of them; fashions and skins whose time is
// over are still among them, with their endTime.
ZK_ON_ENTER {
    const Wardrobe& own = player.data<Wardrobe>();
    GCAddFashionNotify all;
    for (const auto& [id, fashion] : own.fashions) all.fashionList.push_back(fashion);
    player.send(all);
    player.send(own.worn);
    player.send(own.levels);
    for (const auto& [id, skin] : own.skins) player.send(skin);
    for (auto [type, skin] : own.wornSkins) player.send(GCUseGrowthVaryRsp{type, skin});
    for (int suit : own.suits) player.send(GCActivateVarySuitRsp{suit});
    player.send(own.level);
}

// With the wardrobe comes something to put into it.
ZK_ON_SECOND {
    constexpr int Function = 584;
    constexpr ItemId Robe = 0x20A00001, CraneCard = 0x20E16002;
    endLooks(player);
    meetFootmarks(player);
    Wardrobe& own = player.data<Wardrobe>();
    const FuncConfig* function = require<FuncConfig>().find(Function);
    if (!player.isBeginner || own.isWelcomed || !function || player.role.level < function->limit) return;
    own.isWelcomed = true;
    player.giveItem(Robe, 1);
    player.giveItem(CraneCard, 1);
}

ZK_ANSWER(CGUpgradeFashionStarReq) {
    const FashionConfig* row = require<FashionConfig>().find(request.fashionId);
    Wardrobe& own = player.data<Wardrobe>();
    // Star 0 is the activation itself, so costOf(0) is the price of a fashion he does not have. At
    // star 2 of 3 next is 3, which is still allowed; after that he is refused.
    int next = own.has(request.fashionId) ? own.fashions[request.fashionId].fashionStar + 1 : 0;
    if (!row || !row->isFashion() || next > row->maxStar()) return player.error(NotUsable);
    if (!player.takeItem(row->propId, row->costOf(next))) return player.error(TooLittleMaterial);
    raise(player, request.fashionId, *row);
}

ZK_ANSWER(CGDressFashionReq) {
    // Both parts are checked before either is changed, so a bad weapon does not leave him with new
    // clothes.
    if (!canWear(player, request.avatarId, FashionType::Clothes) ||
        !canWear(player, request.weaponId, FashionType::Weapon))
        return player.error(NotUsable);
    GCDressFashionRsp& worn = player.data<Wardrobe>().worn;
    if (request.avatarId) worn.avatarId = *request.avatarId, showClothes(player);
    if (request.weaponId) worn.weaponId = *request.weaponId, showWeapon(player);
    player.send(worn);
}

ZK_ANSWER(CGUpgradeFashionLevelReq) {
    // A reference, so the message at the end carries the level raised in between.
    const GCUpgradeFashionLevelRsp& levels = player.data<Wardrobe>().levels;
    bool isWeapon = request.fashionType == FashionType::Weapon;
    const FashionLevelConfig* next =
        require<FashionLevelConfig>().find((isWeapon ? levels.weaponFashionLevel : levels.clothesFashionLevel) + 1);
    // No row for the next level means that the highest has been reached.
    if (!next) return player.error(NotUsable);
    if (!player.pay(isWeapon ? RoleProp::weaponFashionMoney : RoleProp::clothesFashionMoney,
                    isWeapon ? next->weaponFashionCostNum : next->clothesFashionCostNum))
        return player.error(TooLittleMaterial);
    change(player, [isWeapon](Wardrobe& own) {
        ++(isWeapon ? own.levels.weaponFashionLevel : own.levels.clothesFashionLevel);
    });
    player.send(levels);
}

ZK_ANSWER(CGItemResolveReq) {
    std::vector<Reward> gains;
    // Entries that cannot be resolved are passed over, and he gets an error only if none gave
    // anything. The rewards are collected and given together after the loop.
    for (auto [pos, count] : request.itemMap) {
        ItemRecord* item = player.itemAt(GameDef::BAGTYPE_BAG, pos);
        const ItemConfig* cfg = item ? require<ItemConfig>().find(item->itemId) : nullptr;
        if (!cfg || cfg->resolveItem.empty() || count < 1) continue;
        // Before changeItem, as the count of the stack is needed here.
        practiceAddRewards(gains, cfg->resolveItem, item->count);
        player.changeItem(*item, 0);
    }
    if (gains.empty()) return player.error(NotUsable);
    practiceGive(player, gains);
}

// ---- skins and the wardrobe

ZK_ANSWER(CGConvertVaryItemReq) {
    const GrowthvaryConfig* row = require<GrowthvaryConfig>().find(request.varyId);
    Wardrobe& own = player.data<Wardrobe>();
    // A row without pieces to pay cannot be made this way. A skin that has an end may be made
    // again, which removes the end.
    if (!row || row->costItem.count <= 0 || (own.has(request.varyId) && !own.skins[request.varyId].endTime))
        return player.error(NotUsable);
    if (!player.takeItem(row->costItem.itemId, int(row->costItem.count))) return player.error(TooLittleMaterial);
    gainSkin(player, request.varyId, *row);
    player.send(GCConvertVaryItemRsp{row->type});
}

ZK_ANSWER(CGUseGrowthVaryReq) {
    constexpr int Suits = 1000;
    Wardrobe& own = player.data<Wardrobe>();
    // This growthType stands for no system: it asks to take off the suits, and varyId is not
    // looked at.
    if (request.growthType == Suits) return takeOffSuits(player);
    const GrowthvaryConfig* row = require<GrowthvaryConfig>().find(request.varyId);
    // A varyId of 0 skips the checks, since taking off needs nothing.
    if (request.varyId &&
        (!row || !own.has(request.varyId) || row->type != request.growthType || !isReadyFor(player, *row)))
        return player.error(NotUsable);
    wearSkin(player, request.growthType, request.varyId);
}

ZK_ANSWER(CGActivateVarySuitReq) {
    const VarySuitConfig* suit = require<VarySuitConfig>().find(request.suitId);
    Wardrobe& own = player.data<Wardrobe>();
    if (!suit || std::ranges::count(own.suits, request.suitId)) return player.error(NotUsable);
    // The parts must be owned but need not be worn, and they are not used up.
    for (auto [part, type] : suit->condition)
        if (!own.has(part)) return player.error(TooLittleMaterial);
    change(player, [&request](Wardrobe& his) { his.suits.push_back(request.suitId); });
    player.send(GCActivateVarySuitRsp{request.suitId});
    if (const ItemConfig* title = require<ItemConfig>().find(suit->titleItemId))
        practiceGainTitle(player, title->effect);
}

ZK_ANSWER(CGEquipVarySuitReq) {
    const VarySuitConfig* suit = require<VarySuitConfig>().find(request.suitId);
    Wardrobe& own = player.data<Wardrobe>();
    if (!suit || !std::ranges::count(own.suits, request.suitId)) return player.error(NotUsable);
    // Checks every part before the first is put on, so that a refusal leaves his looks as they
    // were.
    for (auto [part, type] : suit->condition) {
        const GrowthvaryConfig* skin = type ? require<GrowthvaryConfig>().find(part) : nullptr;
        if (!own.has(part) || (type && (!skin || !isReadyFor(player, *skin)))) return player.error(NotUsable);
    }
    for (auto [part, type] : suit->condition) {
        // Skins go through wearSkin, fashions through the same answer as a request to dress. The
        // condition does not say whether a fashion is a weapon, so canWear finds out.
        if (type) wearSkin(player, type, part);
        else if (canWear(player, part, FashionType::Weapon)) answerCGDressFashionReq(player, {.weaponId = part});
        else answerCGDressFashionReq(player, {.avatarId = part});
    }
    player.send(GCEquipVarySuitRsp{request.suitId});
}

// Takes pieces of the skins that he has, and no more than the highest level needs.
ZK_ANSWER(CGVaryChipDevourReq) {
    const Wardrobe& own = player.data<Wardrobe>();
    std::set<ItemId> pieces;
    for (const auto& [id, skin] : own.skins)
        if (const GrowthvaryConfig* row = require<GrowthvaryConfig>().find(id); row && own.has(id))
            pieces.insert(row->costItem.itemId);
    // Works on a copy, which goes into the wardrobe through change at the end; raised directly,
    // the gain in attributes would be lost.
    GCVaryChipDevourRsp level = own.level;
    int eaten = 0;
    for (int pos : request.itemPosList) {
        ItemRecord* item = player.itemAt(GameDef::BAGTYPE_BAG, pos);
        if (!item || !pieces.contains(item->itemId)) continue;
        int left = item->count;
        // Each piece is one point. With 8 of 10 points and a stack of 5, two pieces complete the
        // level and the other three start the next with 3.
        for (; left > 0; --left, ++eaten) {
            const VaryLevelConfig* row = require<VaryLevelConfig>().find(level.varyLevel);
            // At the highest level the loop stops, and what is left of the stack goes back into
            // the bag.
            if (!row || row->upgradeExp <= 0) break;
            if (++level.varyExp >= row->upgradeExp) level.varyExp = 0, ++level.varyLevel;
        }
        player.changeItem(*item, left);
    }
    if (!eaten) return player.error(NotUsable);
    change(player, [&level](Wardrobe& his) { his.level = level; });
    player.send(level);
}

// Whatever he could make of his things for the wardrobe he has made.
ZK_HAS_PLAYED {
    for (const auto& [pos, item] : std::map(player.items[GameDef::BAGTYPE_BAG]))
        if (auto use = PracticeItemKind::of(item.itemId); use && (fashionOf(item.itemId) || skinOf(item.itemId)))
            player.takeItem(item.itemId, use(player, item.itemId, item.count));
    for (const auto& [id, skin] : require<GrowthvaryConfig>()) answerCGConvertVaryItemReq(player, {int(id.number)});
    for (const auto& [id, suit] : require<VarySuitConfig>()) answerCGActivateVarySuitReq(player, {int(id.number)});
    for (std::size_t level = 0; level < require<FashionLevelConfig>().size(); ++level) {
        // A copy, as raise writes to fashions.
        for (const auto& [id, fashion] : std::map(player.data<Wardrobe>().fashions))
            answerCGUpgradeFashionStarReq(player, {id});
        for (FashionType type : {FashionType::Clothes, FashionType::Weapon})
            answerCGUpgradeFashionLevelReq(player, {type});
    }
    CGVaryChipDevourReq over;
    for (const auto& [pos, item] : player.items[GameDef::BAGTYPE_BAG]) over.itemPosList.push_back(pos);
    answerCGVaryChipDevourReq(player, over);
}

} // namespace zk
