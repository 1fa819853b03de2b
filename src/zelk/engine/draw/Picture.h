#pragma once
#include "base/Geometry.h"
#include "base/Object.h"
#include "engine/draw/PictureFile.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace zk {

// Pixels on the graphics card, with colours multiplied by their alpha.
class Texture : public Object {
public:
    Texture(int width, int height, const void* rgba = nullptr, bool smooth = true);
    ~Texture() override;

    void update(int x, int y, int width, int height, const void* rgba);
    unsigned id() const { return _id; }
    int width() const { return _width; }
    int height() const { return _height; }

private:
    unsigned _id = 0;
    int _width = 0;
    int _height = 0;
};

// How a picture takes the box that it is drawn into.
enum class Fit {
    Fill,    // squeezed or stretched as a whole
    Contain, // evenly, in the middle
    Cover,   // evenly, without what hangs over
    Stretch, // keeps its corners and stretches its middle third both ways
};

// Something that can be drawn: a part of a texture. Small pictures and all glyphs share the pages of one atlas, so that
// a whole screen goes out in a handful of draw calls.
class Picture : public Object {
public:
    Ref<Texture> texture; // nothing for an empty picture
    Ref<Object> keeper;   // holds its place in the atlas
    float u0 = 0, v0 = 0; // the upper left corner in the texture, 0 to 1
    float u1 = 1, v1 = 1; // the lower right one
    Size size;            // points
    Size shape;           // a drawn shape: points at which its lines and corners have their right weight
    Fit fit = Fit::Fill;
    bool opaque = false;     // nothing shows through it anywhere
    Rect filled{0, 0, 1, 1}; // where there is anything, as shares from the lower left corner
    std::string words;       // what can be read on a picture of words
    std::string path;        // under which the cache holds it, empty for others
};

// Finds pictures by name: a file path ("image/x.png"), or a frame of a sheet ("#sheet/frame.png"). It is looked for as
// a PNG below res/, then as an SVG, then in the table of drawn shapes and in the table of words. A name that is in none
// gives a quiet plate; "image/cm_null.png" draws nothing. Never gives nothing.
class PictureCache : public Object {
public:
    PictureCache();
    ~PictureCache() override;

    Ref<Picture> get(std::string_view name);
    void drawAhead();                    // begins to draw all that screens may ask for, beside the frames
    bool drawWordsAhead(double seconds); // goes on with that for so long; false once it is done
    bool exists(std::string_view name);  // a file, a shape or words of that name

    // A picture from pixels, in the atlas where it is small. RGBA, not multiplied by alpha.
    Ref<Picture> make(int width, int height, const std::uint8_t* rgba, float pixelsPerPoint);

    // A picture from the bytes of its file or from its pixels, held under that path; nothing when they are none.
    Ref<Picture> add(std::string_view path, std::string_view file);
    Ref<Picture> add(std::string_view path, Pixels pixels);

    // What is held under a picture's path.
    Ref<Picture> find(std::string_view path) const;
    bool isHeldElsewhere(std::string_view path) const; // somebody beside the cache holds it
    void drop(std::string_view path);                  // a sprite that shows it keeps it; an unknown path does nothing

    // Pixels that a point takes on the screen; pictures and glyphs are drawn this fine. Set before the first picture.
    static float pixelsPerPoint;
    static float onPixel(float points); // the nearest place where a pixel begins

private:
    struct Inner;
    std::unique_ptr<Inner> _inner;
};

} // namespace zk
