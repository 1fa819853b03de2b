/*
 * Offers a button that takes the player home after a row of checks, which may end the tap with a
 * hint or with a question about paying. A yes to the question leads through a check of the money
 * to a request, and the move home then waits for the server's message in one of the two handlers.
 * The list of homes is requested on load, and the checks on the home itself depend on it.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Sprite.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/UIUtil.h"
#include "state/people/HomelandManager.h"
#include "state/player/RoleManager.h"

namespace zk {

// The way into the player's own home, which is built or unsealed first where that is missing.
class HomePanel : public BasePage {
public:
    explicit HomePanel(Node* container) : BasePage(container) {
        _root->add<Sprite>("image/queqiao_jiayuan.png");
        _root->add<Button>(UIUtil::GREEN, "进入家园")->size(140, 60)->pos(0, -176)->onTap({this, &HomePanel::enter});
    }

protected:
    void registerAll(bool isRegister) override {
        BasePage::registerAll(isRegister);
        registerCmd(&HomePanel::onGCBuildHomeNotify, isRegister);
        registerCmd(&HomePanel::onGCHomeOpenRsp, isRegister);
    }
    void doLoad(const Data&) override { the<HomelandManager>().onRequestListData(); }

private:
    void enter() {
        auto& homes = the<HomelandManager>();
        auto& tips = the<TipsWordManager>();
        const PlayerRecord* player = the<RoleManager>().getHumanData();
        int level = homes.getHomeOpenLevel();
        // Without a record there is no level to compare, so the tap does nothing.
        if (!player) return;
        if (player->getLevel() < level) return tips.showWord(std::to_string(level) + "级方可进入家园");
        if (!homes.isListKnown()) return tips.showWord("正在读取家园信息，请稍后再试");
        // A missing home must be ruled out before the lines below ask for its state and its scene
        // line.
        if (!homes.isCreateMyHome())
            return ask("您的家园尚未创建，是否消耗#0b8109" + homes.getResumeTextByUpgradeType(1, 1) + "#44403d进行创建",
                       homes.getUpgradeCostUpgradeType(1, 1),
                       {this, [this] { request(CGBuildHomeReq{.name = "洞天仙境"}); }});
        if (homes.getPlayerHomeStateByPlayerId(the<RoleManager>().getPlayerId()) == HomeState::TempClose) {
            Price cost = homes.getUnLockHomeCost();
            return ask("您的家园已荒废，是否消耗#0b8109" + std::to_string(cost.amount) +
                           GameUtil::getPropName(cost.currency) + "#44403d进行解封",
                       cost, {this, [this] { request(CGHomeOpenReq{}); }});
        }
        // A line of 0 counts as no place to go to, so goHome() isn't reached with it.
        if (!homes.getMyHomeSceneLine()) return tips.showWord("家园暂不开放");
        goHome();
    }

    // Runs pay only after two answers of YES: the player's to the question, then that of the money
    // check. The callbacks hold copies of cost and pay, because both may be locals of enter() that
    // are gone by the time the player answers.
    void ask(const std::string& question, const Price& cost, Callback<void()> pay) {
        auto onAnswer = [this, cost, pay](AlertMode answer) {
            if (answer != AlertMode::YES) return;
            auto onChecked = [pay](AlertMode canPay) {
                if (canPay == AlertMode::YES) pay();
            };
            // Both kinds of gold share one check, with useBind set; another currency goes to the
            // coin check, which has to be told which one it is.
            if (cost.currency == RoleProp::gold || cost.currency == RoleProp::bindGold)
                GameUtil::checkGoldEnough(
                    {.needGoldCount = cost.amount, .useBind = 1, .finishHandler = {this, onChecked}});
            else
                GameUtil::checkCoinEnough(
                    {.coinType = cost.currency, .needCount = cost.amount, .finishHandler = {this, onChecked}});
        };
        the<AlertManager>().showAlert({.alertType = AlertType::Teams_Apply_TIPS,
                                       .content = question,
                                       .finishHandler = {this, onAnswer},
                                       .yesLabel = L("CompoundProcessor_yes"),
                                       .noLabel = L("CompoundProcessor_no"),
                                       .size = {480, 270},
                                       .btnConY = -90});
    }

    void goHome() {
        the<HomelandManager>().gotoHomeScene(the<HomelandManager>().getMyHomeSceneLine());
        for (std::string_view key : {"Home", "MagpieFestival"}) the<ModuleManager>().close(key);
    }

    void onGCBuildHomeNotify(const GCBuildHomeNotify& built) {
        // The notice carries the owner's id, and one about somebody else's home mustn't move this
        // player.
        if (built.buildData.playerId == the<RoleManager>().getPlayerId()) goHome();
    }
    void onGCHomeOpenRsp(const GCHomeOpenRsp&) {
        the<TipsWordManager>().showWord("恭喜家园已解封");
        goHome();
    }
};
ZK_PAGE(HomePanel)

} // namespace zk
