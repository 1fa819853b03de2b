#pragma once
#include "tables/Values.h"

// What a day offers.
namespace zk {

struct DailyActivityConfig {
    static constexpr std::string_view table = "cfg.swordpool.dailyactivityconfig";

    int type = 1; // page that lists it: 1 to be done, 2 open for a time
    std::string name{};
    std::string icon{};
    int linkId = 0; // to where it is done
    int openLevel = 0;
    std::vector<int> weekDay{}; // on which it runs, 1 for Monday; none for every day
    std::string desc{};
    std::vector<Reward> reward{};

    // What the server goes by.
    std::string deed{}; // that counts as a run
    int times = 1;      // that count on a day
    int active = 0;     // liveness that a run brings
    int actId = 0;      // timed activity whose hours it has, 0 for the whole day

    ZK_FIELDS(type, name, icon, linkId, openLevel, weekDay, desc, reward, deed, times, active, actId)
};

// A reward box of the liveness bar, in their order.
struct LivenessConfig {
    static constexpr std::string_view table = "cfg.swordpool.livenessconfig";

    int liveness = 0; // at which it opens
    std::string icon{};
    std::vector<Reward> reward{};

    ZK_FIELDS(liveness, icon, reward)
};

// Missed runs of an activity that can be bought back. The key is its resType.
struct FindResConfig {
    static constexpr std::string_view table = "cfg.swordpool.findresconfig";

    std::string typeName{};
    int activity = 0;               // whose runs they are
    int extraTimes = 0;             // further ones, for gold only
    std::vector<Reward> itemList{}; // of one run
    std::int64_t talePrice = 0, goldPrice = 0;
    std::int64_t extraPrice = 0; // gold on top for a further run

    ZK_FIELDS(typeName, activity, extraTimes, itemList, talePrice, goldPrice, extraPrice)
};

// What begins at a time, day by day.
struct ActivityWeekConfig {
    static constexpr std::string_view table = "cfg.swordpool.activityweekconfig";

    std::string openTime{};                // "0930"
    std::map<int, std::string> activity{}; // by day, from 1 for Monday

    ZK_FIELDS(openTime, activity)
};

} // namespace zk
