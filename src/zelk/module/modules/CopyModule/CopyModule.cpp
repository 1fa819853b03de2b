/*
 * Shows a window of copies sorted into groups, one page at a time. Whatever picks a copy, be it
 * the opening data, a group tab, a button or an event, ends in select(), which remembers the row,
 * marks its group, rebuilds the buttons and loads the page. The look-ups pass over rows that
 * offers() rejects, so a subclass narrows the hall there. _row has to name an offered row before
 * the buttons are built. Red points are read when a button is made and pushed to onRed()
 * afterwards.
 */
#include "module/modules/CopyModule/CopyModule.h"

#include "base/Log.h"
#include "core/RedPointManager.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "events/Main.h"
#include "events/World.h"
#include "module/common/NodeUtil.h"
#include "module/common/choice/TabBar.h"
#include "module/common/choice/TabRow.h"
#include "module/common/item/MoneyBar.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

#include <algorithm>

namespace zk {

ZK_MODULE(CopyModule)

namespace {

constexpr Size ButtonSize{149, 51};
constexpr Point ButtonsAt{-582, 230}, RedAt{67, 23};
constexpr int LastPage = 12;

} // namespace

void CopyModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::COPY_MODULE_SELECT_PAGE, &CopyModule::onSelectPageEvent, isRegister);
    if (isRegister) the<RedPointManager>().addRedListTrigger(hallRedIds(), this, {this, &CopyModule::onRed});
    else the<RedPointManager>().delRedListTrigger(hallRedIds(), this);
}

void CopyModule::build() {
    addFrame();
    _root->add<Sprite>("image/qianghua_xian.png")->pos(-54, 200);
    _buttons = _root->add<Node>();
    _place = _root->add<Node>()->pos(-54, -56);
}

void CopyModule::addFrame() {
    NodeUtil::newBgLevel1(_root.get(),
                          {.title = "word/brenvikta_zi_fubendating.png", .closeFunc = {this, &CopyModule::closeSelf}});
    _tabs = _root->add<TabBar>()->onSelect(
        {this, [this](const std::string& name, int) { return onGroup(std::stoi(name)); }});
    std::vector<TabBar::Tab> tabs;
    for (HallGroup group : HallGroups) {
        std::string number = std::to_string(group.number), end = number + ".png";
        // The tab's name is the bare group number, because onSelect turns it back with std::stoi;
        // any other text there would throw.
        tabs.push_back({number,
                        {"image/zudui_icon_normal_" + end, "image/zudui_icon_pressed_" + end},
                        {"word/fubendating_zi_normal_" + end, "word/fubendating_zi_pressed_" + end}});
    }
    _tabs->loadTabs(std::move(tabs));
}

void CopyModule::markGroup(int group) {
    if (std::string name = std::to_string(group); _tabs->getSelected() != name) _tabs->setSelected(name);
}
void CopyModule::showGroupRed(int group, bool state) { _tabs->setRedPointFun(group, state); }

// ---- opening

bool CopyModule::checkCanOpen(const Data& loadData) {
    // An openPage of 0 asks for no special copy, and then one open copy anywhere is enough. A
    // number that find() does not know is refused without a word, a known but closed one with the
    // message.
    int asked = loadData.as<CopyData>().openPage;
    if (asked && !find(asked)) return false;
    if (asked ? find(asked)->isOpen() : firstOfAll() != nullptr) return true;
    the<TipsWordManager>().showWord("副本大厅尚未开启");
    return false;
}

void CopyModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _loadData = loadData.as<CopyData>();
    the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, true);
    the<EventManager>().dispatchEvent(EventName::MAIN_ICON_SHOW_GUIDE, IconGuideEvent{});
    updateMoney(_root.get());
    const HallRow* first = find(_loadData.openPage);
    // Without a usable wish the first group with something open decides.
    if (!first) first = firstOfAll();
    if (first) select(first->row);
    the<AudioManager>().playAudio(2001);
}

void CopyModule::reOpenUpdate(const Data& loadData) {
    const HallRow* row = find(loadData.as<CopyData>().openPage);
    // The window is already up here, so a closed or unknown wish leaves the present page alone.
    if (row && row->isOpen()) select(row->row);
}

void CopyModule::doUnLoad(const Data& loadData) {
    the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, false);
    UIModule::doUnLoad(loadData);
    the<AudioManager>().playAudio(2002);
}

// ---- choosing

const HallRow* CopyModule::find(int row) const {
    auto rows = HallRow::all();
    auto found = std::ranges::find(rows, row, &HallRow::row);
    // The pointer outlives the local rows, so this counts on all() giving a view of rows that
    // last.
    return found == rows.end() || !offers(*found) ? nullptr : &*found;
}

const HallRow* CopyModule::firstOf(int group) const {
    const HallRow* first = nullptr;
    bool isAnyOpen = false;
    for (const HallRow& row : HallRow::all()) {
        if (row.group != group || !offers(row)) continue;
        // The open state does not matter for the choice of first: with a closed row followed by an
        // open one, the closed row is returned, since one open row opens the group.
        if (!first) first = &row;
        isAnyOpen |= row.isOpen();
    }
    return isAnyOpen ? first : nullptr;
}

const HallRow* CopyModule::firstOfAll() const {
    for (HallGroup group : HallGroups)
        if (const HallRow* first = firstOf(group.number)) return first;
    return nullptr;
}

void CopyModule::select(int row) {
    const HallRow* chosen = find(row);
    if (!chosen) return;
    // Set before markGroup(): should marking the tab report back to onGroup(), that finds the
    // group already showing and does not select a second time.
    _row = row;
    markGroup(chosen->group);
    updateTopBtnList();
    _pages.unload(); // each choice loads its page afresh
    _pages.show(chosen->page, _place.get(), _loadData);
    _loadData.quickJoin = false; // once
}

bool CopyModule::onGroup(int group) {
    const HallRow* first = firstOf(group);
    if (!first) the<TipsWordManager>().showWord("该副本未开启");
    else if (!find(_row) || find(_row)->group != group) select(first->row);
    return first != nullptr;
}

void CopyModule::onSelectPageEvent(const IndexEvent& event) {
    if (event.index < 0 || event.index > LastPage)
        return WRITE_ERROR("on select page error,page index is wrong", "copy module");
    // An index within range that has no offered row ends in select() without effect.
    select(event.index);
}

void CopyModule::updateTopBtnList() {
    _buttons->removeChildren();
    std::vector<const HallRow*> rows;
    std::vector<std::string> titles;
    for (const HallRow& row : HallRow::all()) {
        // find() is not checked here, so this may only run once select() has put an offered row
        // into _row.
        if (row.group != find(_row)->group || !offers(row)) continue;
        rows.push_back(&row);
        titles.emplace_back(row.title);
    }
    // The rows are captured by value because the local list is gone when a button is tapped. Tabs
    // count from 1, the list from 0.
    auto onTap = [this, rows](int tab) {
        const HallRow& row = *rows[std::size_t(tab) - 1];
        if (row.row == _row) return;
        if (row.isOpen()) return select(row.row);
        // The page does not change, so the buttons are built anew to mark the copy of _row again.
        updateTopBtnList();
        the<TipsWordManager>().showWord("该副本未开启");
    };
    _copies = _buttons->add<TabRow>(titles, ButtonSize, Callback<void(int)>{this, onTap}, 24.f)->pos(ButtonsAt);
    for (int i = 1; i <= int(rows.size()); ++i) {
        const HallRow& row = *rows[std::size_t(i) - 1];
        // The red id serves as tag, by which onRed() finds the button again.
        Node* tab = _copies->tab(i)->tag(row.redId);
        if (row.row == _row) _copies->select(i);
        UIUtil::updateObjRedWid(tab, the<RedPointManager>().getRedState(row.redId), RedAt);
    }
}

void CopyModule::onRed(int redId, bool state) {
    // Group ids are tried first; what is left belongs to a single copy. Only the chosen group has
    // buttons, and those of another group read their state when they are built.
    for (HallGroup group : HallGroups)
        if (group.redId == redId) return showGroupRed(group.number, state);
    if (_copies) UIUtil::updateObjRedWid(_copies->childByTag(redId), state, RedAt);
}

} // namespace zk
