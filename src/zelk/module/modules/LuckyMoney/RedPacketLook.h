/*
 * Picks picture paths and a text key by a packet's kind and its giver's sex; the results view
 * string literals, so they stay valid for the whole run.
 */
#pragma once
#include "engine/Sprite.h"
#include "protocol/Chat.h"

// What all screens about red packets show alike.
namespace zk::luckymoney {

inline std::string_view packetPicture(RedGiftKind kind) {
    return kind == RedGiftKind::World ? "image/hongbao_hongbao4.png" : "image/hongbao_hongbao5.png";
}
inline std::string_view giverPicture(const RedGiftRecord& packet) {
    // Any value but 1, even an unset 0, gets the second picture.
    return packet.sex == 1 ? "image/duorenwfuben_touxiangnan.png" : "image/duorenwfuben_touxiangnv.png";
}
inline std::string_view kindKey(RedGiftKind kind) {
    return kind == RedGiftKind::World ? "system_packet_world_packet" : "system_packet_guild_packet";
}

} // namespace zk::luckymoney
