/*
 * Declares a market page with two lists, one of stalls and one of goods to put up, where a kind
 * number says which goods the second holds. Separate handlers take the server's word on the
 * player's own stalls, on past deals and on changes of items.
 */
#pragma once
#include "loaddata/Consign.h"
#include "module/BasePage.h"
#include "protocol/Player.h"
#include "state/item/ItemData.h"

namespace zk {

class Label;
class ListRow;
class ListView;
class NpcTips;
class TabColumn;

// The page of the market on which the player sells: his stalls, and what he has to sell.
class SalePanel : public BasePage {
public:
    explicit SalePanel(Node* container);

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void onChosen(const Data& data) override;

private:
    // Counts from 1, so Equips is 2 and 0 stands for neither.
    enum Kind { Props = 1, Equips };
    void buildStalls();
    void buildBag();
    void sortBag();
    void showBag();
    void showStalls();
    void fillStall(ListRow& row);
    void fillItem(ListRow& row);
    void chooseKind(int kind);

    void putUp(const Ref<ItemData>& item);
    void askToPutUp(const CellPopData::Choice& choice);
    void changeStall(const ConsignItem& stall);
    void onGCConsignBoothRsp(const GCConsignBoothRsp& own);
    void onGCConsignDealRecordRsp(const GCConsignDealRecordRsp& deals);
    void onGCItemChangeNotify(const GCItemChangeNotify&);

    ListView *_stalls, *_bag;
    NpcTips* _empty;
    Label* _count;
    TabColumn* _kinds;
    // Starts with a valid kind, so _goods has a meaning before the player has chosen a tab.
    int _kind = Props;
    std::vector<Ref<ItemData>> _goods; // of that kind
};

} // namespace zk
