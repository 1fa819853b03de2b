/*
 * A row of cards shows the stones with the materials they take, and a shop page beside it sells
 * goods. Opening a stone goes from check to the server; the answer plays the shaking, the burst
 * and the prize on that stone's card, and rest then brings the cards back to normal. _isBusy spans
 * this whole time: it keeps the check buttons off and holds back refreshes for changed items,
 * since a refresh rebuilds the cards and would wipe out the running show.
 */
#include "base/Format.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "events/Shop.h"
#include "loaddata/Benefit.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/common/Countdown.h"
#include "module/common/ZelkUtil.h"
#include "module/common/activity/DrawShow.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/PreferentialModule/GameShopPage.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "protocol/Shop.h"
#include "state/activity/NewnessStoneManager.h"
#include "state/item/BagManager.h"
#include "state/shop/ShopManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Card{180, 380};
// Shared by the stone, the burst and the prize, so that they appear in the same place on the card.
constexpr Point StoneAt{Card.width / 2, 268};
constexpr std::uint32_t Opening = 0x94100039;
constexpr float Cracking = .8f, Bursting = .5f; // the stone shakes, and falls apart

} // namespace

// Rare stones: what they take is paid, and the server tells what was in them. Both are sold in the shop beside them.
class RareStoneMainPanel : public GameShopPage {
public:
    explicit RareStoneMainPanel(Node* container)
        : GameShopPage(container, {.game = "奇石鉴宝", .shop = "奇石商店", .rowHeight = 126}) {
        constexpr float Top = Stage.height / 2;
        _stage->add<Sprite>("word/qishijianbao_xuancuanzi.png")->pos(-150, Top - 32);
        _left->anchor(1, .5f)->pos(Stage.width / 2 - 20, Top - 32);
        _cards = _stage->add<ListView>(Size{Stage.width - 8, Card.height}, Card.width, ScrollView::Horizontal);
        _cards->gap(3)->pos(0, -28);
        _cards->rows({this, [] { return the<NewnessStoneManager>().getStoneCount(); }},
                     {this, &RareStoneMainPanel::fillStone});
        _show = _root->add<DrawShow>(Stage)->pos(StageX, 0);
    }
    // Leaving the page in the middle of an opening must not leave _isBusy set, or the buttons
    // would still be off on return.
    void hidePage() override {
        GameShopPage::hidePage();
        rest();
    }

protected:
    // The same calls add and remove the handlers, so a new one needs just one line here.
    void registerAll(bool isRegister) override {
        GameShopPage::registerAll(isRegister);
        drawOn<GCMallDataRsp>(isRegister);
        registerCmd(&RareStoneMainPanel::onGCCheckStoneRsp, isRegister);
        registerCmd(&RareStoneMainPanel::onBought, isRegister);
        registerCmd(&RareStoneMainPanel::onItems, isRegister);
    }
    bool ask() override {
        the<NewnessStoneManager>().setSelectActId(activityId());
        the<ShopManager>().reqLimintBuyData();
        return true;
    }

    void draw() override {
        // The manager must know which activity is meant before its goods are read.
        the<NewnessStoneManager>().setSelectActId(activityId());
        _goods = the<NewnessStoneManager>().getCfg();
        // fillStone empties a row before filling it, so a refresh during the show would take the
        // shaking stone away.
        if (!_show->isPlaying()) _cards->refresh();
        GameShopPage::draw();
    }
    // Turning to the shop breaks off a running show; rest then does what the show's end would have
    // led to.
    void onView(bool isGame) override {
        if (!isGame && _show->isPlaying()) _show->stop(), rest();
    }

    // ---- the shop

    int goodsCount() const override { return int(_goods.size()); }
    int leftOf(const ShopConfig& goods) const { // below 0 for any number
        const MallRecord* record = the<ShopManager>().getMallDataMap(goods.key);
        return record ? record->aloneCount : -1;
    }
    // The index counts from 1. Without a purchase record leftOf gives -1 and the note says 无限; a
    // count of 3 gives "库存: 3".
    Goods goods(int index) const override {
        const ShopConfig& row = _goods[std::size_t(index) - 1];
        int left = leftOf(row);
        return {.item = {row.itemId, row.count, row.bind.value_or(0)},
                .name = row.name,
                .currency = row.buyPriceType,
                .price = row.price(),
                .note = "库存: " + (left < 0 ? std::string("无限") : std::to_string(left))};
    }
    // Goods without a limit give -1 and so pass the first test; just 0 is refused. The purchase
    // itself is left to whoever hears the event, and its answer arrives in onBought.
    void take(int index) override {
        const ShopConfig& row = _goods[std::size_t(index) - 1];
        if (leftOf(row) == 0) return the<TipsWordManager>().showWord("已达最大购买量");
        if (GameUtil::getGoldCount() < row.price()) return GameUtil::rechargeMoney();
        the<EventManager>().dispatchEvent(EventName::SHOP_CLICK_BUY_EVENT, ShopClickBuyEvent{row.key, 1});
    }

private:
    // ---- the stones

    void fillStone(ListRow& row) {
        int stone = row.index();
        RareStoneConfig looks = the<NewnessStoneManager>().getResource(stone);
        constexpr float Middle = Card.width / 2;
        // The row may hold an earlier card, so it is emptied and built anew.
        row.removeChildren();
        row.add<Sprite9>("#common2plist/tongyong_toudi1.png", Card)->anchor(0, 0);
        row.add<Sprite9>("#common2plist/tongyong_jinbiwenzidi.png", Size{Card.width - 20, 34})
            ->pos(Middle, Card.height - 26);
        row.add<Sprite>(looks.title)->pos(Middle, Card.height - 26);
        row.add<Sprite>("image/fuben_kadian.png")->scale(1.1f)->pos(StoneAt.x, StoneAt.y - 52);
        // onGCCheckStoneRsp finds the picture again by this name.
        auto* picture = row.add<Button>(looks.stone)->name("stone" + std::to_string(stone))->pos(StoneAt);
        picture->onTap({this, [stone] { the<ModuleManager>().openOrTell(OnLileTipsData{"rareStoneTips", stone}); }});
        row.add<Label>("鉴定需要:", 18, COLOR_NEW_6)->anchor(0, .5f)->pos(14, 186);
        // The first material stands at 162, the next at 136, and so on downwards by 26.
        float y = 162;
        for (const ItemCount& material : the<NewnessStoneManager>().getConsume(stone)) {
            const ItemConfig* item = the<BagManager>().getCfg(material.itemId);
            std::int64_t held = the<BagManager>().getItemCount(material.itemId);
            // An item without a config gets an empty name and the colour of quality 1. The count
            // is placed by this label's width, so the name has to be made first.
            auto* name =
                row.add<Label>(item ? item->name : "", 18, GameUtil::getQualityRGB(item ? item->quality : 1, 2));
            name->anchor(0, .5f)->pos(14, y);
            // With 3 held of 5 needed it reads "3/5" in COLOR_Q_6; from 5 on it turns to
            // COLOR_Q_3.
            row.add<Label>(format("%d/%d", held, material.count), 18, held < material.count ? COLOR_Q_6 : COLOR_Q_3)
                ->underline()
                ->anchor(0, .5f)
                ->pos(name->x() + name->width() + 6, y);
            y -= 26;
        }
        row.add<Button>(UIUtil::BLUE, "获取途径", 18)
            ->size(120, 42)
            ->pos(Middle, 92)
            ->onTap({this, [] {
                         the<ModuleManager>().openOrTell(SourcePopData{.showType = 2, .quality = 1, .source = {1008}});
                     }});
        // A card that is filled while a stone is being opened, for example by scrolling, starts
        // with its button off. The name lets the answer's handler find the buttons of cards
        // already there.
        row.add<Button>(UIUtil::YELLOW_FLOWER)
            ->face("word/qishijianbao_zi_jianbao.png")
            ->name("check" + std::to_string(stone))
            ->size(150, 54)
            ->pos(Middle, 38)
            ->enabled(!_isBusy)
            ->onTap({this, [this, stone] { check(stone); }});
    }

    // Stops at the first material that falls short and names it. Nothing is taken from the bag
    // here.
    void check(int stone) {
        for (const ItemCount& material : the<NewnessStoneManager>().getConsume(stone))
            if (the<BagManager>().getItemCount(material.itemId) < material.count) {
                const ItemConfig* item = the<BagManager>().getCfg(material.itemId);
                return the<TipsWordManager>().showWord((item ? item->name : "") + " 不足!");
            }
        the<NewnessStoneManager>().checkStone(stone);
    }

    // The stone shakes until it opens, and what was in it comes up in its place.
    void onGCCheckStoneRsp(const GCCheckStoneRsp& found) {
        const auto& treasures = the<NewnessStoneManager>().getTreasure(found.stoneKey);
        ListRow* row = _cards->row(found.stoneKey);
        // prizeIndex counts from 1, so 0 or a number beyond the list names no treasure.
        bool known = found.prizeIndex >= 1 && found.prizeIndex <= int(treasures.size());
        // Without a known prize, a loaded row or a visible page there is nothing to play on, so
        // the result is just told and the cards brought up to date.
        if (!known || !row || !_stage->visible() || !_root->isRunning()) {
            the<TipsWordManager>().showWord("鉴宝成功");
            return void(_cards->refresh());
        }
        _isBusy = true;
        // The buttons are switched off one by one, as a refresh would replace the stone that is
        // about to shake. Rows loaded later read _isBusy in fillStone.
        for (ListRow* each : _cards->loadedRows())
            if (auto* button = each->child<Button>("check" + std::to_string(each->index()))) button->enabled(false);
        // A copy, because the callback that uses it runs after this method has returned.
        ItemCount item = treasures[std::size_t(found.prizeIndex) - 1].item;
        Node* stone = row->child("stone" + std::to_string(found.stoneKey));
        std::vector<Ref<Action>> shaking;
        // Seven turns of .8 / 7, about .11 seconds, with a crack after each. They swing wider and
        // end at 0, so the stone stands upright when it bursts.
        for (float angle : {-6.f, 6.f, -9.f, 9.f, -13.f, 13.f, 0.f}) {
            shaking.push_back(rotateTo(Cracking / 7, angle));
            shaking.push_back(call({this, [this] { _show->sound(DrawSound::Crack); }}));
        }
        // The references keep row and stone alive until the action runs, even if the list lets go
        // of them. The stone is just hidden; the refresh in rest makes a new one.
        auto burst = [row = Ref<ListRow>(row), stone = Ref<Node>(stone)] {
            stone->visible(false);
            ZelkUtil::playMovie(
                {.movieName = Opening, .parent = row.get(), .x = StoneAt.x, .y = StoneAt.y, .playEndRemove = true});
        };
        shaking.push_back(call({this, burst}));
        // The movie runs beside the sequence, so this pause is what holds the prize back for .5
        // seconds.
        shaking.push_back(delay(Bursting));
        _show->play(stone, sequence(std::move(shaking)),
                    {this, [this, item, row = Ref<ListRow>(row)] {
                         the<TipsWordManager>().showWord("鉴宝成功");
                         auto* prize = row->add<ItemCell>(item.itemId, ItemCellParam{.count = item.count})->z(3);
                         prize->setShowQualityEffect(true)->anchor(.5f, .5f)->pos(StoneAt);
                         popUp(prize);
                         // The prize stays for 1.3 seconds, with _isBusy still set so that onItems
                         // doesn't wipe it away. The wait runs on _stage, where rest can cancel it
                         // if the page is hidden first.
                         _stage->run(sequence({delay(1.3f), call({this, &RareStoneMainPanel::rest})}));
                     }});
    }

    // Also cancels a rest that is still waiting on _stage. _isBusy must be cleared before the
    // refresh, because fillStone reads it to switch the buttons on.
    void rest() {
        _stage->stopActions();
        _isBusy = false;
        _cards->refresh();
    }
    void onBought(const GCMallBuyRsp&) {
        refreshGoods();
        onItems({});
    }
    // Item changes may arrive while a stone is being opened. They are passed over then, as rest
    // refreshes the cards afterwards.
    void onItems(const GCItemChangeNotify&) {
        if (!_isBusy) _cards->refresh();
    }

    ListView* _cards;
    DrawShow* _show;
    // Taken over in draw; the indexes given to goods and take point into this list.
    std::vector<ShopConfig> _goods;
    bool _isBusy = false; // a stone is being opened
};
ZK_PAGE(RareStoneMainPanel)

} // namespace zk
