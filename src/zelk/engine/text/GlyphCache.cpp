/*
 * Cuts single signs out of the font and keeps them by code, pixel size, border and style. The get
 * method turns points into whole pixels and looks the sign up; on the first miss draw renders it,
 * trims it to its ink and puts it into the atlas. Lengths come back in points, measured from the
 * pen on the base line with y upwards.
 */
#include "engine/text/GlyphCache.h"

#include "base/Log.h"
#include "engine/draw/Atlas.h"
#include "engine/text/Font.h"

#include <SDL_ttf.h>
#include <cmath>
#include <unordered_map>

namespace zk {
namespace {

// A sign's place in the cache: its code, size in quarters of a pixel, outline in eighths, and style.
std::uint64_t keyOf(char32_t code, int size, int outline, const FontStyle& style) {
    // The fields must not overlap: the code needs 21 bits and has 24, the size 16, the outline 8,
    // and each flag one.
    return std::uint64_t(code) | std::uint64_t(size & 0xFFFF) << 24 | std::uint64_t(outline & 0xFF) << 40 |
           std::uint64_t(style.bold) << 48 | std::uint64_t(style.slant) << 49;
}

} // namespace

struct GlyphCache::Inner {
    // References into the map outlast later insertions, so a layout may hold on to its glyphs;
    // that would end if entries were ever erased.
    std::unordered_map<std::uint64_t, Glyph> glyphs;

    Glyph draw(char32_t code, int pixels, int outline, const FontStyle& style) {
        Glyph glyph;
        TTF_Font* font = openFont(pixels, outline, style.bold, style.slant);
        if (!font) return glyph;
        float scale = PictureCache::pixelsPerPoint;
        int left = 0, right = 0, bottom = 0, top = 0, advance = 0;
        if (TTF_GlyphMetrics32(font, code, &left, &right, &bottom, &top, &advance) != 0) return glyph;
        glyph.advance = float(advance - (outline > 0 ? 2 * outline : 0)) / scale;
        SDL_Surface* drawn = TTF_RenderGlyph32_Blended(font, code, {255, 255, 255, 255});
        if (!drawn) return glyph;

        // Only what is inked goes into the atlas.
        auto alpha = [drawn](int x, int y) {
            return std::uint32_t(reinterpret_cast<const std::uint32_t*>(static_cast<const char*>(drawn->pixels) +
                                                                        y * drawn->pitch)[x]) >>
                   24;
        };
        // The box starts inside out; without ink x1 stays -1 and the glyph has an advance but no
        // picture.
        int x0 = drawn->w, x1 = -1, y0 = drawn->h, y1 = -1;
        for (int y = 0; y < drawn->h; ++y)
            for (int x = 0; x < drawn->w; ++x)
                if (alpha(x, y)) x0 = std::min(x0, x), x1 = std::max(x1, x), y0 = std::min(y0, y), y1 = std::max(y1, y);
        if (x1 >= x0) {
            int width = x1 - x0 + 1, height = y1 - y0 + 1;
            std::vector<std::uint8_t> pixels4(std::size_t(width) * height * 4);
            for (int y = 0; y < height; ++y)
                for (int x = 0; x < width; ++x)
                    std::fill_n(&pixels4[(std::size_t(y) * width + x) * 4], 4, std::uint8_t(alpha(x0 + x, y0 + y)));
            glyph.picture = the<Atlas>().add(width, height, pixels4.data());
            glyph.picture->size = glyph.picture->shape = {float(width) / scale, float(height) / scale};
            // Rows count downwards from the ascent: with an ascent of 20, no outline and the last
            // inked row 23, the lower edge is 20 - 23 - 1 = -4 pixels, below the base line.
            int penX = std::min(0, left) - outline, penY = TTF_FontAscent(font) - outline;
            glyph.offset = {float(x0 + penX) / scale, float(penY - y1 - 1) / scale};
        }
        SDL_FreeSurface(drawn);
        return glyph;
    }
};

GlyphCache::GlyphCache() : _inner(std::make_unique<Inner>()) {}
GlyphCache::~GlyphCache() = default;

const Glyph& GlyphCache::get(char32_t code, const FontStyle& style, float outline) {
    float scale = PictureCache::pixelsPerPoint;
    int pixels = std::max(1, int(std::lround(style.size * scale)));
    // A thin outline keeps at least one pixel: .2 points at 2 pixels per point round to 0 and
    // become 1.
    int border = outline > 0 ? std::max(1, int(std::lround(outline * scale))) : 0;
    std::uint64_t key = keyOf(code, pixels, border, style);
    auto found = _inner->glyphs.find(key);
    if (found == _inner->glyphs.end())
        found = _inner->glyphs.emplace(key, _inner->draw(code, pixels, border, style)).first;
    return found->second;
}

// The signs of the font sit well in a line of 1.2 times their size.
float GlyphCache::ascent(float size) const { return size * .95f; }
float GlyphCache::descent(float size) const { return size * .25f; }

} // namespace zk
