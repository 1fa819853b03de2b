#pragma once
#include "module/Modulable.h"

#include <map>
#include <optional>
#include <set>

namespace zk {

enum class ModuleState { MODULE_CLOSED, MODULE_OPENNING, MODULE_OPENED };

// Where all screens and other modules come to life and go away, each by its key. Features reach one another's screens
// only here: the<ModuleManager>().open(ShopData{.mallId = 10027}).
class ModuleManager : public Disposable {
public:
    using enum ModuleState;

    ModuleManager();
    void dispose() override;

    // False when there is no such module, the player may not open it yet, or it refuses. An open one gets the load data
    // through reOpenUpdate; strengthOpen closes it and opens it anew instead.
    bool open(std::string_view moduleName, const Data& loadData = {}, bool strengthOpen = false);
    template <class LoadData>
    requires requires { LoadData::key; }
    bool open(LoadData loadData) { return open(LoadData::key, Data(std::move(loadData))); }
    // Also tells the player when the client doesn't have that screen yet; open() does so only while he touches it.
    bool openOrTell(std::string_view moduleName, const Data& loadData = {});
    template <class LoadData>
    requires requires { LoadData::key; }
    bool openOrTell(LoadData loadData) { return openOrTell(LoadData::key, Data(std::move(loadData))); }
    void close(std::string_view moduleName, const Data& loadData = {});

    bool isOpen(std::string_view moduleName) const; // also while it opens
    std::optional<ModuleState> getModuleState(std::string_view moduleName) const;
    Modulable* getModule(std::string_view moduleName) const;
    const ModuleCfg* getModuleCfg(std::string_view moduleName) const;
    bool exists(std::string_view moduleName) const; // its class too: the table also has rows of what isn't built yet
    bool isMainLayerModule(std::string_view moduleName) const;
    std::vector<std::string> openModules() const;

    // A closed module is kept for its time; this check then disposes one a tick.
    void setAutoDestroyModule(bool start, double checkTime = 10);
    void closeAllModuleOnLayers(const std::set<int>& layers, const std::set<std::string>& except = {});
    void disposeModule(std::string_view moduleName);
    void disposeAllModules(const std::set<std::string>& except = {});

private:
    struct Entry {
        Ref<Modulable> module;
        ModuleState state = MODULE_CLOSED;
        std::optional<double> closedAt; // while it is kept after its closing
        // One that is closed or disposed while it loads finishes its load first, so that nothing of it is left behind.
        bool isLoading = false, endsAfterLoad = false;
        Data closedWith{}, openedWith{};
    };
    Entry* find(std::string_view moduleName);
    Entry* create(std::string_view moduleName, const ModuleCfg& cfg);
    bool loadAnew(const std::string& moduleName, const Data& loadData);
    void load(const std::string& moduleName, Entry& entry, const Data& loadData);
    void renewScreens(); // they may tell what an answer that was lost would have changed
    void closeModule(std::string_view moduleName, const Data& loadData);
    void onModuleLoadedHandler(const std::string& moduleName);
    void onModuleUnloadedHandler(const std::string& moduleName);
    void onAutoDisposeModule();

    std::map<std::string, Entry, std::less<>> _modules;
    std::set<std::string, std::less<>> _closingOthers, _openingOthers; // screens of the table may name each other
    bool _isStart = false;
};

} // namespace zk
