#pragma once
#include "module/modules/MainModule/ui/BaseHeader.h"

namespace zk {

// Another player whom the player has selected. A tap on his head opens the menu of what to do with him.
class TargetHeader : public BaseHeader {
public:
    void showHeader(const ObjInfo& objInfo) override;

protected:
    void onClickHeader() override;
    std::string_view getBgSkinName() const override { return "#main2plist/zhujiemian_touxiangzhengkuang_other.png"; }
    Point buffPlace() const override;
};

} // namespace zk
