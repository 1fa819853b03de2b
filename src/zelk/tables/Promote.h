#pragma once
#include "tables/Values.h"

namespace zk {

// A way to become stronger, or to get something.
struct PromoteConfig {
    static constexpr std::string_view table = "cfg.main.promoteconfig";

    int type = 1;   // PromoteType: the list that it stands in
    int parent = 0; // row that it is a source of, 0 for one of its own
    std::string iconRes{};
    std::string nameRes{}; // image of its name, empty for none
    std::string nameStr{};
    std::string descStr{};
    int star = 0;
    int linkId = 0;
    int funcId = 0;     // function that opens it
    int activityId = 0; // with which it ends

    // What is measured, as PromoteManager names it, and how much of it others have: hundredths for each of their
    // levels.
    static constexpr std::string_view DailyTasks = "dailyTasks"; // leads to the next of them, not to a screen
    std::string measure{};
    int perLevel = 0;

    ZK_FIELDS(type, parent, iconRes, nameRes, nameStr, descStr, star, linkId, funcId, activityId, measure, perLevel)
};

} // namespace zk
