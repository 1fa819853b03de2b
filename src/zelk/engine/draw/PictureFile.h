#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Pictures that come from outside: photos of the player's album, and what was fetched. They are PNG or JPEG, whatever
// their name says, and are never larger in memory than they are shown.
namespace zk {

struct Pixels { // RGBA
    int width = 0, height = 0;
    std::vector<std::uint8_t> rgba;
};

constexpr int LongestSide = 2048;

// Nothing for what is no such picture, or claims to be a giant one. May run on any thread.
Pixels readPictureFile(std::string_view file, int longestSide = LongestSide);
bool writeJpeg(const Pixels& pixels, const std::string& path);

} // namespace zk
