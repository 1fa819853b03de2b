#pragma once
#include "base/Callback.h"
#include "base/Data.h"
#include "events/Values.h"
#include "protocol/Records.h"

// What the services of the client core want shown. They draw nothing themselves.
namespace zk {

enum class AlertMode;

struct AskPlayerEvent {
    std::string alertType{}; // at most one question of a type is open
    std::string content{};   // rich text
    Callback<void(AlertMode)> answer{};
    ZK_FIELDS(alertType, content)
};

struct OpenScreenEvent {
    std::string key{};
    Data loadData{};
    ZK_FIELDS(key)
};

namespace EventName {

// std::string: a tip for the player.
inline constexpr std::string_view TELL_PLAYER = "tell_player";
// AskPlayerEvent: a question with yes and no.
inline constexpr std::string_view ASK_PLAYER = "ask_player";
// OpenScreenEvent: a screen is to open.
inline constexpr std::string_view OPEN_SCREEN = "open_screen";
// ItemRecord: the tips of an item that somebody else holds.
inline constexpr std::string_view SHOW_ITEM = "show_item";

} // namespace EventName
} // namespace zk
