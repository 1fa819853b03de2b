#pragma once
#include "module/BasePage.h"

#include <map>
#include <utility>

namespace zk {

// The pages of a screen with tabs: each is made when it is first chosen, and one is seen at a time. The screen unloads
// them when it closes and disposes them with itself.
class PageHost {
public:
    using Make = Ref<BasePage> (*)(Node* container);
    template <class Page> static Ref<BasePage> make(Node* container) { return new Page(container); }

    void show(int key, Make make, Node* container, const Data& loadData = {}) {
        hide();
        Ref<BasePage>& page = _pages[key];
        if (!page) page = make(container);
        _current = page.get();
        if (!page->isLoaded()) page->load(loadData);
        page->showPage();
    }
    void hide() {
        if (BasePage* page = std::exchange(_current, nullptr)) page->hidePage();
    }
    void unload() {
        hide();
        for (auto& [key, page] : _pages) page->unload();
    }
    void dispose() {
        unload();
        for (auto& [key, page] : std::exchange(_pages, {})) page->dispose();
    }

private:
    std::map<int, Ref<BasePage>> _pages;
    BasePage* _current = nullptr;
};

} // namespace zk
