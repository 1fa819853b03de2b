#pragma once
#include "loaddata/Bag.h"
#include "module/UIModule.h"

namespace zk {

class Window;

// Tells that an item will run out soon, and offers to use it.
class ItemVanishTipsModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    void fill(Window& window);
    void onUse();
    void onClose();

    Ref<ItemData> _item;
};

} // namespace zk
