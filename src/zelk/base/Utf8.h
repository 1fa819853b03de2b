#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// Texts are UTF-8. Broken bytes count as characters of one byte, so no walk over a text ever fails.
namespace zk::utf8 {

// Bytes of the character at a place, at least 1.
std::size_t length(std::string_view text, std::size_t at);
// The character's code point; of a broken byte U+FFFD.
char32_t decode(std::string_view text, std::size_t at);
void append(std::string& text, char32_t code);

std::size_t count(std::string_view text);                                // characters
std::string_view cutCharacters(std::string_view text, std::size_t most); // the longest start with so many characters
std::string_view cutBytes(std::string_view text, std::size_t most);      // or in so many bytes, no character cut in two

bool isBlank(std::string_view text); // nothing but spaces, also wide ones

} // namespace zk::utf8
