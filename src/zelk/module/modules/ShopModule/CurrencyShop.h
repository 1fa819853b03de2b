#pragma once
#include "module/UIModule.h"
#include "module/common/shop/ShopProcessor.h"
#include "module/common/window/Window.h"

namespace zk {

class ListView;
class RichText;

// A window that sells for one currency which is earned elsewhere, and tells how much of it the player holds.
class CurrencyShop : public UIModule, public ShopGoodsPage {
public:
    struct Look {
        std::string_view title;
        int currency;
        std::string_view balance = "currencyshop_balance"; // key of a text with its place
        WindowType window = WindowType::SecondLevel;
        Size list{792, 460};
        int columns = 4;
        ShopProcessor::Maker maker;
    };
    void addSells(const std::vector<Ref<GoodsUnit>>& units, bool isAppend) override;

protected:
    virtual int tabOf(const Data& loadData) const = 0;
    virtual const Look* lookOf(int tab) const = 0;

    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void onPlayerData(const GCPlayerDataUpdata& update);
    void showBalance();

    const Look* _look = nullptr;
    Ref<ShopProcessor> _goods;
    ListView* _list = nullptr;
    RichText* _balance = nullptr;
};

} // namespace zk
