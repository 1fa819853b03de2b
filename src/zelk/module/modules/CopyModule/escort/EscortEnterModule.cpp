/*
 * Shows what the escort asks and gives: the level, the time, the rewards, and buttons for the
 * rules, for bettering the escort and for going in. doLoad builds the fixed parts first and then
 * those that need the copy's config. showTime writes the time into _left; doLoad calls it once and
 * may also hand it to the scheduler, from which doUnLoad takes it by the same name. Entering
 * closes the window, and so does the arrival of GCGetEscortTaskRsp.
 */
#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/CopyDef.h"
#include "protocol/DailyActivity.h"
#include "state/copy/CopyManager.h"
#include "state/copy/EscortManager.h"
#include "state/player/RoleManager.h"
#include "state/world/CameraManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size WindowSize{740, 510}, View{690, 388};
constexpr float LevelY = -54, TimeY = -90, RewardsY = -196, TextX = -326;
constexpr Color Edge{20, 30, 38, 255};
constexpr std::string_view Timer = "EscortEnterModule:updateLeftTime";

} // namespace

// Before the escorts: what they take and bring, whether they pay twice as much now, and the way there.
class EscortEnterModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&EscortEnterModule::onGCGetEscortTaskRsp, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto* window = NodeUtil::newBgLevel2(_root.get(), {.size = WindowSize,
                                                           .title = "word/husongxiannv_zi_husongxiannv.png",
                                                           .closeFunc = {this, &EscortEnterModule::closeSelf}});
        window->add<Sprite>("image/husongxiannv_beijingtu4.png")
            ->part({0, .16f, 1, .76f})
            ->size(View.width, 355)
            ->pos(0, 16);
        // The strips are as high as the distance between the two lines, -54 - (-90) = 36, so they
        // meet without a gap.
        for (float y : {LevelY, TimeY})
            window->add<Sprite9>("image/kuafu_ditiao.png", Size{View.width, LevelY - TimeY})->pos(0, y);
        auto* level = addWord(window, L("copy_new_dengjixuqiu"), LevelY);
        auto* time = addWord(window, L("pvp_act_huodongxianshi"), TimeY);
        // Begins where the time label ends. The labels are anchored at their left edge, so x plus
        // width is that end, however long the translated text is.
        addWord(window, L("copy_new_quantiankecanjia"), TimeY, time->x() + time->width())->color(COLOR_NEW_10);
        window->add<Button>("image/cm_but_wenhao_normal.png")
            ->name("rule")
            ->pos(314, 132)
            ->onTap({this, [] {
                         the<ModuleManager>().open(
                             CopyRuleData{.title = L("escort_rule_biaoti"), .rule = L("escort_rule_neirong")});
                     }});
        window->add<Sprite9>("image/kuafu_ditiao.png", Size{150, 34})->pos(-270, -136);
        window->add<Sprite>("word/husongxiannv_zi_huodongjiangli.png")->pos(-270, -136);
        _left = window->add<RichText>("", 20, COLOR_NEW_12)->outline(Edge)->anchor(1, .5f)->pos(326, TimeY);
        window->add<Button>(UIUtil::BLUE, L("escort_shuaxinpinzhi"))
            ->size(140, 54)
            ->pos(110, RewardsY)
            ->onTap({this, [] { the<ModuleManager>().open("EscortModify"); }});
        window->add<Button>(UIUtil::YELLOW_FLOWER, L("pvp_act_jinru"))
            ->size(140, 54)
            ->pos(262, RewardsY)
            ->onTap({this, &EscortEnterModule::enter});
        const CopyConfig* copy = the<CopyManager>().getCopyCfg(CopyDef::COPY_ID_ESCORT);
        // Without the config the window keeps its buttons, but has no level, no rewards and no
        // time, and nothing is given to the scheduler.
        if (!copy) return;
        // A level equal to the demand is enough: with a demand of 60, a player at 60 sees
        // COLOR_NEW_10 and one at 59 sees COLOR_NEW_14.
        bool isReached = copy->level <= the<RoleManager>().getAllLevel();
        addWord(window, std::to_string(copy->level) + L("gang_ji"), LevelY, level->x() + level->width())
            ->color(isReached ? COLOR_NEW_10 : COLOR_NEW_14);
        // x moves on only when an item suits the player's career, so skipped rewards leave no
        // holes. std::exchange hands out the old x, which puts the cells at -326, -256, -186 and
        // so on.
        float x = -326;
        for (const Reward& reward : copy->rewardDescList)
            if (GameUtil::isMyCareerItem(reward.itemId))
                window->add<ItemCell>(reward)->scale(.8f)->pos(std::exchange(x, x + 70), RewardsY - 31);
        showTime();
        // At 0 the text contains no time that could change, so the scheduler is left alone.
        if (the<CopyManager>().getCopyActivityTime(CopyDef::COPY_ID_ESCORT))
            the<SchedulerCaller>().addCaller(Timer, {this, &EscortEnterModule::showTime}, 0, 1);
    }
    void doUnLoad(const Data& loadData) override {
        // Comes before the base class unloads, so that showTime is not called for a label that is
        // gone. It also runs when doLoad has added no caller.
        the<SchedulerCaller>().removeCaller(Timer);
        UIModule::doUnLoad(loadData);
        the<SelectorManager>().objUnSelected(); // so that whoever has opened it can be tapped again
    }

private:
    static Label* addWord(Node* window, const std::string& text, float y, float x = TextX) {
        return window->add<Label>(text, 20.f, COLOR_NEW_12)->outline(Edge)->anchor(0, .5f)->pos(x, y);
    }
    void showTime() {
        // The sign tells the state: -90 shows the start text with 90, 90 shows the finish text
        // with 90, and 0 shows the opening text alone. The change to double comes before the
        // minus, since the lowest int has no positive counterpart.
        int time = the<CopyManager>().getCopyActivityTime(CopyDef::COPY_ID_ESCORT);
        _left->set(time < 0   ? L("escort_enter_start_time") + GameUtil::getTimerString(-double(time))
                   : time > 0 ? L("escort_enter_finish_time") + GameUtil::getTimerString(time)
                              : L("escort_enter_open_time"));
    }
    void enter() {
        the<EscortManager>().enterEscortScene();
        onClose();
    }
    void onGCGetEscortTaskRsp(const GCGetEscortTaskRsp&) { closeSelf(); } // he has set out already

    RichText* _left = nullptr;
};
ZK_MODULE(EscortEnterModule)

} // namespace zk
