#pragma once
#include <string>

namespace zk {

std::string nextTerritoryWar(); // when it begins, in words; "" when nobody knows

} // namespace zk
