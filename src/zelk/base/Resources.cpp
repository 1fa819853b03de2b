/*
 * Locates the resource folder once and keeps it, builds full paths below it, and reads whole files
 * and folder listings. readFile and listFolder take their path as given, so a relative resource
 * name must first go through resourcePath.
 */
#include "base/Resources.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace zk {
namespace {

std::string findRoot() {
    if (const char* told = std::getenv("ZELK_RES")) return std::string(told) + "/";
    std::error_code none;
    // Where the link can't be read the path stays empty, and plain "res" in the working directory
    // is tried.
    std::filesystem::path beside = std::filesystem::read_symlink("/proc/self/exe", none).parent_path() / "res";
    if (std::filesystem::is_directory(beside, none)) return beside.string() + "/";
    return ZELK_SOURCE "/res/";
}

} // namespace

const std::string& resourceRoot() {
    static const std::string root = findRoot();
    return root;
}

std::string resourcePath(std::string_view relative) { return resourceRoot() + std::string(relative); }

bool resourceExists(std::string_view relative) {
    std::error_code none;
    return std::filesystem::exists(resourcePath(relative), none);
}

std::optional<std::string> readFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    // A folder may open as a stream too, but has no content to measure.
    if (!file || !std::filesystem::is_regular_file(path)) return std::nullopt;
    // The file was opened at its end, so tellg gives the size.
    std::string content(std::size_t(file.tellg()), '\0');
    file.seekg(0);
    if (!file.read(content.data(), std::streamsize(content.size()))) return std::nullopt;
    return content;
}

std::vector<std::string> listFolder(const std::string& path) {
    std::vector<std::string> names;
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(path, none))
        names.push_back(entry.path().filename().string());
    // A directory iterator promises no order.
    std::sort(names.begin(), names.end());
    return names;
}

} // namespace zk
