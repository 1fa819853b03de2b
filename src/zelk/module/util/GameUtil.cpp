#include "module/util/GameUtil.h"
#include "base/Clock.h"
#include "base/Utf8.h"
#include "core/BagManager.h"
#include "core/Date.h"
#include "core/Language.h"
#include "core/ObjType.h"
#include "core/RoleManager.h"
#include "core/SkillManager.h"
#include "engine/draw/Picture.h"
#include <algorithm>
#include <charconv>
#include <cmath>

namespace zk::GameUtil {
namespace {

constexpr double Year = 31536000; // smaller numbers are durations
constexpr const char* QualityNames[] = {"bai", "lv", "lan", "zi", "cheng", "jin", "hong", "fen"};

std::string two(std::int64_t number) { return format("%02d", number); }
int clampQuality(int quality) { return std::clamp(quality, 1, 8); }

} // namespace

// ---- clock and times

std::int64_t getTimer() { return the<Clock>().milliseconds(); }
double getTimerS() { return the<Clock>().now(); }

CountTime getCountTimeData(std::int64_t endTime) {
    std::int64_t left = std::max<std::int64_t>(0, endTime - std::int64_t(getTimerS()));
    return {int(left / 86400), int(left / 3600 % 24), int(left / 60 % 60), int(left % 60)};
}

static std::string steadyTime(std::int64_t left) {
    std::string day = left >= 86400 ? std::to_string(left / 86400) + "天" : "";
    return day + two(left / 3600 % 24) + "时" + two(left / 60 % 60) + "分" + two(left % 60) + "秒";
}

std::optional<std::string> getCountTimeStr(std::int64_t endTime) {
    std::int64_t left = endTime - std::int64_t(getTimerS());
    if (left <= 0) return std::nullopt;
    return steadyTime(left);
}

std::optional<std::string> getCountTimeStr2(double seconds, bool steady) {
    if (seconds < 0) return std::nullopt;
    std::int64_t left = std::int64_t(seconds);
    if (steady) return steadyTime(left);
    std::string text;
    for (auto [length, unit] : {std::pair<std::int64_t, const char*>{86400, "天"}, {3600, "小时"}, {60, "分"}, {1, "秒"}}) {
        if (left >= length) text += std::to_string(left / length) + unit;
        left %= length;
    }
    return text.empty() ? "0秒" : text;
}

std::string getTimerString(double seconds) {
    std::int64_t left = std::max<std::int64_t>(0, std::int64_t(seconds));
    return two(left / 3600) + ":" + two(left / 60 % 60) + ":" + two(left % 60);
}

std::string timeFormat(std::string_view format, double seconds) {
    std::string text;
    bool isDuration = seconds < Year;
    std::int64_t whole = std::max<std::int64_t>(0, std::int64_t(seconds));
    Date moment(whole);
    bool hasHours = format.find("%H") != std::string_view::npos;
    for (std::size_t at = 0; at < format.size(); ++at) {
        char sign = format[at] == '%' && at + 1 < format.size() ? format[at + 1] : 0;
        switch (sign) {
        case 'Y': text += std::to_string(moment.getYear()); break;
        case 'm': text += two(moment.getMonth()); break;
        case 'd': text += two(isDuration ? whole / 86400 : moment.getDay()); break;
        case 'H': text += two(isDuration ? whole / 3600 : moment.getHour()); break;
        case 'M': text += two(!isDuration ? moment.getMinute() : hasHours ? whole / 60 % 60 : whole / 60); break;
        case 'S': text += two(isDuration ? whole % 60 : moment.getSeconds()); break;
        default: text += format[at]; continue;
        }
        ++at;
    }
    return text;
}

std::int64_t getZeroTime(std::int64_t seconds) {
    Date date(seconds);
    return Date::at(date.getYear(), date.getMonth(), date.getDay());
}

int getOpenServerDay() { return the<RoleManager>().getOpenServerDay(); }

// ---- numbers and texts

static std::string shortNumber(double number, const char* tenThousand, const char* hundredMillion) {
    double size = std::abs(number);
    if (size < 10000) return std::to_string(std::int64_t(number));
    bool large = size >= 1e8;
    double part = number / (large ? 1e8 : 1e4);
    // Never rounded up: nobody should believe that he has more than he has.
    std::int64_t tenths = std::int64_t(std::trunc(part * 10 + (part < 0 ? -1e-6 : 1e-6)));
    std::string text = std::to_string(tenths / 10);
    if (tenths % 10 != 0 && std::abs(part) < 10) text += "." + std::to_string(std::abs(tenths % 10));
    return text + (large ? hundredMillion : tenThousand);
}

std::string getNumShow(double number) { return shortNumber(number, "万", "亿"); }
std::string getQMoneyNumShow(double number, bool digits) { return digits ? shortNumber(number, "w", "y") : getNumShow(number); }

std::string numToChineseNum(int number) {
    constexpr const char* Digits[] = {"零", "一", "二", "三", "四", "五", "六", "七", "八", "九"};
    constexpr const char* Units[] = {"", "十", "百", "千"};
    if (number < 0) return "负" + numToChineseNum(-number);
    if (number >= 100000000) return numToChineseNum(number / 100000000) + "亿" + (number % 100000000 ? (number % 100000000 < 10000000 ? "零" : "") + numToChineseNum(number % 100000000) : "");
    if (number >= 10000) return numToChineseNum(number / 10000) + "万" + (number % 10000 ? (number % 10000 < 1000 ? "零" : "") + numToChineseNum(number % 10000) : "");
    if (number < 10) return Digits[number];
    std::string text;
    bool gap = false;
    for (int unit = 3, part = 1000; unit >= 0; --unit, part /= 10) {
        int digit = number / part % 10;
        if (digit == 0) {
            gap = !text.empty();
            continue;
        }
        if (std::exchange(gap, false)) text += Digits[0];
        if (!(unit == 1 && digit == 1 && text.empty())) text += Digits[digit];
        text += Units[unit];
    }
    return text;
}

std::string stringToLenString(std::string_view text, double length) {
    std::string made;
    double used = 0;
    for (std::size_t at = 0; at < text.size();) {
        std::size_t size = utf8::length(text, at);
        double width = size == 1 ? 1. / 3 : 1;
        if (used + width > length + 1e-9) break;
        made += text.substr(at, size);
        used += width;
        at += size;
    }
    for (; used + .5 < length; ++used) made += "　";
    return made;
}

Levels getLvAndTransLv(int level) { return {level % 10000, level / 10000}; }

std::string getLevelStrByOne(int level) { return RoleManager::levelText(level); }

// ---- money held

std::int64_t getGoldCountByType(int currency) { return the<RoleManager>().getProp(currency); }
std::int64_t getGoldCount() { return getGoldCountByType(RoleProp::gold); }
std::int64_t getBindGoldCount() { return getGoldCountByType(RoleProp::bindGold); }
std::int64_t getTaelCount() { return getGoldCountByType(RoleProp::tael); }
std::int64_t getAllColdCount() { return getGoldCount() + getBindGoldCount(); }

// ---- items

std::string getItemIcon(ItemId itemId, std::string_view icon) {
    std::string name(icon);
    if (name.empty())
        if (const ItemConfig* cfg = the<BagManager>().getCfg(itemId)) name = cfg->icon;
    if (name.empty()) return "image/cm_null.png";
    if (!name.ends_with(".png")) name += ".png";
    return (ObjType::isEquip(itemId) ? "icon/equip/" : ObjType::isRubble(itemId) ? "icon/rubbles/" : "icon/item/") + name;
}

std::optional<int> getQuality(const ItemData& item) {
    if (ObjType::isGrowthEquip(item.getItemId())) return clampQuality(ObjType::qualityOf(item.getItemId()) + std::max(item.growthCount, int(item.getLevelAttrList().size())) / 3);
    if (item.record().quality > 0) return item.record().quality;
    return std::nullopt;
}

int getConfigQuality(ItemId itemId) {
    const ItemConfig* cfg = the<BagManager>().getCfg(itemId);
    return cfg ? cfg->quality : 0;
}

std::string getBorderSkin(int quality) { return std::string("#common2plist/beibao_pinzhi_") + QualityNames[quality >= 1 && quality <= 8 ? quality - 1 : 0] + ".png"; }

std::string getTipsBgByQuality(int quality) {
    constexpr const char* Names[] = {"baikuang", "lvikuang", "lankuang", "zikuang", "chengkuang", "jinkuang", "hongkuang", "hongkuang"};
    return std::string("image/tips_") + Names[clampQuality(quality) - 1] + ".png";
}

int getItemProp(ItemId itemId) {
    for (int key : {RoleProp::gold, RoleProp::bindGold, RoleProp::tael, RoleProp::exp, RoleProp::gangContribute, RoleProp::gangMoney, RoleProp::honourMoney, RoleProp::teamCopyScore})
        if (BagManager::getCoinToItemId(key) == itemId) return key;
    return 0;
}

bool isMyCareerItem(ItemId itemId) { return the<BagManager>().canUseItemByCareer(itemId); }

std::vector<Reward> mergeItems(const std::vector<Reward>& rewards) {
    std::vector<Reward> merged;
    for (const Reward& reward : rewards) {
        auto same = std::find_if(merged.begin(), merged.end(), [&](const Reward& other) { return other.itemId == reward.itemId && other.bind == reward.bind; });
        if (same == merged.end()) merged.push_back(reward);
        else same->count += reward.count;
    }
    return merged;
}

std::string getEquipPosName(ItemId code) { return L("equipPos_" + std::to_string(ObjType::slotOf(code))); }

// ---- attributes

std::string getAttrNameByKey(int key, bool brief) {
    std::string full = "propWord" + std::to_string(key), little = "propWordShort" + std::to_string(key);
    if (brief)
        if (std::string text = textOrKey(little); text != little) return text;
    return L(full);
}

std::string getPropName(int key) {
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
    return the<PictureCache>().exists(picture) ? picture : std::string();
}

std::string getPropAdd(const ItemAttr& attr) { return getAttrNameByKey(attr.key) + " +" + the<RoleManager>().getAttrValue(attr.key, attr.value); }
double getPowerByAttr(const std::vector<ItemAttr>& attrs) { return BagManager::power(attrs); }
double getEquipPower(const ItemData& item) { return BagManager::equipPower(item); }

// ---- colours

Color getQualityRGB(int quality, int set) {
    constexpr std::uint32_t Sets[3][8] = {
        {0x8fa0ad, 0x19bf5b, 0x1f9fff, 0xc440ff, 0xff8f16, 0xf7b71e, 0xf4390d, 0xff3fd9},
        {0x5d6e7b, 0x0b8109, 0x118fee, 0xba03fe, 0xe06a00, 0xb88a00, 0xdd1c1c, 0xd200da},
        {0xeff0fe, 0xd1fad2, 0xaacbff, 0xeda5ff, 0xffc8aa, 0xfff589, 0xffa4a4, 0xffaae6},
    };
    return Color::rgb(Sets[std::clamp(set, 1, 3) - 1][clampQuality(quality) - 1]);
}

std::string getQualityRGBString(int quality, int set) { return parseColor3bString(getQualityRGB(quality, set)); }
std::string getQualityColorName(int quality) { return L("common_quality" + std::to_string(clampQuality(quality))) + "色"; }

Color parseColor3b(std::string_view text) {
    while (text.starts_with('#')) text.remove_prefix(1);
    std::uint32_t hex = 0;
    auto [end, fault] = std::from_chars(text.data(), text.data() + std::min<std::size_t>(6, text.size()), hex, 16);
    return fault == std::errc() && end == text.data() + 6 ? Color::rgb(hex) : Color{};
}

std::string parseColor3bString(Color color) { return format("#%02x%02x%02x", color.r, color.g, color.b); }

// ---- players and servers

int getServerId(std::string_view playerId) {
    std::uint64_t id = 0;
    auto [end, fault] = std::from_chars(playerId.data(), playerId.data() + playerId.size(), id);
    return fault == std::errc() && end == playerId.data() + playerId.size() ? int(id >> 32) : 0;
}

std::string getServerPrefix(int serverId) { return "S" + std::to_string(serverId % 10000); }

std::string getServerAndName(std::string_view playerId, std::string_view name) {
    int server = getServerId(playerId);
    return server ? getServerPrefix(server) + "." + std::string(name) : std::string(name);
}

std::string getCareerName(int career) {
    if (career < 1 || career > 2) return {};
    std::string text = L("career_name_" + std::to_string(career) + "_1");
    return text.substr(std::min(text.size(), std::string("一转").size()));
}

std::string getCareerImage(int career) { return career == 2 ? "image/duorenwfuben_touxiangnv.png" : "image/duorenwfuben_touxiangnan.png"; }

std::string getSkillIcon(std::string_view icon) { return SkillManager::skillIcon(icon); }

} // namespace zk::GameUtil
