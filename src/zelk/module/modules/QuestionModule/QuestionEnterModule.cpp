/*
 * Shows the quiz's level, time and rewards and sends the hero into its world. The window is built
 * once with empty lines, and refresh fills them on loading and again on each activity notice.
 * While there is a time to count, a timer keeps the time line current until the window is
 * unloaded. Whether enter goes ahead depends on the same activityTime that the line shows.
 */
#include "core/Language.h"
#include "core/TableSteps.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Question.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/TitleInMiddle.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/CameraManager.h"
#include "tables/Question.h"

#include <map>

namespace zk {

namespace {

constexpr int LeastLevel = 90; // only shown: the server decides
constexpr Reward Experience{0xA0400001, 1, 1};
// The key under which the timer is added and removed, and the daily hours shown while there is
// nothing to count.
constexpr std::string_view Timer = "QuestionEnterModule:updateLeftTime", DailyTime = "#15e83d每天17: 30-17: 45";

constexpr Size WindowSize{725, 515}, View{673, 376}, Band{673, 40},
    TitleBand{150, 36}; // of the view the middle is shown
constexpr float MiddleX = -20, ViewY = 32, LevelY = -50, TimeY = -90, RewardsY = -177;
constexpr Point FirstCell{-180, -208}, Enter{238, -177}, RewardTitle{-276, RewardsY}, Rule{282, 150};
constexpr float CellStep = 70, TextX = -336;
constexpr Color Edge{20, 30, 38, 255};

} // namespace

// Before the quiz: when it is, what it brings, and the way in.
class QuestionEnterModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&QuestionEnterModule::onActivities, isRegister);
    }
    void build() override {
        auto* window = _root->add<Window>(WindowSize, "word/dati_zi_dati.png", WindowType::FirstLevel, TitleInMiddle);
        window->onClose({this, &QuestionEnterModule::onClose});
        window->add<Sprite>("image/husongxiannv_beijingtu4.png")
            ->part({0, .12f, 1, .76f})
            ->size(View)
            ->pos(MiddleX, ViewY);
        for (float y : {LevelY, TimeY}) window->add<Sprite9>("image/kuafu_ditiao.png", Band)->pos(MiddleX, y);
        _level = addLine(window, LevelY);
        _time = addLine(window, TimeY);
        window->add<Button>("image/cm_but_wenhao_normal.png")
            ->pos(Rule)
            ->name("rule")
            ->onTap({this, [] {
                         the<ModuleManager>().open(
                             CopyRuleData{.title = L("copyRuleQuestionTitle"), .rule = L("copyRuleQuestionRule")});
                     }});
        window->add<Sprite9>("image/kuafu_ditiao.png", TitleBand)->pos(RewardTitle);
        window->add<Sprite>("word/husongxiannv_zi_huodongjiangli.png")->pos(RewardTitle);
        _rewards = window->add<Node>();
        window->add<Button>("#common2plist/cm_but_huangseda_normal.png", L("copyWorldBossEnter"))
            ->size(140, 50)
            ->pos(Enter)
            ->onTap({this, &QuestionEnterModule::enter});
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // An object's id comes along only when somebody was tapped for this; onClose then has a
        // selection to undo.
        _isSelected = !loadData.as<QuestionEnterData>().ObjId.empty();
        the<UIManager>().addUIShowEffect(_root.get(), {this, [this](const TouchEvent&) { onClose(); }});
        refresh();
    }
    void doUnLoad(const Data& loadData) override {
        // The timer calls into this window, so it has to stop before the window is unloaded.
        the<SchedulerCaller>().removeCaller(Timer);
        UIModule::doUnLoad(loadData);
    }

private:
    // The line starts empty and is anchored at its left middle, so text of any length begins at
    // the same x.
    static RichText* addLine(Node* to, float y) {
        auto* line = to->add<RichText>("", 20, Palette::COLOR_NEW_12)->outline(Edge);
        line->anchor(0, .5f)->pos(TextX, y);
        return line;
    }
    // The sign carries the meaning: below 0 is the wait until entry is possible, above 0 is the
    // time left to enter, and 0 means there is neither, also when the copy has no config.
    static int activityTime() {
        const CopyConfig* copy = the<CopyManager>().getCopyCfg(CopyDef::COPY_QUESTION);
        return copy ? the<CopyManager>().getCopyActivityTime(copy->copyId) : 0;
    }

    void onActivities(const GCCopyActivityStateNotify&) { refresh(); }
    void refresh() {
        // With an empty table there is no row to take rewards from, so everything is left as it
        // is.
        if (!require<QuestionLvAwardsConfig>().size()) return;
        // Changes only the colour of the required level; enter doesn't look at it.
        bool isReached = the<RoleManager>().getLevel() >= LeastLevel;
        _level->set(L("copy_new_dengjixuqiu") + (isReached ? "#15e83d" : Palette::COLOR_NEW_14_STR) +
                    std::to_string(LeastLevel) + L("gang_ji"));
        showRewards();
        updateTime();
        // At 0 no timer is needed. A later activity notice runs refresh again and can start it
        // then.
        if (activityTime()) the<SchedulerCaller>().addCaller(Timer, {this, &QuestionEnterModule::updateTime}, 0, 1);
    }
    void showRewards() {
        // The first entry for an item stays, so the order of filling decides the amounts.
        // Experience keeps its 1 whatever the table says, and if the player's row gives 3 of an
        // item and another row 5, the cell shows 3.
        std::map<ItemId, Reward> all{{Experience.itemId, Experience}};
        for (const Reward& reward : rowUpTo<QuestionLvAwardsConfig>(the<RoleManager>().getLevel()).itemReward)
            all.try_emplace(reward.itemId, reward); // as many as he gets
        // Other levels add only items not in the map yet, so the player also sees what he could
        // get there.
        for (auto& [level, row] : require<QuestionLvAwardsConfig>())
            for (const Reward& reward : row.itemReward) all.try_emplace(reward.itemId, reward);
        // refresh can run many times while the window is open, and old cells would stay under the
        // new ones.
        _rewards->removeChildren();
        float x = FirstCell.x;
        // Goes by item id, the map's order, not by the order in the table.
        for (const auto& [itemId, reward] : all)
            if (GameUtil::isMyCareerItem(itemId))
                _rewards->add<ItemCell>(reward)->setShowQualityEffect(true)->scale(.8f)->pos(
                    std::exchange(x, x + CellStep), FirstCell.y);
    }
    void updateTime() {
        int time = activityTime();
        std::string text(DailyTime);
        // The wait is negative and is turned round for display: -90 is shown as a time of 90.
        if (time < 0) text = L("copyBattleActLeftTime") + GameUtil::getTimerString(-double(time));
        if (time > 0) text = L("copyBattleActLeftTime1") + GameUtil::getTimerString(time);
        _time->set("活动时间：" + text);
    }

    void enter() {
        const CopyConfig* copy = the<CopyManager>().getCopyCfg(CopyDef::COPY_QUESTION);
        int time = activityTime();
        // Must come before copy is used: without a config activityTime gives 0, so a null copy
        // ends here.
        if (time == 0) return the<TipsWordManager>().showKey("copyQuestionNotActTime");
        if (time < 0)
            return the<TipsWordManager>().showKey("copyQuestNeedTime", GameUtil::getTimerString(-double(time)));
        // front on an empty list is undefined, so a copy without scenes leads nowhere and the
        // window stays open.
        if (copy->sceneList.empty()) return;
        the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD,
                                          EnterWorldEvent{.worldId = copy->sceneList.front(), .line = 1});
        closeSelf();
    }
    void onClose() {
        // Lets go of the tapped object, but leaves a selection alone that has nothing to do with
        // this window.
        if (_isSelected) the<SelectorManager>().objUnSelected();
        UIModule::onClose();
    }

    RichText *_level = nullptr, *_time = nullptr;
    Node* _rewards = nullptr;
    bool _isSelected = false; // it was opened from somebody in the world
};
ZK_MODULE(QuestionEnterModule)

} // namespace zk
