/*
 * Runs the practice game in memory: it finds the answer to each request, calls the features'
 * hooks, keeps bags and money, and stores accounts in a file. Answers, hooks and item uses
 * register themselves before main, in tables that all servers share. A frame enters by receive,
 * its handler changes the player and queues replies in out, and takeDue hands them to the
 * connection. A role needs practiceBegin before practiceEnter; from then on update gives it a tick
 * a second, until leave copies it back into its account. Players refer to their server and must be
 * gone before it is.
 */
#include "practice/PracticeServer.h"

#include "base/Clock.h"
#include "base/Instance.h"
#include "base/Log.h"
#include "base/Numbers.h"
#include "base/Resources.h"
#include "practice/Activities.h"
#include "practice/World.h"
#include "protocol/GameDef.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"

#include <algorithm>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <sys/file.h>
#include <unistd.h>

namespace zk {
namespace {

constexpr int BagType = 1; // where new items lie
constexpr int LargestPile = 999;
constexpr int MostRemembered = 2000; // requests
constexpr std::int64_t ServerId = 1, FirstRole = 100000;
constexpr int SaveEvery = 10; // seconds

// What the file of a server holds.
struct Accounts {
    std::map<std::string, std::vector<PracticeRole>> accounts{};
    PracticeRole common{};
    ZK_FIELDS(accounts, common)
};

struct Answer {
    std::string_view name;
    std::function<bool(PracticePlayer&, ByteView)> answer;
};
std::unordered_map<std::uint32_t, Answer>& answers() {
    // Made at the first call, because the static entries of other source files register in no
    // fixed order and may come before a global map of this file exists.
    static std::unordered_map<std::uint32_t, Answer> all;
    return all;
}
struct Hook {
    void (*call)(PracticePlayer&);
    std::string feature;
};
std::vector<Hook>& hooks(PracticeHook::When when) {
    // One list for each value of PracticeHook::When; another value needs a larger array.
    static std::vector<Hook> all[6];
    return all[when];
}
void run(PracticeHook::When when, PracticePlayer& player) {
    for (const Hook& hook : hooks(when)) hook.call(player);
}

// The top four bits tell: 0x10000001 is equipment, 0x20710004 is not.
bool isEquip(ItemId itemId) { return itemId >> 28 == 1; } // lies alone

} // namespace

PracticeAnswer::PracticeAnswer(std::string_view name, std::function<bool(PracticePlayer&, ByteView)> answer) {
    // The key is the hash that a frame begins with. A second answer for the same name replaces the
    // first.
    answers()[nameHash(name)] = {name, std::move(answer)};
}
PracticeHook::PracticeHook(When when, void (*call)(PracticePlayer&), const char* file) {
    std::vector<Hook>& all = hooks(when);
    std::string feature = std::filesystem::path(file).stem().string();
    // The feature is the file's name without folder and ending, so Player.cpp becomes "Player".
    // Inserting behind equal names keeps the list sorted at every moment, whatever the order of
    // registration.
    all.insert(std::ranges::upper_bound(all, feature, {}, &Hook::feature), {call, feature});
}

static std::unordered_map<ItemId, PracticeItem::Use>& itemUses() {
    static std::unordered_map<ItemId, PracticeItem::Use> all;
    return all;
}
PracticeItem::PracticeItem(ItemId itemId, Use use) { itemUses()[itemId] = use; }
PracticeItem::Use PracticeItem::of(ItemId itemId) {
    auto found = itemUses().find(itemId);
    return found == itemUses().end() ? nullptr : found->second;
}

// Gives a role the start of those features that aren't in its begun list yet. A role played before
// also passes through here, and so gets what a feature added later would have given it; what is
// meant for new roles alone hangs on isNew, which is cleared at once.
void practiceBegin(PracticePlayer& player) {
    const auto& only = player.server.startsWith;
    bool isNew = std::exchange(player.isNew, false), isGrown = isNew && !player.isBeginner;
    bool hasPlayed = isGrown && !only;
    for (const auto& [call, feature] : hooks(player.isBeginner ? PracticeHook::Beginner : PracticeHook::NewRole)) {
        if ((only && !only->contains(feature)) || std::ranges::count(player.begun, feature)) continue;
        // begun is stored with the role, so this entry keeps the feature from giving its things
        // again at the next login.
        player.begun.push_back(feature);
        call(player);
    }
    // After all features have given their things, since these hooks build on them. The fill of hp
    // and mp below comes later still, when the maxima have their final values.
    if (hasPlayed) run(PracticeHook::HasPlayed, player);
    if (isNew) practiceCountShares(player);
    for (auto [left, most] : {std::pair{RoleProp::hp, RoleProp::maxHp}, {RoleProp::mp, RoleProp::maxMp}})
        if (hasPlayed) player.battle[left] = player.battle[most];
    // Who is given only some features stands for somebody with all that is usual.
    if (isGrown && only) player.role.power = practiceUsualPower(player.role.level);
    // Comes last, so that what a test sets here isn't overwritten by a feature.
    if (isNew && player.server.onNewRole) player.server.onNewRole(player);
    player.out.clear(); // it is asked for with the rest
}

void practiceEnter(PracticePlayer& player) {
    // Set before the hooks run, for server.player finds only those who are in the game.
    player.inGame = true;
    run(PracticeHook::Enter, player);
}

// ---- a player

void PracticeRole::write() {
    // Goes through a copy, so that a struct added to _own meanwhile can't upset the loop. Structs
    // without ZK_FIELDS have no write function and are passed over.
    for (const auto& [type, own] : std::unordered_map(_own))
        if (own.write) own.write(*this);
}

void PracticePlayer::leave() {
    // The destructor calls this too, so a second call must do nothing. Whoever never entered is
    // not kept either.
    if (!std::exchange(inGame, false)) return;
    // Before keep, so that what these hooks change is stored as well.
    run(PracticeHook::Leave, *this);
    server.keep(*this);
}

std::vector<Bytes> PracticePlayer::takeDue() {
    // Frames still waiting close this short way even when delay is back at 0, or new ones would
    // overtake them.
    if (_late.empty() && server.delay <= 0) return std::exchange(out, {});
    double now = the<Clock>().running();
    for (Bytes& frame : std::exchange(out, {})) _late.push_back({now + server.delay, std::move(frame)});
    std::vector<Bytes> due;
    // Stops at the first that isn't due. A frame due at 12 holds back a later one due at 11, which
    // keeps the order of sending.
    for (; !_late.empty() && _late.front().due <= now; _late.pop_front()) due.push_back(std::move(_late.front().frame));
    return due;
}

// Gives nothing for an empty place. The pointer is good until the item is erased, as changeItem
// does at a count of 0.
ItemRecord* PracticePlayer::itemAt(int bagType, int pos) {
    auto& place = items[bagType];
    auto found = place.find(pos);
    return found == place.end() ? nullptr : &found->second;
}

int PracticePlayer::itemCount(ItemId itemId) const {
    int count = 0;
    // Looked up with find, since the index operator would create a bag and can't be used in a
    // const method.
    if (auto bag = items.find(BagType); bag != items.end())
        for (const auto& [pos, item] : bag->second)
            if (item.itemId == itemId) count += item.count;
    return count;
}

void PracticePlayer::changeItem(ItemRecord& item, int count, int reason) {
    item.count = count;
    // Copied before the erase, which destroys the record that item refers to. Callers must not
    // touch their reference after a count of 0 or less; the client is told that count.
    ItemRecord told = item;
    if (count <= 0) items[item.bagType].erase(item.pos);
    send(GCItemChangeNotify{{told}, reason});
}

ItemRecord* PracticePlayer::addItem(ItemId itemId, int count, int bind, int reason) {
    if (count < 1) return nullptr;
    // 2500 become two piles of 999 and a rest of 502. When the bag fills up on the way, the piles
    // already placed stay there, though the result is null.
    for (; count > LargestPile && !isEquip(itemId); count -= LargestPile)
        if (!addItem(itemId, LargestPile, bind, reason)) return nullptr;
    auto& bag = items[BagType];
    // Only a pile that can hold the whole amount is added to: 500 don't go onto 600, but get a
    // cell of their own.
    if (!isEquip(itemId))
        for (auto& [pos, item] : bag)
            if (item.itemId == itemId && item.bind == bind && !item.level && item.count + count <= LargestPile) {
                changeItem(item, item.count + count, reason);
                return &item;
            }
    constexpr int CellNum = 126;
    int pos = 1;
    while (bag.contains(pos)) ++pos;
    // Cells count from 1 and the lowest free one is taken. There are at least 25, however low the
    // property is; the check comes before bag[pos], which would create the item.
    if (pos > std::max<std::int64_t>(25, prop(CellNum))) return nullptr;
    ItemRecord& item = bag[pos];
    item.itemId = itemId;
    item.sId = server.newSerial();
    item.bagType = BagType;
    item.pos = pos;
    item.bind = bind;
    if (ObjType::isRing(itemId)) item.equipLevel = 1;
    constexpr std::int64_t Week = 7 * 86400; // that a guardian serves
    if (isEquip(itemId) && ObjType::slotOf(itemId) == GameDef::SHOUHU)
        item.vanishTime = std::int64_t(the<Clock>().now()) + Week;
    constexpr int Fine = 3, MostStars = 3; // recipes ask for pieces with one, two and three
    // Going by the serial spreads the numbers evenly: 1001 gives 3, 1002 gives 1, 1003 gives 2.
    if (isEquip(itemId) && ObjType::qualityOf(itemId) >= Fine)
        item.extraAttrList = practiceBestAttributes(itemId, 1 + int(item.sId % MostStars));
    // Only now, when the record is complete, because this sends it to the client.
    changeItem(item, count, reason);
    return &item;
}

void PracticePlayer::giveItem(ItemId itemId, int count, int bind, int reason) {
    constexpr int BagFull = 4;
    if (ObjType::isRubble(itemId)) return practiceGainRune(*this, itemId, count); // which have a bag of their own
    // Hands addItem one pile at a time, so that it is known exactly what found no place. Of 2500
    // with a single free cell and no pile to add to, 999 go in and 1501 are owed.
    while (count > 0) {
        int pile = isEquip(itemId) ? 1 : std::min(count, LargestPile);
        if (!addItem(itemId, pile, bind, reason)) break;
        count -= pile;
    }
    if (count <= 0) return;
    // An owed piece with attributes of its own is never added to, nor are bound and unbound ones
    // mixed.
    auto same = std::ranges::find_if(
        owed, [&](auto& one) { return one.itemId == itemId && one.bind == bind && one.extraAttrList.empty(); });
    if (same == owed.end()) owed.push_back({.itemId = itemId, .count = count, .bind = bind});
    else same->count = addClamped(same->count, count);
    error(BagFull);
}

bool PracticePlayer::takeItem(ItemId itemId, int count, int reason) {
    // The whole bag is counted first, so that a request for too many leaves it untouched.
    if (count < 0 || itemCount(itemId) < count) return false;
    // The loop walks a copy because changeItem erases used up piles from the real bag. Lower cells
    // are emptied first, bound or not: 40 out of piles of 30 and 50 take the first whole and 10 of
    // the second.
    std::map<int, ItemRecord> bag = items[BagType];
    for (auto& [pos, item] : bag) {
        if (item.itemId != itemId || count <= 0) continue;
        int taken = std::min(count, item.count);
        changeItem(items[BagType][pos], item.count - taken, reason);
        count -= taken;
    }
    return true;
}

std::int64_t PracticePlayer::prop(int key) const {
    constexpr int Level = 101, Power = 104, BattleMost = 100;
    if (key == Level) return role.level;
    if (key == Power) return role.power;
    // Level and power are fields of the role; other keys below 100 lie in battle, and those from
    // 100 on in baseAttr. setProp must divide them in the same way. A key without a value reads as
    // 0.
    const PropMap& values = key < BattleMost ? battle : role.baseAttr;
    auto found = values.find(key);
    return found == values.end() ? 0 : found->second;
}

void PracticePlayer::setProp(int key, std::int64_t value, int reason) {
    constexpr int Level = 101, Power = 104, BattleMost = 100;
    if (key == Level) role.level = int(value);
    else if (key == Power) role.power = value;
    else (key < BattleMost ? battle : role.baseAttr)[key] = value;
    // A value that fits into 32 bits travels in baseAttr, a larger one such as 3000000000 in
    // baseAttrI64.
    GCPlayerDataUpdata told;
    (value == std::int32_t(value) ? told.baseAttr : told.baseAttrI64)[key] = value;
    told.reason = reason;
    send(told);
}

bool PracticePlayer::pay(int currency, std::int64_t amount) {
    constexpr int Tael = 105, BindTael = 106, Gold = 107, BindGold = 108;
    int other = currency == BindGold ? Gold : currency == BindTael ? Tael : 0; // takes the place of what is missing
    std::int64_t held = prop(currency);
    // Both purses are checked before either is touched, and their sum is clamped so that it can't
    // overflow.
    if (amount < 0 || addClamped(held, other ? prop(other) : 0) < amount) return false;
    if (std::int64_t part = std::min(held, amount)) addProp(currency, -part);
    // held - amount is negative here. With 30 bound gold and 100 gold, a price of 50 takes 30
    // bound and then 20 gold.
    if (held < amount) addProp(other, held - amount);
    // Gold that stood in for bound gold counts as gold spent: in that case Spent gets 20 and
    // SpentBound 30.
    std::int64_t gold = currency == Gold ? amount : other == Gold ? std::max<std::int64_t>(0, amount - held) : 0;
    if (gold > 0) practiceDid(*this, Deed::Spent, gold);
    if (currency == BindGold && amount > gold) practiceDid(*this, Deed::SpentBound, amount - gold);
    return true;
}

// ---- the server

PracticeServer::PracticeServer() = default;
PracticeServer::~PracticeServer() {
    save();
    if (_lock < 0) return;
    // Removed while the lock is still held; after the close it could be the file that another
    // server has just locked. Without a lock the file is somebody else's and stays.
    std::filesystem::remove(_file + ".lock");
    close(_lock);
}

std::shared_ptr<PracticePlayer> PracticeServer::connect() {
    if (refuses) return nullptr;
    auto player = std::make_shared<PracticePlayer>(*this);
    // Those who have gone are cleared away only here, so other loops over _players must lock each
    // entry and test it.
    std::erase_if(_players, [](const auto& other) { return other.expired(); });
    _players.push_back(player);
    return player;
}

bool PracticeServer::isNameTaken(std::string_view roleName) const {
    for (const auto& [account, roles] : _accounts)
        for (const PracticeRole& own : roles)
            if (own.role.roleName == roleName) return true;
    return false;
}

// A player's id tells the server that he is on.
PlayerId PracticeServer::newPlayerId() {
    std::size_t roles = 0;
    for (const auto& [account, own] : _accounts) roles += own.size();
    // The server stands above the low 32 bits, the role in them: the first role gets 4294967296 +
    // 100001 = 4295067297. As the number comes from the count of stored roles, one must be stored
    // before the next id is asked for, and none removed.
    return std::to_string(ServerId << 32 | (FirstRole + std::int64_t(roles) + 1));
}

void PracticeServer::keep(PracticePlayer& player) {
    // Brings kept up to date before the copy below takes it along.
    player.write();
    for (PracticeRole& own : rolesOf(player.account))
        if (own.role.playerId == player.role.playerId) {
            // Copies only the PracticeRole part. The feature structs are held by shared pointers,
            // so the stored role and the player go on using the same ones, while role, items and
            // battle are separate until the next keep.
            own = player;
            practiceKeepPlace(player, own.role); // the server may end before he leaves
        }
}

void PracticeServer::keepIn(const std::string& file) {
    _file = file;
    std::error_code fault; // then it can't be written either, which is told
    std::filesystem::create_directories(std::filesystem::path(file).parent_path(), fault);
    _lock = open((file + ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    // Doesn't wait for the lock. The system drops it when the process ends, even by a crash, so a
    // lock file left behind blocks nobody.
    if (_lock >= 0 && flock(_lock, LOCK_EX | LOCK_NB) != 0) {
        WRITE_ERROR("another server keeps the accounts in " + file + "; what is played here is not kept", "practice");
        close(std::exchange(_lock, -1));
        // An empty _file turns save off. The accounts are still read below, so one can play with
        // them.
        _file.clear();
    }
    std::optional<std::string> content = readFile(file);
    if (!content) return;
    Accounts kept;
    if (!decode({reinterpret_cast<const std::uint8_t*>(content->data()), content->size()}, kept)) {
        WRITE_ERROR(file + " holds no accounts, and is left alone", "practice");
        // Without this the next save would write over a file that couldn't be understood.
        _file.clear();
        return;
    }
    _accounts = std::move(kept.accounts);
    common = std::move(kept.common);
    // New serials must lie above all those in the kept containers: if 5200 is the highest, the
    // next item gets 5201.
    for (const auto& [account, roles] : _accounts)
        for (const PracticeRole& own : roles)
            for (const auto& [bagType, items] : own.items)
                for (const auto& [pos, item] : items) _lastSerial = std::max(_lastSerial, item.sId);
}

// Written beside its place first, so that the file is always whole.
void PracticeServer::save() {
    if (_file.empty()) return;
    // The stored roles of those in the game are behind what they have now, so they are brought up
    // to date first.
    for (const auto& other : _players)
        if (auto player = other.lock(); player && player->inGame) keep(*player);
    for (auto& [account, roles] : _accounts)
        for (PracticeRole& role : roles) role.write(); // who is away gets mail, and sells
    common.write();
    Bytes content;
    encode(Accounts{_accounts, common}, content);
    std::ofstream part(_file + ".part", std::ios::binary);
    // Flushed so that a full disk shows in the stream's state before the rename; after a failure
    // the old file stays in its place.
    part.write(reinterpret_cast<const char*>(content.data()), std::streamsize(content.size())).flush();
    std::error_code fault;
    if (part) std::filesystem::rename(_file + ".part", _file, fault);
    if (!part || fault) WRITE_ERROR(_file + " can't be written", "practice");
}

PracticePlayer* PracticeServer::player(const PlayerId& playerId) {
    // An empty id fits the first player in the game. The plain pointer doesn't keep him alive, so
    // it must not outlast his connection.
    for (const auto& other : _players)
        if (auto player = other.lock(); player && player->inGame)
            if (playerId.empty() || player->role.playerId == playerId) return player.get();
    return nullptr;
}

PracticeRole* PracticeServer::roleOf(const PlayerId& playerId) {
    // player would take an empty id for anybody.
    if (playerId.empty()) return nullptr;
    // Who is in the game comes before his stored role, as changes to that one would be lost at the
    // next keep.
    if (PracticePlayer* here = player(playerId)) return here;
    for (auto& [account, roles] : _accounts)
        for (PracticeRole& own : roles)
            if (own.role.playerId == playerId) return &own;
    return nullptr;
}

std::vector<std::string_view> PracticeServer::answered() {
    std::vector<std::string_view> names;
    for (const auto& [number, answer] : answers()) names.push_back(answer.name);
    return names;
}

// What a connection may ask before its player has entered with a role.
static bool isBeforeGame(std::string_view request) {
    constexpr std::string_view Login[] = {"CGInitReq", "CGGetRandomNameReq", "CGCreateRoleReq", "CGLoginReq",
                                          "CGHeartBeatReq"};
    return std::ranges::count(Login, request) > 0;
}

void PracticeServer::receive(PracticePlayer& player, ByteView frame) {
    std::uint64_t number = 0;
    if (!readNumber(frame, number)) return;
    auto found = answers().find(std::uint32_t(number));
    // Drops the older half at once, so that the list isn't shifted at each request: from 2000 it
    // goes down to 1000.
    if (received.size() >= MostRemembered) received.erase(received.begin(), received.begin() + MostRemembered / 2);
    if (found == answers().end()) {
        received.push_back("?");
        if (LOG_MSG > 0) WRITE_INFO("practice: no answer to " + std::to_string(number), "net");
        return;
    }
    received.emplace_back(found->second.name);
    // Ignored without an error, but already noted in received, as are requests to a silent server.
    if (!player.inGame && !isBeforeGame(found->second.name)) return;
    // False means only that the message couldn't be decoded; the connection goes on. A handler
    // that refuses a request still counts as an answer.
    if (!silent && !found->second.answer(player, frame))
        WRITE_ERROR("practice: " + std::string(found->second.name) + " can't be read", "net");
}

void PracticeServer::update(double passed) {
    _second += passed;
    if (_second < 1) return;
    // At most one tick a call. After 1.3 seconds 0.3 are carried over; after a pause of ten only 1
    // is, which makes one more tick and not nine.
    _second = std::min(_second - 1, 1.); // the rest counts, or its clocks would fall behind the client's
    if (++_secondsToSave % SaveEvery == 0) save();
    // Hooks may change _players, so a copy is walked, and the locked pointer keeps each player
    // alive until his hooks are done.
    for (const auto& other : std::vector(_players))
        if (auto player = other.lock(); player && player->inGame && !silent) run(PracticeHook::Second, *player);
}

} // namespace zk
