#pragma once
#include "module/UIModule.h"

namespace zk {

class Label;
class RichText;
class Sprite;

// Tells about a career that the chosen one can transfer to.
class RoleListCareerPopModule : public UIModule {
protected:
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    Ref<Sprite> _icon;
    Ref<Label> _name;
    Ref<RichText> _desc;
};

} // namespace zk
