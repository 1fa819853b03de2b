#pragma once
#include <string>

namespace zk::GameLauncher {

inline std::string GAME_VERSION = "1.0.0";
inline bool IS_AUDIT_VERSION = false; // a build for a store's review, in which offers stay closed

} // namespace zk::GameLauncher
