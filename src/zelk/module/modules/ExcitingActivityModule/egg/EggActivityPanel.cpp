/*
 * Runs a game of eight eggs to smash, with a second tab of rewards for the number smashed. The
 * server's last GCLotteryDataRsp, read through told(), is the one source for the eggs' states,
 * prizes and free turns; the panel keeps no copy. A tap checks the state, offers the price if the
 * turn isn't free, plays the mallet and bursting shell, and only then sends the request. The
 * answer redraws the eggs it names. While that show plays, draw() leaves the eggs alone.
 */
#include "base/Format.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/Countdown.h"
#include "module/common/ZelkUtil.h"
#include "module/common/activity/ActivityPage.h"
#include "module/common/activity/DrawShow.h"
#include "module/common/activity/PrizeRow.h"
#include "module/common/choice/TabColumn.h"
#include "module/common/item/PriceLabel.h"
#include "module/common/item/RewardRow.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "state/activity/FestivalActivityManager.h"
#include "state/activity/OpenActivityManager.h"
#include "tables/Festival.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace zk {

using namespace Palette;

// Pairs each request that costs gold with its answer. The isAwaited checks in askForOne and
// askForAll ask about the first of these.
ZK_SPENDS(CGLotteryDrawReq, GCLotteryDrawRsp)
ZK_SPENDS(CGRefreshLotteryReq, GCRefreshLotteryRsp)

namespace {

constexpr Size Room = ActivityPage::Room;
constexpr float TabWidth = 46, StageWidth = Room.width - TabWidth - 6, StageX = -(TabWidth + 6) / 2;
constexpr int Eggs = 8, EggsInRow = 4, TapEvery = 1000;
constexpr Size EggStep{133, 134};
constexpr float FirstRowY = 70;
constexpr std::string_view Question = "EggActivityPanel_lottery";

// The mallet's way down, and the time that the shell takes to burst.
constexpr float Swing = .22f, Burst = .55f;

// Relies on the order of LotteryEgg: the whole states come up to and including Coloured, the
// smashed ones after it. A whole state added behind Coloured would be drawn as broken and could
// not be tapped.
bool isWhole(LotteryEgg egg) { return egg <= LotteryEgg::Coloured; }
bool isColoured(LotteryEgg egg) { return egg == LotteryEgg::Coloured || egg == LotteryEgg::ColouredSmashed; }
// The kinds in use are "dan" for whole, "lie" for cracked and "po" for broken; a cracked coloured
// egg gives "image/zadan_lie_2.png".
std::string pictureOf(std::string_view kind, LotteryEgg egg) {
    return "image/zadan_" + std::string(kind) + (isColoured(egg) ? "_2.png" : "_1.png");
}

} // namespace

// Eight eggs with a prize in each, which the server draws as they are smashed. The number of them is paid for, too.
class EggActivityPanel : public ActivityPage {
public:
    explicit EggActivityPanel(Node* container) : ActivityPage(container) {
        _tabs = _root->add<TabColumn>(std::vector<std::string>{"疯狂砸蛋", "砸蛋福利"}, Size{TabWidth, 130},
                                      Callback<void(int)>{this, &EggActivityPanel::showView});
        _tabs->pos((Room.width - TabWidth) / 2, Room.height / 2 - 20);
        _stage = _root->add<Node>()->pos(StageX, 0);
        _stage->add<Sprite9>("image/duanzao_ditu.png", Size{StageWidth, Room.height});
        addHead();
        for (int egg = 1; egg <= Eggs; ++egg) addEgg(egg);
        addFoot();
        _show = _root->add<DrawShow>(Size{StageWidth, Room.height})->pos(StageX, 0);
        _list = _root->add<ListView>(Size{StageWidth, Room.height}, 112)->gap(6)->delayCreate()->pos(StageX, 0);
        _list->rows({this, [this] { return int(cfg().reward.size()); }}, {this, &EggActivityPanel::fillRebate});
        // Must stay last, as it touches the tabs, the stage, the show and the list made above.
        showView(1);
    }

protected:
    void registerAll(bool isRegister) override {
        ActivityPage::registerAll(isRegister);
        registerCmd(&EggActivityPanel::onGCLotteryDataRsp, isRegister);
        registerCmd(&EggActivityPanel::onGCLotteryDrawRsp, isRegister);
        registerCmd(&EggActivityPanel::onGCRefreshLotteryRsp, isRegister);
        registerCmd(&EggActivityPanel::onRefused, isRegister);
    }

    void draw() override {
        _left->until(double(the<OpenActivityManager>().getCloseTime(activityId())));
        _pool->show(game().lotteryshow);
        // Drawing the eggs would hide the mallet and dispose of the bursting shell in the middle
        // of the show. The answer to the smash brings the struck eggs up to date later.
        if (!_show->isPlaying()) drawEggs(true);
        drawFoot();
        markTabs();
        _list->show(activityId());
    }
    void onClaimed(int) override {
        markTabs();
        _list->refresh();
    }

private:
    const LotteryConfig& game() const { return rowOrNone<LotteryConfig>(activityId()); }
    // Before the first answer a default one stands in, so callers needn't test for null; each egg
    // then counts as plain and whole.
    const GCLotteryDataRsp& told() const {
        static const GCLotteryDataRsp none{};
        const auto* known = the<OpenActivityManager>().data<GCLotteryDataRsp>(activityId());
        return known ? *known : none;
    }
    LotteryEgg eggOf(int egg) const {
        auto found = told().lotteryMap.find(egg);
        return found == told().lotteryMap.end() ? LotteryEgg::Plain : found->second;
    }
    // The numbers of the eggs not smashed yet, in rising order. Besides smashing, the price of all
    // and the mark on the first tab depend on it.
    std::vector<int> whole() const {
        std::vector<int> eggs;
        for (int egg = 1; egg <= Eggs; ++egg)
            if (isWhole(eggOf(egg))) eggs.push_back(egg);
        return eggs;
    }

    void showView(int view) {
        _tabs->select(view);
        _stage->visible(view == 1);
        _list->visible(view == 2);
        // Leaving or choosing a view breaks off a running show. The eggs are then drawn from
        // told() again, so that no raised mallet or half-burst shell is left behind.
        if (_show->isPlaying()) _show->stop(), drawEggs(false);
    }

    void markTabs() {
        const auto& reward = cfg().reward;
        bool canClaim = false;
        // The rewards' keys are their places in the configuration, counted from 1.
        for (int key = 1; key <= int(reward.size()); ++key) canClaim |= stateOf(key) == AMState::kCanGet;
        // A free smash is only worth a mark while there is an egg left to use it on; a free
        // refresh always is.
        bool isFree = told().freeRefresh > 0 || (told().freeLottery > 0 && !whole().empty());
        _tabs->red(1, isFree);
        _tabs->red(2, canClaim);
    }

    // ---- what stands around the eggs

    void addHead() {
        _left =
            _stage->add<Countdown>(18.f, COLOR_NEW_12,
                                   CountdownOptions{.text = "#f7fafa活动倒计时：#5fe03d%s#f7fafa（奖励每日24小时刷新）",
                                                    .over = "#ff5a46活动已结束"});
        _left->anchor(.5f, .5f)->pos(0, Room.height / 2 - 18);
        _pool = _stage->add<RewardRow>(RewardRowOptions{.step = 86, .scale = .76f, .mostWidth = StageWidth - 30});
        _pool->pos(0, Room.height / 2 - 62);
    }

    void addFoot() {
        constexpr float Top = -172, Under = -211;
        auto* all = _stage->add<Button>(UIUtil::YELLOW_FLOWER, "全部砸开")->size(150, 54)->clickInterval(TapEvery);
        all->pos(190, Top)->onTap({this, &EggActivityPanel::askForAll});
        auto* fresh = _stage->add<Button>(UIUtil::BLUE, "刷新")->size(120, 50)->clickInterval(TapEvery);
        fresh->pos(44, Top)->onTap({this, &EggActivityPanel::askForFresh});
        _allPrice = _stage->add<PriceLabel>(18.f, COLOR_NEW_12, COLOR_NEW_14)->before("需要：")->pos(190, Under);
        _freshPrice = _stage->add<PriceLabel>(18.f, COLOR_NEW_12, COLOR_NEW_14)->pos(44, Under);
        // Shares its place with _freshPrice, as _free does with _onePrice. drawFoot shows exactly
        // one of each pair.
        _freshFree = _stage->add<Label>("免费刷新", 18, COLOR_NEW_10)->pos(44, Under);
        _onePrice = _stage->add<PriceLabel>(18.f, COLOR_NEW_12, COLOR_NEW_14)->before("本次砸蛋需要：");
        _onePrice->pos(-152, Top + 8);
        _free = _stage->add<RichText>("", 18, COLOR_NEW_12)->anchor(.5f, .5f)->pos(-152, Top + 8);
        // Rounds up, so 61 seconds read as 2 minutes and the last minute never reads as 0 before
        // it is over.
        auto inMinutes = [](double seconds) { return std::to_string(int(std::ceil(seconds / 60))); };
        _untilFree = _stage->add<Countdown>(
            16.f, COLOR_NEW_12,
            CountdownOptions{
                .text = "#f7fafa累计在线#5fe03d%s分#f7fafa后获得一次免费砸蛋次数", .over = "", .format = inMinutes});
        _untilFree->wrap(236)->align(Align::Centre)->anchor(.5f, .5f)->pos(-152, Under + 6);
    }

    void drawFoot() {
        int free = told().freeLottery;
        _free->set(format("#f7fafa剩余免费次数：#5fe03d%d", free))->visible(free > 0);
        _onePrice->money(RoleProp::gold, game().costMoney)->visible(free <= 0);
        _allPrice->money(RoleProp::gold, priceOfAll());
        _freshPrice->money(RoleProp::gold, game().refreshMoney)->visible(told().freeRefresh <= 0);
        _freshFree->visible(told().freeRefresh > 0);
    }

    void onGCLotteryDataRsp(const GCLotteryDataRsp& eggs) {
        if (eggs.activityId != activityId()) return;
        // The time comes in minutes and the countdown takes seconds. When it runs out the panel
        // asks the server again, which is how the newly earned free turn becomes known here.
        if (eggs.nextFreeTime > 0) _untilFree->lasts(60. * eggs.nextFreeTime, {this, [this] { ask(); }});
        else _untilFree->halt("#f7fafa已获得所有免费次数");
        arrived();
    }

    std::int64_t priceOfAll() const {
        // Free turns are taken off first: with 6 whole eggs, 2 free turns and a cost of 10 it
        // comes to 40. More free turns than eggs give 0, not a negative price.
        return game().costMoney * std::max(0, int(whole().size()) - std::max(0, told().freeLottery));
    }

    // ---- eggs

    struct Egg {
        Node* place;    // its middle
        Button* button; // the egg itself
        ItemCell* prize;
        Sprite *mallet, *top, *word;
        Ref<MoviePlayer> burst; // in place of the egg while it bursts
    };
    // Eggs count from 1 and the bounds aren't checked, so numbers from the server have to be
    // tested before they get here.
    Egg& at(int egg) { return _eggs[std::size_t(egg) - 1]; }

    // Builds the parts of one egg once; drawEgg later only switches pictures and visibility. Eggs
    // fill two rows of four around the middle: egg 6 is column 1 of row 1, which puts it at x
    // -66.5 and y -64.
    void addEgg(int egg) {
        float column = float((egg - 1) % EggsInRow), row = float((egg - 1) / EggsInRow);
        Egg& made = at(egg);
        made.place = _stage->add<Node>();
        made.place->pos((column - 1.5f) * EggStep.width, FirstRowY - row * EggStep.height);
        made.place->add<Sprite>("image/fuben_kadian.png")->pos(0, -50);
        made.button = made.place->add<Button>(pictureOf("dan", LotteryEgg::Plain))->clickInterval(TapEvery)->silent();
        made.button->name("egg" + std::to_string(egg))->onTap({this, [this, egg] { askForOne(egg); }});
        made.word = made.place->add<Sprite>("word/fengkuangzadan_za.png")->scale(.7f)->pos(0, -24);
        made.top = made.place->add<Sprite>("word/zadan_zi_jipin.png")->pos(34, 40)->scale(.8f);
        made.prize = made.place->add<ItemCell>()->setShowQualityEffect(true)->anchor(.5f, .5f)->scale(.8f);
        made.prize->pos(0, 24);
        made.mallet = made.place->add<Sprite>("image/zadan_chuizi.png")->visible(false);
    }

    // One after the other, unless they only change.
    void drawEggs(bool comeIn) {
        for (int egg = 1; egg <= Eggs; ++egg) {
            drawEgg(egg);
            if (!comeIn) continue;
            Node* place = at(egg).place;
            // An entrance still under way is stopped first, so that two sequences don't scale the
            // same node. Egg 1 starts after .05 seconds and egg 8 after .4.
            place->stopActions();
            place->scale(0)->run(sequence({delay(.05f * float(egg)), scaleTo(.2f, 1)->ease("backOut")}));
        }
    }

    // Sets every part from told(), whatever the egg looked like before. It therefore also serves
    // to undo a swing or a burst that was cut short.
    void drawEgg(int egg) {
        LotteryEgg state = eggOf(egg);
        Egg& shown = at(egg);
        bool whole = isWhole(state);
        shown.mallet->visible(false)->stopActions();
        // The field is emptied before the movie is disposed of, so it never refers to a movie that
        // is already gone.
        if (shown.burst) std::exchange(shown.burst, nullptr)->dispose();
        // crack() hides the button while the movie plays; if that is cut short, this brings it
        // back.
        shown.button->visible(true);
        shown.button->images({pictureOf(whole ? "dan" : "po", state)});
        shown.word->visible(whole);
        shown.top->visible(state == LotteryEgg::Coloured);
        auto found = told().lotteryItemMap.find(egg);
        const auto& prizes = game().lottery;
        // The server names the prize by its place in the lottery list, counted from 1. A number
        // outside the list shows no prize instead of reading past its end.
        bool hasPrize =
            !whole && found != told().lotteryItemMap.end() && found->second >= 1 && found->second <= int(prizes.size());
        shown.prize->visible(hasPrize);
        if (hasPrize) shown.prize->setReward(prizes[std::size_t(found->second) - 1].item);
    }

    // ---- smashing

    void askForOne(int egg) {
        if (!isWhole(eggOf(egg))) return the<TipsWordManager>().showWord("蛋已砸开");
        if (the<SpendingRequests>().isAwaited<CGLotteryDrawReq>()) return; // how many are free isn't known yet
        // A free turn is used at once, without a question; otherwise the price is offered first.
        if (told().freeLottery > 0) return smash({egg}, false);
        offer(game().costMoney, "你确定花费%d元宝砸一次蛋吗？", AlertNoShowTips::NO_TIP_THIS_LOGIN,
              {this, [this, egg] { smash({egg}, false); }});
    }

    void askForAll() {
        if (game().lottery.empty()) return;
        if (whole().empty()) return the<TipsWordManager>().showWord("没有可砸的蛋，请刷新");
        if (the<SpendingRequests>().isAwaited<CGLotteryDrawReq>()) return; // as for one
        // The price is fixed when the question is put, but the eggs are gathered when it is
        // answered. Smash ignores an empty list, should none be left by then.
        offer(priceOfAll(), "你确定花费%d元宝全部砸开吗？", {}, {this, [this] { smash(whole(), true); }});
    }

    void askForFresh() {
        if (told().freeRefresh > 0) return request(CGRefreshLotteryReq{activityId()});
        if (game().lottery.empty()) return;
        offer(game().refreshMoney, "你确定花费%d元宝刷新吗？", AlertNoShowTips::NO_TIP_THIS_LOGIN,
              {this, [this] { request(CGRefreshLotteryReq{activityId()}); }}, "EggActivityPanel_onReset");
    }

    // Two steps, each of which must end in YES: the check that there is enough gold, then the
    // question itself. The text is formatted at once, so question needs one %d for the price. The
    // tip and the alert type are kept as views until the player has answered and must outlive
    // that, as literals do.
    void offer(std::int64_t price, std::string_view question, std::string_view noShowTip, Callback<void()> yes,
               std::string_view alertType = Question) {
        auto onChecked = [this, text = format(question, price), noShowTip, yes, alertType](AlertMode paid) {
            if (paid != AlertMode::YES) return;
            auto onAnswer = [yes](AlertMode answer) {
                if (answer == AlertMode::YES) yes();
            };
            the<AlertManager>().showAlert(
                {.alertType = alertType, .content = text, .finishHandler = {this, onAnswer}, .noShowTip = noShowTip});
        };
        GameUtil::checkGoldEnough({.needGoldCount = price, .finishHandler = {this, onChecked}});
    }

    // The mallet comes down, the shell cracks and bursts; then the server tells what was in it.
    void smash(const std::vector<int>& eggs, bool all) {
        // A second smash during the show is dropped, which keeps the eggs and the request of the
        // first one together.
        if (eggs.empty() || _show->isPlaying()) return;
        // The lambdas hold their own copies of the list, because they run after the caller's
        // temporary is gone.
        auto lift = [this, eggs] {
            for (int egg : eggs) {
                Sprite* mallet = at(egg).mallet;
                mallet->visible(true)->pos(48, 56)->rotation(30)->run(rotateTo(Swing, -35)->ease("in"));
            }
        };
        auto hit = [this, eggs] {
            _show->sound(DrawSound::Hit);
            for (int egg : eggs) crack(egg);
        };
        // A request for all carries egg number 0 and the flag; one for a single egg carries its
        // number.
        auto ask = [this, eggs, all] { request(CGLotteryDrawReq{activityId(), all ? 0 : eggs[0], all}); };
        // The blow lands after .22 seconds and the shell has .55 more, so the request goes out
        // about .77 seconds after the tap.
        _show->play(_stage, sequence({call({this, lift}), delay(Swing), call({this, hit}), delay(Burst)}), {this, ask});
    }

    void crack(int egg) {
        constexpr std::uint32_t Plain = 0x94100037, Coloured = 0x94100038;
        Egg& struck = at(egg);
        struck.mallet->visible(false);
        struck.word->visible(false);
        // The cracked picture is set while the button is hidden, ready for the moment when the
        // movie ends and stay() shows it. It remains until the answer, or a refusal, has the egg
        // drawn again.
        struck.button->images({pictureOf("lie", eggOf(egg))})->visible(false);
        // Holding a reference is fine here: the eggs live in a fixed array in the panel and don't
        // move.
        auto stay = [&struck] { struck.burst = nullptr, struck.button->visible(true); }; // until the answer comes
        struck.burst = ZelkUtil::playMovie({.movieName = isColoured(eggOf(egg)) ? Coloured : Plain,
                                            .parent = struck.place,
                                            .y = 16,
                                            .completeFunc = {this, stay},
                                            .playEndRemove = true,
                                            .scaleX = .76f,
                                            .scaleY = .76f});
    }

    void onGCLotteryDrawRsp(const GCLotteryDrawRsp& drawn) {
        if (drawn.activityId != activityId()) return;
        bool isFirst = true;
        for (auto [egg, state] : drawn.lotteryMap) {
            // Keeps numbers outside 1 to 8 away from at().
            if (egg < 1 || egg > Eggs) continue;
            // Draws from told(), not from the state in this message, so the manager's data must
            // already hold the result when this handler runs.
            drawEgg(egg);
            // Only eggs that show a prize pop up, and just the first of them is passed true, even
            // if all eight were smashed at once.
            if (at(egg).prize->visible()) popUp(at(egg).prize, std::exchange(isFirst, false));
        }
        drawFoot();
        markTabs();
        _list->refresh();
    }

    void onGCRefreshLotteryRsp(const GCRefreshLotteryRsp& fresh) {
        if (fresh.activityId != activityId()) return;
        the<TipsWordManager>().showWord("成功刷新");
        constexpr int Later = 1;
        // A refresh of type 1 waits a second before the new eggs come in; any other is drawn
        // without delay. Drawing goes through draw(), so prices and marks change along with the
        // eggs.
        _root->run(sequence({delay(fresh.refreshType == Later ? 1 : 0), call({this, &EggActivityPanel::draw})}));
    }

    // What was struck is whole again.
    void onRefused(const GCError&) {
        // Any GCError arrives here, not just one about eggs. Drawing from told() is enough, since
        // a refused smash changed nothing there. During a show it is skipped, as it would wipe out
        // the swing.
        if (activityId() && !_show->isPlaying()) drawEggs(false);
    }

    // ---- for the number of eggs

    AMState stateOf(int key) const {
        // Taken rewards come first, because the count of smashed eggs still meets their condition.
        if (std::ranges::find(told().prize, key) != told().prize.end()) return AMState::kGot;
        return told().process >= cfg().reward[std::size_t(key) - 1].condition ? AMState::kCanGet : AMState::kDisable;
    }

    void fillRebate(ListRow& row) {
        // The row number is the reward's key as well; claim() gets the same number that stateOf
        // looks for among those taken.
        int key = row.index();
        const ActivityReward& prize = cfg().reward[std::size_t(key) - 1];
        std::string title = format("#f7fafa今日累计砸蛋#5fe03d%d次#f7fafa(%d/%d)，即可领取：", prize.condition,
                                   told().process, prize.condition);
        fillPrize(row, title, prize.prize, stateOf(key), {.size = {StageWidth, 112}})->onTake({this, [this, key] {
                                                                                                   claim(key);
                                                                                               }});
    }

    TabColumn* _tabs;
    Node* _stage;
    ListView* _list;
    DrawShow* _show;
    Countdown *_left, *_untilFree;
    RewardRow* _pool;
    PriceLabel *_onePrice, *_allPrice, *_freshPrice;
    Label* _freshFree;
    RichText* _free;
    // Holds null pointers until addEgg has run for each number, which the constructor does before
    // anything can draw.
    std::array<Egg, Eggs> _eggs{};
};
ZK_PAGE(EggActivityPanel)

} // namespace zk
