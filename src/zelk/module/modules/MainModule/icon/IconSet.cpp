/*
 * Builds the icons from table rows, keeps them by id and answers which are open and in what order
 * they stand. Icons of the wanted rows hang under Root, and the ones they list hang under them;
 * red marks are counted up along these parent links. Pointers to a MainIcon stay valid while
 * others are added, but build() and clear() end them. Two free functions fly items to an icon and
 * open the screen behind one.
 */
#include "module/modules/MainModule/icon/IconSet.h"

#include "core/Tables.h"
#include "engine/Action.h"
#include "module/ModuleManager.h"
#include "state/battle/GoldBattleManager.h"
#include "state/people/GangManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/task/TaskManager.h"

#include <algorithm>

namespace zk {
namespace {

// Without a '|' find() gives npos and the whole name is the key. The result is a view into the
// argument.
std::string_view keyOf(std::string_view moduleName) { return moduleName.substr(0, moduleName.find('|')); }

// Names behind which a service chooses the screen, with one of those.
struct Choice {
    std::string_view name, module;
    void (*open)();
};
constexpr Choice Choices[] = {
    {"Gang", "GangMain", [] { the<GangManager>().openGangModule(); }},
    {"GoldBattle", "GoldBattle", [] { the<GoldBattleManager>().openBattleModule(); }},
    {"HideTask_NewBie", "TaskReceiveHide", [] { the<TaskManager>().onClickMainIconHideTask(); }},
};

} // namespace

// Two passes: first the icons of these rows, then the children they list. The second pass walks a
// copy of the map, because add() inserts into the real one, so children of children are not
// followed. A child listed by two icons goes to the one with the lower id, as it is found from
// then on.
void IconSet::build(const std::vector<int>& rows, IconCell::Listener onTap) {
    clear();
    auto& table = require<MainIconConfig>();
    for (auto& [key, cfg] : table)
        if (std::find(rows.begin(), rows.end(), cfg.rowIndex) != rows.end()) add(int(key.number), cfg, Root, onTap);
    // What has a place of its own in a row stays there.
    for (auto& [id, icon] : std::map(_icons))
        for (int child : icon.cfg->iconList)
            if (MainIconConfig* row = table.find(child); row && !find(child)) add(child, *row, id, onTap);
}

void IconSet::add(int id, MainIconConfig& cfg, int parentId, const IconCell::Listener& onTap) {
    MainIcon& icon = _icons[id];
    icon.id = id, icon.cfg = &cfg, icon.parentId = parentId;
    // A child's module is filed under its parent, the icon that stands in the row, so showReturn
    // flashes that one. Several icons may share a key.
    if (std::string_view key = keyOf(cfg.moduleName); !key.empty()) _ofModule.emplace(key, parentId ? parentId : id);
    const auto& look = cfg.params;
    icon.cell = new IconCell({.image = cfg.imageName,
                              .name = cfg.name,
                              .bgImg = look.bgImg,
                              .bgImgScaleX = look.bgImgScaleX.value_or(0),
                              .bgImgScaleY = look.bgImgScaleY.value_or(0),
                              .noWordBg = look.noWordBg},
                             id, onTap);
    icon.cell->effectState = cfg.effect;
    icon.cell->effectId = look.effectId;
    icon.cell->iconWidth = float(look.width);
}

// What the client has set through setClientState and setClosed is kept, so it holds for the next
// build too.
void IconSet::clear() {
    for (auto& [id, icon] : _icons) {
        icon.cell->disposeEffect();
        icon.cell->detach();
    }
    _icons.clear();
    _ofModule.clear();
    _rootRed = 0;
}

MainIcon* IconSet::find(int id) {
    auto found = _icons.find(id);
    return found == _icons.end() ? nullptr : &found->second;
}

IconCell* IconSet::cell(int id) {
    MainIcon* icon = find(id);
    return icon ? icon->cell.get() : nullptr;
}

// Places of 0 or less mean "not shown in this state". Equal places keep the order of ids, since
// the map is walked by id and the sort is stable.
std::vector<MainIcon*> IconSet::inRow(int row, bool folded) {
    auto place = [folded](const MainIcon* icon) { return folded ? icon->cfg->conIndex : icon->cfg->expIndex; };
    std::vector<MainIcon*> found;
    for (auto& [id, icon] : _icons)
        if (icon.cfg->rowIndex == row && icon.parentId == Root && place(&icon) > 0) found.push_back(&icon);
    std::stable_sort(found.begin(), found.end(),
                     [&](const MainIcon* a, const MainIcon* b) { return place(a) < place(b); });
    return found;
}

bool IconSet::isOpen(const MainIcon& icon) const {
    const MainIconConfig& cfg = *icon.cfg;
    int level = the<RoleManager>().getLevel();
    // A closeLevel of 0 means none. With openLevel 30 and closeLevel 50 the icon is open from 30
    // to 49.
    if (level < cfg.openLevel || (cfg.closeLevel && level >= cfg.closeLevel)) return false;
    if (auto closed = _closed.find(icon.id); closed != _closed.end() && closed->second) return false;
    if (cfg.funcId) return the<FuncManager>().getFuncState(cfg.funcId);
    // Without a function the icon is closed until setClientState has opened it.
    auto state = _clientStates.find(icon.id);
    return state != _clientStates.end() && state->second;
}

std::vector<Ref<Node>> IconSet::openChildren(const MainIcon& icon) {
    std::vector<Ref<Node>> cells;
    for (int id : icon.cfg->iconList)
        if (MainIcon* child = find(id); child && child->parentId == icon.id && isOpen(*child))
            cells.push_back(child->cell);
    return cells;
}

// An id not seen before counts as false, so setting it to false reports no change.
bool IconSet::setClientState(int id, bool open) { return std::exchange(_clientStates[id], open) != open; }
bool IconSet::setClosed(int id, bool closed) { return std::exchange(_closed[id], closed) != closed; }

// Counts go up the whole way; whatever turns from 0 to 1 shows its dot, and back.
void IconSet::setRed(int id, bool on) {
    MainIcon* icon = find(id);
    // For an icon without children this ignores repeats: a second "on" finds 1 and a second "off"
    // finds 0, so its parent is not counted twice.
    if (!icon || (on ? icon->red > 0 : icon->red != 1)) return;
    for (;;) {
        // With children A and B under P: A on gives P 1 and a dot, B on gives P 2, A off gives 1
        // and the dot stays, B off gives 0 and removes it.
        icon->red += on ? 1 : -1;
        if (on && icon->red == 1) icon->cell->showDot();
        if (!on && icon->red == 0) icon->cell->removeState();
        if (!icon->parentId) break;
        icon = find(icon->parentId);
    }
    _rootRed += on ? 1 : -1;
    // Told just at the edges, at 1 going up and at 0 going down.
    if (_rootRed == (on ? 1 : 0)) onRoot(on);
}

void IconSet::showReturn(std::string_view moduleName) {
    for (auto [at, end] = _ofModule.equal_range(moduleName); at != end; ++at)
        if (IconCell* icon = cell(at->second); icon && icon->isRunning()) icon->showGoldEffect();
}

void flyItems(const ItemFlightEvent& event, Node* row, Point to) {
    for (const Ref<Node>& cell : event.cells) {
        // The cell's position is one on the screen and must be turned into the row's coordinates
        // before the cell joins it; `to` is in those already.
        cell->pos(row->fromScreen(cell->pos()));
        row->addChild(cell.get(), 19999);
        cell->run(sequence({moveTo(float(event.time), to), removeSelf()}));
    }
}

void openFeature(std::string_view moduleName) {
    std::string_view key = keyOf(moduleName);
    auto& modules = the<ModuleManager>();
    // For these names the module is looked up first: if it exists, the service decides what to
    // open, otherwise openOrTell deals with it.
    for (const Choice& choice : Choices)
        if (choice.name == key)
            return modules.exists(choice.module) ? choice.open() : void(modules.openOrTell(choice.module));
    Data data;
    // "Bag|2" has a key of 3 characters, so the page starts at 4 and is "2". Without a '|' the
    // data stays empty.
    if (key.size() < moduleName.size()) data = LoadFields{{"openPage", std::string(moduleName.substr(key.size() + 1))}};
    modules.openOrTell(key, data);
}

} // namespace zk
