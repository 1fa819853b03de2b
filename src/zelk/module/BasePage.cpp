/*
 * Ties a page's root node to its container and its life: loading shows the root, unloading hides
 * it, and disposal unloads first and then leaves the nodes to DelayedDisposal, which empties the
 * root in later steps.
 */
#include "module/BasePage.h"

#include "module/UIManager.h"

#include <typeinfo>

namespace zk {

BasePage::BasePage(Node* container) : _container(container), _root(new Node) { BasePage::showPage(); }

std::string BasePage::className() const { return typeid(*this).name(); }

void BasePage::load(const Data& loadData) {
    if (isLoaded()) return;
    BasePage::showPage();
    Processable::load(loadData);
}

void BasePage::unload() {
    if (!isLoaded()) return;
    _pages.unload();
    Processable::unload();
    BasePage::hidePage();
}

void BasePage::dispose() {
    if (isDisposed()) return;
    unload();
    _pages.dispose();
    markDisposed();
    // The container is let go and Processable disposed only once the root is gone.
    _disposal.start(this, "BasePage", _root, [this] {
        the<UIManager>().disposeTexture(className());
        _container = nullptr;
        Processable::dispose();
    });
}

void BasePage::showPage() {
    if (_root && _container && !_root->parent()) _container->addChild(_root.get());
}

void BasePage::putInto(Node* container) {
    if (_container.get() == container) return;
    // Remembered before detaching, so that a hidden page stays hidden in its new container.
    bool isShown = _root->parent();
    _root->detach();
    _container = container;
    if (isShown) BasePage::showPage();
}

void BasePage::hidePage() {
    if (_root) _root->detach();
}

void BasePage::pushTextureKey(std::string_view textureKey) { the<UIManager>().pushTextureKey(className(), textureKey); }

} // namespace zk
