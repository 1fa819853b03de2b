#pragma once
#include "loaddata/Bag.h"
#include "module/UIModule.h"
#include "protocol/Bag.h"
#include "protocol/Player.h"

#include <set>

namespace zk {

class CheckBox;
class ListRow;
class ListView;
struct GiftSelectConfig;

// A gift from the bag lets the player choose what is in it. For gold it can be made better before.
class SelectableGiftModule : public UIModule {
public:
    bool checkCanOpen(const Data& loadData) override;

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    int level() const; // whose list shows
    const std::vector<Reward>& items() const;
    void show();
    void fillRow(ListRow& row);
    void onSelectOwnBtn(int index);
    void scrollBy(float step);
    void confirmClicked();
    void upgradeClicked();
    void upgradeSucess(const GCUpgradeGiftSelectRsp& upgraded);
    void onOpened(const GCOpenGiftSelectRsp&) { closeSelf(); }

    Ref<ItemData> _gift;
    const GiftSelectConfig* _cfg = nullptr;
    Ref<Node> _content;
    ListView* _list = nullptr;
    std::set<int> _selectList; // places in the list, from 1
};

} // namespace zk
