/*
 * Makes two controls with fixed pictures and translated labels as children of the given parent,
 * and leaves their place and their handlers to the caller.
 */
#include "module/common/looks/GrowthButtons.h"

#include "core/Language.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk::NodeUtil {

Button* newHuanXing(Node* parent) {
    return parent->add<Button>(UIUtil::SMALL_BLUE, L("growth_looks"), 18.f)->size(92, 42);
}

CheckBox* newHidetn(Node* parent) {
    return parent
        ->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png", "#common2plist/tongyong_gouxuan.png",
                        L("growth_hide"), 16.f)
        ->labelColor(Palette::COLOR_NEW_12);
}

} // namespace zk::NodeUtil
