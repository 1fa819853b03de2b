#pragma once
#include "module/modules/MainModule/ui/ObjHeader.h"

namespace zk {

class Label;
class Sprite;

// The player whom a boss is after. A tap selects him.
class HatredHeader : public ObjHeader {
public:
    void showHeader(const ObjInfo& objInfo) override;
    void updateHeader(const ObjInfo& objInfo) override;

private:
    void onClickHeader();
    Ref<Label> _name;
    Ref<Sprite> _face;
};

} // namespace zk
