/*
 * Carries a screen from its first load to its disposal. doLoad() builds the lasting nodes once,
 * then places the root, puts it on its layer, takes over the load data and only then has the page
 * created. doUnLoad() releases the page while the root is still attached, and last strips what was
 * added since the build.
 */
#include "module/UIModule.h"

#include "base/Log.h"
#include "engine/Scene.h"
#include "module/LayerManager.h"
#include "module/UIManager.h"

#include <algorithm>

namespace zk {

UIModule::UIModule() : _root(new Node) {}

void UIModule::dispose() {
    if (isDisposed()) return;
    print("开始销毁:" + _moduleName);
    _pages.dispose();
    // The flag is cleared as it is read, so a screen already unloaded is not unregistered again.
    if (std::exchange(_isLoaded, false)) registerAll(false);
    markDisposed();
    _kept.clear();
    _disposal.start(this, "UIModule", _root, [this] { Modulable::dispose(); });
}

void UIModule::onClose() { the<UIManager>().addUICloseEffect(_moduleName); }

void UIModule::doLoad(const Data& loadData) {
    Modulable::doLoad(loadData);
    if (!std::exchange(_isBuilt, true)) {
        build();
        // Taken right after build() and before the page is created, so what the page adds under
        // the root is not counted as lasting.
        _kept = _root->children();
    }
    _root->pos(the<Scene>().centre())->pin(.5f, .5f);
    if (_moduleCfg && _moduleCfg->onLayer) the<LayerManager>().getLayer(_moduleCfg->onLayer)->addChild(_root.get());
    resetInfoMap(loadData);
    createInfoPage();
    updateScale();
}

void UIModule::doUnLoad(const Data& loadData) {
    Modulable::doUnLoad(loadData);
    _pages.unload();
    releaseInfoPage();
    _root->detach();
    removeAdded();
}

void UIModule::removeAdded() {
    // The loop runs over a copy, because remove() changes the root's own list.
    std::vector<Ref<Node>> children = _root->children();
    for (const Ref<Node>& child : children)
        if (std::none_of(_kept.begin(), _kept.end(), [&](const Ref<Node>& kept) { return kept.get() == child.get(); }))
            child->remove();
}

void UIModule::updateScale() {
    // Without both sizes the scale stays as it is, and a 0 would make no usable ratio.
    if (!_moduleCfg || !_moduleCfg->realWidth || !_moduleCfg->realHeight) return;
    Size screen = the<Scene>().size();
    float high = float(_moduleCfg->realHeight) / screen.height;
    float wide = float(_moduleCfg->realWidth) / screen.width;
    print("module updateScale " + std::to_string(high) + " " + std::to_string(wide));
    if (wide < high) _root->scale(wide);
}

} // namespace zk
