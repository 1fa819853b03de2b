#pragma once
#include "module/UIModule.h"
#include "protocol/Records.h"
#include "state/item/ItemData.h"

namespace zk {

class DealCell;
class Label;
class ListRow;
class ListView;

// The player puts together what he gives in a swap with another one.
class DealModule : public UIModule {
public:
    static void onCancel(); // asks first; the screen in which both agree does the same

protected:
    void build() override;
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    struct Entry { // of the bag, as far as it isn't put in
        int bagPos = 0;
        int count = 0;
        Ref<ItemData> itemData;
    };
    static std::vector<Entry> getDealItems();
    void addBag(Node* window);
    void addClock(Node* window);
    void updateData();
    void fillCell(ListRow& row);
    void lockWorld(bool state);
    static std::int64_t freeGold(); // that he hasn't put in
    void chooseGold();
    void onPrepare();

    std::vector<Entry> _entries;
    ListView* _list = nullptr;
    DealCell* _cell = nullptr;
    Label *_status = nullptr, *_time = nullptr, *_money = nullptr;
};

} // namespace zk
