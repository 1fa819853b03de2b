/*
 * Opens, closes, renews and disposes modules, with one entry for each key in _modules. An opening
 * runs through open, loadAnew and load, and the module's LOADED event then marks it opened. A
 * closing runs through closeModule, and the UNLOADED event decides whether the module is disposed
 * at once or kept for a while. Modules can call back into this class while they load or close, so
 * entries are looked up again after such calls, and what is asked of a loading module waits until
 * its load returns.
 */
#include "module/ModuleManager.h"

#include "base/Log.h"
#include "core/Tables.h"
#include "engine/AudioManager.h"
#include "engine/Scene.h"
#include "events/Module.h"
#include "events/Net.h"
#include "module/LayerManager.h"
#include "module/UIModule.h"
#include "module/manager/ByItself.h"
#include "module/manager/ModuleOpenCheckManager.h"
#include "module/manager/TipsWordManager.h"

#include <random>

namespace zk {
namespace {

constexpr std::string_view DisposeTimer = "ModuleManager.onAutoDisposeModule";
constexpr int FirstToHear = 2000000000;

void playAudio(const std::vector<int>& audioList) {
    // With an empty list, size() - 1 would wrap round to the largest number and the index would
    // lie far outside.
    if (audioList.empty()) return;
    static std::minstd_rand random(std::random_device{}());
    the<AudioManager>().playAudio(
        audioList[std::uniform_int_distribution<std::size_t>(0, audioList.size() - 1)(random)]);
}

void log(std::string_view what, std::string_view moduleName, std::string_view category = "Module") {
    if (LOG_LEVEL > 0) WRITE_INFO(std::string(what) + std::string(moduleName), category);
}

// A screen that the player is led to may lie below others.
void bringToFront(const Modulable& module) {
    auto* screen = dynamic_cast<const UIModule*>(&module);
    Ref<Node> root = screen ? screen->getRoot() : nullptr;
    // Only a root that lies directly in the screens' layer is moved, and only during a touch: a
    // reopening that nobody asked for by hand leaves the order as it is.
    if (root && root->parent() == the<LayerManager>().getLayer(LAYER::FRAME_LAYER) && the<Scene>().isTouching())
        root->parent()->addChild(root.get());
}

void tellMissing() { the<TipsWordManager>().showWord("该功能尚未开放，敬请期待"); }

} // namespace

ModuleManager::ModuleManager() {
    auto& events = the<EventManager>();
    // The two state handlers ask to be called first, so that other listeners to the same events
    // already find the new state here.
    events.addEventListener(EventName::MODULABLE_LOADED, this, &ModuleManager::onModuleLoadedHandler, FirstToHear);
    events.addEventListener(EventName::MODULABLE_UNLOADED, this, &ModuleManager::onModuleUnloadedHandler, FirstToHear);
    events.addEventListener(EventName::NET_ANSWER_LOST, this, &ModuleManager::renewScreens);
}

void ModuleManager::dispose() {
    markDisposed(); // a screen that closes now opens no other one
    disposeAllModules();
    setAutoDestroyModule(false);
    // The listeners go after the modules, whose UNLOADED events still have to reach
    // onModuleUnloadedHandler.
    the<EventManager>().removeAll(this);
    Disposable::dispose();
}

const ModuleCfg* ModuleManager::getModuleCfg(std::string_view moduleName) const {
    return require<ModuleCfg>().find(moduleName);
}

bool ModuleManager::exists(std::string_view moduleName) const {
    const ModuleCfg* cfg = getModuleCfg(moduleName);
    return cfg && ClassRegistry::has(cfg->classPath);
}

ModuleManager::Entry* ModuleManager::find(std::string_view moduleName) {
    auto found = _modules.find(moduleName);
    return found == _modules.end() ? nullptr : &found->second;
}

Modulable* ModuleManager::getModule(std::string_view moduleName) const {
    auto found = _modules.find(moduleName);
    return found == _modules.end() ? nullptr : found->second.module.get();
}

std::optional<ModuleState> ModuleManager::getModuleState(std::string_view moduleName) const {
    auto found = _modules.find(moduleName);
    if (found == _modules.end()) return std::nullopt;
    return found->second.state;
}

bool ModuleManager::isOpen(std::string_view moduleName) const {
    // A module without an entry counts as closed.
    return getModuleState(moduleName).value_or(MODULE_CLOSED) != MODULE_CLOSED;
}

bool ModuleManager::isMainLayerModule(std::string_view moduleName) const {
    const ModuleCfg* cfg = getModuleCfg(moduleName);
    return cfg && cfg->onLayer == LAYER::MAIN_LAYER;
}

std::vector<std::string> ModuleManager::openModules() const {
    std::vector<std::string> open;
    for (const auto& [moduleName, entry] : _modules)
        if (entry.state != MODULE_CLOSED) open.push_back(moduleName);
    return open;
}

bool ModuleManager::open(std::string_view name, const Data& loadData, bool strengthOpen) {
    std::string moduleName(name); // the caller's text may end with a screen that closes on the way
    print("ModuleManager:open " + moduleName);
    const ModuleCfg* cfg = getModuleCfg(moduleName);
    if (isDisposed()) return false;
    if (!exists(moduleName)) {
        if (the<Scene>().isTouching()) tellMissing();
        return false;
    }
    if (!the<ModuleOpenCheckManager>().checkOpenByCfg(*cfg)) return false;
    // Stops a circle in the table. If A closes B on opening and B opens A on closing, open(A)
    // calls close(B), which calls open(A) again; that inner call finds A in the set and returns
    // false.
    if (!_closingOthers.insert(moduleName).second) return false;
    for (const std::string& other : cfg->closeWhenOpen) close(other);
    _closingOthers.erase(moduleName);
    log("open module: ", moduleName);

    // Looked up only now, because closing the others may have added or removed entries.
    Entry* entry = find(moduleName);
    if (entry && entry->isLoading) return false;
    if (entry && entry->state == MODULE_OPENED && !strengthOpen) {
        // Held because reOpenUpdate may close the module and so drop its entry.
        Ref<Modulable> module = entry->module;
        // A reopening without data keeps what the module was told before, which renewScreens uses
        // to load it again.
        if (!loadData.empty()) entry->openedWith = loadData;
        module->reOpenUpdate(loadData);
        bringToFront(*module);
        return true;
    }
    if (!loadAnew(moduleName, loadData)) return false;
    // Only a fresh load is heard; a refusal and a mere reOpenUpdate have returned before this.
    playAudio(cfg->audioList);
    return true;
}

// Most screens are made to be loaded once, so one that is open ends first, unless it is one that is kept.
bool ModuleManager::loadAnew(const std::string& moduleName, const Data& loadData) {
    // closeModule rather than close, so that the reload doesn't open the modules listed in
    // openWhenClose. With an aliveTime of 0 the entry is gone afterwards and a new module is
    // created; a kept one is loaded again.
    if (isOpen(moduleName)) closeModule(moduleName, {});
    Entry* entry = find(moduleName);
    if (!entry) entry = create(moduleName, *getModuleCfg(moduleName));
    if (!entry) return false;
    Ref<Modulable> module = entry->module;
    bool canOpen = module->checkCanOpen(loadData);
    // checkCanOpen is the module's own code and may have closed, disposed or opened it, so the
    // earlier pointer can't be relied on.
    entry = find(moduleName);
    if (!entry || entry->isLoading) return false;
    if (canOpen) load(moduleName, *entry, loadData);
    return canOpen;
}

void ModuleManager::load(const std::string& moduleName, Entry& entry, const Data& loadData) {
    Ref<Modulable> module = entry.module;
    entry.state = MODULE_OPENNING;
    entry.closedAt.reset();
    // While this is set, disposeModule only makes a note and leaves the entry in the map, so the
    // reference stays valid through the load.
    entry.isLoading = true;
    entry.openedWith = loadData;
    module->load(loadData);
    entry.isLoading = false;
    // The LOADED event turns only MODULE_OPENNING into MODULE_OPENED, so MODULE_CLOSED here means
    // that the module was closed or disposed during its load. Its unload is made up for now.
    if (entry.state != MODULE_CLOSED) return;
    // Read before the unload, whose event can erase the entry when aliveTime is 0. Nothing may
    // touch the entry after that; disposeModule searches by name and does nothing if it is gone.
    bool ends = std::exchange(entry.endsAfterLoad, false);
    module->unload(std::exchange(entry.closedWith, {}));
    if (ends) disposeModule(moduleName);
}

// A page is loaded anew where it is, so that the player needn't find his way back to it. What else he sees opens anew,
// but for what has come by itself to tell something: it still waits for him, with all that waits behind it.
void ModuleManager::renewScreens() {
    // The names are gathered first, since each renewal can change both the layer's children and
    // _modules.
    std::vector<std::string> names; // the lowest one first
    for (const Ref<Node>& root : the<LayerManager>().getLayer(LAYER::FRAME_LAYER)->children())
        for (const auto& [moduleName, entry] : _modules)
            if (auto* screen = dynamic_cast<UIModule*>(entry.module.get()); screen && screen->getRoot() == root.get())
                names.push_back(moduleName);
    for (const std::string& moduleName : names) {
        Entry* entry = find(moduleName);
        if (!entry || entry->state != MODULE_OPENED) continue; // one below has closed it
        if (ByItself kind = comesAs(moduleName); kind != ByItself::No && kind != ByItself::Greeting) continue;
        Ref<Modulable> screen = entry->module;
        // The data is copied because closing the module clears openedWith or erases the entry that
        // holds it.
        if (!static_cast<UIModule&>(*screen).renewPage()) loadAnew(moduleName, Data(entry->openedWith));
    }
}

bool ModuleManager::openOrTell(std::string_view moduleName, const Data& loadData) {
    if (exists(moduleName)) return open(moduleName, loadData);
    tellMissing();
    return false;
}

ModuleManager::Entry* ModuleManager::create(std::string_view moduleName, const ModuleCfg& cfg) {
    log("create module: ", moduleName);
    Ref<Modulable> module = ClassRegistry::newInstance<Modulable>(cfg.classPath);
    // A class that can't be made leaves no entry behind.
    if (!module) return nullptr;
    // Name and table row must be set before the load, which uses them for its events and to tell
    // whether it is a screen.
    module->setModuleName(moduleName);
    module->setModuleCfg(&cfg);
    // A std::map doesn't move its elements, so the returned pointer stays good while other entries
    // come and go, until this one is erased.
    Entry& entry = _modules[std::string(moduleName)];
    entry.module = module;
    return &entry;
}

void ModuleManager::close(std::string_view name, const Data& loadData) {
    std::string moduleName(name);
    const ModuleCfg* cfg = getModuleCfg(moduleName);
    if (!cfg) return;
    // Unlike the guard in open, this one skips only the list and still closes. If A opens B on
    // closing and B closes A on opening, the inner close(A) does the closing, and the outer one
    // then finds nothing left to do.
    if (_openingOthers.insert(moduleName).second) {
        for (const std::string& other : cfg->openWhenClose) open(other);
        _openingOthers.erase(moduleName);
    }
    closeModule(moduleName, loadData);
}

void ModuleManager::closeModule(std::string_view moduleName, const Data& loadData) {
    log("Close module:", moduleName);
    Entry* entry = find(moduleName);
    if (!entry || entry->state == MODULE_CLOSED) return;
    // Set before the unload, so that a second closing from within it returns at the check above.
    entry->state = MODULE_CLOSED;
    // Only a loading module needs the data later: load hands it to the unload that was put off.
    entry->closedWith = entry->isLoading ? loadData : Data();
    Ref<Modulable> module = entry->module;
    if (!entry->isLoading) module->unload(loadData);
}

void ModuleManager::onModuleLoadedHandler(const std::string& moduleName) {
    // One that was closed while it loaded stays closed.
    if (Entry* entry = find(moduleName); entry && entry->state == MODULE_OPENNING) entry->state = MODULE_OPENED;
}

void ModuleManager::onModuleUnloadedHandler(const std::string& moduleName) {
    Entry* entry = find(moduleName);
    if (!entry) return;
    entry->state = MODULE_CLOSED;
    const ModuleCfg* cfg = getModuleCfg(moduleName);
    // With 0 or no table row the module goes at once. With 300 it is kept for at least that many
    // seconds, and with a negative number until it is disposed by name or with all others.
    double aliveTime = cfg ? cfg->aliveTime : 0;
    if (LOG_LEVEL > 0) WRITE_INFO(moduleName + " alivetime = " + std::to_string(aliveTime), "Module");
    if (aliveTime == 0) disposeModule(moduleName);
    else entry->closedAt = the<Clock>().running(), entry->openedWith = {};
}

void ModuleManager::setAutoDestroyModule(bool start, double checkTime) {
    // Starting it again while it runs changes nothing, not even the interval.
    if (start == _isStart) return;
    _isStart = start;
    if (start)
        the<SchedulerCaller>().addCaller(DisposeTimer, {this, &ModuleManager::onAutoDisposeModule}, 0, checkTime);
    else the<SchedulerCaller>().removeCaller(DisposeTimer);
}

void ModuleManager::onAutoDisposeModule() {
    double now = the<Clock>().running();
    for (const auto& [moduleName, entry] : _modules) {
        const ModuleCfg* cfg = getModuleCfg(moduleName);
        if (entry.state != MODULE_CLOSED || !entry.closedAt || !cfg || cfg->aliveTime <= 0 ||
            now - *entry.closedAt <= cfg->aliveTime)
            continue;
        // The name is copied because the key dies with its entry. The loop has to end here, since
        // the erased entry was the one it stood on.
        disposeModule(std::string(moduleName));
        return;
    }
}

void ModuleManager::disposeModule(std::string_view moduleName) {
    auto found = _modules.find(moduleName);
    if (found == _modules.end()) return;
    if (found->second.isLoading) {
        // No unload happens here; load does it once the module has finished, and then calls this
        // method again.
        found->second.state = MODULE_CLOSED;
        found->second.endsAfterLoad = true;
        return;
    }
    log("dispose module ..", moduleName, "global");
    Ref<Modulable> module = found->second.module;
    // Erased before dispose runs, so that code called from there no longer finds the module, and
    // an opening would create a new one.
    _modules.erase(found);
    module->dispose();
}

void ModuleManager::disposeAllModules(const std::set<std::string>& except) {
    std::vector<std::string> names;
    for (const auto& [moduleName, entry] : _modules)
        if (!except.contains(moduleName)) names.push_back(moduleName);
    for (const std::string& moduleName : names) {
        // With an aliveTime of 0 the closing already disposes the module, and the next call finds
        // nothing. Kept modules and those still loading need it.
        closeModule(moduleName, {});
        disposeModule(moduleName);
    }
}

void ModuleManager::closeAllModuleOnLayers(const std::set<int>& layers, const std::set<std::string>& except) {
    // This is a copy of the names, and isOpen is asked again because an earlier closing may have
    // taken others along. What opens through openWhenClose during the loop isn't in the list and
    // stays.
    for (const std::string& moduleName : openModules()) {
        const ModuleCfg* cfg = getModuleCfg(moduleName);
        if (!except.contains(moduleName) && isOpen(moduleName) && cfg && layers.contains(cfg->onLayer))
            close(moduleName);
    }
}

} // namespace zk
