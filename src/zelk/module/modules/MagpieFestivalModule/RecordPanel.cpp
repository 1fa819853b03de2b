/*
 * Draws the recharge page: a bridge of birds that grows with the days, a man who walks along it,
 * prizes below his stops, and a bar for today's recharge. The constructor lays out the lasting
 * nodes, and draw() fills them from the manager's record. The number of bird nodes doubles as the
 * memory of how many days were drawn last, which decides what gets animated. The look of the
 * button in draw() and its action in onClickRecord() rest on the same conditions, so they must be
 * changed together.
 */
#include "base/Format.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/common/Countdown.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/activity/ActivityPage.h"
#include "module/common/activity/DrawShow.h"
#include "module/common/activity/MilestoneBar.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/MagpieFestivalManager.h"
#include "state/activity/OpenActivityManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Color Edge{20, 30, 38, 255};
constexpr int WholeBridge = 30;

// Where he stands after so many days.
struct Step {
    int day;
    Point place;
};
// Days must rise from entry to entry, and the last must not be below WholeBridge: birdPos() uses
// the first entry at or after its day without checking that there is one.
constexpr Step Way[] = {{1, {-348, -16}}, {3, {-318, 0}},   {6, {-279, 20}},  {9, {-239, 35}},
                        {12, {-186, 55}}, {15, {-143, 62}}, {17, {-108, 72}}, {19, {-67, 74}},
                        {21, {-8, 86}},   {24, {45, 92}},   {27, {77, 94}},   {30, {100, 94}}};
constexpr Point HerPlace{176, 94};
constexpr float Tall = .44f;
constexpr float Feet = 8; // the birds lie so far below

// He stands at the last step reached and not between two: 7 days give the place of day 6, and 0
// days that of day 1.
Point manPos(int days) {
    Point place = Way[0].place;
    for (const Step& step : Way)
        if (days >= step.day) place = step.place;
    return place;
}

// Birds are spread evenly between the steps. Day 4 lies a third of the way from day 3 at (-318, 0)
// to day 6 at (-279, 20), which is about (-305, 6.7); as an even day it drops by 8 and 14 more, to
// a y of about -15.3. Odd days form the upper row.
Point birdPos(int day) {
    const Step* to = std::ranges::find_if(Way, [day](const Step& step) { return step.day >= day; });
    Point place = to->place;
    if (to != Way && to->day > day) {
        const Step& from = to[-1];
        float share = float(day - from.day) / float(to->day - from.day);
        place = from.place + (to->place - from.place) * share;
    }
    return {place.x, place.y - Feet - (day % 2 ? 0.f : 14.f)};
}

} // namespace

// The magpies' bridge: a bird comes for each day on which the player recharges, and he goes a bit further to her. What
// he has recharged today brings prizes of its own.
class RecordPanel : public ActivityPage {
public:
    explicit RecordPanel(Node* container) : ActivityPage(container) {
        _root->add<Sprite>("image/queqiao_yekong.png");
        _root->add<Label>("七夕累充，鹊桥相会", 26, COLOR_Q_9)->outline(Edge)->pos(-270, 204);
        _left = _root->add<Countdown>(18.f, COLOR_NEW_12, CountdownOptions{.text = "活动倒计时:%s"});
        // This text stands until the first draw() sets the closing time.
        _left->halt("活动已结束")->outline(Edge)->anchor(1, .5f)->pos(408, 58);
        _birds = _root->add<Node>();
        _man = _root->add<Node>()->pos(Way[0].place);
        _woman = _root->add<Node>()->pos(HerPlace);
        _prizes = _root->add<Node>();
        addToday();
        _button = _root->add<Button>(UIUtil::GREEN, "前往充值")->size(140, 60)->clickInterval(1000);
        _button->pos(-90, -200)->onTap({this, &RecordPanel::onClickRecord});
        _text = _root->add<RichText>("", 18, COLOR_NEW_12)->outline(Edge)->anchor(0, .5f)->pos(-6, -200);
    }
    void dispose() override {
        _figures[0].dispose(), _figures[1].dispose();
        ActivityPage::dispose();
    }

protected:
    void registerAll(bool isRegister) override {
        ActivityPage::registerAll(isRegister);
        drawOn<GCValentineChargeRsp, GCValentinePrizeRsp, GCValentineOtherRsp>(isRegister);
    }
    // The comma sends the request in any case; the result tells merely whether there is an
    // activity id.
    bool ask() override { return request(CGValentineChargeReq{}), activityId() != 0; }

    void draw() override {
        auto& festival = the<MagpieFestivalManager>();
        const GCValentineChargeRsp& record = festival.record();
        _left->until(double(the<OpenActivityManager>().getCloseTime(activityId())));
        // The figures are made on the first draw and kept, so later draws don't start them anew.
        if (!_figures[0].model) {
            constexpr std::uint32_t Him = 0x10310002, Her = 0x10320005;
            _figures[0] = GameUtil::createSpineOrMovie(_man, {.movieName = Him, .scale = Tall, .direction = 2});
            _figures[1] = GameUtil::createSpineOrMovie(_woman, {.movieName = Her, .scale = Tall, .direction = 2});
        }
        // The clamp keeps birdPos() within its table when the record counts more than 30 days.
        drawBridge(std::clamp(record.chargeDay, 0, WholeBridge));
        drawPrizes();
        drawToday(record);
        bool canTake = festival.firstDayPrize() || festival.firstPrizeOfToday(), isRecorded = record.todayCharge >= 1;
        // With a prize to take the button is active and says so; with none it turns grey if
        // something was recharged today, and otherwise leads to recharging.
        _button->text(!canTake && !isRecorded ? "前往充值" : "领取奖励")->grey(!canTake && isRecorded, true);
        UIUtil::updateObjRedWid(_button, canTake);
        // The last text needs both the full 30 days and as many prizes taken as there are rewards.
        bool isWhole = record.chargeDay >= WholeBridge && int(record.prize.size()) >= int(cfg().reward.size());
        _text->set(L(isWhole      ? "magpiefestival_get_record_rewardStr"
                     : isRecorded ? "magpiefestival_recordStr"
                                  : "magpiefestival_not_recordStr",
                     record.chargeDay, record.todayCharge));
    }

private:
    // New birds fly in, and he follows them.
    void drawBridge(int days) {
        constexpr float Flight = .5f;
        // If the count has fallen, the surplus birds go from the end, so child number n remains
        // the bird of day n.
        for (int day = int(_birds->children().size()); day > days; --day) _birds->children().back()->remove();
        int before = int(_birds->children().size());
        for (int day = before + 1; day <= days; ++day) {
            auto* bird = _birds->add<Sprite>("image/queqiao_xique.png")->scale(.72f)->pos(birdPos(day));
            // Where no bird was there before, as on the first draw, they appear in place at once.
            // Otherwise they set off in turn: going from 5 days to 7, bird 6 starts after .12 and
            // bird 7 after .24. The shift and the flight must cancel out for a bird to end on its
            // place.
            if (!before) continue;
            bird->move(160, 150)->run(
                sequence({delay(.12f * float(day - before)), moveBy(Flight, {-160, -150})->ease("out")}));
        }
        Point to = manPos(days);
        // A walk still under way is stopped first, or it would go on moving him alongside the new
        // one or after he has been placed.
        _man->stopActions();
        if (before && _man->pos() != to) _man->run(moveTo(1, to));
        else _man->pos(to);
    }

    void drawPrizes() {
        constexpr float Under = 66;
        const auto& got = the<MagpieFestivalManager>().record().prize;
        _prizes->removeChildren();
        int key = 0;
        for (const ActivityReward& reward : cfg().reward) {
            Point at = manPos(reward.days);
            // Counted before the skip, so a reward without items still uses up its number and the
            // later keys keep matching those in the record.
            ++key;
            if (reward.prize.empty()) continue;
            _prizes->add<ItemCell>(reward.prize[0])
                ->setShowQualityEffect(true)
                ->setColourGray(std::ranges::find(got, key) != got.end())
                ->anchor(.5f, .5f)
                ->scale(.6f)
                ->pos(at.x, at.y - Under);
            _prizes->add<Label>(the<MagpieFestivalManager>().getPrizeLabelShowCfg(key), 18, COLOR_NEW_10)
                ->outline(Edge)
                ->pos(at.x, at.y - Under - 34);
        }
    }

    // ---- what was recharged today

    void addToday() {
        constexpr float Length = 500, X = 26, Y = -132;
        _root->add<Label>("今日奖励:", 18, COLOR_NEW_12)->outline(Edge)->pos(-278, Y);
        _today = _root->add<MilestoneBar>(Length)->pos(X, Y);
        for (int place : {2, 3}) {
            auto* day = _root->add<Button>(UIUtil::SMALL_BLUE, "+1天", 16)->size(52, 30);
            // The bar is taken in thirds: places 2 and 3 give an x of about 171 and 338, a little
            // to the right of the second and third notch.
            day->pos(X + Length * (float(place) / 3 - .5f) + 62, Y + 52)
                ->onTap({this, [] { the<TipsWordManager>().showWord("获得后自动使用，七夕累充天数增加1天"); }});
        }
    }

    void drawToday(const GCValentineChargeRsp& record) {
        std::vector<Milestone> way;
        std::int64_t reached = 0; // the bar ends at a notch
        for (const ActivityConfig::ExtraPrize& extra : cfg().extraPrize) {
            // The key is the position counted from 1, as the record of taken prizes has it.
            int key = int(way.size()) + 1;
            bool got = std::ranges::find(record.otherPrize, key) != record.otherPrize.end();
            way.push_back({extra.prizeCond, extra.prize.empty() ? Prize() : extra.prize[0], got,
                           format("累充%d元", extra.prizeCond)});
            // The last condition met wins, so the conditions are expected to rise. With 10, 50 and
            // 100, a recharge of 60 fills the bar to 50.
            if (record.todayCharge >= extra.prizeCond) reached = extra.prizeCond;
        }
        _today->show(way, reached);
    }

    void onClickRecord() {
        auto& festival = the<MagpieFestivalManager>();
        if (!festival.getRecordActId()) return the<TipsWordManager>().showWord("活动已结束");
        // One tap takes one prize, those for days before those of today; a key of 0 means there is
        // none.
        if (int key = festival.firstDayPrize()) return request(CGValentinePrizeReq{activityId(), key});
        if (int key = festival.firstPrizeOfToday()) return request(CGValentineOtherReq{key});
        // This is the state in which draw() shows the button grey.
        if (festival.record().todayCharge >= 1) return;
        the<ModuleManager>().openOrTell("Vip");
        the<ModuleManager>().close("MagpieFestival");
    }

    Countdown* _left;
    Node *_birds, *_man, *_woman, *_prizes;
    MilestoneBar* _today;
    Button* _button;
    RichText* _text;
    GameUtil::ModelPlayers _figures[2];
};
ZK_PAGE(RecordPanel)

} // namespace zk
