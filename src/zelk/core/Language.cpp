/*
 * Looks keys up in the text table and falls back to the key itself.
 */
#include "core/Language.h"

#include "base/Log.h"
#include "core/Tables.h"
#include "tables/Text.h"

#include <set>

namespace zk {

const std::string& langText(std::string_view langKey) {
    if (const LanguageConfig* row = require<LanguageConfig>().find(langKey)) return row->text;
    // It also owns the texts returned for unknown keys. A set never moves its elements, so those
    // references stay valid as it grows.
    static std::set<std::string, std::less<>> unknown; // each is told once
    auto found = unknown.find(langKey);
    if (found == unknown.end()) {
        print("error , get language error:" + std::string(langKey));
        found = unknown.emplace(langKey).first;
    }
    return *found;
}

std::string textOrKey(std::string_view keyOrText) {
    const LanguageConfig* row = require<LanguageConfig>().find(keyOrText);
    return row ? row->text : std::string(keyOrText);
}

} // namespace zk
