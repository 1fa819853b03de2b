/*
 * Serves two groups of bosses, each from its own table, and keeps both up to date while one is
 * shown. doLoad reads the tables and asks for the states of both groups, and onStates writes the
 * answer into the stored group and, when it is on view, into the list as well. A tap on the button
 * checks place, membership and, for the second group, fatigue before it requests the boss's life.
 * onLife then words the question according to whether the boss lives, is due back or neither.
 */
#include "base/Format.h"
#include "core/Language.h"
#include "engine/RichText.h"
#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"
#include "module/modules/CopyModule/activity/BossHallPage.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/player/RoleManager.h"

#include <cmath>
#include <set>

namespace zk {
namespace {

constexpr int Groups = 2, Super = 2, TooTired = 200;
constexpr std::string_view Question = "goldvip_boss_enter_copy", Membership = "GoldVip";
// Bosses for gold members, of two ranks.
class GoldVipBossPage : public BossHallPage {
public:
    explicit GoldVipBossPage(Node* container)
        : BossHallPage(container, {.enter = "word/huiyuanmijing_zi_jinrutiaozhan.png",
                                   .hasScore = true,
                                   .tabs = {L("copy_goldvipboss_huiyuan1"), L("copy_goldvipboss_huiyuan2")},
                                   .drops = "word/huiyuanmijing_zi_youjilvdiaoduo.png",
                                   .isUpright = true}) {}

protected:
    void registerAll(bool isRegister) override {
        BossHallPage::registerAll(isRegister);
        registerCmd(&GoldVipBossPage::onStates, isRegister);
        registerCmd(&GoldVipBossPage::onLife, isRegister);
    }

    // Both are asked for at once, so that each is up to date when it is chosen.
    void doLoad(const Data&) override {
        _groups[0] = bossesOf<Boss5Config>(), _groups[1] = bossesOf<Boss4Config>();
        for (int group = 1; group <= Groups; ++group) {
            // Several bosses may share a scene, and the set asks for each scene once: bosses in
            // 10, 10 and 11 request 10 and 11.
            std::set<int> scenes;
            for (Boss& boss : _groups[group - 1]) boss.isDead = false, scenes.insert(boss.sceneId);
            request(CGGetFourBossInfoReq{typeOf(group), {scenes.begin(), scenes.end()}});
        }
    }

    void showGroup(int group) override {
        // The list gets a copy. The stored group keeps its own states, so going back to it shows
        // what was last heard. Groups count from 1, the array from 0.
        showBosses(_groups[group - 1], 1);
        need()->set(L("copy_goldvipboss_jinrutiaojian") + "#ffd75e<line:GoldVip>" +
                    L(format("copy_goldvipboss_huiyuan%s", group)));
        need()->onLink({this, [](const LinkEvent&) { the<ModuleManager>().openOrTell(Membership); }});
    }

    void enterClicked(const Boss& boss) override {
        // False means he stands in that scene already, which ends the tap.
        if (!isElsewhere(boss)) return;
        const PlayerRecord& player = *the<RoleManager>().getHumanData();
        // Boss::level is the rank of membership here. Too low a rank leads to an offer instead of
        // a refusal, and it is tested in both groups; fatigue matters only in the second, where
        // 200 is already too much.
        if (player.getGoldMember() < boss.level) return offerMembership(boss.level);
        if (group() == Super && player.getFatigueValue() >= TooTired) refuse("copy_tips_pilaodudiyujinru");
        else if (group() == Super && isTired()) refuse("copy_tips_pilaodaojishiwankejin");
        else request(CGGetFourBossSceneReq{boss.sceneId, boss.id});
    }

private:
    static VipBossType typeOf(int group) { return group == Super ? VipBossType::Super : VipBossType::Gold; }

    void offerMembership(int level) {
        the<AlertManager>().showAlert({.alertType = Question,
                                       .content = L(format("copy_goldvipboss_bumanzu%s", level)),
                                       .finishHandler = {this, [](AlertMode answer) {
                                                             if (answer == AlertMode::YES)
                                                                 the<ModuleManager>().openOrTell(Membership);
                                                         }}});
    }

    void onStates(const GCGetFourBossInfoRsp& answer) {
        // The group that isn't on view is updated too, since it won't be asked for again when its
        // tab is chosen.
        for (int group = 1; group <= Groups; ++group)
            if (typeOf(group) == answer.bossType) setStates(_groups[group - 1], answer.bossList);
        if (typeOf(group()) == answer.bossType) showStates(answer.bossList);
    }

    void onLife(const GCGetFourBossSceneRsp& answer) {
        const Boss* boss = chosen();
        if (!boss) return;
        auto life = answer.monsterHpMap.find(boss->id);
        // A boss missing from the answer counts as having no life. The percentage is cut and not
        // rounded: 0.456 gives 45, and anything below 0.01 gives 0 and falls through to the
        // questions for a fallen boss.
        int percent = life == answer.monsterHpMap.end() ? 0 : int(std::clamp(life->second, 0., 1.) * 100);
        if (percent > 0) ask(Question, L("copy_goldvipboss_jinrutishi1", percent), boss->sceneId, true);
        else if (boss->backAt > 0) {
            // Whole minutes, rounded down: 150 seconds give 2 and 59 give 0. The max covers a time
            // that has just passed.
            int minutes = int(std::max(0., boss->backAt - GameUtil::getTimerS()) / 60);
            ask(Question, L("copy_goldvipboss_jinrutishi2", minutes), boss->sceneId, true);
        } else
            ask(AlertType::WORLD_BOSS_NOT_REFRESH, L("copyWorldBossNotRefreshAsk", boss->name), boss->sceneId, false);
    }

    std::vector<Boss> _groups[Groups];
};

} // namespace

ZK_PAGE(GoldVipBossPage)

} // namespace zk
