#pragma once
#include "module/UIModule.h"

namespace zk {

class ListRow;
class ListView;

// The bosses that the player waits for, when each is back, and the way to it.
class WisdomBossTipsModule : public UIModule {
protected:
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    void fillRow(ListRow& row);

    Ref<ListView> _list;
};

} // namespace zk
