/*
 * Draws what the tips have in common: a shield that closes them, a frame, and a header with icon,
 * name and kind. A derived class adds its own text to the node that is returned, below the header.
 */
#include "module/modules/PartnerModule/GrowthTips.h"

#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/NodeUtil.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"

namespace zk {

Node* GrowthTips::addFrame(const Head& head, float height) {
    // The origin is the middle, so distances from the left edge lose half the width: 52 - 143 =
    // -91 for the icon.
    constexpr float IconX = 52 - Width / 2, TextX = 100 - Width / 2;
    NodeUtil::newShield(_root.get(), {this, &GrowthTips::closeSelf}, 0);
    auto* frame = _root->add<Sprite9>(head.frame, Size{Width, height});
    // The empty handler takes taps on the frame, which would otherwise reach the shield behind it
    // and close the tips.
    if (!head.closesInside) frame->onTouch({this, [](const TouchEvent&) {}});
    auto* in = _root->add<Node>();
    float top = height / 2;
    in->add<Sprite>("image/qichong_tipsjinengkuang.png")->size(76, 76)->pos(IconX, top - 54);
    in->add<Sprite>(head.icon)->size(56, 56)->pos(IconX, top - 54);
    in->add<Label>(head.name, 18, GameUtil::getQualityRGB(head.quality, 3))
        ->outline(Palette::COLOR_Q_T_O)
        ->anchor(0, .5f)
        ->pos(TextX, top - 38);
    in->add<RichText>(head.kind, 18, Palette::COLOR_NEW_12)->anchor(0, .5f)->pos(TextX, top - 68);
    in->add<Sprite>("#common2plist/tongyong_fengexian.png")->size(Inner, 3)->pos(0, top - Header + 2);
    return in;
}

} // namespace zk
