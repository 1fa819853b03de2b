/*
 * Queues notices for the player and keeps the list of ways to become stronger. Three queues share
 * _open, so one notice shows at a time: a push calls showNext, which opens the first entry of the
 * first queue that has one, and that entry stays in its queue until the notice is closed. Closing
 * goes through closed, either from a remove or shift method or, if none of them was called, from a
 * timer after the screen has unloaded. The list is separate: setTips changes its entries, and
 * tellList then passes the result on to the icon, the list and the hint bubble.
 */
#include "state/item/ElevateTipsManager.h"

#include "core/InGame.h"
#include "core/Notices.h"
#include "core/RedPointManager.h"
#include "core/SchedulerCaller.h"
#include "core/Tables.h"
#include "device/GameLauncher.h"
#include "events/Bag.h"
#include "events/Module.h"
#include "protocol/GameEnum.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/player/FuncManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(ElevateTipsManager)
ZK_IN_GAME(11, [] { the<ElevateTipsManager>().remind(); })

static constexpr std::string_view ShownTimer = "ElevateTipsManager_checkShown", List = "ElevateTips";

void ElevateTipsManager::registerAll(bool isRegister) {
    registerCmd(&ElevateTipsManager::onGCPlayerReliveRsp, isRegister);
    addEvent(EventName::MODULABLE_UNLOADED, &ElevateTipsManager::onUnloaded, isRegister);
    addEvent(EventName::ICON_FULL_STATE_CHANGE_EVENT, &ElevateTipsManager::onIconMarked, isRegister);
    // Which ways are listed depends on the functions that are open, so a change there can alter
    // the list without any call to setTips.
    addEvent(EventName::UPDATE_FUNC_EVENT, &ElevateTipsManager::tellList, isRegister);
}

void ElevateTipsManager::onUnloaded(const std::string& screen) {
    if (screen == List) _hint.clear(), tellHint(); // he has seen it
    // Indexed by _open, so the order must follow the enum: nothing, better thing, thing to use,
    // thing to raise.
    constexpr std::string_view Screens[] = {"", ItemHintData::key, ItemQuickUseData::key, TipsGrowUpData::key};
    if (_open == Nothing || screen != Screens[_open]) return;
    // The turn is kept with the timer because the notice's own remove method may run before it
    // fires and open the next one. _turn has then moved on, and the timer must not drop that newer
    // notice.
    the<SchedulerCaller>().addCaller(ShownTimer,
                                     {this,
                                      [this, turn = _turn] {
                                          if (_open == Nothing || turn != _turn) return;
                                          dropShown();
                                          closed();
                                      }},
                                     1, 0);
}

void ElevateTipsManager::dropShown() {
    if (_open == BetterThing && !_better.empty()) _better.erase(_better.begin());
    if (_open == ThingToUse && !_quick.empty()) _quick.erase(_quick.begin());
    // Found by type instead of by place, because removeGrowUpType may already have taken the shown
    // entry out while its notice stays open.
    if (_open == ThingToRaise) std::erase_if(_growUps, [this](const GrowUpTip& tip) { return tip.type == _shownType; });
}

void ElevateTipsManager::clear() {
    // The timer goes first and _open is reset without closed(), so that nothing more opens while
    // the queues are being emptied.
    the<SchedulerCaller>().removeCaller(ShownTimer);
    _open = Nothing;
    _better.clear();
    _quick.clear();
    _growUps.clear();
    _toldGrowUps.clear();
    _noMoreGrowUps = false;
    _tips.clear();
    _hinted.clear();
    _hint.clear(), _hintText.clear();
}

// What has been worn, used, sold or outdone meanwhile needs no notice any more.
bool ElevateTipsManager::isGone(const Ref<ItemData>& item) {
    // Compares the object itself and not its id: another item at that place, even one of the same
    // kind, counts as gone.
    return the<BagManager>().getBagDataByPos(item->getPos()) != item.get();
}
bool ElevateTipsManager::isOutdone(const Better& better) {
    return isGone(better.item) || !the<BagManager>().isBetterEquip(*better.item);
}

bool ElevateTipsManager::isLate() const {
    // Looks at the first entry because that is the one being shown. Notices about things to raise
    // are never late.
    if (_open == BetterThing) return !_better.empty() && isOutdone(_better.front());
    return _open == ThingToUse && !_quick.empty() && isGone(_quick.front());
}

void ElevateTipsManager::showNext() {
    if (_open != Nothing) return;
    // Entries can go stale while they wait, so they are checked just before one is chosen. Better
    // things come before items to use, and those before things to raise.
    std::erase_if(_better, isOutdone);
    std::erase_if(_quick, isGone);
    if (!_better.empty()) {
        // _open is set before the screen is opened, so a push that happens meanwhile only queues
        // its entry.
        _open = BetterThing, ++_turn;
        openScreen(ItemHintData{_better.front().item, _better.front().bagType});
    } else if (!_quick.empty()) {
        _open = ThingToUse, ++_turn;
        openScreen(ItemQuickUseData{_quick.front()});
    } else if (!_growUps.empty()) {
        _open = ThingToRaise, ++_turn;
        _shownType = _growUps.front().type;
        openScreen(TipsGrowUpData{_shownType});
    }
}

void ElevateTipsManager::closed() {
    _open = Nothing;
    showNext();
}

// ---- better things

ItemId ElevateTipsManager::getBetterThingsType(ItemId itemId) const { return ObjType::getSecondType(itemId); }

void ElevateTipsManager::pushBetterEequipt(ItemData& item, double gain) {
    Better better{&item, gain, getBetterThingsType(item.getItemId()),
                  ObjType::isFlyEquip(item.getItemId()) ? GameDef::BAGTYPE_Fly_EQUIP : GameDef::BAGTYPE_EQUIP};
    // One entry waits per kind, and only a greater gain replaces it: after 120, a piece with 150
    // takes its place in the queue and one with 130 is then ignored.
    auto rival =
        std::find_if(_better.begin(), _better.end(), [&](const Better& other) { return other.kind == better.kind; });
    if (rival == _better.end()) {
        _better.push_back(better);
        showNext();
    } else if (rival->gain < gain) {
        *rival = better;
        // The notice for this entry is already open, so it has to be told of the new piece; a
        // waiting entry is simply shown as it is when its turn comes.
        if (_open == BetterThing && rival == _better.begin())
            the<EventManager>().dispatchEvent(EventName::BETTER_EQUIP_GETTED,
                                              ItemHintData{better.item, better.bagType});
    }
}

Ref<ItemData> ElevateTipsManager::getBestFor(const Ref<ItemData>& shown) const {
    // Falls back to the piece passed in when its kind has no entry any more.
    auto best = std::ranges::find(_better, getBetterThingsType(shown->getItemId()), &Better::kind);
    return best == _better.end() ? shown : best->item;
}

void ElevateTipsManager::removeBetterEquip(ItemId kind, int bagType) {
    auto isIt = [=](const Better& better) { return better.kind == kind && (!bagType || better.bagType == bagType); };
    // Has to be worked out before the erasing, which changes what is first. If the entry was only
    // waiting, the open notice stays and nothing else is opened.
    bool wasOpen = _open == BetterThing && !_better.empty() && isIt(_better.front());
    std::erase_if(_better, isIt);
    if (wasOpen) closed();
}

void ElevateTipsManager::clearBetterEquips() {
    _better.clear();
    if (_open == BetterThing) closed();
}

// ---- items to use

void ElevateTipsManager::pushQuickUseItem(ItemData& item) {
    // The same item at the same place keeps its position in the queue and only gets the newer
    // object.
    auto same = std::find_if(_quick.begin(), _quick.end(), [&](const auto& other) {
        return other->getItemId() == item.getItemId() && other->getPos() == item.getPos();
    });
    if (same == _quick.end()) {
        _quick.push_back(&item);
        return showNext();
    }
    *same = &item;
    if (_open == ThingToUse && same == _quick.begin()) the<EventManager>().dispatchEvent(EventName::GET_QUICKUSE_ITEM);
}

void ElevateTipsManager::removeQuickUserItem(const ItemData& item) {
    // Id and place are copied because item may belong to the very entry that is erased. Matching
    // by them also finds an entry whose object has been replaced since.
    auto isIt = [id = item.getItemId(), pos = item.getPos()](const Ref<ItemData>& other) {
        return other->getItemId() == id && other->getPos() == pos;
    };
    bool wasOpen = _open == ThingToUse && !_quick.empty() && isIt(_quick.front());
    std::erase_if(_quick, isIt);
    if (wasOpen) closed();
}

// ---- what can be raised

void ElevateTipsManager::pushGrowUpType(GrowUpTip tip) {
    // The insertion comes last, so a type that is refused for another reason isn't noted as told.
    // A noted type stays so after its entry is removed, until clear().
    if (_noMoreGrowUps || GameLauncher::IS_AUDIT_VERSION || !_toldGrowUps.insert(tip.type).second) return;
    _growUps.push_back(std::move(tip));
    showNext();
}

void ElevateTipsManager::removeGrowUpType(int type) {
    // Leaves _open alone: an open notice about this type hears of it by the event, and the next
    // one comes only when it has closed.
    if (std::erase_if(_growUps, [type](const GrowUpTip& tip) { return tip.type == type; }))
        the<EventManager>().dispatchEvent(EventName::REMOVE_GROW_UP_TYPE, GrowUpTypeEvent{type});
}

const ElevateTipsManager::GrowUpTip* ElevateTipsManager::getDataByType(int type) const {
    auto found = std::ranges::find(_growUps, type, &GrowUpTip::type);
    return found == _growUps.end() ? nullptr : &*found;
}

void ElevateTipsManager::clearGrowUpType() {
    _growUps.clear();
    // Blocks later pushes until clear(). A notice that is open now still ends through
    // shiftGrowUpType or the unloading of its screen.
    _noMoreGrowUps = true;
}

void ElevateTipsManager::shiftGrowUpType() {
    if (_open != ThingToRaise) return;
    dropShown();
    closed();
}

// ---- the list of ways to become stronger

void ElevateTipsManager::setTips(std::string_view key, bool on) {
    auto present = _tips.find(key);
    // A repeated call with the same state ends here, so services may report as often as they like
    // without causing events.
    if (on == (present != _tips.end())) return;
    if (on) _tips.emplace(key);
    else _tips.erase(present);
    // Only the first time that a way is switched on makes it the hint; switching it off and on
    // again doesn't bring the bubble back.
    if (on && _hinted.emplace(key).second) _hint = key;
    tellList();
}

void ElevateTipsManager::tellList() {
    the<RedPointManager>().markIcon(ENUM::ICON_ID::TISHI, !getShowTipsCfgList().empty());
    the<EventManager>().dispatchEvent(EventName::ELEVATETIPS_UPDATE_EVENT);
    tellHint();
}

// Each way is told once a login, until he looks at the list or it is gone.
void ElevateTipsManager::tellHint() {
    std::string text;
    // The hint speaks only while its way is in the visible list. If the way is switched off or its
    // function is closed, the text becomes empty, which takes the bubble away.
    for (const ElevateTipsConfig* row : getShowTipsCfgList())
        if (row == require<ElevateTipsConfig>().find(_hint)) text = row->desc;
    // Stores the new text and compares the old one, so an event is sent only on a change.
    if (std::exchange(_hintText, text) != text)
        the<EventManager>().dispatchEvent(EventName::MAIN_ICON_SHOW_TO_SIGN_BTN, IconHintEvent{text});
}

void ElevateTipsManager::remind() {
    // Forgetting the last text makes tellHint see a change and send the hint again to the new
    // icon; without a hint nothing is sent.
    _hintText.clear();
    tellHint();
}

void ElevateTipsManager::onIconMarked(const IconStateEvent& event) {
    // Several rows may share an icon, and each of them follows it. Any state other than "add"
    // switches them off.
    for (const auto& [key, row] : require<ElevateTipsConfig>())
        if (row.icon && row.icon == event.type) setTips(key.text, event.state == "add");
}

// As the icon that leads to the same screen.
static bool isOpen(const ElevateTipsConfig& way) {
    // Every icon that leads to this module must have its function open; a way that no icon leads
    // to counts as open.
    return std::ranges::all_of(require<MainIconConfig>(), [&way](const auto& icon) {
        return icon.second.moduleName != way.module || the<FuncManager>().getFuncState(icon.second.funcId);
    });
}

std::vector<ElevateTipsConfig*> ElevateTipsManager::getShowTipsCfgList() const {
    std::vector<ElevateTipsConfig*> rows;
    // A way that is closed is only left out here and stays in _tips, so it appears by itself once
    // its function opens.
    for (const std::string& key : _tips)
        if (ElevateTipsConfig* row = require<ElevateTipsConfig>().find(key); row && isOpen(*row)) rows.push_back(row);
    // Ways of equal order stay sorted by key, as the set delivers them.
    std::stable_sort(rows.begin(), rows.end(), [](const auto* a, const auto* b) { return a->order < b->order; });
    return rows;
}

void ElevateTipsManager::onClick(const ElevateTipsConfig& entry) { openScreen(entry.module, entry.data); }

// Each pass takes one entry out through setTips, so the icon and the hint follow. The key is
// copied because setTips erases the string that a view of it would point into.
void ElevateTipsManager::delectElevateTipsAll() {
    while (!_tips.empty()) setTips(std::string(*_tips.begin()), false);
}

// Who has been defeated wants to be stronger next time.
void ElevateTipsManager::onGCPlayerReliveRsp(const GCPlayerReliveRsp&) {
    if (!getShowTipsCfgList().empty()) openScreen(TipsHintData{.callBack = {this, &ElevateTipsManager::openTipsUI}});
}

void ElevateTipsManager::openTipsUI() { openScreen(List); }

} // namespace zk
