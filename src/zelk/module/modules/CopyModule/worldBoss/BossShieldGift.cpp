/*
 * Shows the gift with a button to roll and one to decline, the best roll so far and the player's
 * own. Both buttons and an automatic roll go through randomShieldNum, which stops sending once the
 * player has a number. Rolls of all players come back through one notice, which picks out the
 * player's own by name and keeps the highest. A second timer counts down the time left and closes
 * the module, and unloading removes both timers.
 */
#include "core/Language.h"
#include "core/Spending.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "loaddata/Boss.h"
#include "module/UIModule.h"
#include "module/common/GameUtilNodes.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/Boss.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

constexpr std::string_view RollTimer = "boss_shield_gift_delay_random", TimeTimer = "boss_shield_gift_update_left_time";
constexpr double RollsAfter = 5; // seconds, by itself
constexpr Size Bar{460, 150}, Time{150, 24};
constexpr Color Edge{20, 30, 38, 255};

// The gift in a boss's shield, which all who are there may roll for once. It leaves the fight free.
class BossShieldGift : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&BossShieldGift::onBossRandomShieldGiftNumNotify, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // Cleared before anything is shown, since 0 is what allows a roll and lets the first
        // number become the best.
        _myNum = _maxNum = 0;
        const auto& data = loadData.as<BossShieldGiftData>();
        createPage(data);
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        // The automatic roll is for players whose wisdom book time still lies ahead of now; the
        // others have to tap.
        if (human && double(human->getWisdomBookLastTime()) > GameUtil::getTimerS())
            the<SchedulerCaller>().addCaller(
                RollTimer, {this, [this, boss = data.bossId] { randomShieldNum(1, boss); }}, 1, RollsAfter);
    }
    void doUnLoad(const Data& loadData) override {
        // Both are removed whether or not they were started, so the unloading need not know which
        // ran.
        for (std::string_view timer : {RollTimer, TimeTimer}) the<SchedulerCaller>().removeCaller(timer);
        UIModule::doUnLoad(loadData);
    }

private:
    void createPage(const BossShieldGiftData& data) {
        // Half the bar's height is added so that its lower edge lies at 100: the centre is at 100
        // + 75 = 175.
        _root->z(5)->pos(the<Scene>().size().width / 2, 100 + Bar.height / 2)->pin(.5f, 0);
        _root->add<Sprite9>("image/zhujiemian_jipohudundi.png", Bar)->onTouch([](const TouchEvent&) { return true; });
        _root->add<ItemCell>(Reward{data.shieldGiftId, 1, 0})->anchor(.5f, .5f)->pos(-170, 12);
        _root->add<Label>(L("copy_new_bosshudunlibao"), 24.f, Palette::COLOR_Q_9)->outline(Edge)->pos(-16, 46);
        _best = _root->add<RichText>("", 18.f, Palette::COLOR_NEW_12)->wrap(200)->align(Align::Centre);
        _best->outline(Edge)->anchor(.5f, .5f)->pos(-16, 6);

        // An echo of 1 asks for a roll and leaves the bar open; 0 declines and closes it.
        auto addButton = [&](std::string_view ground, std::string_view word, int echo, float y) {
            auto* button = _root->add<Button>(ground)->size(104, 40)->pos(162, y)->face(word);
            button->onTap({this, [this, echo, boss = data.bossId] {
                               randomShieldNum(echo, boss);
                               if (!echo) closeSelf();
                           }});
            return button;
        };
        _roll =
            addButton("#common2plist/cm_but_huangse_normal.png", "word/cm_but_touzhi_normal.png", 1, 24)->name("roll");
        addButton("#common2plist/cm_but_lanse_pressed.png", "word/cm_but_fangqi_normal.png", 0, -34);
        // Lies exactly on the roll button, so the number rolled appears in its place.
        _own = _root->add<Node>()->anchor(.5f, .5f)->pos(162, 24)->name("own");
        // Needs _roll, which was set just above.
        wobble();
        if (data.leftTime > 0) countDown(data.leftTime);
    }

    void wobble() {
        std::vector<Ref<Action>> steps;
        // One swing takes 0.25 + 0.25 + 3 * 0.1 = 0.8 seconds and ends upright at 0 degrees.
        for (auto [degrees, time] : {std::pair{30.f, .25f}, {-30.f, .25f}, {15.f, .1f}, {-15.f, .1f}, {0.f, .1f}})
            steps.push_back(rotateTo(time, degrees));
        steps.push_back(delay(1));
        // With the pause a swing lasts 1.8 seconds, so five take 9; after 30 seconds of rest it
        // begins again, until the player's own roll stops it.
        _roll->run(sequence({sequence(steps)->times(5), delay(30)})->forever());
    }

    void countDown(int leftTime) {
        // The whole time is kept as the measure for the bar. The caller passes in nothing below 1,
        // so showTime can divide by it.
        _leftTime = _wholeTime = leftTime;
        _root->add<Label>(L("copy_new_daojishi1"), 16.f, Palette::COLOR_NEW_12)->outline(Edge)->pos(-96, -46);
        _root->add<Sprite9>("#common2plist/fuli_dazuo_jindudi.png", Time)->pos(16, -46);
        _bar = _root->add<ProgressBar>("#common2plist/fuli_dazuo_jindutiao.png", Size{Time.width - 8, Time.height - 8});
        _bar->anchor(.5f, .5f)->pos(16, -46);
        _time = _root->add<Label>("", 16.f)->outline(Edge)->anchor(.5f, .5f)->pos(16, -46);
        showTime();
        the<SchedulerCaller>().addCaller(TimeTimer, {this, &BossShieldGift::onSecond}, 0, 1);
    }
    void showTime() {
        _time->text(std::to_string(_leftTime));
        // Multiplied before the whole number division: 7 of 30 seconds give 700 / 30 = 23, while 7
        // / 30 would be 0.
        _bar->percent(float(100 * _leftTime / _wholeTime));
    }
    void onSecond() {
        // The last number shown is 1; at 0 the module closes.
        if (--_leftTime < 1) return closeSelf();
        showTime();
    }

    void randomShieldNum(int echo, std::uint32_t boss) {
        // A number of his own blocks further requests, so a late automatic roll is dropped, and
        // declining after a roll just closes the bar.
        if (!_myNum) request(CGBossRandomShieldGiftEchoReq{echo, boss});
    }
    void onBossRandomShieldGiftNumNotify(const GCBossRandomShieldGiftNumNotify& roll) {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        // The notice goes out for other players too, and the name is what tells his own from
        // theirs.
        if (human && roll.name == human->getRoleName()) {
            _myNum = roll.num;
            GameUtil::numToPic(_own, roll.num, NumCol::VIP);
            // The swing is stopped before the button is set upright, or it would tilt it again.
            _roll->stopActions();
            _roll->rotation(0)->face("");
        }
        // An equal roll does not replace the best: of two 80s, the first one told of keeps its
        // name on the bar.
        if (roll.num <= _maxNum) return;
        _maxNum = roll.num;
        _best->set(L("copy_new_zhichu", roll.name, roll.num));
    }

    RichText* _best = nullptr;
    Node* _own = nullptr;
    Button* _roll = nullptr;
    ProgressBar* _bar = nullptr;
    Label* _time = nullptr;
    int _myNum = 0, _maxNum = 0; // 0 before the first roll
    // The whole time starts at 1, a divisor that is valid even before countDown has set it.
    int _leftTime = 0, _wholeTime = 1;
};

} // namespace
ZK_MODULE(BossShieldGift)
ZK_SPENDS(CGBossRandomShieldGiftEchoReq, GCBossRandomShieldGiftNumNotify)
} // namespace zk
