#pragma once
#include "core/Processable.h"
#include "engine/Node.h"

#include <deque>
#include <functional>
#include <map>

namespace zk {

// How a list of nodes comes in, group after group.
struct ObjListAction {
    enum Direction { None, Left, Right, Up, Down };
    float delayTime = .05f; // from one group to the next
    float runTime = .2f;
    Direction hdirection = None; // that they move in
    Direction vdirection = None;
    float moveValue = 60;
    std::string_view easing = "in";
    bool visible = false; // until their move begins
    bool fadein = false;
    float opacityTime = -1; // of the fade, below 0 as long as the move
    float allDelayTime = 0;
    int number = 1; // nodes in a group
};

// What screens share when they open, wait and close: the dark mask with the sounds, staggered entrances, work that is
// spread over frames, the waiting icon, and screens that open one after another.
class UIManager : public BaseManager {
public:
    void dispose() override;
    void clear() override;

    // The dark mask under a screen; a touch on it runs the handler, most often the one that closes the screen.
    // Plays the opening sound.
    void addUIShowEffect(Node* node, Callback<void(const TouchEvent&)> clickHandler, float opacity = 180,
                         int audioId = 2001, Callback<void()> shown = {});
    // Runs the handler at once, then plays the closing sound.
    void addCloseEffect(const std::function<void()>& finishHandler, int audioId = 2002);
    void addUICloseEffect(std::string_view toCloseModuleName, int audioId = 2002);

    // Textures that go with their owner, a module or a kind of page, unless somebody else still shows them.
    void pushTextureKey(std::string_view owner, std::string_view textureKey);
    void disposeTexture(std::string_view owner);

    void swichWithBackMask();           // a black flash over everything
    void addMaskTouch(double duration); // blocks all touches
    void showObjListAction(const std::vector<Node*>& objlist, const ObjListAction& how = {});

    // Handles items one a tick: the handler of the first push serves all of a running queue.
    template <class Item> void pushDelayUpdateData(std::string_view delayKey, Callback<void(const Item&)> handler,
                                                   Item item, double interval = .02) {
        DataQueue fresh{
            {}, [handler](const Data& data) { handler(data.as<Item>()); }, [handler] { return handler.isAlive(); }};
        pushData(delayKey, std::move(fresh), Data(std::move(item)), interval);
    }
    void clearDelayUpdateData(std::string_view delayKey);
    // Calls functions one a tick. The queue ends with its owner.
    void pushDelayCallFunc(Object* owner, std::string_view delayKey, std::function<void()> function,
                           double interval = .05);
    void clearDelayCallFunc(Object* owner, std::string_view delayKey);

    // One turning icon for each owner.
    void showWaitingAction(Object* owner, Node* node, float x = 0, float y = 0);
    void hideWaitingAction(Object* owner);

    // Opens the screen when all that were queued before it have closed.
    void pushWaitingOpenModule(std::string_view moduleName, const Data& params = {});

private:
    struct DataQueue {
        std::deque<Data> items;
        std::function<void(const Data&)> handle;
        std::function<bool()> isAlive; // its handler still reaches somebody
    };
    struct CallQueue {
        Weak<Object> owner;
        std::deque<std::function<void()>> calls;
    };
    void pushData(std::string_view delayKey, DataQueue fresh, Data item, double interval);
    void handleData(const std::string& delayKey);
    void callNext(const std::string& delayKey);
    void openModuleInWaiting();
    void onModuUnLoadedHandle(const std::string& moduleName);

    std::map<std::string, std::vector<std::string>, std::less<>> _textureKeys;
    std::map<std::string, DataQueue, std::less<>> _dataQueues;
    std::map<std::string, CallQueue, std::less<>> _callQueues;
    std::map<const Object*, Weak<Node>> _waitingNodes;
    std::vector<std::pair<std::string, Data>> _waitingOpenModuleList;
    double _openedAt = 0, _greetsFrom = 0;
    bool _startingLoginOpen = false;
};

} // namespace zk
