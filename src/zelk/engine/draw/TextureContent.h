#pragma once
#include <cstdint>

namespace zk {

// What a texture shows, as a number: another one whenever pixels of it have changed.
std::uint64_t textureContent(unsigned id);
void textureChanged(unsigned id);
std::uint64_t textureChanges(); // so many there were of all textures

} // namespace zk
