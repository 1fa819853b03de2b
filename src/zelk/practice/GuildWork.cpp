/*
 * Lets members learn guild skills for merit and give gold or tokens, which raises the guild's
 * level and fills its banner. The handlers check everything first and take the payment last, so a
 * refused request costs nothing. Guild and banner experience are kept on the shared guild, and a
 * change there is told to all members. What the banner gives is not handed out when it rises: each
 * player compares it with what he has already received, on entering and every second.
 */
#include "base/Numbers.h"
#include "core/Tables.h"
#include "practice/Guild.h"
#include "practice/World.h"
#include "protocol/RoleProp.h"
#include "tables/Gang.h"

#include <algorithm>

// What members give to their guild, and what they learn there.
namespace zk {

ZK_ANSWER(CGUpgradeGangSkillReq) {
    if (!practiceGuildAs(player, GangPost::Member)) return;
    const AttributeSkillConfig* cfg = require<AttributeSkillConfig>().find(request.gangSkillId);
    const GangSkillConfig* skill = nullptr;
    // The table has another key than the skill's id, so its rows are searched.
    for (auto& [key, row] : require<GangSkillConfig>())
        if (row.skillId == request.gangSkillId) skill = &row;
    if (!cfg || !skill) return;
    // A reference into his membership: a skill he has never learned starts at 0, and the answer
    // below raises it in place.
    int& level = practiceMembership(player).skills[request.gangSkillId];
    // The lists start at index 0, so the present level is the index of the next one: at level 3,
    // index 3 holds what level 4 needs and gives.
    std::size_t next = std::size_t(level);
    if (level >= cfg->maxLevel || next >= skill->playerLevelLimit.size() || next >= cfg->addprop.size()) return;
    constexpr int LevelError = 6;
    if (player.role.level < skill->playerLevelLimit[next]) return player.error(LevelError);
    std::optional<std::int64_t> price = skill->priceAt(level, *cfg);
    if (!price) return;
    if (!player.pay(RoleProp::gangMoney, *price)) return player.error(TooLittleMerit);
    // Each row holds the whole bonus of its level, so what the row before gave is taken off: from
    // 200 to 250 he gains 50.
    std::vector<ItemAttr> gain = cfg->addprop[next];
    for (ItemAttr& attr : gain)
        if (level)
            for (const ItemAttr& had : cfg->addprop[next - 1])
                if (had.key == attr.key) attr.value -= had.value;
    practiceGainAttributes(player, gain);
    player.send(GCUpgradeGangSkillRsp{request.gangSkillId, ++level});
}

ZK_ANSWER(CGGangDonateReq) {
    constexpr ItemId Token = 0x20030101;
    constexpr int TokensADay = 50, TimesError = 7, GoldError = 3;
    PracticeGuild* guild = practiceGuildAs(player, GangPost::Member);
    // The upper bound also keeps the tenfold gain below within an int.
    if (!guild || request.count < 1 || request.count > 1000000) return;
    PracticeMembership& own = practiceMembership(player);
    if (request.type == GangDonation::Gold) {
        if (!player.pay(RoleProp::gold, request.count)) return player.error(GoldError);
    } else {
        // Tokens have a limit for the day and gold has none. After 45 tokens, 6 more are refused,
        // as they would make 51.
        if (own.donated + request.count > TokensADay) return player.error(TimesError);
        if (!player.takeItem(Token, request.count)) return player.error(5);
        own.donated += request.count;
    }
    // 20 given are 200 for his merit and the banner, but 20 for the guild's experience.
    std::int64_t gain = request.count * 10;
    practiceContribute(player, gain);
    const GangMember& member = *guild->member(player.role.playerId);
    guild->record().gangExp = addClamped(guild->record().gangExp, request.count);
    guild->info.bannerExp = addClamped(guild->info.bannerExp, gain);
    player.addProp(RoleProp::gangMoney, gain);
    player.addProp(RoleProp::dayGangMoney, gain);
    // All see how far the banner is now.
    practiceTellGuild(player.server, *guild, GCBannerUpgradeRsp{guild->info.bannerLevel, guild->info.bannerExp});
    player.send(GCGangDonateRsp{request.type, request.count});
    player.send(GCOtherAttrChangeNotify{{{RoleProp::gangExp, request.count},
                                         {RoleProp::dayGangContribute, member.dayGangContribute},
                                         {RoleProp::gangContribute, member.gangContribute}}});
    GangRecord& record = guild->record();
    int before = record.level;
    // Experience is not used up by a level, so one gift can raise several: with needs of 100 and
    // 300, a total of 350 leads from level 1 to 3. The loop stops at the last level with a row,
    // which keeps this lookup valid.
    auto need = [&record] { return require<GangConfig>().find(record.level)->gangExp; };
    while (record.gangExp >= need() && require<GangConfig>().find(record.level + 1)) ++record.level;
    if (record.level != before)
        practiceTellGuild(player.server, *guild, GCGangChangeNotify{.intData = {.level = record.level}});
}

// ---- the banner

// What it gives to a member is his as long as he is in the guild.
struct BannerBonus {
    // These are the banner levels whose bonus he has now, not those the guild has reached.
    int level = 0, extra = 0; // of the banner, for each of its two lists
    ZK_FIELDS(level, extra)
};
// Brings his bonus in line with the banner; outside a guild the level counts as 0, which takes the
// old bonus away.
static void countBanner(PracticePlayer& player) {
    PracticeGuild* guild = practiceGuild(player);
    int now = guild ? guild->info.bannerLevel : 0;
    // The old level is swapped out and undone with -1, then the new one is added with 1. From 3 to
    // 4 that is row 3 off and row 4 on. As the level is stored at once, a second call does
    // nothing.
    auto follow = [&player, now](int& own, std::vector<ItemAttr> GangBannerConfig::*attrs) {
        if (own == now) return;
        for (auto [level, times] : {std::pair(std::exchange(own, now), -1), std::pair(now, 1)})
            if (const GangBannerConfig* cfg = require<GangBannerConfig>().find(level))
                practiceGainAttributes(player, cfg->*attrs, times);
    };
    auto& own = player.data<BannerBonus>();
    follow(own.level, &GangBannerConfig::prop);
    follow(own.extra, &GangBannerConfig::masterProp);
}
ZK_ON_ENTER { countBanner(player); }
// Looking every second catches joining, leaving and a raised banner alike.
ZK_ON_SECOND { countBanner(player); }

ZK_ANSWER(CGBannerUpgradeReq) {
    constexpr int LevelError = 6;
    PracticeGuild* guild = practiceGuildAs(player, GangPost::ViceLeader);
    if (!guild) return;
    GCGangInfoRsp& info = guild->info;
    const GangBannerConfig* cfg = require<GangBannerConfig>().find(info.bannerLevel);
    // The present row holds the price of the next level, and the last level has no row after it.
    if (!cfg || !require<GangBannerConfig>().find(info.bannerLevel + 1) || info.bannerExp < cfg->exp)
        return player.error(LevelError);
    // What is left over stays: 130 with a price of 100 leaves 30. One request raises one level.
    info.bannerExp -= cfg->exp;
    practiceTellGuild(player.server, *guild, GCBannerUpgradeRsp{++info.bannerLevel, info.bannerExp});
}

ZK_HAS_PLAYED {
    for (const auto& [key, skill] : require<GangSkillConfig>())
        practiceMembership(player).skills[skill.skillId] = int(
            std::ranges::count_if(skill.playerLevelLimit, [&player](int level) { return level <= player.role.level; }));
}

} // namespace zk
