/*
 * Keeps which frame a player wears around his portrait, with the attributes it gives. Frames 1 and
 * 2 are there for everybody, and one more is lent for thirty days from the first time his frames
 * are listed. The tick ends the loan and takes that frame off.
 */
#include "tables/Head.h"

#include "base/Clock.h"
#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/Player.h"

// Portraits and their frames.
namespace zk {
namespace {

enum : int { HeadId = 118, HeadName = 119 };

constexpr int Lent = 4, LentFor = 30 * 86400; // a frame, and the seconds that it tells

// What a frame gives is his while he uses it.
struct FrameBonus {
    int frame = 0;
    // 0 means that the loan has not begun.
    std::int64_t lentUntil = 0; // -1 once that is over
    ZK_FIELDS(frame, lentUntil)
};
const std::vector<ItemAttr>& bonusOf(int frame) { return rowOrNone<HeadConfig>(frame).prop; }

std::map<int, HeadRecord> framesOf(PracticePlayer& player) {
    std::int64_t& end = player.data<FrameBonus>().lentUntil;
    // Asking for the list starts the loan, so this is more than a lookup.
    if (!end) end = std::int64_t(the<Clock>().now()) + LentFor;
    std::map<int, HeadRecord> all{{1, {}}, {2, {}}};
    if (end > 0) all[Lent] = {end};
    return all;
}

void use(PracticePlayer& player, int frame) {
    // The old frame is needed to take its bonus back as the new one is added.
    int before = std::exchange(player.data<FrameBonus>().frame, frame);
    practiceChangeAttributes(player, bonusOf(before), bonusOf(frame));
    player.setProp(HeadId, frame);
}

} // namespace

ZK_ANSWER(CGHeadDataReq) { player.send(GCHeadDataRsp{framesOf(player)}); }

ZK_ANSWER(CGModifyUseHeadReq) {
    // Frame 0 takes it off and needs no ownership.
    if (request.headId != 0 && !framesOf(player).contains(request.headId)) return;
    use(player, request.headId);
    player.send(GCModifyUseHeadRsp{});
}

ZK_ON_SECOND {
    FrameBonus& own = player.data<FrameBonus>();
    if (own.lentUntil <= 0 || double(own.lentUntil) > the<Clock>().now()) return;
    own.lentUntil = -1;
    if (own.frame == Lent) use(player, 0);
    player.send(GCHeadDataRsp{framesOf(player)});
}

ZK_ANSWER(CGModifyHeadNameReq) {
    player.role.baseAttrString[HeadName] = request.headName;
    player.send(GCPlayerDataUpdata{.baseAttrString = {{HeadName, request.headName}}});
}

} // namespace zk
