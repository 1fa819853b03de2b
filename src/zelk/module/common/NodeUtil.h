#pragma once
#include "engine/ProgressTimer.h"
#include "engine/Shapes.h"
#include "module/common/window/Window.h"
#include "module/util/UIUtil.h"
#include "tables/Link.h"

// Ready-made pieces of screens.
namespace zk::NodeUtil {

// A layer over the whole screen that keeps all touches from what lies below; a tap on it calls. Opacity 0 is clear.
ColorLayer* newShield(Node* parent, Callback<void()> onTap = {}, float opacity = 125);

struct BgOptions {
    Size size{};              // none for the level's usual one
    std::string_view title{}; // a picture, or a text or its key
    Callback<void()> closeFunc{};
    bool shield = true; // a tap on it closes levels 2 and 3
    float opacity = 125;
};
// The window of a level with its close button. Content is placed from its middle.
// Level 1 takes nearly the whole screen; beside it there is room for a TabBar.
Node* newBgLevel1(Node* parent, const BgOptions& options);
Window* newBgLevel2(Node* parent, const BgOptions& options); // a popup
Window* newBgLevel3(Node* parent, const BgOptions& options); // a small one

// The band for something that has just been gained. Content is placed from its middle.
Node* newObtainBBg(Node* parent, std::string_view title, Callback<void()> closeFunc);

struct SectorCDOptions {
    float cdTime = 1;     // seconds that it still runs
    float abduce = 50;    // radius
    float progress = 100; // percent that it starts from
    Callback<void()> done{};
};
// A sweep that runs down, removes itself and then calls.
ProgressTimer* newSectorCDEffect(Node* parent, const SectorCDOptions& options);

// Two tabs with pictures of words. The first is chosen at the start.
Node* newDoubleBtn(Node* parent, std::string_view image1, std::string_view image2, Callback<void(int index)> callback);

// Buttons to ways of becoming stronger, side by side. A screen that is over with them closes before.
Node* newTwoBeStrongBtn(Node* parent, const std::vector<StrongerWay>& ways, Callback<void()> before = {});

} // namespace zk::NodeUtil
