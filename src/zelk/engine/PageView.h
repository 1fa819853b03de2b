#pragma once
#include "engine/Clip.h"

#include <vector>

namespace zk {

// Pages side by side, of which one is seen. A drag takes its neighbours along; on release the page turns, or springs
// back. Every turn, by a swipe or by the program, ends with one page change, also when the page stays the same.
class PageView : public NodeOf<PageView, ClipNode> {
public:
    explicit PageView(Size view);

    PageView* addPage(Node* page); // placed with its anchor in the middle
    PageView* removePages();
    int count() const { return int(_pages.size()); }
    int page() const { return _page; } // from 1, 0 without pages
    Node* pageNode(int page) const;
    // False outside the range and while a turn runs.
    bool turnTo(int page, bool animated = true);
    bool turn(int way); // to the left (-1) or right (1)
    bool next() { return turn(1); }
    bool previous() { return turn(-1); }

    PageView* wraps(bool to) { return _wraps = to, this; }   // from the last page to the first
    PageView* swipes(bool to) { return _swipes = to, this; } // by the player
    PageView* onPageChange(Callback<void(int page)> handler) { return _onPageChange = std::move(handler), this; }

    bool takesTouches() const override { return true; }
    bool scrollsWithTouches() const override { return true; }
    bool touch(const TouchEvent& event) override;

protected:
    // The page to the left (-1) or right (1) of the present one, 0 for none. Whoever shows many pages on few nodes says
    // so here, and fills them at the page change.
    virtual int neighbour(int way) const;
    void update(float dt) override;
    void exiting() override { _dragging = false; }

private:
    void place();
    void settle(int way); // 0 springs back

    std::vector<Ref<Node>> _pages;
    Callback<void(int)> _onPageChange;
    int _page = 0, _to = 0, _turning = 0;
    float _shift = 0, _from = 0, _time = 0, _speed = 0; // of the present page from its place
    float _last = 0;
    int _finger = 0; // that drags it
    bool _wraps = false, _swipes = true, _dragging = false, _settling = false;
};

} // namespace zk
