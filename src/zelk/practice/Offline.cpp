#include "base/Clock.h"
#include "base/Instance.h"
#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/GameDef.h"
#include "protocol/Hangup.h"
#include "protocol/ObjType.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "tables/Main.h"
#include "tables/Vip.h"

#include <algorithm>

// What a player's character does while he is away.
namespace zk {
namespace {

constexpr int OfflineReason = 30;
constexpr std::int64_t ShortestAbsence = 600, KilledAfter = 5400; // seconds
constexpr int SoulFunction = 419, SoulExp = 100;                  // that a minute brings for it

struct Offline {
    std::int64_t left = 0;  // seconds that he has for it
    std::int64_t since = 0; // when he went; 0 while he is there
    std::int64_t away = 0;  // seconds for which he hasn't been paid yet
    ZK_FIELDS(left, since, away)
};

std::int64_t now() { return std::int64_t(the<Clock>().now()); }

// Seconds of each absence for which he needs none of his time, by his VIP level.
std::int64_t freeTime(PracticePlayer& player) {
    const auto& grants = rowOrNone<VipConfig>(player.prop(RoleProp::vipLevel)).prerogation;
    auto hours = grants.find(int(VipPrerogationType::OfflineExtraHours));
    return hours == grants.end() ? 0 : hours->second * 3600;
}

void tellTime(PracticePlayer& player) {
    GCOffLineDataNotify notify;
    notify.intParam.offLineTime = player.data<Offline>().left + freeTime(player);
    player.send(notify);
}

template <int Hours> void addHours(PracticePlayer& player, int count) {
    player.data<Offline>().left += std::int64_t(Hours) * 3600 * count;
    tellTime(player);
}
const PracticeItem cards[] = {
    {0x20710004, addHours<5>}, {0x2071000D, addHours<2>}, {0x2071000E, addHours<5>}, {0x2071000F, addHours<10>}};

// Whether he lets his character do something by itself, by the number of the setting.
bool lets(PracticePlayer& player, int setting, bool isUsual) {
    const auto& states = player.data<GCHangupSettingRsp>().states;
    auto set = states.find(setting);
    return set == states.end() ? isUsual : set->second != 0;
}

// Equipment that he comes across. He leaves or devours what his settings say, and keeps the rest.
void findPieces(PracticePlayer& player, std::int64_t away, GCGetNewOffLineRewardRsp& answer) {
    constexpr int White = 2, Devours = 9; // settings; the other qualities follow the white one
    constexpr struct {
        int every, level; // seconds from one to the next
        bool isFood;
    } Kinds[] = {{1800, 1, true}, {2700, 10, true}, {5400, 30, false}}; // by quality
    constexpr int Slots[] = {GameDef::WEAPON, GameDef::CLOTHES};
    for (int quality = 1; quality <= int(std::size(Kinds)); ++quality) {
        const auto& kind = Kinds[quality - 1];
        int found = lets(player, White + quality - 1, quality > 1) ? int(away / kind.every) : 0;
        int eaten = kind.isFood && lets(player, Devours, false) ? found : 0;
        answer.equipNum.push_back(found);
        answer.equipCostNum.push_back(eaten);
        for (int i = eaten; i < found; ++i)
            player.giveItem(ObjType::equip(Slots[i % 2], player.role.career, quality, kind.level), 1, 1, OfflineReason);
    }
}

} // namespace

// The hero to try the game with has been away for a while; who has just made a role hasn't.
ZK_BEGINNER { player.data<Offline>() = {.left = 7 * 3600}; }
ZK_NEW_ROLE {
    player.data<Offline>() = {.left = 7 * 3600, .since = player.account == "practice" ? now() - 2 * 3600 - 1500 : 0};
}

ZK_HAS_PLAYED { player.data<Offline>().left = 12 * 3600; } // enough for the next night, too

// He may ask for his pay much later.
ZK_ON_ENTER {
    auto& offline = player.data<Offline>();
    if (std::int64_t since = std::exchange(offline.since, 0)) offline.away += now() - since;
    tellTime(player);
}

ZK_ON_LEAVE { player.data<Offline>().since = now(); }

ZK_ANSWER(CGGetNewOffLineRewardReq) {
    auto& offline = player.data<Offline>();
    GCGetNewOffLineRewardRsp answer{.oldLevel = player.role.level};
    std::int64_t free = freeTime(player), away = std::min(std::exchange(offline.away, 0), offline.left + free);
    if (away >= ShortestAbsence) {
        offline.left -= std::max<std::int64_t>(0, away - free);
        tellTime(player);
        answer.offLineCostTime = away;
        if (away > KilledAfter) answer.killPlayerName = "夜行人", answer.killPlayerTime = KilledAfter;
        answer.addExp = away / 60 * PracticeOfflineExp;
        if (const FuncConfig* soul = require<FuncConfig>().find(SoulFunction); soul && player.role.level >= soul->limit)
            answer.addSoulExp = away / 60 * SoulExp;
        findPieces(player, away, answer);
        practiceGainExp(player, answer.addExp, OfflineReason);
    }
    answer.offLineTime = offline.left + free;
    player.send(answer); // tells how far his soul can rise with this:
    if (answer.addSoulExp) player.addProp(RoleProp::soulExp, answer.addSoulExp);
}

} // namespace zk
