#pragma once
#include "module/DelayedDisposal.h"
#include "module/Modulable.h"
#include "module/PageHost.h"

#include <vector>

namespace zk {

// Base of every screen. Its root stands at the centre of the screen, on the layer that the module table tells, while
// the screen is open. What a screen adds to the root while it is open goes when it closes; what is to stay for as long
// as the screen is kept is made in build().
class UIModule : public Modulable {
public:
    UIModule();

    void dispose() override;
    void onClose(); // with its sound; closeSelf() does without
    Node* getRoot() const { return _root.get(); }
    // Loads the page that is seen anew; false when none is, or when it tells no more than the screen gives it.
    virtual bool renewPage() { return _pages.renew(); }
    template <class T> void pushToDelayDispose(T item) { _disposal.push(std::move(item)); }

protected:
    virtual void build() {} // once, before the first load
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

    // The steps of an opening and a closing, for screens that part them.
    virtual void resetInfoMap(const Data&) {} // take over the load data
    virtual void createInfoPage() {}          // build the screen under the root
    virtual void updateInfoPage() {}          // redraw it
    virtual void releaseInfoPage() {}         // before the root is taken off the screen

    Ref<Node> _root;
    PageHost _pages; // its tabs, if it has any

private:
    void updateScale();
    void removeAdded();

    DelayedDisposal _disposal;
    std::vector<Ref<Node>> _kept; // the root's nodes that outlast a closing
    bool _isBuilt = false;
};

} // namespace zk
