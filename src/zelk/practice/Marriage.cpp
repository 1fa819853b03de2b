/*
 * Takes two characters from a proposal through the wedding to a divorce. A proposal passes
 * refusal(), which gives the first reason against the match, and waits in Courtship, a scratch
 * record that is dropped when the player leaves. The handler that runs once a second counts the
 * waits down and answers for partners played by the server. wed() and partBoth() then change the
 * player's side and, if the partner is a player in the game, the partner's too. The spouse's id in
 * the role's base attributes is what marks somebody as married; MarriageBook and Weddings hold
 * what outlasts a visit.
 */
#include "practice/Marriage.h"

#include "base/Utf8.h"
#include "core/Date.h"
#include "core/Lexicon.h"
#include "core/Tables.h"
#include "practice/Company.h"
#include "practice/Days.h"
#include "practice/Fight.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/Chat.h"
#include "protocol/GameDef.h"
#include "protocol/Love.h"
#include "protocol/ObjType.h"
#include "tables/Item.h"
#include "tables/Love.h"

#include <algorithm>
#include <charconv>

// Proposals, weddings and divorces. A player is asked; the people of the practice game say yes after a moment.
namespace zk {
namespace {

enum Error : int { TooLittleGold = 3, NotUsable = 8 };
// The values double as row ids of MarryTypeConfig, so they have to match the table and the
// marryType a client sends.
enum Package : int { Plain = 1, Romantic, Luxury };
constexpr int RingSlot = GameDef::MARRY_RING;
constexpr int AnswersAfter = 3, ProposalLasts = 120, FriendWaits = 3600;  // seconds
constexpr int ExpectsAfter = 3;                                           // when they have seen their wedding clothes
constexpr int AskedAfter = 600;                                           // seconds in the game
constexpr std::int64_t DivorcePrice = 300, AloneAfter = 3 * 24 * 60 * 60; // bound gold; seconds of absence
constexpr std::size_t Rewarded = 100;                                     // couples a day

// What stays with him.
struct MarriageBook {
    // Written on leaving. 0 means no leave was recorded, which lastSeen() takes as now.
    std::int64_t seen = 0; // when he was last in the game
    // Rewards still to be collected: tellWedding() adds one, the reward request takes one off.
    int rewards = 0;       // for his luxury weddings
    // Set for a new role that gets its ring at once, and otherwise by the tick that hands out the
    // ring and the bouquet, so that gift comes once.
    bool hasRing = false;  // he has been given one
    // Set when the proposal goes out, whatever the answer, and from then on beAsked() isn't
    // called.
    bool wasAsked = false; // by a friend who is no player
    ZK_FIELDS(seen, rewards, hasRing, wasAsked)
};
// What is under way.
struct Courtship {
    // Empty when there is no proposal. It also keeps a second suitor out until this one is
    // answered or runs out.
    PlayerId proposer{}; // whose proposal he considers
    int marryType = 0;
    int lasts = 0;     // seconds
    // Stays filled after the answer; answersIn tells whether it still counts.
    PlayerId person{}; // who is no player, and considers his
    int personsType = 0;
    int answersIn = 0; // seconds
    int partsIn = 0;   // the same with a divorce
    // Set on the one who is asked, not on the one who asks.
    bool isAskedToPart = false;
    int expectsIn = 0; // the same until a child is on its way
    int played = 0;    // seconds
};

// The luxury weddings of a day.
struct Weddings {
    std::string day{};
    std::vector<MarryRecord> records{};
    ZK_FIELDS(day, records)
};

const MarryConfig& config() { return rowOrNone<MarryConfig>(); }

// Gives 0 for text that doesn't start with a number or doesn't fit, since from_chars then leaves
// the value alone. setSpouse() relies on "0" giving 0, which practiceSpouse() reads as unmarried.
std::int64_t numberOf(const PlayerId& id) {
    std::int64_t number = 0;
    std::from_chars(id.data(), id.data() + id.size(), number);
    return number;
}

// Changes the stored attributes and sends the same two values to the client, so both agree. Call
// it for marrying, for parting and when a spouse has a new name.
void setSpouse(PracticePlayer& player, const PlayerId& id, const std::string& name) {
    std::int64_t number = numberOf(id);
    player.role.baseAttr[RoleProp::marryPlayerId] = number;
    player.role.baseAttrString[RoleProp::marryRoleName] = name;
    player.send(GCPlayerDataUpdata{.baseAttrI64 = {{RoleProp::marryPlayerId, number}},
                                   .baseAttrString = {{RoleProp::marryRoleName, name}}});
}

// ---- rings

ItemRecord* ringOf(PracticePlayer& player) { return player.itemAt(GameDef::BAGTYPE_EQUIP, RingSlot); }

// The ring on his finger becomes another one and keeps its level.
void changeRing(PracticePlayer& player, ItemId itemId) {
    ItemRecord* worn = ringOf(player);
    if (!worn || !itemId || worn->itemId == itemId) return;
    // Taken before the id changes, because the record is changed in place and the old attributes
    // couldn't be worked out afterwards.
    std::vector<ItemAttr> before = practicePieceAttributes(*worn);
    worn->itemId = itemId;
    worn->equipLevel = std::max(1, worn->equipLevel);
    practiceChangeAttributes(player, before, practicePieceAttributes(*worn));
    player.changeItem(*worn, 1);
}

bool hasRing(PracticeServer& server, const PlayerId& id) {
    // People of the game count as wearing a ring, as they have no equipment to look into.
    if (practicePersonNumber(id)) return true;
    PracticeRole* role = server.roleOf(id);
    return role && role->items[GameDef::BAGTYPE_EQUIP].contains(RingSlot);
}

// ---- weddings

std::vector<MarryRecord>& weddingsOf(PracticeServer& server) {
    Weddings& weddings = server.common.data<Weddings>();
    // The list starts afresh on a new day, and with it the count towards the rewarded couples.
    if (practiceNewDay(weddings.day)) weddings.records.clear();
    // Others marry, too, as the day goes on.
    Date now;
    auto isPerson = [](const MarryRecord& record) { return practicePersonNumber(record.playerId) > 0; };
    // Tops the list up to 3 plus one for every two full hours, counting just the couples of the
    // practice game. At 15 o'clock the goal is 3 + 7 = 10, so with 4 there already 6 are added.
    for (auto held = std::ranges::count_if(weddings.records, isPerson); held < 3 + now.getHour() / 2; ++held) {
        // The remainder is doubled, so first is even and first + 2 stays within PracticePeople.
        // With 100 people, getDay() 5 and 2 held: 155 + 36 = 191, 191 % 50 = 41, first = 82, so
        // the bride is number 83 and the groom 84.
        int first = (now.getDay() * 31 + int(held) * 18) % (PracticePeople / 2) * 2; // an odd one and an even one
        RoleRecord groom = practicePerson(first + 2), bride = practicePerson(first + 1);
        weddings.records.push_back({groom.playerId, groom.roleName, bride.playerId, bride.roleName});
    }
    return weddings.records;
}

void givePrizes(PracticePlayer& player, int type) {
    constexpr int Day = 24 * 60 * 60;
    // Fashion is lent for 86400 seconds with Plain and 14 times that with Romantic; other types
    // pass 0. Prizes that aren't fashion are given without a term.
    int lasts = type == Plain ? Day : type == Romantic ? 14 * Day : 0;
    const MarryTypeConfig& package = rowOrNone<MarryTypeConfig>(type);
    for (const Reward& prize : package.fashionRewardList)
        if (ObjType::isFashion(prize.itemId)) practiceLendFashion(player, prize.itemId, lasts);
        else practiceGive(player, {prize});
    practiceGive(player, package.titleRewardList);
}

// Of two players each has a part of his own in it; who is no player needs none.
void marry(PracticePlayer& player, const PlayerId& id, int type) {
    // Left in place, this proposal would run out later and send a refusal to his own spouse. One
    // from somebody else stays and runs its course.
    if (PlayerId& proposer = player.data<Courtship>().proposer; proposer == id) proposer.clear(); // both have asked
    // A couple celebrating again comes through here too: the ring is then the wedding ring already
    // and changeRing() leaves it, but the prizes are given anew.
    setSpouse(player, id, practiceRole(player.server, id).roleName);
    changeRing(player, config().marryRingItemId);
    practiceBeginCouple(player);
    givePrizes(player, type);
}

void tellWedding(PracticePlayer& groom, const PlayerId& id, int type) {
    MarryRecord couple{groom.role.playerId, groom.role.roleName, id, practiceRole(groom.server, id).roleName};
    if (type == Luxury) {
        auto& records = weddingsOf(groom.server);
        records.push_back(couple);
        // The couple is in the list before its size is compared, so the 100th of the day is still
        // rewarded and the 101st isn't. The game's own couples in the list use up places as well.
        for (const PlayerId& one : {couple.playerId, couple.dstPlayerId})
            if (PracticePlayer* there = records.size() <= Rewarded ? groom.server.player(one) : nullptr)
                there->send(GCGetMarryActivityRewardRsp{++there->data<MarriageBook>().rewards});
    }
    practiceTellAll(groom.server, GCWeddingNotify{couple, type});
}

// Here groom is the one who asked another player, or the player whose partner is played by the
// server, whichever sex he has. Payment has to be settled before the call.
void wed(PracticePlayer& groom, const PlayerId& id, int type) {
    PracticePlayer* bride = groom.server.player(id);
    marry(groom, id, type);
    if (bride) marry(*bride, groom.role.playerId, type);
    tellWedding(groom, id, type);
    // Set on one side, so a couple of two players has one countdown to its child and not two.
    groom.data<Courtship>().expectsIn = ExpectsAfter;
}

// ---- proposals

// Why he can't marry that one now, 0 when he can. Who is married may celebrate once more with his spouse.
int refusal(PracticePlayer& player, const PlayerId& id) {
    // The order of the checks decides which error is shown, and CGGetMarryFriendReq builds on it:
    // the errors for intimacy and rings come after those he can't mend at once.
    RoleRecord other = practiceRole(player.server, id);
    PlayerId own = practiceSpouse(player);
    if (other.roleName.empty() || id == player.role.playerId) return NotUsable;
    if (!own.empty() && own != id) return AlreadyMarried;
    int number = practicePersonNumber(id);
    PracticePlayer* there = player.server.player(id);
    if (number ? !practiceIsPersonHere(number) : !there) return OtherIsAway;
    // For a person of the game there is null, so the name stays empty and this check passes.
    if (PlayerId taken = there ? practiceSpouse(*there) : ""; !taken.empty() && taken != player.role.playerId)
        return OtherIsMarried;
    // Odd and even careers stand for the two sexes: 1 with 3 is refused, 1 with 2 goes on.
    if (other.career % 2 == player.role.career % 2) return SameSex;
    // The lower of the two levels counts, so both have to reach the limit.
    if (std::min(other.level, player.role.level) < config().limitLevel) return LevelTooLowToMarry;
    // Intimacy is asked for a first wedding; a couple that celebrates again skips it.
    if (own.empty() && practiceRelation(player, id) < config().honeyValue) return TooLittleIntimacy;
    if (!hasRing(player.server, id) || !ringOf(player)) return RingMissing;
    return there && there->data<PracticeFight>().copyId ? int(OtherIsBusy) : 0;
}

// Looks without taking anything. Gold fills up missing bound gold: 200 bound and 100 gold cover a
// price of 300 in bound gold, while a price in another currency has to be met by that currency
// alone.
bool canPay(const PracticePlayer& player, const Price& price) {
    std::int64_t held = player.prop(price.currency);
    if (price.currency == RoleProp::bindGold) held += player.prop(RoleProp::gold);
    return held >= price.amount;
}

// No colours, links or pictures, and no bad words.
std::string plainOath(const std::string& oath) {
    constexpr std::size_t Most = 40;
    // The cut comes last, so the 40 characters are counted in the cleaned text.
    return std::string(utf8::cutCharacters(Lexicon::filter(Lexicon::delErrorChar(oath)), Most));
}

// Once somebody who likes him takes heart.
void beAsked(PracticePlayer& player) {
    Courtship& own = player.data<Courtship>();
    // Runs up to 600 and starts again, so when nobody suits or he is taken, the next try comes ten
    // minutes later.
    if (++own.played < AskedAfter) return;
    own.played = 0;
    if (!own.proposer.empty() || own.answersIn || !practiceSpouse(player).empty()) return;
    for (const PlayerId& id : practiceFriends(player)) {
        // refusal() looks at whether the other one is in a copy; the player's own copy has to be
        // checked here.
        if (!practicePersonNumber(id) || refusal(player, id) || player.data<PracticeFight>().copyId) continue;
        player.data<MarriageBook>().wasAsked = true;
        own.proposer = id, own.marryType = Romantic, own.lasts = FriendWaits;
        return player.send(GCProposeMarriageNotify{id, practiceRole(player.server, id).roleName, Romantic,
                                                   "愿得一人心，白首不相离。"});
    }
}

void answerProposer(PracticePlayer& player, const PlayerId& proposer, ProposalEcho echo) {
    if (PracticePlayer* there = player.server.player(proposer))
        there->send(GCProposeMarriageEchoNotify{echo, player.role.roleName});
}

} // namespace

// Turns the stored number back into an id. 0 becomes the empty id, which callers test to see
// whether somebody is married.
PlayerId practiceSpouse(const PracticeRole& role) {
    std::int64_t id = practiceProp(role.role, RoleProp::marryPlayerId);
    return id ? std::to_string(id) : PlayerId();
}
PracticeRole* practiceSpouseRole(PracticePlayer& player) {
    PlayerId id = practiceSpouse(player);
    return id.empty() || practicePersonNumber(id) ? nullptr : player.server.roleOf(id);
}
PracticePlayer* practiceSpouseHere(PracticePlayer& player) {
    PlayerId id = practiceSpouse(player);
    return id.empty() ? nullptr : player.server.player(id);
}

ZK_ANSWER(CGGetMarryFriendReq) {
    GCGetMarryFriendRsp answer;
    for (const PlayerId& id : practiceFriends(player)) {
        int error = refusal(player, id); // what he can still do something about is shown
        if (!error || error == TooLittleIntimacy || error == RingMissing)
            answer.marryFriendList.push_back(
                {id, practiceRole(player.server, id).roleName, practiceRelation(player, id)});
    }
    // Highest relation first; friends with equal values keep the order of the friend list.
    std::ranges::stable_sort(answer.marryFriendList, std::greater(), &MarryFriend::relationValue);
    player.send(answer);
}

ZK_ANSWER(CGGetOtherWeddingRingDataReq) {
    GCGetOtherWeddingRingDataRsp answer{.career = practiceRole(player.server, request.playerId).career};
    PracticeRole* other = player.server.roleOf(request.playerId);
    // Somebody played by the server has no stored ring, so one of level 1 is made up for the
    // answer.
    if (practicePersonNumber(request.playerId))
        answer.weddingRingData = {.itemId = config().loveRingItemId, .count = 1, .equipLevel = 1};
    else if (other && other->items[GameDef::BAGTYPE_EQUIP].contains(RingSlot))
        answer.weddingRingData = other->items[GameDef::BAGTYPE_EQUIP][RingSlot];
    player.send(answer);
}

// Nothing is paid before both have said yes.
ZK_ANSWER(CGProposeMarriageReq) {
    const MarryTypeConfig* package = require<MarryTypeConfig>().find(request.marryType);
    if (!package) return player.error(NotUsable);
    if (int error = refusal(player, request.playerId)) return player.error(error);
    if (!canPay(player, package->costMoney)) return player.error(TooLittleGold);
    std::string name = practiceRole(player.server, request.playerId).roleName;
    // Between players the proposal is kept with the one who is asked, and it waits there for
    // CGProposeMarriageEchoReq.
    if (PracticePlayer* other = player.server.player(request.playerId)) {
        Courtship& theirs = other->data<Courtship>();
        if (!theirs.proposer.empty()) return player.error(OtherConsiders);
        theirs.proposer = player.role.playerId;
        theirs.marryType = request.marryType;
        theirs.lasts = ProposalLasts;
        other->send(GCProposeMarriageNotify{player.role.playerId, player.role.roleName, request.marryType,
                                            plainOath(request.oath)});
    } else {
        // A person of the game can't send an answer, so the proposal is kept with the asker and
        // the tick settles it after AnswersAfter seconds.
        Courtship& own = player.data<Courtship>();
        if (own.answersIn) return player.error(OtherConsiders);
        own.person = request.playerId;
        own.personsType = request.marryType;
        own.answersIn = AnswersAfter;
    }
    player.send(GCProposeMarriageEchoNotify{ProposalEcho::Delivered, name});
}

ZK_ANSWER(CGProposeMarriageEchoReq) {
    Courtship& own = player.data<Courtship>();
    if (own.proposer.empty() || own.proposer != request.playerId) return player.error(ProposalIsOver);
    // Taken out before anything is checked, so whatever comes of it, the same proposal can't be
    // answered twice. marryType stays and is read further down.
    PlayerId from = std::exchange(own.proposer, {});
    if (request.echo != 1) return answerProposer(player, from, ProposalEcho::Refused);
    if (practicePersonNumber(from)) {
        if (int error = refusal(player, from)) return player.error(error);
        return wed(player, from, own.marryType); // who has asked pays
    }
    PracticePlayer* other = player.server.player(from);
    if (!other) return player.error(OtherIsAway);
    // Checked from the proposer's side, as he is the one to pay. OtherIsBusy is let through: it
    // would mean that the player who is just saying yes is in a copy.
    int error = refusal(*other, player.role.playerId); // much may have happened meanwhile
    if (error && error != OtherIsBusy) {
        other->error(error);
        return player.error(ProposalIsOver);
    }
    const Price& cost = rowOrNone<MarryTypeConfig>(own.marryType).costMoney;
    // The wedding depends on pay() succeeding; if it fails, both are told and nobody is married.
    if (!canPay(*other, cost) || !other->pay(cost.currency, cost.amount)) {
        other->error(TooLittleGold);
        return player.error(OtherCantPay);
    }
    answerProposer(player, from, ProposalEcho::Accepted);
    wed(*other, player.role.playerId, own.marryType);
}

// ---- divorce

namespace {

// Gives the present time when the spouse is here, is played by the server, or has no leave on
// record, so the absence comes out as 0 and parting one-sidedly costs the price.
std::int64_t lastSeen(PracticePlayer& player) {
    PracticeRole* spouse = practiceSpouseRole(player);
    if (!spouse || practiceSpouseHere(player)) return std::int64_t(Date::now().toSeconds());
    std::int64_t seen = spouse->data<MarriageBook>().seen;
    return seen ? seen : std::int64_t(Date::now().toSeconds());
}

void part(PracticePlayer& player) {
    // Copied first, because setSpouse() empties the name that the last message needs.
    std::string name = player.role.baseAttrString[RoleProp::marryRoleName];
    setSpouse(player, "0", "");
    changeRing(player, config().divorceRingItemId);
    // Drops every open countdown, so neither a child nor a second parting follows from the
    // marriage that has ended.
    player.data<Courtship>() = {};
    practiceBeginCouple(player); // he sees what rests now
    player.send(GCDivorceMarryEchoNotify{DivorceEcho::Parted, name});
}
// Who is away hears of it when he comes back.
void partBoth(PracticePlayer& player) {
    // Looked up before part(), which wipes the id it is found by. A spouse who is away keeps the
    // old id until ZK_ON_ENTER sees that it is no longer returned.
    PracticePlayer* spouse = practiceSpouseHere(player);
    part(player);
    if (spouse) part(*spouse);
}

} // namespace

ZK_ANSWER(CGGetMarryPlayerLastTimeReq) { player.send(GCGetMarryPlayerLastTimeRsp{lastSeen(player)}); }

ZK_ANSWER(CGDivorceMarryReq) {
    PlayerId id = practiceSpouse(player);
    if (id.empty()) return player.error(NotMarried);
    if (request.operate == DivorceKind::OneSided) {
        bool isLeftAlone = std::int64_t(Date::now().toSeconds()) - lastSeen(player) >= AloneAfter;
        // After 259200 seconds of absence the first test is false and pay() isn't called, so
        // parting is free.
        if (!isLeftAlone && !player.pay(RoleProp::bindGold, DivorcePrice)) return player.error(TooLittleGold);
        return partBoth(player);
    }
    PracticePlayer* spouse = practiceSpouseHere(player);
    if (!spouse && !practicePersonNumber(id)) return player.error(OtherIsAway);
    // The spouse has asked already, so asking back counts as a yes.
    if (player.data<Courtship>().isAskedToPart) return partBoth(player); // both want it
    if (!spouse) {
        // Asking again before the time is up starts the countdown anew.
        player.data<Courtship>().partsIn = AnswersAfter;
    } else {
        spouse->data<Courtship>().isAskedToPart = true;
        spouse->send(GCDivorceMarryNotify{player.role.roleName});
    }
    player.send(GCDivorceMarryEchoNotify{DivorceEcho::Asked, player.role.baseAttrString[RoleProp::marryRoleName]});
}

ZK_ANSWER(CGDivorceMarryEchoReq) {
    PracticePlayer* spouse = practiceSpouseHere(player);
    // Reading clears the question, so a second answer does nothing.
    if (!std::exchange(player.data<Courtship>().isAskedToPart, false)) return; // they have parted meanwhile
    if (!spouse) return player.error(OtherIsAway);
    if (request.echo == 1) partBoth(player);
    else spouse->send(GCDivorceMarryEchoNotify{DivorceEcho::Refused, player.role.roleName});
}

// ---- the day's weddings

ZK_ANSWER(CGGetMarryRecordReq) {
    player.send(GCGetMarryRecordRsp{weddingsOf(player.server), player.data<MarriageBook>().rewards});
}
ZK_ANSWER(CGGetMarryActivityRewardReq) {
    // A reference, so the count sent below is the one after the deduction. The answer goes out
    // even when there was nothing to collect.
    int& rewards = player.data<MarriageBook>().rewards;
    if (rewards > 0) {
        --rewards;
        practiceGive(player, rowOrNone<MarryOtherConfig>().rewardTop100);
    }
    player.send(GCGetMarryActivityRewardRsp{rewards});
}

// ---- time

ZK_NEW_ROLE {
    if (ringOf(player)) return;
    player.data<MarriageBook>().hasRing = true;
    ItemRecord& ring = player.items[GameDef::BAGTYPE_EQUIP][RingSlot];
    ring = {.itemId = config().loveRingItemId,
            .sId = player.server.newSerial(),
            .bagType = GameDef::BAGTYPE_EQUIP,
            .pos = RingSlot,
            .count = 1,
            .equipLevel = 1};
}

// A countdown at 0 is idle; one set to 3 becomes 2, 1, 0 and acts on reaching 0. The order
// matters: a wedding held in this tick sets expectsIn to 3, and the line further down takes it to
// 2 in the same second.
ZK_ON_SECOND {
    Courtship& own = player.data<Courtship>();
    if (!own.proposer.empty() && --own.lasts <= 0)
        answerProposer(player, std::exchange(own.proposer, {}), ProposalEcho::Refused);
    if (own.answersIn && --own.answersIn == 0) {
        const Price& cost = rowOrNone<MarryTypeConfig>(own.personsType).costMoney;
        // Checked once more, since he may have married, taken off his ring or lost the money while
        // the answer was pending.
        if (int error = refusal(player, own.person)) player.error(error);
        else if (!player.pay(cost.currency, cost.amount)) player.error(TooLittleGold);
        else {
            player.send(
                GCProposeMarriageEchoNotify{ProposalEcho::Accepted, practiceRole(player.server, own.person).roleName});
            // wed() gets the id as a reference into own, so nothing it calls may reset this
            // Courtship before it is done.
            wed(player, own.person, own.personsType);
        }
    }
    if (own.expectsIn && --own.expectsIn == 0 && !practiceSpouse(player).empty()) practiceExpectChild(player);
    if (own.partsIn && --own.partsIn == 0 && !practiceSpouse(player).empty()) partBoth(player);
    if (!player.data<MarriageBook>().wasAsked) beAsked(player);
    if (PracticeRole* spouse = practiceSpouseRole(player)) // who may have taken another name
        if (spouse->role.roleName != player.role.baseAttrString[RoleProp::marryRoleName])
            setSpouse(player, spouse->role.playerId, spouse->role.roleName);
    // Whoever has become old enough gets what a first proposal takes.
    constexpr ItemId Bouquet = 0x20E19003;
    bool isOldEnough = player.role.level >= config().limitLevel && player.isBeginner;
    if (!isOldEnough || std::exchange(player.data<MarriageBook>().hasRing, true)) return;
    for (ItemId gift : {config().loveRingItemId, Bouquet}) player.giveItem(gift, 1);
    player.addProp(RoleProp::bindGold, rowOrNone<MarryTypeConfig>(Plain).costMoney.amount);
}

// Taking the Courtship out ends all his countdowns, so an answer still due from a person of the
// game is lost. Whoever waits for his word on a wedding or a divorce is told that he is away.
ZK_ON_LEAVE {
    player.data<MarriageBook>().seen = std::int64_t(Date::now().toSeconds());
    Courtship own = std::exchange(player.data<Courtship>(), {});
    if (PracticePlayer* proposer = own.proposer.empty() ? nullptr : player.server.player(own.proposer))
        proposer->error(OtherIsAway);
    if (PracticePlayer* spouse = own.isAskedToPart ? practiceSpouseHere(player) : nullptr) spouse->error(OtherIsAway);
}

// His spouse may have left him while he was away.
ZK_ON_ENTER {
    PracticeRole* spouse = practiceSpouseRole(player);
    if (spouse && practiceSpouse(*spouse) != player.role.playerId) part(player);
    if (!practiceSpouse(player).empty()) practiceExpectChild(player);
    player.send(GCGetMarryActivityRewardRsp{player.data<MarriageBook>().rewards});
}

} // namespace zk
