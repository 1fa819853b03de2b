#pragma once
#include <string>
#include <string_view>

// How the hall tells when a boss is back.
namespace zk::BossTexts {

std::string backIn(int seconds);           // "2小时后刷新"
std::string backAt(std::string_view hour); // "11:00点刷新"

} // namespace zk::BossTexts
