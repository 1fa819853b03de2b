#pragma once

// Ids that the tables and the code agree on.
namespace zk::ENUM {

// Icons of the main screen, as in its table.
namespace ICON_ID {
enum : int {
    HALL = 6, COPY = 8, ROLE = 37, SHOUCHONG = 101, SERVERACT = 104, DISCOUNT = 106, TOUZI = 107, FANLI = 108, MUSTDO = 111, LOCALBATTLE = 131,
    SERVERBATTLE = 132, NEXTACT2 = 134, FINELGOLDBATTLE = 135, BOOZEACT = 137, NEXTACT = 138, FREEBUYOPEN = 142, GOLDVIP = 143, STALL = 151,
    STRENGTHEN = 152, TISHI = 153, BAG = 201, GANG = 1001, FRIEND = 1003, ZUDUICOPY = 1011, OFFLINE = 1027, COPYACT = 1100, PASSION = 2010,
};
}

// Functions that players get as they rise.
namespace FUNC_ID {
enum : int { BAG = 2, BOOZE = 61, FLY = 67, TOUZI = 75, NEXTACT = 92, NEXTACT2 = 94, COLLECT = 331, TOUZI_OPEN = 355, HALL1 = 378, HALL2 = 379, OFFLINE = 417, PASSION = 466, FINELGOLDBATTLE = 535 };
}

} // namespace zk::ENUM
