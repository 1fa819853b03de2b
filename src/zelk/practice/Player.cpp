/*
 * Keeps a player's titles, his first recharge gifts and his hangup settings, and sells the goods
 * of the bag shop. The first three lie in message structs reached through player.data, which are
 * changed in place and sent as they stand, so that the state and the answer are one thing. Titles
 * come in through practiceGainTitle and go out in a check made each second. On both ways the
 * skills are reckoned before and after the map changes, so that his attributes move from the old
 * sum to the new one.
 */
#include "protocol/Player.h"

#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/World.h"
#include "protocol/ObjType.h"
#include "protocol/Realm.h"
#include "protocol/Recharge.h"
#include "protocol/RoleProp.h"
#include "protocol/Rubbles.h"
#include "protocol/Shop.h"
#include "tables/Item.h"
#include "tables/Role.h"
#include "tables/Shop.h"
#include "tables/Skill.h"

#include <algorithm>

// What a player of the practice game has beside his bag, and what he has set.
namespace zk {
namespace {

enum Error : int { NotUsable = 8 };
constexpr int BagShopBuy = 6; // why the bag gains it

// The count is not looked at: one use gains the title or fails. An item that the table doesn't
// know ends in the same error as a title he has.
const PracticeItemKind titles(ObjType::isTitle, [](PracticePlayer& player, ItemId itemId, int) {
    const ItemConfig* item = require<ItemConfig>().find(itemId);
    bool isNew = item && practiceGainTitle(player, item->effect);
    if (!isNew) player.error(NotUsable); // it is his already
    return int(isNew);
});

// The day on which he got it is its first one.
bool hasEnded(const TitleRecord& title) {
    // A time of 0 has no end. startTime is in milliseconds, hence the division; a title of one day
    // ends once practiceDaysSince gives 1.
    return title.time > 0 && practiceDaysSince(title.startTime / 1000) >= title.time;
}

// What the skills that titles grant are worth: of each the highest level.
std::vector<ItemAttr> skillsOf(const GCTitleDataRsp& own) {
    // Titles may grant the same skill, which then counts once: levels 2 and 3 of it, with an
    // attribute of 10, give 30 and not 50.
    std::map<int, int> levels;
    for (const auto& [id, title] : own.titleMap) {
        auto [type, level] = rowOrNone<TitleConfig>(id).skillType;
        levels[type] = std::max(levels[type], level);
    }
    std::vector<ItemAttr> attrs;
    for (auto [type, level] : levels)
        for (ItemAttr attr : rowOrNone<TitleSkillConfig>(type).attr) {
            attr.value *= level;
            attrs.push_back(attr);
        }
    return attrs;
}

void takeEndedTitles(PracticePlayer& player) {
    GCTitleDataRsp& own = player.data<GCTitleDataRsp>();
    // Must be reckoned before anything is erased: a skill that one title takes with it may stay at
    // a lower level through another.
    std::vector<ItemAttr> skills = skillsOf(own);
    std::size_t ended = std::erase_if(own.titleMap, [&player](const auto& title) {
        if (!hasEnded(title.second)) return false;
        practiceGainAttributes(player, rowOrNone<TitleConfig>(title.first).prop, -1);
        if (player.prop(RoleProp::curTitle) == title.first) practiceShowLook(player, RoleProp::curTitle, 0);
        return true;
    });
    if (!ended) return;
    practiceChangeAttributes(player, skills, skillsOf(own));
    player.send(own);
}

} // namespace

bool practiceGainTitle(PracticePlayer& player, int title, int days) {
    const TitleConfig* cfg = require<TitleConfig>().find(title);
    if (!cfg) return false;
    GCTitleDataRsp& own = player.data<GCTitleDataRsp>();
    std::vector<ItemAttr> skills = skillsOf(own);
    // A title he has is left as it is, so its attributes are added only once. With days it starts
    // anew and is sent again, yet the result is still false.
    bool isNew = own.titleMap.try_emplace(title).second;
    if (isNew) practiceGainAttributes(player, cfg->prop), practiceChangeAttributes(player, skills, skillsOf(own));
    if (days) own.titleMap[title] = {days, Date::now().toMillSecond()}; // its days begin anew
    if (isNew || days) player.send(own);
    return isNew;
}

bool practiceHasRecharged(PracticePlayer& player) {
    const auto& gifts = player.data<GCGetFirstAwardDataRsp>().firstAwardFlag;
    return std::ranges::any_of(gifts, [](const auto& gift) { return gift.second.curRecharge > 0; });
}

ZK_ANSWER(CGTitleDataReq) { player.send(player.data<GCTitleDataRsp>()); }
ZK_ANSWER(CGAdornTitleReq) {
    // A titleId of 0 takes the title off, and so needs none that he owns.
    if (request.titleId && !player.data<GCTitleDataRsp>().titleMap.contains(request.titleId))
        return player.error(NotUsable);
    practiceShowLook(player, RoleProp::curTitle, request.titleId);
    player.send(GCAdornTitleRsp{});
}

ZK_ANSWER(CGHangupSettingReq) { player.send(player.data<GCHangupSettingRsp>()); }
ZK_ANSWER(CGSaveHangupSettingReq) {
    // Ids that the request doesn't name keep their state.
    for (const auto& [id, state] : request.states) player.data<GCHangupSettingRsp>().states[id] = state;
}

ZK_ANSWER(CGBagShopBuyReq) {
    const BagShopConfig* goods = require<BagShopConfig>().find(request.itemId);
    if (!goods || request.count < 1 || request.count > 999) return;
    // Paid for first; what the bag can't hold is then owed by giveItem, not lost. Three times
    // goods that come in tens cost three prices and give 30.
    if (player.pay(goods->buyPriceType, goods->buyPriceValue * request.count))
        player.giveItem(request.itemId, goods->count * request.count, goods->bind, BagShopBuy);
}

ZK_NEW_ROLE {
    player.data<GCTitleDataRsp>().titleMap[1] = {};
    player.data<GCGetFirstAwardDataRsp>() = {
        .firstAwardFlag = {{1, {.state = FirstRechargeState::kFinish, .curRecharge = 600}}}};
}

// A title that ran out while he was away is still sent on entering, and goes at the next tick.
ZK_ON_SECOND { takeEndedTitles(player); }

ZK_ON_ENTER {
    player.send(player.data<GCTitleDataRsp>());
    player.send(player.data<GCGetFirstAwardDataRsp>());
}

} // namespace zk
