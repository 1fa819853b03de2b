/*
 * Keeps the buffs of one object in a map by id and shows them through a button, a list that opens
 * on demand, and a short notice. doLoad picks the object and copies what is known of it; then
 * server messages and the public data methods change the map. The icon methods only redraw from
 * that map, so the data call has to come before its icon call. An open list is rebuilt whole on
 * such a change, while the tick in between just moves the sweeps.
 */
#include "module/modules/MainModule/ui/BuffUI.h"

#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/ListView.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/LayerManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/UIUtilWidgets.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/MainModule/ui/BuffCell.h"
#include "module/util/GameUtil.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"
#include "state/world/WorldManager.h"

namespace zk {

ZK_CLASS(BuffUI)

namespace {

constexpr std::string_view TickTimer = "BuffUI.onOpenBuffList";
constexpr double TickTime = .2;
constexpr int MostRows = 5;
constexpr float Width = 346, InnerWidth = 324;
constexpr Size NoticeSize{340, 80};
constexpr Point NoticeAt{330, -110}; // from the upper left corner
constexpr int OverIcons = 11, OverAll = 9999;

} // namespace

BuffUI::BuffUI() : BasePage(the<LayerManager>().getLayer(LAYER::MAIN_LAYER)) {}

void BuffUI::registerAll(bool isRegister) {
    BasePage::registerAll(isRegister);
    registerCmd(&BuffUI::onGCBuffListNotify, isRegister);
    registerCmd(&BuffUI::onGCAddBuffNotify, isRegister);
    registerCmd(&BuffUI::onGCUpdateBuffNotify, isRegister);
    registerCmd(&BuffUI::onGCRemoveBuffNotify, isRegister);
    addEvent(EventName::MAIN_ICON_EXPAND_OR_HIDE, &BuffUI::onMenu, isRegister);
}

void BuffUI::doLoad(const Data& playerId) {
    BasePage::doLoad(playerId);
    _playerId = playerId.as<ObjId>();
    _root->z(OverIcons);
    // The player's own buffs come from SkillManager, those of others from their object in the
    // world. If the world has no such object, the list starts empty.
    if (_playerId == the<RoleManager>().getPlayerId()) _buffList = the<SkillManager>().getBuffList();
    else if (WorldObj* obj = the<WorldManager>().getObj(_playerId)) _buffList = obj->getBuffers();
    // What is there at loading counts as told by the server, so that the next full list can
    // replace it.
    for (const auto& [id, buff] : _buffList) _told.insert(id);
    auto* button = _root->add<Button>("#main2plist/cm_but_header_bg.png")->onTap({this, &BuffUI::onOpenBuffList});
    button->add<Sprite>("#main2plist/cm_but_buff_normal.png")
        ->name("buffWordSpr")
        ->pos(button->width() / 2, button->height() / 2);
}

void BuffUI::onUnload() {
    onCloseBuffList();
    // The notice hangs in _container, not in _root, so removing the children of _root would not
    // take it along.
    if (_notice) std::exchange(_notice, nullptr)->remove();
    _root->removeChildren();
    _buffList.clear();
    _told.clear();
    BasePage::onUnload();
}

// The icons of an open menu lie where a target's button would be.
void BuffUI::onMenu(const IconExpandEvent& menu) {
    _root->visible(!menu.isShowIcon || _playerId == the<RoleManager>().getPlayerId());
}

// ---- what he has

void BuffUI::addBuffData(const BuffRecord& buff) {
    if (buff.buffId) _buffList[buff.buffId] = buff;
}
void BuffUI::removeBuffData(int buffId) { _buffList.erase(buffId); }

void BuffUI::take(const std::vector<BuffRecord>& buffs) {
    // Taken by value, because the start time is written into the record and the message is const.
    for (BuffRecord buff : buffs) {
        const BuffConfig* cfg = the<SkillManager>().getBufferCfg(buff.buffId);
        // Only a lastTime of exactly 0 is refused; a negative one passes and is shown without a
        // countdown.
        if (!buff.lastTime || buff.targetId != _playerId || !cfg || cfg->buffshow == 1) continue;
        // lastTime counts from the arrival here, on the same clock that buffTimeLeft reads.
        buff.startTime = GameUtil::getTimer();
        _told.insert(buff.buffId);
        addBuffData(buff);
        addBuffIcon(buff.buffId);
    }
}

// All that the player has: after a lost connection some may be over.
void BuffUI::onGCBuffListNotify(const GCBuffListNotify& notify) {
    if (_playerId != the<RoleManager>().getPlayerId()) return;
    // Buffs that came through addBuffData alone are not in _told and survive. With 3 and 7 told
    // and 9 added locally, a new list that holds just 7 leaves 7 and 9. The exchange empties _told
    // before take fills it again.
    for (int buff : std::exchange(_told, {})) removeBuffData(buff);
    take(notify.buffList);
    // take redraws only for records that it accepts, so this call is needed for a list from which
    // buffs have merely vanished.
    refreshList();
}

void BuffUI::onGCUpdateBuffNotify(const GCUpdateBuffNotify& notify) {
    for (BuffRecord buff : notify.buffList) {
        if (buff.targetId != _playerId) continue;
        buff.startTime = GameUtil::getTimer();
        _told.insert(buff.buffId);
        addBuffData(buff);
        // This is addBuffIcon under another name, so an update shows the notice again, as a gain
        // does.
        updateBuffIcon(buff.buffId);
    }
}

void BuffUI::onGCRemoveBuffNotify(const GCRemoveBuffNotify& notify) {
    auto lost = notify.buffList.find(_playerId);
    if (lost == notify.buffList.end()) return;
    removeBuffData(lost->second);
    removeBuffIcon(lost->second);
}

void BuffUI::addBuffIcon(int buffId) {
    auto buff = _buffList.find(buffId);
    // An id that addBuffData did not store, such as 0, gets neither a notice nor a redraw.
    if (buff == _buffList.end()) return;
    showNotice(buff->second);
    refreshList();
}
void BuffUI::removeBuffIcon(int) { refreshList(); }

// It shrinks towards the button.
void BuffUI::showNotice(const BuffRecord& buff) {
    if (!the<SkillManager>().getBufferCfg(buff.buffId)) return;
    // There is one notice at a time: if a message brings several buffs, the last one's replaces
    // those before it.
    if (_notice) _notice->remove();
    _notice = _container->add<Node>()->z(OverAll)->pos(NoticeAt.x, the<Scene>().size().height + NoticeAt.y)->pin(0, 1);
    _notice->add<Sprite9>("#common2plist/tongyong_teshudiban.png", NoticeSize);
    _notice->add<BuffCell>(buff, true)->anchor(.5f, .5f);
    // It stands for half a second, then shrinks to a tenth while moving 100 to the left, and is
    // gone after one second.
    _notice->run(sequence({delay(.5f), together({scaleTo(.5f, .1f), moveBy(.5f, {-100, 0})}), removeSelf()}));
}

// ---- the list

void BuffUI::onOpenBuffList() {
    // Drops the panel and timer of a list that is already open, so that a second tap does not
    // stack another panel on it.
    onCloseBuffList();
    if (_buffList.empty()) return the<TipsWordManager>().showKey("BuffUI_wuBuff");
    _panel = _root->add<Node>()->z(1)->pos(0, -20);
    refreshList();
    // The player's id is part of the name, so lists of different objects can tick side by side.
    // onCloseBuffList must build the same name to stop it.
    the<SchedulerCaller>().addCaller(std::string(TickTimer) + _playerId, {this, &BuffUI::onTick}, 0, TickTime);
}

void BuffUI::onCloseBuffList() {
    the<SchedulerCaller>().removeCaller(std::string(TickTimer) + _playerId);
    _rows = nullptr;
    if (_panel) std::exchange(_panel, nullptr)->remove();
}

void BuffUI::refreshList() {
    if (!_panel) return;
    // When the last buff goes, the list closes rather than stay as an empty frame.
    if (_buffList.empty()) return onCloseBuffList();
    _panel->removeChildren();
    // The frame grows with the buffs up to five rows: 3 buffs give 198, and 8 give 330 with the
    // rest to be scrolled to.
    float length = BuffCell::Length * float(std::min(getBuffNum(), MostRows));
    NodeUtil::newShield(_panel.get(), {this, &BuffUI::onCloseBuffList}, 0)
        ->pos(_panel->fromScreen(the<Scene>().centre()))
        ->pin(.5f, .5f);
    _panel->add<Sprite9>("#common2plist/tongyong_teshudiban.png", Size{Width, length + 35})
        ->anchor(.5f, 1)
        ->onTouch({this, [](const TouchEvent&) {}});
    _panel->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{InnerWidth, length + 15})
        ->anchor(.5f, 1)
        ->pos(0, -10);
    _rows = _panel->add<ListView>(Size{InnerWidth - 10, length}, BuffCell::Length)->anchor(.5f, 1)->pos(0, -17);
    _rows->rows({this, &BuffUI::getBuffNum}, {this, &BuffUI::fillRow});
}

void BuffUI::fillRow(ListRow& row) {
    // A row can be filled again for another buff, so its old content goes first.
    row.removeChildren();
    // Rows count from 1. Without this check std::next would step past the end of the map.
    if (row.index() > getBuffNum()) return;
    // The map is sorted by id, and so are the rows.
    const BuffRecord& buff = std::next(_buffList.begin(), row.index() - 1)->second;
    row.add<BuffCell>(buff)->name("cell");
    if (row.index() < getBuffNum()) row.add<Sprite>("#common2plist/tongyong_fengexian.png")->pos(row.width() / 2, 0);
    const BuffConfig* cfg = the<SkillManager>().getBufferCfg(buff.buffId);
    if (cfg && cfg->canRemove == 1 && _playerId == the<RoleManager>().getPlayerId())
        row.onTap({this, [this, id = buff.buffId] { askToRemove(id); }});
}

void BuffUI::onTick() {
    if (!_rows) return;
    for (int index = 1; index <= getBuffNum(); ++index)
        if (ListRow* row = _rows->row(index))
            if (auto* cell = row->child<BuffCell>("cell")) cell->updateTimer();
}

void BuffUI::askToRemove(int buffId) {
    the<AlertManager>().showAlert({.alertType = AlertType::BUFF_REMOVE,
                                   .content = L("buffRemove"),
                                   .finishHandler = {this, [this, buffId](AlertMode answer) {
                                                         // Nothing is removed here: the buff leaves the map
                                                         // when the server's notice of removal arrives.
                                                         if (answer == AlertMode::YES) request(CGRemoveBuffReq{buffId});
                                                     }}});
}

} // namespace zk
