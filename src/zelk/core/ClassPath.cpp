/*
 * Turns a source file's path into the dotted form that serves as a class's key.
 */
#include "core/ClassPath.h"

#include <algorithm>

namespace zk {

std::string classPathOf(std::string_view sourceFile) {
    std::size_t root = sourceFile.rfind("zelk/");
    // Skips "zelk" but keeps its slash, which becomes the leading dot.
    std::string path(sourceFile.substr(root == std::string_view::npos ? 0 : root + 4));
    // Without an extension rfind gives npos, and the size stays.
    path.resize(std::min(path.size(), path.rfind('.')));
    std::replace(path.begin(), path.end(), '/', '.');
    return path;
}

} // namespace zk
