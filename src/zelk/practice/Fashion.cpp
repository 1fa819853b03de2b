#include "protocol/Fashion.h"

#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/GameDef.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"
#include "tables/Fashion.h"
#include "tables/Item.h"

#include <algorithm>

// Fashions and skins of the players: everybody sees what they wear.
namespace zk {
namespace {

enum Error : int { TooLittleMaterial = 5, NotUsable = 8 };

struct Wardrobe {
    std::map<int, FashionRecord> fashions{};
    GCDressFashionRsp worn{};
    GCUpgradeFashionLevelRsp levels{1, 1};
    std::map<int, GCActivateVaryNotify> skins{};
    std::map<int, int> wornSkins{}; // by type
    std::vector<int> suits{};
    GCVaryChipDevourRsp level{};
    ZK_FIELDS(fashions, worn, levels, skins, wornSkins, suits, level)
};

const FashionConfig* fashionOf(ItemId item) {
    for (const FashionConfig* row : rowsOf<FashionConfig>())
        if (row->propId == item) return row;
    return nullptr;
}
int idOf(const FashionConfig& fashion) {
    for (const auto& [key, row] : require<FashionConfig>())
        if (&row == &fashion) return int(key.number);
    return 0;
}

// Activates it, or gives it its next star; what that takes has been paid.
void raise(PracticePlayer& player, int id, const FashionConfig& row) {
    Wardrobe& own = player.data<Wardrobe>();
    bool isNew = !own.fashions.contains(id);
    FashionRecord& fashion = own.fashions[id];
    if (!isNew) practiceGainAttributes(player, row.attrsAt(fashion.fashionStar), -1);
    fashion = {id, isNew ? 0 : fashion.fashionStar + 1, 0};
    practiceGainAttributes(player, row.attrsAt(fashion.fashionStar));
    if (isNew) player.send(GCAddFashionNotify{{fashion}});
    player.send(GCUpgradeFashionStarRsp{id, fashion.fashionStar});
}

const PracticeItemKind fashions(ObjType::isFashion, [](PracticePlayer& player, ItemId item, int count) {
    const FashionConfig* row = fashionOf(item);
    bool isNew = row && !player.data<Wardrobe>().fashions.contains(idOf(*row));
    if (isNew) raise(player, idOf(*row), *row);
    if (count > isNew) player.giveItem(item, count - isNew); // it is his already
});

bool canWear(PracticePlayer& player, int id) { return !id || player.data<Wardrobe>().fashions.contains(id); }

} // namespace

std::int64_t practiceWeaponLook(PracticePlayer& player) {
    const FashionConfig* row = require<FashionConfig>().find(player.data<Wardrobe>().worn.weaponId);
    return row ? row->imageOf(int(player.prop(RoleProp::career))) : 0;
}

std::int64_t practiceSkinLook(PracticePlayer& player, int type) {
    const auto& worn = player.data<Wardrobe>().wornSkins;
    auto skin = worn.find(type);
    const GrowthvaryConfig* row = skin == worn.end() ? nullptr : require<GrowthvaryConfig>().find(skin->second);
    return row ? row->avatar1 : 0;
}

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

ZK_ANSWER(CGUpgradeFashionStarReq) {
    const FashionConfig* row = require<FashionConfig>().find(request.fashionId);
    auto& own = player.data<Wardrobe>().fashions;
    auto found = own.find(request.fashionId);
    int next = found == own.end() ? 0 : found->second.fashionStar + 1;
    if (!row || !row->isFashion() || next > row->maxStar()) return player.error(NotUsable);
    if (!player.takeItem(row->propId, row->costOf(next))) return player.error(TooLittleMaterial);
    raise(player, request.fashionId, *row);
}

ZK_ANSWER(CGDressFashionReq) {
    GCDressFashionRsp& worn = player.data<Wardrobe>().worn;
    if (request.avatarId && canWear(player, *request.avatarId)) {
        worn.avatarId = *request.avatarId;
        const FashionConfig* row = require<FashionConfig>().find(worn.avatarId);
        practiceShowLook(player, RoleProp::avatarId, row ? row->imageOf(int(player.prop(RoleProp::career))) : 0);
    }
    if (request.weaponId && canWear(player, *request.weaponId)) {
        worn.weaponId = *request.weaponId;
        if (std::int64_t look = practiceWeaponLook(player)) practiceShowLook(player, RoleProp::weaponId, look);
        else practiceShowGrowth(player);
    }
    player.send(worn);
}

ZK_ANSWER(CGUpgradeFashionLevelReq) {
    GCUpgradeFashionLevelRsp& levels = player.data<Wardrobe>().levels;
    bool isWeapon = request.fashionType == FashionType::Weapon;
    int& level = isWeapon ? levels.weaponFashionLevel : levels.clothesFashionLevel;
    const FashionLevelConfig* next = require<FashionLevelConfig>().find(level + 1);
    if (!next) return player.error(NotUsable);
    if (!player.pay(isWeapon ? RoleProp::weaponFashionMoney : RoleProp::clothesFashionMoney,
                    isWeapon ? next->weaponFashionCostNum : next->clothesFashionCostNum))
        return player.error(TooLittleMaterial);
    ++level;
    player.send(levels);
}

ZK_ANSWER(CGItemResolveReq) {
    for (auto [pos, count] : request.itemMap) {
        ItemRecord* item = player.itemAt(GameDef::BAGTYPE_BAG, pos);
        const ItemConfig* cfg = item ? require<ItemConfig>().find(item->itemId) : nullptr;
        if (!cfg || cfg->resolveItem.empty() || count < 1) continue;
        player.changeItem(*item, item->count - 1);
        practiceGive(player, cfg->resolveItem);
    }
}

// ---- skins and the wardrobe

ZK_ANSWER(CGConvertVaryItemReq) {
    const GrowthvaryConfig* row = require<GrowthvaryConfig>().find(request.varyId);
    Wardrobe& own = player.data<Wardrobe>();
    if (!row || row->costItem.count <= 0 || own.skins.contains(request.varyId)) return player.error(NotUsable);
    if (!player.takeItem(row->costItem.itemId, int(row->costItem.count))) return player.error(TooLittleMaterial);
    own.skins[request.varyId] = {row->type, request.varyId, 0};
    practiceGainAttributes(player, row->prop);
    player.send(own.skins[request.varyId]);
    player.send(GCConvertVaryItemRsp{row->type});
}

ZK_ANSWER(CGUseGrowthVaryReq) {
    Wardrobe& own = player.data<Wardrobe>();
    auto skin = own.skins.find(request.varyId);
    if (request.varyId && (skin == own.skins.end() || skin->second.growthType != request.growthType)) return;
    own.wornSkins[request.growthType] = request.varyId;
    practiceShowGrowth(player);
    player.send(GCUseGrowthVaryRsp{request.growthType, request.varyId});
}

ZK_ANSWER(CGActivateVarySuitReq) {
    const VarySuitConfig* suit = require<VarySuitConfig>().find(request.suitId);
    Wardrobe& own = player.data<Wardrobe>();
    if (!suit || std::ranges::count(own.suits, request.suitId)) return player.error(NotUsable);
    for (auto [part, type] : suit->condition)
        if (!(type ? own.skins.contains(part) : own.fashions.contains(part))) return player.error(TooLittleMaterial);
    own.suits.push_back(request.suitId);
    practiceGainAttributes(player, suit->prop);
    player.send(GCActivateVarySuitRsp{request.suitId});
}

ZK_ANSWER(CGEquipVarySuitReq) {
    const VarySuitConfig* suit = require<VarySuitConfig>().find(request.suitId);
    Wardrobe& own = player.data<Wardrobe>();
    if (!suit || !std::ranges::count(own.suits, request.suitId)) return;
    for (auto [part, type] : suit->condition) {
        if (!type) answerCGDressFashionReq(player, {.avatarId = part});
        else answerCGUseGrowthVaryReq(player, {type, part});
    }
    player.send(GCEquipVarySuitRsp{request.suitId});
}

ZK_ANSWER(CGVaryChipDevourReq) {
    GCVaryChipDevourRsp& level = player.data<Wardrobe>().level;
    for (int pos : request.itemPosList) {
        ItemRecord* item = player.itemAt(GameDef::BAGTYPE_BAG, pos);
        if (!item || !ObjType::isPiece(item->itemId)) continue;
        level.varyExp += item->count;
        player.changeItem(*item, 0);
    }
    const VaryLevelConfig* row = require<VaryLevelConfig>().find(level.varyLevel);
    for (; row && row->upgradeExp > 0 && level.varyExp >= row->upgradeExp;
         row = require<VaryLevelConfig>().find(level.varyLevel))
        level.varyExp -= row->upgradeExp, ++level.varyLevel;
    player.send(level);
}

} // namespace zk
