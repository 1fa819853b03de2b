#pragma once
#include "loaddata/Shop.h"
#include "module/UIModule.h"

namespace zk {

class RichText;
class SetNumbBar;
struct ItemConfig;

// Asks how many units of some goods the player wants, and tells him what they cost. Its opener buys them.
class ShopBuyPopModule : public UIModule {
protected:
    // What popups for different shops say.
    struct Words {
        std::string_view title, buy, total, fact; // keys of texts, the fact stands below the name of the goods
        bool hasPriceIcon = true;
    };

    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

    virtual ShopBuyPopData offerOf(const Data& loadData);
    virtual Words words() const;
    virtual std::int64_t factOf(const ItemConfig* item) const;

    ShopBuyPopData _offer;

private:
    int limit() const;
    void addItem(Node* window);
    void addCount(Node* window);
    void showTotal(std::int64_t count);
    void onBuy();

    Ref<SetNumbBar> _count;
    Ref<RichText> _total;
};

} // namespace zk
