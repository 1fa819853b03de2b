#include "state/people/ChatText.h"

#include "base/Format.h"
#include "base/PlayerText.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "tables/Item.h"
#include "tables/World.h"

#include <algorithm>
#include <charconv>
#include <optional>

namespace zk::ChatText {
namespace {

constexpr Color Link = Color::rgb(0x118fee);
constexpr std::size_t LongestMark = 100; // bytes

// Takes "<k>...</k>" off the front of the text.
std::optional<std::string_view> takeMark(std::string_view& text, char kind) {
    const char open[] = {'<', kind, '>'}, close[] = {'<', '/', kind, '>'};
    if (!text.starts_with(std::string_view(open, 3))) return {};
    std::size_t end = text.substr(0, LongestMark).find(std::string_view(close, 4));
    if (end == text.npos) return {};
    std::string_view inside = text.substr(3, end - 3);
    text.remove_prefix(end + 4);
    return inside;
}

std::optional<TextRun> takeItem(std::string_view& text, const std::vector<ItemRecord>& items) {
    std::string_view rest = text;
    auto id = takeMark(rest, 'i');
    if (!id) return {};
    auto item = std::ranges::find_if(items, [&](const ItemRecord& one) { return std::to_string(one.sId) == *id; });
    const ItemConfig* row = item == items.end() ? nullptr : require<ItemConfig>().find(item->itemId);
    if (!row) return {};
    text = rest;
    return word("[" + row->name + "]", Link, "<i>" + std::string(*id));
}

// It says where it leads, whatever its sender has written on it.
std::optional<TextRun> takePlace(std::string_view& text) {
    std::string_view rest = text;
    auto shown = takeMark(rest, 'g');
    auto mark = shown ? takeMark(rest, 'f') : std::nullopt;
    if (!mark) return {};
    Place place = readPlace(*mark);
    const WorldConfig* scene = require<WorldConfig>().find(place.sceneId);
    if (!scene) return {};
    text = rest;
    return word(format("%s%s(%d,%d)", L("chat_new_wozai"), scene->sceneName, int(place.pos.x), int(place.pos.y)), Link,
                "<f>" + std::string(*mark));
}

std::optional<TextRun> takeEmoji(std::string_view& text) {
    auto id = takeMark(text, 'e');
    if (!id) return {};
    return word(L("chat_emoji", std::string(*id)), Plain, "<e>" + std::string(*id));
}

} // namespace

TextRun word(std::string text, Color color, std::string link) {
    return {.text = std::move(text), .size = FontSize, .color = color, .link = std::move(link)};
}

std::vector<TextRun> parse(std::string_view written, const std::vector<ItemRecord>& items) {
    std::string line = plainLine(written);
    std::string_view text = line;
    std::vector<TextRun> runs;
    std::string plain;
    auto endPlain = [&] {
        if (!plain.empty()) runs.push_back(word(std::exchange(plain, {})));
    };
    while (!text.empty()) {
        auto mark = takeItem(text, items);
        if (!mark) mark = takePlace(text);
        if (!mark) mark = takeEmoji(text);
        if (mark) {
            endPlain();
            runs.push_back(std::move(*mark));
        } else {
            plain += text.front();
            text.remove_prefix(1);
        }
    }
    endPlain();
    return runs;
}

std::string write(const Place& place) {
    return format("m%dm%.14gm%.14gm%d", place.sceneId, double(place.pos.x), double(place.pos.y), place.line);
}

Place readPlace(std::string_view text) {
    double numbers[4] = {};
    for (double& number : numbers) {
        if (!text.starts_with('m')) return {};
        text.remove_prefix(1);
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        if (error != std::errc() || !(std::abs(number) < 1e9)) return {};
        text.remove_prefix(std::size_t(end - text.data()));
    }
    Place place{.sceneId = int(numbers[0]), .line = int(numbers[3])};
    place.pos.x = decltype(place.pos.x)(numbers[1]), place.pos.y = decltype(place.pos.y)(numbers[2]);
    return place;
}

std::string markPlace(std::string_view shown, const Place& place) {
    std::string at = write(place);
    return "<g>" + std::string(shown) + at + "</g><f>" + at + "</f>";
}

} // namespace zk::ChatText
