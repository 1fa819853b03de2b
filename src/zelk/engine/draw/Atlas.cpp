/*
 * Packs small pictures into shared square textures, so that many of them can be drawn from one.
 * Each page is cut into shelves, and each shelf keeps a list of free spans. add() measures the
 * visible part, looks for a place on the pages at hand, opens a new page if there is none, and
 * copies the picture there with a frame around it. Places given back are joined with free
 * neighbours, so that larger pictures fit again.
 */
#include "engine/draw/Atlas.h"

#include <algorithm>

namespace zk {
namespace {

constexpr int Frame = 1; // the outermost pixels once more, so that a smoothed edge never shows the neighbour
// A picture with a longer side than this gets a texture of its own, as it would use up too much of
// a page.
constexpr int Largest = Atlas::PageSide / 4;

void frame(int width, int height, const std::uint8_t* rgba, std::vector<std::uint8_t>& framed) {
    // A picture of 3 by 2 becomes 5 by 4, with rows of 5 * 4 = 20 bytes.
    std::size_t row = std::size_t(width + 2 * Frame) * 4;
    framed.resize(row * std::size_t(height + 2 * Frame));
    for (int y = -Frame; y < height + Frame; ++y) {
        // The clamp reads the first row again for y = -1 and the last one for y = height; together
        // with the doubled ends of each row this fills the corners too.
        const std::uint8_t* from = rgba + std::ptrdiff_t(std::clamp(y, 0, height - 1)) * width * 4;
        std::uint8_t* to = framed.data() + std::size_t(y + Frame) * row;
        std::copy_n(from, 4, to);
        std::copy_n(from, width * 4, to + 4);
        std::copy_n(from + (width - 1) * 4, 4, to + row - 4);
    }
}

} // namespace

// Takes the first span that is wide enough and cuts from its left end. Used up spans are removed;
// -1 means that none fits.
int Atlas::Shelf::take(int width) {
    auto fits = std::find_if(free.begin(), free.end(), [width](const Span& span) { return span.width >= width; });
    if (fits == free.end()) return -1;
    int x = fits->x;
    fits->x += width, fits->width -= width;
    if (fits->width == 0) free.erase(fits);
    return x;
}

// Keeps the spans sorted by x and joins those that touch. With 0 to 10 and 30 to 50 free, giving
// back 10 to 30 first joins the right one and then the left one, which leaves a single span from 0
// to 50.
void Atlas::Shelf::giveBack(Span span) {
    auto next = std::find_if(free.begin(), free.end(), [&span](const Span& other) { return other.x > span.x; });
    if (next != free.end() && span.x + span.width == next->x) {
        span.width += next->width;
        next = free.erase(next);
    }
    if (next != free.begin() && std::prev(next)->x + std::prev(next)->width == span.x)
        std::prev(next)->width += span.width;
    else free.insert(next, span);
}

// On a shelf of about that height, or else on a new one, cut from the lowest empty one that is high enough.
bool Atlas::Page::take(int width, int height, int& x, int& y) {
    for (Shelf& shelf : shelves) {
        // A little waste is allowed: a height of 30 takes shelves from 30 to 44. Empty ones are
        // passed over here, because they can still be cut to size below.
        if (shelf.empty() || shelf.height < height || shelf.height > height + height / 3 + 4) continue;
        x = shelf.take(width), y = shelf.y;
        if (x >= 0) return true;
    }
    auto best = shelves.end();
    for (auto shelf = shelves.begin(); shelf != shelves.end(); ++shelf)
        if (shelf->empty() && shelf->height >= height && (best == shelves.end() || shelf->height < best->height))
            best = shelf;
    if (best == shelves.end()) return false;
    y = best->y;
    // An empty shelf of 100 that is cut for 30 leaves a new empty one of 70 right behind it. best
    // is fetched again from the insertion's result, so that it holds even if the shelves have
    // moved.
    if (int rest = best->height - height; rest > 0) {
        best->height = height;
        best = std::prev(shelves.insert(std::next(best), Shelf{y + height, rest}));
    }
    x = best->take(width);
    return true;
}

// On the lowest shelf that has room for it, however high that one is.
bool Atlas::Page::squeezeIn(int width, int height, int& x, int& y) {
    // Height is wasted here to put off a new page, so add() tries this only after take() has
    // failed on all pages.
    Shelf* best = nullptr;
    for (Shelf& shelf : shelves)
        if (shelf.height >= height && (!best || shelf.height < best->height) &&
            std::ranges::any_of(shelf.free, [width](const Span& span) { return span.width >= width; }))
            best = &shelf;
    if (!best) return false;
    x = best->take(width), y = best->y;
    return true;
}

// The y must be that of a shelf on this page, since the search result is used unchecked. An
// emptied shelf merges with the empty one after it and then with the one before, so empty shelves
// don't stay side by side.
void Atlas::Page::giveBack(int y, Span span) {
    auto shelf = std::find_if(shelves.begin(), shelves.end(), [y](const Shelf& other) { return other.y == y; });
    shelf->giveBack(span);
    if (!shelf->empty()) return;
    if (auto next = std::next(shelf); next != shelves.end() && next->empty()) {
        shelf->height += next->height;
        shelves.erase(next);
    }
    if (shelf != shelves.begin() && std::prev(shelf)->empty()) {
        std::prev(shelf)->height += shelf->height;
        shelves.erase(shelf);
    }
}

// Finds what of a picture can be seen at all: most of a tree's box is air, and air costs as much to draw as leaves.
static void measure(Picture& picture, int width, int height, const std::uint8_t* rgba) {
    int left = width, right = 0, top = height, bottom = 0;
    bool opaque = true;
    for (int y = 0; y < height; ++y) {
        const std::uint8_t* row = rgba + std::size_t(y) * std::size_t(width) * 4;
        int first = 0, last = width;
        while (first < width && row[first * 4 + 3] == 0) ++first;
        // A row without a visible pixel adds nothing to the bounds. Past this check one exists, so
        // the search from the right needs no limit.
        if (first == width) {
            opaque = false;
            continue;
        }
        while (row[last * 4 - 1] == 0) --last;
        left = std::min(left, first), right = std::max(right, last);
        top = std::min(top, y), bottom = y + 1;
        for (int x = first; opaque && x < last; ++x) opaque = row[x * 4 + 3] == 255;
    }
    picture.opaque = opaque && left == 0 && right == width;
    if (right == 0) return;
    left = std::max(0, left - 1), top = std::max(0, top - 1); // smoothing reaches a pixel further
    right = std::min(width, right + 1), bottom = std::min(height, bottom + 1);
    float wide = float(width), high = float(height);
    // Rows count from the top, but this rectangle from the bottom: rows 19 to 61 of 100 give a y
    // of 0.39 and a height of 0.42.
    picture.filled = {float(left) / wide, 1 - float(bottom) / high, float(right - left) / wide,
                      float(bottom - top) / high};
}

Ref<Picture> Atlas::add(int width, int height, const std::uint8_t* rgba) {
    Ref<Picture> made = new Picture;
    // Without an area there is no texture, which Sprite::draw() checks for.
    if (width <= 0 || height <= 0) return made;
    measure(*made, width, height, rgba);
    if (width > Largest || height > Largest) {
        made->texture = new Texture(width, height, rgba);
        return made;
    }
    int wide = width + 2 * Frame, high = height + 2 * Frame, x = 0, y = 0;
    auto pageThat = [&](auto hasPlace) {
        // The search stops at the first page that finds room, so x and y are the ones which that
        // page has set.
        return std::ranges::find_if(_pages, [&](const Ref<Page>& page) { return (*page.*hasPlace)(wide, high, x, y); });
    };
    auto found = pageThat(&Page::take);
    if (found == _pages.end()) found = pageThat(&Page::squeezeIn); // a new page costs 16 MB
    if (found == _pages.end()) {
        Ref<Page> page = new Page;
        page->texture = new Texture(PageSide, PageSide);
        page->take(wide, high, x, y);
        found = _pages.insert(_pages.end(), page);
    }
    Page& page = **found;
    frame(width, height, rgba, _framed);
    page.texture->update(x, y, wide, high, _framed.data());
    made->texture = page.texture;
    // Remembers the shelf and the full width with the frame, just what Page::giveBack() asks for.
    made->keeper = new Place(&page, y, {x, wide});
    constexpr float Side = PageSide;
    // The frame is left out: a picture 30 wide placed at x = 10 is read from 11 to 41, each
    // divided by the page's side.
    made->u0 = float(x + Frame) / Side, made->v0 = float(y + Frame) / Side;
    made->u1 = float(x + Frame + width) / Side, made->v1 = float(y + Frame + height) / Side;
    return made;
}

} // namespace zk
