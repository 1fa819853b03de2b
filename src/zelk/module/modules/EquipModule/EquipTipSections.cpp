/*
 * Builds the text of an equipment page as a list of titled sections. sections asks one helper
 * after another in display order and drops what comes back empty, so a helper says "not for this
 * piece" by returning nothing. The helpers read the item, its config, its slot and the data the
 * page was opened with, and take strengthening, gem and suit figures from the managers.
 */
#include "base/Format.h"
#include "core/Language.h"
#include "engine/RichText.h"
#include "module/modules/EquipModule/EquipTipPage.h"
#include "module/util/GameUtil.h"
#include "state/item/BagManager.h"
#include "state/item/ForgeManager.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"

#include <algorithm>

// What the tips of a piece of equipment tell, section by section.
namespace zk {
namespace {

constexpr const char *Green = "#2fcd2f", *Plain = "#fffbe5", *Orange = "#e3951c", *Red = "#ff5a46";
constexpr const char *BestBlue = "#0eafff", *BestPurple = "#eda5ff";
constexpr float GemScale = .6f;
// In seconds; the longest duration is 365 days of 86400. expiry also uses it to tell a duration
// from a point in time.
constexpr std::int64_t LongestDuration = 31536000, Day = 86400, Hour = 3600, Minute = 60;

std::string valueOf(const ItemAttr& attr) { return the<RoleManager>().getAttrValue(attr.key, attr.value); }

} // namespace

std::vector<EquipTipPage::Section> EquipTipPage::sections() const {
    std::vector<Section> all;
    // A title alone does not keep a section: without text or runs it is left out. That is why the
    // calls below need no tests of their own for empty lists.
    auto add = [&all](Section section) {
        if (!section.text.empty() || !section.runs.empty()) all.push_back(std::move(section));
    };
    if (_slot == GameDef::SHOUHU) add({"", expiry()});
    if (_slot == GameDef::TREASURE) add(skill());
    add({"基础属性", base()});
    const auto& [star, recommended] = _data.fakeBestAttrInfo;
    // With star at 3 the title names 3条; with 0 the number is left out and the rest of the title
    // stays.
    add({"极品属性(随机生成" + (star > 0 ? std::to_string(star) + "条" : "") + "极品属性)",
         best(recommended, "[推荐]")});
    add({"极品属性", best(_item->getExtraAttrList(), "")});
    add({_data.customDescInfo.title, _data.customDescInfo.desc});
    if (_slot <= GameDef::TREASURE) add({.title = "宝石属性", .runs = gems()});
    add(suit());
    if (_slot == GameDef::SHOUHU) add({"物品说明", _cfg->desc});
    return all;
}

// A guardian is worn for a time. A long one is told in whole hours or minutes.
std::string EquipTipPage::expiry() const {
    // The value can be of two kinds. From 1 to LongestDuration it is a duration and is shown as it
    // is; anything larger is a time in seconds from which the present is taken away. Zero or less
    // counts as 0, falls below the present and so reads as expired.
    std::int64_t ends = _item->getVanishTime();
    if (ends > 0 && ends <= LongestDuration)
        return format("%s【%s】后过期", Orange, *GameUtil::getCountTimeStr2(double(ends)));
    std::int64_t left = std::max<std::int64_t>(0, ends) - std::int64_t(GameUtil::getTimerS());
    if (left <= 0) return std::string(Red) + "【该守护已过期】";
    // 90061 seconds become 90000, which is 25 whole hours, and 3725 become 3720, which is 62 whole
    // minutes. Below an hour the seconds stay.
    if (left >= Day) left -= left % Hour;
    else if (left >= Hour) left -= left % Minute;
    return format("%s守护时效：【%s】后过期", Orange, *GameUtil::getCountTimeStr2(double(left)));
}

// No skill id, or an id without a config, gives an empty section, which sections then drops.
EquipTipPage::Section EquipTipPage::skill() const {
    const SkillConfig* cfg = _cfg->autoSkillId > 0 ? the<SkillManager>().getSkillCfg(_cfg->autoSkillId) : nullptr;
    return cfg ? Section{"灵宝技能", cfg->describe4, GameUtil::getSkillIcon(cfg->icon)} : Section();
}

std::string EquipTipPage::base() const {
    int level = _data.eqstreData.intensifyLevel;
    // Stays empty for a piece that is not strengthened or lies in a slot past TREASURE, so the
    // lookup below adds nothing. The lines follow the base attributes, so a bonus to an attribute
    // the piece lacks is not listed.
    std::map<int, std::int64_t> added;
    if (level > 0 && _slot <= GameDef::TREASURE)
        added = the<ForgeManager>().getIntensifyAttrMap(_item->getItemId(), level);
    std::string text;
    for (const ItemAttr& attr : _item->getBaseAttrList()) {
        text += Plain + GameUtil::getPropName(attr.key) + ":" + valueOf(attr);
        if (auto more = added.find(attr.key); more != added.end()) text += format("%s  (强化+%s)", Green, more->second);
        text += "\n";
    }
    return text;
}

// The list is taken by value because it is sorted here, which leaves the caller's list in its
// order. Higher quality comes first and equals keep their places: 1, 2, 1 becomes 2, 1, 1. Quality
// 1 is blue and every other value purple.
std::string EquipTipPage::best(std::vector<ItemAttr> attrs, std::string_view before) const {
    std::ranges::stable_sort(attrs, std::greater<>(), &ItemAttr::quality);
    std::string text;
    for (const ItemAttr& attr : attrs)
        text += (attr.quality == 1 ? BestBlue : BestPurple) + std::string(before) + GameUtil::getPropAdd(attr) + "\n";
    return text;
}

// A line for each hole, and one for what its gem gives.
std::vector<TextRun> EquipTipPage::gems() const {
    std::vector<TextRun> runs;
    for (const auto& hole : the<ForgeManager>().getTipsShowCfg(*_item, _data.eqstreData)) {
        std::string text = " " + hole.gemName;
        if (hole.viplevel > 0) text += format("%s  VIP%s", Orange, hole.viplevel);
        if (hole.hasGem) text += "\n" + std::string(Green) + "      " + hole.propStr;
        // The break goes between holes, so the first one starts without an empty line.
        if (!runs.empty()) runs.push_back({.breaks = true});
        runs.push_back({.picture = hole.gemImg, .scale = GemScale});
        for (TextRun& run : RichText::parse(Plain + text)) runs.push_back(std::move(run));
    }
    return runs;
}

EquipTipPage::Section EquipTipPage::suit() const {
    // The same number as OTHER in EquipTipPanel, whose enum is private; the two must change
    // together.
    constexpr int OthersPiece = 3;
    if (_data.mode == OthersPiece && _data.notBtns) return {}; // only the player's own slots are known
    auto suit = the<ForgeManager>().getSuitStepDataByPos(_slot, BagManager::getEquipLevel(_item->getItemId()));
    if (!suit || suit.suitType <= 0) return {};
    std::string text;
    for (const ItemAttr& attr : ForgeManager::getSuitAttrs(suit.suitStep, suit.suitIndex, suit.suitType))
        text += format("%s%s +%s\n", Green, GameUtil::getAttrNameByKey(attr.key), valueOf(attr));
    const auto& names = ForgeManager::getSuitfontNameList();
    // Suit types count from 1 and the names from 0. The clamp keeps a type beyond the list on the
    // last name: with three names, type 5 reads index 2. The two figures at the end are the active
    // positions and all positions of the suit.
    return {format("[%s]%s套装(%s/%s)", names[std::size_t(std::clamp(suit.suitType, 1, int(names.size()))) - 1],
                   ForgeManager::getSuitName(suit.suitStep, suit.suitIndex), suit.actPosStepMap.size(),
                   suit.posList.size()),
            text};
}

} // namespace zk
