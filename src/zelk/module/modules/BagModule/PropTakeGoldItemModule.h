#pragma once
#include "loaddata/Bag.h"
#include "module/UIModule.h"

namespace zk {

// Boxes from the bag that are paid for as they are opened: what is in them, and what they cost.
class PropTakeGoldItemModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;

private:
    void addContents(Node* window);
    void onGetHandler();

    PropTakeGoldItemData _data;
};

} // namespace zk
