/*
 * Keeps the common store of a guild: members put bound things in for tribute and pay tribute to
 * take things out, and pieces within the guild's rule are thrown away once a day. The things lie
 * in a map from place to pile, where place 0 holds the guild's own offer and is set up when
 * somebody first asks to see the store. Changed piles are told to the whole guild through
 * tellPlaces, and what members move is written down by note. The daily cleaning hangs on the ticks
 * of members, with today's midnight in the cleanings as the mark that it is done.
 */
#include "base/Clock.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Forge.h"
#include "practice/Guild.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/GameDef.h"
#include "protocol/ObjType.h"
#include "tables/Gang.h"
#include "tables/Growth.h"
#include "tables/Item.h"

#include <algorithm>

// The warehouse of a guild.
namespace zk {
namespace {

// As takeOut checks a wish against the pile, 99 is also the most of it that one wish can name.
constexpr int OwnItem = 0, OwnCount = 99; // place of what the guild itself offers, which never runs out
constexpr ItemId OwnKind = 0x20050001;
constexpr int LargestPile = 999, FirstPieces = 16, PiecesADay = 3, EnoughPieces = 60, DaysOfLog = 7, Day = 86400;
// Beyond this the oldest move is dropped.
constexpr std::size_t MostMoves = 60;
enum Flag : int { Saved = 1, TakenOut = 2 };
enum Error : int { BagFull = 4, NotUsable = 8 };

std::int64_t now() { return std::int64_t(the<Clock>().now()); }

// An item with count 0 says that its place is empty now. An empty list is not sent at all.
void tellPlaces(PracticeServer& server, const PracticeGuild& guild, std::vector<ItemRecord> items) {
    if (!items.empty()) practiceTellGuild(server, guild, GCWarehouseNotify{std::move(items)});
}

// The item is a copy, so that its count can become the number moved instead of the size of the
// pile. New moves go to the end of the list.
void note(PracticeGuild& guild, const std::string& name, Flag flag, ItemRecord item, int count, std::int64_t time) {
    item.count = count;
    guild.moves.push_back({name, time, flag, item, item.extraAttrList});
    if (guild.moves.size() > MostMoves) guild.moves.erase(guild.moves.begin());
}

// Equal things lie on one pile. Nothing when there is no place left.
ItemRecord* put(PracticeGuild& guild, ItemRecord item, int count) {
    // The pointer that is returned leads into the warehouse itself, so it must be used before that
    // place is erased.
    auto& places = guild.warehouse;
    // Props alone are piled; each piece of equipment needs a place of its own. A count is never
    // split: 20 more on a pile of 990 would make 1010, so another pile or a new place is looked
    // for.
    if (ObjType::isProp(item.itemId))
        for (auto& [pos, pile] : places)
            if (pos != OwnItem && pile.itemId == item.itemId && pile.count + count <= LargestPile)
                return pile.count += count, &pile;
    // The guild's own place counts towards the capacity too.
    if (int(places.size()) >= requireRecord<GangOtherConfig>().roomCapacity) return nullptr;
    // The lowest free place is taken: with 0, 1 and 3 in use it is 2.
    int pos = OwnItem + 1;
    while (places.contains(pos)) ++pos;
    // The item may come straight from a bag, so its old place, count and bag type must not stay in
    // the record.
    item.pos = pos;
    item.count = count;
    item.bagType = 0;
    return &(places[pos] = std::move(item));
}

// ---- what people of the guild do with it

ItemRecord somePiece(PracticeServer& server, int number) {
    // The number alone decides which piece comes out of a given table. Among 100 kinds number 5
    // gives 155 % 100, the kind at index 55.
    std::vector<ItemId> kinds;
    for (const auto& [key, cfg] : require<GangWarehouseConfig>())
        if (ItemId kind = ItemId(key.number); !ObjType::isProp(kind) && !ObjType::isFlyEquip(kind))
            kinds.push_back(kind);
    // They are bound, as are the things that members may put in. Without a fitting kind in the
    // table the guild's own kind stands in, which also keeps the modulo from dividing by zero.
    ItemRecord piece{.itemId = kinds.empty() ? OwnKind : kinds[std::size_t(number) * 31 % kinds.size()],
                     .sId = server.newSerial(),
                     .count = 1,
                     .bind = 1};
    const ItemConfig* cfg = require<ItemConfig>().find(piece.itemId);
    if (!ObjType::isGrowthEquip(piece.itemId)) piece.extraAttrList = practiceBestAttributes(piece.itemId, number % 3);
    else if (cfg && !cfg->attr.empty())
        for (int grown = 0; grown < number % 5; ++grown)
            piece.levelAttrList.push_back({.key = cfg->attr[0].key, .value = cfg->attr[0].value / 10});
    // Growth equipment has one entry for each level, so number 13 gives 13 % 5 = 3 entries and
    // level 3. Other pieces stay at level 0.
    piece.level = int(piece.levelAttrList.size());
    return piece;
}

// They put in what they don't need.
void stock(PracticeServer& server, PracticeGuild& guild, int pieces, std::int64_t every) {
    // Givers are those members who are people of the practice game; a guild without such members
    // gets nothing.
    std::vector<std::string> people;
    for (const auto& [id, member] : guild.record().memberList)
        if (practicePersonNumber(id)) people.push_back(member.memberName);
    if (people.empty() || int(guild.warehouse.size()) > EnoughPieces) return;
    std::vector<ItemRecord> changed;
    // Starting from the guild's number and the day, guilds differ and each day begins one number
    // further. The id has to begin with a number, or stoll throws.
    int number = int((std::stoll(guild.id) + practiceMidnight() / Day) % 1000);
    for (int i = 0; i < pieces; ++i, ++number) {
        const std::string& name = people[std::size_t(number) % people.size()];
        // The times lie in the past and rise towards now: 16 pieces at 5000 seconds run from 80000
        // to 5000 seconds ago.
        std::int64_t time = now() - every * (pieces - i);
        if (const ItemRecord* piece = put(guild, somePiece(server, number), 1)) {
            note(guild, name, Saved, *piece, 1, time);
            changed.push_back(*piece);
        }
        // After every fourth piece somebody takes 1 to 5 of the guild's own item, half a step
        // later and so still before now. Three pieces a day never get that far.
        if (i % 4 == 3) note(guild, name, TakenOut, guild.warehouse[OwnItem], 1 + number % 5, time + every / 2);
    }
    tellPlaces(server, guild, changed);
}

void begin(PracticeServer& server, PracticeGuild& guild) {
    // This has to come before stock, which reads this place for the moves it writes down.
    guild.warehouse[OwnItem] = {.itemId = OwnKind, .sId = server.newSerial(), .count = OwnCount};
    stock(server, guild, FirstPieces, 5000);
    // A guild without any moves gets no rule and no record of a cleaning either.
    if (guild.moves.empty()) return;
    guild.rule = {.cleanStep = 4, .cleanQuality = 3};
    // Making this entry also marks today as cleaned for the tick.
    auto& thrownAway = guild.cleanings[practiceMidnight()].list;
    for (int slot : {GameDef::WEAPON, GameDef::NECKLACE, GameDef::CLOTHES, GameDef::BELT, GameDef::RING, GameDef::SHOE})
        thrownAway.push_back({.item = {.itemId = ObjType::equip(slot, 1 + slot % 2, 3, 30), .count = 1, .bind = 1}});
}

// ---- cleaning it

int stepOf(ItemId itemId) {
    // Growth equipment has its step in its table; for the rest it is the level in tens, so level
    // 39 is step 3.
    const GrowthEquipConfig* cfg = require<GrowthEquipConfig>().find(itemId);
    return cfg ? cfg->limitLevel : ObjType::levelOf(itemId) / 10;
}

// Pieces that are within all three limits; without a step or a quality none is.
bool isCleaned(const ItemRecord& item, const GuildWarehouseRule& rule) {
    // Props stay whatever the rule says.
    if (ObjType::isProp(item.itemId)) return false;
    return stepOf(item.itemId) <= rule.cleanStep && ObjType::qualityOf(item.itemId) <= rule.cleanQuality &&
           practiceStars(item) <= rule.cleanStar;
}

void cleanAtMidnight(PracticeServer& server, PracticeGuild& guild) {
    std::int64_t midnight = practiceMidnight();
    // The entry is made even if nothing is thrown away. Without it the tick would clean again
    // every second.
    auto& thrownAway = guild.cleanings[midnight].list;
    std::vector<ItemRecord> changed;
    std::erase_if(guild.warehouse, [&](const auto& place) {
        const ItemRecord& item = place.second;
        if (place.first == OwnItem || !isCleaned(item, guild.rule)) return false;
        thrownAway.push_back({item, item.extraAttrList});
        // The record of the cleaning keeps the real count, while the copy for the members gets 0
        // to empty the place.
        changed.push_back(item);
        changed.back().count = 0;
        return true;
    });
    // Today and the six midnights before it stay.
    std::erase_if(guild.cleanings, [&](const auto& each) { return each.first <= midnight - DaysOfLog * Day; });
    tellPlaces(server, guild, changed);
    // New pieces come after the cleaning, so they lie there at least until the next one.
    stock(server, guild, PiecesADay, 600);
}

// ---- members

void changeTribute(PracticePlayer& player, PracticeGuild& guild, std::int64_t by) {
    // He must be a member, as the result is not tested. A negative amount is what he pays.
    GangMember& own = *guild.member(player.role.playerId);
    own.gangTicket += by;
    practiceTellMember(player.server, guild, own);
}

// Bound things without an end that have a row in the warehouse table. The sale relies on that row
// for its price. Flying equipment is refused once something has been made of it.
bool canBeSaved(const ItemRecord& item) {
    bool isMade = item.level != 0 || !item.levelAttrList.empty() || !item.fairyAttrList.empty();
    return item.bind != 0 && item.vanishTime == 0 && require<GangWarehouseConfig>().find(item.itemId) &&
           !(isMade && ObjType::isFlyEquip(item.itemId));
}

// With all that has been made of it.
bool give(PracticePlayer& player, const ItemRecord& item, int count) {
    ItemRecord* got = player.addItem(item.itemId, count, item.bind);
    if (!got || ObjType::isProp(item.itemId)) return got;
    // The whole record is copied over the new one, so the place in the bag is kept aside and put
    // back; otherwise the place in the warehouse would come along. changeItem then sets the count
    // to what he took.
    int bagType = got->bagType, pos = got->pos;
    *got = item;
    got->bagType = bagType;
    got->pos = pos;
    player.changeItem(*got, count);
    return true;
}

// False, and told why, when he doesn't get it.
bool takeOut(PracticePlayer& player, PracticeGuild& guild, int pos, int count) {
    auto found = guild.warehouse.find(pos);
    if (found == guild.warehouse.end() || count < 1 || count > found->second.count)
        return player.error(NotUsable), false;
    // A copy, because the pile may be erased below while the members still have to be told about
    // it.
    ItemRecord item = found->second;
    const GangWarehouseConfig* cfg = require<GangWarehouseConfig>().find(item.itemId);
    // A thing without a row, for which no price is known, costs nothing.
    std::int64_t price = cfg ? cfg->take * count : 0;
    if (guild.member(player.role.playerId)->gangTicket < price) return player.error(TooLittleTribute), false;
    // The bag is tried before anything is paid or removed, so a full one leaves the warehouse and
    // his tribute as they were.
    if (!give(player, item, count)) return player.error(BagFull), false;
    note(guild, player.role.roleName, TakenOut, item, count, now());
    if (pos != OwnItem) {
        // 3 out of 10 leave 7. When none are left the place is erased, and the same record with
        // count 0 tells the members.
        item.count -= count;
        if (item.count) found->second = item;
        else guild.warehouse.erase(found);
        tellPlaces(player.server, guild, {item});
    }
    changeTribute(player, guild, -price);
    return true;
}

} // namespace

void practiceTellWarehouse(PracticePlayer& player, PracticeGuild& guild) {
    // The first look sets the warehouse up, so the full list below has the guild's own item in it.
    if (!guild.warehouse.contains(OwnItem)) begin(player.server, guild);
    GCWarehouseNotify all;
    for (const auto& [pos, item] : guild.warehouse) all.items.push_back(item);
    player.send(all);
}

// Whichever member ticks first after midnight cleans for the whole guild; the others then find the
// entry.
ZK_ON_SECOND {
    PracticeGuild* guild = practiceGuild(player);
    if (guild && !guild->cleanings.contains(practiceMidnight())) cleanAtMidnight(player.server, *guild);
}

ZK_ANSWER(CGWarehouseSellReq) {
    PracticeGuild* guild = practiceGuildAs(player, GangPost::Member);
    // Places and counts belong together by index, so lists of different length get no answer.
    if (!guild || request.bagPos.size() != request.count.size()) return;
    for (std::size_t i = 0; i < request.bagPos.size(); ++i) {
        ItemRecord* held = player.itemAt(GameDef::BAGTYPE_BAG, request.bagPos[i]);
        int count = request.count[i];
        // An error ends the request here, but what was put in before it stays in and has been paid
        // for.
        if (!held || !canBeSaved(*held) || count < 1 || count > held->count) return player.error(NotUsable);
        const ItemRecord* saved = put(*guild, *held, count);
        if (!saved) return player.error(WarehouseFull);
        // canBeSaved has made sure of the row. The gain and the note are taken from the held item
        // before its count is lowered.
        std::int64_t gain = require<GangWarehouseConfig>().find(held->itemId)->save * count;
        note(*guild, player.role.roleName, Saved, *held, count, now());
        player.changeItem(*held, held->count - count);
        tellPlaces(player.server, *guild, {*saved});
        changeTribute(player, *guild, gain);
    }
    player.send(GCWarehouseSellRsp{});
}

ZK_ANSWER(CGWarehouseBuyReq) {
    PracticeGuild* guild = practiceGuildAs(player, GangPost::Member);
    if (!guild || request.pos.size() != request.count.size()) return;
    // The guild's own item has a count of its own in the request, and 0 means none. takeOut has
    // already told him why when it fails.
    if (request.warehouseItemCount && !takeOut(player, *guild, OwnItem, request.warehouseItemCount)) return;
    for (std::size_t i = 0; i < request.pos.size(); ++i)
        if (!takeOut(player, *guild, request.pos[i], request.count[i])) return;
    player.send(GCWarehouseBuyRsp{});
}

ZK_ANSWER(CGCleanGangWareHouseReq) {
    PracticeGuild* guild = practiceGuildAs(player, GangPost::ViceLeader);
    if (!guild) return;
    GCCleanGangWareHouseRsp answer;
    std::vector<ItemRecord> changed;
    for (int pos : request.pos) {
        auto found = guild->warehouse.find(pos);
        // A place that is named twice is gone the second time and is passed over. The answer names
        // just the places that were really emptied. Unlike the daily cleaning, this one leaves no
        // record.
        if (pos == OwnItem || found == guild->warehouse.end()) continue;
        changed.push_back(found->second);
        changed.back().count = 0;
        guild->warehouse.erase(found);
        answer.pos.push_back(pos);
    }
    tellPlaces(player.server, *guild, changed);
    player.send(answer);
}

// ---- the rule by which it is cleaned every day, and what has happened

ZK_ANSWER(CGGetWarehouseSetReq) {
    PracticeGuild* guild = practiceGuild(player);
    if (!guild) return;
    const GuildWarehouseRule& rule = guild->rule;
    // The answer has two entries, and the limit for stars travels as the step of the second.
    player.send(GCGetWarehouseSetRsp{
        {{.cleanStep = rule.cleanStep, .cleanQuality = rule.cleanQuality}, {.cleanStep = rule.cleanStar}}});
}

ZK_ANSWER(CGSetWarehouseSetReq) {
    PracticeGuild* guild = practiceGuildAs(player, GangPost::Leader);
    if (!guild || request.warehouseSetMap.size() != 1) return;
    // One entry with all limits replaces the old rule, and the next daily cleaning goes by it.
    guild->rule = request.warehouseSetMap[0];
    player.send(GCSetWarehouseSetRsp{});
}

ZK_ANSWER(CGAskWareRewordReq) {
    if (PracticeGuild* guild = practiceGuild(player)) player.send(GCAskWareRewordRsp{guild->moves});
}

ZK_ANSWER(CGGetWarehouseCleanRecordReq) {
    if (PracticeGuild* guild = practiceGuild(player)) player.send(GCGetWarehouseCleanRecordRsp{guild->cleanings});
}

} // namespace zk
