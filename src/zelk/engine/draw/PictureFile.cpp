/*
 * Reads PNG and JPEG bytes into RGBA pixels of limited size and writes pixels as JPEG.
 * readPictureFile chooses the reader by the first bytes, and each reader checks the size a file
 * claims before it unpacks anything. A reader reports failure by leaving the pixels empty. What
 * was read then goes through shrink, which brings the longest side down to the limit. No state
 * outlives a call.
 */
#include "engine/draw/PictureFile.h"

#include <SDL_image.h>
#include <algorithm>
#include <csetjmp>
#include <cstdio>
#include <jpeglib.h>

namespace zk {
namespace {

constexpr std::int64_t MostPixels = 16 * 1024 * 1024;   // of a PNG, which has to be unpacked whole
constexpr std::int64_t MostOfPhoto = 400 * 1000 * 1000; // of a JPEG, which is unpacked small and line by line

// The average of each block of pixels.
Pixels shrink(const Pixels& from, int longestSide) {
    // With a limit of 2048, 4000 by 3000 becomes 2048 by 1536. The product is taken in 64 bits so
    // that it can't overflow, and a very narrow picture keeps at least one pixel across.
    int longest = std::max(from.width, from.height);
    if (longest <= longestSide) return from;
    auto scaled = [&](int side) { return std::max(1, int(std::int64_t(side) * longestSide / longest)); };
    Pixels made{scaled(from.width), scaled(from.height), {}};
    made.rgba.resize(std::size_t(made.width) * std::size_t(made.height) * 4);
    auto at = [](int x, int y, int width) { return (std::size_t(y) * std::size_t(width) + std::size_t(x)) * 4; };
    for (int y = 0; y < made.height; ++y)
        for (int x = 0; x < made.width; ++x) {
            // Blocks meet without gaps: from 4000 to 2048, column 0 takes source column 0 and
            // column 1 takes 1 and 2. As the result is never larger than the source, each block
            // has a pixel and count isn't 0.
            unsigned sums[4] = {}, count = 0;
            for (int v = y * from.height / made.height; v < (y + 1) * from.height / made.height; ++v)
                for (int u = x * from.width / made.width; u < (x + 1) * from.width / made.width; ++u, ++count)
                    for (std::size_t i = 0; i < 4; ++i) sums[i] += from.rgba[at(u, v, from.width) + i];
            for (std::size_t i = 0; i < 4; ++i) made.rgba[at(x, y, made.width) + i] = std::uint8_t(sums[i] / count);
        }
    return made;
}

// The JPEG library ends a fault with a jump, so nothing with a destructor may be made between here and there.
struct Fault : jpeg_error_mgr {
    std::jmp_buf back;
};

// The pixels belong to the caller, so a jump back to setjmp skips no destructor of theirs.
void readJpeg(std::string_view file, int longestSide, Pixels& pixels) {
    jpeg_decompress_struct jpeg{};
    Fault fault;
    jpeg.err = jpeg_std_error(&fault);
    // The library's own handler would end the process. The cast holds because err points to the
    // base of a Fault.
    fault.error_exit = [](j_common_ptr common) { std::longjmp(static_cast<Fault*>(common->err)->back, 1); };
    fault.output_message = [](j_common_ptr) {};
    // Must stand before the first call that can fail. After a jump the code goes on here with 1;
    // destroying is allowed even before creation, since the struct starts zeroed.
    if (setjmp(fault.back)) {
        jpeg_destroy_decompress(&jpeg);
        pixels.rgba.clear();
        return;
    }
    jpeg_create_decompress(&jpeg);
    jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(file.data()), file.size());
    jpeg_read_header(&jpeg, TRUE);
    if (std::int64_t(jpeg.image_width) * jpeg.image_height <= MostOfPhoto) {
        unsigned longest = std::max(jpeg.image_width, jpeg.image_height);
        // Lets the decoder halve the picture, down to an eighth, as long as it stays at least as
        // large as the limit: 6000 for 2048 is read at 3000, as 1500 would be too small. Shrink
        // does the rest.
        for (jpeg.scale_num = 1, jpeg.scale_denom = 1;
             jpeg.scale_denom < 8 && longest / (jpeg.scale_denom * 2) >= unsigned(longestSide);)
            jpeg.scale_denom *= 2;
        jpeg.out_color_space = JCS_EXT_RGBA;
        jpeg_start_decompress(&jpeg);
        // The scaled size is known only after the start. Rows are then written straight to their
        // place, and the library moves output_scanline on.
        pixels.width = int(jpeg.output_width), pixels.height = int(jpeg.output_height);
        pixels.rgba.resize(std::size_t(pixels.width) * std::size_t(pixels.height) * 4);
        while (jpeg.output_scanline < jpeg.output_height) {
            JSAMPROW row = pixels.rgba.data() + std::size_t(jpeg.output_scanline) * std::size_t(pixels.width) * 4;
            jpeg_read_scanlines(&jpeg, &row, 1);
        }
        jpeg_finish_decompress(&jpeg);
    }
    jpeg_destroy_decompress(&jpeg);
}

void readPng(std::string_view file, Pixels& pixels) {
    constexpr std::size_t SizeAt = 16; // two numbers of four bytes, the first one the width
    if (file.size() < SizeAt + 8) return;
    std::int64_t size[2] = {};
    // Puts the bytes together with the highest first, so 0, 0, 4, 0 gives 1024.
    for (std::size_t i = 0; i < 8; ++i) size[i / 4] = size[i / 4] << 8 | std::uint8_t(file[SizeAt + i]);
    // Divides instead of multiplying, as two claimed sizes of 32 bits could overflow the product.
    // At a height of 8192, a width above 2048 is refused.
    if (size[0] <= 0 || size[1] <= 0 || size[0] > MostPixels / size[1]) return;
    SDL_RWops* bytes = SDL_RWFromConstMem(file.data(), int(file.size()));
    SDL_Surface* read = IMG_LoadPNG_RW(bytes);
    SDL_RWclose(bytes);
    SDL_Surface* plain = read ? SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
    SDL_FreeSurface(read);
    if (!plain) return;
    pixels = {plain->w, plain->h, {}};
    for (int y = 0; y < plain->h; ++y) {
        // Goes by pitch, because rows of a surface may have padding at their end.
        auto* row = static_cast<std::uint8_t*>(plain->pixels) + std::ptrdiff_t(y) * plain->pitch;
        pixels.rgba.insert(pixels.rgba.end(), row, row + std::ptrdiff_t(plain->w) * 4);
    }
    SDL_FreeSurface(plain);
}

} // namespace

Pixels readPictureFile(std::string_view file, int longestSide) {
    Pixels pixels;
    if (file.starts_with("\xff\xd8\xff")) readJpeg(file, longestSide, pixels);
    else if (file.starts_with("\x89PNG\r\n\x1a\n")) readPng(file, pixels);
    // A failed read may have left a width and height behind, so fresh empty pixels are returned.
    return pixels.rgba.empty() ? Pixels{} : shrink(pixels, longestSide);
}

bool writeJpeg(const Pixels& pixels, const std::string& path) {
    constexpr int Quality = 88;
    if (pixels.rgba.empty()) return false;
    // The surface only borrows the pixels: freeing it leaves them alone, and the cast drops const
    // for a call that just reads.
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint8_t*>(pixels.rgba.data()), pixels.width, pixels.height,
                                           32, pixels.width * 4, SDL_PIXELFORMAT_RGBA32);
    bool written = surface && IMG_SaveJPG(surface, path.c_str(), Quality) == 0;
    SDL_FreeSurface(surface);
    return written;
}

} // namespace zk
