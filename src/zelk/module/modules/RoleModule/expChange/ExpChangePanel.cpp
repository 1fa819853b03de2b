#include "base/Numbers.h"
#include "core/Language.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Day.h"
#include "events/Shop.h"
#include "module/BasePage.h"
#include "module/UIManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/item/ItemCell.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Player.h"
#include "protocol/Realm.h"
#include "protocol/Shop.h"
#include "state/growth/TitleManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"
#include "tables/Realm.h"
#include "tables/Role.h"

#include <optional>

namespace zk {

using namespace Palette;

// Turns the player's experience into energy, of which a shop beside it takes payment.
class ExpChangePanel : public BasePage {
public:
    explicit ExpChangePanel(Node* container);
    void dispose() override;
    void onChosen(const Data&) override;

protected:
    void registerAll(bool isRegister) override;

private:
    void addExchange();
    void addShop();
    void updateExpChange();
    void updateBtn();
    void updateEnergy();
    void updateShopCell(ListRow& row);
    void onLotBuyClick(const ShopConfig& goods);

    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes);
    void onGCGetEnergyCountRsp(const GCGetEnergyCountRsp& answer);
    void onGCMallBuyRsp(const GCMallBuyRsp&) { _list->refresh(); }
    void onGCMallDataRsp(const GCMallDataRsp&) { _list->refresh(); }
    void askCount() { request(CGGetEnergyCoutReq{}); }

    std::vector<ShopConfig*> _goods;
    Node *_before, *_after;
    RichText* _cost;
    Label *_gain, *_countText, *_energy;
    Button* _exchange;
    ListView* _list;
    bool _isPossible = false;
    std::optional<int> _count; // of today, once the server has told it
};

ZK_PAGE(ExpChangePanel)
ZK_SPENDS(CGExpToEnergyReq, GCGetEnergyCountRsp)

namespace {

constexpr Size Board{516, 560}, Shop{528, 560}, View{512, 440}, Row{508, 104};
constexpr float BoardX = -272, ShopX = 262;

struct Exchange {
    bool isPossible = false;
    int levelAfter = 0;
};
// What the experience at hand lacks comes out of the levels below.
Exchange previewOf(int level, std::int64_t exp, std::int64_t cost) {
    std::int64_t missing = subClamped(cost, exp);
    if (missing <= 0) return {true, level};
    for (int from = level; from >= 1; --from) {
        const PlayerExpConfig* row = the<RoleManager>().getPlayerExpCfg(from);
        missing = subClamped(missing, row ? row->expMax : 0);
        if (missing <= 0) return {true, from - 1};
    }
    return {};
}

void showLevel(Node* at, int level) {
    GameUtil::numToPic(at, level, NumCol::HUIXUE, -5);
    at->anchor(.5f, .5f);
}

} // namespace

ExpChangePanel::ExpChangePanel(Node* container)
    : BasePage(container), _goods(the<ShopManager>().getGoodsByTypeAndConditions(ShopManager::ENERGY_SHOP)) {
    addExchange();
    addShop();
}

void ExpChangePanel::registerAll(bool isRegister) {
    registerCmd(&ExpChangePanel::onGCPlayerDataUpdata, isRegister);
    registerCmd(&ExpChangePanel::onGCGetEnergyCountRsp, isRegister);
    registerCmd(&ExpChangePanel::onGCMallBuyRsp, isRegister);
    registerCmd(&ExpChangePanel::onGCMallDataRsp, isRegister);
    addEvent(EventName::NEW_DAY, &ExpChangePanel::askCount, isRegister);
}

void ExpChangePanel::addExchange() {
    auto* board = _root->add<Node>()->pos(BoardX, 0);
    board->add<Sprite9>("image/duanzao_ditu.png", Board);
    board->add<Label>("当前角色等级", 20, COLOR_Q_9)->pos(-130, 190);
    board->add<Label>("兑换后角色等级", 20, COLOR_Q_9)->pos(130, 190);
    board->add<Sprite>("image/huangjinghuiyuan_jiantou.png")->pos(0, 140);
    _before = board->add<Node>()->pos(-130, 140);
    _after = board->add<Node>()->pos(130, 140);
    _cost = board->add<RichText>("", 20.f, COLOR_NEW_12)->anchor(0, .5f)->pos(-220, 50);
    board->add<RichText>("#f7b71e兑换#7df130获得        #f7b71e:", 20.f)->anchor(0, .5f)->pos(-220, 0);
    board->add<Sprite>(GameUtil::getPropIcon(RoleProp::energy))->size(30, 30)->pos(-118, 0);
    _gain = board->add<Label>("", 20, COLOR_NEW_12)->anchor(0, .5f)->pos(-84, 0);
    _countText = board->add<Label>("", 20, COLOR_NEW_12)->anchor(0, .5f)->pos(-220, -50);
    _exchange = board->add<Button>(UIUtil::YELLOW_FLOWER)->face("word/bangpai_zi_duihuan.png")->size(170, 58);
    _exchange->clickInterval(2000)->pos(0, -160)->onTap({this, [this](Button*) { request(CGExpToEnergyReq{}); }});
    board->add<Label>("角色等级100级以上才能兑换", 18, COLOR_9)->pos(0, -228);
}

void ExpChangePanel::addShop() {
    auto* shop = _root->add<Node>()->pos(ShopX, 0);
    shop->add<Sprite9>("#common2plist/tongyong_toudi1.png", Shop);
    shop->add<Label>("精元商店", 24, COLOR_NEW_6)->pos(0, 250);
    _list = shop->add<ListView>(View, Row.height)->gap(6)->delayCreate();
    _list->anchor(.5f, .5f)->pos(0, 8);
    _list->rows({this, [this] { return int(_goods.size()); }}, {this, &ExpChangePanel::updateShopCell});
    shop->add<Label>("拥有数量：", 20, COLOR_NEW_6)->anchor(1, .5f)->pos(0, -246);
    shop->add<Sprite>(GameUtil::getPropIcon(RoleProp::energy))->size(30, 30)->pos(18, -246);
    _energy = shop->add<Label>("", 20, COLOR_NEW_5)->anchor(0, .5f)->pos(40, -246);
}

void ExpChangePanel::onChosen(const Data&) {
    updateExpChange();
    updateEnergy();
    the<TitleManager>().showCangetIcon(false);
    _list->reload();
    the<UIManager>().showWaitingAction(this, _root.get(), BoardX);
    askCount();
}

void ExpChangePanel::dispose() {
    the<UIManager>().hideWaitingAction(this);
    BasePage::dispose();
}

// ---- the exchange

void ExpChangePanel::updateExpChange() {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    if (!human) return;
    int level = human->getLevel();
    const EnergyConfig* row = require<EnergyConfig>().find(level);
    Exchange after = row ? previewOf(level, human->getExp(), row->costExp) : Exchange{false, level};
    _isPossible = after.isPossible;
    showLevel(_before, level);
    showLevel(_after, after.levelAfter);
    _cost->set("#f7b71e兑换#ff5a46消耗#f7b71e角色经验：#fffbe5" +
               (row ? std::to_string(row->costExp) : "0（当前等级不可兑换）"));
    _gain->text(std::to_string(row ? row->addEnergy : 0));
    updateBtn();
}

void ExpChangePanel::updateBtn() {
    _countText->text(format("今日已兑换次数：%s/%s", _count.value_or(0), EnergyExchangesADay));
    _exchange->grey(!_isPossible || !_count || *_count >= EnergyExchangesADay, true);
}

void ExpChangePanel::onGCGetEnergyCountRsp(const GCGetEnergyCountRsp& answer) {
    _count = answer.changeCount;
    updateBtn();
    the<UIManager>().hideWaitingAction(this);
}

void ExpChangePanel::updateEnergy() { _energy->text(std::to_string(the<RoleManager>().getProp(RoleProp::energy))); }

void ExpChangePanel::onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) {
    if (RoleManager::valueIn(changes, RoleProp::energy)) updateEnergy();
    if (RoleManager::valueIn(changes, RoleProp::level) || RoleManager::valueIn(changes, RoleProp::exp))
        updateExpChange();
}

// ---- the shop

void ExpChangePanel::updateShopCell(ListRow& row) {
    const ShopConfig& goods = *_goods[std::size_t(row.index()) - 1];
    const MallRecord* record = the<ShopManager>().getMallDataMap(goods.key);
    int left = record ? record->aloneCount : -1;
    row.removeChildren();
    auto* card = row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Row)->anchor(0, 0)->pos(2, 0);
    card->add<ItemCell>(Reward{goods.itemId, goods.count, goods.bind.value_or(1)})->pos(14, 13);
    Color name = GameUtil::getQualityRGB(GameUtil::getConfigQuality(goods.itemId), 2);
    card->add<Label>(goods.name, 20, name)->anchor(0, .5f)->pos(108, 74);
    card->add<Sprite>(GameUtil::getPropIcon(RoleProp::energy))->size(28, 28)->pos(122, 34);
    card->add<Label>(std::to_string(goods.buyPriceValue), 20, COLOR_NEW_5)->anchor(0, .5f)->pos(142, 34);
    std::string stock = L(goods.aloneCount.value_or(0) > 0 ? "ShopSellUnit_xiangGou" : "ShopSellUnit_kuCun") + " " +
                        (left < 0 ? L("ShopSellUnit_wuXian") : std::to_string(left));
    card->add<Label>(stock, 18, left ? COLOR_NEW_5 : COLOR_Q_6)->anchor(0, .5f)->pos(236, 34);
    auto* buy = card->add<Button>(UIUtil::YELLOW, L("ShopSellUnit_buy"), 18.f)->size(110, 48)->pos(438, 52);
    buy->grey(left == 0, true)->onTap({this, [this, &goods](Button*) { onLotBuyClick(goods); }});
}

void ExpChangePanel::onLotBuyClick(const ShopConfig& goods) {
    constexpr int Most = 99;
    const MallRecord* record = the<ShopManager>().getMallDataMap(goods.key);
    int most = record && record->maxCount > 0     ? record->maxCount
               : record && record->aloneCount > 0 ? record->aloneCount
                                                  : Most;
    int bind = goods.vipLevel > 0 ? 0 : goods.buyPriceType == RoleProp::gold ? 1 : 0;
    auto buy = [](std::int64_t key, int count, std::int64_t, int) {
        the<ShopManager>().buyNorMalShop(int(key), count);
    };
    the<EventManager>().dispatchEvent(EventName::BAG_BAG_SHOP_BUY_WINDOW_EVENT,
                                      ShopBuyPopData{.goodsKey = goods.key,
                                                     .itemId = goods.itemId,
                                                     .bind = bind,
                                                     .costType = goods.buyPriceType,
                                                     .goodsPrice = goods.buyPriceValue,
                                                     .count = 1,
                                                     .maxCount = most,
                                                     .buyHandler = {&the<ShopManager>(), buy}});
}

} // namespace zk
