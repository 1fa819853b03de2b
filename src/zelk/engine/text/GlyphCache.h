#pragma once
#include "base/Instance.h"
#include "engine/draw/Picture.h"

#include <memory>
#include <string_view>

namespace zk {

// How the signs of a text are cut.
struct FontStyle {
    float size = 18; // points
    bool bold = false;
    bool slant = false;
    bool operator==(const FontStyle&) const = default;
};

// One sign, white, so that any colour can be laid over it.
struct Glyph {
    Ref<Picture> picture; // nothing for a blank
    Point offset;         // of its lower left corner from the pen on the base line
    float advance = 0;    // to the next pen
};

// Draws each sign once, as fine as the screen, and keeps it.
class GlyphCache : public Object {
public:
    GlyphCache();
    ~GlyphCache() override;

    const Glyph& get(char32_t code, const FontStyle& style, float outline = 0);
    float ascent(float size) const;  // of a line over its base line
    float descent(float size) const; // and below it, as a positive number

private:
    struct Inner;
    std::unique_ptr<Inner> _inner;
};

} // namespace zk
