#pragma once
#include "tables/Values.h"

namespace zk {

// What a build of the client is told about the world around it. The table is this one record.
struct LauncherConfig {
    static constexpr std::string_view table = "cfg.common.launcherconfig";

    // Addresses by name, each with a "/" at its end where files follow: "center" the service centre, "resource"
    // pictures that don't ship with the client, "upload" players' photos, "store" the game's page in the store,
    // "review" where it is rated there, with %s for the id below, "community" its page elsewhere.
    std::map<std::string, std::string> urls{};
    std::string channel{};     // through which the client is given out
    std::string itunesAppId{}; // in the store, empty without one
    std::string feedbackKey{}; // signs what players write to the service centre, as agreed with it
    std::string payment{};     // the service that takes money, as makePayService knows it; empty: nothing is sold

    ZK_FIELDS(urls, channel, itunesAppId, feedbackKey, payment)
};

} // namespace zk
