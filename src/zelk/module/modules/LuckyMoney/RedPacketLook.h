#pragma once
#include "engine/Sprite.h"
#include "protocol/Chat.h"
#include "protocol/RoleProp.h"

// What all screens about red packets show alike.
namespace zk::luckymoney {

inline std::string_view packetPicture(RedGiftKind kind) {
    return kind == RedGiftKind::World ? "image/hongbao_hongbao4.png" : "image/hongbao_hongbao5.png";
}
inline std::string_view giverPicture(const RedGiftRecord& packet) {
    return packet.sex == 1 ? "image/duorenwfuben_touxiangnan.png" : "image/duorenwfuben_touxiangnv.png";
}
inline std::string_view kindKey(RedGiftKind kind) {
    return kind == RedGiftKind::World ? "system_packet_world_packet" : "system_packet_guild_packet";
}

// Gold, with a lock on it when it is bound.
inline Sprite* addGold(Node* parent, int moneyType, float size) {
    auto* icon = parent->add<Sprite>("#common2plist/icon_yuanbao.png");
    float scale = size / icon->width();
    if (moneyType == RoleProp::bindGold) icon->add<Sprite>("#common2plist/beibao_bangdingsuo.png")->pos(26, 8);
    return icon->scale(scale);
}

} // namespace zk::luckymoney
