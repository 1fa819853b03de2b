#pragma once
#include "module/BasePage.h"
#include "protocol/Player.h"
#include "protocol/Shop.h"
#include "tables/Shop.h"

#include <map>

namespace zk {

class Label;
class ListRow;
class ListView;
class PriceLabel;
class TabRow;

struct ShopPageData {
    int type = 1;   // of the shop
    int mallId = 0; // goods that are chosen at first, 0 for the first ones
    ZK_FIELDS(type, mallId)
};

// The goods of a shop, two to a row, and beside them the one that is chosen, with how many of it and what they cost.
class ShopPage : public BasePage {
public:
    explicit ShopPage(Node* container);
    void onChosen(const Data& data) override;

protected:
    void registerAll(bool isRegister) override;

private:
    struct Limit {
        int most = 99; // that he can buy now
        std::string left{}, text{}, reset{};
    };
    static Limit limitOf(const ShopConfig& goods);

    void showType(int type, int mallId = 0);
    void fillRow(ListRow& row);
    void addGoods(Node* row, ShopConfig* goods, float x);
    void choose(ShopConfig* goods);
    void showChosen();
    void onCount(std::int64_t count);
    void showHeld();
    void onBuy();
    void onGCMallDataRsp(const GCMallDataRsp&) { refresh(); }
    void onGCMallBuyRsp(const GCMallBuyRsp& bought);
    void onGCItemChangeNotify(const GCItemChangeNotify&) { showHeld(); }
    void onPlayerData(const GCPlayerDataUpdata& update);
    void refresh();

    TabRow* _types; // of the gold shop
    Ref<Node> _panel;
    Ref<Label> _held, _owned; // money, and of the goods
    Ref<PriceLabel> _cost;
    ListView* _list;
    std::vector<ShopConfig*> _goods;
    ShopConfig* _chosen = nullptr;
    std::map<int, int> _counts; // that he has set, by goods
};

} // namespace zk
