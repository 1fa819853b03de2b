/*
 * Draws into an off-screen texture through a canvas and hands its pixels back, so that a test can
 * compare colours at chosen points. paint() brackets the drawing with the frame and the target,
 * and its result owns its bytes, so it outlives the texture.
 */
#pragma once
#include "engine/draw/Canvas.h"
#include "engine/draw/Picture.h"
#include "support/PlayerTest.h"

namespace zk {

// Paints small screens and reads their pixels.
class Painting : public PlayerTest {
protected:
    static constexpr int Side = 100; // points and pixels

    struct Pixels {
        std::vector<std::uint8_t> rgba;
        int width = 0, height = 0;
        Color at(float x, float y) const { // from the lower left corner
            // The rows lie from the top down, so y is turned round: with a height of 100, y = 0
            // reads row 99. Both x and y must lie inside the picture.
            const std::uint8_t* p = &rgba[(std::size_t(height - 1 - int(y)) * std::size_t(width) + std::size_t(x)) * 4];
            return {p[0], p[1], p[2], p[3]};
        }
    };

    template <class Paint> Pixels paint(Paint draw, Color ground = {0, 0, 0, 255}, Size points = {Side, Side}) {
        RenderTexture target(points);
        canvas.begin(int(points.width), int(points.height), points);
        canvas.pushTarget(target);
        canvas.clear(ground);
        draw();
        // Read before popTarget(), while the texture is still what the canvas draws into.
        Pixels pixels{canvas.readPixels(), int(points.width), int(points.height)};
        canvas.popTarget();
        canvas.end();
        return pixels;
    }

    static Ref<Picture> plain(Color color, int width = 4, int height = 4) {
        std::vector<std::uint8_t> rgba;
        for (int i = 0; i < width * height; ++i) rgba.insert(rgba.end(), {color.r, color.g, color.b, color.a});
        return the<PictureCache>().make(width, height, rgba.data(), 1);
    }

    Canvas canvas;
};

// Rounding differs between graphics cards.
inline bool alike(Color a, Color b) {
    return std::abs(a.r - b.r) <= 2 && std::abs(a.g - b.g) <= 2 && std::abs(a.b - b.b) <= 2 && std::abs(a.a - b.a) <= 2;
}
inline std::ostream& operator<<(std::ostream& out, Color c) {
    return out << "(" << int(c.r) << ", " << int(c.g) << ", " << int(c.b) << ", " << int(c.a) << ")";
}

} // namespace zk
