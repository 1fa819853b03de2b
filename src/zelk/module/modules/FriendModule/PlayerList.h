#pragma once
#include "engine/ListView.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"

namespace zk {

// A window with a list of players, on paper as high as it needs.
struct PlayerList {
    Window* window;
    ListView* list;
};
PlayerList addPlayerList(Node* root, std::string_view title, Size frame, Size row, Size view, float y);

// His name, cut to its room, and his VIP level behind it.
void addPlayerName(Node* to, const std::string& name, int vipLevel, Point at, float most = 160,
                   Color color = Palette::COLOR_NEW_5);

} // namespace zk
