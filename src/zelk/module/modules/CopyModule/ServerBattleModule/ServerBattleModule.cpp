/*
 * Adds to the shared siege screen what the siege between servers needs: signing up and cancelling,
 * the auction, the season's prizes and the figures of the two winners. The state lives in the
 * manager's record, which the methods read anew whenever they draw or decide. Loading builds the
 * extra buttons and asks for that record; its answer refreshes the screen and may go on to the
 * auction. Two flags remember that the auction is wanted, since its data also arrives unasked.
 */
#include "core/Language.h"
#include "core/Notices.h"
#include "engine/Button.h"
#include "loaddata/Battle.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/window/Window.h"
#include "module/manager/AlertManager.h"
#include "module/modules/CopyModule/LocalBattle/SiegeScreen.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameEnum.h"
#include "state/battle/ServerBattleManager.h"
#include "state/item/BagManager.h"

namespace zk {
namespace {

// The first two are sent in CGCrossSiegeApplyReq, while OpenAuction is compared with openPage of
// the load data, so it doesn't matter that it equals SignUp.
constexpr int SignUp = 1, Cancel = 2, OpenAuction = 1;
// The question is shown under this key and also taken away by it, so both places have to use the
// same one.
constexpr std::string_view CancelQuestion = "server_battle_cancel_apply";

// The siege between servers, in seasons of several rounds: players sign up for it.
class ServerBattleModule : public SiegeScreen {
public:
    ServerBattleModule()
        : SiegeScreen(
              {.texts = "serverbattle_",
               .screens = "ServerBattle",
               .icon = ENUM::ICON_ID::SERVERBATTLE,
               .cities = {"word/gongchengzhan_weicheng.png", "word/gongchengzhan_weicheng.png",
                          "word/gongchengzhan_weicheng.png", "word/gongchengzhan_zhucheng.png"},
               .titles = {"", "", "word/kuafugongchengzhan_weicheng.png", "word/kuafugongchengzhan_zhucheng.png"},
               .ownMark = "word/kuafugongchengzhan_benfuzhanling.png",
               .otherMark = "word/kuafugongchengzhan_tafuzhanling.png",
               .captions = {"word/kuafugongchengzhan_zi_tianxiachengzhu.png",
                            "word/kuafugongchengzhan_chengzhuxifu.png"},
               .stageHeight = 344,
               .isCross = true}) {}

protected:
    void registerAll(bool isRegister) override {
        SiegeScreen::registerAll(isRegister);
        registerCmd(&ServerBattleModule::onDataRsp, isRegister);
        registerCmd(&ServerBattleModule::onApplyRsp, isRegister);
        registerCmd(&ServerBattleModule::onTakeRewardRsp, isRegister);
        registerCmd(&ServerBattleModule::onInspireRsp, isRegister);
        registerCmd(&ServerBattleModule::onAuctionDataRsp, isRegister);
        registerCmd(&ServerBattleModule::onTakeGroupRewardRsp, isRegister);
    }
    void doLoad(const Data& loadData) override {
        _segRed = _asksAuction = false;
        // The wish is just noted here. The auction is asked for in onDataRsp, after the record has
        // come.
        _opensAuction = loadData.as<ServerBattleData>().openPage == OpenAuction;
        // The buttons below are put on _stage, and _join gets its handler, after the base class
        // has loaded.
        SiegeScreen::doLoad(loadData);
        auto* top = _stage->add<Button>(UIUtil::YELLOW)->face("word/kuafugongchengzhan_dianfengjiangli.png");
        top->name("topReward")->size(130, 52)->pos(288, -78)->onTap({this, &ServerBattleModule::showAuction});
        _season = _stage->add<Button>(UIUtil::YELLOW, L("serverbattle_saijijifenpaiming"), 20)->size(130, 52);
        _season->pos(288, -138)->onTap({this, [this](Button*) { open("SegReward"); }});
        _join->onTap({this, &ServerBattleModule::onJoinList});
        ask();
    }
    void doUnLoad(const Data& loadData) override {
        // The figures are disposed while the stage they stand on hasn't been unloaded yet.
        for (auto& figure : _figures) disposeFigure(figure);
        SiegeScreen::doUnLoad(loadData);
    }

    Standing standing() const override { return standingOf(record()); }
    bool isOwn(const SiegeCity& city) const override { return ServerBattleManager::isOwnServer(city.serverId); }
    bool hasToDo() const override { return the<ServerBattleManager>().hasToDo(); }
    // A city with server id 0 is held by nobody.
    bool isHeld(const SiegeCity& city) const override { return city.serverId != 0; }
    const std::vector<Reward>& battleRewards() const override { return cfg().allAwardsShow; }
    const std::vector<Reward>& inspireRewards() const override { return cfg().encoAwards; }
    void ask() override { request(CGGetCrossSiegeDataReq{}); }
    void takeReward(int city) override { request(CGGetCSDailyAwardReq{city}); }
    void showReward(int city) override;
    void sendInspire() override { request(CGInspireReq{}); }

    void updateEnterBtnInfo() override;
    void onEnter() override;
    void showWinners() override;

private:
    // This is a reference to the manager's own record, not a copy, so a later call sees what an
    // answer has changed meanwhile.
    static GCGetCrossSiegeDataRsp& record() { return the<ServerBattleManager>().getDataCenter(); }
    static const CrossSiegeConfig& cfg() { return the<ServerBattleManager>().getBaseCfg(); }
    static void disposeFigure(GameUtil::MoviePlayers& figure) {
        // The set is emptied before its parts are disposed, so no disposed part stays in it and it
        // can be filled again or disposed a second time.
        for (Ref<MoviePlayer>& part : std::exchange(figure, {})) part->dispose();
    }

    void onCancelAnswer(AlertMode answer) {
        // Any answer but yes leaves the sign-up as it is.
        if (answer != AlertMode::YES) return;
        tellKey("serverbattle_quxiaobaomingchenggong");
        request(CGCrossSiegeApplyReq{Cancel});
    }
    void onJoinList(Button*) {
        // The record tells whether there are players to show; while it names none, a message takes
        // the place of the screen and no list is asked for.
        if (record().joinList.empty()) return tellKey("serverbattle_mingdanweiding");
        open("Player");
        request(CGGetJoinListReq{});
    }
    void showAuction() {
        // Marks the next auction data as an answer to the player, so that it opens the window even
        // when that is closed.
        _asksAuction = true;
        request(CGGetAuctionDataReq{});
    }

    void onDataRsp(const GCGetCrossSiegeDataRsp&) {
        showSeasonRed();
        refresh();
        // The wish is used up by the first answer; later data refreshes the screen without opening
        // the auction again.
        if (std::exchange(_opensAuction, false)) showAuction();
    }
    void onApplyRsp(const GCCrossSiegeApplyRsp&) { updateEnterBtnInfo(); }
    void onTakeRewardRsp(const GCGetCSDailyAwardRsp& answer) { rewardTaken(answer.cityId); }
    void onInspireRsp(const GCInspireRsp&) { inspired(); }
    // The server also tells of it when somebody else has bid: that doesn't open it again for who has closed it.
    void onAuctionDataRsp(const GCGetAuctionDataRsp& answer) {
        bool isOpen = the<ModuleManager>().isOpen(ServerBattleTopRewardData::key);
        // The exchange has to stand first: behind isOpen it would be skipped for an open window,
        // and the flag left over would later open a closed one. An open window is opened again
        // with the new data.
        if (std::exchange(_asksAuction, false) || isOpen) the<ModuleManager>().open(ServerBattleTopRewardData{answer});
    }
    bool showSeasonRed() { // true when it has changed
        // The old value is swapped out so that it can be compared with the new one after the mark
        // has been drawn.
        bool wasRed = std::exchange(_segRed, the<ServerBattleManager>().hasGradeReward());
        UIUtil::updateObjRedWid(_season, _segRed);
        return wasRed != _segRed;
    }
    void onTakeGroupRewardRsp(const GCGetCsGradAwardsRsp&) {
        // The icon's mark is checked again just when the mark on the season button has changed,
        // for example when the last waiting prize was taken.
        if (showSeasonRed()) checkIcon();
    }

    Button* _season = nullptr;
    GameUtil::MoviePlayers _figures[2];
    bool _segRed = false;       // a grade's prize waits
    bool _opensAuction = false; // once its state is known
    bool _asksAuction = false;
};

void ServerBattleModule::showReward(int city) {
    CopyTipsData tips{.funcName = "showExpRewardTips", .title = text("dangqianjiangli")};
    // Cities count from 1, so city 1 is cityList[0]; a city of 0 would lead outside the list.
    for (const Reward& reward : record().cityList[std::size_t(city) - 1].rewardItems)
        if (const ItemConfig* item = the<BagManager>().getItemCfg(reward.itemId))
            tips.txtList.push_back(GameUtil::getQualityRGBString(item->quality, 2) + item->name + " #44403dx " +
                                   std::to_string(reward.count));
    the<ModuleManager>().open(tips);
}

// ---- signing up, and going in

void ServerBattleModule::updateEnterBtnInfo() {
    const GCGetCrossSiegeDataRsp& now = record();
    // The default holds for the states that none of the lines below names. Within the time for
    // signing up, the text offers the opposite of what the player has done: to sign up, or to
    // cancel.
    std::string_view key = "zhouliubaoming";
    if (now.state == SiegeState::SignUp) key = now.isApply ? "quxiaobaoming" : "woyaobaoming";
    if (now.state == SiegeState::SignUpOver) key = "baomingyijieshu";
    if (now.state == SiegeState::Battle) key = "jinruhuodong";
    // An open question about cancelling is removed once the state has moved on; otherwise a yes
    // could still send the cancelling.
    if (now.state != SiegeState::SignUp) the<AlertManager>().clearAlert(CancelQuestion); // too late for that
    _enter->text(text(key));
    // The button is grey when signing up is over, and also for a player who is signed up. For the
    // latter a tap still has a meaning: onEnter asks whether to cancel.
    _enter->grey(now.state == SiegeState::SignUpOver || (now.state == SiegeState::SignUp && now.isApply), true);
}

void ServerBattleModule::onEnter() {
    const GCGetCrossSiegeDataRsp& now = record();
    if (now.state == SiegeState::Battle) return enterCity();
    if (now.state == SiegeState::None || now.state == SiegeState::Auction) return tellKey("serverbattle_7tianhoukaiqi");
    // When signing up is over but the battle hasn't begun, a tap does nothing; the text on the
    // button already tells why.
    if (now.state != SiegeState::SignUp) return;
    if (!now.isApply) {
        tellKey("serverbattle_baomingchenggong");
        // The answer comes in through onApplyRsp, which draws the button anew from the record.
        return void(request(CGCrossSiegeApplyReq{SignUp}));
    }
    // Cancelling needs a second consent, so nothing is sent from here; onCancelAnswer does it
    // after a yes.
    the<AlertManager>().showAlert({.alertType = CancelQuestion,
                                   .content = L("serverbattle_shifouquxiaobaoming"),
                                   .finishHandler = {this, &ServerBattleModule::onCancelAnswer},
                                   .yesLabel = L("tips_sure")});
}

void ServerBattleModule::showWinners() {
    const GCGetCrossSiegeDataRsp& now = record();
    _window->setTitle(L("serverbattle_saijilun", GameUtil::numToChineseNum(now.season), now.round));
    for (int i = 0; i < 2; ++i) {
        const CrossSiegeWinner& winner = now.winPlayers[std::size_t(i)];
        showWinner(i, winner.gangName, winner.name);
        // The old figure goes before the name is checked, so a place that has no winner any more
        // is left empty. Without this step a second call would also lose the old parts without
        // disposing them.
        disposeFigure(_figures[i]);
        if (winner.name.empty()) continue;
        // The parts are kept so that the next call or doUnLoad can dispose them.
        _figures[i] =
            GameUtil::createRoleSpine(_winners[std::size_t(i)].place, {.scale = 1.2f,
                                                                       .career = winner.career,
                                                                       .avatarId = winner.looks.avatarId,
                                                                       .weaponId = winner.looks.weaponId,
                                                                       .wingId = winner.looks.wingId,
                                                                       .immYouId = winner.looks.immYouId,
                                                                       .immYouFairyId = winner.looks.immYouFairyId});
    }
}

} // namespace
ZK_MODULE(ServerBattleModule)
} // namespace zk
