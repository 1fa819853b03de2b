#include "core/ClassRegistry.h"

#include "base/Log.h"

#include <algorithm>
#include <map>

namespace zk {
namespace {

std::map<std::string, ClassRegistry::Make, std::less<>>& classes() {
    static std::map<std::string, ClassRegistry::Make, std::less<>> all;
    return all;
}

// ".../zelk/module/modules/ShopModule/ShopModule.cpp" as the tables write it.
std::string classPathOf(std::string_view sourceFile) {
    std::size_t root = sourceFile.rfind("zelk/");
    std::string path(sourceFile.substr(root == std::string_view::npos ? 0 : root + 4));
    path.resize(std::min(path.size(), path.rfind('.')));
    std::replace(path.begin(), path.end(), '/', '.');
    return path;
}

} // namespace

void ClassRegistry::add(std::string_view sourceFile, Make make) { classes()[classPathOf(sourceFile)] = make; }

Ref<Object> ClassRegistry::newInstance(std::string_view classPath) {
    auto found = classes().find(classPath);
    return found == classes().end() ? nullptr : found->second();
}

bool ClassRegistry::has(std::string_view classPath) { return classes().contains(classPath); }

} // namespace zk
