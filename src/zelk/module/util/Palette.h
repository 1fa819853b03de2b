#pragma once
#include "base/Geometry.h"

// The colours of texts. Each has a second name with _STR behind it, the same as a prefix for rich text.
namespace zk::Palette {

#define ZK_COLOR(name, hex)                                                                                            \
    inline constexpr Color name = Color::rgb(0x##hex);                                                                 \
    inline constexpr const char* name##_STR = "#" #hex;

// States: missing, warning, first of a ranking; live, second; owned, hint, third; enough; countdown, reached.
ZK_COLOR(COLOR_NEW_14, ff5a46)
ZK_COLOR(COLOR_NEW_3, f5a408)
ZK_COLOR(COLOR_NEW_4, 15e83d)
ZK_COLOR(COLOR_NEW_7, 0a8a2e)
ZK_COLOR(COLOR_NEW_10, 7df130)
// Words: titles and the chosen entry; entries not chosen and names; the rest.
ZK_COLOR(COLOR_NEW_5, 4e6070)
ZK_COLOR(COLOR_NEW_6, 994e17)
ZK_COLOR(COLOR_NEW_8, ba03fe)
ZK_COLOR(COLOR_NEW_11, f7fafa)
ZK_COLOR(COLOR_NEW_12, fffbe5)
ZK_COLOR(COLOR_NEW_15, 034db2)
// Conditions: done, not done, reached, warning.
ZK_COLOR(COLOR_Q_3, 0b8109)
ZK_COLOR(COLOR_Q_6, da1a27)
ZK_COLOR(COLOR_Q_11, 0d773f)
ZK_COLOR(COLOR_Q_14, f4390d)
// Text.
ZK_COLOR(COLOR_Q_1, 4e6070)
ZK_COLOR(COLOR_Q_2, 784619)
ZK_COLOR(COLOR_Q_4, 118fee)
ZK_COLOR(COLOR_Q_5, a25f3a)
ZK_COLOR(COLOR_Q_7, 19bf5b)
ZK_COLOR(COLOR_Q_8, ba03fe)
ZK_COLOR(COLOR_Q_9, f7b71e)
ZK_COLOR(COLOR_Q_10, fffbe5)
// On the main screen.
ZK_COLOR(COLOR_1, f7fafa)
ZK_COLOR(COLOR_6, 5fe03d)
ZK_COLOR(COLOR_8, f7b71e)
ZK_COLOR(COLOR_9, b5ebff)
// On buttons, whose labels have a dark edge.
ZK_COLOR(COLOR_4, fff6dc)
ZK_COLOR(COLOR_BTN_YELLO, fff6dc)
ZK_COLOR(COLOR_BTN_BLUE, f0f5f9)
ZK_COLOR(COLOR_EQUIP_DARK_2, 3d4f5a)
// Names in the tips by quality, and their edge.
ZK_COLOR(COLOR_Q_T_Q_1, eff0fe)
ZK_COLOR(COLOR_Q_T_Q_2, d1fad2)
ZK_COLOR(COLOR_Q_T_Q_3, aacbff)
ZK_COLOR(COLOR_Q_T_Q_4, eda5ff)
ZK_COLOR(COLOR_Q_T_Q_5, ffc8aa)
ZK_COLOR(COLOR_Q_T_Q_6, fff589)
ZK_COLOR(COLOR_Q_T_Q_7, ffa4a4)
ZK_COLOR(COLOR_Q_T_Q_8, ffaae6)
ZK_COLOR(COLOR_Q_T_O, 3f220f)
#undef ZK_COLOR

} // namespace zk::Palette
