#include "engine/draw/Atlas.h"

namespace zk {
namespace {

constexpr int Gap = 1; // keeps neighbours out of a smoothed edge
constexpr int Largest = Atlas::PageSide / 2;

} // namespace

bool Atlas::findPlace(Page& page, int width, int height, int& x, int& y) {
    if (page.pictures == 0) page.shelves.clear(), page.top = 0;
    Shelf* best = nullptr;
    for (Shelf& shelf : page.shelves) {
        bool fits = shelf.used + width + Gap <= PageSide && height <= shelf.height && shelf.height <= height + height / 3 + 4;
        if (fits && (!best || shelf.height < best->height)) best = &shelf;
    }
    if (!best) {
        if (page.top + height + Gap > PageSide) return false;
        best = &page.shelves.emplace_back(Shelf{page.top, height, 0});
        page.top += height + Gap;
    }
    x = best->used;
    y = best->y;
    best->used += width + Gap;
    return true;
}

Ref<Picture> Atlas::add(int width, int height, const std::uint8_t* rgba) {
    Ref<Picture> made = new Picture;
    if (width <= 0 || height <= 0) return made;
    if (width > Largest || height > Largest) {
        made->texture = new Texture(width, height, rgba);
        return made;
    }
    Ref<Page> page;
    int x = 0, y = 0;
    for (const Ref<Page>& other : _pages)
        if (findPlace(*other, width, height, x, y)) {
            page = other;
            break;
        }
    if (!page) {
        page = new Page;
        page->texture = new Texture(PageSide, PageSide);
        _pages.push_back(page);
        findPlace(*page, width, height, x, y);
    }
    page->texture->update(x, y, width, height, rgba);
    made->texture = page->texture;
    made->keeper = new Place(page.get());
    constexpr float Side = PageSide;
    made->u0 = float(x) / Side, made->v0 = float(y) / Side;
    made->u1 = float(x + width) / Side, made->v1 = float(y + height) / Side;
    return made;
}

} // namespace zk
