/*
 * Lets the player draw one of eight prizes with the draws that his spending has earned. The data
 * answer sets the gold spent and the draws left; the draw answer names the prize, and its handler
 * turns that into a list of stops, which the DrawShow plays by moving the light. flyOut() ends the
 * run and sends a copy of the prize off the ring. _slot takes the result before the run starts,
 * and rest() sets the button and the light by it, so a run that is cut short still ends on the
 * right prize.
 */
#include "base/Format.h"
#include "core/Spending.h"
#include "engine/CheckBox.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/activity/ActivityHead.h"
#include "module/common/activity/ActivityPage.h"
#include "module/common/activity/DrawShow.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/LinkManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/OpenActivityManager.h"

#include <algorithm>
#include <array>

namespace zk {

using namespace Palette;

ZK_SPENDS(CGLuckyLotteryReq, GCLuckyLotteryRsp)

namespace {

constexpr Size Room = ActivityPage::Room;
constexpr float HeadHeight = 92, Gap = 6, BoardHeight = Room.height - HeadHeight - Gap, RingWidth = 372;
constexpr int Slots = 8, GoldForOne = 200;
// Clockwise from the upper left corner. Slot 1 is the first entry, and the same numbers serve for
// the prizes in the configuration and for the server's prizeKey. The middle is left to the button
// and the count of draws.
constexpr Point Ring[Slots] = {{-130, 110}, {0, 110},  {130, 110},   {130, 0},
                               {130, -110}, {0, -110}, {-130, -110}, {-130, 0}};

} // namespace

// Gold that is spent earns draws. A light runs around eight prizes and stops on the one that the server has drawn.
class LuckyLotteryPanel : public ActivityPage {
public:
    explicit LuckyLotteryPanel(Node* container) : ActivityPage(container) {
        _head = _root->add<ActivityHead>(Size{Room.width, HeadHeight})->pos(0, (Room.height - HeadHeight) / 2);
        // Moves the board down by half of what the head and the gap take, 98 / 2 = 49, so that its
        // lower edge meets that of the room.
        float y = -(HeadHeight + Gap) / 2;
        auto* board = _root->add<Sprite9>("image/duanzao_ditu.png", Size{RingWidth, BoardHeight});
        board->pos((RingWidth - Room.width) / 2, y);
        _ring = _root->add<Node>()->pos(board->x(), y - 18);
        _next = _ring->add<RichText>("", 18, COLOR_NEW_12)->anchor(.5f, .5f)->pos(0, 178);
        for (int slot = 1; slot <= Slots; ++slot) {
            auto* cell = _ring->add<ItemCell>()->setBgShowAlways(true)->setShowQualityEffect(true);
            _cells[std::size_t(slot) - 1] = cell->anchor(.5f, .5f)->pos(Ring[slot - 1]);
        }
        _light = _ring->add<Sprite>("image/orvathshengdian_xingyunfuweng_xuanzhong.png")->scale(1.15f)->visible(false);
        _draw =
            _ring->add<Button>(UIUtil::GREEN, "试试手气")->size(153, 65)->onTap({this, &LuckyLotteryPanel::tryLuck});
        _draw->pos(0, 8);
        _times = _ring->add<RichText>("", 18, COLOR_NEW_12)->anchor(.5f, .5f)->pos(0, -42);
        addSide(y);
        _show = _root->add<DrawShow>(Room);
    }
    void hidePage() override {
        ActivityPage::hidePage();
        askAgain(); // he may spend gold meanwhile
        // Leaving in the middle of a run would otherwise keep the button disabled and the light
        // between two prizes.
        rest();
    }

protected:
    void registerAll(bool isRegister) override {
        ActivityPage::registerAll(isRegister);
        registerCmd(&LuckyLotteryPanel::onGCLuckyLotteryDataRsp, isRegister);
        registerCmd(&LuckyLotteryPanel::onGCLuckyLotteryRsp, isRegister);
    }

    void draw() override {
        _head->show(cfg())->button("我要变强", {this, [this] { the<LinkManager>().gotoLink(cfg().linkId); }});
        for (int slot = 1; slot <= Slots; ++slot) {
            ItemCell* cell = _cells[std::size_t(slot) - 1];
            // Slots without a prize are cleared, so that nothing remains from an earlier
            // configuration.
            if (const Prize* prize = prizeOf(slot)) cell->setReward(*prize);
            else cell->clear();
        }
        showValues();
        rest();
    }

private:
    void addSide(float y) {
        float width = Room.width - RingWidth - Gap, x = (Room.width - width) / 2;
        _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{width, BoardHeight})->pos(x, y);
        auto* rules = _root->add<RichText>(
            "#994e17每消费满200元宝即可获得一次抽奖机会！\n \n#4e6070抽奖次数每天#0b810924:00#4e6070清零"
            "\n \n转动时点一下，立即揭晓结果。",
            18);
        rules->wrap(width - 32)->lineSpacing(4)->anchor(.5f, 1)->pos(x, y + BoardHeight / 2 - 22);
        auto* box = _root->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png",
                                         "#common2plist/tongyong_gouxuan.png", "忽略动画", 20.f);
        box->labelColor(COLOR_NEW_5)->name("checkBtn")->pos(x - 56, y - BoardHeight / 2 + 40);
        box->onChange({this, [this](bool on) { _show->skips(on); }});
    }

    // Takes slots from 1 and returns null for one outside the list or with nothing in it. If a
    // slot lists several prizes, the first stands for it. The pointer leads into the configuration
    // and is not the caller's to keep or free.
    const Prize* prizeOf(int slot) const {
        const auto& prizes = cfg().reward;
        bool known = slot >= 1 && slot <= int(prizes.size()) && !prizes[std::size_t(slot) - 1].prize.empty();
        return known ? &prizes[std::size_t(slot) - 1].prize[0] : nullptr;
    }

    void showValues() {
        auto colored = [](std::int64_t value) { return value > 0 ? "#7df130" : "#ff5a46"; };
        _head->progress(format("#f7fafa(今日累计消费%s%d元宝#f7fafa)", colored(_spent), _spent));
        _times->set(format("#f7fafa可抽奖次数%s %d次", colored(_left), _left));
        // After 450 gold the remainder is 50, so 150 more are needed. At exactly 400 it shows 200,
        // because the draw for that round is already earned.
        _next->set(format("#f0c416再消费 %d 元宝，即可获得一次抽奖机会", GoldForOne - _spent % GoldForOne));
    }

    void onGCLuckyLotteryDataRsp(const GCLuckyLotteryDataRsp& told) {
        // A negative sum is raised to 0, which also keeps the remainder in showValues() from going
        // below zero.
        _spent = std::max<std::int64_t>(0, told.consumeGold), _left = told.lotteryTimes;
        // During a run just the texts change, so that the button stays disabled and the light
        // stays with the show.
        if (_show->isPlaying()) showValues();
        else arrived();
    }

    void tryLuck() {
        if (_left <= 0) return the<TipsWordManager>().showWord("没有抽奖次数");
        request(CGLuckyLotteryReq{activityId()});
    }

    // Around once fast, once more slowly, and up to the prize.
    void onGCLuckyLotteryRsp(const GCLuckyLotteryRsp& drawn) {
        _left = drawn.lotteryTimes;
        showValues();
        // Keeps both ends inside the ring, since they become indices into it. Before the first
        // draw _slot is 0, and the run starts at slot 1.
        int from = std::clamp(_slot, 1, Slots), to = std::clamp(drawn.prizeKey, 1, Slots);
        // Stored unclamped and ahead of the check below, so that rest() knows the result even when
        // no run is played. A key outside the ring makes rest() hide the light and flyOut() show
        // no prize.
        _slot = drawn.prizeKey;
        if (!_ring->isRunning()) return;
        std::vector<DrawShow::Stop> way;
        // From slot 3 to slot 5 this gives 6 stops at .1, then 8 at .2 and 5 at .3, 19 in all. The
        // first round is thus a full one only when it starts at slot 1.
        for (int slot = from; slot <= Slots; ++slot) way.push_back({slot, .1f});
        for (int slot = 1; slot <= Slots; ++slot) way.push_back({slot, .2f});
        for (int slot = 1; slot <= to; ++slot) way.push_back({slot, .3f});
        // No second draw can be started by this button until rest() enables it again.
        _draw->enabled(false);
        _light->visible(true);
        _show->light(way, {this, [this](int slot) { _light->pos(Ring[slot - 1]); }},
                     {this, &LuckyLotteryPanel::flyOut});
    }

    void rest() {
        _draw->enabled(true);
        _light->visible(_slot >= 1 && _slot <= Slots);
        if (_light->visible()) _light->pos(Ring[_slot - 1]);
    }

    void flyOut() {
        // The button works again from here on, while the prize is still flying.
        rest();
        const Prize* prize = prizeOf(_slot);
        if (!prize) return;
        constexpr float Below = 360;
        auto* won =
            _ring->add<ItemCell>(*prize)->setShowQualityEffect(true)->anchor(.5f, .5f)->pos(Ring[_slot - 1])->z(2);
        popUp(won);
        // It stands for .6 seconds, hops up by 20, then shrinks while it drops to y -360. Removing
        // itself comes last, so that the copies do not pile up on the ring.
        won->run(sequence({delay(.6f), moveBy(.1f, {0, 20}), delay(.1f),
                           together({moveTo(.2f, {0, -Below}), scaleTo(.2f, .3f)}), removeSelf()}));
    }

    ActivityHead* _head;
    Node* _ring;
    std::array<ItemCell*, Slots> _cells{};
    Sprite* _light;
    Button* _draw;
    RichText *_next, *_times;
    DrawShow* _show;
    std::int64_t _spent = 0;
    int _left = 0, _slot = 0; // draws; where the light has stopped last, 0 before the first
};
ZK_PAGE(LuckyLotteryPanel)

} // namespace zk
