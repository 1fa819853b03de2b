#include "base/PlayerText.h"

#include "base/Utf8.h"

namespace zk {
namespace {

// Line ends, and signs that turn the direction of what follows or can't be seen.
bool isControl(char32_t code) {
    return code < 0x20 || (code >= 0x7F && code < 0xA0) || (code >= 0x200B && code <= 0x200F) ||
           (code >= 0x2028 && code <= 0x202E) || (code >= 0x2060 && code <= 0x206F) || code == 0xFEFF;
}

bool isMark(char32_t code) { return code == U'#' || code == U'<' || code == U'>' || code == U'\\'; }

std::string tidy(std::string_view text, std::size_t most, bool keepsMarks) {
    constexpr char32_t ToWide = 0xFEE0; // looks the same, and means nothing
    std::string made;
    for (std::size_t at = 0; at < text.size() && most; at += utf8::length(text, at)) {
        char32_t code = utf8::decode(text, at);
        if (isControl(code)) continue;
        utf8::append(made, !keepsMarks && isMark(code) ? code + ToWide : code);
        --most;
    }
    return made;
}

} // namespace

void makePlainName(std::string& name) { name = tidy(name, LongestName, false); }
std::string plainLine(std::string_view text) { return tidy(text, LongestLine, true); }

} // namespace zk
