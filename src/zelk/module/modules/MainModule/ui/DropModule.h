#pragma once
#include "module/UIModule.h"
#include "protocol/Hangup.h"
#include "protocol/Records.h"

namespace zk {

class ListRow;
class ListView;

// What has dropped for the player in the field.
class DropModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    void onDropDataRsq(const GCDropDataRsq& drops);
    void fillRow(ListRow& row);

    std::vector<Reward> _dropData;
    Ref<ListView> _list;
};

} // namespace zk
