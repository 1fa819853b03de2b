/*
 * Shows a card for each membership whose goods the shop knows, with its state, its benefits and a
 * button that buys or uses the item behind it. show() throws the cards away and builds them anew,
 * on loading, on a notice of changed items and on player data that carry goldMember. So the cards
 * hold only a snapshot, and whatever they show must be read again in addCard.
 */
#include "core/RedPointManager.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/ItemCell.h"
#include "module/common/item/PriceLabel.h"
#include "module/common/window/Window.h"
#include "module/manager/ItemUse.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Bag.h"
#include "protocol/GameEnum.h"
#include "protocol/Player.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"

namespace zk {
namespace {

using namespace Palette;

constexpr Size WindowSize{708, 470}, Card{322, 340};
// The cards' centres lie 330 apart and each is 322 wide, which leaves 8 between them.
constexpr float CardX = 165, CardY = -22, Left = 20, Line = 28;

struct Membership {
    // Compared with "at least", so a higher grade includes the lower: with 3 both cards read as
    // active, with 1 only the first.
    int grade;
    std::string_view name;
    int goods; // the card that makes him one for a day
    std::string_view gives[4];
};
constexpr Membership All[] = {
    {1, "黄金会员", 10044, {"可挑战黄金会员秘境的BOSS", "狼人杀每日多一次免费次数"}},
    {3,
     "超级会员",
     10045,
     {"可挑战超级会员秘境的BOSS", "进阶副本可一键扫荡", "上古神器可自动注灵", "含黄金会员的全部特权"}}};

// What gold members may do, and the way to become one.
class GoldVipModule : public UIModule {
protected:
    void build() override {
        auto* window = _root->add<Window>(WindowSize, "黄金会员", WindowType::SecondLevel);
        // The cards get a node of their own, so that clearing them leaves the window's frame
        // alone.
        _cards = window->onClose({this, &GoldVipModule::onClose})->add<Node>();
    }
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&GoldVipModule::onItems, isRegister);
        registerCmd(&GoldVipModule::onPlayerData, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        show();
        the<RedPointManager>().markIcon(ENUM::ICON_ID::GOLDVIP, false); // he has looked
        the<UIManager>().addUIShowEffect(_root.get(), {this, &GoldVipModule::onClose});
    }

private:
    void show() {
        _cards->removeChildren();
        for (const Membership& one : All) addCard(one);
    }

    void addCard(const Membership& one) {
        const ShopConfig* goods = the<ShopManager>().getShopCfgById(one.goods);
        // The other card keeps its side, as the place depends on the grade and not on how many
        // were added.
        if (!goods) return;
        bool isMember = the<RoleManager>().getProp(RoleProp::goldMember) >= one.grade;
        int held = the<BagManager>().getItemCount(goods->itemId);
        auto* card = _cards->add<Sprite9>("#common2plist/tongyong_toudi1.png", Card);
        // The first entry goes to the left and any other to the right, so there is room for two.
        card->pos(one.grade == All[0].grade ? -CardX : CardX, CardY);
        card->add<ItemCell>(goods->itemId, ItemCellParam{.bind = goods->bind})->pos(Left, Card.height - 96);
        card->add<Label>(one.name, 24, COLOR_NEW_6)->anchor(0, .5f)->pos(112, Card.height - 40);
        card->add<Label>(isMember ? "已开通" : "未开通", 18, isMember ? COLOR_Q_3 : COLOR_Q_2)
            ->anchor(0, .5f)
            ->pos(112, Card.height - 72);
        // The lines go down from here by 28 each: 218, 190, 162, 134.
        float y = Card.height - 122;
        for (std::string_view text : one.gives)
            card->add<Label>(text, 18, COLOR_NEW_5)->anchor(0, .5f)->pos(Left, std::exchange(y, y - Line));
        // With a card in the bag the price gives way to the number held, just as the button
        // changes from buying to using.
        if (held) card->add<Label>("拥有：" + std::to_string(held), 20, COLOR_NEW_5)->pos(Card.width / 2, 86);
        else card->add<PriceLabel>()->money(goods->buyPriceType, goods->price())->pos(Card.width / 2, 86);
        card->add<Button>(UIUtil::YELLOW_FLOWER, held ? "使用一天" : "购买一天")
            ->size(170, 54)
            ->pos(Card.width / 2, 42)
            ->onTap({this, [goods, held] {
                         // Here held is the count from when the card was built. onItems rebuilds
                         // the cards, which brings the button up to date as well.
                         if (!held) the<ShopManager>().buyNorMalShop(goods->key);
                         else GameUtil::checkAndUseItem(the<BagManager>().getItemPosByItemId(goods->itemId));
                     }});
    }

    void onItems(const GCItemChangeNotify&) { show(); }
    void onPlayerData(const GCPlayerDataUpdata& update) {
        // Data without goldMember leave the cards as they are.
        if (RoleManager::valueIn(update, RoleProp::goldMember)) show();
    }

    Node* _cards = nullptr;
};
ZK_MODULE(GoldVipModule)

} // namespace
} // namespace zk
