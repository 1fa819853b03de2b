#pragma once
#include "tables/Values.h"

namespace zk {

// A frame for portraits. The key is its id, from 1; 0 is the usual frame and has no row.
struct HeadConfig {
    static constexpr std::string_view table = "cfg.headconfig";

    std::string name{};
    std::string desc{};
    std::vector<std::string> image{}; // frame in the main atlas, by career
    int hot = 0;                      // 1 marks it as sold much
    std::vector<ItemAttr> prop{};     // attack, defence and life that it gives
    std::string timeDesc{};           // for how long

    ZK_FIELDS(name, desc, image, hot, prop, timeDesc)
};

} // namespace zk
