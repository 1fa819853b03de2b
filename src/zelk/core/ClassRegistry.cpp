/*
 * Maps dotted class paths to functions that make objects; a later entry for the same path replaces
 * the earlier one.
 */
#include "core/ClassRegistry.h"

#include "core/ClassPath.h"

#include <map>

namespace zk {
namespace {

// Entries register while static objects are being set up, in no fixed order between files; a map
// inside the function exists from the first call on.
std::map<std::string, ClassRegistry::Make, std::less<>>& classes() {
    static std::map<std::string, ClassRegistry::Make, std::less<>> all;
    return all;
}

} // namespace

void ClassRegistry::add(std::string_view sourceFile, Make make) { classes()[classPathOf(sourceFile)] = make; }

Ref<Object> ClassRegistry::newInstance(std::string_view classPath) {
    auto found = classes().find(classPath);
    return found == classes().end() ? nullptr : found->second();
}

bool ClassRegistry::has(std::string_view classPath) { return classes().contains(classPath); }

} // namespace zk
