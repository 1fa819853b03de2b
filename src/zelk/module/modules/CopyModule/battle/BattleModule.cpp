/*
 * Shows the battlefield's level, opening time and rewards, and lets the player in. The fixed parts
 * are built once; draw fills in what depends on the configuration and the activity, both at load
 * and whenever the activity states change. One signed number of seconds drives the countdown and
 * the check on entering. The enter button runs through several conditions in turn and, when all
 * hold, sends the event for entering the world and closes the module.
 */
#include "core/Language.h"
#include "core/Notices.h"
#include "engine/DeviceStore.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "loaddata/Arena.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/MoneyLabel.h"
#include "module/common/item/RewardRow.h"
#include "module/common/window/TitleInMiddle.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/CopyDef.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/player/RoleManager.h"
#include "state/world/CameraManager.h"

#include <cmath>

namespace zk {

using namespace Palette;

namespace {

constexpr std::string_view TimeTimer = "BattleModule:updateLeftTime";
constexpr int BackAfter = 180; // seconds after he has left
constexpr Size Picture{676, 408};

// The way to the battlefield of three camps.
class BattleModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&BattleModule::onActivities, isRegister);
    }
    void build() override;
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _selected = loadData.as<BattleData>().ObjId;
        the<UIManager>().addUIShowEffect(_root.get(), {this, &BattleModule::onClose});
        draw();
    }
    // The timer calls into this module, so it is taken out before the rest is unloaded.
    void doUnLoad(const Data& loadData) override {
        the<SchedulerCaller>().removeCaller(TimeTimer);
        UIModule::doUnLoad(loadData);
    }

private:
    // May be null, so both users check it before reading.
    static const CopyConfig* cfg() { return the<CopyManager>().getCopyCfg(CopyDef::COPY_ID_BATTLE_2); }
    // Negative means seconds until the opening, positive means it is running, and 0 means no time
    // is known to count down.
    static int openFor() { return the<CopyManager>().getCopyActivityTime(CopyDef::COPY_ID_BATTLE_2); }

    void onActivities(const GCCopyActivityStateNotify&) { draw(); }
    void draw();
    void showTime();
    void onRule() {
        the<ModuleManager>().open(CopyRuleData{.title = L("copyRuleBattleTitle"), .rule = L("copyRuleBattleRule")});
    }
    void onShop() { the<ModuleManager>().open(ShopData{.openPage = 4}); }
    void onRewards() { the<ModuleManager>().open("BattleRewardShow"); }
    void onEnter();
    // If an object in the world led here, its selection is dropped as well. Without one, the
    // player's current selection is left alone.
    void onClose() {
        if (!_selected.empty()) the<SelectorManager>().objUnSelected();
        UIModule::onClose();
    }

    ObjId _selected; // in the world, which has opened this
    Ref<Label> _level;
    Ref<RichText> _time;
    Ref<RewardRow> _rewards;
};

void BattleModule::build() {
    auto* window = _root->add<Window>(Size{720, 520}, "word/shaluzhanchang_shaluzhanchang.png", WindowType::FirstLevel,
                                      TitleInMiddle);
    window->onClose({this, &BattleModule::onClose});
    Rect room = window->area();
    auto* in = window->add<Node>()->pos(room.middle());
    in->add<Sprite>("image/xianmengzhanba.jpg")->size(Picture)->onTouch([](const TouchEvent&) { return true; });
    in->add<Sprite9>("image/kuafu_ditiao.png", Size{Picture.width, 84})->pos(0, 162);
    // Anchored at the left edge, so that a value can be set right behind its caption by adding the
    // caption's width.
    auto word = [in](std::string_view text, Point at, Color color = COLOR_Q_9) {
        auto* label = in->add<Label>(text, 20, color);
        label->anchor(0, .5f)->pos(at);
        return label;
    };
    auto* level = word(L("copy_new_dengjixuqiu"), {-322, 180});
    // Four units after the caption: one 100 wide puts the level at -322 + 100 + 4 = -218.
    // Translated captions may differ in width, which is why the place is measured.
    _level = word("", {-322 + level->width() + 4, 180});
    auto* open = word(L("copy_new_kaifangshijian"), {-322, 146});
    _time = in->add<RichText>("", 18, COLOR_NEW_12);
    _time->anchor(0, .5f)->pos(-322 + open->width() + 4, 146);

    auto* money = word(L("copy_new_lilianzhi"), {40, 180});
    in->add<MoneyLabel>(RoleProp::arenaMoney)->pos(44 + money->width(), 180);
    in->add<Button>(UIUtil::HELP)->name("rule")->pos(306, 166)->onTap({this, [this](Button*) { onRule(); }});
    // Takes the method to call as a member pointer. The lambda itself is used only during build,
    // while the button keeps its own pair of module and method.
    auto button = [&](std::string_view text, float y, void (BattleModule::*answer)()) {
        in->add<Button>(UIUtil::BLUE, text)->size(150, 52)->pos(244, y)->onTap({this, answer});
    };
    button("荣誉商城", 88, &BattleModule::onShop);
    button(L("pvp_act_jiangli"), 32, &BattleModule::onRewards);

    in->add<Sprite9>("image/kuafu_ditiao.png", Size{Picture.width, 126})->pos(0, -58);
    in->add<Sprite>("word/husongxiannv_zi_huodongjiangli.png")->pos(0, -14);
    _rewards = in->add<RewardRow>(RewardRowOptions{.scale = .8f, .mine = true, .mostWidth = 640});
    _rewards->pos(0, -76);
    in->add<Button>(UIUtil::YELLOW_FLOWER, L("copyWorldBossEnter"))
        ->size(170, 58)
        ->pos(0, -164)
        ->clickInterval(1000)
        ->onTap({this, [this](Button*) { onEnter(); }});
}

void BattleModule::draw() {
    const CopyConfig* copy = cfg();
    // Without a configuration the level, time and rewards stay as they were, and no timer starts.
    if (!copy) return;
    _level->text(std::to_string(copy->level) + L("gang_ji"));
    // The level asked for is enough by itself: at 40 a player of level 40 gets the normal colour
    // and one of 39 the other.
    _level->color(copy->level <= the<RoleManager>().getLevel() ? COLOR_NEW_12 : COLOR_NEW_14);
    _rewards->show(copy->rewardDescList);
    showTime();
    // With 0 the text is fixed and needs no ticking. If a time comes later, the activity message
    // calls draw again and the timer starts then.
    if (openFor() != 0) the<SchedulerCaller>().addCaller(TimeTimer, {this, &BattleModule::showTime}, 0, 1);
    request(CGGetCopyLineReq{CopyDef::COPY_ID_BATTLE_2});
}

// The sign picks the wording and the size gives the time: -90 shows 90 seconds with the wording
// for a coming opening, 90 shows the same time with the other. It asks for the number afresh on
// each call, so nothing is counted here.
void BattleModule::showTime() {
    int open = openFor();
    if (open == 0) return void(_time->set(L("copyBattleOpenTime")));
    _time->set(L(open < 0 ? "copyBattleActLeftTime" : "copyBattleActLeftTime1") +
               GameUtil::getTimerString(std::abs(double(open))));
}

// The order decides which reason the player hears: first that the activity is not on or not yet
// open, then the wait after leaving, then whatever the scene check objects to. Each failed step
// returns and leaves the window open.
void BattleModule::onEnter() {
    const CopyConfig* copy = cfg();
    if (!copy || copy->sceneList.empty()) return;
    int open = openFor();
    if (open == 0) return tellKey("copyBattleNotActTime");
    if (open < 0) return tellPlayer(L("copyBattleNeedTime", GameUtil::getTimerString(-double(open))));
    // The key starts with the player's id, so several players on one device each have their own
    // wait.
    auto left = double(the<DeviceStore>().getIntegerForKey(the<RoleManager>().getPlayerId() + "battleLeaveTime"));
    // Rounded up, so that a remaining fraction still counts as a second and the message never
    // shows 0. Having left at 1000, at 1100.4 there are 79.6 seconds to go, told as 80. At 1180
    // the wait is 0 and he may pass.
    double wait = std::ceil(BackAfter - (GameUtil::getTimerS() - left));
    if (wait > 0) return tellPlayer(L("copyBattleCDTime", "#00ff00" + GameUtil::getTimerString(wait)));
    // Nothing is told here on a refusal, unlike in the steps above.
    if (!the<CopySceneManager>().checkToSceneAndShowReason(copy->copyId)) return;
    // front() relies on the check for an empty scene list at the top.
    the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD,
                                      EnterWorldEvent{.worldId = copy->sceneList.front(), .line = 1});
    onClose();
}

} // namespace
ZK_MODULE(BattleModule)
} // namespace zk
