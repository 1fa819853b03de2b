/*
 * Shows a copy fought in waves, with a time bar at the top of the screen. updateUI() takes the
 * wave, its time and the monster count from the server; a new wave restarts the countdown, and so
 * does a kill that brings a time. The countdown stores its end in _ends, and a timer draws what is
 * left ten times a second. Picked up items are asked for separately and, together with the wave,
 * decide the rewards shown. The bar hangs on the main layer and not on the panel, so dispose()
 * removes it by hand.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/LayerManager.h"
#include "module/common/fight/HPBars.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/CopyModule/ui/FoldingRewards.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/ObjType.h"
#include "protocol/World.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyUtil.h"
#include "state/world/HangupManager.h"
#include "state/world/WorldCfgManager.h"
#include "state/world/WorldManager.h"

#include <array>
#include <cmath>
#include <memory>

namespace zk {
namespace {

constexpr std::string_view TimeTimer = "MatrixCopyUI:updateNextWaveTime", PickTimer = "MatrixCopyUI:onPickItemRsp";
constexpr double TimeStep = .1, PickDelay = .3, UsualTime = 20;
constexpr float BarWidth = 442, Above = 170, GroundHeight = 112;
constexpr Size Bar{BarWidth, 18};

// The time that is left, at the top of the screen. It jumps up with every kill, and settles.
class TimeBar : public NodeOf<TimeBar> {
public:
    TimeBar() {
        add<Sprite>("image/daojishi_di.png");
        _glow = add<Sprite>("image/daojishi_faguang.png")->visible(false);
        _glow->run(sequence({fadeIn(.4f), fadeOut(.4f)})->forever());
        for (Colour& colour : _colours) {
            colour.bar = add<UIHPBar>(colour.picture, colour.picture, Bar);
            colour.bar->setBar2Opacity(150)->setPercent(colour.from);
        }
        _text = add<Label>("", 18.f, Palette::COLOR_NEW_12)->outline({20, 30, 38, 255})->anchor(.5f, .5f);
        // Starts full, which also gives _end a value before the first light needs it.
        setTime(UsualTime, UsualTime);
    }

    // With 9 of 20 seconds left, percent is 45, the first colour shows and _end is 442 * 0.45 -
    // 221 = -22.1, counted from the bar's middle. max(1, most) keeps the division from meeting 0.
    // Exactly 80 still belongs to the middle colour.
    void setTime(double seconds, double most) {
        float percent = float(std::clamp(100 * seconds / std::max(1., most), 0., 100.));
        _end = BarWidth * percent / 100 - BarWidth / 2;
        std::size_t shown = percent > 80 ? 2 : percent > 50 ? 1 : 0;
        for (std::size_t i = 0; i < _colours.size(); ++i) _colours[i].bar->visible(i == shown);
        _glow->visible(percent < 30);
        setPercentEx(_colours[shown], percent);
        // Rounded up, so that 0 appears only when the time is over: 0.1 still shows as 1.
        _text->text(std::to_string(int(std::ceil(seconds))) + L("matrix_copy_miao"));
    }

    // The time that a kill has brought flies from where the monster stood to the bar's end.
    void showLight(Point from) {
        struct Flight {
            float passed = 0; // seconds that it hasn't used yet
            int bend = 30;
        };
        auto* light = add<Sprite>("image/shiqu.png")->name("light")->anchor(.5f, .758f)->pos(from);
        // The lambda can't change its own captures, so passed and bend sit behind a pointer and
        // last from frame to frame.
        light->onFrame({light, [this, light, flight = std::make_shared<Flight>()](float dt) {
                            auto& [passed, bend] = *flight;
                            // Steps of 0.02 seconds make the path independent of the frame rate: a
                            // frame of 0.05 takes two steps and keeps 0.01 for the next.
                            for (passed += dt; passed >= .02f; passed -= .02f) {
                                // The goal is read at each step, because _end moves while the
                                // light flies.
                                Point at = light->pos(), to{_end, 0};
                                // A step covers 10, so a light nearer than that has arrived;
                                // another step could carry it past the end.
                                if (distance(at, to) < 10) {
                                    pulse();
                                    return light->remove();
                                }
                                double angle = ObjDirection::calculateAngle(at.x, at.y, to.x, to.y);
                                // The first step turns 29 degrees aside and each later one a
                                // degree less, so the light flies in an arc. After 29 steps, about
                                // 0.6 seconds, it heads straight for the end.
                                if (--bend > 0) angle += to.x >= at.x ? bend : -bend;
                                light->pos(ObjDirection::calculatePointtWithAngle(at, angle, 10));
                                light->rotation(float(90 - angle));
                            }
                        }});
    }

private:
    struct Colour {
        std::string_view picture;
        // Top of the colour's range in percent. It matches the limits in setTime(), and the two
        // must change together.
        float from;
        Ref<UIHPBar> bar{};
        double bounced = -1; // when
    };

    // Makes the bar jump when time is gained. If it stands at 60 in the middle colour and 70 comes
    // in, then 70 < 75 and 60 < 70, so it goes to 75 and settles at 70 after 0.3 seconds. Ordinary
    // updates wait for half a second, or the next one would cut the jump short. Within 5 of the
    // range's top there is no jump, as it would leave the range.
    void setPercentEx(Colour& colour, float percent) {
        double now = the<Clock>().running();
        if (percent < colour.from - 5 && colour.bar->getPercentage() < percent) {
            colour.bounced = now;
            colour.bar->setPercent(percent + 5);
            run(sequence({delay(.3f), call({this, [bar = colour.bar, percent] { bar->setPercent(percent); }})}));
        } else if (now - colour.bounced >= .5) {
            colour.bar->setPercent(percent);
            colour.bar->setBar2Percentage(percent);
        }
    }
    void pulse() {
        constexpr int Tag = 1;
        // Lights may arrive close together; the tag lets a new pulse end the running one, so that
        // two don't scale the bar at once.
        stopAction(Tag);
        auto beat = sequence({scaleTo(.05f, 1.05f), scaleTo(.05f, 1)})->times(3);
        beat->tag(Tag);
        run(beat);
    }

    std::array<Colour, 3> _colours{
        {{"image/daojishi_hong.png", 50}, {"image/daojishi_huang.png", 80}, {"image/daojishi_lv.png", 100}}};
    Sprite* _glow = nullptr;
    Label* _text = nullptr;
    float _end = 0; // of the bar, to which lights fly
};

// Waves against the clock, which every kill sets anew.
class MatrixCopyUI : public CopyInfoUI {
public:
    void updateUI(const GCGetCopyInfoRsp& state, const CopyConfig* copy, const WorldConfig* scene) override {
        _copyCfg = copy;
        // The server's time counts only with a new wave, so an update within a wave, for example
        // about the monster count, leaves the clock alone. _wave must be set before
        // updateRewardItems(), which reads it.
        if (state.wave != _wave) {
            _wave = state.wave;
            updateRewardItems();
            _timeMax = state.time;
            showNextWaveTime(state.time);
        }
        int waves = scene ? scene->maxwave : 0;
        // The boss is named only in the last wave, and only if the copy's condition is a boss
        // whose configuration is found. Otherwise the line shows the wave and their number.
        const ObjConfig* boss = copy && ObjType::isBoss(copy->condition) && waves == state.wave
                                    ? the<WorldCfgManager>().getObjCfg(copy->condition)
                                    : nullptr;
        _first->set(boss ? L("matrix_copy_jisha", boss->ObjName) : L("matrix_copy_dangqianhuihe", state.wave, waves));
        _second->set(L("matrix_copy_shenyuguaiwu", state.monsterCount));
    }
    void dispose() override {
        if (!isDisposed()) {
            for (std::string_view timer : {TimeTimer, PickTimer}) the<SchedulerCaller>().removeCaller(timer);
            _bar->remove();
        }
        CopyInfoUI::dispose();
    }

protected:
    void initUI() override {
        addGround(GroundHeight);
        _first = addLine(22, "", 20);
        _second = addLine(56, "", 20);
        _third = addLine(90, "", 20);
        _rewards = _root->add<FoldingRewards>()->pos(0, -GroundHeight - 6);
        _bar = the<LayerManager>().getLayer(LAYER::MAIN_LAYER)->add<TimeBar>()->z(1000);
        _bar->pos(the<Scene>().centre() + Point{0, Above})->pin(.5f, .5f);
        the<HangupManager>().setHangup(true);
        // _pickItems starts empty, so the list is asked for at once and not just after the next
        // pick-up.
        request(CGCopyPickItemInfoReq{});
    }
    void registerAll(bool isRegister) override {
        registerCmd(&MatrixCopyUI::onCopyPickItemInfoRsp, isRegister);
        // The handler looks up the fallen monster in the world, which works only as long as the
        // object is still there.
        registerCmd(&MatrixCopyUI::onMonsterDeadNotify, isRegister, MsgManager::MSG_MAX_LEVEL);
        registerCmd(&MatrixCopyUI::onPickItemRsp, isRegister);
    }

private:
    void showNextWaveTime(double seconds) {
        // A negative time counts as 0, so the next beat shows an empty bar and stops the timer.
        _ends = the<Clock>().running() + std::max(0., seconds);
        the<SchedulerCaller>().addCaller(TimeTimer, {this, &MatrixCopyUI::updateNextWaveTime}, 0, TimeStep);
    }
    void updateNextWaveTime() {
        double left = std::max(0., _ends - the<Clock>().running());
        _bar->setTime(left, _timeMax);
        _third->set(L("matrix_copy_shenyushijian", GameUtil::timeFormat("%M:%S", std::ceil(left))));
        if (left <= 0) the<SchedulerCaller>().removeCaller(TimeTimer);
    }
    void onMonsterDeadNotify(const GCMonsterDeadNotify& death) {
        if (const WorldObj* fallen = the<WorldManager>().getQuarnel().getObj(death.monsterId)) {
            Node* world = the<LayerManager>().getLayer(LAYER::OBJECT_LAYER);
            // The monster and the bar lie in different layers, so the place goes through the
            // screen's coordinates. For a monster that isn't found, the last known place serves
            // again.
            _lastFallen = _bar->fromScreen(world->toScreen(fallen->getPosition()));
        }
        // The message counts in milliseconds: 1500 becomes 1.5 seconds. A time of 0 leaves the
        // clock alone, though the light still flies.
        if (death.time > 0) showNextWaveTime(death.time / 1000.);
        _bar->showLight(_lastFallen);
    }

    void updateRewardItems() {
        // Picked up items can arrive before the first updateUI(). They stay in _pickItems and show
        // with the next wave change.
        if (!_copyCfg) return;
        std::vector<Reward> won = CopyUtil::mergeSortItem(CopyUtil::wonBefore(*_copyCfg, _wave, _pickItems));
        the<CopyManager>().setCopyCurrRewards(won);
        _rewards->show(won);
    }
    void onPickItemRsp(const GCPickItemRsp&) {
        // Asks once, 0.3 seconds after the pick-up; the reply then replaces the whole list.
        the<SchedulerCaller>().addCaller(PickTimer, {this, [this] { request(CGCopyPickItemInfoReq{}); }}, 1, PickDelay);
    }
    void onCopyPickItemInfoRsp(const GCCopyPickItemInfoRsp& picked) {
        _pickItems = picked.baseItemList;
        updateRewardItems();
    }

    const CopyConfig* _copyCfg = nullptr;
    std::vector<Reward> _pickItems;
    int _wave = 0;
    double _ends = 0, _timeMax = UsualTime; // seconds
    Point _lastFallen{0, -300};             // seen from the bar
    RichText *_first = nullptr, *_second = nullptr, *_third = nullptr;
    FoldingRewards* _rewards = nullptr;
    Ref<TimeBar> _bar;
};

} // namespace
ZK_CLASS(MatrixCopyUI)
} // namespace zk
