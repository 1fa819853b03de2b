#pragma once
#include "base/Instance.h"
#include "engine/draw/Picture.h"

#include <vector>

namespace zk {

// Packs small pictures and all glyphs into a few large textures. A place is free again as soon as the last holder of
// its picture lets go.
class Atlas : public Object {
public:
    static constexpr int PageSide = 2048;

    // Pixels are RGBA with colours multiplied by alpha. Large ones get a texture of their own.
    Ref<Picture> add(int width, int height, const std::uint8_t* rgba);

    int pages() const { return int(_pages.size()); }

private:
    struct Span {
        int x = 0, width = 0;
    };
    // A page is cut into shelves from its upper edge to its lower one, and each holds pictures of about one height.
    struct Shelf {
        int y = 0, height = 0;
        std::vector<Span> free{{0, PageSide}}; // from left to right, never two that touch
        bool empty() const { return free.size() == 1 && free[0].width == PageSide; }
        int take(int width); // where it begins, or -1
        void giveBack(Span span);
    };
    struct Page : Object {
        Ref<Texture> texture;
        std::vector<Shelf> shelves{{0, PageSide}};
        bool take(int width, int height, int& x, int& y);
        bool squeezeIn(int width, int height, int& x, int& y);
        void giveBack(int y, Span span);
    };
    struct Place : Object { // held by the picture
        Place(Page* page, int y, Span span) : page(page), y(y), span(span) {}
        ~Place() override { page->giveBack(y, span); }
        Ref<Page> page;
        int y;
        Span span;
    };

    std::vector<Ref<Page>> _pages;
    std::vector<std::uint8_t> _framed;
};

} // namespace zk
