#pragma once
#include "module/DelayedDisposal.h"
#include "module/PageHost.h"

namespace zk {

// A page inside a screen: a tab, a panel, an info page. It lives in a container node from the start, loads once, and is
// shown and hidden with its root. Its owner, most often a PageHost, disposes it; its nodes then vanish over the
// following frames.
class BasePage : public Processable {
public:
    explicit BasePage(Node* container);

    void load(const Data& loadData = {}) override; // nothing while it is loaded
    void unload() override;
    void dispose() override;
    virtual void showPage();
    virtual void hidePage();
    virtual void onChosen(const Data&) {} // after each showPage by a tab or a link, with what the screen was asked for
    void putInto(Node* container);
    void pos(float x, float y) { _root->pos(x, y); }
    void setLocalZOrder(int z) { _root->z(z); }
    void pushTextureKey(std::string_view textureKey); // dropped with the page, if nobody else holds it
    template <class T> void pushToDelayDispose(T item) { _disposal.push(std::move(item)); }
    Node* getRoot() const { return _root.get(); }
    bool renewPage() { return _pages.renew(); } // its own, false when it shows none

protected:
    std::string className() const;

    Ref<Node> _container;
    Ref<Node> _root;
    PageHost _pages; // its own, if it has tabs

private:
    DelayedDisposal _disposal;
};

} // namespace zk
