/*
 * Sells war chariots at the two sellers of the war, one for each side. Visiting a seller opens the
 * screen with the number from his id; a hero at the other side's seller gets no page and the
 * screen closes again. Otherwise the page shows the prices while the amount of his resources is
 * requested, and that answer is kept for the check at buying. Each way of paying is tested here
 * first, gold is also confirmed, and then the request goes out and the screen closes.
 */
#include "core/Language.h"
#include "core/Notices.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/World.h"
#include "loaddata/Battle.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/manager/AlertManager.h"
#include "module/manager/NpcVisit.h"
#include "module/modules/CopyModule/GangBattle/GangBattleToolPage.h"
#include "module/util/GameUtil.h"
#include "protocol/RoleProp.h"
#include "protocol/Territory.h"
#include "state/player/RoleManager.h"
#include "state/world/TaskFindWayManager.h"

namespace zk {

ZK_SPENDS(CGBuyChariotReq, GCBuyChariotRsp)

namespace {

enum : int { AttackingCamp = 11, DefendingCamp = 12, ByResources = 1, ByGold = 2, ByBoundGold = 3 };
// AskedByScreen goes out with the request and comes back in the answer, which tells this screen's
// answers from others. The page counts chariots as kinds 1 and 2, which are the ids 71 and 72
// here.
constexpr int AskedByScreen = 2, Chariots[] = {71, 72};
constexpr std::string_view Seller = "1601_NPC_"; // and the number of his side

// Turns the hero into a war chariot, for resources of the war or for gold.
class GangBattleToolModule : public UIModule {
public:
    bool renewPage() override { return false; } // the whole screen opens anew

protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&GangBattleToolModule::onResDataRsp, isRegister);
        addEvent(EventName::WORLD_ENTER_END, &GangBattleToolModule::onEntered, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // The number is compared as text, so "1" and "2" must match exactly.
        _npcId = loadData.as<GangBattleToolData>().npcId;
        // Forgets the amount of an earlier visit, so that buying with resources waits for a fresh
        // answer.
        _data.reset();
        int camp = the<RoleManager>().getCamp();
        // Closing is left to the scheduler, as the module is still in the middle of loading here.
        // Returning at once means that neither the page nor the request follows.
        if ((camp == AttackingCamp && _npcId != "1") || (camp == DefendingCamp && _npcId != "2"))
            return the<SchedulerCaller>().addCaller(OtherSide, {this, &GangBattleToolModule::closeSelf}, 1, 0);
        _pages.show("GangBattleToolPage", _root.get(), getToolInfo());
        request(CGLigeanceSelfResDataReq{AskedByScreen});
    }
    void doUnLoad(const Data& loadData) override {
        // Takes back the planned closing if the screen goes before it comes; otherwise it could
        // strike a later opening.
        the<SchedulerCaller>().removeCaller(OtherSide);
        _pages.dispose();
        UIModule::doUnLoad(loadData);
    }

private:
    static constexpr std::string_view OtherSide = "GangBattleToolModule:otherSide";

    static const LigeanceConfig& cfg() { return rowOrNone<LigeanceConfig>(); }
    // Kind must be 1 or 2, as it indexes Chariots directly. A chariot missing from the table
    // yields a default cost instead of reading past the end.
    static LigeanceConfig::ChariotCost costOf(int kind) {
        auto cost = cfg().chariotCost.find(Chariots[kind - 1]);
        return cost == cfg().chariotCost.end() ? LigeanceConfig::ChariotCost{} : cost->second;
    }
    GangBattleToolPageData getToolInfo() {
        return {.resList = {costOf(1), costOf(2)},
                .getFunc = {this, &GangBattleToolModule::gotoResPos},
                .exChangeFunc = {this, &GangBattleToolModule::exchangeTool},
                .closeFunc = {this, &GangBattleToolModule::onClose}};
    }
    void onEntered() { closeSelf(); } // the war is over for him
    // Answers with another origin are passed over, so _data holds only what this screen asked for.
    void onResDataRsp(const GCLigeanceSelfResDataRsp& own) {
        if (own.from == AskedByScreen) _data = own;
    }

    // Sends him to fight at the monsters of his own side, whichever chariot was tapped, and closes
    // the screen so that it doesn't cover the way.
    void gotoResPos(int) {
        bool attacks = the<RoleManager>().getCamp() == AttackingCamp;
        fightAt(attacks ? cfg().attackMonsterPosition : cfg().defendMonsterPosition);
        closeSelf();
    }

    // The hero's state is tested before the price, so an awakened hero gets that message whatever
    // he can pay. Gold branches off early because it has its own check and a question; the other
    // two ways are tested here and bought at once.
    void exchangeTool(int kind, int way) {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        if (!human) return;
        if (human->getAwakeId() > 0) return tellKey("bianshen_bianshenzhuangtaibunengbianche");
        LigeanceConfig::ChariotCost cost = costOf(kind);
        if (way == ByGold) return askForGold(kind, cost.gold);
        // Before the answer has come the amount is unknown, so the tap does nothing. The next line
        // relies on this, as it reads _data without asking.
        if (way == ByResources && !_data) return;
        if (way == ByResources && _data->res < cost.res) return tellKey("copy_tips_ziyuanbuzu");
        if (way == ByBoundGold && human->getProp(RoleProp::bindGold) < cost.bindGold)
            return tellKey("copy_tips_bangdingyuanbaobuzu");
        buy(kind, way);
    }
    // Too little gold ends it before the question is put. With enough, the request is sent only
    // from the alert's handler on YES; any other answer leaves the screen open and nothing bought.
    void askForGold(int kind, std::int64_t price) {
        if (GameUtil::getGoldCount() < price) return tellKey("copy_tips_yuanbaobuzu");
        std::string name = L("copy_tips_zhanche" + std::to_string(Chariots[kind - 1]));
        the<AlertManager>().showAlert({.alertType = "gang_battle_tool_use_gold",
                                       .content = L("copy_tips_goumaizhanchetixing", price, name),
                                       .finishHandler = {this,
                                                         [this, kind](AlertMode answer) {
                                                             if (answer == AlertMode::YES) buy(kind, ByGold);
                                                         }},
                                       .yesLabel = L("CommonProcessor_gouMai"),
                                       .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
    }
    // Here the kind becomes the chariot's id: kind 2 sends 72. The screen closes without waiting
    // for the answer.
    void buy(int kind, int way) {
        request(CGBuyChariotReq{Chariots[kind - 1], way});
        closeSelf();
    }

    ObjId _npcId;
    std::optional<GCLigeanceSelfResDataRsp> _data; // what he has gathered
};
ZK_MODULE(GangBattleToolModule)

const NpcVisit sellers(Seller, [](const ObjId& id) {
    // Cuts off the common beginning: "1601_NPC_2" leaves "2", which doLoad compares with the
    // hero's camp.
    the<ModuleManager>().open(GangBattleToolData{.npcId = id.substr(Seller.size())});
});

} // namespace
} // namespace zk
