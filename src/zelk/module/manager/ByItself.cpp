#include "module/manager/ByItself.h"

#include "core/ClassPath.h"
#include "module/ModuleManager.h"

#include <map>

namespace zk {

static std::map<std::string, ByItself, std::less<>>& kinds() { // of classes, by their paths
    static std::map<std::string, ByItself, std::less<>> all;
    return all;
}

ByItselfEntry::ByItselfEntry(std::string_view sourceFile, ByItself kind) { kinds()[classPathOf(sourceFile)] = kind; }

ByItself comesAs(std::string_view screen) {
    const ModuleCfg* cfg = the<ModuleManager>().getModuleCfg(screen);
    auto found = cfg ? kinds().find(cfg->classPath) : kinds().end();
    return found == kinds().end() ? ByItself::No : found->second;
}

} // namespace zk
