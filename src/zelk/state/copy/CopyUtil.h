#pragma once
#include "base/Callback.h"
#include "core/AlertMode.h"
#include "protocol/Copy.h"
#include "tables/Copy.h"

namespace zk {
struct ObjLayout;
}

// Questions about copies. A copy's id may also be that of one of its scenes.
namespace zk::CopyUtil {

// Whether the player may enter. When not he is told why, or asked whether he pays for it: then only the answer YES goes
// on. `count` entries are to be used, for a sweep of several.
bool checkEnterCondition(int copyId, int count = 1, Callback<void(AlertMode)> answer = {});
// Whether he can change into a scene now, and why not. Who is in a copy already has paid for it.
std::pair<bool, std::string> checkToScene(int copyId, int line = 0);
void checkLeaveScene(Callback<void()> leave); // called only when he may, after a question in a copy
bool checkHasLine(int sceneId);

bool isReady(int copyId);     // an entry is left for him, and he has the ticket
int getCopyTimes(int copyId); // entries left today, may be below 0; copies without a limit always have one
bool isNoCopyTimes(int copyId);
int getCopyBuyCount(int copyId); // that he may buy a day
std::string getLeftTimesStr(const CopyProgress* progress, const CopyConfig& cfg,
                            std::string_view colour = {}); // rich text

bool isSingleCopy(int copyType);
int getCopyStarFromWave(int star, int copyId); // the stars of a result, 0 to 3
// What the waves before that one have brought, and what was picked up.
std::vector<Reward> wonBefore(const CopyConfig& copy, int wave, const std::vector<Reward>& picked);
std::vector<Reward> mergeSortItem(std::vector<Reward> items); // each item once, best quality first
void createLeaveGate();                                       // the way out of a copy that is done, "copyLeaveNpc"
const ObjLayout* nearestGateway();                            // to the hero, in his scene; nothing where there is none

} // namespace zk::CopyUtil
