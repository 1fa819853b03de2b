#pragma once
#include <string>
#include <string_view>

// What players write reaches others only in this form, whoever sends it and whoever reads it.
namespace zk {

constexpr std::size_t LongestName = 40, LongestLine = 300; // characters

// One line without the marks that would colour, size or link what stands around it.
void makePlainName(std::string& name);
// One line. Marks for items, emojis and places stay.
std::string plainLine(std::string_view text);

// Messages keep names in fields called so: roleName, gangName, name.
constexpr bool holdsName(std::string_view field) { return field.ends_with("Name") || field == "name"; }

} // namespace zk
