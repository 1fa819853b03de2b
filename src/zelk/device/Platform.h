#pragma once
#include <string>
#include <string_view>

namespace zk::Platform {

std::string name(); // "ios", "android", or the desktop's
std::string
md5(std::string_view text); // 32 small hexadecimal digits; for checksums that are agreed so, not for secrets

} // namespace zk::Platform
