#pragma once
#include "base/Instance.h"
#include "engine/draw/Picture.h"
#include <vector>

namespace zk {

// Packs small pictures and all glyphs into a few large textures. A place is free again when its picture is gone and
// its page empty.
class Atlas : public Object {
public:
    static constexpr int PageSide = 1024;

    // Pixels are RGBA with colours multiplied by alpha. Large ones get a texture of their own.
    Ref<Picture> add(int width, int height, const std::uint8_t* rgba);

    int pages() const { return int(_pages.size()); }

private:
    struct Shelf { int y = 0, height = 0, used = 0; };
    struct Page : Object {
        Ref<Texture> texture;
        std::vector<Shelf> shelves;
        int top = 0;
        int pictures = 0;
    };
    struct Place : Object { // held by the picture
        explicit Place(Page* page) : page(page) { ++page->pictures; }
        ~Place() override { --page->pictures; }
        Ref<Page> page;
    };
    static bool findPlace(Page& page, int width, int height, int& x, int& y);

    std::vector<Ref<Page>> _pages;
};

} // namespace zk
