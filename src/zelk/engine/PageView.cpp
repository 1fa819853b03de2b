/*
 * Moves a row of pages by one number, _shift, the distance of the present page from the middle. A
 * drag changes it directly; a release, turn or an animated turnTo goes through settle, and update
 * then eases it to a full width or back to 0. Only at the end of that way does _page become _to
 * and the page handler run. Until then _settling refuses further turns and drags.
 */
#include "engine/PageView.h"

#include "engine/Action.h"
#include "engine/Scene.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

constexpr float TurnTime = .3f, DragStart = 10;
constexpr float FarEnough = .25f, FastEnough = 10; // of the width; points a frame

} // namespace

PageView::PageView(Size view) : NodeOf<PageView, ClipNode>(view) { anchor(.5f, .5f); }

PageView* PageView::addPage(Node* page) {
    _pages.push_back(page);
    addChild(page);
    if (!_page) _page = 1;
    place();
    return this;
}

PageView* PageView::removePages() {
    // The list is emptied before the pages are removed, so whatever their removal sets off already
    // finds count() at 0.
    for (const Ref<Node>& page : std::exchange(_pages, {})) page->remove();
    _page = 0, _shift = 0, _turning = 0;
    _settling = _dragging = false;
    return this;
}

Node* PageView::pageNode(int page) const {
    return page >= 1 && page <= count() ? _pages[std::size_t(page - 1)].get() : nullptr;
}

int PageView::neighbour(int way) const {
    int page = _page + way;
    if (page >= 1 && page <= count()) return page;
    // On page 3 of 3, way 1 gives 1 with wrapping and 0 without; a single page has no neighbour
    // either way.
    return _wraps && count() > 1 ? (way > 0 ? 1 : count()) : 0;
}

// Only the present page and the one that comes are seen.
void PageView::place() {
    Point middle{width() / 2, height() / 2};
    // A running turn names its own side and page, as turnTo may jump from 1 to 5. Otherwise the
    // sign of _shift decides: at -30 the next page shows, one width to the right.
    int side = _turning ? _turning : _shift < 0 ? 1 : _shift > 0 ? -1 : 0;
    int other = _turning ? _to : side ? neighbour(side) : 0;
    for (int i = 1; i <= count(); ++i) {
        Node* page = pageNode(i);
        page->visible(i == _page || i == other);
        if (i == _page) page->pos(middle + Point{_shift, 0});
        else if (i == other) page->pos(middle + Point{_shift + float(side) * width(), 0});
    }
}

void PageView::settle(int way) {
    _turning = way;
    _from = _shift, _time = 0;
    _settling = true;
    needsUpdate(true);
}

bool PageView::turn(int way) {
    int to = neighbour(way);
    if (_settling || !to) return false;
    _to = to;
    settle(way);
    return true;
}

bool PageView::turnTo(int page, bool animated) {
    if (_settling || page < 1 || page > count()) return false;
    if (animated && page != _page) {
        _to = page;
        settle(page > _page ? 1 : -1);
        return true;
    }
    _page = page, _shift = 0;
    place();
    if (_onPageChange) _onPageChange(_page);
    return true;
}

bool PageView::touch(const TouchEvent& event) {
    if (!_swipes || !_page) return true;
    if (_dragging && event.finger != _finger) return true;
    float at = fromScreen(event.at).x, start = fromScreen(event.start).x;
    if (event.phase == TouchEvent::Began) {
        _finger = event.finger;
        _last = at, _speed = 0;
        return true;
    }
    if (event.phase == TouchEvent::Moved) {
        if (_settling) _last = at; // a finger that comes too early drags from where the turn has ended
        if (_settling || event.scrolling || event.finger != _finger) return true;
        if (!_dragging) {
            if (std::abs(at - start) < DragStart) return true;
            _dragging = true;
            the<Scene>().startScrolling(event.finger, this);
        }
        _speed = at - _last;
        // With no page on the side that opens, 10 points of the finger move the page by only 3.
        _shift += neighbour(_shift + _speed < 0 ? 1 : -1) ? _speed : _speed * .3f;
        _last = at;
        place();
        return true;
    }
    if (!std::exchange(_dragging, false)) return true;
    // Speed counts only in the direction of the shift, so a quick flick back does not turn the
    // page. At a width of 400, a slow drag must pass 100 points.
    bool isFast = std::abs(_speed) > FastEnough && _speed * _shift > 0;
    int way = _shift < 0 ? 1 : -1;
    if ((std::abs(_shift) > width() * FarEnough || isFast) && turn(way)) return true;
    settle(0);
    return true;
}

void PageView::update(float dt) {
    if (!_settling) return needsUpdate(false);
    _time += dt;
    float share = std::min(1.f, _time / TurnTime), goal = float(-_turning) * width();
    _shift = _from + (goal - _from) * eased("out", share);
    if (share < 1) return place();
    // The handler below may drop the last other reference to this view. All state is settled
    // before it runs, so it can start the next turn itself.
    Ref<PageView> held = this;
    bool turned = std::exchange(_turning, 0) != 0;
    if (turned) _page = _to;
    _shift = 0;
    _settling = false;
    place();
    if (turned && _onPageChange) _onPageChange(_page);
}

} // namespace zk
