/*
 * Declares the market page that joins a list of categories to a list of parts or goods. The
 * processor supplies the content, while the page keeps only the view mode, the chosen id and its
 * widgets.
 */
#pragma once
#include "module/BasePage.h"
#include "module/modules/ConsignModule/BuyPanelProcessor.h"

namespace zk {

class Button;
class Label;
class ListRow;
class ListView;
class NpcTips;
class Sprite;

// The page of the market on which the player looks for goods and buys them.
class BuyPanel : public BasePage {
public:
    explicit BuyPanel(Node* container);

protected:
    void registerAll(bool isRegister) override;
    void onChosen(const Data& data) override;

private:
    void buildTypes();
    void buildGoods();
    void fillType(ListRow& row);
    void fillGoods(ListRow& row);
    void chooseType(int tag);
    void updateSelectTag();
    void chooseSubType(const BuyPanelProcessor::SubType& part);
    void resetGoodsView(ConsignManager::ShowMode mode);
    void updateGoods();
    void select(ItemSId sId);
    const ConsignItem* selected() const;

    void onSort();
    void onSearch();
    void onCollect();
    void onBuy();
    // The content of these answers isn't read here: they only tell the page to ask the processor
    // or the manager again.
    void onGCGetConsignItemsRsp(const GCGetConsignItemsRsp&) { updateGoods(); }
    void onGCGetConsignCollectRsp(const GCGetConsignCollectRsp&) { updateGoods(); }
    // Collecting changes no goods, so choosing the same id again is enough to renew the button
    // text and the marks.
    void onGCConsignAddCollectRsp(const GCConsignAddCollectRsp&) { select(_selected); }
    void onGCConsignSubCollectRsp(const GCConsignSubCollectRsp&) { select(_selected); }
    void onGCConsignBuyRsp(const GCConsignBuyRsp&) { updateGoods(); }

    // Held by Ref and also handed to the search pop.
    Ref<BuyPanelProcessor> _processor = new BuyPanelProcessor;
    // Decides whether a row index of _list means a part or an item.
    ConsignManager::ShowMode _mode = ConsignManager::SHOW_ITEM;
    ItemSId _selected = 0; // 0 none
    ListView *_types, *_list;
    Node* _title;
    NpcTips* _empty;
    Label* _sort;
    Sprite* _arrow;
    Button *_collect, *_buy;
};

} // namespace zk
