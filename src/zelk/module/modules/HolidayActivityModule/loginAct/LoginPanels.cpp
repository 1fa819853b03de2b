/*
 * Shows the prizes of an activity day and lets the player claim them, by logging in or by
 * recharging. Two pages share a base class that picks the prize of a day and runs the button for
 * the login prize with its second helping. The pages build their nodes once; draw() then reads the
 * last answer from OpenActivityManager, which is null until one is known, and sets texts, prizes
 * and button states from it. A claim goes out with a number that tells the server which prize is
 * meant.
 */
#include "base/Format.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/activity/HeadedPage.h"
#include "module/common/activity/PrizeAgain.h"
#include "module/common/activity/PrizeButton.h"
#include "module/common/item/RewardRow.h"
#include "module/util/Palette.h"
#include "state/activity/OpenActivityManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr std::string_view Board = "image/duanzao_ditu.png";
constexpr PrizeLook Take{.text = "领取奖励", .size = {170, 58}};
constexpr PrizeLook OfToday{.text = Take.text, .size = Take.size, .isAlive = true}; // who can't take it is told how
enum Key { Today = 1, Again, InRow };                                               // by which the prizes are claimed

} // namespace

// Each day of the activity has a prize, for logging in on it or for recharging.
class DayPrizePage : public HeadedPage {
public:
    explicit DayPrizePage(Node* container) : HeadedPage(container) { _head->timeText("活动倒计时：%s(每天24点刷新)"); }

protected:
    // A day past the last one has its prize, too.
    const ActivityReward& rewardOf(int day) const {
        // It is static because the method returns a reference, which has to stay valid after the
        // call.
        static const ActivityReward none{};
        const auto& days = cfg().reward;
        // Days count from 1 and are held within the table: with 7 entries, day 0 takes the first
        // and day 9 the seventh. An empty table must be caught before, as clamp needs an upper
        // bound that is not below the lower.
        return days.empty() ? none : days[std::size_t(std::clamp(day, 1, int(days.size()))) - 1];
    }

    // The prize for logging in, and then the same once more for whoever recharges.
    void showToday(PrizeButton* button, const GCLoginActivityDataRsp* known) {
        AMState today = known ? known->todayPrize : AMState::kDisable,
                again = known ? known->extraPrize : AMState::kDisable;
        bool isSecond = today == AMState::kGot;
        // Once the first prize is taken, the button looks ready for the second even when that is
        // not earned yet, so that a tap can tell how to earn it. It shows kGot when both are
        // taken.
        button->state(isSecond && again != AMState::kGot ? AMState::kCanGet : today);
        button->button()->text(isSecond ? "再领一次" : Take.text);
        // What can really be claimed, which may differ from what the button shows: with today kGot
        // and again kDisable the button says kCanGet, but canTake is false. The red mark and the
        // tap go by this value.
        bool canTake = today == AMState::kCanGet || (isSecond && again == AMState::kCanGet);
        UIUtil::updateObjRedWid(button->button(), canTake);
        button->onTake({this, [this, isSecond, canTake] {
                            if (canTake) claim(isSecond ? Again : Today);
                            else offerPrizeAgain(activityId(), "LoginActPanel_onGetToday");
                        }});
    }
};

// Logging in during a holiday: beside the prize of the day there is one for several days in a row.
class LoginActPanel : public DayPrizePage {
public:
    explicit LoginActPanel(Node* container) : DayPrizePage(container) {
        _today = addHalf(-1, "今日登录奖励", OfToday);
        _inRow = addHalf(1, "连续登录奖励", Take);
    }

protected:
    // One list serves for registering and for unregistering, so the two cannot drift apart.
    void registerAll(bool isRegister) override {
        DayPrizePage::registerAll(isRegister);
        drawOn<GCLoginActivityDataRsp>(isRegister);
    }

    void draw() override {
        DayPrizePage::draw();
        // Null stands for no answer yet: the page then shows day 1, no days in a row and disabled
        // buttons.
        const auto* known = the<OpenActivityManager>().data<GCLoginActivityDataRsp>(activityId());
        _today.text->set("#f7fafa每天登录即可领取\n今日充值可#5fe03d再领一次");
        _today.prizes->show(rewardOf(known ? known->activityDay : 1).prize);
        showToday(_today.button, known);
        _inRow.text->set(format("#f7fafa已连续登陆：#5fe03d%d天", known ? known->loginDays : 0));
        _inRow.prizes->show(cfg().otherParam.prize);
        _inRow.button->state(known ? known->continuePrize : AMState::kDisable);
        _inRow.button->onTake({this, [this] { claim(InRow); }});
    }

private:
    struct Half {
        RichText* text;
        RewardRow* prizes;
        PrizeButton* button;
    };
    // Builds one of the two boards; side is -1 for the left and 1 for the right. If Below were 800
    // wide, a board would be 396 wide and its centre 202 from the middle, which leaves 4 on either
    // side of it, the Gap of 8. Places on the board are counted from its corner, so x is its
    // middle.
    Half addHalf(float side, std::string_view title, const PrizeLook& look) {
        constexpr float Gap = 8;
        Size size{(Below.width - Gap) / 2, Below.height};
        auto* half = _root->add<Sprite9>(Board, size)->pos(side * (size.width + Gap) / 2, BelowY);
        float x = size.width / 2;
        half->add<Label>(title, 24, COLOR_Q_9)->pos(x, size.height - 36);
        auto* text = half->add<RichText>("", 18, COLOR_NEW_12)->align(Align::Centre)->anchor(.5f, .5f);
        text->pos(x, size.height - 90);
        auto* prizes = half->add<RewardRow>(RewardRowOptions{.mostWidth = size.width - 40})->pos(x, size.height / 2);
        return {text, prizes, half->add<PrizeButton>(look)->pos(x, 66)};
    }

    Half _today, _inRow;
};
ZK_PAGE(LoginActPanel)

// On merged servers the prize of the day stands alone. It is for logging in, or for the gold recharged on that day.
class CombineLoginActPanel : public DayPrizePage {
public:
    explicit CombineLoginActPanel(Node* container) : DayPrizePage(container) {
        auto* board = _root->add<Sprite9>(Board, Below)->pos(0, BelowY);
        _title = board->add<Label>("", 24, COLOR_Q_9)->pos(Below.width / 2, Below.height - 40);
        _text = board->add<RichText>("", 18, COLOR_NEW_12)->anchor(.5f, .5f)->pos(Below.width / 2, Below.height - 84);
        _prizes = board->add<RewardRow>(RewardRowOptions{.mostWidth = Below.width - 60});
        _prizes->pos(Below.width / 2, Below.height / 2 + 6);
        _button = board->add<PrizeButton>(OfToday)->pos(Below.width / 2, 74);
    }

protected:
    void registerAll(bool isRegister) override {
        DayPrizePage::registerAll(isRegister);
        drawOn<GCLoginActivityDataRsp, GCMServerChargeRsp>(isRegister);
    }

    void draw() override {
        DayPrizePage::draw();
        // The activity type decides which answer is read, so both kinds of login activity must be
        // named here; any other type is taken as recharging.
        bool isLogin = cfg().activityType == OpenActivityManager::kCombineLoginAct ||
                       cfg().activityType == OpenActivityManager::kLoginAct;
        if (isLogin) showLogin(the<OpenActivityManager>().data<GCLoginActivityDataRsp>(activityId()));
        else showRecharge(the<OpenActivityManager>().data<GCMServerChargeRsp>(activityId()));
    }

private:
    // The title is held from below only, while rewardOf holds the day at both ends. Day 9 of 7 is
    // thus titled as day 9 and shows the seventh prize.
    void showDay(int day, std::string_view text) {
        _title->text(format("第%d天奖励", std::max(1, day)));
        _text->set(text);
        _prizes->show(rewardOf(day).prize);
    }

    void showLogin(const GCLoginActivityDataRsp* known) {
        showDay(known ? known->activityDay : 1, "#f7fafa登录即可领取，今日充值任意金额#5fe03d再领一次");
        // Empties the progress text, which showRecharge writes on this same button.
        _button->progress("", {});
        showToday(_button, known);
    }

    void showRecharge(const GCMServerChargeRsp* known) {
        // The day is held within the table here already, because it is also the number that is
        // claimed: day 9 of 7 shows and claims 7. The inner max keeps the upper bound at 1 when
        // the table is empty.
        int day = std::clamp(known ? known->activityDay : 1, 1, std::max(1, int(cfg().reward.size())));
        std::int64_t process = known ? known->process : 0, needs = rewardOf(day).rechargeGold;
        bool got = known && std::ranges::find(known->prize, day) != known->prize.end();
        showDay(day, format("#f7fafa今日充值#f7b71e%d元宝#f7fafa即可领取", needs));
        _button->button()->text(Take.text);
        _button->progress(format("(%d/%d)", process, needs), process >= needs ? COLOR_NEW_10 : COLOR_NEW_14);
        // A prize already taken comes first, whatever the progress. With 300 of 500 the button is
        // disabled, with 500 it can be taken; without an answer it stays disabled even if nothing
        // is needed.
        _button->state(got ? AMState::kGot : known && process >= needs ? AMState::kCanGet : AMState::kDisable);
        // The day itself is the key here, not one of the Key values.
        _button->onTake({this, [this, day] { claim(day); }});
    }

    Label* _title;
    RichText* _text;
    RewardRow* _prizes;
    PrizeButton* _button;
};
ZK_PAGE(CombineLoginActPanel)

} // namespace zk
