/*
 * A draw goes from tryLuck through the questions about its price to the server, and the answer
 * sends the pointer round to the prize before land lets the prizes fly out. The new slot is stored
 * before the pointer starts, so rest can put the wheel in order at any moment, also when the show
 * is broken off. Points, free draws and the pool are read from the manager; _score just remembers
 * the last points shown, so that a gain can be applauded. The shop side exchanges points for
 * goods.
 */
#include "base/Format.h"
#include "core/Language.h"
#include "core/Spending.h"
#include "engine/CheckBox.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/Countdown.h"
#include "module/common/activity/DrawShow.h"
#include "module/common/item/ItemCell.h"
#include "module/common/item/PriceLabel.h"
#include "module/manager/AlertManager.h"
#include "module/manager/AlertShowManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/PreferentialModule/GameShopPage.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "state/activity/TurnplateManager.h"
#include "state/item/BagManager.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace zk {

using namespace Palette;

namespace {

// Ten draws at once cost 180 instead of 10 * 20 = 200.
constexpr int Slots = TurnplateManager::Slots, PriceOfOne = 20, PriceOfTen = 180;
constexpr float Angle = 360.f / Slots, WheelSize = 380, Ring = 128, WheelX = -84, WheelY = 4, SideX = 188;
constexpr std::string_view Question = "TurnplatePanel_ten", Ranks[] = {"word/xingyunzhuanpan_zi_yidengjiang.png",
                                                                       "word/xingyunzhuanpan_zi_erdengjiang.png",
                                                                       "word/xingyunzhuanpan_zi_sandengjiang.png"};

Point placeOf(int slot) { // the first one is at the top, the others follow clockwise
    // Sine for x and cosine for y make angle 0 the top. With ten slots the second one is at 36
    // degrees: 128 * .588 and 128 * .809 give (75, 104).
    float turn = Angle * float(slot - 1) * std::numbers::pi_v<float> / 180;
    return {std::round(Ring * std::sin(turn)), std::round(Ring * std::cos(turn))};
}

} // namespace

// The lucky wheel: a pointer runs around ten prizes. Each draw brings points, which are exchanged behind the second
// tab.
class TurnplateMainPanel : public GameShopPage {
public:
    explicit TurnplateMainPanel(Node* container)
        : GameShopPage(container, {.game = "幸运转盘", .shop = "积分兑换", .button = "兑换", .rowHeight = 104}) {
        // The check box made in addSide uses _show, which is set after it, so its change must not
        // be triggered before the constructor is done.
        addWheel();
        addSide();
        _show = _root->add<DrawShow>(Stage)->pos(StageX, 0);
    }

protected:
    void registerAll(bool isRegister) override {
        GameShopPage::registerAll(isRegister);
        drawOn<GCTurnPlateDataRsp>(isRegister);
        registerCmd(&TurnplateMainPanel::onGCPlayTurnPlateRsp, isRegister);
        registerCmd(&TurnplateMainPanel::onGCTurnPlateExchangeRsp, isRegister);
    }
    bool ask() override {
        the<TurnplateManager>().setSelectActId(activityId());
        the<TurnplateManager>().onCGTurnPlateDataReq();
        return true;
    }

    void draw() override {
        // The activity is chosen before slots, offers and points are read from the manager.
        the<TurnplateManager>().setSelectActId(activityId());
        GameShopPage::draw();
        drawSlots();
        _score = the<TurnplateManager>().getScore(); // what was there before brings no applause
        showValues();
        showPool();
        int minutes = the<TurnplateManager>().getNextFreeTime();
        // The manager gives minutes and the countdown takes seconds. When it runs out, the data is
        // asked for again, which brings the new free draw and the next wait.
        if (minutes > 0) _next->lasts(60. * minutes, {this, [this] { ask(); }});
        else _next->halt(L("turn_yihuodesuoyoumianfeicishu"));
        // While the pointer runs, rest would turn it to its goal too early; land calls rest at the
        // end instead.
        if (!_show->isPlaying()) rest();
    }
    void onView(bool isGame) override {
        if (isGame) return;
        // The points may have changed in the game, and with them which offers are too dear.
        refreshGoods();
        _show->stop();
        rest();
    }

    // ---- exchanges

    int goodsCount() const override { return int(the<TurnplateManager>().getShopItemList().size()); }
    // Goods count from 1, the list of keys from 0.
    int keyOf(int index) const { return the<TurnplateManager>().getShopItemList()[std::size_t(index) - 1]; }
    Goods goods(int index) const override {
        const TurnplateExchangeConfig* offer = the<TurnplateManager>().getExchangeCfgKey(keyOf(index));
        if (!offer || offer->item.empty()) return {};
        int made = the<TurnplateManager>().getExchangeMapByKey(keyOf(index));
        // With a limit of 5 and 2 made, 3 are left; with 7 made, 0 and not -2. The inner max keeps
        // the clamp's upper bound from falling below its lower one. A limit of 0 means no limit
        // and shows no note.
        int left = offer->limit - std::clamp(made, 0, std::max(0, offer->limit));
        return {.item = offer->item[0],
                .price = offer->score,
                .note = offer->limit > 0 ? "剩余" + std::to_string(left) + "次" : "",
                .isLimited = offer->limit > 0,
                .isTooDear = offer->score > the<TurnplateManager>().getScore()};
    }
    void take(int index) override {
        auto& wheel = the<TurnplateManager>();
        const TurnplateExchangeConfig* offer = wheel.getExchangeCfgKey(keyOf(index));
        // An offer without a config gets the same answer as one that costs too much.
        if (!offer || offer->score > wheel.getScore()) return the<TipsWordManager>().showWord("积分不足!");
        if (offer->limit > 0 && wheel.getExchangeMapByKey(keyOf(index)) >= offer->limit)
            return the<TipsWordManager>().showWord("已达到兑换最大值");
        wheel.onCGTurnPlateExchangeReq(keyOf(index));
    }
    void onGCTurnPlateExchangeRsp(const GCTurnPlateExchangeRsp&) {
        the<TipsWordManager>().showWord("兑换成功");
        // The exchange changes both what is left of the offers and the points. Fewer points bring
        // no applause in showValues.
        refreshGoods();
        showValues();
    }

private:
    // ---- the wheel

    void addWheel() {
        // The wheel's parts hang on a node at its centre, so placeOf can be used for them
        // directly.
        _wheel = _stage->add<Node>()->pos(WheelX, WheelY);
        _wheel->add<Sprite>("image/xingyunzhuanpan_zhuanpan.png")->size(WheelSize, WheelSize);
        for (int slot = 1; slot <= Slots; ++slot) {
            auto* cell = _wheel->add<ItemCell>()->setShowQualityEffect(true)->anchor(.5f, .5f)->scale(.68f);
            _cells[std::size_t(slot) - 1] = cell->pos(placeOf(slot));
        }
        // From below: the cells, the ranks at 1, the pointer at 2, the button at 3 and the prizes
        // flying out at 4.
        _ranks = _wheel->add<Node>()->z(1);
        _pointer = _wheel->add<Sprite>("image/xingyunzhuanpan_zhizhen.png")->z(2);
        // The button has an empty picture and reacts within a circle of 40, so that just the
        // middle of the wheel starts a draw.
        _one = _wheel->add<Button>("image/cm_null.png")->size(80, 80)->hitCircle(40)->clickInterval(1000)->z(3);
        _one->face("word/xingyunzhuanpan_zi_choujiang.png")->name("drawOne")->onTap({this, [this] { tryLuck(1); }});
        _stage->add<PriceLabel>(18.f, COLOR_NEW_12, COLOR_NEW_14)
            ->before("单次：")
            ->money(RoleProp::gold, PriceOfOne)
            ->pos(WheelX, 18 - Stage.height / 2);
    }

    void drawSlots() {
        // The rank marks have a node of their own, so they can be thrown away and made anew while
        // the cells stay.
        _ranks->removeChildren();
        for (int slot = 1; slot <= Slots; ++slot) {
            const TurnplateConfig* cfg = the<TurnplateManager>().getItemIdBuyKey(slot);
            ItemCell* cell = _cells[std::size_t(slot) - 1];
            if (!cfg || cfg->prize.empty()) cell->clear();
            else cell->setReward(cfg->prize[0]);
            if (!cfg || cfg->prizeRank <= 0) continue;
            Point at = placeOf(slot);
            // A rank above 3 has no picture of its own and gets the first one.
            _ranks->add<Sprite>(Ranks[cfg->prizeRank <= 3 ? cfg->prizeRank - 1 : 0])->scale(.8f)->pos(at.x, at.y + 26);
            // prize2 is a fraction: .15 shows as 15%. It is rounded, as .29 * 100 may come out
            // just below 29.
            _ranks->add<Label>(format("%s%%", std::lround(cfg->prize2 * 100)), 18, COLOR_NEW_12)
                ->outline({95, 30, 10, 255}, 2)
                ->pos(at.x, at.y - 20);
        }
    }

    void addSide() {
        constexpr float Top = Stage.height / 2;
        _left->anchor(0, .5f)->pos(20 - Stage.width / 2, Top - 22);
        _stage->add<Button>(UIUtil::BLUE, "查看记录", 18)
            ->size(116, 42)
            ->pos(SideX, Top - 34)
            ->onTap({this, [] { the<TurnplateManager>().onCGTurnPlateLogReq(); }});
        _stage->add<Label>("我的积分", 18, COLOR_Q_9)->anchor(1, .5f)->pos(SideX, Top - 78);
        _points = _stage->add<Label>("", 20, COLOR_NEW_12)->anchor(0, .5f)->pos(SideX + 10, Top - 78);
        _stage->add<Label>("每抽一次10点积分，\n活动结束不清零", 16, COLOR_9)
            ->wrap(168)
            ->align(Align::Centre)
            ->pos(SideX, Top - 114);
        _stage->add<Sprite>("word/xingyunzhuanpan_zi_dangqianjiangchi.png")->pos(SideX, Top - 158);
        _pool = _stage->add<DigitText>("", NumCol::ZHUJIEMIANVIP, 0.f)->anchor(.5f, .5f)->pos(SideX, Top - 190);
        _free = _stage->add<Label>("", 18, COLOR_NEW_10)->pos(SideX, Top - 228);
        // Minutes are rounded up, so 61 seconds show as 2 and the last minute as 1, not 0.
        auto inMinutes = [](double seconds) { return std::to_string(int(std::ceil(seconds / 60))) + L("common_fen"); };
        _next = _stage->add<Countdown>(
            16.f, COLOR_9, CountdownOptions{.text = L("act_leijizaixianshijian"), .over = "", .format = inMinutes});
        _next->wrap(168)->align(Align::Centre)->anchor(.5f, .5f)->pos(SideX, Top - 264);
        _ten = _stage->add<Button>(UIUtil::YELLOW_FLOWER)->size(160, 56)->clickInterval(1000)->pos(SideX, Top - 336);
        _ten->face("word/xingyunzhuanpan_zi_choujiangshici.png")->name("drawTen")->onTap({this, [this] {
                                                                                              tryLuck(10);
                                                                                          }});
        _stage->add<Sprite>("word/xingyunzhuanpan_zi_jiuzhe.png")->pos(SideX + 56, Top - 306);
        _stage->add<PriceLabel>(18.f, COLOR_NEW_12, COLOR_NEW_14)
            ->money(RoleProp::gold, PriceOfTen)
            ->pos(SideX, Top - 380);
        auto* box = _stage->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png",
                                          "#common2plist/tongyong_gouxuan.png", "跳过动画", 18.f);
        box->labelColor(COLOR_NEW_12)->name("checkBtn")->pos(SideX - 50, 36 - Top);
        box->onChange({this, [this](bool on) { _show->skips(on); }});
    }

    void showValues() {
        auto& wheel = the<TurnplateManager>();
        // The exchange stores the new points and gives back the old ones: going from 30 to 130
        // applauds +100, and a second call with the same points applauds nothing.
        std::int64_t before = std::exchange(_score, wheel.getScore());
        if (wheel.getScore() > before) applaud(wheel.getScore() - before);
        _points->text(std::to_string(wheel.getScore()));
        _free->text(L("act_mianfeicishu") + std::to_string(wheel.getFreeTimes()));
        markGame(wheel.getFreeTimes() > 0);
    }
    void showPool() { // only how large it is
        // 48213 becomes "4qqqq", the first digit and a q for each of the others, while 0 stays
        // "0". A negative pool counts as 0, so that no minus sign takes the first place.
        std::string pool = std::to_string(std::max<std::int64_t>(0, the<TurnplateManager>().getPrizePool()));
        _pool->set(pool.substr(0, 1) + std::string(pool.size() - 1, 'q'));
    }
    void applaud(std::int64_t gain) {
        auto* label = _stage->add<Label>("+" + std::to_string(gain), 26, COLOR_NEW_10)
                          ->z(2)
                          ->pos(_points->x() + 16, _points->y());
        // Rises and grows, then fades, and removes itself after .1 + .3 + .3 = .7 seconds, so no
        // one has to keep the label.
        label->run(sequence({together({scaleTo(.06f, 1.8f), moveBy(.1f, {0, 15})}),
                             together({moveBy(.3f, {0, 10}), scaleTo(.2f, 1.5f)}),
                             together({moveBy(.3f, {0, 5}), fadeOut(.3f)}), removeSelf()}));
    }

    // ---- draws

    void tryLuck(int count) {
        auto& wheel = the<TurnplateManager>();
        if (the<SpendingRequests>().isAwaited<CGPlayTurnPlateReq>()) return; // how many are free isn't known yet
        // While there are free draws, the request goes out at once without a question about the
        // price.
        if (wheel.getFreeTimes() > 0) return wheel.onCGPlayTurnPlateReq(count);
        // One free cell for each draw is asked for, so ten draws need ten.
        if (the<BagManager>().getFreeCellNum() < count) return the<TipsWordManager>().showWord("背包空间不足!");
        int price = count == 1 ? PriceOfOne : PriceOfTen;
        auto onAnswer = [count](AlertMode answer) {
            if (answer == AlertMode::YES) the<TurnplateManager>().onCGPlayTurnPlateReq(count);
        };
        // Runs after the gold check. Just a YES leads on to the price question, and just a YES
        // there sends the request.
        auto onChecked = [this, price, count, onAnswer](AlertMode answer) {
            if (answer != AlertMode::YES) return;
            std::string text = count == 1 ? "是否花费%d元宝进行抽奖？" : "是否花费%d元宝进行十连抽？";
            the<AlertManager>().showAlert({.alertType = Question,
                                           .content = format(text, price),
                                           .finishHandler = {this, onAnswer},
                                           .size = {440, 240},
                                           .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
        };
        // The steps are written above in reverse: first this check, then onChecked, then onAnswer.
        GameUtil::checkGoldEnough({.needGoldCount = price, .finishHandler = {this, onChecked}});
    }

    // Of several prizes the pointer stops on the best.
    static int stopOf(const std::vector<int>& slots) {
        // A single prize is where the pointer stops whatever its rank, kept within the wheel.
        if (slots.size() == 1) return std::clamp(slots[0], 1, Slots);
        // Ranks 1 to 3 beat the starting value of 4. With slot 3 of rank 3 and slots 7 and 9 of
        // rank 1 the pointer stops at 7, the first of the best. Without a ranked prize, or with an
        // empty list, it is the last slot.
        int stop = Slots, best = 4;
        for (int slot : slots)
            if (const TurnplateConfig* cfg = the<TurnplateManager>().getItemIdBuyKey(slot);
                cfg && cfg->prizeRank > 0 && cfg->prizeRank < best)
                stop = slot, best = cfg->prizeRank;
        return stop;
    }

    void onGCPlayTurnPlateRsp(const GCPlayTurnPlateRsp& drawn) {
        showValues();
        _won = drawn.prizeList;
        // Both count steps from the top, so slot 1 is 0.
        int from = _slot - 1, to = stopOf(_won) - 1;
        // Set before the show, as rest turns the pointer to _slot even when the show is left out
        // or stopped.
        _slot = to + 1;
        if (!_stage->visible() || !_root->isRunning()) return rest();
        _one->enabled(false);
        _ten->enabled(false);
        _pointer->rotation(Angle * float(from));
        // The steps that lead on to the top. With ten slots, from slot 3 to slot 5, the pointer
        // runs 8 * 36 = 288 degrees home, then a full turn in two halves, the second slower, then
        // 4 * 36 = 144 to its goal. That is the same direction that rest sets.
        float home = float(Slots - from);
        _show->play(_pointer,
                    sequence({delay(.1f), rotateBy(home * .05f, home * Angle), rotateBy(.6f, 180), rotateBy(1, 180),
                              rotateBy(.15f * float(to), Angle * float(to)), delay(.1f)}),
                    {this, &TurnplateMainPanel::land});
    }

    // Puts the wheel into its idle state from wherever it is: after landing, after a stop, or when
    // the draw wasn't shown.
    void rest() {
        _one->enabled(true);
        _ten->enabled(true);
        _pointer->rotation(Angle * float(_slot - 1));
        showPool();
    }

    void land() {
        rest();
        constexpr float Below = 360;
        // Grows by .1 for each prize shown, so they leave one after another: the first after .6
        // seconds, the second after .7.
        float wait = .1f;
        for (int slot : _won) {
            const TurnplateConfig* cfg = the<TurnplateManager>().getItemIdBuyKey(slot);
            // A slot without a prize is passed over and takes no turn in the waiting.
            if (!cfg || cfg->prize.empty()) continue;
            auto* won = _wheel->add<ItemCell>(cfg->prize[0])->setShowQualityEffect(true)->anchor(.5f, .5f);
            won->pos(placeOf(slot))->scale(.87f)->z(4);
            popUp(won, slot == _won.front());
            // The prize hops up by 20, drops to a point 360 below the wheel's centre, fades and
            // removes itself.
            won->run(sequence({delay(.5f + std::exchange(wait, wait + .1f)), moveBy(.1f, {0, 20}), delay(.1f),
                               moveTo(.2f, {0, -Below}), fadeOut(.1f), removeSelf()}));
        }
    }

    Node *_wheel = nullptr, *_ranks = nullptr;
    std::array<ItemCell*, Slots> _cells{};
    Sprite* _pointer = nullptr;
    Button *_one = nullptr, *_ten = nullptr;
    Label *_points = nullptr, *_free = nullptr;
    Countdown* _next = nullptr;
    DigitText* _pool = nullptr;
    DrawShow* _show;
    std::vector<int> _won; // slots of the last draws
    // The pointer starts at the top, on slot 1, and moves on from wherever the last draw left it.
    int _slot = 1, _score = 0;
};
ZK_PAGE(TurnplateMainPanel)

} // namespace zk
