/*
 * Makes pages by name from a registry and shows one of them at a time within a host. Static
 * PageEntry objects fill the registry; show takes a page from _made, or creates it there, then
 * loads and shows it. _made keeps the pages alive, while _current only points weakly to the one
 * that is seen.
 */
#include "module/PageHost.h"

#include "base/Log.h"
#include "core/Questions.h"
#include "engine/Label.h"
#include "module/BasePage.h"
#include "module/util/Palette.h"

#include <algorithm>
#include <map>

namespace zk {
namespace {

struct Known {
    PageEntry::Make make = nullptr;
    int told = 0;
};
// Static objects in other source files register here in an order that isn't fixed, so the map is
// created on first use.
std::map<std::string, Known, std::less<>>& known() {
    static std::map<std::string, Known, std::less<>> all;
    return all;
}

class MissingPage : public BasePage {
public:
    explicit MissingPage(Node* container) : BasePage(container) {
        _root->add<Label>("该功能尚未开放，敬请期待", 24.f, Palette::COLOR_NEW_5);
    }
};

Ref<BasePage> make(std::string_view name, Node* container) {
    auto found = known().find(name);
    if (found != known().end()) return found->second.make(container);
    WRITE_ERROR("there is no page " + std::string(name), "Module");
    return new MissingPage(container);
}

} // namespace

PageEntry::PageEntry(std::string_view name, Make make) {
    Known& entry = known()[std::string(name)];
    // A second registration of a name replaces the first maker and raises the count to 2, which
    // toldTwice reports.
    entry = {make, entry.told + 1};
}
bool PageEntry::has(std::string_view name) { return known().contains(name); }
std::vector<std::string> PageEntry::toldTwice() {
    std::vector<std::string> names;
    for (const auto& [name, entry] : known())
        if (entry.told > 1) names.push_back(name);
    return names;
}

BasePage* PageHost::find(std::string_view name) const {
    auto found = std::ranges::find(_made, name, &Entry::name);
    return found == _made.end() ? nullptr : found->page.get();
}

void PageHost::show(std::string_view name, Node* container, const Data& loadData) {
    hide();
    Ref<BasePage> page = find(name);
    if (!page) {
        page = make(name, container);
        _made.push_back({std::string(name), page});
    }
    // Set before the load, so that a page that hides itself or chooses another is noticed by the
    // checks below.
    _current = page.get();
    _shownWith = loadData;
    page->putInto(container); // a screen may build its nodes anew each time
    the<Questions>().whileOpening(page.get(), [&] {
        if (!page->isLoaded()) page->load(loadData);
        // It may have closed its screen meanwhile, or chosen another page.
        if (_current.get() == page.get() && page->isLoaded()) page->showPage();
        if (_current.get() == page.get() && page->isLoaded()) page->onChosen(loadData);
    });
}

// The other pages load again when they are next shown.
bool PageHost::renew() {
    Ref<BasePage> page = _current.get();
    if (!page) return false;
    // A copy is walked, because an unload may itself change _made.
    for (const Entry& other : std::vector(_made))
        if (other.page != page) other.page->unload();
    if (page->renewPage()) return true;
    auto entry = std::ranges::find(_made, page, &Entry::page);
    // The container is read before the unload, as show needs it to put the page back.
    Node* place = page->getRoot()->parent();
    if (entry == _made.end() || !place) return false;
    page->unload();
    show(std::string(entry->name), place, Data(_shownWith));
    return true;
}

void PageHost::hide() {
    // Emptied before hidePage, so that code called from there finds no current page.
    Ref<BasePage> page = std::exchange(_current, {}).get();
    if (page) page->hidePage();
}

void PageHost::unload() {
    hide();
    for (const Entry& entry : std::vector(_made)) entry.page->unload();
}

void PageHost::dispose() {
    unload();
    // The list is emptied first, so that find no longer hands out a page that is being disposed.
    for (const Entry& entry : std::exchange(_made, {})) entry.page->dispose();
}

} // namespace zk
