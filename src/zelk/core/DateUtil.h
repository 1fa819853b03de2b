#pragma once
#include <optional>
#include <string>

// Lengths of time as texts.
namespace zk::DateUtil {

std::string getTimeStr3(double seconds); // "01:02:05", which digit fonts can draw
std::string getTimeStr6(double seconds);
// "1时2分5秒" from the first unit that is not 0, or shortly "1时2分". Nothing for a negative number.
std::optional<std::string> getTimeStr4(double seconds, bool brief = false);
std::optional<std::string> getTimeStr5(double seconds);

} // namespace zk::DateUtil
