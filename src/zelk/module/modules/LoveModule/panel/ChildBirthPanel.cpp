/*
 * Shows the countdown to a child's birth and lets the player shorten it by absorbing, for free or
 * for gold. showPage asks for the birth data, and the answer starts the countdown and sets up the
 * button; at zero the panel asks for the birth, and success closes the whole module. The answer to
 * an absorption plays its own movie in the nest before the resting egg returns. Timers live under
 * fixed names in the shared scheduler and must be removed when the page hides, while three flags
 * keep movies and requests from overlapping.
 */
#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "loaddata/Love.h"
#include "module/BasePage.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/LoveModule/LoveLook.h"
#include "module/util/GameUtil.h"
#include "module/util/UIUtil.h"
#include "protocol/ObjDef.h"
#include "protocol/RoleProp.h"
#include "state/people/ChildManager.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

using namespace Palette;

// The scheduler knows its callers by these names, so each must stay unique and be listed in
// removeTimers as well.
constexpr std::string_view MoveTimer = "ChildBirthPanel_eggMoveTimer", BirthTimer = "ChildBirthPanel_countdown",
                           FreeTimer = "ChildBirthPanel_countdown2", InfoTimer = "ChildBirthPanel_childBirthInfoReq";
constexpr double MoveEvery = 10, AskAgainAfter = 60;
constexpr std::uint32_t Egg = 0x94100050, Absorbed = 0x9410004F;
constexpr std::string_view NothingMore = "无法再吸收更多了", NothingToday = "今日已吸收过了";
constexpr float EggY = -112, ClockY = 232;

// Works in tenths of an hour, 360 seconds each, rounded: 5400 seconds give 15 tenths and "1.5",
// 1000 seconds give 3 and "0.3".
std::string hoursText(std::int64_t seconds) { // with one decimal
    std::int64_t tenths = std::llround(double(seconds) / 360);
    return std::to_string(tenths / 10) + "." + std::to_string(tenths % 10);
}

// The child that is on its way: how long it still takes, and how to bring it forward.
class ChildBirthPanel : public BasePage {
public:
    explicit ChildBirthPanel(Node* container) : BasePage(container), _cfg(requireRecord<ChildBirthConfig>()) {
        Node* stage = love::addStage(_root.get());
        stage->add<Label>("距离仙胎出生还有", 20, COLOR_Q_9)->pos(0, ClockY + 16);
        constexpr std::string_view Units[] = {"天", "时", "分"};
        for (int i = 0; i < 3; ++i) {
            float x = -150 + 130 * float(i);
            // Digits are anchored at their right end and the unit at its left, so a longer number
            // grows away from its unit.
            _clock[i] = stage->add<Node>()->anchor(1, .5f)->scale(1.5f)->pos(x + 38, ClockY - 30);
            stage->add<Label>(Units[i], 24, COLOR_NEW_12)->anchor(0, .5f)->pos(x + 48, ClockY - 30);
        }
        stage->add<Label>("伴侣双方共享出生时间和吸收日月精华效果", 16, COLOR_9)->pos(0, ClockY - 74);
        stage->add<Sprite>("image/xinshouyindao_faguangdi.png")->size(420, 420)->pos(0, -30);
        stage->add<Sprite>("image/xinshouyindao_dizuo.png")->size(300, 110)->pos(0, EggY - 26);
        _nest = stage->add<Node>()->pos(0, EggY);

        Node* sheet = love::addSheet(_root.get(), 0, love::Side.height, "日月精华");
        sheet->add<Sprite>("image/qingyuan_jinghua.png")->size(150, 150)->pos(0, 130);
        // Shares its place with the coin and price; showAbsorb fills one or the other, or neither.
        _free = sheet->add<Label>("", 20, COLOR_Q_3)->pos(0, 24);
        _coin = sheet->add<Sprite>(GameUtil::getPropIcon(RoleProp::gold))->size(28, 28)->pos(-26, 24);
        _price = sheet->add<Label>("", 20, COLOR_NEW_5)->anchor(0, .5f)->pos(-6, 24);
        _button = sheet->add<Button>(UIUtil::YELLOW_FLOWER, "吸收日月精华", 20)->size(190, 60)->pos(0, -26);
        _button->onTap({this, &ChildBirthPanel::onAbsorb});
        _wait = sheet->add<Label>("", 18, COLOR_Q_3)->pos(0, -78);
        _tip = sheet->add<Label>("", 18, COLOR_Q_6)->pos(0, -106);
        // Seconds taken off by one absorption. With 1800 and a total limit of 10 the text speaks
        // of 0.5 and 5.0 hours.
        std::int64_t once = _cfg.reduceTimerOnce;
        sheet
            ->add<Label>(
                L("child_birth_des", _cfg.countLimitDay, hoursText(once), hoursText(once * _cfg.countLimitTotal)), 18,
                COLOR_Q_2)
            ->wrap(330)
            ->anchor(.5f, 1)
            ->pos(0, -134);
    }

    void load(const Data& loadData) override {
        // The base class goes first because playEgg does nothing until the page counts as loaded.
        BasePage::load(loadData);
        moveEgg();
        _nest->size(180, 220)->anchor(.5f, 0)->onTap({this, &ChildBirthPanel::moveEgg});
    }
    void unload() override {
        // The tap goes before the egg, so that nothing can start a new movie in a nest being
        // cleared.
        _nest->onTap({});
        removeEgg();
        BasePage::unload();
    }
    void showPage() override {
        BasePage::showPage();
        // Forgets the waiting time of an earlier showing; the answer to the request below sets it
        // again if there is one.
        _freeAt = 0;
        the<ChildManager>().childBirthInfoReq();
        the<SchedulerCaller>().addCaller(MoveTimer, {this, &ChildBirthPanel::moveEgg}, 0, MoveEvery);
    }
    void hidePage() override {
        // Timers run only between showPage and hidePage; the egg itself stays until unload.
        BasePage::hidePage();
        removeTimers();
    }
    void dispose() override {
        // Makes a repeated call harmless to the steps below.
        if (isDisposed()) return;
        removeEgg();
        removeTimers();
        BasePage::dispose();
    }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&ChildBirthPanel::onGCChildBirthInfoRsp, isRegister);
        registerCmd(&ChildBirthPanel::onGCChildBirthAbsorbRsp, isRegister);
        registerCmd(&ChildBirthPanel::onGCChildBirthBornRsp, isRegister);
    }

private:
    // Whole seconds, so that differences with the server's times stay whole too.
    static std::int64_t now() { return std::int64_t(std::floor(GameUtil::getTimerS())); }
    static void removeTimers() {
        for (std::string_view timer : {MoveTimer, BirthTimer, FreeTimer, InfoTimer})
            the<SchedulerCaller>().removeCaller(timer);
    }

    // ---- the time until its birth

    void onGCChildBirthInfoRsp(const GCChildBirthInfoRsp&) {
        // An answer may come after the page has gone from the screen; going on would start timers
        // that hidePage has already removed.
        if (!_root->isRunning()) return;
        if (the<ChildManager>().checkChildBorn()) return finish(); // the spouse was there first
        // Fresh data allows one more request for the birth.
        _hasAsked = false;
        the<SchedulerCaller>().addCaller(BirthTimer, {this, &ChildBirthPanel::showTime}, 0, 1);
        // Shown at once, without waiting for the timer's first tick.
        showTime();
        showAbsorb();
    }

    void showTime() {
        const ChildBirthInfo& birth = the<ChildManager>().getChildBirthDataInfo();
        // Held between 0 and 999 days, so a past birth shows zeros and the days never need more
        // than three digits.
        auto left = std::int64_t(std::clamp(double(birth.birthTimer) - double(now()), 0., 999. * 86400));
        // Days, hours and minutes, with the seconds dropped: 93784 seconds give 1, 2 and 3.
        std::int64_t parts[] = {left / 86400, left / 3600 % 24, left % 3600 / 60};
        for (int i = 0; i < 3; ++i) GameUtil::numToPic(_clock[i], parts[i], NumCol::PUTONGGONGJI, -3);
        if (left > 0) return;
        the<SchedulerCaller>().removeCaller(BirthTimer);
        // Asks for the birth once per set of data, as the exchange sets the flag while testing it.
        // A birthTimer of 0 asks for nothing.
        if (birth.birthTimer > 0 && !std::exchange(_hasAsked, true)) the<ChildManager>().childBirthBornReq();
    }

    void onGCChildBirthBornRsp(const GCChildBirthBornRsp& answer) {
        // Any other result leaves the panel as it is.
        if (answer.result == ChildManager::SUCCESS) finish();
    }
    void finish() {
        // Removes the movie first, then closes the module that holds this page, not just the page.
        removeEgg();
        the<ModuleManager>().close(LoveData::key);
    }

    // ---- absorbing

    void showAbsorb() {
        auto& children = the<ChildManager>();
        const ChildBirthInfo& birth = children.getChildBirthDataInfo();
        // The wait is worked out anew below, so an old countdown mustn't run on beside it.
        the<SchedulerCaller>().removeCaller(FreeTimer);
        _wait->text("");
        // A free turn exists while today's limit isn't reached and free ones are left; it can be
        // used after enough time online. With freeOnline 3600 and onlineTime 3000 it is still
        // locked, and _freeAt becomes now plus 600.
        bool isOver = children.checkTodayAbsorted(), hasFree = !isOver && birth.freeNum < _cfg.freeLimitDay;
        bool isFree = hasFree && birth.onlineTime >= _cfg.freeOnline;
        if (hasFree && !isFree) {
            _freeAt = now() + _cfg.freeOnline - birth.onlineTime;
            the<SchedulerCaller>().addCaller(FreeTimer, {this, &ChildBirthPanel::showWait}, 0, 1);
            showWait();
        }
        // Paying is possible while a free turn is still waited for, up to the daily count.
        bool isPaid = !isOver && !isFree && birth.totayAbsorbNum < _cfg.countLimitDay;
        _free->text(isFree ? "本次免费" : "");
        _coin->visible(isPaid);
        _price->text(isPaid ? std::to_string(_cfg.consume) : "");
        _button->grey(!isFree && !isPaid, true)->touchable(isFree || isPaid);
        // The total limit is named before the daily one, since waiting for tomorrow wouldn't help
        // then.
        _tip->text(children.checkTotalAbsorted() ? NothingMore : isOver ? NothingToday : "");
        UIUtil::updateObjRedWid(_button, isFree);
    }

    void showWait() {
        std::int64_t left = _freeAt - now();
        // Minutes are rounded up, so the text doesn't promise the turn too early: 3700 seconds
        // read as 1 hour and 2 minutes.
        if (left > 0)
            return void(_wait->text("(" + std::to_string(left / 3600) + "时" + std::to_string((left % 3600 + 59) / 60) +
                                    "分后免费)"));
        auto ask = [] { the<ChildManager>().childBirthInfoReq(); };
        // The wait is over by the local clock, but the server decides: its answer runs showAbsorb
        // again. A second request is scheduled after AskAgainAfter in case the first doesn't
        // settle it.
        the<SchedulerCaller>().removeCaller(FreeTimer);
        the<SchedulerCaller>().addCaller(InfoTimer, {this, ask}, 1, AskAgainAfter);
        ask();
    }

    void onAbsorb() {
        auto& children = the<ChildManager>();
        // Tests the limits in the same order as the hint under the button.
        if (children.checkTotalAbsorted()) return the<TipsWordManager>().showWord(NothingMore);
        if (children.checkTodayAbsorted()) return the<TipsWordManager>().showWord(NothingToday);
        // The free turn is taken without asking. While its time hasn't come, the tap leads to the
        // paid way, where the request is sent only after a YES.
        if (children.getChildBirthDataInfo().freeNum < _cfg.freeLimitDay && _freeAt <= now())
            return children.childBirthAbsorbReq(ChildAbsorb::Free);
        the<AlertManager>().showAlert({.alertType = "childBirthPanelSpeed",
                                       .content = "确定花费" + std::to_string(_cfg.consume) + "元宝吸收日月精华？",
                                       .finishHandler = {this, [](AlertMode answer) {
                                                             if (answer == AlertMode::YES)
                                                                 the<ChildManager>().childBirthAbsorbReq(
                                                                     ChildAbsorb::Gold);
                                                         }}});
    }

    void onGCChildBirthAbsorbRsp(const GCChildBirthAbsorbRsp&) {
        the<TipsWordManager>().showWord("吸收成功,仙胎出生时间-" + hoursText(_cfg.reduceTimerOnce) + "小时");
        // The flag has to fall before playEgg, which returns at once while an absorption is
        // playing.
        auto idle = [this] {
            _isAbsorbing = false;
            playEgg(false);
        };
        // Must come before the flag is set, because removeEgg clears it.
        removeEgg();
        _isAbsorbing = true;
        _egg = ZelkUtil::playMovie({.movieName = Absorbed, .parent = _nest, .x = 90, .completeFunc = {this, idle}});
    }

    // ---- the egg, which moves now and then

    void moveEgg() {
        // The timer and taps both come here; a movement under way is left to finish.
        if (!_isMoving) playEgg(true);
    }
    void playEgg(bool moves) {
        // The absorbing movie isn't cut short, and nothing is played outside load and unload.
        if (_isAbsorbing || !isLoaded()) return;
        removeEgg();
        // Set after removeEgg, which resets it.
        _isMoving = moves;
        // A moving egg plays once and then calls back to return to rest; the resting one has no
        // such call.
        _egg = ZelkUtil::playMovie(
            {.movieName = Egg,
             .parent = _nest,
             .x = 90,
             .action = moves ? int(ObjAction::RUN) : 0,
             .loopTime = moves ? 1 : -1,
             .completeFunc = moves ? Callback<void()>{this, [this] { playEgg(false); }} : Callback<void()>(),
             .scaleX = 1.4f,
             .scaleY = 1.4f});
    }
    void removeEgg() {
        // The flags describe the movie being removed. A leftover _isMoving would block all later
        // movements, a leftover _isAbsorbing every egg.
        _isMoving = _isAbsorbing = false;
        // This can run from the movie's own completion call; the local Ref holds the movie until
        // dispose is through.
        if (Ref<MoviePlayer> egg = std::exchange(_egg, {})) egg->dispose();
    }

    const ChildBirthConfig& _cfg;
    Ref<MoviePlayer> _egg;
    Node *_clock[3], *_nest;
    Label *_free, *_price, *_wait, *_tip;
    Sprite* _coin;
    Button* _button;
    std::int64_t _freeAt = 0; // when he may absorb for free
    // _hasAsked belongs to the countdown, the other two to the movie in _egg.
    bool _isMoving = false, _isAbsorbing = false, _hasAsked = false;
};

} // namespace
ZK_PAGE(ChildBirthPanel)
} // namespace zk
