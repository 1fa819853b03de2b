#pragma once
#include "loaddata/Bag.h"
#include "module/UIModule.h"

namespace zk {

// Congratulates the player on something rare.
class ItemRareTipsModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    void onClose();

    Ref<ItemData> _item;
};

} // namespace zk
