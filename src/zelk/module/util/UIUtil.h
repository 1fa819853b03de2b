#pragma once
#include "engine/Button.h"
#include "engine/Node.h"

#include <optional>

// What screens do with nodes in many places.
namespace zk::UIUtil {

// The pictures of the usual buttons:
//
//     row->add<Button>(UIUtil::GREEN, "挑战")->onTap({this, &TowerPage::onFight});
inline constexpr ButtonImages YELLOW{"#common2plist/cm_but_qianhuang_normal.png"};
inline constexpr ButtonImages YELLOW_FLOWER{"#common2plist/cm_but_huangse_normal.png",
                                            "#common2plist/cm_but_huangsea_normal.png"}; // what a window is there for
inline constexpr ButtonImages LARGE_YELLOW{"image/cm_but_tiandibaokuhuangse_normal.png"};
inline constexpr ButtonImages BLUE{"#common2plist/cm_but_lanse_pressed.png"};
inline constexpr ButtonImages SMALL_BLUE{"#main2plist/cm_but_zuduishezhi_normal.png"};
inline constexpr ButtonImages GREEN{"#common2plist/cm_but_lvse_normal.png"};
inline constexpr ButtonImages CLOSE{"#common2plist/cm_but_guanbi_normal.png"};
inline constexpr ButtonImages HELP{"#common2plist/cm_but_wenhao_normal.png"};

inline constexpr std::string_view RedDotName = "hongdian";
// The red dot of a button, at most one, or none. The offset counts from the middle; without one it sits in the upper
// right corner.
void updateObjRedWid(Node* node, bool state, std::optional<Point> offset = {}, bool pulses = false);
Ref<Node> createRedState();

void reAddToNode(Node* node, Node* target); // its place on the screen stays
void setGray(Node* node, bool grey, bool all = false);
std::string wordVertical(std::string_view text); // one character a line
void ranScaleAction(Node* node);                 // one pulse
void runReleaseAction(Node* node, float most = 1.03f, float least = .97f, float time = .18f);
void ranRotationAction(Node* node, float restTime = 5,
                       float shakeTime = 1); // shakes, rests, and so on; or once, below 0

} // namespace zk::UIUtil
