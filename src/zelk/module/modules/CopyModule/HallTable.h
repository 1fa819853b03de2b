#pragma once
#include <span>
#include <string_view>
#include <vector>

// The copies with a page in the hall. They stand in two groups, those for one player and those for a team.
namespace zk {

struct HallRow {
    int row;                  // by which others ask for it
    int group, funcId, redId; // without a function it opens with the first one of its group
    const char* title;
    std::string_view page;

    bool isOpen() const; // the player's level is enough, also before the server has told of the function
    static std::span<const HallRow> all(); // in the order of their buttons
};

struct HallGroup {
    int number, redId;
};
inline constexpr HallGroup HallGroups[] = {{1, 125}, {2, 126}};
std::vector<int> hallRedIds();

} // namespace zk
