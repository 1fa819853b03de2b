/*
 * Counts down to the grand final with rolling digits and, once it is being fought or is over,
 * offers a link to it. doLoad builds the window and the clock, then a trigger calls onSecond each
 * second until doUnLoad removes it. The seconds left are kept in _left, which moves on by itself
 * and is corrected by the manager's time when the two drift apart. Only the digits that change are
 * replaced, by roll, which works on the sprites in _digits.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "core/TriggerManager.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/RewardRow.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/battle/GoldBattleManager.h"
#include "tables/Battle.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

using namespace Palette;

// Adding and removing must use this same key, or the trigger would outlive the window.
constexpr std::string_view Trigger = "gold_battle_update_left_time";
constexpr float DigitHeight = 32, DigitStep = 24, UnitStep = 118, FirstUnit = -204;
constexpr int Units = 4, MostDays = 99;

// Counts down to the grand final of the championship.
class GoldBattleFinalModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &GoldBattleFinalModule::onClose});
        _root->add<Sprite9>("image/kuafuyuanbaozhengba_cansaidi.png", Size{640, 420})->onTap({this, [](Node*) {}});
        _root->add<Sprite>("word/kuafuzhenba_zi_zongjuesai.png")->pos(0, 158);
        _root->add<Button>(UIUtil::HELP)->name("rule")->pos(250, 158)->onTap({this, &GoldBattleFinalModule::onRule});
        _root->add<Button>(UIUtil::CLOSE)->pos(306, 196)->onTap({this, &GoldBattleFinalModule::onClose});
        addClock();
        _way = _root->add<RichText>("", 20)->pos(0, 46)->onLink({this, &GoldBattleFinalModule::onWay});
        // Needs _way, so it comes after the text is made; onSecond repeats it later.
        showWay();
        _root->add<Sprite>("word/kuafuzhenba_guanjunjiangli.png")->pos(0, 12);
        _root->add<RewardRow>(RewardRowOptions{.step = 80, .mostWidth = 560})
            ->pos(0, -50)
            ->show(rowOrNone<GoldBattleConfig>().areaChampion);
        _root->add<RichText>(COLOR_NEW_10_STR + ("<line:rewards>" + L("gold_battle_jianglixiangqing")), 20)
            ->pos(0, -140)
            ->onLink({this, [](const LinkEvent&) { the<ModuleManager>().open("GoldBattleFinalReward"); }});
        // Added last, because onSecond uses the digits and the link text made above. The value
        // that the trigger passes is ignored; the time is asked for anew.
        the<TriggerManager>().addSecTrigger(Trigger, {this, [this](std::int64_t) { onSecond(); }});
    }
    void doUnLoad(const Data& loadData) override {
        // The trigger's callback works on this window's nodes, so it goes before they are
        // unloaded.
        the<TriggerManager>().delSecTrigger(Trigger);
        UIModule::doUnLoad(loadData);
    }

private:
    using Time = std::array<int, Units>; // days, hours, minutes, seconds
    // 93784 seconds give 1 day, 2 hours, 3 minutes and 4 seconds. Days stop at 99, since each unit
    // has just two digits.
    static Time split(std::int64_t seconds) {
        return {int(std::min<std::int64_t>(MostDays, seconds / 86400)), int(seconds / 3600 % 24),
                int(seconds / 60 % 60), int(seconds % 60)};
    }
    static std::string pictureOf(int digit) { return "#num2plist/faqi_" + std::to_string(digit) + ".png"; }

    // Rounded up, so a remaining 0.4 seconds still counts as 1 and zero isn't shown too early.
    static std::int64_t untilFinal() { return std::int64_t(std::ceil(the<GoldBattleManager>().getFinalTime())); }

    void addClock() {
        // onSecond compares against this value, so the digits drawn here must be made from the
        // same number.
        _left = untilFinal();
        const char* names[Units] = {"天", "时", "分", "秒"};
        Time now = split(_left);
        for (int unit = 0; unit < Units; ++unit) {
            float x = FirstUnit + UnitStep * float(unit);
            // As wide as two digits and as high as one, so that a digit rolling in or out is cut
            // off at the edges.
            auto* strip = _root->add<ClipNode>(Size{2 * DigitStep, DigitHeight})->anchor(.5f, .5f)->pos(x, 84);
            // Place 0 holds the tens, place 1 the ones: 47 becomes 4 and 7.
            for (int place : {0, 1}) {
                Ref<Sprite>& digit = _digits[unit][place];
                digit = strip->add<Sprite>(pictureOf(place ? now[unit] % 10 : now[unit] / 10));
                digit->pos(DigitStep * (float(place) + .5f), DigitHeight / 2);
            }
            _root->add<Label>(names[unit], 20, COLOR_NEW_12)->pos(x + 44, 84);
        }
    }
    // Once it has begun there is a way to where it is fought, and later to how it went.
    void showWay() {
        GoldBattlePhase phase = the<GoldBattleManager>().getBattleData().battleInfo.state;
        // The phase alone isn't enough for the fight: the countdown must have reached zero as
        // well.
        bool isOver = phase == GoldBattlePhase::Over, isFought = phase == GoldBattlePhase::Fight && untilFinal() == 0;
        std::string way = L(isOver ? "gold_battle_zongjuesaijieshu" : "gold_battle_zongjuesaikaishi");
        // The empty text takes the link away while there is nothing to go to.
        _way->set(isOver || isFought ? COLOR_NEW_10_STR + ("<line:fights>" + way) : "");
    }
    void onWay(const LinkEvent&) {
        // Whoever is in the round goes to the battle itself, everyone else to the list.
        if (the<GoldBattleManager>().isInRound()) the<GoldBattleManager>().openBattleModule();
        else the<ModuleManager>().open("GoldBattleList");
        closeSelf();
    }
    void onSecond() {
        showWay();
        // The manager's time is rounded and may differ by one from tick to tick, which would make
        // the clock skip or stand still. With _left = 100 the next value is 99: a told 98 is
        // ignored, a told 90 is taken over.
        std::int64_t told = untilFinal(), next = std::max<std::int64_t>(0, _left - 1);
        // The old split has to be taken before _left is assigned within the second initializer.
        Time before = split(_left), now = split(_left = std::abs(told - next) > 1 ? told : next);
        for (int unit = 0; unit < Units; ++unit) {
            // Tens and ones are compared apart. From 40 to 39 both roll, from 39 to 38 just the
            // ones.
            if (before[unit] / 10 != now[unit] / 10) roll(unit, 0, now[unit] / 10);
            if (before[unit] % 10 != now[unit] % 10) roll(unit, 1, now[unit] % 10);
        }
    }
    // The next digit comes up from below.
    void roll(int unit, int place, int digit) {
        // Half a second, so a roll has ended before the next tick can start another on the same
        // place.
        constexpr float Time = .5f;
        Ref<Sprite>& shown = _digits[unit][place];
        Node* strip = shown->parent();
        Point at{DigitStep * (float(place) + .5f), DigitHeight / 2};
        // The old digit leaves upwards and removes itself. The strip was fetched from it
        // beforehand, because the next line lets _digits refer to the new sprite.
        shown->run(sequence({moveTo(Time, {at.x, at.y + DigitHeight}), removeSelf()}));
        shown = strip->add<Sprite>(pictureOf(digit))->pos(at.x, at.y - DigitHeight);
        shown->run(moveTo(Time, at));
    }
    void onRule() {
        the<ModuleManager>().open(
            CopyRuleData{.title = L("goldbattle_final_title"), .rule = L("goldbattle_final_content")});
    }

    std::int64_t _left = 0; // seconds
    // By unit, then by place; each entry is the digit now valid, not one that is still rolling
    // out.
    Ref<Sprite> _digits[Units][2];
    Ref<RichText> _way;
};

} // namespace
ZK_MODULE(GoldBattleFinalModule)
} // namespace zk
