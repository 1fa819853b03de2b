#pragma once
#include "core/ClassRegistry.h"
#include "core/Processable.h"
#include "tables/Module.h"

namespace zk {

// Base of everything that is opened by its key. A module registers itself with ZK_MODULE(ShopModule) in its source
// file; the module table tells its key, its layer and how long it is kept.
class Modulable : public Processable {
public:
    void load(const Data& loadData = {}) override;
    void unload() override { unload(Data()); }
    void unload(const Data& loadData);
    void dispose() override;

    // Called in place of a load when the module is opened again while it is open.
    virtual void reOpenUpdate(const Data&) {}
    // Asked before each load; false refuses the opening.
    virtual bool checkCanOpen(const Data&) { return true; }

    void setModuleName(std::string_view name) { _moduleName = name; }
    const std::string& getModuleName() const { return _moduleName; }
    void setModuleCfg(const ModuleCfg* cfg) { _moduleCfg = cfg; }
    void closeSelf();
    void pushTextureKey(std::string_view textureKey); // dropped with the module, if nobody else holds it

protected:
    virtual void doUnLoad(const Data&) {} // after the registrations have ended

    std::string _moduleName;
    const ModuleCfg* _moduleCfg = nullptr;
};

#define ZK_MODULE(Class) ZK_CLASS(Class)

} // namespace zk
