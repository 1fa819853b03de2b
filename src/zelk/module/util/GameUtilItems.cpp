/*
 * Answers what the hero holds, how an item or attribute is named, pictured and coloured, and what
 * a player id or career number tells. The figures come from RoleManager, BagManager and the other
 * managers at each call; nothing is stored here. Quality numbers run from 1 to 8 and index the
 * name and colour tables, so each lookup first brings them into that range. Lookups that find
 * nothing answer with an empty text, 0, nothing or a default picture.
 */
#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/draw/Picture.h"
#include "module/util/GameUtil.h"
#include "protocol/ObjType.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/item/Attrs.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"

#include <algorithm>
#include <charconv>

// What is held and worn, and by whom.
namespace zk::GameUtil {
namespace {

constexpr const char* QualityNames[] = {"bai", "lv", "lan", "zi", "cheng", "jin", "hong", "fen"};
// Keeps the table lookups below in bounds: 0 and less count as 1, 9 and more as 8.
int clampQuality(int quality) { return std::clamp(quality, 1, 8); }

} // namespace

// ---- money held

std::int64_t getGoldCountByType(int currency) { return the<RoleManager>().getProp(currency); }
std::int64_t getGoldCount() { return getGoldCountByType(RoleProp::gold); }
std::int64_t getBindGoldCount() { return getGoldCountByType(RoleProp::bindGold); }
std::int64_t getTaelCount() { return getGoldCountByType(RoleProp::tael); }
std::int64_t getAllColdCount() { return addClamped(getGoldCount(), getBindGoldCount()); }

// ---- items

std::string getItemIcon(ItemId itemId, std::string_view icon) {
    // A given icon goes before the configured one, so the table is asked only when none was
    // passed. The id still picks the folder, even for a given icon.
    std::string name(icon);
    if (name.empty())
        if (const ItemConfig* cfg = the<BagManager>().getCfg(itemId)) name = cfg->icon;
    // Has to come before the ending is added, or a missing name would turn into a path that ends
    // in "/.png".
    if (name.empty()) return "image/cm_null.png";
    if (!name.ends_with(".png")) name += ".png";
    return (ObjType::isEquip(itemId)    ? "icon/equip/"
            : ObjType::isRubble(itemId) ? "icon/rubbles/"
                                        : "icon/item/") +
           name;
}

std::optional<int> getQuality(const ItemData& item) {
    // Growth equipment is asked first, as its quality follows from its growth count and not from
    // the record. For the rest the item's own quality goes before the configured one, and 0 or
    // less means that none is told.
    if (ObjType::isGrowthEquip(item.getItemId()))
        return GrowthSystemManager::getEquipQuality(item.getItemId(), GrowthSystemManager::getEquipExtraCount(item));
    if (item.record().quality > 0) return item.record().quality;
    const ItemConfig* cfg = the<BagManager>().getCfg(item.getItemId());
    return cfg && cfg->quality > 0 ? std::optional(cfg->quality) : std::nullopt;
}

// Looks at the item table alone, so neither growth nor the quality of a single piece counts.
int getConfigQuality(ItemId itemId) {
    const ItemConfig* cfg = the<BagManager>().getCfg(itemId);
    return cfg ? cfg->quality : 0;
}

std::string getBorderSkin(int quality) {
    // What lies outside 1 to 8 gets the first frame, 9 just as 0, while the tips background takes
    // the nearest quality.
    return std::string("#common2plist/beibao_pinzhi_") + QualityNames[quality >= 1 && quality <= 8 ? quality - 1 : 0] +
           ".png";
}

std::string getTipsBgByQuality(int quality) {
    // The two highest qualities share one background.
    constexpr const char* Names[] = {"baikuang",   "lvikuang", "lankuang",  "zikuang",
                                     "chengkuang", "jinkuang", "hongkuang", "hongkuang"};
    return std::string("image/tips_") + Names[clampQuality(quality) - 1] + ".png";
}

int getItemProp(ItemId itemId) {
    // Looks from the currency to its item, as the mapping is asked in that direction. The first
    // match wins, and a currency missing from this list gives 0.
    for (int key : {RoleProp::gold, RoleProp::bindGold, RoleProp::tael, RoleProp::exp, RoleProp::gangContribute,
                    RoleProp::gangMoney, RoleProp::honourMoney, RoleProp::teamCopyScore})
        if (BagManager::getCoinToItemId(key) == itemId) return key;
    return 0;
}

bool isMyCareerItem(ItemId itemId) { return the<BagManager>().canUseItemByCareer(itemId); }

std::vector<Reward> mergeItems(const std::vector<Reward>& rewards) {
    std::vector<Reward> merged;
    for (const Reward& reward : rewards) {
        // Bound and unbound pieces stay apart. Counts of 2 bound, 1 unbound and 3 bound of one
        // item give two entries, 5 and 1. Apart from the count, the first entry of its kind is
        // kept as it was.
        auto same = std::find_if(merged.begin(), merged.end(), [&](const Reward& other) {
            return other.itemId == reward.itemId && other.bind == reward.bind;
        });
        if (same == merged.end()) merged.push_back(reward);
        else same->count = addClamped(same->count, reward.count);
    }
    return merged;
}

std::string getEquipPosName(ItemId code) { return L("equipPos_" + std::to_string(ObjType::slotOf(code))); }

std::string getEquipPosKey(ItemId code) {
    // The index is the slot number, so the order must not change. Slot 0 and slots past the end
    // give an empty key.
    constexpr const char* Keys[] = {"",       "weapon",     "helmet",    "necklace",  "clothes", "amulet",
                                    "hand",   "shouzhuo",   "belt",      "ring",      "shoe",    "treasure",
                                    "shouhu", "marry_ring", "heartlock", "imm_ring_1"};
    int slot = ObjType::slotOf(code);
    return slot < int(std::size(Keys)) ? Keys[slot] : "";
}

// The slot stands in bits 20 to 23 of the code: 0x500000 gives 5.
std::string getSoldierEquipPosName(ItemId code) { return L("soldierEquipPos_" + std::to_string(code >> 20 & 0xF)); }
std::string getEquipTypeName(int career) { return career ? getCareerName(career) : L("equip_no_limit"); }
// The last digit is dropped, so 45 gives "4阶" just like 40.
std::string getEquiptLevelStr(int level) { return level ? std::to_string(level / 10) + "阶" : L("equip_no_limit"); }

// ---- attributes

std::string getAttrNameByKey(int key, bool brief) {
    std::string full = "propWord" + std::to_string(key), little = "propWordShort" + std::to_string(key);
    // textOrKey hands back the key when there is no such text; that is how a missing short name is
    // noticed and the full one used instead.
    if (brief)
        if (std::string text = textOrKey(little); text != little) return text;
    return L(full);
}

std::string getPropName(int key) {
    // Numbers from 0 to 0xFFFF are attribute keys, all others item ids; an id with its highest bit
    // set arrives here as a negative int. An id without an item entry falls through to the
    // attribute texts.
    const ItemConfig* item = key > 0xFFFF || key < 0 ? the<BagManager>().getCfg(ItemId(key)) : nullptr;
    return item ? item->name : getAttrNameByKey(key);
}

std::string getPropIcon(int key) {
    switch (key) {
    case RoleProp::gold: return "#common2plist/icon_yuanbao.png";
    case RoleProp::bindGold: return "#common2plist/icon_bangdingyuanbao.png";
    case RoleProp::tael: return "#common2plist/icon_tongbi.png";
    case RoleProp::bindTael: return "#common2plist/icon_bangdingyinliang.png";
    default: break;
    }
    auto name = RoleProp::propKey().find(key);
    if (name == RoleProp::propKey().end()) return {};
    std::string picture = "image/icon_" + name->second + ".png";
    // The path is put together from the key's name, so it is returned only if there is such a
    // picture.
    return the<PictureCache>().exists(picture) ? picture : std::string();
}

std::string getPropAdd(const ItemAttr& attr) {
    return getAttrNameByKey(attr.key) + " +" + the<RoleManager>().getAttrValue(attr.key, attr.value);
}

std::string getAttrValueByKey(int key, std::int64_t value) {
    std::string text = the<RoleManager>().getAttrValue(key, value);
    if (text.ends_with('%')) text.pop_back();
    return text;
}

// The list is taken by value, so the caller's own stays as it was and the sum is in the result.
std::vector<ItemAttr> combineProp(std::vector<ItemAttr> list, const std::vector<ItemAttr>& entries) {
    addAttrs(list, entries);
    return list;
}

double getPowerByAttr(const std::vector<ItemAttr>& attrs, bool worn, const BattleRecord* battle) {
    return BagManager::power(attrs, worn, battle);
}
double getEquipPower(const ItemData& item) { return BagManager::equipPower(item); }

// ---- colours

Color getQualityRGB(int quality, int set) {
    constexpr std::uint32_t Sets[3][8] = {
        {0x8fa0ad, 0x19bf5b, 0x1f9fff, 0xc440ff, 0xff8f16, 0xf7b71e, 0xf4390d, 0xff3fd9},
        {0x5d6e7b, 0x0b8109, 0x0c70cc, 0xba03fe, 0xbd5400, 0x946c00, 0xdd1c1c, 0xd200da},
        {0xeff0fe, 0xd1fad2, 0xaacbff, 0xeda5ff, 0xffc8aa, 0xfff589, 0xffa4a4, 0xffaae6},
    };
    // The set is clamped as well: 0 reads the first row, 4 the third.
    return Color::rgb(Sets[std::clamp(set, 1, 3) - 1][clampQuality(quality) - 1]);
}

std::string getQualityRGBString(int quality, int set) { return parseColor3bString(getQualityRGB(quality, set)); }
std::string getQualityColorName(int quality) {
    return L("common_quality" + std::to_string(clampQuality(quality))) + "色";
}

Color parseColor3b(std::string_view text) {
    while (text.starts_with('#')) text.remove_prefix(1);
    std::uint32_t hex = 0;
    // At most six digits are read and all six must be hex: "#fff" and "12345g" fail, while
    // "ff8f16ff" gives the colour of its first six.
    auto [end, fault] = std::from_chars(text.data(), text.data() + std::min<std::size_t>(6, text.size()), hex, 16);
    return fault == std::errc() && end == text.data() + 6 ? Color::rgb(hex) : Color{};
}

std::string parseColor3bString(Color color) { return format("#%02x%02x%02x", color.r, color.g, color.b); }

// ---- players and servers

int getServerId(std::string_view playerId) {
    std::uint64_t id = 0;
    auto [end, fault] = std::from_chars(playerId.data(), playerId.data() + playerId.size(), id);
    // The upper 32 bits of the id hold the server: "43001212567559" gives 10012. An empty text, a
    // stray character or a number beyond 64 bits gives 0, which getServerAndName takes as no
    // server and leaves the name without a prefix.
    return fault == std::errc() && end == playerId.data() + playerId.size() ? int(id >> 32) : 0;
}

std::string getServerPrefix(int serverId) { return "S" + std::to_string(serverId % 10000); }

std::string getServerAndName(std::string_view playerId, std::string_view name) {
    int server = getServerId(playerId);
    return server ? getServerPrefix(server) + "." + std::string(name) : std::string(name);
}

// The career is added in the third byte from the right: 1 gives 0x10110001, 3 gives 0x10130001.
std::uint32_t getHumanObjType(int career) { return 0x10100001 + (std::uint32_t(std::clamp(career, 1, 3)) << 16); }

XianYuanBadge getXianYuanImage(int level) {
    if (level <= 0) return {};
    constexpr int Steps = 10;
    // One is taken off before dividing so that level 10 is still step 10 of picture 1, and level
    // 11 is step 1 of picture 2.
    return {"image/xianyuan_" + std::to_string((level - 1) / Steps + 1) + ".png", (level - 1) % Steps + 1};
}

std::string getCareerName(int career) {
    if (career < 1 || career > 2) return {};
    std::string text = L("career_name_" + std::to_string(career) + "_1");
    // The text is expected to begin with two characters such as "一转", which are cut off by their
    // byte length. The min keeps substr from throwing on a shorter text.
    return text.substr(std::min(text.size(), std::string("一转").size()));
}

std::string getCareerImage(int career) {
    return career == 2 ? "image/duorenwfuben_touxiangnv.png" : "image/duorenwfuben_touxiangnan.png";
}

std::string getSkillIcon(std::string_view icon) { return SkillManager::skillIcon(icon); }

} // namespace zk::GameUtil
