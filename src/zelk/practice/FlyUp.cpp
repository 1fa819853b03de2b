/*
 * Keeps a player's affinity as a level and the experience within it, both in his properties.
 * Smelting items from the bag raises it up to a daily limit that depends on his VIP level, and
 * changing it into something else lowers it a limited number of times a day. Both ways end in
 * gain, which also exchanges the attributes of the levels.
 */
#include "tables/FlyUp.h"

#include "core/Date.h"
#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/GameDef.h"
#include "protocol/Growth.h"
#include "protocol/RoleProp.h"
#include "tables/Item.h"

#include <algorithm>

// Immortal affinity: what is smelted raises it, and it can be changed into other things.
namespace zk {
namespace {

enum Error : int { NoTimesLeft = 7, NotUsable = 8 };

struct XianYuanDay {
    std::string day{};
    std::int64_t devoured = 0;
    int converted = 0;
    ZK_FIELDS(day, devoured, converted)
};

const XianYuanRulesConfig& rules() { return requireRecord<XianYuanRulesConfig>(); }
const XianYuanConfig& rowAt(std::int64_t level) { return rowOrNone<XianYuanConfig>(level); }

// The counts start from 0 on the first call of a new day, so whoever reads them has to come
// through here.
XianYuanDay& today(PracticePlayer& player) {
    auto& day = player.data<XianYuanDay>();
    std::string now = Date::now().format("%Y%m%d");
    if (day.day != now) day = {now};
    return day;
}

// So much experience more or less; levels come and go with it, and so does what they give.
void gain(PracticePlayer& player, std::int64_t exp) {
    std::int64_t before = player.prop(RoleProp::xianYuanLevel), level = before;
    // If level 0 needs 100, then 80 and 50 more make level 1 with 30. Losing 60 from there gives
    // -30, and going back to level 0 adds its 100 again, which leaves 70. A row without expMax
    // ends the rise.
    exp += player.prop(RoleProp::xianYuanExp);
    for (; rowAt(level).expMax > 0 && exp >= rowAt(level).expMax; ++level) exp -= rowAt(level).expMax;
    while (exp < 0 && level > 0) exp += rowAt(--level).expMax;
    practiceChangeAttributes(player, rowAt(before).prop, rowAt(level).prop);
    player.setProp(RoleProp::xianYuanLevel, level);
    // At level 0 there is nothing left to take from, so a debt is dropped.
    player.setProp(RoleProp::xianYuanExp, std::max<std::int64_t>(0, exp));
}

} // namespace

ZK_ANSWER(CGXianYuanDataReq) {
    const XianYuanDay& day = today(player);
    player.send(GCXianYuanDataRsp{rules().translateTimes - day.converted, day.devoured});
}

ZK_ANSWER(CGItemDevourReq) {
    XianYuanDay& day = today(player);
    const auto& limits = rules().devourLimit;
    std::int64_t vip = std::clamp<std::int64_t>(player.prop(RoleProp::vipLevel), 0, std::int64_t(limits.size()) - 1);
    std::int64_t left = limits[std::size_t(vip)] - day.devoured, exp = 0;
    // A stack goes in whole or not at all, and a later one may still fit: with 100 left, 60 is
    // taken, 50 is passed over and 40 is taken.
    for (int pos : request.itemPosList) {
        ItemRecord* item = player.itemAt(GameDef::BAGTYPE_BAG, pos);
        const ItemConfig* cfg = item ? require<ItemConfig>().find(item->itemId) : nullptr;
        if (!cfg || cfg->xianYuanExp <= 0 || exp + cfg->xianYuanExp * item->count > left) continue;
        exp += cfg->xianYuanExp * item->count;
        player.changeItem(*item, 0);
    }
    if (!exp) return player.error(NotUsable);
    day.devoured += exp;
    gain(player, exp);
    player.send(GCItemDevourRsp{day.devoured});
}

ZK_ANSWER(CGXianYuanTranslateReq) {
    XianYuanDay& day = today(player);
    auto to = rules().translateTo.find(request.transType);
    std::int64_t level = player.prop(RoleProp::xianYuanLevel);
    if (to == rules().translateTo.end() || level < rules().translateLevel || player.role.level < to->second.funLevel)
        return player.error(NotUsable);
    if (day.converted >= rules().translateTimes) return player.error(NoTimesLeft);
    ++day.converted;
    // The cost is that of his level before the change, and may bring him down by levels.
    gain(player, -rowAt(level).translateCost);
    if (to->first == RoleProp::exp) practiceGainExp(player, to->second.gain, 0);
    else player.addProp(to->first, to->second.gain);
    player.send(GCXianYuanTranslateRsp{rules().translateTimes - day.converted});
}

} // namespace zk
