/*
 * Counts down the hunting time that the player has left today, and shows what the day has earned
 * and whether it is doubled. The server's replies lead to refresh(), which waits until HuntManager
 * knows about the doubling, then starts the timer and draws everything. The seconds left live in
 * HuntManager: each beat reads them, shows them and writes back one less. At zero the timer stops
 * and the player is asked whether to go back to the city.
 */
#include "base/SecondsLeft.h"
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "core/Spending.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "state/copy/HuntManager.h"

#include <utility>

namespace zk {
namespace {

constexpr std::string_view Timer = "HuntCopyInfoUI_tick";
constexpr float Height = 200;

// The player's day on the hunting map: the time that he has left there, and what it has brought.
class HuntCopyInfoUI : public CopyInfoUI {
public:
    // Comes with each kill, which takes no time from him.
    void updateUI(const GCGetCopyInfoRsp&, const CopyConfig*, const WorldConfig*) override {
        // A running timer means that the panel is already filled. Without one, either the day's
        // data hadn't come yet or the time had run out, so refresh() tries again.
        if (!the<SchedulerCaller>().hasCaller(Timer)) refresh();
    }
    void dispose() override {
        if (!isDisposed()) the<SchedulerCaller>().removeCaller(Timer);
        CopyInfoUI::dispose();
    }

protected:
    void initUI() override {
        addGround(Height)->onTouch([](const TouchEvent&) { return true; });
        _time = addLine(24);
        showTime("");
        addLine(54, "今日累计收益：");
        _root->add<Button>(UIUtil::YELLOW, "掉落", 18.f)
            ->size(72, 32)
            ->pos(PanelWidth - 48, -54)
            ->onTap({this, [] { the<ModuleManager>().open("DropModule"); }});
        _earned = addLine(0, "", 18)->lineSpacing(8)->anchor(0, 1)->pos(LineX, -72);
    }
    void registerAll(bool isRegister) override {
        registerCmd(&HuntCopyInfoUI::onDay, isRegister);
        registerCmd(&HuntCopyInfoUI::onDoubled, isRegister);
        registerCmd(&HuntCopyInfoUI::onPlayer, isRegister);
    }

private:
    void onDay(const GCGuaJiDataRsp&) { refresh(); }
    void onDoubled(const GCBuyDoubleGuaJiRsp&) { refresh(); }
    void onPlayer(const GCPlayerDataUpdata& change) {
        // The player's data changes for other reasons too; those leave the earnings text as it is.
        if (change.reason == PLAY_CHARGE_NOTIFY_REASON::guaJiPrize) showEarned();
    }

    void refresh() {
        // Having no value differs from false here: no value means that the answer isn't known yet,
        // so nothing starts, while a known false leads to the button that offers doubling.
        auto isDouble = the<HuntManager>().getUseDouble();
        if (!isDouble) return;
        // The timer goes in before the first onSecond(), because that call may find no time left
        // and remove it. The other way round, a spent day would leave it running for another beat.
        the<SchedulerCaller>().addCaller(Timer, {this, &HuntCopyInfoUI::onSecond}, 0, 1);
        onSecond();
        showEarned();
        showDouble(*isDouble);
    }
    void showEarned() { _earned->set(the<HuntManager>().getRewardDes()); }
    void showTime(const std::string& text) { _time->set("剩余挂机时间：" + (Palette::COLOR_NEW_10_STR + text)); }

    void showDouble(bool isDouble) {
        // Both are made with the first known answer and share one place, so exactly one of them
        // may be visible: the picture when doubled, the button when not.
        if (!_doubled) {
            _doubled = _root->add<Sprite>("word/zhujiemian_zi_shouyifanbei.png")->pos(PanelWidth / 2, -Height + 26);
            _double = _root->add<Button>(UIUtil::YELLOW, L("copy_btn_clickDuoble"), 18.f);
            _double->size(147, 36)->pos(PanelWidth / 2, -Height + 26)->onTap({this, &HuntCopyInfoUI::offerDouble});
        }
        _doubled->visible(isDouble);
        _double->visible(!isDouble);
    }
    void offerDouble() {
        the<AlertManager>().showAlert(
            {.alertType = "hunt_use_double",
             .content = "是否花费 #bd5400" + std::to_string(DoubleGuaJiPrice) + "元宝#4e6070 开启今日双倍收益？",
             .finishHandler = {this, [this](AlertMode answer) {
                                   if (answer != AlertMode::YES) return;
                                   // The gold is counted after the answer, as it may have changed
                                   // while the alert was open. Nothing is marked as doubled here;
                                   // the reply does that through onDoubled().
                                   if (GameUtil::getGoldCount() < DoubleGuaJiPrice) GameUtil::showGoldShortage();
                                   else request(CGBuyDoubleGuaJiReq{});
                               }}});
    }

    // With 3725 seconds left the text gets 3725 / 3600 = 1 hour and 125 / 60 = 2 minutes. Below 60
    // it shows the bare seconds.
    void onSecond() {
        int left = the<HuntManager>().getToDayLeftTime();
        if (left <= 0) {
            showTime("0");
            the<SchedulerCaller>().removeCaller(Timer);
            return endDay();
        }
        // Having time again clears the mark, so that endDay() can ask anew once this time runs out
        // as well.
        _isOver = false;
        showTime(left >= 60 ? L("copy_hunt_hourMunit", left / 3600, left % 3600 / 60)
                            : std::to_string(left) + L("DealSure_miao"));
        // The two differ when something other than the last beat has set the manager's value; then
        // the count starts over from there. Otherwise it goes on from _left.
        if (_left != left) _left = left; // told anew
        the<HuntManager>().setToDayLeftTime(--_left);
    }
    // Whoever stays isn't asked again with each thing that the server tells of the copy.
    void endDay() {
        if (std::exchange(_isOver, true)) return;
        the<AlertManager>().showAlert({.alertType = "hunt_day_is_over",
                                       .content = "今日挂机时间已用完，是否返回主城？",
                                       .finishHandler = {this, [](AlertMode answer) {
                                                             if (answer == AlertMode::YES) GameUtil::toMainCity();
                                                         }}});
    }

    RichText *_time = nullptr, *_earned = nullptr;
    Sprite* _doubled = nullptr;
    Button* _double = nullptr;
    bool _isOver = false; // his time, which he knows
    SecondsLeft _left;
};

} // namespace
ZK_CLASS(HuntCopyInfoUI)
ZK_SPENDS(CGBuyDoubleGuaJiReq, GCBuyDoubleGuaJiRsp)
} // namespace zk
