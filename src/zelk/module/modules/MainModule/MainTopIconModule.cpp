/*
 * Runs a row of icons, held in an IconSet, that folds behind a button. Taps, events and the
 * tutorial all reach toggle, which starts the movement, and onToggled settles the state when it is
 * over. Between the two _busy is set, and a wish that comes meanwhile waits in _next. Taps on
 * icons open modules or a bubble with child icons, while marks, flying items and tips go to an
 * icon or, if that is out of sight, to the button. A row that was unfolded for a new icon or a
 * guide is folded again by foldAgain.
 */
#include "module/modules/MainModule/MainTopIconModule.h"

#include "base/Log.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/DeviceStore.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "events/Guide.h"
#include "events/Module.h"
#include "events/World.h"
#include "loaddata/Main.h"
#include "loaddata/Origin.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/common/item/ItemCell.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameEnum.h"
#include "state/item/BagManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/task/GuideManager.h"
#include "state/world/SkillManager.h"

namespace zk {

ZK_MODULE(MainTopIconModule)

namespace {

constexpr int MenuRow = 4;
constexpr Point ButtonPlace{45, 65}, FirstIcon{125, 34};
// ToggleTime must stay longer than MoveTime and the button's turn of .3 seconds, so that both are
// over when onToggled hides the row.
constexpr float IconWidth = 80, MoveTime = .15f, ToggleTime = .6f, LookTime = 1;
constexpr int FewCells = 3;

// The rest of the main view makes room for the row, or comes back.
void makeRoom(bool open) {
    // Called as a toggle starts, so the rest of the view is told to move along with the row and
    // not after it.
    auto& events = the<EventManager>();
    events.dispatchEvent(EventName::MAIN_CHAT_MOVE, std::string(open ? "down" : "up"));
    events.dispatchEvent(EventName::JOYSTICK_MOVE, JoystickMoveEvent{open ? .35 : .5, open ? -250.f : 0.f, 0});
    events.dispatchEvent(EventName::SKILL_ICON_MOVE, open);
    events.dispatchEvent(EventName::MAIN_ICON_EXPAND_OR_HIDE, IconExpandEvent{open, true});
}

} // namespace

void MainTopIconModule::dispose() {
    // The effect may hold the callbacks from onOpenStart, which use this module, so it stops
    // before the module goes.
    _opening->stop();
    UIModule::dispose();
}

void MainTopIconModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::MAIN_ICON_TOP_ICON_EVENT, &MainTopIconModule::onShowIcon, isRegister);
    addEvent(EventName::MAIN_ICON_TOP_ICON_LOCK_HIDE_EVENT, &MainTopIconModule::onLock, isRegister);
    addEvent(EventName::ICON_FULL_STATE_CHANGE_EVENT, &MainTopIconModule::onState, isRegister);
    addEvent(EventName::MAIN_ICON_FUNCTION_UPDATE_EVENT, &MainTopIconModule::onFunctions, isRegister);
    addEvent(EventName::GUIDE_MAIN_ICON_CLICK_EVENT, &MainTopIconModule::onGuideClick, isRegister);
    addEvent(EventName::ITEM_MOVE_TO_MAIN_ICON, &MainTopIconModule::onFlight, isRegister);
    addEvent(EventName::EVENT_BAGFILLED, &MainTopIconModule::showBagFull, isRegister);
    addEvent(EventName::OPEN_MAIN_ICON_START, &MainTopIconModule::onOpenStart, isRegister);
    addEvent(EventName::OPEN_MAIN_ICON_DONE, &MainTopIconModule::foldAgain, isRegister);
    addEvent(EventName::GUIDE_DONE_EVENT, &MainTopIconModule::foldAgain, isRegister);
    addEvent(EventName::GET_NEW_EQUIP_EVENT, &MainTopIconModule::popGetNewEquipTips, isRegister);
    addEvent(EventName::MODULABLE_UNLOADED, &MainTopIconModule::onUnloaded, isRegister);
    registerCmd(&MainTopIconModule::onNewSkill, isRegister);
}

void MainTopIconModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _root->pos(0, 0)->pin(0, 0);
    _row = _root->add<Node>()->visible(false);
    _button = _root->add<Button>("#main2plist/cm_but_shizi_normal.png")->pos(ButtonPlace)->name("menu");
    _button->onTap({this, &MainTopIconModule::toggle});
    // An unload in mid-movement can leave _busy set, and toggle would then refuse every call after
    // the next load.
    _expanded = _busy = _cannotHide = _foldsAgain = false, _next = {};
    _icons->onRoot = [this](bool on) { UIUtil::updateObjRedWid(_button.get(), on, Point{18, 18}); };
    _icons->build({MenuRow, 5, 7}, {this, &MainTopIconModule::onIconCallback});
    the<EventManager>().dispatchEvent(EventName::JOYSTICK_MOVE, JoystickMoveEvent{.3, 0, 0});
    // The event tells of changes alone, so the state at loading is read here. The icons must be
    // built already, since the sign hangs on the bag's cell.
    showBagFull(the<BagManager>().getFreeCellNum() <= FewCells);
}

// The catcher lies on the main layer and not under _root, so it has to be removed by itself. For
// the bag's sign and the equipment tip, dropping the references is enough here.
void MainTopIconModule::doUnLoad(const Data& loadData) {
    _opening->stop();
    if (_catcher) _catcher->remove();
    _catcher = _bagFull = _newEquip = nullptr;
    _icons->clear();
    UIModule::doUnLoad(loadData);
}

// ---- folding

void MainTopIconModule::onShowIcon(const TopIconEvent& event) {
    // A missing value means the other way round, false folds even during a guide, and true
    // unfolds.
    if (!event.isShow) return toggle();
    if (!*event.isShow) return hideIcon(true);
    // Notes that the row was folded when it was asked for, so foldAgain may close it later. A row
    // that the player had open already is not marked.
    _foldsAgain = _foldsAgain || !_expanded;
    showIcon();
}

void MainTopIconModule::showIcon() { unfold(true); }

void MainTopIconModule::hideIcon(bool force) {
    // A row that is folded but still moving passes, since it may be on its way to unfolding.
    if (!_expanded && !_busy) return;
    if (!force && (_cannotHide || !the<GuideManager>().getGuideMap().empty()))
        return WRITE_INFO("is guiding. can not hide the top icon", "main");
    // A fold that goes ahead also ends the lock, so a forced one does not leave it behind.
    _cannotHide = false;
    unfold(false);
}

// Whoever needs it one way while it still moves has it so afterwards.
void MainTopIconModule::unfold(bool open) {
    // The last wish wins: asked to open and then to fold during one movement, the row ends up
    // folded.
    if (_busy) _next = open;
    else if (_expanded != open) toggle();
}

void MainTopIconModule::toggle() {
    // Sets the mark and tests it in one step. A direct toggle during a movement is dropped, unlike
    // a wish through unfold, which is kept.
    if (std::exchange(_busy, true)) return;
    bool opens = !_expanded;
    if (opens) {
        _cannotHide = false;
    } else {
        // Folding settles the promise to fold again, and the bubble of child icons must not
        // outlast the row that it belongs to.
        _foldsAgain = false;
        the<ModuleManager>().close(MainChildIconData::key);
    }
    makeRoom(opens);
    _button->run(rotateTo(.3f, opens ? 45.f : 0.f));
    // Also cancels the delayed fold that foldAgain runs on this same node.
    _row->stopActions();
    if (opens) {
        // The row must be visible before its icons can be seen moving in. When folding it stays
        // visible until onToggled, so that they can be seen leaving.
        _row->visible(true);
        updateIconPos(true);
    } else {
        // Cells that are not in the row at present have nothing to leave and are passed over.
        for (auto& [id, icon] : _icons->all())
            if (icon.cell->parent() == _row.get()) icon.cell->moveToHide(icon.cell->pos() - Point{0, 120}, MoveTime);
    }
    _row->run(sequence({delay(ToggleTime), call({this, &MainTopIconModule::onToggled})}));
}

void MainTopIconModule::onToggled() {
    // Cleared before _next is looked at, as toggle would otherwise return at once.
    _busy = false;
    _expanded = !_expanded;
    the<EventManager>().dispatchEvent(EventName::MAIN_TOP_ICON_ALL_ICON_EVENT,
                                      std::string(_expanded ? "expand" : "contract"));
    _row->visible(_expanded);
    if (_catcher) _catcher->remove();
    _catcher = nullptr;
    // If the wish matches the state just reached, it is dropped and the work below goes on.
    // Otherwise the opposite movement starts right away, and its own end comes back here.
    if (auto next = std::exchange(_next, {}); next && *next != _expanded) return toggle();
    if (!_expanded) return;
    // A touch that nothing else on the main view takes folds the row, and goes on.
    _catcher = the<LayerManager>()
                   .getLayer(LAYER::MAIN_LAYER)
                   ->add<ColorLayer>(Color{0, 0, 0, 0})
                   ->pos(the<Scene>().centre())
                   ->pin(.5f, .5f)
                   ->z(-1)
                   ->swallow(false);
    // Only the start of a touch folds the row, and returning false leaves the touch to others. The
    // fold is forced, so it works during a guide too.
    _catcher->onTouch({this, [this](const TouchEvent& event) {
                           if (event.phase == TouchEvent::Began) hideIcon(true);
                           return false;
                       }});
}

// Lays the open icons out from left to right, at 125, 205, 285 and so on. A closed icon takes no
// place, so it leaves no gap, and if it was in the row it slides out past the right edge. A cell
// that is new to the row starts 120 below its place.
void MainTopIconModule::updateIconPos(bool animated) {
    Point place = FirstIcon, parked{the<Scene>().size().width + 170, FirstIcon.y};
    for (MainIcon* icon : _icons->inRow(MenuRow, false)) {
        IconCell* cell = icon->cell.get();
        if (_icons->isOpen(*icon)) {
            if (!cell->parent()) {
                cell->pos(place.x, place.y - 120);
                _row->addChild(cell);
            }
            // Without animation the cell just learns its goal, which onOpenStart reads through
            // getTarPos for the place of a new icon.
            if (animated) cell->moveToShow(place, MoveTime);
            else cell->setTarPos(place);
            place.x += IconWidth;
        } else if (cell->parent()) {
            cell->moveToHide(parked, MoveTime);
        }
    }
}

// ---- taps

void MainTopIconModule::onIconCallback(int id, Point at) {
    MainIcon* icon = _icons->find(id);
    if (!icon) return;
    auto& modules = the<ModuleManager>();
    const std::string& target = icon->cfg->moduleName;
    // An icon without a module stands for a group. It returns early, because the close at the end
    // would shut the bubble that it has just opened.
    if (target.empty()) {
        std::vector<Ref<Node>> children = _icons->openChildren(*icon);
        if (children.empty()) return openFeature(""); // none of them is open yet
        modules.open(MainChildIconData{{at.x, at.y + 45}, std::move(children), 1});
        return;
    }
    // The bag has no screen of its own here: its page number goes after the bar to the role
    // module.
    if (icon->cfg->funcId == ENUM::FUNC_ID::BAG) {
        openFeature("Role|" + std::to_string(GameDef::ROLE_PAGE_BAG));
    } else if (target == "Etherealize") {
        // The first time it introduces itself.
        std::string seen = "Etherealize_open_" + the<RoleManager>().getPlayerId();
        // The mark is kept on the device for each player. It is written only if the introduction
        // exists, so while that is absent the first time is not used up.
        bool first = !the<DeviceStore>().getBoolForKey(seen) && modules.exists("EtherealizeOpen");
        if (first) the<DeviceStore>().setBoolForKey(seen, true);
        openFeature(first ? "EtherealizeOpen" : target);
    } else {
        openFeature(target);
    }
    // A tap may have come from the bubble itself, which has now done its work.
    modules.close(MainChildIconData::key);
}

// Goes through the cell's own click, so a guided step takes the same way as a tap. An id without a
// cell is ignored.
void MainTopIconModule::onGuideClick(int id) {
    if (IconCell* cell = _icons->cell(id)) cell->click();
}

// ---- marks

void MainTopIconModule::onState(const IconStateEvent& event) {
    // The bag's state comes under a type of its own and is turned into its icon's id; other types
    // are icon ids already.
    int id = event.type == IconStateEvent::Bag ? int(ENUM::ICON_ID::BAG) : event.type;
    MainIcon* icon = _icons->find(id);
    bool on = event.state == "add";
    // A mark is set only for a function that is open, but removing one needs no such condition, so
    // none is stuck on a function that has closed.
    if (icon && (!on || the<FuncManager>().getFuncState(icon->cfg->funcId))) _icons->setRed(id, on);
}

// While the row is folded the bag lies behind its button.
void MainTopIconModule::onFlight(const ItemFlightEvent& event) {
    IconCell* icon = _icons->cell(event.id);
    if (!icon) return;
    // Three things must hold: the cell is on the running stage, it lies in the row, and the row is
    // visible. The goal is then the cell's final place, since it may still be moving there.
    bool isInSight = icon->isRunning() && icon->parent() == _row.get() && _row->visible();
    flyItems(event, _root.get(), isInSight ? icon->getTarPos() : _button->pos());
}

void MainTopIconModule::showBagFull(bool full) {
    // Repeated calls with the same value change nothing: a second "full" adds no second sign, and
    // "not full" without a sign removes none.
    IconCell* bag = _icons->cell(ENUM::ICON_ID::BAG);
    if (!full && _bagFull) std::exchange(_bagFull, nullptr)->remove();
    if (full && !_bagFull && bag)
        _bagFull = bag->add<Sprite>("#main2plist/zhujiemian_beibaoyiman.png")->pos(-15, 48)->z(6);
}

void MainTopIconModule::onFunctions(const std::string& bar) {
    // A folded row needs no work, as each unfolding lays it out anew.
    if (bar == "topicon" && _expanded) updateIconPos(true);
}

// ---- news

void MainTopIconModule::onOpenStart(int id) {
    // Read before the effect starts, since that can ask the row to unfold.
    bool wasFolded = !_expanded;
    _opening->open(*_icons, id,
                   {.owner = this,
                    .unfold = [this] { showIcon(); },
                    .arrange = [this] { updateIconPos(false); },
                    .placeOf =
                        [this](const MainIcon& icon) {
                            // The new icon flies to where its cell will be, not to where the cell
                            // is at that moment.
                            return _row->toScreen(icon.cell->getTarPos() + Point{0, 20});
                        },
                    .opensChildren = true});
    // If the effect has not started, there is nothing to fold for afterwards.
    _foldsAgain = _foldsAgain || (wasFolded && _opening->isRunning());
}

// A row that has unfolded only for a new icon, or a guide, lets the player see it there, and gives the skill pad its
// place back.
void MainTopIconModule::foldAgain() {
    // The fold is not forced, so a running guide keeps the row open. _foldsAgain stays set until
    // the row really folds, so the end of the guide tries again.
    if (_foldsAgain) _row->run(sequence({delay(LookTime), call({this, [this] { hideIcon(); }})}));
}

void MainTopIconModule::onNewSkill(const GCAddNewSkillNotify& notify) {
    // Of several new skills the first alone gets the banner.
    bool isShown = the<ModuleManager>().isOpen(OriginGetData::key); // with the origin that brings it
    if (!notify.skillList.empty() && !isShown) showNewSkillEffect(notify.skillList.front().skillType);
}

void MainTopIconModule::showNewSkillEffect(int skillId) {
    const SkillConfig* skill = the<SkillManager>().getSkillCfg(skillId);
    // Only cast types 0 and 1 have a banner; an unknown skill shows nothing.
    if (!skill || skill->castType < 0 || skill->castType > 1) return;
    Point centre = the<Scene>().centre();
    auto* banner = _root->add<Node>()->pos(centre)->pin(.5f, .5f)->z(100)->cascadeOpacity(true);
    auto* words = banner->add<Node>()->cascadeOpacity(true);
    words->add<Sprite9>("image/fenjie_heitiao.png", Size{520, 90});
    words->add<Sprite>("word/jineng_huodexinjineng.png")->pos(-120, 0);
    words->add<Label>(skill->name, 26.f, Palette::COLOR_8)->outline({50, 30, 10, 255})->anchor(0, .5f)->pos(85, 0);
    auto* icon = banner->add<Sprite>(GameUtil::getSkillIcon(skill->icon))->pos(35, 0);
    if (skill->castType == 0) {
        banner->run(sequence({delay(2), fadeOut(1), removeSelf()}));
    } else {
        // For type 1 the words vanish after 2 seconds, and the icon then takes 1 second along a
        // curve to the lower left corner. The banner goes after 3, the sum of both, so it must
        // change with them.
        words->run(sequence({delay(2), hide()}));
        icon->run(
            sequence({delay(2), curveTo(1, {-centre.x, -centre.y / 2}, {-centre.x / 2, 0}, {-centre.x, -centre.y})}));
        banner->run(sequence({delay(3), removeSelf()}));
    }
}

// At the role icon, where it can be put on; while the row is folded that lies behind the button.
void MainTopIconModule::popGetNewEquipTips(const ItemIdEvent& item) {
    IconCell* role = _icons->cell(ENUM::ICON_ID::ROLE);
    if (!role) return;
    // A second find within the 3 seconds of the first replaces its tip, so the two do not overlap.
    if (_newEquip) _newEquip->remove();
    Point place = role->isRunning() ? role->pos() : _button->pos();
    _newEquip = _root->add<Node>()->pos(place + Point{0, 100})->z(20)->cascadeOpacity(true);
    _newEquip->add<ItemCell>(item.itemId, ItemCellParam{.bind = 1})->anchor(.5f, .5f)->scale(.8f);
    _newEquip->add<Label>("新装备", 18.f, Palette::COLOR_8)->outline({50, 30, 10, 255})->anchor(.5f, .5f)->pos(0, -44);
    _newEquip->run(sequence({delay(2.5f), fadeOut(.5f), removeSelf()}));
}

void MainTopIconModule::onUnloaded(const std::string& moduleName) {
    // The icon set is asked by the name that the icon carries, and GangMain counts as the one
    // named Gang.
    _icons->showReturn(moduleName == "GangMain" ? "Gang" : moduleName);
}

} // namespace zk
