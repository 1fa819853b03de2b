#pragma once
#include "tables/Values.h"

namespace zk {

// A timed activity as the hall tells it, in the order of the table.
struct CopyHallConfig {
    struct Closed {
        std::vector<int> time{}; // from which day of the server on, and until before which one; without days always
        std::string text{};
        ZK_FIELDS(time, text)
    };

    static constexpr std::string_view table = "cfg.copy.copyhallconfig";

    int index = 0; // 0 not shown
    int funcId = 0;
    int copyId = 0;
    std::vector<Closed> closeLimit{};
    std::vector<int> day{};  // weekdays, Monday is 1 and Sunday 7 or 0
    std::vector<int> time{}; // hour and minute of its start and of its end
    std::string timeTxt{};
    std::string icon{};
    std::string title{};
    std::string desc{};
    std::vector<Reward> rewardItems{};
    std::string rule{};
    int link = 0;
    bool isClose = false; // the hall closes behind the link

    ZK_FIELDS(index, funcId, copyId, closeLimit, day, time, timeTxt, icon, title, desc, rewardItems, rule, link,
              isClose)
};

// A card of the battlefield hall.
struct CopyActivityConfig {
    struct Limit {
        std::vector<int> time{}; // first and last day of the server
        std::string text{};
        ZK_FIELDS(time, text)
    };
    struct Target {
        std::string name{}; // a screen, empty for none
        LoadFields data{};
        ZK_FIELDS(name, data)
    };

    static constexpr std::string_view table = "cfg.copy.copyactivityconfig";

    int index = 0;  // its place
    int funcId = 0; // that shows it, 0 for always
    std::string bg{};
    std::string titlebg{};
    std::string time{};         // when it is held
    std::vector<Limit> limit{}; // the first one tells something else on those days
    std::vector<Reward> rewardDescList{};
    Target openModule{};
    std::string handler{};  // event that is told once the screen is open
    bool closeHall = false; // behind it

    ZK_FIELDS(index, funcId, bg, titlebg, time, limit, rewardDescList, openModule, handler, closeHall)
};

} // namespace zk
