/*
 * Keeps each player's artifacts in the very message that is sent to him, GCGetArtifactsDataRsp,
 * which serves as the stored state too. findClaimable works out anew which artifacts he could
 * claim, and a claim moves one from that list to the owned ones and adds its attributes. The worn
 * artifact lends its skill's attributes until another takes its place, while those from claiming
 * and from filled stars stay. Online days are counted apart and copied into the message before it
 * is sent.
 */
#include "tables/Artifacts.h"

#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/World.h"
#include "protocol/RoleProp.h"
#include "tables/Main.h"
#include "tables/Skill.h"

#include <algorithm>

// Artifacts: players claim those whose condition they have met, wear one, and fill its stars.
namespace zk {
namespace {

enum Error : int { TooLittleMaterial = 5, NotUsable = 8 };
constexpr int Function = 82;
constexpr ItemId Jade = 0x20E17002;

struct DaysOnline {
    std::string last{};
    int days = 0;
    ZK_FIELDS(last, days)

    bool countToday() { // false when it has been counted
        // Adds one at most for each new day that practiceNewDay reports, so it may be called every
        // second.
        bool isNew = practiceNewDay(last);
        days += isNew;
        return isNew;
    }
};

// Kinds that are not listed are never met; ByTutorial holds as soon as the level opens the
// function.
bool isMet(PracticePlayer& player, const ArtifactsConfig::Condition& condition) {
    switch (condition.kind) {
    case ArtifactsConfig::ByTutorial: return true;
    case ArtifactsConfig::ByVipLevel: return player.prop(RoleProp::vipLevel) >= condition.value;
    case ArtifactsConfig::ByFirstRecharge: return practiceHasRecharged(player);
    case ArtifactsConfig::ByDaysOnline: return player.data<DaysOnline>().days >= condition.value;
    default: return false;
    }
}

// Whether there are others to claim than before.
bool findClaimable(PracticePlayer& player) {
    auto& own = player.data<GCGetArtifactsDataRsp>();
    // Without a row for the function no level is asked for.
    const FuncConfig* function = require<FuncConfig>().find(Function);
    std::vector<int> claimable;
    if (!function || player.role.level >= function->limit)
        for (const auto& [id, row] : require<ArtifactsConfig>())
            if (!own.ownArtiMap.contains(int(id.number)) && isMet(player, row.openCond))
                claimable.push_back(int(id.number));
    // Compares the old list with the new while storing it, so a list that has become shorter
    // counts as a change too.
    return std::exchange(own.noOwnArtis, claimable) != claimable;
}

// The worn one lends its skill.
void lendSkill(PracticePlayer& player, int artifact, int sign) {
    // With sign 1 the attributes are added and with -1 taken back: 50 at skill level 3 gives +150,
    // then -150. Artifact 0 has no skill to lend.
    const ArtifactsConfig* row = require<ArtifactsConfig>().find(artifact);
    if (const SkillConfig* skill = row ? require<SkillConfig>().find(row->skill.id) : nullptr)
        practiceGainAttributes(player, skill->attr, sign * row->skill.level);
}

} // namespace

// Starting with 7 days meets at once all conditions that ask for that many or fewer.
ZK_NEW_ROLE {
    player.data<GCGetArtifactsDataRsp>() = {.ownArtiMap = {{1, {1, 3}}}, .curArtifactsId = 1};
    player.data<DaysOnline>().days = 7;
    player.addProp(RoleProp::nimbus, 900);
    player.addItem(Jade, 6);
}

static void tellAll(PracticePlayer& player) {
    findClaimable(player);
    auto& own = player.data<GCGetArtifactsDataRsp>();
    own.onlineDays = player.data<DaysOnline>().days;
    player.send(own);
}

ZK_ON_ENTER {
    player.data<DaysOnline>().countToday();
    tellAll(player);
}

// A new day changes the day count, so everything is sent; otherwise he hears just of a changed
// list.
ZK_ON_SECOND {
    if (player.data<DaysOnline>().countToday()) tellAll(player);
    else if (findClaimable(player)) player.send(GCOpenArtiDataNotify{player.data<GCGetArtifactsDataRsp>().noOwnArtis});
}

ZK_ANSWER(CGGetArtifactsReq) {
    // Brings the list up to date first, so the claim is judged by what he has met now.
    findClaimable(player);
    auto& own = player.data<GCGetArtifactsDataRsp>();
    const ArtifactsConfig* row = require<ArtifactsConfig>().find(request.id);
    // The erase is both test and removal: it returns 0 when the artifact cannot be claimed. Taking
    // it off here also keeps the next tick from seeing a change.
    if (!row || !std::erase(own.noOwnArtis, request.id)) return player.error(NotUsable);
    own.ownArtiMap[request.id] = {};
    practiceGainAttributes(player, row->prop);
    player.send(GCGetArtifactsRsp{request.id});
}

ZK_ANSWER(CGDressArtiReq) {
    auto& own = player.data<GCGetArtifactsDataRsp>();
    // Id 0 passes and takes the worn one off.
    if (request.id && !own.ownArtiMap.contains(request.id)) return player.error(NotUsable);
    // The old skill goes before the new one comes, so wearing the same artifact again changes
    // nothing in sum.
    lendSkill(player, std::exchange(own.curArtifactsId, request.id), -1);
    lendSkill(player, request.id, 1);
    player.send(GCDressArtiRsp{request.id});
}

ZK_ANSWER(CGInjectNimbusReq) {
    auto& artifacts = player.data<GCGetArtifactsDataRsp>().ownArtiMap;
    auto own = artifacts.find(request.id);
    const ArtifactsConfig* row = require<ArtifactsConfig>().find(request.id);
    // Empty when the table lacks the artifact, when he does not own it or when no star follows;
    // cost is then null and all these cases end in one refusal.
    auto next = row && own != artifacts.end() ? row->next(own->second) : std::nullopt;
    const auto* cost = next ? ArtifactsConfig::at(row->lingCost, next->step, next->star) : nullptr;
    if (!cost) return player.error(NotUsable);
    // Each star costs either an item or nimbus. It is paid before the roll, so a failed try is
    // paid for too.
    bool isPaid =
        cost->itemId ? player.takeItem(cost->itemId, int(cost->count)) : player.pay(RoleProp::nimbus, cost->nimbus);
    if (!isPaid) return player.error(TooLittleMaterial);
    const int* rate = ArtifactsConfig::at(row->lingProb, next->step, next->star);
    // A rate of 30 succeeds on 1 to 30 of 100; without a rate the star is never filled.
    bool isFilled = rate && randomInt(1, 100) <= *rate;
    if (isFilled) {
        own->second = *next;
        if (const ItemAttr* gain = ArtifactsConfig::at(row->lingProp, next->step, next->star))
            practiceGainAttributes(player, {*gain});
    }
    player.send(GCInjectNimbusRsp{isFilled, request.id, own->second.step, own->second.star});
}

// Claims everything that can be claimed. It walks over a copy because each answer rewrites the
// list itself.
ZK_HAS_PLAYED {
    findClaimable(player);
    for (int id : std::vector(player.data<GCGetArtifactsDataRsp>().noOwnArtis)) answerCGGetArtifactsReq(player, {id});
}

} // namespace zk
