#include "base/Format.h"
#include "core/Language.h"
#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"
#include "module/modules/CopyModule/activity/BossHallPage.h"
#include "module/util/GameUtil.h"
#include "state/player/RoleManager.h"

#include <cmath>
#include <set>

namespace zk {
namespace {

constexpr int TooTired = 200;
constexpr std::string_view Question = "goldvip_boss_enter_copy", Membership = "GoldVip";

// Bosses for gold members, of two ranks.
class GoldVipBossPage : public BossHallPage {
public:
    explicit GoldVipBossPage(Node* container)
        : BossHallPage(container, {.enter = "word/huiyuanmijing_zi_jinrutiaozhan.png",
                                   .hasScore = true,
                                   .tabs = {"黄金秘境", "超级秘境"}}) {}

protected:
    void registerAll(bool isRegister) override {
        BossHallPage::registerAll(isRegister);
        registerCmd(&GoldVipBossPage::onStates, isRegister);
        registerCmd(&GoldVipBossPage::onLife, isRegister);
    }

    void showGroup(int group) override {
        auto bosses = group == 1 ? bossesOf<Boss5Config>() : bossesOf<Boss4Config>();
        std::set<int> scenes;
        for (Boss& boss : bosses) {
            boss.isDead = false;
            boss.need = L("copy_goldvipboss_huiyuan") + format("%s", boss.level);
            scenes.insert(boss.sceneId);
        }
        showBosses(std::move(bosses), 1);
        showNeed(L("copy_goldvipboss_jinrutiaojian") + L("copy_goldvipboss_huiyuan") + format("%s", group));
        request(CGGetFourBossInfoReq{typeOf(group), {scenes.begin(), scenes.end()}});
    }

    void enterClicked(const Boss& boss) override {
        if (!isElsewhere(boss)) return;
        const PlayerRecord& player = *the<RoleManager>().getHumanData();
        if (player.getGoldMember() < boss.level) return offerMembership(boss.level);
        if (group() == 2 && player.getFatigueValue() >= TooTired) refuse("copy_tips_pilaodudiyujinru");
        else if (group() == 2 && isTired()) refuse("copy_tips_pilaodaojishiwankejin");
        else request(CGGetFourBossSceneReq{boss.sceneId, boss.id});
    }

private:
    static VipBossType typeOf(int group) { return group == 1 ? VipBossType::Gold : VipBossType::Super; }

    void offerMembership(int level) {
        the<AlertManager>().showAlert({.alertType = Question,
                                       .content = L(format("copy_goldvipboss_bumanzu%s", level)),
                                       .finishHandler = {this, [](AlertMode answer) {
                                                             if (answer == AlertMode::YES)
                                                                 the<ModuleManager>().openOrTell(Membership);
                                                         }}});
    }

    void onStates(const GCGetFourBossInfoRsp& answer) {
        if (answer.bossType == typeOf(group())) showStates(answer.bossList);
    }

    void onLife(const GCGetFourBossSceneRsp& answer) {
        const Boss* boss = chosen();
        if (!boss) return;
        auto life = answer.monsterHpMap.find(boss->id);
        int percent = life == answer.monsterHpMap.end() ? 0 : int(std::clamp(life->second, 0., 1.) * 100);
        if (percent > 0) ask(Question, L("copy_goldvipboss_jinrutishi1", percent), boss->sceneId, true);
        else if (boss->backAt > 0) {
            int minutes = int(std::max(0., boss->backAt - GameUtil::getTimerS()) / 60);
            ask(Question, L("copy_goldvipboss_jinrutishi2", minutes), boss->sceneId, true);
        } else
            ask(AlertType::WORLD_BOSS_NOT_REFRESH, L("copyWorldBossNotRefreshAsk", boss->name), boss->sceneId, false);
    }
};

} // namespace

ZK_PAGE(GoldVipBossPage)

} // namespace zk
