/*
 * Shows the guild's boss beside its stronger form, with a board for feeding and calling on the
 * left and one for the paid call on the right. The constructor builds the nodes once and keeps
 * pointers to the changing ones; refresh then fills them from GangManager. Taps send requests and
 * change nothing on the page themselves: the server's answers and notices bring the new state and
 * lead back to refresh. A change of items redraws just the food.
 */
#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/ProgressBar.h"
#include "engine/RichText.h"
#include "loaddata/CopyHall.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/item/PriceLabel.h"
#include "module/common/looks/BaseUpgradeViewPanel.h"
#include "module/manager/AlertManager.h"
#include "module/manager/AlertType.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "state/people/GangManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Board{1060, 500}, Deal{514, 196}, Large{170, 58}, Bar{300, 24};
constexpr Point Left{-265, -146}, Right{265, -146}; // the middles of what is dealt with below the figures
constexpr float CellGap = 4, CellScale = .7f, CellSide = 54;
constexpr Color Edge{20, 30, 38, 255};

// Returns the empty list beside the title; showRewards fills it later and may do so many times.
ListView* addRewards(Node* to, Point at) {
    to->add<Label>("掉落奖励:", 18, COLOR_Q_9)->anchor(0, .5f)->pos(at);
    return to->add<ListView>(Size{380, CellSide}, CellSide, ListView::Horizontal)->anchor(0, .5f)->pos(at.x + 92, at.y);
}
void showRewards(ListView* list, const std::vector<Reward>& rewards) {
    // The lists are filled again on each refresh, so without this the rewards would pile up.
    list->removeAllRows();
    UIUtil::addItemOnList(list, rewards, CellGap, CellScale);
    list->show();
}

} // namespace

// The guild's boss: members feed it and call it, and for gold a stronger one.
class GangBossPanel : public BasePage {
public:
    explicit GangBossPanel(Node* container) : BasePage(container) {
        _root->add<Sprite9>("image/xianmeng_boss_beijing.png", Board);
        // The figures get the distance between the middles of the two boards, 265 + 265 = 530, so
        // moving the boards moves this along.
        _bosses = _root->add<BaseUpgradeViewPanel>(Right.x - Left.x);
        // Both builders set the pointers that refresh writes through, so they must run before the
        // page is first shown.
        addFeeding();
        addSuperCall();
        _root->add<Button>(UIUtil::HELP)->pos(-500, 220)->onTap({this, [] {
                                                                     the<ModuleManager>().openOrTell(
                                                                         CopyRuleData{.title = "gang_boss_tipsName",
                                                                                      .rule = L("gang_boss_tipsDesc")});
                                                                 }});
    }

    void onChosen(const Data&) override { refresh(); }

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&GangBossPanel::onGCFeedGangBossRsp, isRegister);
        registerCmd(&GangBossPanel::onGCCallBossRsp, isRegister);
        registerCmd(&GangBossPanel::onGCGangInfoRsp, isRegister);
        registerCmd(&GangBossPanel::onGCGangActivityStartNotify, isRegister);
        registerCmd(&GangBossPanel::onGCGangActivityStopNotify, isRegister);
        registerCmd(&GangBossPanel::onGCItemChangeNotify, isRegister);
    }

private:
    // ---- what is always there

    void addFeeding() {
        auto* in = _root->add<Sprite9>("#common2plist/tongyong_tipsdiban.png", Deal)->pos(Left)->add<Node>();
        // The inner node is moved by half the board's size, so the places below are counted from
        // the board's middle: -242 is near its left edge, as half the width is 257.
        in->pos(Deal.width / 2, Deal.height / 2);
        _food = in->add<Node>()->pos(-242, 50);
        _held = in->add<RichText>("", 20, COLOR_NEW_12)->anchor(0, .5f)->pos(-196, 70);
        in->add<Sprite9>("image/zhujiemian_jindutiaodi.png", Size{Bar.width + 4, Bar.height + 4})->pos(90, 70);
        _bar = in->add<ProgressBar>("image/zhujiemian_jindutiao.png", Bar)->pos(90, 70);
        _exp = in->add<Label>("", 18)->outline(Edge)->pos(90, 70);
        _drop = addRewards(in, {-242, 14});
        auto* feed = in->add<Button>(UIUtil::BLUE, "喂 养")->size(Large)->pos(-105, -56);
        // The interval is shorter than that of the call button, since feeding is done many times
        // in a row and calling is not.
        feed->clickInterval(300)->onTap({this, &GangBossPanel::feed});
        _call = in->add<Button>(UIUtil::YELLOW_FLOWER, L("copy_new_zhaohuan"))->size(Large)->pos(105, -56);
        _call->name("call")->clickInterval(1000)->onTap({this, &GangBossPanel::call});
    }

    void addSuperCall() {
        _root->add<Sprite>("word/xianmeng_zi_chaojizhaohuan.png")->pos(450, 222);
        _superReward = _root->add<ListView>(Size{CellSide, 236}, CellSide)->anchor(.5f, 1)->pos(490, 192);
        auto* in = _root->add<Sprite9>("#common2plist/tongyong_tipsdiban.png", Deal)->pos(Right)->add<Node>();
        in->pos(Deal.width / 2, Deal.height / 2);
        _near = in->add<Label>("", 18, COLOR_NEW_12)->anchor(0, .5f)->pos(-242, 70);
        _superDrop = addRewards(in, {-242, 14});
        // The offer and the sign that it has been called share one place. showSuperCall shows
        // exactly one of them.
        _offer = in->add<Node>()->pos(0, -56);
        // This price is read once, when the page is built, whereas the question and the check in
        // superCall read the cost again.
        _offer->add<PriceLabel>(20.f, COLOR_NEW_12, COLOR_NEW_14)
            ->money(RoleProp::gold, the<GangManager>().getBossCost())
            ->pos(-150, 0);
        _superCall = _offer->add<Button>(UIUtil::YELLOW_FLOWER, "超级召唤")->size(Large)->pos(0, 0);
        _superCall->name("superCall")->onTap({this, &GangBossPanel::askSuperCall});
        _isCalled = in->add<Node>()->pos(0, -56);
        _isCalled->add<Sprite>("image/bangpai_yizhaohuan.png")->pos(-186, 0);
        _isCalled->add<Label>(L("GangBossPanel_kill"), 20, COLOR_NEW_10)->outline(Edge)->pos(56, 0);
    }

    // ---- the boss as it is now

    void refresh() {
        auto& gang = the<GangManager>();
        // The left figure is the boss at the guild's present level; level 0 stands for the
        // stronger one on the right, whose rewards are also read with 0.
        int stage = gang.getBossLevel();
        _bosses->createTwoSpine(
            {gang.getBossId(stage), gang.getBossName(stage), GameUtil::numToChineseNum(stage) + "阶"},
            {gang.getBossId(0), gang.getBossName(0)});
        showFeeding(stage);
        showSuperCall();
    }

    void showFood() {
        ItemId food = the<GangManager>().getFeedPropsId();
        int held = the<BagManager>().getItemCount(food);
        _food->removeChildren();
        // With none held the cell turns grey but stays, so that one still sees which item is
        // needed.
        _food->add<ItemCell>(food)->setColourGray(held == 0)->scale(.5f);
        _held->set(L("GangBossPanel_ownCount", held));
    }
    void showFeeding(int stage) {
        auto& gang = the<GangManager>();
        showFood();
        std::int64_t need = gang.getBossUpdataExp(stage);
        // At the highest level there is nothing left to gain, so the bar is shown full whatever
        // experience is stored.
        std::int64_t exp = stage >= gang.getBossUpdataMaxLevel() ? need : gang.getBossExp();
        // Reckoned in double, so that 100 times a large experience can't overflow: 50 of 200 give
        // 25. A need of 0 leaves the bar empty instead of dividing by zero.
        _bar->percent(need > 0 ? float(100 * double(exp) / double(need)) : 0);
        _exp->text(std::to_string(exp) + "/" + std::to_string(need));
        showRewards(_drop, gang.getKillBossReward());
        // Grey outside the activity's time and once the boss has been called. The start and stop
        // notices lead to refresh, so the button follows the time while the page is open.
        UIUtil::setGray(_call, !gang.isInActivityTime() || gang.firstBossIsCalled());
    }

    void showSuperCall() {
        auto& gang = the<GangManager>();
        const std::string& last = gang.getNearPlayer();
        // Without a last caller a word for "nobody yet" takes the place of the name.
        _near->text(L("GangBossPanel_player") + (last.empty() ? L("GangBossPanel_pauseNo") : last));
        showRewards(_superDrop, gang.getBossDropReward());
        showRewards(_superReward, gang.getBossReward(0));
        _offer->visible(!gang.getSuperBossState());
        _isCalled->visible(gang.getSuperBossState());
        UIUtil::setGray(_superCall, !gang.isInActivityTime());
    }

    // ---- feeding and calling it

    void feed() {
        // The highest level is tested before the food, so with a fully grown boss and no food the
        // player is told of the level. In both cases no request is sent; otherwise the page waits
        // for the answer to show the new experience.
        auto& gang = the<GangManager>();
        auto& tips = the<TipsWordManager>();
        if (gang.getBossLevel() >= gang.getBossUpdataMaxLevel()) return tips.showKey("GangBossPanel_maxBoss");
        if (the<BagManager>().getItemCount(gang.getFeedPropsId()) < 1) return tips.showKey("GangBossPanel_daojubuzu");
        request(CGFeedGangBossReq{});
    }

    // Who may call it and when, the server decides.
    void call() {
        // A tap after the boss has been called is dropped without a word.
        if (!the<GangManager>().firstBossIsCalled()) request(CGCallBossReq{GangBossCall::Normal});
    }

    // Gold is not looked at here: the player first sees the price, and superCall checks after his
    // YES, with the amount he holds by then.
    void askSuperCall() {
        the<AlertManager>().showAlert({.alertType = AlertType::SHOP_CLICK_BUY,
                                       .content = L("GangBossPanel_superTip", the<GangManager>().getBossCost()),
                                       .finishHandler = Callback<void(AlertMode)>{this,
                                                                                  [this](AlertMode answer) {
                                                                                      if (answer == AlertMode::YES)
                                                                                          superCall();
                                                                                  }},
                                       .yesLabel = L("consign_buy_buy"),
                                       .noLabel = L("common_cancel")});
    }
    void superCall() {
        // Having exactly the cost is enough. With less, the shortage is shown and nothing is
        // requested.
        if (GameUtil::getGoldCount() >= the<GangManager>().getBossCost())
            return request(CGCallBossReq{GangBossCall::Super});
        GameUtil::showGoldShortage();
    }

    // ---- what the server tells

    void onGCFeedGangBossRsp(const GCFeedGangBossRsp&) { refresh(); }
    void onGCCallBossRsp(const GCCallBossRsp& called) {
        // The page is drawn at once from what is known. After a paid call the guild's data is
        // asked for as well, and its answer draws the page a second time.
        refresh();
        if (called.bossType == GangBossCall::Super) request(CGGangInfoReq{}); // who has called it
    }
    void onGCGangInfoRsp(const GCGangInfoRsp&) { refresh(); }
    void onGCGangActivityStartNotify(const GCGangActivityStartNotify&) { refresh(); }
    void onGCGangActivityStopNotify(const GCGangActivityStopNotify&) { refresh(); }
    // Items can change often and touch just the count and the grey cell here, so the figures and
    // reward lists are left alone.
    void onGCItemChangeNotify(const GCItemChangeNotify&) { showFood(); }

    // These point to nodes in the tree under _root and are set once in the constructor. The code
    // here never removes those nodes, it just changes what they show, which keeps the pointers
    // valid between refreshes.
    BaseUpgradeViewPanel* _bosses;
    Node *_food, *_offer, *_isCalled;
    RichText* _held;
    ProgressBar* _bar;
    Label *_exp, *_near;
    ListView *_drop, *_superDrop, *_superReward;
    Button *_call, *_superCall;
};
ZK_PAGE(GangBossPanel)

} // namespace zk
