/*
 * Frames the loading and ending of a module with its registrations and events, leaving the content
 * to doLoad and doUnLoad. ModuleManager calls it and also listens to the LOADED and UNLOADED
 * events sent from here, by which it moves its own state on.
 */
#include "module/Modulable.h"

#include "core/Questions.h"
#include "events/Module.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"

namespace zk {

void Modulable::load(const Data& loadData) {
    Ref<Modulable> held = this; // it may close itself while it loads
    _isLoaded = true;
    registerAll(true);
    the<EventManager>().dispatchEvent(EventName::MODULABLE_LOAD, _moduleName);
    bool isScreen = _moduleCfg && _moduleCfg->onLayer == LAYER::FRAME_LAYER;
    the<Questions>().whileOpening(isScreen ? this : nullptr, [&] { doLoad(loadData); });
    the<EventManager>().dispatchEvent(EventName::MODULABLE_LOADED, _moduleName);
}

void Modulable::unload(const Data& loadData) {
    // The UNLOADED event below can make ModuleManager drop and dispose this module while the
    // method still runs.
    Ref<Modulable> held = this;
    _isLoaded = false;
    registerAll(false);
    the<EventManager>().dispatchEvent(EventName::MODULABLE_UNLOAD, _moduleName);
    doUnLoad(loadData);
    the<EventManager>().dispatchEvent(EventName::MODULABLE_UNLOADED, _moduleName);
}

void Modulable::dispose() {
    the<UIManager>().disposeTexture(_moduleName);
    // The exchange ends the registrations once, even when unload has already done so.
    if (std::exchange(_isLoaded, false)) registerAll(false);
    markDisposed(); // so that its end is not a second closing
    Processable::dispose();
}

void Modulable::closeSelf() { the<ModuleManager>().close(_moduleName); }

void Modulable::pushTextureKey(std::string_view textureKey) {
    the<UIManager>().pushTextureKey(_moduleName, textureKey);
}

} // namespace zk
