#pragma once
#include "protocol/Activity.h"

namespace zk {

// What a player asks for in the growth tasks of seven days, and for the words of the scratch card. The answers stand
// with those of the other activities.

struct CGGrowthTaskDataReq {
    ZK_FIELDS()
};

// Claims the next prize of a task.
struct CGGrowthTaskPrizeReq {
    int taskId = 0;
    ZK_FIELDS(taskId)
};

// Claims the extra prize of a day, once all its tasks are done.
struct CGGrowthExtraPrizeReq {
    int day = 0; // 1 to 7
    ZK_FIELDS(day)
};

// Asks everybody on the server for a word that the player lacks.
struct CGAskDabaoItemReq {
    ItemId itemId = 0;
    ZK_FIELDS(itemId)
};

} // namespace zk
