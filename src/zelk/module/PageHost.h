#pragma once
#include "base/Data.h"
#include "base/Object.h"

#include <string>
#include <string_view>
#include <vector>

namespace zk {

class BasePage;
class Node;

// The pages of a screen with tabs, by name: each is made when it is first chosen, and one is seen at a time. Every
// screen and every page has such a host, `_pages`, and unloads and disposes it with itself:
//
//     _pages.show("CopyPetPage", _place, CopyData{...});
//
// A page registers itself with ZK_PAGE(CopyPetPage) in its source file, so that no screen needs to know its class. In
// place of one that the client doesn't have yet stands a word about it.
class PageHost {
public:
    // Loads the page if it isn't, and shows it alone. Its onChosen gets the load data too, each time.
    void show(std::string_view name, Node* container, const Data& loadData = {});
    void hide();
    bool renew();  // loads the page that is seen anew, or the one within it; false when there is none
    void unload(); // each page loads again when it is next shown
    void dispose();

    BasePage* current() const { return _current.get(); } // nothing while none is shown
    BasePage* find(std::string_view name) const;         // nothing before it was first shown

private:
    struct Entry {
        std::string name;
        Ref<BasePage> page;
    };
    std::vector<Entry> _made; // in this order
    Weak<BasePage> _current;
    Data _shownWith;
};

// All pages that were named with ZK_PAGE. A class in a namespace of its own carries it: ZK_PAGE(bag::InfoPage).
struct PageEntry {
    using Make = BasePage* (*)(Node* container);
    PageEntry(std::string_view name, Make make);
    static bool has(std::string_view name);
    static std::vector<std::string> toldTwice(); // none in a sound client
};
#define ZK_PAGE_NAMED(Class, line) ZK_PAGE_ENTRY(Class, line)
#define ZK_PAGE_ENTRY(Class, line)                                                                                     \
    static const ::zk::PageEntry pageEntry##line(                                                                      \
        #Class, [](::zk::Node* container) -> ::zk::BasePage* { return new Class(container); });
#define ZK_PAGE(Class) ZK_PAGE_NAMED(Class, __LINE__)

} // namespace zk
