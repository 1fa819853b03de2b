#pragma once
#include "base/Instance.h"
#include "engine/Node.h"

#include <cmath>
#include <functional>
#include <vector>

namespace zk {

// The running scene: the tree that is shown, who is called in each frame, and the touches on their way.
class Scene : public Object {
public:
    Scene();
    ~Scene() override;

    Node* root() const { return _root.get(); }
    // Points of the screen: at least 1280 × 720, and more on one side where the screen has another shape.
    Size size() const { return _root->size(); }
    Point centre() const { return {size().width / 2, size().height / 2}; }
    void resize(Size points);
    static Size sizeFor(int pixelWidth, int pixelHeight);

    void touch(TouchEvent::Phase phase, Point at, int finger = 0);
    bool isTouching() const { return _touches > 0; } // what happens now is the player's doing
    double sinceLastTouch() const;                   // seconds
    // Whether a touch there would be the second one of a double tap, while what the first one reached has gone, moved
    // away or been covered meanwhile. Such a touch reaches nothing: the player means what he has seen.
    bool isSecondTap(Point at) const;
    // For what stays under the finger and means something else from now on, such as a field that unfolds its list.
    void swallowSecondTap() { _lastTap.asked.clear(); }
    void wheel(Point at, float dx, float dy); // as a short drag of what lies there
    // From now on this touch scrolls; everybody else on its way hears so. It may be said as early as it begins.
    void startScrolling(int finger, Node* scroller);
    // Key presses reach the nodes that ask for them, the last one first, until one takes it.
    void key(int code);
    void onKey(Node* node, Callback<Claim(int code)> handler);

    void updateActions(float dt);
    void updateNodes(float dt);
    bool isMoving() const; // some node wants to be called in the next frame

    void draw(Canvas& canvas);
    void redraw() { _root->redraw(); } // all of it: pictures have changed, or the screen
    bool needsDrawing() const { return _changed; }

    std::function<void()> onResized = [] {}; // after all pinned nodes have their place
    // The client goes out of sight, or is back.
    std::function<void(bool inSight)> onAppState = [](bool) {};
    float timeScale = 1; // of actions and timers; clocks don't follow it

private:
    friend class Node;
    struct Way { // of one touch
        int finger = 0;
        Point start;
        struct Claimer {
            Ref<Node> node;
            bool borrowed = false;
        };
        std::vector<Claimer> claimers;
        std::vector<Weak<Node>> asked; // from the topmost down to the one that has kept it from those below
        Node* scroller = nullptr;
        bool scrolling = false;
    };
    struct Tap { // that has ended
        Point at;
        double since = -HUGE_VAL;
        std::vector<Weak<Node>> asked;
    };
    struct KeyHandler {
        Weak<Node> node;
        Callback<Claim(int)> handler;
    };
    void handOut(TouchEvent::Phase phase, Point at, int finger);
    void begin(Way& way, Point at);
    static void collect(Node* node, Point at, std::vector<Ref<Node>>& found);
    void tickAll(float dt, bool actions);

    Ref<Node> _root;
    std::vector<Node*> _ticking; // holes are empty until the frame ends
    std::vector<Way> _ways;
    Way* _beginning = nullptr; // the touch whose claimers are being asked
    std::vector<KeyHandler> _keys;
    bool _changed = true;
    bool _holes = false;
    int _touches = 0; // being handed out, one inside the other
    double _touchedAt = -HUGE_VAL;
    Tap _lastTap;
};

} // namespace zk
