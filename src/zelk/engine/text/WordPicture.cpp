/*
 * Renders words into one picture of their own, with a vertical run of colour and an edge. A
 * style's name is looked up in a table, and the text is drawn twice as a mask of opacity, once
 * thickened by the edge and once plain. Both are laid into one buffer, the thick one first, and
 * PictureCache makes a picture of it.
 */
#include "engine/text/WordPicture.h"

#include "base/Instance.h"
#include "base/Utf8.h"
#include "engine/text/Font.h"

#include <SDL_ttf.h>
#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

namespace zk {
namespace {

struct NamedStyle {
    std::string_view name;
    LetterStyle letters;
};
constexpr NamedStyle Styles[] = {
    {"title", {0xfff8e0, 0xecc77a, 0x3b2409, 2.f, true}},
    {"button", {0xffffff, 0xfdf3d8, 0x3a2a12, 1.5f, false}},
    {"label", {0xffffff, 0xf0e6c8, 0x14242e, 1.5f, false}},
    {"number", {0xfff6c8, 0xf5a93c, 0x5a1f0c, 2.f, true}},
    {"mark", {0xffe9c9, 0xf37c4f, 0x5b130c, 2.f, true}},
    {"tag", {0xffffff, 0xfff0dc, 0xb0402a, 3.4f, false}}, // small, on the corner of something
    {"tab", {0x8a3d10, 0x6b2c0a, 0xfff3d2, 1.5f, false}}, // on light and dark ground
};

// The opacity of a text, drawn in white.
struct Mask {
    int width = 0, height = 0;
    std::vector<std::uint8_t> alpha;
};

Mask drawMask(const std::string& text, int pixels, int outline, bool bold) {
    Mask mask;
    TTF_Font* font = openFont(pixels, outline, bold, false);
    // A wrap length of 0 breaks only at line ends in the text, which the column style relies on.
    // Without a font or text the mask stays 0 wide.
    SDL_Surface* drawn =
        font && !text.empty() ? TTF_RenderUTF8_Blended_Wrapped(font, text.c_str(), {255, 255, 255, 255}, 0) : nullptr;
    if (!drawn) return mask;
    mask.width = drawn->w, mask.height = drawn->h;
    mask.alpha.resize(std::size_t(drawn->w) * drawn->h);
    for (int y = 0; y < drawn->h; ++y)
        for (int x = 0; x < drawn->w; ++x)
            mask.alpha[std::size_t(y) * drawn->w + x] = std::uint8_t(
                reinterpret_cast<const std::uint32_t*>(static_cast<const char*>(drawn->pixels) + y * drawn->pitch)[x] >>
                24);
    SDL_FreeSurface(drawn);
    return mask;
}

void lay(std::vector<std::uint8_t>& picture, int width, const Mask& mask, int offset, std::uint32_t top,
         std::uint32_t bottom) {
    for (int y = 0; y < mask.height; ++y) {
        // The upper and lower fifth keep a plain colour: of 50 rows, row 10 gives 0, row 25 gives
        // .5 and row 40 gives 1.
        float share = std::clamp((float(y) / float(mask.height) - .2f) / .6f, 0.f, 1.f);
        int color[3];
        for (int i = 0; i < 3; ++i) {
            int a = int(top >> (16 - 8 * i) & 255), b = int(bottom >> (16 - 8 * i) & 255);
            color[i] = int(float(a) + float(b - a) * share);
        }
        for (int x = 0; x < mask.width; ++x) {
            int alpha = mask.alpha[std::size_t(y) * mask.width + x];
            if (!alpha) continue;
            std::uint8_t* pixel = &picture[(std::size_t(y + offset) * width + x + offset) * 4];
            // Colours aren't multiplied by alpha, so the mix is divided by the whole: 200 at alpha
            // 128 over an opaque 100 gives (200 * 128 + 100 * 127) / 255 = 150. Skipping alpha 0
            // above keeps the divisor from being 0.
            int under = pixel[3] * (255 - alpha) / 255, whole = alpha + under;
            for (int i = 0; i < 3; ++i) pixel[i] = std::uint8_t((color[i] * alpha + pixel[i] * under) / whole);
            pixel[3] = std::uint8_t(whole);
        }
    }
}

} // namespace

Ref<Picture> drawLetters(std::string_view text, float fontSize, const LetterStyle& style) {
    float scale = PictureCache::pixelsPerPoint;
    int pixels = std::max(4, int(std::lround(fontSize * scale)));
    // The edge grows with the letters within limits: width 1.5 at 2 pixels per point and 12 points
    // gives 1.5 * 2 * .6 = 1.8, so 2 pixels.
    int edge = std::max(1, int(std::lround(style.edgeWidth * scale * std::clamp(fontSize / 24, .6f, 2.f))));
    constexpr float BoldFrom = 22; // smaller ones of many strokes would run together
    // The high bit marks each byte of a character outside ASCII in UTF-8, so accented Latin counts
    // here too.
    bool isSmall = fontSize < BoldFrom && std::ranges::any_of(text, [](char letter) { return letter & 0x80; });
    bool bold = style.bold && !isSmall;
    Mask outer = drawMask(std::string(text), pixels, edge, bold), inner = drawMask(std::string(text), pixels, 0, bold);
    Ref<Picture> made;
    if (outer.width && inner.width) {
        // The plain letters sit edge pixels in from the corner, to lie in the middle of the thick
        // ones.
        int width = std::max(outer.width, inner.width + edge), height = std::max(outer.height, inner.height + edge);
        std::vector<std::uint8_t> picture(std::size_t(width) * height * 4);
        lay(picture, width, outer, 0, style.edge, style.edge);
        lay(picture, width, inner, edge, style.top, style.bottom);
        made = the<PictureCache>().make(width, height, picture.data(), scale);
    } else {
        // A blank square stands in when nothing could be drawn, so that the words can still be set
        // on it.
        made = new Picture;
        made->size = {fontSize, fontSize};
    }
    made->words = text;
    return made;
}

Ref<Picture> drawWords(std::string_view text, std::string_view style, float fontSize) {
    if (style == "column") {
        std::string column;
        for (std::size_t at = 0, length; at < text.size(); at += length) {
            length = utf8::length(text, at);
            column.append(at ? "\n" : "").append(text.substr(at, length));
        }
        return drawWords(column, "label", fontSize);
    }
    // An unknown name gets the default letters.
    const NamedStyle* named = std::find_if(std::begin(Styles), std::end(Styles),
                                           [style](const NamedStyle& other) { return other.name == style; });
    return drawLetters(text, fontSize, named == std::end(Styles) ? LetterStyle{} : named->letters);
}

} // namespace zk
