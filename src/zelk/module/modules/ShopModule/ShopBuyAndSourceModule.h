#pragma once
#include "core/AlertMode.h"
#include "loaddata/Shop.h"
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
class ShopBuyAndSourceModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void build() override;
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
    void onGCMallBuyRsp(const GCMallBuyRsp& bought);

    ShopBuyAndSourceData _data;
    ItemId _itemId = 0;
    std::int64_t _count = 1;
    std::string _typed;
    bool _bound = false, _asked = false; // until the player or the server has answered
    Ref<Window> _window;
    Ref<Node> _ways;
    Ref<Button> _buyBtn, _waysBtn;
    Ref<Label> _held, _number;
    Ref<RichText> _price, _total;
    Ref<Sprite> _priceIcon, _totalIcon;
    Ref<CheckBox> _goldBox, _boundBox;
};

} // namespace zk
