/*
 * Lets players book banquets by grade, day and time, and gives some of the free times to people of
 * the practice game. bookingOf decides who holds a time, and the lists, the check before a booking
 * and the banquets now going on all ask it, so they agree. Once a second the leading player
 * settles what is over, while those in the banquet scene are told of changes and treated as
 * guests. Bookings lie in the server's common BoozeBook, the presents that a player has had in his
 * own BanquetGuest.
 */
#include "base/Clock.h"
#include "base/Instance.h"
#include "base/PlayerText.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Friends.h"
#include "practice/Guild.h"
#include "practice/Leisure.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/CopyDef.h"
#include "protocol/Homeland.h"
#include "protocol/RoleProp.h"
#include "tables/Homeland.h"

#include <algorithm>
#include <cmath>

// Banquets in the city: players and the people of the practice game book them for a time of the next three days.
namespace zk {
namespace {

enum Error : int { TooLittleGold = 3, LevelTooLow = 6, NotUsable = 8, TimeTaken = 128011 };
constexpr int Held = 1800, DayLong = 86400, Days = 3, Grades = 4, BookLevel = 60;
constexpr float Reach = 260; // of a venue
constexpr std::int64_t Exp = 3000;

std::int64_t now() { return std::int64_t(the<Clock>().now()); }

// An empty host means that nobody has the time. A banquet is known by its grade's key and its
// beginning together; timeIndex counts from 1 and is 0 for one that going() adds itself. In a
// player's booking, guests counts those who have had their present there, without the host.
struct Booking {
    int key = 0, timeIndex = 0;
    std::int64_t begins = 0;
    PlayerId host{};
    std::string hostName{}, theme{};
    int guests = 0;
    ZK_FIELDS(key, timeIndex, begins, host, hostName, theme, guests)
};
struct BoozeBook {
    std::vector<Booking> all{}; // by players, until their host has had his share
    ZK_FIELDS(all)
};
struct BanquetGuest {
    std::vector<std::int64_t> presents{}; // banquets that have given him something, by grade and time
    std::string told{};                   // what he was told of since he came
    int seconds = 0;
    ZK_FIELDS(presents)
};

// Day 1 is today and slots count from 1, so the caller must have checked the slot. Of a text like
// "19:30", atoi reads 19 up to the colon, and the part behind it gives 30.
std::int64_t slotTime(const BoozeConfig& grade, int day, int slot) {
    Date today;
    const std::string& time = grade.bookTime[std::size_t(slot) - 1];
    int hour = std::atoi(time.c_str()), minute = std::atoi(time.substr(time.find(':') + 1).c_str());
    return Date::at(today.getYear(), today.getMonth(), today.getDay(), hour, minute) + (day - 1) * DayLong;
}

// Some times are taken by the people of the practice game, always the same ones.
Booking ofPerson(const BoozeConfig& grade, int slot, std::int64_t begins) {
    // The number depends on nothing but the half hour and the grade, so asking again gives the
    // same host. The product wraps in 32 bits, and the shift drops its lowest bits, which vary
    // least. Just the numbers that divide by 4 take the time, and the quotient picks the person.
    std::uint32_t number = (std::uint32_t(begins / 1800) * 31 + std::uint32_t(grade.key)) * 2654435761u >> 8;
    if (number % 4) return {};
    RoleRecord host = practicePerson(int(number / 4 % PracticePeople) + 1);
    return {grade.key, slot, begins, host.playerId, host.roleName, grade.desc};
}

Booking bookingOf(PracticeServer& server, const BoozeConfig& grade, int day, int slot) {
    // Bookings of players come first, so a time that one of them holds is not given to a person of
    // the game.
    std::int64_t begins = slotTime(grade, day, slot);
    for (const Booking& booking : server.common.data<BoozeBook>().all)
        if (booking.key == grade.key && booking.begins == begins) return booking;
    return ofPerson(grade, slot, begins);
}

// The beginning is passed apart because a free booking carries 0 there. A free time is over as
// soon as it begins: at 19:10 one of 19:00 is Over if nobody booked it, but Going if somebody did,
// and Over from 19:30.
BoozeRow rowOf(const Booking& booking, int day, int slot, std::int64_t begins) {
    BoozeRow row{day, slot, BoozeState::Free, booking.host, booking.hostName, booking.theme};
    bool isBooked = !booking.host.empty();
    if (now() >= begins + Held || (now() >= begins && !isBooked)) row.state = BoozeState::Over;
    else if (now() >= begins) row.state = BoozeState::Going;
    else if (isBooked) row.state = BoozeState::Booked;
    return row;
}

template <class Answer> void tell(PracticePlayer& player, int key) {
    const BoozeConfig* grade = require<BoozeConfig>().find(key);
    if (!grade) return player.error(NotUsable);
    Answer answer{key, {}};
    for (int day = 1; day <= Days; ++day)
        for (int slot = 1; slot <= int(grade->bookTime.size()); ++slot) {
            BoozeRow row = rowOf(bookingOf(player.server, *grade, day, slot), day, slot, slotTime(*grade, day, slot));
            if (row.state != BoozeState::Free) answer.boozeList.push_back(row);
        }
    player.send(answer);
}

// In the hours of the activity there is always one of the first grades.
std::vector<Booking> going(PracticeServer& server) {
    std::vector<Booking> all;
    int left = practiceActTime(CopyDef::COPY_BOOZE_ACT_ID);
    for (const BoozeConfig* grade : rowsOf<BoozeConfig>()) {
        bool isHeld = false;
        for (int slot = 1; slot <= int(grade->bookTime.size()); ++slot) {
            // Today's times are enough here, since those of later days can't have begun.
            Booking booking = bookingOf(server, *grade, 1, slot);
            if (booking.host.empty() || now() < booking.begins || now() >= booking.begins + Held) continue;
            all.push_back(booking);
            isHeld = true;
        }
        // A grade gets a host of its own accord just when nobody holds one, the activity runs and
        // it isn't the last grade.
        if (isHeld || left <= 0 || grade->key == Grades) continue;
        RoleRecord host = practicePerson(grade->key * 17);
        // The beginning is no moment here but the number of a span of two hours. So the banquet
        // counts as the same one during that span, and a guest gets its present once in it.
        all.push_back({grade->key, 0, now() / 7200, host.playerId, host.roleName, grade->desc});
    }
    return all;
}

GCGetBoozeDataRsp answerFor(PracticeServer& server) {
    GCGetBoozeDataRsp answer;
    for (const Booking& one : going(server))
        answer.boozeMap[one.key].push_back({1, one.timeIndex, BoozeState::Going, one.host, one.hostName, one.theme});
    return answer;
}

// Whoever comes to the tables is a guest.
void feast(PracticePlayer& player, const Booking& banquet) {
    // Runs once a second for each banquet that is going on. Standing further than Reach from the
    // venue counts for nothing; every tenth second within it brings experience by grade, from a
    // base of 6000 for key 2. The host gains this too, as he is sorted out below.
    const BoozeConfig* grade = require<BoozeConfig>().find(banquet.key);
    MapPos at = practicePosition(player);
    BanquetGuest& guest = player.data<BanquetGuest>();
    if (!grade || std::hypot(at.x - grade->venue.x, at.y - grade->venue.y) > Reach) return;
    if (++guest.seconds % 10 == 0)
        practiceGainExp(player, practiceLeisureExp(player, Exp * banquet.key),
                        PLAY_CHARGE_NOTIFY_REASON::springExpPrize);
    // Beginning and grade become one number, 18003 for a beginning of 1800 and key 3. This tells
    // banquets apart as long as the keys stay below 10.
    std::int64_t present = banquet.begins * 10 + banquet.key;
    if (banquet.host == player.role.playerId || std::ranges::count(guest.presents, present)) return;
    guest.presents.push_back(present);
    practiceGive(player, {grade->partakeReward.begin(), grade->partakeReward.end()});
    // Only bookings of players are found in the book; at banquets of the others there is no host
    // to pay, and no guest is counted.
    for (Booking& booking : player.server.common.data<BoozeBook>().all)
        if (booking.key == banquet.key && booking.begins == banquet.begins) ++booking.guests;
}

// The hosts of those that are over get their share; some people come to every banquet.
void settle(PracticeServer& server) {
    constexpr int Regulars = 3;
    auto& all = server.common.data<BoozeBook>().all;
    for (const Booking& over : all) {
        const BoozeConfig* grade = require<BoozeConfig>().find(over.key);
        if (now() < over.begins + Held || !grade) continue;
        // With 5 guests at grade 2 the host is paid for 5 + 3 * 2 = 11, but for no more than the
        // tables can seat.
        int guests = std::min(over.guests + Regulars * over.key, grade->tableNum * grade->containNum);
        Reward share = grade->doneReward;
        share.count *= guests;
        practiceMail(
            server, over.host,
            {.title = "酒宴收益",
             .content = "您举办的" + grade->name + "共有" + std::to_string(guests) + "位宾客赴宴，这是您的收益。",
             .things = {share}});
    }
    // Erasing comes after the mails and is what keeps a host from being paid again in the next
    // second.
    std::erase_if(all, [](const Booking& one) { return now() >= one.begins + Held; });
}

} // namespace

// The set makes sure that a friend who is also in the guild gets one mail. People of the practice
// game get none: they are returned, for the caller to let them answer as he likes.
std::vector<PlayerId> practiceInvite(PracticePlayer& player, bool friends, bool guild, const PracticeMail& mail) {
    std::set<PlayerId> asked;
    if (friends)
        for (const PlayerId& id : practiceFriends(player)) asked.insert(id);
    if (PracticeGuild* own = practiceGuild(player); own && guild)
        for (const auto& [id, member] : own->record().memberList) asked.insert(id);
    asked.erase(player.role.playerId);
    std::vector<PlayerId> people;
    for (const PlayerId& id : asked)
        if (practicePersonNumber(id)) people.push_back(id);
        else practiceMail(player.server, id, mail);
    return people;
}

ZK_ANSWER(CGGetBoozePreBookDataReq) { tell<GCGetBoozePreBookDataRsp>(player, request.posIndex); }

ZK_ANSWER(CGBoozePrebookReq) {
    const BoozeConfig* grade = require<BoozeConfig>().find(request.posIndex);
    if (!grade || request.day < 1 || request.day > Days || request.timeIndex < 1 ||
        request.timeIndex > int(grade->bookTime.size()))
        return player.error(NotUsable);
    // Anybody with a transLevel of 1 or more passes, whatever his level: level 5 then counts as
    // 10005.
    if (player.role.level + player.prop(RoleProp::transLevel) * 10000 < BookLevel) return player.error(LevelTooLow);
    std::int64_t begins = slotTime(*grade, request.day, request.timeIndex);
    if (begins <= now() || !bookingOf(player.server, *grade, request.day, request.timeIndex).host.empty())
        return player.error(TimeTaken);
    // Paying is the last check, so a request that is refused for any other reason costs nothing.
    if (!player.pay(grade->costMoney.currency, grade->costMoney.amount)) return player.error(TooLittleGold);
    std::string theme = request.boozeString.empty() ? grade->desc : request.boozeString;
    makePlainName(theme); // it stands in the mail of others
    player.server.common.data<BoozeBook>().all.push_back(
        {grade->key, request.timeIndex, begins, player.role.playerId, player.role.roleName, theme});
    practiceGive(player, {grade->reserveReward});
    practiceInvite(player, request.inviteFriendFlag, request.inviteGangFlag,
                   {.title = "酒宴请柬",
                    .content = player.role.roleName + "将于" + Date(begins).format("%m月%d日 %H:%M") + "在城中举办" +
                               grade->name + "，主题：" + theme + "。期待您的光临！"});
    // Sent after the booking has been added, so the list already shows it as taken.
    tell<GCBoozePrebookRsp>(player, grade->key);
}

ZK_ANSWER(CGGetBoozeDataReq) { player.send(answerFor(player.server)); }

ZK_ON_ENTER { player.data<BanquetGuest>().told.clear(); }

// Only the leading player settles, or hosts would be at risk of being paid once for each player.
// The "-" in front makes even an empty list differ from the cleared text, so whoever arrives is
// told once, also when nothing goes on; later he hears only of changes.
ZK_ON_SECOND {
    if (practiceLeads(player)) settle(player.server);
    BanquetGuest& guest = player.data<BanquetGuest>();
    if (player.data<PracticeScene>().sceneId != CopyDef::RoastID) return guest.told.clear();
    std::vector<Booking> held = going(player.server);
    std::string told = "-";
    for (const Booking& one : held) told += std::to_string(one.begins * 10 + one.key) + " ";
    if (std::exchange(guest.told, told) != told) player.send(answerFor(player.server));
    for (const Booking& one : held) feast(player, one);
}

} // namespace zk
