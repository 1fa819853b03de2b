/*
 * Finds one font for the whole run, maps its file into memory and hands it out set to the wanted
 * size and style. The first openFont loads it; later calls only change its settings.
 */
#include "engine/text/Font.h"

#include "base/Log.h"
#include "base/Resources.h"

#include <SDL_ttf.h>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace zk {
namespace {

// Where systems keep a font that covers Chinese.
constexpr const char* Places[] = {
    "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc",
    "/usr/share/fonts/wqy-microhei/wqy-microhei.ttc",
    "/usr/share/fonts/wenquanyi/wqy-microhei/wqy-microhei.ttc",
    "/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc",
    "/usr/share/fonts/noto-cjk/NotoSansCJK-Regular.ttc",
    "/usr/share/fonts/truetype/wqy/wqy-zenhei.ttc",
    "/usr/share/fonts/truetype/droid/DroidSansFallbackFull.ttf",
    "/system/fonts/NotoSansCJK-Regular.ttc",
    "/System/Library/Fonts/PingFang.ttc",
};

std::string findFont() {
    // A font named by the environment goes first and isn't tested here; load reports it if it
    // can't be opened.
    if (const char* told = std::getenv("ZELK_FONT")) return told;
    if (std::string own = resourcePath("font.ttf"); std::filesystem::exists(own)) return own;
    for (const char* place : Places)
        if (std::filesystem::exists(place)) return place;
    return {};
}

// The file in memory for the whole run: signs are looked up in it all the time.
SDL_RWops* map(const std::string& file) {
    int opened = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    struct stat about {};
    void* bytes = opened >= 0 && fstat(opened, &about) == 0 && about.st_size > 0
                      ? mmap(nullptr, std::size_t(about.st_size), PROT_READ, MAP_PRIVATE, opened, 0)
                      : MAP_FAILED;
    // The mapping outlasts the closed descriptor. If mapping fails, the file is read in the
    // ordinary way.
    if (opened >= 0) close(opened);
    return bytes == MAP_FAILED ? SDL_RWFromFile(file.c_str(), "rb") : SDL_RWFromConstMem(bytes, int(about.st_size));
}

TTF_Font* load() {
    std::string file = findFont();
    if (file.empty()) {
        WRITE_ERROR("no font covers Chinese on this machine; ZELK_FONT can name one", "text");
        return nullptr;
    }
    if (!TTF_WasInit()) TTF_Init();
    // The 1 lets the library close the stream, which doesn't unmap the bytes. The size must match
    // setPixels in openFont.
    TTF_Font* font = TTF_OpenFontRW(map(file), 1, 18);
    if (!font) WRITE_ERROR(file + " can't be used: " + TTF_GetError(), "text");
    else TTF_SetFontHinting(font, TTF_HINTING_LIGHT);
    return font;
}

} // namespace

TTF_Font* openFont(int pixels, int outline, bool bold, bool slant) {
    // A failed load is kept too and isn't tried again. As all callers share this font, its
    // settings hold only until the next call.
    static TTF_Font* const font = load(); // for the whole run
    if (!font) return nullptr;
    static int setPixels = 18;
    // Settings are touched only when they differ, because the library drops its cached glyphs when
    // they are set.
    if (setPixels != pixels) TTF_SetFontSize(font, setPixels = pixels);
    int style = (bold ? TTF_STYLE_BOLD : 0) | (slant ? TTF_STYLE_ITALIC : 0);
    if (TTF_GetFontStyle(font) != style) TTF_SetFontStyle(font, style);
    if (TTF_GetFontOutline(font) != outline) TTF_SetFontOutline(font, outline);
    return font;
}

} // namespace zk
