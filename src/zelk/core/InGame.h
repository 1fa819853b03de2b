#pragma once
#include <vector>

namespace zk {

// What services do once the player stands in the game: they ask for data still missing, recheck red dots, or open what
// is due. Each tells it in its own source file:
//
//     ZK_IN_GAME(6, [] { the<EquipManager>().checkWisdomBookTips(); })
//
// Calls at place 0 run as soon as the main screen is there, the others one a second in the order of their places. They
// run again with each coming back to the main screen.
struct InGameCall {
    int place;
    void (*call)();
};
const std::vector<InGameCall>& inGameCalls(); // by place

struct InGameEntry {
    InGameEntry(int place, void (*call)());
};
#define ZK_IN_GAME(place, ...) ZK_IN_GAME_ENTRY(__LINE__, place, __VA_ARGS__)
#define ZK_IN_GAME_ENTRY(line, place, ...) ZK_IN_GAME_NAMED(line, place, __VA_ARGS__)
#define ZK_IN_GAME_NAMED(line, place, ...) static const ::zk::InGameEntry inGameEntry##line(place, __VA_ARGS__);

} // namespace zk
