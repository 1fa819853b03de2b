#pragma once
#include <string>
#include <string_view>

// What players may write.
namespace zk::Lexicon {

std::string delErrorChar(std::string_view text); // without what can't be sent: control characters, marks of rich text
std::string filter(std::string_view text);       // each character of a banned word becomes one "*"
// Whether it may be a name; `offending` tells why not.
bool isLegal(std::string_view name, std::string* offending = nullptr);

} // namespace zk::Lexicon
