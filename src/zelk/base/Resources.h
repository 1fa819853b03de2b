#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace zk {

// The folder that holds tables, texts, pictures and sounds: the environment variable ZELK_RES, else res/ beside the
// program or in the source tree.
const std::string& resourceRoot();
std::string resourcePath(std::string_view relative);
bool resourceExists(std::string_view relative);
std::optional<std::string> readFile(const std::string& path); // nothing when it can't be read
std::vector<std::string> listFolder(const std::string& path); // names in order, empty when there is none

} // namespace zk
