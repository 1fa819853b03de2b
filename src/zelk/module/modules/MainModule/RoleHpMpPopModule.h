#pragma once
#include "module/UIModule.h"
#include "protocol/Combat.h"

namespace zk {

class Label;

// The stores from which life and mana are refilled, and where to get more for them.
class RoleHpMpPopModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    Ref<Label> addPool(Node* window, std::string_view bar, float y, HpMpPool pool);
    void onPools(const GCGetHpAndMpPoolRsp& pools);
    void onMore(HpMpPool pool);

    Ref<Node> _window;
    Ref<Label> _hp, _mp;
};

} // namespace zk
