/*
 * Scoped names for login states and moments of putting data.
 */
#pragma once

namespace zk::SDKDef {

enum class LoginState { kLogin, kLogout };
enum class PutDataTiming { kCreateRole, kEnterGame };

} // namespace zk::SDKDef
