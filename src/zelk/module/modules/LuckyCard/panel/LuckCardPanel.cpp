/*
 * Runs a game of eight cards on top of CardGame, which gets the grid, the pictures and the texts
 * through the constructor. Each card is a number in _told.cardLogMap, and its range tells whether
 * it is an item, a known multiplier or a hidden one. drawState switches the head and the buttons
 * between before and after the start and counts what is left. When a multiplier is opened, onWon
 * works out the gold, announces it and writes the number over a hidden one in the map, so that the
 * next count is one lower.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/LuckyCard.h"
#include "module/ModuleManager.h"
#include "module/common/activity/CardGame.h"
#include "module/manager/AlertShowManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Coins.h"

#include <algorithm>
#include <cmath>

namespace zk::luckycard {

using namespace Palette;

namespace {

// Cards by their numbers: a multiplier that has been seen is worth a tenth of its number, a hidden one stands for any.
constexpr int FirstItem = 10000, Hidden = 20000, MostTimes = 999;
constexpr float HeadY = 214, ButtonY = -214;

// Items lie from 10000 to 19999; whatever is below or above is a multiplier. So 25 is a known one
// of 2.5 times, and 20000 is a hidden one.
bool isTimes(int card) { return card < FirstItem || card >= Hidden; }

} // namespace

// Eight lucky cards. Those that multiply pay gold: what the card has cost, so many times.
class MysteryCarActivityPanel : public CardGame {
public:
    explicit MysteryCarActivityPanel(Node* container)
        : CardGame(container, {.columns = 4,
                               .rows = 2,
                               .middle = {0, 6},
                               .step = {136, 180},
                               .card = {126, 170},
                               .back = "image/xingyunkapai_kapai2.png",
                               .front = "image/xingyunkapai_kapai1.png",
                               .question = "lucky_card_open",
                               .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
                               .priceTitle = "点击翻牌",
                               .rules = "luckycard_tips_content",
                               .listWidth = 500}) {
        // The banner and the counters share one place at the top, so drawState shows just one of
        // them at a time.
        _banner = _root->add<Sprite>("word/xingyunkapai_zi_yuanbaoqingsong.png")->scale(1.3f)->pos(0, HeadY);
        _counters = _root->add<Node>()->pos(0, HeadY)->visible(false);
        _counters->add<Sprite>("word/xingyunkapai_zi_shengyuwupin.png")->pos(-140, 0);
        _items = _counters->add<DigitText>("0", NumCol::HUIXINYIJI, -4.f)->anchor(0, .5f)->pos(-86, 0);
        _counters->add<Sprite>("word/xingyunkapai_zi_shengyubeishu.png")->pos(80, 0);
        _times = _counters->add<DigitText>("0", NumCol::HUIXINYIJI, -4.f)->anchor(0, .5f)->pos(134, 0);
        _start = addButton(UIUtil::YELLOW_FLOWER, "开始", 100, &MysteryCarActivityPanel::onStarHandler);
        _prizes = addButton(UIUtil::BLUE, "奖励列表", -100, &MysteryCarActivityPanel::onShowRewardWindow);
        _root->add<RichText>("#03b234<line:role>温馨提示:翻到倍数牌可获得翻牌消耗元宝X翻出卡牌的倍数奖励", 16)
            ->onLink({this, [this] { showRules(); }})
            ->anchor(.5f, .5f)
            ->pos(0, ButtonY - 44);
    }

protected:
    // Null until isKnown() holds, so a caller has to test it before asking for a price.
    const SecretCardConfig* game() const override {
        return isKnown() ? require<SecretCardConfig>().find(_told.configKey) : nullptr;
    }

    void drawState() override {
        _banner->visible(!isStarted());
        _counters->visible(isStarted());
        _start->grey(isStarted(), true)->touchable(!isStarted());
        _prizes->touchable(true);
        if (!isStarted()) return;
        // A hidden multiplier is one still to be opened, since onWon replaces it once it is; an
        // item counts until it is won. With 20000, 20000, 25 and one item not yet won, the
        // counters show 2 multipliers and 1 item.
        int times = 0, items = 0;
        for (auto [place, card] : _told.cardLogMap) {
            times += card >= Hidden;
            items += card > FirstItem && card < Hidden && !CardGame::isWon(card);
        }
        _times->set(std::to_string(times));
        _items->set(std::to_string(items));
    }

    bool showTimes(Node* on, int card, bool inList) override {
        // False tells the caller that nothing was drawn, because the card is an item.
        if (!isTimes(card)) return false;
        // Before the start a card on the table shows only the sign for a multiplier, without its
        // number. The prize list shows the number even then, unless it is hidden: 25 reads as 2.5.
        if (card >= Hidden || (!inList && !isStarted()))
            on->add<Sprite>("word/xingyunkapai_bei.png")->scale(inList ? .7f : 1.f);
        else
            on->add<Label>(format("%s倍", double(card) / 10), inList ? 30 : 34, COLOR_NEW_12)
                ->outline({95, 30, 10, 255}, 2);
        return true;
    }

    // Before the start no card counts as won, and a card that is exactly Hidden does not count as
    // won whatever the base says.
    bool isWon(int card) const override { return isStarted() && card != Hidden && CardGame::isWon(card); }
    bool isForThis(const GCOpenSecretCardRsp& opened) const override { return opened.activityId != 0; }

    // The first multiplier of the list that nobody knew is this one.
    void onWon(const GCOpenSecretCardRsp& opened) override {
        if (opened.cardId < 1 || opened.cardId > MostTimes || !game()) return;
        // The price is asked for with openCount() - 1, so the count must already include the card
        // just opened. The product comes before the whole-number division: card 25 at a price of
        // 30 gives 750 / 10 = 75, while dividing 25 by 10 first would give only 60. A remainder is
        // dropped.
        std::int64_t price = game()->priceAfter(openCount() - 1), gold = opened.cardId * price / 10;
        the<ModuleManager>().openOrTell(LuckyCardGetGoldData{
            .itemId = coinOf(RoleProp::gold),
            .count = double(gold),
            .bind = 1,
            .content =
                format("#f9ff5f恭喜您花费#d200da%d#f9ff5f元宝翻开卡牌，获得#d200da%.1f#f9ff5f倍奖励，共计#d200da%"
                       "d#f9ff5f元宝",
                       price, double(opened.cardId) / 10, gold)});
        // Without this change drawState would go on counting the opened multiplier among those
        // that are left.
        auto hidden = std::ranges::find_if(_told.cardLogMap, [](auto card) { return card.second >= Hidden; });
        if (hidden != _told.cardLogMap.end()) hidden->second = opened.cardId;
    }

private:
    Button* addButton(const ButtonImages& look, std::string_view text, float x,
                      void (MysteryCarActivityPanel::*onTap)()) {
        auto* button = _root->add<Button>(look, text)->size(170, 58)->pos(x, ButtonY);
        return button->onTap({this, onTap})->touchable(false); // until the cards are known
    }
    // A tap while the cards are moving is dropped, not kept for later.
    void onStarHandler() {
        if (!isMoving()) start();
    }
    void onShowRewardWindow() {
        if (!isMoving()) showPrizes();
    }

    Sprite* _banner;
    Node* _counters;
    DigitText *_items, *_times;
    Button *_start, *_prizes;
};
ZK_PAGE(luckycard::MysteryCarActivityPanel)

} // namespace zk::luckycard
