/*
 * Arranges the bars of icons around the small map: which icons show, where they stand, how they
 * fold and what a tap does. Changes to the rows go through updateIconList, which has layOut place
 * each row and remove what has left it; row 9 can also be renewed alone. _isHide says that the
 * bars are folded, _isAside that they are pushed off the screen for a copy, and _wasFolded what to
 * return to afterwards. Red marks, activities and the opening of new functions are left to helpers
 * that are loaded and unloaded with the module.
 */
#include "module/modules/MainModule/MainIconModule.h"

#include "base/Log.h"
#include "core/Tables.h"
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Clip.h"
#include "engine/Scene.h"
#include "events/Copy.h"
#include "events/Guide.h"
#include "events/World.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/manager/LinkManager.h"
#include "module/modules/MainModule/icon/ActivityIcons.h"
#include "module/modules/MainModule/icon/IconMarks.h"
#include "module/util/UIUtil.h"
#include "protocol/GameEnum.h"
#include "state/activity/BenefitManager.h"
#include "state/copy/CopyManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/world/TaskFindWayManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(MainIconModule)

namespace {

// Where the rows end at the right, and where their icons hide, from the screen's upper right corner. A row grows
// leftward. Folded, the icons that stay share the first one.
struct RowPlace {
    int row;
    Point right, hidden;
    int beside = 0; // the row under the map that it leaves room for
};
// These count from _root, which lies TopMargin below the screen's upper edge: -48 is 68 below that
// edge.
constexpr RowPlace Rows[] = {{1, {-172, -48}, {300, -48}},
                             {2, {-172, -134}, {300, -134}, 11},
                             {3, {-172, -220}, {300, -220}, 12},
                             {11, {-4, -134}, {200, -134}},
                             {12, {-4, -220}, {200, -220}}};
constexpr RowPlace HangupRow{9, {-4, -306}, {300, -306}};
constexpr float RowGap = 24, RowStep = 86, TopMargin = 20, MoveTime = .4f, SlideTime = .5f;
constexpr float MapSide = -165;      // the top rows end at the small map
constexpr float PortraitWidth = 430; // with what stands beside it
constexpr Point BesideHangup{-244, HangupRow.right.y};
constexpr Point Aside{100, 500}, HangupAside{500, 0}; // clear of the screen, also with five rows
constexpr double TapLock = 1;
constexpr int ToggleInterval = 500;

// A new way takes the place of one that a row is on.
void slide(Node* row, Point to) {
    row->stopActions();
    row->run(moveTo(SlideTime, to)->ease("backOut"));
}

} // namespace

MainIconModule::MainIconModule() {
    _marks = new IconMarks(*this);
    _activities = new ActivityIcons(*this);
}

void MainIconModule::dispose() {
    // The opening holds functions that call into this module, so it is stopped before anything is
    // taken down.
    _opening->stop();
    _marks->dispose();
    _activities->dispose();
    UIModule::dispose();
}

void MainIconModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::MAIN_ICON_SHOW_OR_HIDE_UI, &MainIconModule::onShowOrHide, isRegister);
    addEvent(EventName::OPEN_MAIN_ICON_START, &MainIconModule::onOpenStart, isRegister);
    addEvent(EventName::OPEN_MAIN_ICON_DONE, &MainIconModule::onOpenDone, isRegister);
    addEvent(EventName::MAIN_ICON_FUNCTION_UPDATE_EVENT, &MainIconModule::onFunctions, isRegister);
    addEvent(EventName::MAIN_ICON_ALL_ICON_EVENT, &MainIconModule::onAllIcons, isRegister);
    addEvent(EventName::GUIDE_MAIN_ICON_CLICK_EVENT, &MainIconModule::onGuideClick, isRegister);
    addEvent(EventName::GUIDE_OPEN_PURPLE_EQUIP_EVENT, &MainIconModule::onGuideEquip, isRegister);
    addEvent(EventName::GUIDE_EXIT_COPY, &MainIconModule::onGuideExit, isRegister);
    addEvent(EventName::MAIN_ICON_EXPAND_OR_HIDE, &MainIconModule::onExpandOrHide, isRegister);
    addEvent(EventName::MAIN_ICON_SET_CLIENT_STATE, &MainIconModule::onClientState, isRegister);
    addEvent(EventName::STRENGTH_MODULE_CHECK_RED_WIDGET, &MainIconModule::onStrengthen, isRegister);
    // Either event may come first, or both: onEntered moves the bars only if they don't yet stand
    // as the copy wants.
    addEvent(EventName::ENTRANCE_ENTER_END, &MainIconModule::onEntered, isRegister);
    addEvent(EventName::MAIN_MODULE_LOAD_DONE, &MainIconModule::onEntered, isRegister);
    registerCmd(&MainIconModule::onPlayerData, isRegister);
}

void MainIconModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    Size screen = the<Scene>().size();
    _root->pos(screen.width, screen.height - TopMargin)->pin(1, 1)->z(2);
    // Icons of the top rows vanish at the map's edge.
    auto* clip =
        _root->add<ClipNode>(Size{screen.width, screen.height})->pos(MapSide - screen.width, -screen.height / 2);
    clip->pin(0, .5f)->fillScreen();
    // This undoes the offset of the clip, so the top rows count from the same corner as the
    // others: the two x add up to 0, and so do the two y.
    _topRows = clip->add<Node>()->pos(screen.width - MapSide, screen.height / 2)->pin(1, 1);
    _mapDownRows = _root->add<Node>();
    _headerDownRow = _root->add<Node>();
    _hangupRow = _root->add<Node>();
    _tele = _mapDownRows->add<Button>("#main2plist/cm_but_shousuo_normal.png")
                ->pos(MapSide + 12, -22)
                ->clickInterval(ToggleInterval);
    _tele->onTap({this, [this] { setFolded(!_isHide, true); }});
    _red = _mapDownRows->add<Node>()->scale(.8f)->pos(_tele->pos() + Point{13, 16});
    _isHide = true; // a calm view to begin with
    // Set on each load, since the module may be loaded again after its bars were left folded or
    // aside.
    _wasFolded = true, _isAside = _foldsAgain = false;
    _icons->onRoot = [this](bool on) {
        // The old dot goes first, so repeated calls leave one at most.
        _red->removeChildren();
        if (on) _red->addChild(UIUtil::createRedState().get());
    };
    // The icons have to exist before marks are loaded, the stall is closed and the rows are laid
    // out.
    _icons->build({1, 2, 3, 11, 12, 9}, {this, &MainIconModule::onIconCallback});
    _marks->load();
    updateStall();
    updateIconList(false);
    _activities->load();
}

void MainIconModule::doUnLoad(const Data& loadData) {
    _opening->stop();
    _activities->unload();
    _marks->unload();
    // The icons go last, after the helpers that work on them.
    _icons->clear();
    UIModule::doUnLoad(loadData);
}

// ---- the rows

Node* MainIconModule::rowNode(int row) const {
    // Rows 11 and 12 hang under the map, row 9 has its own node, and the rest lie in the clip.
    return row == 9 ? _hangupRow.get() : row > 10 ? _mapDownRows.get() : _topRows.get();
}

// While an activity runs, its own icon tells the time that is left and leads there.
bool MainIconModule::hasOwnIconNow(const MainIcon& icon) {
    // An icon without a module only gathers others, so no activity can stand in for it.
    if (icon.cfg->moduleName.empty()) return false;
    return std::ranges::any_of(require<CopyActConfig>(), [&](const auto& entry) {
        const MainIcon* own = _icons->find(entry.second.iconId);
        const LinkConfig* link =
            own && _icons->isOpen(*own) ? the<LinkManager>().getLinkCfg(entry.second.linkId) : nullptr;
        return link && link->params.module == icon.cfg->moduleName;
    });
}

// From the place of the next icon leftwards. Where the player's portrait begins they go on below.
void MainIconModule::layOut(int row, Point& next, Point hidden, bool animated) {
    // Row 9 is laid out in full even while the bars are folded. The caller's next is moved along,
    // so that a following row can go on where this one ended.
    bool folded = _isHide && row != HangupRow.row;
    // The portrait's right edge, counted from the screen's right side: 430 - 1280 = -850 on a
    // screen 1280 wide.
    float portrait = PortraitWidth - the<Scene>().size().width;
    Point below = folded ? Rows[1].right : BesideHangup;
    std::vector<MainIcon*> shown = _icons->inRow(row, folded);
    std::erase_if(shown, [this](const MainIcon* icon) { return !_icons->isOpen(*icon) || hasOwnIconNow(*icon); });
    for (MainIcon* icon : shown) {
        IconCell* cell = icon->cell.get();
        // With that edge at -850, an icon 80 wide that would begin at -800 needs room down to -880
        // and starts a new line. Folded, this goes from -48 to -134 and then to -220; otherwise
        // the new line is never higher than row 9.
        if (next.x - cell->iconWidth < portrait) next = {below.x, std::min(below.y, next.y - RowStep)};
        Point place{next.x - cell->iconWidth / 2, next.y};
        next.x -= cell->iconWidth;
        // Only an icon that wasn't on the bar begins at the hiding place. The others move on from
        // where they are.
        bool isNew = !cell->parent();
        if (isNew) {
            rowNode(row)->addChild(cell);
            if (animated) cell->pos(hidden);
        }
        if (animated) cell->moveToShow(place, MoveTime);
        else cell->setTarPos(place);
        _marks->updateIconEffect(*cell);
    }
    for (auto& [id, icon] : _icons->all()) {
        // Icons under a parent are passed over, as they may be lent to the box that shows them.
        bool leaves = icon.cfg->rowIndex == row && icon.parentId == IconSet::Root && icon.cell->parent() &&
                      std::find(shown.begin(), shown.end(), &icon) == shown.end();
        // Flagged icons are left on the bar when it folds, even if they aren't among those shown.
        if (!leaves || (folded && icon.cfg->isNotHideAndNotMoveFlag == 1)) continue;
        if (animated) icon.cell->moveToHide(hidden, MoveTime);
        else icon.cell->detach();
    }
}

void MainIconModule::updateIconList(bool animated) {
    // All rows share this point while folded: layOut moves it on, so the icons that stay form one
    // line.
    Point folded = Rows[0].right;
    for (const RowPlace& place : Rows) {
        if (_isHide) {
            layOut(place.row, folded, place.hidden, animated);
            continue;
        }
        float under = 0;
        // Two icons of 80 under the map take 160, so the row beside them ends at -184 instead of
        // -172. A single one changes nothing, as -104 lies further right.
        for (MainIcon* icon : _icons->inRow(place.beside, false))
            if (_icons->isOpen(*icon)) under += icon->cell->iconWidth;
        Point right = place.right;
        if (under > 0) right.x = std::min(right.x, -under - RowGap);
        layOut(place.row, right, place.hidden, animated);
    }
    updateNewListIcon();
    _tele->scaleX(_isHide ? -1.f : 1.f);
    the<EventManager>().dispatchEvent(EventName::MAIN_ICON_ALL_ICON_DONE_EVENT,
                                      std::string(_isHide ? "contract" : "expand"));
}

void MainIconModule::updateNewListIcon() {
    // Row 9 jumps into place without a move, also when the other rows are animated.
    Point right = HangupRow.right;
    layOut(HangupRow.row, right, HangupRow.hidden, false);
}

void MainIconModule::setFolded(bool folded, bool animated) {
    _isHide = folded;
    updateIconList(animated);
}

// A move is shown only if the state changes. A second call still lays the rows out again, which
// brings in icons that have opened since.
void MainIconModule::showIcon() { setFolded(false, _isHide); }
void MainIconModule::hideIcon() { setFolded(true, !_isHide); }

void MainIconModule::slideAway(bool away) {
    // The rows move as a whole here, and the icons keep their places within them. Both flags
    // change together, so coming back also means unfolded.
    _isHide = _isAside = away;
    if (!away) updateIconList(false); // there may be others by now
    Size screen = the<Scene>().size();
    Point aside = away ? Aside : Point();
    slide(_topRows.get(), Point{screen.width - MapSide, screen.height / 2} + aside);
    slide(_mapDownRows.get(), aside);
    _headerDownRow->visible(!away);
    the<EventManager>().dispatchEvent(EventName::MOVE_MIN_MAP, HideEvent{away});
}

void MainIconModule::onShowOrHide(bool show) { _root->visible(show); }

// The menu at the bottom folds or unfolds, and the bars with it.
void MainIconModule::onExpandOrHide(const IconExpandEvent& event) {
    bool folded = !event.isShowIcon;
    _wasFolded = folded; // also when he is back from a copy
    if (folded != _isHide) {
        if (isCopyAside()) {
            slideAway(folded);
        } else {
            setFolded(folded, event.isEffect);
            _headerDownRow->visible(true);
        }
    }
    // Row 9 takes turns with the bars: it comes in when they fold and leaves when they unfold.
    slide(_hangupRow.get(), folded ? Point() : HangupAside);
}

void MainIconModule::onAllIcons(const std::string& word) {
    if (word != "expand" && word != "contract") return;
    slideAway(word == "contract");
    // Here row 9 goes and comes together with the bars, unlike in onExpandOrHide.
    slide(_hangupRow.get(), _isHide ? HangupAside : Point());
    // On the way back updateIconList has already sent this event from within slideAway; only
    // pushing the bars aside still needs it.
    if (_isHide) the<EventManager>().dispatchEvent(EventName::MAIN_ICON_ALL_ICON_DONE_EVENT, word);
}

bool MainIconModule::isCopyAside() const {
    const CopyTypeConfig* copy = the<CopyManager>().getCopyTypeCfg(the<CopyManager>().getCopyType());
    // Outside a known copy type the bars stay.
    return copy && copy->iconState == 1;
}

// In most copies the bars leave their place to the way out.
void MainIconModule::onEntered() {
    updateStall();
    if (isCopyAside() == _isAside) return;
    // Has to be noted before the bars go, since slideAway marks them as folded.
    if (!_isAside) _wasFolded = _isHide;
    onAllIcons(_isAside ? "expand" : "contract");
    // slideAway has brought them back unfolded; if he had folded them before, they fold again
    // without a move.
    if (!_isAside && _wasFolded) setFolded(true, false);
}

// ---- what opens and closes icons

void MainIconModule::onFunctions(const std::string& bar) {
    if (bar != "mainicon") return;
    updateIconList(true);
    _activities->onFunctions();
    if (the<FuncManager>().getNewState().contains(ENUM::FUNC_ID::TOUZI_OPEN))
        the<EventManager>().dispatchEvent(EventName::MAIN_ICON_ADD_TOUZIJIHUA, true);
}

void MainIconModule::onClientState(const IconClientStateEvent& event) {
    // The rows are laid out again only if the icon set reports a change.
    if (_icons->setClientState(event.iconId, event.clientState)) updateIconList(true);
}

void MainIconModule::onStrengthen(bool open) {
    if (_icons->setClosed(ENUM::ICON_ID::STRENGTHEN, !open)) updateNewListIcon();
}

// Stalls stand in the main city only.
void MainIconModule::updateStall() {
    // The state is set first, even if there is no row yet; only the laying out needs one.
    if (_icons->setClosed(ENUM::ICON_ID::STALL, the<RoleManager>().getSceneId() != CopyDef::RoastID) && _hangupRow)
        updateNewListIcon();
}

void MainIconModule::onPlayerData(const GCPlayerDataUpdata& update) {
    // A new level can open icons, so other changes of the player don't touch the rows.
    if (RoleManager::valueIn(update, RoleProp::level)) updateIconList(false);
}

// ---- taps

void MainIconModule::onIconCallback(int id, Point at) {
    if (LOG_LEVEL > 0) WRITE_INFO("click icon index : " + std::to_string(id));
    double now = the<Clock>().running();
    MainIcon* icon = _icons->find(id);
    // The lock holds for all icons together. A tap that comes too early doesn't prolong it, as the
    // time is noted only afterwards.
    if (!icon || now < _lastTap + TapLock) return;
    _lastTap = now;
    auto& modules = the<ModuleManager>();
    const std::string& target = icon->cfg->moduleName;
    // This icon and the stall return early, so the marks aren't told of their taps.
    if (id == ENUM::ICON_ID::TISHI) return openFeature("ElevateTips");
    if (id == ENUM::ICON_ID::STALL) return walkHere({.worldPt = {4238, 2611}});
    if (target.empty()) {
        // Brought up to date just before the children are gathered, so that the box doesn't offer
        // a login gift that is closed.
        _icons->setClosed(BenefitManager::LoginIcon, !the<BenefitManager>().checkLoginOpen());
        std::vector<Ref<Node>> children = _icons->openChildren(*icon);
        if (children.empty()) return openFeature(""); // none of them is open yet
        the<AudioManager>().playAudio(2003);
        // The box hangs under the icon, from a point 40 below the tap.
        modules.open(MainChildIconData{{at.x, at.y - 40}, std::move(children), 0});
    } else {
        openFeature(target);
        // The tapped icon may itself stand in the box of another, which has to close now.
        modules.close(MainChildIconData::key);
    }
    _marks->onTapped(*icon);
}

void MainIconModule::onGuideClick(int id) {
    if (IconCell* cell = _icons->cell(id)) cell->click();
}

void MainIconModule::onGuideEquip() { openFeature("PurpleEquip"); }
void MainIconModule::onGuideExit() {
    auto& copies = the<CopyManager>();
    // Does nothing in a scene that belongs to no copy.
    if (copies.getCopyId(the<RoleManager>().getSceneId())) copies.leave();
}

// ---- a new function

Point MainIconModule::placeOf(const MainIcon& icon) const {
    // Uses the place that the icon is heading for, so the answer is right even while it still
    // moves.
    return rowNode(icon.cfg->rowIndex)->toScreen(icon.cell->getTarPos() + Point{0, 18});
}

void MainIconModule::onOpenStart(int id) {
    // Noted before the opening starts, because its unfold clears _isHide. An earlier yes is kept
    // when several icons open in a row, and an unknown icon doesn't count.
    _foldsAgain = _foldsAgain || (_isHide && _icons->find(id));
    _opening->open(*_icons, id,
                   {.owner = this,
                    .unfold = [this] { showIcon(); },
                    .arrange = [this] { updateIconList(false); },
                    .placeOf = [this](const MainIcon& icon) { return placeOf(icon); }});
}

// Bars that have unfolded only for the new icon fold again.
void MainIconModule::onOpenDone() {
    // The wish is cleared in any case, so it can't fold the bars at some later opening. Bars that
    // are folded by now or pushed aside are left alone.
    if (std::exchange(_foldsAgain, false) && !_isHide && !_isAside) setFolded(true, true);
}

} // namespace zk
