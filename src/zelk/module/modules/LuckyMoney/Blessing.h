#pragma once
#include <string_view>

namespace zk::luckymoney {

// As much of what the player wishes as a red packet holds: 20 Chinese signs, 40 letters, or a mix of both.
std::string_view cutBlessing(std::string_view typed);

} // namespace zk::luckymoney
