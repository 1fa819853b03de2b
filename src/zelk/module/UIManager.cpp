/*
 * Serves screens with masks, effects, picture release, paced queues and waiting icons, and decides
 * when modules that come by themselves may open. The paced queues use the shared scheduler under
 * the caller's key and handle one item a tick. pushWaitingOpenModule starts the other queue:
 * openModuleInWaiting picks the next module, and runs again when a module has unloaded or, while
 * the player shouldn't be disturbed, a second later. _startingLoginOpen tells that its listeners
 * are in place, and is cleared when the list has run empty.
 */
#include "module/UIManager.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/Scene.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "events/Main.h"
#include "events/Module.h"
#include "events/Net.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/manager/Busy.h"
#include "module/manager/ByItself.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(UIManager)

namespace {

constexpr std::string_view MaskName = "layerColorBg";
constexpr std::string_view WaitingImage = "image/teshuchuangkou_jiazai.png";
constexpr std::string_view WaitingWords = "word/teshuchuangkou_dengdaishuju.png";
constexpr std::string_view CalmTimer = "UIManager.openModuleInWaiting";

constexpr double TimeBetween = 20, AfterTouch = 1.5, AfterBlow = 6; // greetings
constexpr double LetPass = 7.5; // in his first minute, a hint that he lets pass is no reason for the next

class Arrival : public BaseManager {
public:
    // Zero means that the main module hasn't loaded yet. If it loaded at 40, this is true until
    // 100.
    bool isRecent() const { return _at > 0 && the<Clock>().running() < _at + FirstMinute; }

protected:
    void registerAll(bool isRegister) override {
        addEvent(EventName::MAIN_MODULE_LOAD_DONE, &Arrival::onMain, isRegister);
    }

private:
    static constexpr double FirstMinute = 60;
    void onMain() { _at = the<Clock>().running(); }
    double _at = 0;
};
ZK_MANAGER(Arrival)

bool mustWait(std::string_view moduleName) {
    ByItself kind = comesAs(moduleName);
    return kind == ByItself::Greeting || (kind == ByItself::Hint && the<Arrival>().isRecent());
}

} // namespace

void UIManager::dispose() {
    the<SchedulerCaller>().removeCaller(CalmTimer);
    _textureKeys.clear();
    BaseManager::dispose();
}

// What still waits belongs to the player who has left.
void UIManager::clear() {
    _waitingOpenModuleList.clear();
    _greetsFrom = 0;
    // With the list empty this goes straight to its end, which removes the timer and the listeners
    // and lets the next push start afresh.
    openModuleInWaiting();
}

// Items let touches through, so that a list that holds them scrolls. A tap on one isn't meant for what lies behind it.
static bool isOnItem(const Node* node, Point at) {
    if (!node->visible()) return false;
    if (node->takesTouches() && node->touchable() && !node->swallows() && node->isHit(at)) return true;
    // Children are asked only where the node lets touches in, so an item outside that area doesn't
    // count.
    return node->letsTouchesIn(at) &&
           std::ranges::any_of(node->children(), [at](const Ref<Node>& child) { return isOnItem(child.get(), at); });
}

void UIManager::addUIShowEffect(Node* node, Callback<void(const TouchEvent&)> clickHandler, float opacity, int audioId,
                                Callback<void()> shown) {
    if (node) {
        // Clamped before the cast, since a float outside the range of a byte has no defined result
        // there: 300 becomes 255 and -5 becomes 0.
        auto* mask = node->add<ColorLayer>(Color{0, 0, 0, std::uint8_t(std::clamp(opacity, 0.f, 255.f))});
        mask->z(-1)->name(MaskName);
        // What has come by itself isn't closed by a tap that was already on its way to something else.
        constexpr double Noticed = .45;
        // A screen that opens under a touch answers at once. One that opens by itself at 10.0
        // ignores taps until 10.45.
        double from = the<Clock>().running() + (the<Scene>().isTouching() ? 0 : Noticed);
        auto onTouch = [mask, clickHandler, from](const TouchEvent& event) {
            if (event.phase != TouchEvent::Began || the<Clock>().running() < from) return;
            // The search starts at the mask's parent and so covers the whole content of the
            // screen, not just the mask.
            if (!isOnItem(mask->parent(), event.at)) clickHandler(event);
        };
        mask->onTouch({mask, onTouch});
        if (shown) node->run(call(shown));
    }
    the<AudioManager>().playAudio(audioId);
}

void UIManager::addCloseEffect(const std::function<void()>& finishHandler, int audioId) {
    if (finishHandler) finishHandler();
    the<AudioManager>().playAudio(audioId);
}

void UIManager::addUICloseEffect(std::string_view toCloseModuleName, int audioId) {
    addCloseEffect([&] { the<ModuleManager>().close(toCloseModuleName); }, audioId);
}

void UIManager::pushTextureKey(std::string_view owner, std::string_view textureKey) {
    _textureKeys[std::string(owner)].emplace_back(textureKey);
}

void UIManager::disposeTexture(std::string_view owner) {
    auto found = _textureKeys.find(owner);
    if (found == _textureKeys.end()) return;
    auto& cache = the<PictureCache>();
    // A key may be listed more than once for an owner; after the first round has dropped the
    // picture, the next finds it missing and goes on.
    for (const std::string& key : found->second) {
        bool isThere = bool(cache.find(key)); // asked apart: what it hands out is itself a hold on the picture
        if (!isThere || cache.isHeldElsewhere(key)) continue;
        cache.drop(key);
        if (LOG_LEVEL > 0) WRITE_DEBUG("UIManager:disposeTexture -->" + key, "TextureManager");
    }
    _textureKeys.erase(found);
}

void UIManager::swichWithBackMask() {
    auto* mask = the<LayerManager>().getLayer(LAYER::PLOT_LAYER)->add<ColorLayer>(Color{0, 0, 0, 255});
    mask->pos(the<Scene>().centre())->pin(.5f, .5f)->opacity(0);
    mask->run(sequence({fadeIn(.2f)->ease("in"), fadeOut(.2f)->ease("out"), removeSelf()}));
}

void UIManager::addMaskTouch(double duration) {
    auto* mask = the<LayerManager>().getLayer(LAYER::PLOT_LAYER)->add<Node>();
    mask->fillScreen()->z(100000);
    // The empty handler is there to take the touches; the node itself shows nothing and goes when
    // the time is over.
    mask->onTouch({mask, [](const TouchEvent&) {}});
    mask->run(sequence({delay(float(duration)), removeSelf()}));
}

void UIManager::showObjListAction(const std::vector<Node*>& objlist, const ObjListAction& how) {
    // The way that each node travels, so it starts at its place minus this. Left with a moveValue
    // of 50 gives x = -50: the node starts 50 to the right and moves left into place.
    Point way;
    if (how.moveValue > 0) {
        if (how.hdirection != ObjListAction::None)
            way.x = how.hdirection == ObjListAction::Left ? -how.moveValue : how.moveValue;
        if (how.vdirection != ObjListAction::None)
            way.y = how.vdirection == ObjListAction::Up ? how.moveValue : -how.moveValue;
    }
    // A negative opacityTime means that fading takes as long as moving.
    float fadeTime = how.opacityTime >= 0 ? how.opacityTime : how.runTime;
    int count = 0;
    for (Node* node : objlist) {
        // Groups count from 1, so even the first waits one delayTime. With number 3 and delayTime
        // .1, the first three nodes start at .1 and the next three at .2, plus allDelayTime. A
        // number below 1 is taken as 1, which avoids a division by zero.
        int group = count++ / std::max(1, how.number) + 1;
        node->stopActions();
        // One that still moves keeps the target of its earlier call.
        Data earlier = node->value("toPos");
        // stopActions has also stopped the step that clears "toPos". A node halted at 70 on its
        // way to 100 therefore still ends at 100 instead of taking 70 for its place.
        Point target = earlier.empty() ? node->pos() : earlier.as<Point>();
        node->value("toPos", target);
        node->pos(node->pos() - way)->visible(how.visible);
        if (how.fadein) node->cascadeOpacity(true); // most are cells that show nothing themselves
        Ref<Action> appear = how.fadein ? sequence({show(), fadeIn(fadeTime)}) : show();
        node->run(sequence({delay(how.delayTime * float(group) + how.allDelayTime),
                            together({appear, moveTo(how.runTime, target)->ease(how.easing)}),
                            call({node, [node] { node->value("toPos", Data()); }})}));
    }
}

void UIManager::pushData(std::string_view delayKey, DataQueue fresh, Data item, double interval) {
    std::string key(delayKey);
    DataQueue& queue = _dataQueues[key];
    // A queue goes on only while its timer runs and its isAlive answers true. Then `fresh` is
    // ignored and the item is handled by the earlier handler; otherwise `fresh` replaces the queue
    // with all that it held.
    if (!the<SchedulerCaller>().hasCaller(key) || !queue.isAlive || !queue.isAlive()) {
        queue = std::move(fresh); // what a closed screen has left behind goes
        the<SchedulerCaller>().addCaller(key, {this, [this, key] { handleData(key); }}, 0, interval);
    }
    queue.items.push_back(std::move(item));
}

void UIManager::handleData(const std::string& delayKey) {
    auto found = _dataQueues.find(delayKey);
    // The timer ends on the tick after the last item. The empty queue stays in the map until the
    // next pushData replaces it or it is cleared.
    if (found == _dataQueues.end() || found->second.items.empty()) return the<SchedulerCaller>().removeCaller(delayKey);
    // Handler and item are taken out before the call, because the handler may push to this queue
    // or clear it, which would destroy what is running.
    auto handle = found->second.handle;
    Data item = found->second.items.front();
    found->second.items.pop_front();
    handle(item);
}

void UIManager::clearDelayUpdateData(std::string_view delayKey) {
    the<SchedulerCaller>().removeCaller(delayKey);
    if (auto found = _dataQueues.find(delayKey); found != _dataQueues.end()) _dataQueues.erase(found);
}

void UIManager::pushDelayCallFunc(Object* owner, std::string_view delayKey, std::function<void()> function,
                                  double interval) {
    std::string key(delayKey);
    CallQueue& queue = _callQueues[key];
    // A key serves one owner at a time: calls left by another are dropped, not run for the new
    // one.
    if (queue.owner.get() != owner) queue.calls.clear();
    queue.owner = owner;
    queue.calls.push_back(std::move(function));
    if (!the<SchedulerCaller>().hasCaller(key))
        the<SchedulerCaller>().addCaller(key, {this, [this, key] { callNext(key); }}, 0, interval);
}

void UIManager::callNext(const std::string& delayKey) {
    auto found = _callQueues.find(delayKey);
    Ref<Object> owner = found == _callQueues.end() ? nullptr : found->second.owner.get();
    // The key is copied because it belongs to the timer's own callback, which may be destroyed
    // when the timer is removed.
    if (!owner || owner->isDisposed() || found->second.calls.empty())
        return clearDelayCallFunc(nullptr, std::string(delayKey));
    // Moved out and removed from the queue first, since the function may clear the queue or add to
    // it.
    auto function = std::move(found->second.calls.front());
    found->second.calls.pop_front();
    function();
}

void UIManager::clearDelayCallFunc(Object*, std::string_view delayKey) {
    the<SchedulerCaller>().removeCaller(delayKey);
    if (auto found = _callQueues.find(delayKey); found != _callQueues.end()) _callQueues.erase(found);
}

void UIManager::showWaitingAction(Object* owner, Node* node, float x, float y) {
    if (!owner || !node) return;
    Weak<Node>& waiting = _waitingNodes[owner];
    // An owner has one icon at a time. If it has gone with its screen, the weak reference is empty
    // and a new one is made.
    if (waiting.get()) return;
    auto* icon = node->add<Node>()->pos(x, y);
    icon->add<Sprite>(WaitingImage)->run(rotateBy(1, 360)->forever());
    icon->add<Sprite>(WaitingWords)->pos(0, -50);
    waiting = icon;
}

void UIManager::hideWaitingAction(Object* owner) {
    auto found = _waitingNodes.find(owner);
    if (found == _waitingNodes.end()) return;
    if (Ref<Node> icon = found->second.get()) icon->remove();
    _waitingNodes.erase(found);
}

// The others of that name tell something else.
static void removeFirst(auto& waiting, std::string_view moduleName) {
    auto found =
        std::ranges::find(waiting, moduleName, [](const auto& entry) { return std::string_view(entry.first); });
    if (found != waiting.end()) waiting.erase(found);
}

void UIManager::pushWaitingOpenModule(std::string_view moduleName, const Data& params) {
    // One that is open already has come out of turn: it is the first of its name to close, and those that wait keep
    // what they tell.
    bool isFirst = params.empty() && the<ModuleManager>().isOpen(moduleName);
    auto place = isFirst ? _waitingOpenModuleList.begin() : _waitingOpenModuleList.end();
    _waitingOpenModuleList.emplace(place, moduleName, params);
    // Only the first push adds the listeners and starts the opening. Later ones just join the list
    // and are looked at after the next unload or timer tick.
    if (std::exchange(_startingLoginOpen, true)) return;
    the<EventManager>().addEventListener(EventName::MODULABLE_UNLOADED, this, &UIManager::onModuUnLoadedHandle);
    the<EventManager>().addEventListener(
        EventName::LOGIN_BACK_TO_SERVERS, this, [this] { _waitingOpenModuleList.clear(); }, 1);
    openModuleInWaiting();
}

void UIManager::openModuleInWaiting() {
    auto& modules = the<ModuleManager>();
    the<SchedulerCaller>().removeCaller(CalmTimer);
    // A card doesn't count as open, so it never holds up those behind it.
    auto isOpen = [&](const auto& entry) {
        return comesAs(entry.first) != ByItself::Card && modules.isOpen(entry.first);
    };
    // Entries that have nothing to tell any more are dropped. An open one stays, because its own
    // unload removes it.
    std::erase_if(_waitingOpenModuleList,
                  [&](const auto& entry) { return !isOpen(entry) && !hasNews(entry.first, entry.second); });
    while (!_waitingOpenModuleList.empty()) {
        // Nothing more comes while one of the list is open; its unload calls this method again.
        if (std::ranges::any_of(_waitingOpenModuleList, isOpen)) return;
        // Both must hold: the pause after the last greeting is over, and the player hasn't touched
        // the screen for 1.5 s, or 6 s while isTargetShown is set.
        bool greets = the<Clock>().running() >= _greetsFrom &&
                      the<Scene>().sinceLastTouch() >= (isTargetShown ? AfterBlow : AfterTouch);
        auto mayCome = [&, isReading = isPlayerReading()](const auto& entry) {
            // A question waits only for gamesOnShow to be 0. It comes even while the player reads,
            // unlike the other kinds.
            if (comesAs(entry.first) == ByItself::Question) return gamesOnShow == 0;
            return !isReading && (greets || !mustWait(entry.first));
        };
        // Hints stand back: with a hint first and a question second, the question is taken if it
        // may come. A hint is chosen only when no other kind can be.
        auto next = std::ranges::find_if(_waitingOpenModuleList, [&](const auto& entry) {
            return mayCome(entry) && comesAs(entry.first) != ByItself::Hint;
        });
        if (next == _waitingOpenModuleList.end()) next = std::ranges::find_if(_waitingOpenModuleList, mayCome);
        // The timer tries again in a second. It is removed at the start of each run, so that an
        // unload in between doesn't leave an old one beside the new.
        if (next == _waitingOpenModuleList.end() || isPlayerBusy() || isPlayerLed())
            return the<SchedulerCaller>().addCaller(CalmTimer, {this, &UIManager::openModuleInWaiting}, 1, 1);
        // Copied, because opening can close modules, whose unload handler erases entries from this
        // list.
        auto [moduleName, params] = *next;
        // Noted before the opening, as a module may close again within open, and its unload
        // handler measures from this time.
        _openedAt = the<Clock>().running();
        // An opened module keeps its place in the list until it unloads. A card, or one that was
        // refused, is removed at once and the loop tries the next, so each further round shortens
        // the list.
        if (modules.open(moduleName, params) && comesAs(moduleName) != ByItself::Card) return;
        removeFirst(_waitingOpenModuleList, moduleName);
    }
    _startingLoginOpen = false;
    the<EventManager>().removeEventListener(EventName::MODULABLE_UNLOADED, this);
    the<EventManager>().removeEventListener(EventName::LOGIN_BACK_TO_SERVERS, this);
}

void UIManager::onModuUnLoadedHandle(const std::string& moduleName) {
    removeFirst(_waitingOpenModuleList, moduleName);
    // One that has had nothing to tell has closed before he has seen it.
    constexpr double Seen = .5;
    double now = the<Clock>().running();
    // A greeting opened at 100 and closed at 103 puts the next off until 123, while one closed at
    // 100.3 changes nothing. A hint in the first minute has to stay for more than 7.5 s to have
    // that effect.
    if (mustWait(moduleName) && now > _openedAt + (comesAs(moduleName) == ByItself::Greeting ? Seen : LetPass))
        _greetsFrom = now + TimeBetween;
    openModuleInWaiting();
}

} // namespace zk
