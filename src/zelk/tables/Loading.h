#pragma once
#include "tables/Values.h"

namespace zk {

// What players see while the game loads. The table is this one record.
struct LoadingConfig {
    static constexpr std::string_view table = "cfg.loading.loadingconfig";

    std::vector<std::string> images{};       // backgrounds
    std::vector<std::string> tips{};         // what is good to know
    std::vector<std::string> activeImages{}; // banners of present activities

    ZK_FIELDS(images, tips, activeImages)
};

} // namespace zk
