/*
 * Picks the tab and the goods that the main shop opens with. goodsOf() reduces the load data to a
 * shop type and, if known, the goods to choose; askedPage() turns the type into a tab, and
 * dataFor() hands the same result to the page.
 */
#include "loaddata/Shop.h"
#include "module/common/window/TabScreen.h"
#include "module/modules/ShopModule/ShopPage.h"
#include "state/shop/ShopManager.h"

#include <algorithm>

namespace zk {

// The main shop, with a tab for each currency. Shops without a tab of their own show under the gold tab.
class ShopModule : public TabScreen {
public:
    ShopModule();

protected:
    int askedPage(const Data& loadData) const override;
    Data dataFor(const Page& page, const Data& asked) override;
    void doLoad(const Data& loadData) override;
};

ZK_MODULE(ShopModule)

namespace {

using Shop = ShopManager;
const TabScreen::Page Pages[] = {
    {Shop::GOLD_SHOP,
     "ShopPage",
     0,
     {"image/yuanbao1.png", "image/yuanbao2.png"},
     {"word/shangcheng_zi_yuanbaoshangchenghui.png", "word/shangcheng_zi_yuanbaoshangchengling.png"}},
    {Shop::BIND_GOLD_SHOP,
     "ShopPage",
     0,
     {"image/bangyuan1.png", "image/bangyuan2.png"},
     {"word/shangcheng_zi_bangyuanshangchenghui.png", "word/shangcheng_zi_bangyuanshangchengling.png"}},
    {Shop::HONOUR_SHOP,
     "ShopPage",
     0,
     {"image/rongyu1.png", "image/rongyu2.png"},
     {"word/shangcheng_zi_rongyuhui.png", "word/shangcheng_zi_rongyuling.png"}},
    {Shop::BOSS_SHOP,
     "ShopPage",
     0,
     {"image/boss1.png", "image/boss2.png"},
     {"word/shangcheng_bossjifenhui.png", "word/shangcheng_bossjifenling.png"}},
};

ShopPageData goodsOf(const Data& loadData) {
    auto asked = loadData.as<ShopData>();
    // A page that is named outright wins over mallId. Goods without a config lead to the gold
    // shop.
    if (asked.openPage) return {asked.openPage};
    const ShopConfig* goods = the<Shop>().getShopCfgById(asked.mallId);
    return goods ? ShopPageData{goods->type, goods->key} : ShopPageData{Shop::GOLD_SHOP};
}

} // namespace

ShopModule::ShopModule() : TabScreen("word/shangchengzi_shangcheng.png", Pages) {}

int ShopModule::askedPage(const Data& loadData) const {
    int type = goodsOf(loadData).type;
    // Only the tab falls back to gold. dataFor() keeps the real type, so the page still lists the
    // shop that was asked for.
    return std::ranges::find(Pages, type, &Page::number) == std::end(Pages) ? int(Shop::GOLD_SHOP) : type;
}

// Without load data the page gets just its own number, and ShopPageData leaves mallId at 0, which
// selects the first goods.
Data ShopModule::dataFor(const Page& page, const Data& asked) {
    return Data(asked.empty() ? ShopPageData{page.number} : goodsOf(asked));
}

void ShopModule::doLoad(const Data& loadData) {
    // Purchase limits are requested anew on each load, before the tabs are built.
    the<Shop>().reqLimintBuyData();
    TabScreen::doLoad(loadData);
}

} // namespace zk
