#pragma once
#include "engine/draw/Picture.h"

#include <functional>
#include <memory>
#include <vector>

namespace zk {

enum class Blend {
    Normal,
    Add,   // adds light, for effects
    Erase, // takes away what lies below, as far as the picture is opaque
};

// How something is drawn: what its node and the nodes above it have made of it.
struct Paint {
    Color tint{};
    float alpha = 1;
    bool grey = false;
    Blend blend = Blend::Normal;
};

// Space at the four sides of a picture that does not stretch, in points.
struct Caps {
    float left = 0, right = 0, top = 0, bottom = 0;
};

struct Vertex {
    Point at;
    float u = 0, v = 0;
    Color color{};
};

// A picture that is drawn into.
class RenderTexture : public Object {
public:
    explicit RenderTexture(Size size); // points
    ~RenderTexture() override;
    Ref<Picture> picture() const { return _picture; }

private:
    friend class Canvas;
    RenderTexture(int width, int height, Size size, bool stencil); // pixels, points
    Ref<Picture> _picture;
    unsigned _frameBuffer = 0;
    unsigned _stencil = 0;
};

// What a node and all below it have drawn on the screen, so that the next frame can repeat it.
struct DrawnPart {
    enum Change : std::uint8_t { None, Below, All };
    std::uint32_t first = 0, count = 0; // quads, from the first one of the node around it
    Change change = All;                // since then: none, only of nodes below it, or its own, which reaches all below
};

// Draws the nodes of a frame in their order. Neighbours of one texture go out in one draw call, whatever their place,
// colour, alpha, grey or added light.
class Canvas : public Object {
public:
    Canvas();
    ~Canvas() override;

    // A frame of so many pixels that shows so many points.
    void begin(int pixelWidth, int pixelHeight, Size points);
    void end();
    // The same for a screen that is drawn again and again, and keeps what stays as it is: only where something changed
    // are pixels drawn anew. Its end tells whether anything did; otherwise nothing is drawn, unless `always`.
    void beginScreen(int pixelWidth, int pixelHeight, Size points);
    bool endScreen(bool always = false);
    void clear(Color color);
    // Draws a node, or repeats what it drew in the frame before where nothing of it has changed.
    template <class Draw> void node(DrawnPart& drawn, Draw draw) {
        if (repeats(drawn)) return;
        Around outer = enter(drawn);
        draw();
        leave(drawn, outer);
    }

    // All boxes are in the node's own points, which `place` maps to the screen's.
    void picture(const Picture& picture, const Affine& place, const Rect& into, const Paint& paint, bool flipX = false,
                 bool flipY = false);
    // Only a part of the box is drawn, without squeezing the picture; 0 to 1 from the lower left corner.
    void part(const Picture& picture, const Affine& place, const Rect& into, const Rect& part, const Paint& paint,
              bool flipX = false, bool flipY = false);
    // A nine-slice; drawn shapes stretch by their own corners, whatever the caps.
    void nineSlice(const Picture& picture, const Affine& place, Size size, const Caps& caps, const Paint& paint,
                   bool flipX = false, bool flipY = false);
    void fill(const Affine& place, const Rect& box, const Paint& paint);
    // Triangles, three corners each, with the picture's own u and v from 0 to 1; without a picture plain colours.
    void triangles(const Picture* picture, const Affine& place, const std::vector<Vertex>& corners, const Paint& paint);

    // What is drawn until popClip shows only inside the box. Clips nest.
    void pushClip(const Affine& place, const Rect& box);
    void popClip();
    // The same, only where `shape` draws something more opaque than the threshold, or with `inverted` where it doesn't.
    void pushStencil(const std::function<void(Canvas&)>& shape, float threshold, bool inverted = false);
    void popStencil();
    // Whether anything in the box can be seen: it lies inside the screen and the present clip.
    bool sees(const Affine& place, const Rect& box) const;

    // What is drawn until popTarget goes into the texture, on top of what it shows.
    void pushTarget(RenderTexture& target);
    void popTarget();

    std::vector<std::uint8_t> readPixels(); // the frame as RGBA, the upper row first
    int drawCalls() const;                  // of the last frame
    int sprites() const;

private:
    struct Around {                        // the node whose children are being drawn
        std::uint32_t before = 0, now = 0; // its first quad
        bool anew = true;                  // nothing of it can be repeated
        bool steady = true;                // all of it can be in the next frame
    };
    bool repeats(DrawnPart& drawn);
    Around enter(const DrawnPart& drawn);
    void leave(DrawnPart& drawn, const Around& outer);

    struct Inner;
    std::unique_ptr<Inner> _inner;
};

} // namespace zk
