#include "base/Format.h"
#include "core/Language.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/modules/CopyModule/activity/BossHallPage.h"
#include "module/modules/CopyModule/processor/OpenBossProcessor.h"
#include "module/util/GameUtil.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/VipManager.h"

namespace zk {
namespace {

constexpr int MinLevel = 56, TiredFrom = 3, LastDay = 10;

// A layer of the secret realm: who may enter it freely, and what it costs the others.
struct Layer {
    int copyId, vipLevel;
    std::int64_t price;
    std::string_view need, question, alertType;
};
constexpr Layer Layers[] = {
    {1901, 0, 0, "copy_tips_level_enter_mijing", "copy_tips_full_weary_mijing", "showEnterFamBoss"},
    {1902, 2, 100, "copy_tips_enter_mijing_vip", "copy_tips_enter_mijing_vip1", "showEnterVIPBoss"},
    {1903, 4, 200, "copy_tips_enter_mijing_gold", "copy_tips_enter_mijing_gold1", "showEnterGoldVipBoss"},
};

std::vector<std::string> layerNames() {
    std::vector<std::string> names;
    for (int i = 1; i <= int(std::size(Layers)); ++i) names.push_back(L("copy_new_ceng", L(format("number_%s", i))));
    return names;
}

// Bosses of the secret realm, which is there in the first days of a server.
class OpenServerFamBossPage : public BossHallPage {
public:
    explicit OpenServerFamBossPage(Node* container)
        : BossHallPage(container, {.enter = "word/shijieboss_zi_qianwangjisha.png", .tabs = layerNames()}) {}

    void load(const Data& loadData) override {
        if (isLoaded()) return;
        _states = new OpenBossProcessor;
        _states->load();
        BossHallPage::load(loadData);
    }
    void unload() override {
        if (_states) std::exchange(_states, {})->dispose();
        BossHallPage::unload();
    }

protected:
    void showGroup(int group) override {
        showBosses({}, 0);
        const Layer& layer = Layers[group - 1];
        showNeed(L(layer.need));
        if (GameUtil::getOpenServerDay() > LastDay) return;
        _states->askBossStatus(layer.copyId, {this, &OpenServerFamBossPage::onStates});
    }

    void enterClicked(const Boss& boss) override {
        if (boss.backAt <= GameUtil::getTimerS()) return goOn(boss.sceneId);
        the<AlertManager>().showAlert({.alertType = "fam_boss_enter_copy",
                                       .content = L("copy_tips_enter_mijing", boss.state),
                                       .finishHandler = {this,
                                                         [this, sceneId = boss.sceneId](AlertMode answer) {
                                                             if (answer == AlertMode::YES) goOn(sceneId);
                                                         }},
                                       .size = {465, 235},
                                       .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
    }

private:
    void onStates(OpenBossProcessor& states) {
        int day = GameUtil::getOpenServerDay();
        std::vector<Boss> bosses;
        for (const auto& row : states.getCurrentLayerBossList()) {
            const MonsterConfig* monster = the<CopyManager>().getMonsterCfg(row.bossId);
            Boss boss{.id = row.bossId, .sceneId = row.sceneId, .name = monster ? monster->name : ""};
            if (auto today = row.showItemList.find(day); today != row.showItemList.end()) boss.drops = today->second;
            bosses.push_back(std::move(boss));
        }
        showBosses(std::move(bosses), 1);
        showStates(states.getCurrentLayerBossStatus());
    }

    void goOn(int sceneId) {
        const PlayerRecord& player = *the<RoleManager>().getHumanData();
        const Layer& layer = Layers[group() - 1];
        if (the<RoleManager>().getLevel() < MinLevel) return void(refuse("skillUpRoleLvNotEoungh"));
        if (!layer.price) {
            if (player.getFatigueSecondValue() < TiredFrom) enter(sceneId);
            else ask(layer.alertType, L(layer.question), sceneId, false);
            return;
        }
        if (the<VipManager>().getVipLevel() >= layer.vipLevel) return enter(sceneId);
        const CopyConfig* copy = the<CopyManager>().getCopyCfg(sceneId);
        the<AlertManager>().showAlert({.alertType = layer.alertType,
                                       .content = L(layer.question, copy ? copy->name : ""),
                                       .finishHandler = {this, [this, sceneId, price = layer.price](AlertMode answer) {
                                                             if (answer == AlertMode::YES) pay(sceneId, price);
                                                         }}});
    }

    void pay(int sceneId, std::int64_t price) {
        GameUtil::checkGoldEnough(
            {.needGoldCount = price, .useBind = 1, .finishHandler = {this, [this, sceneId](AlertMode answer) {
                                                                         if (answer == AlertMode::YES)
                                                                             enter(sceneId, 2);
                                                                     }}});
    }

    Ref<OpenBossProcessor> _states;
};

} // namespace

ZK_PAGE(OpenServerFamBossPage)

} // namespace zk
