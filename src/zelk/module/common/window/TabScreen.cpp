/*
 * Runs a screen whose tabs and pages come from a table. A tap or select() goes through the tab bar
 * to onSelectTab, which checks that the page is open and may be left, and then calls show(),
 * directly or by way of the select event. show() swaps the page and hands it the data the screen
 * was opened with, once. doLoad picks the first page, and doUnLoad forgets it again.
 */
#include "module/common/window/TabScreen.h"

#include "core/SchedulerCaller.h"
#include "engine/AudioManager.h"
#include "events/World.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/MoneyBar.h"
#include "state/player/FuncManager.h"

#include <algorithm>
#include <charconv>

namespace zk {
namespace {

constexpr Point Middle{-54, -24}; // of the window's room
constexpr int OpenSound = 2001, CloseSound = 2002;
constexpr double FirstPageAfter = .03; // the frame shows at once, what it holds a moment later

} // namespace

TabScreen::TabScreen(std::string_view title, std::span<const Page> pages, std::string_view selectEvent)
    : _title(title), _selectEvent(selectEvent), _table(pages) {}

const TabScreen::Page* TabScreen::find(int number) const {
    auto page = std::ranges::find(_table, number, &Page::number);
    return page == _table.end() ? nullptr : &*page;
}

// The one that is asked for, whether it is open or not; else the first open one, if any is.
const TabScreen::Page* TabScreen::firstPage(const Data& loadData) const {
    // A locked page is returned too, so that checkCanOpen can tell the player why it doesn't open.
    if (const Page* asked = find(askedPage(loadData))) return asked;
    auto open = std::ranges::find_if(
        _table, [this](const Page& page) { return hasTab(page) && the<FuncManager>().getFuncState(page.funcId); });
    // With no open page it falls back on the first of the table, so the table must not be empty.
    return open == _table.end() ? &_table.front() : &*open;
}

bool TabScreen::checkCanOpen(const Data& loadData) {
    return the<FuncManager>().checkLevelAndShowError(firstPage(loadData)->funcId);
}

void TabScreen::reOpenUpdate(const Data& loadData) {
    int asked = loadData.empty() ? 0 : askedPage(loadData);
    if (!find(asked)) return;
    _asked = loadData;
    // select() would stop at the page that shows already, so the new data would not reach it;
    // show() loads it again.
    if (asked == _selected) show(asked);
    else select(asked);
    // If the page was refused, its data must not reach the next one the player taps.
    _asked = {};
}

void TabScreen::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    if (!_selectEvent.empty()) addEvent(_selectEvent, &TabScreen::show, isRegister);
}

void TabScreen::build() {
    NodeUtil::newBgLevel1(_root.get(), {.title = _title, .closeFunc = {this, &TabScreen::closeSelf}});
    _place = _root->add<Node>()->pos(Middle);
    _tabs = _root->add<TabBar>()->onSelect({this, &TabScreen::onSelectTab});
    loadTabs();
}

void TabScreen::loadTabs() {
    std::vector<TabBar::Tab> tabs;
    for (const Page& page : _table)
        if (hasTab(page)) tabs.push_back({std::to_string(page.number), page.icons, page.words});
    _tabs->loadTabs(std::move(tabs));
}

void TabScreen::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, true);
    updateMoney(_root.get());
    for (const Page& page : _table) updateRed(page.number);
    _asked = loadData;
    // _selected is still 0 if the page was refused, since show() alone sets it; then the first
    // page of the table is tried.
    auto first = [this, number = firstPage(loadData)->number] {
        select(number);
        // The player has heard why it isn't that one.
        if (!_selected && hasTab(_table.front())) select(_table.front().number);
    };
    // The first opening waits a moment before filling the page; later ones fill it at once.
    if (std::exchange(_wasOpen, true)) first();
    else the<SchedulerCaller>().addCaller(_moduleName + "_delayUpdateSelected", {this, first}, 1, FirstPageAfter);
    the<AudioManager>().playAudio(OpenSound);
}

void TabScreen::doUnLoad(const Data& loadData) {
    // A screen closed within that moment must not select a page afterwards.
    the<SchedulerCaller>().removeCaller(_moduleName + "_delayUpdateSelected");
    _selected = 0;
    the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, false);
    UIModule::doUnLoad(loadData);
    the<AudioManager>().playAudio(CloseSound);
}

void TabScreen::select(int number) { _tabs->setSelected(std::to_string(number)); }

// A page without a tab leaves all tabs unmarked.
bool TabScreen::onSelectTab(const std::string& name) {
    int number = 0;
    std::from_chars(name.data(), name.data() + name.size(), number);
    const Page* page = find(number);
    if (!page || !the<FuncManager>().checkLevelAndShowError(page->funcId)) return false;
    // A page that wasn't ready has a number but no current page, so another tap on its tab gets
    // through and tries again.
    if (number == _selected && _pages.current()) return true; // it shows already
    if (_selected && _selected != number && !mayLeave(number)) return false;
    if (_selectEvent.empty()) show(number);
    else the<EventManager>().dispatchEvent(_selectEvent, number);
    return true;
}

void TabScreen::show(int number) {
    const Page* page = find(number);
    if (!page || !the<FuncManager>().getFuncState(page->funcId)) return;
    _selected = number;
    if (!hasTab(*page)) _tabs->mark("");
    beforePage(*page);
    _pages.hide();
    // The data is taken out as it is used, so later pages get an empty one. If the page isn't
    // ready, it stays for the next show().
    if (isReady(*page)) _pages.show(page->name, _place.get(), dataFor(*page, std::exchange(_asked, {})));
}

void TabScreen::updateRed(int number) {
    if (const Page* page = find(number); page && hasTab(*page)) _tabs->setRedPointFun(number, isRed(*page));
}

} // namespace zk
