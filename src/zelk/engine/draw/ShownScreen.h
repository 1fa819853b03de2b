#pragma once
#include "engine/draw/Picture.h"

namespace zk {

// What the screen showed last, kept as windows keep it: it goes there as a plain copy.
class ShownScreen {
public:
    ShownScreen(int width, int height); // pixels; leaves its own frame buffer bound
    ~ShownScreen();
    ShownScreen(const ShownScreen&) = delete;
    ShownScreen& operator=(const ShownScreen&) = delete;

    bool isOf(int width, int height) const { return _texture->width() == width && _texture->height() == height; }
    unsigned frameBuffer() const { return _frameBuffer; }
    void copyTo(unsigned screen) const;
    // Pixels of a texture go here as they are; the box counts from the upper left corner, in the texture it lies so far
    // from there.
    void copyFrom(const Texture& texture, const Rect& box, Point move) const;

private:
    Ref<Texture> _texture;
    unsigned _frameBuffer = 0, _source = 0;
};

} // namespace zk
