/*
 * Turns events from other features into changes on single icons: glows, red dots, numbers,
 * pictures, captions and click handlers. Handlers look the icon up by id in the module's IconSet
 * and do nothing when it is not there, so events may come for icons that this bar lacks. The glow
 * is kept as a number on the cell: 0 is none, 1 ends at a tap, 2 stays until it is switched off.
 * Most red dots go through IconSet::setRed, which also counts them for the icon's parent and the
 * bar's button.
 */
#include "module/modules/MainModule/icon/IconMarks.h"

#include "engine/Sprite.h"
#include "events/Module.h"
#include "module/modules/MainModule/MainIconModule.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameEnum.h"
#include "state/item/BagManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

using namespace ENUM::ICON_ID;
constexpr std::string_view DiscountTimer = "MainIconModule_updateDiscountIcon";
constexpr double DiscountPause = 60;
constexpr float DescHeight = 30; // on its own icon: below, it would lie on that of the next row

// Of the four ids for which onDesc is registered, SHOUCHONG has no case of its own and takes the
// default.
std::string_view descOf(int id) {
    switch (id) {
    case FREEBUYOPEN: return "word/zhujiemian_songyuanbao.png";
    case TOUZI: return "word/zhujiemian_touzi.png";
    case FANLI: return "word/zhujiemian_huafeiyuanbao.png";
    default: return "word/zhujiemian_songdan.png";
    }
}

} // namespace

// The events carry just a bool, so the icon's id is fixed by the template argument, one instance
// for each event. Hiding is not held back by the function's state: it passes an empty name, which
// makes showDesc delete the caption.
template <int Id> void IconMarks::onDesc(bool show) {
    if (show && Id == TOUZI && the<FuncManager>().getFuncState(ENUM::FUNC_ID::TOUZI)) return;
    showDesc(Id, show ? descOf(Id) : "");
}

// The same list adds and removes the listeners, so a new one is written once and is also taken off
// again.
void IconMarks::registerAll(bool isRegister) {
    addEvent(EventName::ICON_FULL_STATE_CHANGE_EVENT, &IconMarks::onState, isRegister);
    addEvent(EventName::MAIN_ICON_CHANGE_IMAGE, &IconMarks::onImage, isRegister);
    addEvent(EventName::MAIN_ICON_UPDATE_ICON_TEXT, &IconMarks::onText, isRegister);
    addEvent(EventName::MAIN_ICON_UPDATE_IMAGE_NUM, &IconMarks::onNumber, isRegister);
    addEvent(EventName::MAIN_ICON_SHOW_GUIDE, &IconMarks::onGuide, isRegister);
    addEvent(EventName::MAIN_ICON_SHOW_ICON, &IconMarks::onShowIcon, isRegister);
    addEvent(EventName::ITEM_MOVE_TO_MAIN_ICON, &IconMarks::onFlight, isRegister);
    addEvent(EventName::MAIN_ICON_UPDATE_ZUDUI_ICON, &IconMarks::onTeamReady, isRegister);
    addEvent(EventName::MODULABLE_UNLOADED, &IconMarks::onUnloaded, isRegister);
    addEvent(EventName::MAIN_ICON_ADD_FREEBUYOPEN, &IconMarks::onDesc<FREEBUYOPEN>, isRegister);
    addEvent(EventName::MAIN_ICON_ADD_TOUZIJIHUA, &IconMarks::onDesc<TOUZI>, isRegister);
    addEvent(EventName::MAIN_ICON_ADD_BAIBEIFANLI, &IconMarks::onDesc<FANLI>, isRegister);
    addEvent(EventName::MAIN_ICON_ADD_SHOUCHONG, &IconMarks::onDesc<SHOUCHONG>, isRegister);
    addEvent(EventName::MAIN_ICON_BAIBEIFANLI_EFFECT, &IconMarks::onEffect<FANLI>, isRegister);
    addEvent(EventName::MAIN_ICON_TOUZIJIHUA_EFFECT, &IconMarks::onEffect<TOUZI>, isRegister);
    registerCmd(&IconMarks::onPlayerData, isRegister);
}

void IconMarks::doLoad(const Data&) {
    // onPlayerData hears later changes; a grade that the player already has must be looked up
    // here.
    if (the<RoleManager>().getProp(RoleProp::goldMember) > 0) setEffect(GOLDVIP, 0);
}

void IconMarks::onUnload() {
    // The timer set in onTapped may still be waiting, and it would change the glow of an unloaded
    // view.
    the<SchedulerCaller>().removeCaller(DiscountTimer);
    _zuduiPic = nullptr;
}

// ---- glows

void IconMarks::updateIconEffect(IconCell& cell) {
    if (cell.effectState > 0) cell.addEffectMovie(cell.effectId);
    else cell.disposeEffect();
}

// The state is stored before updateIconEffect runs, since that reads it from the cell to choose
// between playing and ending.
void IconMarks::setEffect(int id, int state) {
    IconCell* cell = _bars.icons().cell(id);
    if (!cell) return;
    cell->effectState = state;
    updateIconEffect(*cell);
}

void IconMarks::onTapped(MainIcon& icon) {
    if (icon.id == SERVERACT) UIUtil::ranRotationAction(icon.cell.get(), -1, .4f);
    // A glow in state 2, as onEffect sets it, outlasts the tap. For DISCOUNT this step has to come
    // before the timer below: the tap takes 1 to 0, and the timer later puts 1 back, so the glow
    // returns until the next tap.
    if (icon.cell->effectState == 1) setEffect(icon.id, 0);
    if (icon.id == TOUZI) showDesc(TOUZI, ""); // he knows now that it has opened
    if (icon.id == DISCOUNT)
        the<SchedulerCaller>().addCaller(DiscountTimer, {this, [this] { setEffect(DISCOUNT, 1); }}, 1, DiscountPause);
}

// An update need not carry the grade; without it nothing happens. Grade 1 just ends the glow,
// while 2 and 3 also bring in the icon with the effect, each under its own picture.
void IconMarks::onPlayerData(const GCPlayerDataUpdata& update) {
    auto grade = RoleManager::valueIn(update, RoleProp::goldMember);
    if (!grade) return;
    if (*grade > 0) setEffect(GOLDVIP, 0);
    MainIcon* icon = _bars.icons().find(GOLDVIP);
    if (*grade <= 1 || !icon) return;
    // When another effect is running, start() returns false and this one is dropped, not queued.
    // The target is asked for after showIcon() has run, so it is the icon's place in the row as it
    // then stands.
    _bars.opening().start({
        .name = *grade == 3 ? "#main2plist/xinshouyindao_zi_chaojihuiyuan.png" : "#main2plist/zi_yongjiuhuiyuan.png",
        .image = "#main2plist/icon_huangjinvip.png",
        .reached = {this, [this] { _bars.showIcon(); }},
        .target = [this, icon] { return _bars.placeOf(*icon); },
    });
}

// ---- dots and numbers

void IconMarks::onState(const IconStateEvent& event) {
    // Anything but "add" counts as off.
    bool on = event.state == "add";
    // Not a dot on an icon: the flag goes to the BagManager.
    if (event.type == IconStateEvent::Bag) {
        the<BagManager>().setCanBag(on);
        return;
    }
    if (event.type == IconStateEvent::SwordPool) {
        MainIcon* icon = _bars.icons().find(MUSTDO);
        if (!icon) return;
        // Drawn straight on the cell, past setRed, so this mark leaves the red counts and the
        // bar's button as they are. With fullType 2 it is a number, otherwise a plain dot.
        if (!on) icon->cell->removeState();
        else icon->cfg->fullType == 2 ? icon->cell->showNumber(event.num) : icon->cell->showDot();
        return;
    }
    MainIcon* icon = _bars.icons().find(event.type);
    // Switching on needs an open function. Switching off does not, or a dot lit earlier would stay
    // once the function has closed.
    if (icon && (!on || the<FuncManager>().getFuncState(icon->cfg->funcId))) _bars.icons().setRed(event.type, on);
}

void IconMarks::onNumber(const IconNumberEvent& event) {
    if (IconCell* cell = _bars.icons().cell(event.iconId)) cell->setImageNum(std::to_string(event.num));
}

// ---- pictures and texts

void IconMarks::showDesc(int id, std::string_view picture) {
    IconCell* cell = _bars.icons().cell(id);
    if (!cell) return;
    if (picture.empty()) cell->delIconDesc();
    else cell->showIconDesc(picture, {0, DescHeight}, true);
}

// An index of 0 stands for SHOUCHONG. A hidden guide becomes an empty picture name, which removes
// the caption.
void IconMarks::onGuide(const IconGuideEvent& event) {
    showDesc(event.index ? event.index : int(SHOUCHONG), event.isShow ? event.img : "");
}

void IconMarks::onText(const IconTextEvent& event) {
    IconCell* cell = _bars.icons().cell(event.iconId);
    if (!cell) return;
    cell->setTopText(event.timeTxt, event.color.empty() ? Palette::COLOR_6 : GameUtil::parseColor3b(event.color),
                     float(event.fontSize));
    // The function and its info are copied into the closure, as the event does not last until the
    // click. The cell is the callback's owner.
    if (event.callFunc) cell->setIconClickFunc({cell, [call = event.callFunc, info = event.info] { call(info); }});
}

void IconMarks::onImage(const IconImageEvent& event) {
    MainIcon* icon = _bars.icons().find(event.id);
    if (!icon) return;
    // The row keeps it, so that others see the same.
    if (!event.icon.empty()) icon->cell->changeIconImage(icon->cfg->imageName = event.icon);
    // IconSet::add reads name and picture from this same row, so a rebuilt icon keeps the change.
    if (!event.font.empty()) icon->cell->changeIconFont(icon->cfg->name = event.font);
    if (event.callFunc)
        icon->cell->setIconClickFunc({icon->cell.get(), [call = event.callFunc, info = event.info] { call(info); }});
}

void IconMarks::onShowIcon(const IconShowEvent& event) {
    // setClosed returns true when the value has changed, so a repeated event does not lay out the
    // list again. isShow is turned round because the set stores "closed".
    if (event.index == "mustDo" && _bars.icons().setClosed(MUSTDO, !event.isShow)) _bars.updateIconList(true);
}

void IconMarks::onTeamReady(bool ready) {
    // The old picture goes first in either case, so two "ready" events in a row leave one picture
    // and not two.
    if (_zuduiPic) _zuduiPic->remove();
    _zuduiPic = nullptr;
    IconCell* cell = _bars.icons().cell(ZUDUICOPY);
    if (ready && cell) // maybe among the folded ones
        _zuduiPic = cell->add<Sprite>("word/zhujiemian_zhunbeizhong.png")->pos(0, 38)->z(5);
}

void IconMarks::onFlight(const ItemFlightEvent& event) {
    IconCell* icon = _bars.icons().cell(event.id);
    // The items fly in the coordinates of the icon's row, so a cell that has no parent at the
    // moment gets no flight.
    if (icon && icon->parent()) flyItems(event, icon->parent(), icon->pos());
}

void IconMarks::onUnloaded(const std::string& moduleName) { _bars.icons().showReturn(moduleName); }

} // namespace zk
