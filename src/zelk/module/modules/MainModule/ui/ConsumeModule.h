#pragma once
#include "module/UIModule.h"

namespace zk {

class SetNumbBar;

// An effect has run out: offers an item of the player's that brings it back, or the way to one.
class ConsumeModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;

private:
    void initWindow();
    void addItem(Node* window);
    void useItems(int count);
    void onClickBtn();

    int _consumeType = 1;
    ItemId _itemId = 0;
    int _ownCount = 0;
    Ref<SetNumbBar> _count;
};

} // namespace zk
