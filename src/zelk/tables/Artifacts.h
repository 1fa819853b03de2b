#pragma once
#include "protocol/Artifacts.h"
#include "tables/Values.h"

#include <algorithm>
#include <optional>

namespace zk {

// An artifact: how it is won, what it gives, and the stars that strengthen it, step by step.
struct ArtifactsConfig {
    static constexpr std::string_view table = "cfg.artifacts.artifactsconfig";

    enum Way : int { ByTutorial = 1, ByVipLevel, ByFirstRecharge, ByDaysOnline };
    struct Condition {
        int kind = 0; // a Way
        int value = 0;
        ZK_FIELDS(kind, value)
    };
    struct Skill {
        int id = 0;
        int level = 0;
        ZK_FIELDS(id, level)
    };
    // Of one attempt: so many of an item, or nimbus.
    struct Cost {
        ItemId itemId = 0;
        std::int64_t count = 0;
        std::int64_t nimbus = 0;
        ZK_FIELDS(itemId, count, nimbus)
    };

    std::string name{};
    std::string icon{};       // movie of its figure
    std::string small_icon{}; // picture under icon/magicweapon/
    Condition openCond{};
    Skill skill{};
    std::vector<ItemAttr> prop{};                  // that it gives from the start
    std::vector<std::vector<ItemAttr>> lingProp{}; // that each star adds, by step and star
    std::vector<std::vector<int>> lingProb{};      // percent for filling it; tells how many stars a step has
    std::vector<std::vector<Cost>> lingCost{};

    ZK_FIELDS(name, icon, small_icon, openCond, skill, prop, lingProp, lingProb, lingCost)

    // A value for one star, nothing where the table has none.
    template <class T> static const T* at(const std::vector<std::vector<T>>& all, int step, int star) {
        bool holds =
            step >= 1 && step <= int(all.size()) && star >= 1 && star <= int(all[std::size_t(step) - 1].size());
        return holds ? &all[std::size_t(step) - 1][std::size_t(star) - 1] : nullptr;
    }
    // The star that is filled after these, nothing at the top.
    std::optional<ArtifactStep> next(ArtifactStep filled) const {
        int step = std::max(filled.step, 1), star = std::max(filled.star, 0);
        if (step > int(lingProb.size())) return {};
        if (star < int(lingProb[std::size_t(step) - 1].size())) return ArtifactStep{step, star + 1};
        if (!at(lingProb, step + 1, 1)) return {};
        return ArtifactStep{step + 1, 1};
    }
};

} // namespace zk
