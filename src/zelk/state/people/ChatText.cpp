/*
 * Turns a written chat line into runs of rich text, and builds the marks that such lines can
 * carry. parse walks the line from the front and lets takeItem, takePlace and takeEmoji try each
 * position. These rest on takeMark and move the text on only once the tables know what the mark
 * names. write and readPlace are a pair, and markPlace wraps a place in the form that takePlace
 * reads. Nothing is kept between calls.
 */
#include "state/people/ChatText.h"

#include "base/Format.h"
#include "base/PlayerText.h"
#include "base/Utf8.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "protocol/GameEnum.h"
#include "tables/Chat.h"
#include "tables/Item.h"
#include "tables/World.h"

#include <algorithm>
#include <charconv>
#include <optional>

namespace zk::ChatText {
namespace {

// Counts both tags, so at most 93 bytes fit between them.
constexpr std::size_t LongestMark = 100; // bytes
constexpr float EmojiScale = .5f;

// Takes "<k>...</k>" off the front of the text.
std::optional<std::string_view> takeMark(std::string_view& text, char kind) {
    const char open[] = {'<', kind, '>'}, close[] = {'<', '/', kind, '>'};
    if (!text.starts_with(std::string_view(open, 3))) return {};
    // The closing tag must end within the limit, which also keeps the search short at each '<'.
    // For "<i>17</i> hi" end is 5, the inside is "17" and 9 bytes go.
    std::size_t end = text.substr(0, LongestMark).find(std::string_view(close, 4));
    if (end == text.npos) return {};
    std::string_view inside = text.substr(3, end - 3);
    text.remove_prefix(end + 4);
    return inside;
}

std::optional<TextRun> takeItem(std::string_view& text, char kind, const std::vector<ItemRecord>& items) {
    // Works on a copy, so that a mark which names nothing known stays in the text and is shown as
    // written.
    std::string_view rest = text;
    auto id = takeMark(rest, kind);
    if (!id) return {};
    // Ids are compared as text, so "017" doesn't find item 17.
    auto item = std::ranges::find_if(items, [&](const ItemRecord& one) { return std::to_string(one.sId) == *id; });
    const ItemConfig* row = item == items.end() ? nullptr : require<ItemConfig>().find(item->itemId);
    if (!row) return {};
    text = rest;
    return word("[" + row->name + "]", Link, std::string{'<', kind, '>'} + std::string(*id));
}

// It says where it leads, whatever its sender has written on it.
std::optional<TextRun> takePlace(std::string_view& text) {
    std::string_view rest = text;
    // Two marks must follow each other directly: the first is read and dropped, the second gives
    // the place.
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
    std::string_view rest = text;
    auto id = takeMark(rest, 'e');
    int number = 0;
    // The number must fill the whole mark: "3x" stops before the x and is refused.
    if (!id || std::from_chars(id->data(), id->data() + id->size(), number).ptr != id->data() + id->size()) return {};
    const EmojiConfig* known = require<EmojiConfig>().find(number);
    // Emojis with another value here have pictures of their own in emoji(), but a written line
    // can't call them up.
    if (!known || known->where != 0) return {};
    text = rest;
    return emoji(number);
}

} // namespace

TextRun word(std::string text, Color color, std::string link) {
    return {.text = std::move(text), .size = FontSize, .color = color, .link = std::move(link)};
}

TextRun emoji(int emojiId) {
    const EmojiConfig* known = require<EmojiConfig>().find(emojiId);
    TextRun run = word(L("chat_emoji", emojiId));
    // The mark goes into data and not into link, so an emoji can't be tapped but markOf still
    // finds it. An unknown id keeps it too.
    run.data = format("<e>%d", emojiId);
    if (!known) return run;
    run.picture = known->where == 0 ? "#emoji2plist/" + known->file : "figure/face-" + known->file + "-1.png";
    run.scale = EmojiScale;
    return run;
}

std::string markOf(const TextRun& run) {
    const std::string* emoji = run.data.find<std::string>();
    return emoji ? *emoji : run.link;
}

std::vector<TextRun> voice(const std::string& voiceId, int seconds) {
    std::string link = "<v>" + voiceId;
    TextRun sign = word(L("chat_voice"), Link, link);
    sign.picture = "#main2plist/liaotian_yuyin.png";
    // Both runs carry the same link, so the sign and the length lead to the same message. A length
    // of 0 shows as 1, one of 75 as 60.
    return {sign, word(format(" %d″", std::clamp(seconds, 1, 60)), Link, link)};
}

Color colorOf(int channel) {
    switch (channel) {
    case ENUM::CHAT_CHANNEL::SYSTEM: return Color::rgb(0xf5a408);
    case ENUM::CHAT_CHANNEL::GUILD: return Color::rgb(0x15e83d);
    case ENUM::CHAT_CHANNEL::TEAM: return Color::rgb(0x5cc8ff);
    case ENUM::CHAT_CHANNEL::PM: return Color::rgb(0xff8ad8);
    case ENUM::CHAT_CHANNEL::CROSS: return Color::rgb(0xffb45c);
    default: return Color::rgb(0x7df130);
    }
}

Color onPaper(Color color) {
    constexpr float Brightest = 120;
    float light = .3f * float(color.r) + .59f * float(color.g) + .11f * float(color.b);
    if (light <= Brightest) return color;
    // Near-white would only turn grey when dimmed, so it becomes the usual text colour and keeps
    // its own alpha.
    if (std::min({color.r, color.g, color.b}) > 170) return {Plain.r, Plain.g, Plain.b, color.a};
    // One factor for all three parts keeps the hue. The system channel's 245, 164, 8 has a light
    // of about 171, so the factor is about 0.7 and gives roughly 172, 115, 6.
    auto dim = [by = Brightest / light](auto part) { return decltype(part)(float(part) * by); };
    return {dim(color.r), dim(color.g), dim(color.b), color.a};
}

Color onDark(Color color) {
    constexpr Color LightLink = Color::rgb(0x8fd3ff);
    return color == Plain ? Light : color == Link ? LightLink : color;
}

std::vector<TextRun> parse(std::string_view written, const std::vector<ItemRecord>& items) {
    // The views below point into this string, so it must live until the loop is done.
    std::string line = plainLine(written);
    std::string_view text = line;
    std::vector<TextRun> runs;
    std::string plain;
    auto endPlain = [&] {
        if (!plain.empty()) runs.push_back(word(std::exchange(plain, {})));
    };
    while (!text.empty()) {
        auto mark = takeItem(text, 'i', items);
        if (!mark) mark = takeItem(text, 'a', items);
        if (!mark) mark = takePlace(text);
        if (!mark) mark = takeEmoji(text);
        if (mark) {
            // What was gathered before the mark must go in first, or the runs would change order:
            // "hi <e>3</e>!" gives "hi ", the emoji and "!".
            endPlain();
            runs.push_back(std::move(*mark));
        } else {
            // Moving byte by byte splits no UTF-8 character, because the gathered text is cut only
            // at a mark, which begins with '<', or at the end.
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
        // Written as a negation so that NaN fails as well. The bound also keeps the casts to int
        // below in range.
        if (error != std::errc() || !(std::abs(number) < 1e9)) return {};
        text.remove_prefix(std::size_t(end - text.data()));
    }
    Place place{.sceneId = int(numbers[0]), .line = int(numbers[3])};
    place.pos.x = decltype(place.pos.x)(numbers[1]), place.pos.y = decltype(place.pos.y)(numbers[2]);
    return place;
}

// The shown part with its tags must fit into LongestMark, or takePlace leaves the whole as plain
// text.
std::string markPlace(std::string_view shown, const Place& place) {
    std::string at = write(place);
    return "<g>" + std::string(shown) + at + "</g><f>" + at + "</f>";
}

} // namespace zk::ChatText
