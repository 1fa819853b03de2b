/*
 * Two boss pages built on BossHallPage, one opening bosses by player level and the other by
 * ascension step. Both take their bosses from a config table, add what each one requires, show
 * them at once with the best match chosen, and only then ask the server for their states. The
 * answer updates the bosses already shown. Clicks on enter are judged by the states known at that
 * moment.
 */
#include "base/Format.h"
#include "core/Language.h"
#include "module/manager/AlertType.h"
#include "module/modules/CopyModule/activity/BossHallPage.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

// Bosses that open by the player's level.
class WorldBossPage : public BossHallPage {
public:
    explicit WorldBossPage(Node* container)
        : BossHallPage(
              container,
              {.enter = "word/shijieboss_zi_qianwangjisha.png", .hint = "copy_new_boss_suaxin", .isUpright = true}) {}

protected:
    void registerAll(bool isRegister) override { registerCmd(&WorldBossPage::onStates, isRegister); }

    void showGroup(int) override {
        auto bosses = bossesOf<BossConfig>();
        auto& copies = the<CopyManager>();
        int level = the<RoleManager>().getLevel();
        for (Boss& boss : bosses) {
            // A copy without reward descriptions, or no copy at all, leaves the drops as
            // bossesOf() gave them.
            if (const CopyConfig* copy = copies.getCopyCfg(copies.getCopyId(boss.sceneId));
                copy && !copy->rewardDescList.empty())
                boss.drops = copy->rewardDescList;
            boss.need = format("%s", boss.level) + L("skillUpLevel");
            boss.isTooStrong = level < boss.level;
            // Until the server answers, each boss is shown as present; onStates() then corrects
            // those that aren't.
            boss.isCross = boss.isDead = false;
            boss.state = L("copyWorldBossAlreadyRefresh");
        }
        // Worked out in a statement of its own, because the next line moves the bosses away and
        // the order in which arguments are evaluated isn't fixed.
        int best = lastFor(bosses, level);
        showBosses(std::move(bosses), best);
        request(CGGetBossInfoReq{});
    }

    void enterClicked(const Boss& boss) override {
        if (!isElsewhere(boss)) return;
        // The level comes first, so a player who is too weak is refused whether the boss lives or
        // not. A dead boss doesn't bar the way; he is only asked whether he wants to go.
        if (the<RoleManager>().getLevel() < boss.level) refuse("copy_tips_dengjibuzu");
        else if (boss.isDead)
            ask(AlertType::WORLD_BOSS_NOT_REFRESH, L("copyWorldBossNotRefreshAsk", boss.name), boss.sceneId, false);
        else enter({.worldId = boss.sceneId});
    }

private:
    void onStates(const GCGetBossInfoRsp& answer) {
        // Changes the shown bosses in place, so their order stays and a refresh is enough.
        for (Boss& boss : bosses()) {
            auto found = answer.bossList.find(boss.id);
            // Only the value 1 means present. A boss missing from the answer counts as dead.
            boss.isDead = found == answer.bossList.end() || found->second != 1;
            boss.state = boss.isDead ? "" : L("copyWorldBossAlreadyRefresh");
        }
        refresh();
    }
};

// Bosses that open by his ascension, where players of all servers may meet.
class WorldBossPage2 : public BossHallPage {
public:
    explicit WorldBossPage2(Node* container)
        : BossHallPage(container, {.enter = "word/shijieboss_zi_qianwangjisha.png",
                                   .hint = "copy_new_boss2_suaxin",
                                   .hasScore = true,
                                   .ruleTitle = "copyRuleBOSS2Title",
                                   .rule = "copyRuleBOSS2Rule",
                                   .isUpright = true}) {}

protected:
    void registerAll(bool isRegister) override {
        BossHallPage::registerAll(isRegister);
        registerCmd(&WorldBossPage2::onStates, isRegister);
    }

    void showGroup(int) override {
        auto bosses = bossesOf<Boss2Config>();
        // Here a boss's level is an ascension step, compared with getFlyStep() and not with the
        // player's level.
        for (Boss& boss : bosses) boss.need = L(format("copy_new_level_%s", boss.level));
        int best = lastFor(bosses, the<RoleManager>().getHumanData()->getFlyStep());
        showBosses(std::move(bosses), best);
        request(CGGetNewBossInfoReq{});
    }

    void enterClicked(const Boss& boss) override {
        if (!isElsewhere(boss)) return;
        if (the<RoleManager>().getHumanData()->getFlyStep() < boss.level) refuse("copy_tips_feishegndengjibuzu");
        else if (boss.isCross) ask("world_boss_enter_copy", L("copy_new_kuafubosstishi"), boss.sceneId, true);
        else if (boss.isDead)
            ask(AlertType::WORLD_BOSS_NOT_REFRESH, L("copyWorldBossNotRefreshAsk", boss.name), boss.sceneId, false);
        else enter({.worldId = boss.sceneId});
    }

private:
    void onStates(const GCGetNewBossInfoRsp& answer) { showStates(answer.bossList); }
};

} // namespace

ZK_PAGE(WorldBossPage)
ZK_PAGE(WorldBossPage2)

} // namespace zk
