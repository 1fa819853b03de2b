/*
 * Collects in one map, by class path, how screens come by themselves, and looks a screen's key up
 * there by way of its module configuration. A screen without configuration or entry counts as No
 * and as having news.
 */
#include "module/manager/ByItself.h"

#include "core/ClassPath.h"
#include "module/ModuleManager.h"

#include <map>

namespace zk {
namespace {

struct Entry {
    ByItself kind = ByItself::No;
    ByItselfEntry::HasNews hasNews = nullptr;
};

std::map<std::string, Entry, std::less<>>& entries() { // of classes, by their paths
    // Static objects of other source files fill this before main(), so it has to be made on first
    // use; a plain global might not be constructed yet.
    static std::map<std::string, Entry, std::less<>> all;
    return all;
}

Entry entryOf(std::string_view screen) {
    const ModuleCfg* cfg = the<ModuleManager>().getModuleCfg(screen);
    auto found = cfg ? entries().find(cfg->classPath) : entries().end();
    return found == entries().end() ? Entry() : found->second;
}

} // namespace

ByItselfEntry::ByItselfEntry(std::string_view sourceFile, ByItself kind, HasNews hasNews) {
    entries()[classPathOf(sourceFile)] = {kind, hasNews};
}

ByItself comesAs(std::string_view screen) { return entryOf(screen).kind; }

bool hasNews(std::string_view screen, const Data& loadData) {
    Entry entry = entryOf(screen);
    return !entry.hasNews || entry.hasNews(loadData);
}

} // namespace zk
