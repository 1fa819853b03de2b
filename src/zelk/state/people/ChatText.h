#pragma once
#include "engine/text/TextLayout.h"
#include "protocol/Records.h"

#include <string>
#include <string_view>
#include <vector>

// The texts of the chat: what players write, with marks for items, emojis and places, becomes rich text.
namespace zk::ChatText {

inline constexpr Color Plain = Color::rgb(0x4e6070); // on light ground; dark grounds show it in white
inline constexpr Color Light = Color::rgb(0xffffff);
inline constexpr Color Link = Color::rgb(0x118fee);
inline constexpr float FontSize = 18;
Color colorOf(int channel);
Color onPaper(Color color); // as dark as light ground needs it
Color onDark(Color color);  // as light as dark ground needs it

TextRun word(std::string text, Color color = Plain, std::string link = {});
TextRun emoji(int emojiId); // the id as text for an unknown one
std::vector<TextRun> voice(const std::string& voiceId, int seconds);

// What an element was made from: "<i>17" an item, "<a>17" one that is for sale, "<e>3" an emoji, "<f>PLACE" a place,
// "<p>" a player, "<v>" a voice message, "<r>" a red packet; empty for plain text. All but the emojis are links to it.
std::string markOf(const TextRun& run);

// What is no whole mark, or names an item that isn't in the list, is shown as it was written.
std::vector<TextRun> parse(std::string_view written, const std::vector<ItemRecord>& items = {});

// A place in the world as links name it: scene, position and line.
struct Place {
    int sceneId = 0;
    MapPos pos{};
    int line = 0;
};
std::string write(const Place& place);
Place readPlace(std::string_view text); // sceneId 0 for what is none
std::string markPlace(std::string_view shown, const Place& place);

} // namespace zk::ChatText
