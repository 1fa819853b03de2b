#pragma once
#include "core/AlertMode.h"
#include "module/UIModule.h"
#include "protocol/Player.h"
#include "protocol/Shop.h"

namespace zk {

class Button;
class CheckBox;
class Label;
class RichText;
class Sprite;
class Window;
struct ShopConfig;

// Sells something that is missing, for gold or bound gold, and tells where else to get it. It stays open for more.
class MissingGoodsPopup : public UIModule {
protected:
    struct Offer {
        int mallId = 0, bindMallId = 0; // goods for gold and for bound gold
        int lockType = 0;               // 1 gold only, 2 bound gold only
        int buyNum = 1;
        bool isLockNum = false;   // the number can't be stepped
        bool isSingle = false;    // nor typed
        bool isHideSoure = false; // says nothing about other ways
    };
    virtual Offer offerOf(const Data& loadData) = 0;
    virtual void buy(const CGMallBuyReq& order);
    virtual void bought() {} // or closed
    struct Aside {
        Ref<Node> node{}; // its origin is its middle
        float width = 0;
    };
    virtual Aside createAside() { return {}; } // stands beside the window until the other ways do

    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    const ShopConfig* goods() const; // what is bought with the chosen currency
    std::int64_t getMaxBuyNum() const;
    bool getInitSelectBindType() const;

    void addItem(Point at);
    void addCount(float y);
    void addCurrencies(float y);
    void addButtons(float y);

    void chooseCurrency(bool bound);
    void showPrices();
    void updataNum(int by);
    void openKeyboard();
    void onGetNum(int key);
    void onShowSoure();
    void onBuyItem();
    void onChecked(const CGMallBuyReq& order, AlertMode answer);
    void onGCMallBuyRsp(const GCMallBuyRsp&);
    template <class Change> void onChange(const Change&) { showPrices(); } // of what he holds

    Offer _offer;
    ItemId _itemId = 0;
    std::int64_t _count = 1;
    std::string _typed;
    bool _bound = false, _asked = false; // until the player or the server has answered
    Ref<Window> _window;
    Ref<Node> _ways, _aside;
    Ref<Button> _buyBtn, _waysBtn;
    Ref<Label> _held, _number;
    Ref<RichText> _price, _total;
    Ref<Sprite> _priceIcon, _totalIcon;
    Ref<CheckBox> _goldBox, _boundBox;
};

} // namespace zk
