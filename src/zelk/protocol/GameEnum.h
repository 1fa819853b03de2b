/*
 * Gives fixed numbers to names, grouped by what they number, with nothing that runs. Each group
 * has its own namespace because the enums inside are unnamed and unscoped: their names would
 * otherwise collide, and their values pass as plain int without a cast. The three enum classes at
 * the end do need a cast.
 */
#pragma once
#include "protocol/CopyDef.h"
#include "protocol/Task.h"

// Ids that the tables and the code agree on.
namespace zk::ENUM {

// Icons of the main screen, as in its table.
namespace ICON_ID {
enum : int {
    HALL = 6,
    COPY = 8,
    ROLE = 37,
    SHOUCHONG = 101,
    SERVERACT = 104,
    DISCOUNT = 106,
    TOUZI = 107,
    FANLI = 108,
    MUSTDO = 111,
    LOCALBATTLE = 131,
    SERVERBATTLE = 132,
    NEXTACT2 = 134,
    FINELGOLDBATTLE = 135,
    BOOZEACT = 137,
    NEXTACT = 138,
    FREEBUYOPEN = 142,
    GOLDVIP = 143,
    STALL = 151,
    STRENGTHEN = 152,
    TISHI = 153,
    BAG = 201,
    GANG = 1001,
    FRIEND = 1003,
    ZUDUICOPY = 1011,
    RUBBLES = 1022,
    OFFLINE = 1027,
    COPYACT = 1100,
    PASSION = 2010,
};
}

// Functions that players get as they rise.
namespace FUNC_ID {
// The same name can carry another number here than among the icons: BAG is 2 here and 201 there,
// so the two aren't interchangeable.
enum : int {
    BAG = 2,
    BOOZE = 61,
    FLY = 67,
    TOUZI = 75,
    NEXTACT = 92,
    NEXTACT2 = 94,
    COLLECT = 331,
    TOUZI_OPEN = 355,
    HALL1 = 378,
    HALL2 = 379,
    OFFLINE = 417,
    PASSION = 466,
    FINELGOLDBATTLE = 535
};
}

namespace TASK_TYPE {
// Counts up from MAIN, so CHANGECAREER is 7; a new entry in between would shift those after it, up
// to SOURCE.
enum : int { MAIN = 1, BRANCE, DAILY, GANG, KILL, HIDE, CHANGECAREER, SOURCE = 1001 };
}
using TASK_STATE = TaskState;

namespace COPY_ACT_ID {
// COLLECT follows the counting in CopyDef: COPY_ID_SIEGE is 5001, the next 5002, CollectId 5003.
// An entry put in before it there changes this id too.
enum : int { COLLECT = CopyDef::CollectId, LOCALBATTLE_START = 5051 };
}
namespace COPY_ID {
enum : int { MAIN = CopyDef::RoastID, GUIDEGOLDBATTLE = 5061, PEAKBATTLE = 5062 };
}
namespace COPY_LOCATION {
enum : int { TOP_LEFT = 1, TOP_RIGHT, BOTTOM_LEFT, BOTTOM_RIGHT };
}
namespace BUFF_ID {
enum : int { DALIWAN = 82, MIYAO = 83 };
}

namespace CHAT_CHANNEL {
// 9 is not used here.
enum : int {
    ALL = 0,
    SYSTEM = 1,
    WORLD = 2,
    NEAR = 3,
    GUILD = 4,
    TEAM = 5,
    PM = 6,
    CROSS = 7,
    HELP = 8,
    PEAKBATTLE = 10
};
}
namespace CHAT_DEFINE {
constexpr ItemId TRUMPET_ITEM_ID = 0x20E0F001;
constexpr int SHOW_TRUMPET_LEVEL = 50, SEND_TRUMPET_LEVEL = 60;
constexpr int SEND_TRUMPET_CD = 30, TRUMPET_SHOW_TIME = 8; // seconds
constexpr int TRUMPET_MAX_FONT = 30;                       // characters
} // namespace CHAT_DEFINE

namespace GOLDBATTLE_DEFINE {
constexpr int APPLY_LEVEL = 46;
constexpr int SEND_BARRAGE_LEVEL = 65, SEND_BARRAGE_VIP = 3, SEND_BARRAGE_CD = 10, BARRAGE_SPEED = 160;
} // namespace GOLDBATTLE_DEFINE
namespace SERVER_BATTLE_DEFINE {
constexpr int INSPIRE_LEVEL = 60;
}
namespace PVP_TOWER {
constexpr int ENTER_CD = 30; // seconds
}
namespace STATUS_ID {
enum : int { FLYBOSS = 7, SINGLEFLYBOSS = 8, CROSSFLYTEMPLE = 9, GOLDVIPRED = 14 };
}
namespace ITEM_ID {
constexpr ItemId ORVATH_ITEMID_1 = 0x20090001, ORVATH_ITEMID_2 = 0x20090002, ORVATH_ITEMID_OPEN_1 = 0x20090011,
                 ORVATH_ITEMID_OPEN_2 = 0x20090012;
}

enum class FirstRechargeKind { kFirst = 1, kTotal, kTotal2 };
enum class FirstRechargeType { kCreateRole = 1, kDaily };
// Starts at 0, so a zeroed value means kDisable; the two enums above start at 1, where zero
// matches no name.
enum class FirstRechargeState { kDisable, kEnable, kFinish };

} // namespace zk::ENUM
