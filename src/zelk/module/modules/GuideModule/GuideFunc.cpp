/*
 * Runs the one action or check that a guide step names. begin() plays the step's sound and picks a
 * method from a table. Many methods act and book the end of the step through delayEndItem();
 * others leave a listener or a timer to end it later, and checks go through endIf(). Where an
 * answer is awaited, the listener is set before the request goes out, since the answer may come
 * during the call. dispose() gives back the icon lock in case the step ends before the icon is
 * done.
 */
#include "core/Language.h"
#include "core/Notices.h"
#include "engine/AudioManager.h"
#include "engine/Scene.h"
#include "events/Bag.h"
#include "events/Copy.h"
#include "events/Guide.h"
#include "events/Main.h"
#include "events/World.h"
#include "loaddata/Main.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/modules/GuideModule/GuideBase.h"
#include "protocol/CopyRoom.h"
#include "protocol/Player.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyTeamManager.h"
#include "state/people/ChatManager.h"
#include "state/people/GangManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/FirstRechargeManager.h"
#include "state/shop/VipManager.h"
#include "state/task/GuideManager.h"
#include "state/task/TaskManager.h"
#include "state/world/HangupManager.h"
#include "state/world/LockManager.h"
#include "state/world/WorldManager.h"

#include <cstdlib>

namespace zk {

// Does one thing, or checks one. What acts ends at once; a check that fails holds its step until something else ends
// it, so that a step with several of them goes on through the first that holds.
class GuideFunc : public GuideBase {
public:
    void dispose() override;

protected:
    void begin() override;

private:
    // input, events and screens
    void guideLockAllInput() { lockInput(true); }
    void guideCloseAllInput() { lockInput(false); }
    void lockInput(bool worldToo);
    void guideDispatchEvent();
    void guideListenEvent();
    void guideOpenModule();
    void guideCloseModule();

    // the main screen
    void guideOpenIcon();
    void guideOnOpenFunc() { addEvent(EventName::OPEN_MAIN_ICON_DONE, &GuideFunc::onIconDone, true); }
    void onIconDone(int icon);
    void guideExpandIcon();
    void onAllIcons(const std::string& word);
    void guideShowJoy();

    // guides
    void guideDoGuide();
    void onGuideDone(int guide);
    void guideDoneGuide();
    void guideRepeat();

    // what the player gains
    void guidePlayAudio();
    void guideHangUp();
    void guideOnRecvItem() { registerCmd(&GuideFunc::onItems, true); }
    void onItems(const GCItemChangeNotify& changes);
    void guideOpenPortal();
    void openEffect(std::string_view type);
    void waitForEffect() { addEvent(EventName::GUIDE_OPEN_EFFECT_EVENT, &GuideFunc::endItem, true); }
    void guideOpenMount() { openEffect("openMount"); }
    void guideOpenShenBing() { openEffect("openShenBing"); }
    void guideOpenWing() { openEffect("openWing"); }
    void guideOpenWeapon() { openEffect("openWeapon"); }
    void guideOpenArtifact() { openEffect("openArtifact"); }
    void guideOpenPet() { openEffect("openPet"); }
    void guideOpenSuit() { openEffect("openSuit"); }

    // copies
    void guideSetMultCopy();
    void guideSetWorldBossCopy();
    void guideOnCopyDone();
    void guideExitTeam();

    // checks
    void endIf(bool holds) {
        if (holds) endSoon();
    }
    void guideCheckFuncState();
    void guideCheckVipFirstRewards();
    void guideCheckVipExp();
    void guideJoinGang() { endIf(the<GangManager>().isGangMember()); }
    void guideJoinGangByNotData();
    void guideJoinGangByData();
    void guideCheckExistTaskType();

    void guideShowClientChat();
    void guideRunCode();

    // Text that does not start with a number gives 0, and so does an empty id.
    int id() const { return std::atoi(object().id.c_str()); }
    // "true" and "1" are on; "0", "false" and an empty state are off. guideCheckFuncState()
    // compares with this, so a step can ask for either.
    bool isOn() const { return object().state == "true" || std::atoi(object().state.c_str()) != 0; }
    // guideOpenIcon() locks by this name, and onIconDone() and dispose() unlock by it; a different
    // name in one of them would leave the lock standing.
    std::string iconLock() const { return "guide_open_mainicon_" + object().id; }
};
ZK_CLASS(GuideFunc)

namespace {

// Notices of these say nothing new.
constexpr ItemId FirstPieces[] = {0x106141E0, 0x106241E0, 0x106341E0};
constexpr double KillDelay = .1, LeaveTime = 1;

// What a step may have a service do.
struct Call {
    // run is a plain function pointer, so the lambdas below can capture nothing and reach their
    // service through the<>().
    std::string_view className, method;
    void (*run)();
};
// guideRunCode() can run just these pairs. Class and method must both match, and a step that names
// another pair runs nothing.
constexpr Call Calls[] = {{"GuideManager", "tempCloseAllGuide", [] { the<GuideManager>().tempCloseAllGuide(); }},
                          {"TaskManager", "toRunDailyTask", [] { the<TaskManager>().toRunDailyTask(); }},
                          {"TaskManager", "dispatchInitTaskEvent", [] { the<TaskManager>().dispatchInitTaskEvent(); }},
                          {"CopyManager", "leave", [] { the<CopyManager>().leave(); }}};

} // namespace

void GuideFunc::begin() {
    using F = GuideFunc;
    static constexpr Function<F> Functions[] = {{"LockAllInput", &F::guideLockAllInput},
                                                {"CloseAllInput", &F::guideCloseAllInput},
                                                {"DispatchEvent", &F::guideDispatchEvent},
                                                {"ListenEvent", &F::guideListenEvent},
                                                {"OpenModule", &F::guideOpenModule},
                                                {"CloseModule", &F::guideCloseModule},
                                                {"OpenIcon", &F::guideOpenIcon},
                                                {"OnOpenFunc", &F::guideOnOpenFunc},
                                                {"ExpandIcon", &F::guideExpandIcon},
                                                {"DoGuide", &F::guideDoGuide},
                                                {"DoneGuide", &F::guideDoneGuide},
                                                {"PlayAudio", &F::guidePlayAudio},
                                                {"ShowJoy", &F::guideShowJoy},
                                                {"HangUp", &F::guideHangUp},
                                                {"OnRecvItem", &F::guideOnRecvItem},
                                                {"SetMultCopy", &F::guideSetMultCopy},
                                                {"SetWorldBossCopy", &F::guideSetWorldBossCopy},
                                                {"OpenPortal", &F::guideOpenPortal},
                                                {"OpenMount", &F::guideOpenMount},
                                                {"OpenShenBing", &F::guideOpenShenBing},
                                                {"OpenWing", &F::guideOpenWing},
                                                {"OpenWeapon", &F::guideOpenWeapon},
                                                {"OpenArtifact", &F::guideOpenArtifact},
                                                {"OpenPet", &F::guideOpenPet},
                                                {"OpenSuit", &F::guideOpenSuit},
                                                {"Repeat", &F::guideRepeat},
                                                {"OnCopyDone", &F::guideOnCopyDone},
                                                {"CheckFuncState", &F::guideCheckFuncState},
                                                {"CheckVipFirstRewards", &F::guideCheckVipFirstRewards},
                                                {"CheckVipExp", &F::guideCheckVipExp},
                                                {"JoinGang", &F::guideJoinGang},
                                                {"JoinGangByNotData", &F::guideJoinGangByNotData},
                                                {"JoinGangByData", &F::guideJoinGangByData},
                                                {"ShowClientChat", &F::guideShowClientChat},
                                                {"ExitTeam", &F::guideExitTeam},
                                                {"RunCode", &F::guideRunCode},
                                                {"CheckExistTaskType", &F::guideCheckExistTaskType}};
    // Played before the function, which may end the step. PlayAudio takes its sound from id
    // instead, so a step with both fields set asks for two sounds.
    if (object().audio > 0) the<AudioManager>().playAudio(object().audio);
    runFunction(Functions);
}

void GuideFunc::dispose() {
    if (isDisposed()) return;
    // The id also serves steps that never lock, such as PlayAudio, and for them this names a lock
    // they did not take. The isDisposed() test above keeps a second call from unlocking again,
    // when a later step may hold the same name.
    if (!object().id.empty()) the<LockManager>().unlock(iconLock());
    GuideBase::dispose();
}

// ---- input, events and screens

// What it puts there stays until another step takes away the one of that name.
void GuideFunc::lockInput(bool worldToo) {
    Node* layer = the<LayerManager>().getLayer(LAYER::ALERT_LAYER);
    const std::string& name = object().name;
    bool starts = object().state == "start";
    endSoon();
    // Removed in both cases, so a second "start" with the same name leaves one node and not two.
    // Any state but "start" only removes. The new node covers the whole screen, and its empty
    // handler is there to take the touches.
    layer->removeChild(name);
    if (starts)
        layer->add<Node>()->size(the<Scene>().size())->fillScreen()->name(name)->onTouch([](const TouchEvent&) {});
    if (!worldToo) return;
    // Stopping lifts the lock of that name here, before the event is sent; starting sends the
    // event alone.
    if (!starts) the<LockManager>().unlock(name);
    the<EventManager>().dispatchEvent(EventName::SCENE_LOCK_WORLD, LockWorldEvent{name, starts});
}

void GuideFunc::guideDispatchEvent() {
    // The end is booked before the event goes out, because a handler may end this step, and
    // nothing after the dispatch then touches it.
    delayEndItem(tagged("guide_dispatch_event_delay"), object().time.value_or(0));
    if (!object().event.empty()) the<EventManager>().dispatchEvent(object().event[0], guideData(object().data));
}

void GuideFunc::guideListenEvent() {
    // Two or more entries go to hear() as they are. With a single entry only the three events
    // below are known, each with its own listener; another name sets up none. GOOD_THING_EVENT
    // carries an item, so it needs the typed listener to pass over FirstPieces.
    const auto& event = object().listenEvent;
    if (event.size() > 1) return hear(event, [this] { endItem(); });
    if (event.empty()) return;
    auto& events = the<EventManager>();
    if (event[0] == EventName::GOOD_THING_EVENT)
        events.addEventListener<ItemIdEvent>(event[0], this, [this](const ItemIdEvent& thing) {
            if (!std::ranges::count(FirstPieces, thing.itemId)) endItem();
        });
    else if (event[0] == EventName::OBJ_PARTICULAR_ACT_COMPLETE || event[0] == EventName::ENTRANCE_ENTER_END)
        events.addEventListener(event[0], this, [this] { endItem(); });
}

void GuideFunc::guideOpenModule() {
    the<ModuleManager>().open(object().name, guideData(object().data));
    // Opening the module may already have ended and disposed of this step; a timer booked after
    // that would belong to a dead step. guideCloseModule() tests for the same reason.
    if (!isDisposed()) delayEndItem(tagged("Guide_Open_Module_Dealy"));
}

void GuideFunc::guideCloseModule() {
    the<ModuleManager>().close(object().name);
    if (!isDisposed()) delayEndItem(tagged("Guide_Close_Module_Dealy"));
}

// ---- the main screen

void GuideFunc::guideOpenIcon() {
    // Listener and lock must both stand before OPEN_MAIN_ICON_START is sent. If the icon were done
    // during the dispatch, a lock set afterwards would miss the unlock in onIconDone().
    guideOnOpenFunc();
    the<LockManager>().lock(iconLock());
    if (Hero* hero = the<WorldManager>().getHero()) hero->reset("OpenIcon_" + object().id);
    the<EventManager>().dispatchEvent(EventName::OPEN_MAIN_ICON_START, id());
}

void GuideFunc::onIconDone(int icon) {
    if (icon != id()) return;
    the<LockManager>().unlock(iconLock());
    endItem();
}

void GuideFunc::guideExpandIcon() {
    addEvent(EventName::MAIN_ICON_ALL_ICON_DONE_EVENT, &GuideFunc::onAllIcons, true);
    the<EventManager>().dispatchEvent(EventName::MAIN_ICON_ALL_ICON_EVENT, std::string("expand"));
}

void GuideFunc::onAllIcons(const std::string& word) {
    if (word == "expand") endItem();
}

void GuideFunc::guideShowJoy() {
    the<EventManager>().dispatchEvent(EventName::JOYSTICK_SHOW_OR_HIDE,
                                      JoystickShowEvent{object().show, object().effect});
    delayEndItem(tagged("Guide_ShowJoy_Delay"), object().time.value_or(0));
}

// ---- guides

void GuideFunc::guideDoGuide() {
    // With waitting the listener comes before addGuide(), so a guide that is done at once is still
    // noticed. Without it the step ends after delaytime, whatever the other guide does.
    if (object().waitting) addEvent(EventName::GUIDE_DONE_EVENT, &GuideFunc::onGuideDone, true);
    else delayEndItem(tagged("guide_delay_do_other_guide"), object().delaytime);
    the<GuideManager>().addGuide(object().guideId, object().step);
}

void GuideFunc::onGuideDone(int guide) {
    if (guide == object().guideId) endItem();
}

void GuideFunc::guideDoneGuide() {
    auto kill = [this] {
        the<EventManager>().dispatchEvent(EventName::GUIDE_KILL_GUIDE_EVENT, int(object().guideId));
        endItem();
    };
    addTimer(tagged("guide_func_done_guide_delay"), {this, kill}, 1, KillDelay);
}

// On the next frame: the step that it goes back to may be its own.
void GuideFunc::guideRepeat() {
    // Goes back as long as the player is not above level: with 30 he repeats at 30 and goes on at
    // 31. Without a level the step never repeats, which keeps such a guide from going round for
    // ever.
    if (!object().level || object().level < the<RoleManager>().getLevel())
        return delayEndItem(tagged("guide_delay_repeat_end_guide"));
    auto jump = [this] { the<GuideManager>().jumpGuideToStep(guideId(), object().step); };
    addTimer(tagged("guide_delay_repeat"), {this, jump}, 1, 0);
}

// ---- what the player gains

void GuideFunc::guidePlayAudio() {
    the<AudioManager>().playAudio(id());
    delayEndItem(tagged("guide_playaudio_delay"), object().delaytime);
}

void GuideFunc::guideHangUp() {
    the<HangupManager>().setHangup(object().isHangUp);
    delayEndItem(tagged("Guide_HangUp_Delay"));
}

void GuideFunc::onItems(const GCItemChangeNotify& changes) {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // Careers count from 1 and items from 0, so career 2 looks at items[1]. Without player data
    // the career is 0, and that, like a career beyond the list, leaves the step waiting. One
    // record must hold the full count: two records of 3 do not make 5.
    std::size_t career = human ? std::size_t(human->getCareer()) : 0;
    if (career < 1 || career > object().items.size()) return;
    ItemCount wanted = object().items[career - 1];
    for (const ItemRecord& item : changes.changeItemList)
        if (item.itemId == wanted.itemId && item.count >= wanted.count) return endItem();
}

void GuideFunc::guideOpenPortal() {
    waitForEffect();
    OpenEffectData portal{.type = "openPortal"};
    portal.sceneId = object().sceneId, portal.x = object().x, portal.y = object().y;
    the<ModuleManager>().open(portal);
}

void GuideFunc::openEffect(std::string_view type) {
    waitForEffect();
    LoadFields fields = object().data;
    // Set on a copy of the step's data, after copying, so it replaces a type that the table may
    // have given.
    fields["type"] = type;
    the<ModuleManager>().open(OpenEffectData::key, fields);
}

// ---- copies

void GuideFunc::guideSetMultCopy() {
    the<CopyManager>().setMultiCopyGuideScene(object().copyId);
    delayEndItem(tagged("guide_set_mult_copy_delay"));
}

void GuideFunc::guideSetWorldBossCopy() {
    the<CopyManager>().setWorldBossGuideScene(object().copyId);
    delayEndItem(tagged("guide_set_world_copy_delay"));
}

void GuideFunc::guideOnCopyDone() {
    // The state is asked first, because a copy that has been passed already may send no further
    // event.
    const CopyProgress* copy = the<CopyManager>().getCopyItem(object().copyId);
    if (copy && copy->state == CopyDef::StatePassed) delayEndItem(tagged("guide_copy_done_delay"));
    else addEvent(EventName::GUIDE_LISTEN_COPY_DONE_EVENT, &GuideFunc::endItem, true);
}

void GuideFunc::guideExitTeam() {
    // Asked once, before the request, so that the same answer decides both the request and the
    // wait: 1 second after leaving a room, none when there was no room.
    bool sits = the<CopyTeamManager>().getRoomData() != nullptr;
    if (sits) request(CGCopyRoomExitReq{});
    delayEndItem(tagged("guide_exit_team"), sits ? LeaveTime : 0);
}

// ---- checks

void GuideFunc::guideCheckFuncState() { endIf(the<FuncManager>().getFuncState(id()) == isOn()); }

void GuideFunc::guideCheckVipFirstRewards() {
    const auto& gifts = the<FirstRechargeManager>().getRechargeData();
    // A flag without an entry fails the check. The state is compared as a number and not through
    // isOn(), so "2" asks for exactly 2 and "true" would count as 0.
    auto gift = gifts.find(object().flag);
    endIf(gift != gifts.end() && int(gift->second.state) == std::atoi(object().state.c_str()));
}

void GuideFunc::guideCheckVipExp() {
    std::int64_t own = the<VipManager>().getVipExp(), asked = object().vipExp;
    // The sign of mode picks the comparison: 0 asks for equal, below 0 for less, above 0 for more.
    // With 100 owned and 100 asked only mode 0 holds.
    endIf(object().mode == 0 ? own == asked : object().mode < 0 ? own < asked : own > asked);
}

void GuideFunc::guideJoinGangByNotData() {
    // Of JoinGang, JoinGangByNotData and JoinGangByData exactly one holds at a time: the player is
    // a member, or he is not and the list flag is unset or set. Steps that offer all three
    // therefore split cleanly.
    endIf(!the<GangManager>().isGangMember() && !the<GangManager>().getHaveGangListFlag());
}
void GuideFunc::guideJoinGangByData() {
    endIf(!the<GangManager>().isGangMember() && the<GangManager>().getHaveGangListFlag());
}

void GuideFunc::guideCheckExistTaskType() {
    // A taskType of 0 fails without the list being asked for.
    endIf(object().taskType && !the<TaskManager>().getTaskListByType(object().taskType).empty());
}

// ---- the rest

void GuideFunc::guideShowClientChat() {
    std::string text = textOrKey(field("msg")), value = field("params");
    // format() is called only when there is a value to put in; otherwise the text goes out as it
    // stands. A channel that is no number becomes 0.
    the<ChatManager>().sendTipsMsg(std::atoi(field("channel").c_str()), value.empty() ? text : format(text, value));
    delayEndItem(tagged("guide_show_client_chat_delay"));
}

void GuideFunc::guideRunCode() {
    for (const Call& call : Calls)
        if (call.className == object().className && call.method == object().method) return call.run();
}

} // namespace zk
