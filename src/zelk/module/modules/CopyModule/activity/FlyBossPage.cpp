#include "base/Format.h"
#include "core/Language.h"
#include "events/Copy.h"
#include "module/modules/CopyModule/activity/BossHallPage.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyUtil.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

// Bosses of ascension, each in a copy for one player.
class FlyBossPage : public BossHallPage {
public:
    explicit FlyBossPage(Node* container) : BossHallPage(container, {.enter = "word/fubenz-zi_jinrutiaozhan.png"}) {}

protected:
    void showGroup(int) override {
        std::vector<Boss> bosses;
        for (const FlyBossConfig* row : the<CopyManager>().getFlyBossConfig()) {
            if (!row->index) continue;
            int left = CopyUtil::getCopyTimes(row->copyId);
            bosses.push_back({.id = row->monsterId,
                              .sceneId = row->copyId,
                              .level = row->flyLevel,
                              .name = row->title,
                              .need = L("copy_new_feisheng") + format("%s", row->flyLevel) + L("traning_jie"),
                              .drops = row->rewardItems,
                              .isDead = left <= 0,
                              .state = L("copy_new_shengyucishu") + format("%s", std::max(0, left))});
        }
        showBosses(std::move(bosses), 1);
    }

    std::string limit(const Boss& boss) const override {
        if (the<RoleManager>().getHumanData()->getFlyStep() < boss.level) return L("copy_new_feishengdengjibuzu2");
        for (const FlyBossConfig* row : the<CopyManager>().getFlyBossConfig())
            if (row->copyId == boss.sceneId && the<RoleManager>().getLevel() < row->level)
                return L("skillUpRoleLvNotEoungh");
        return boss.isDead ? boss.state : "";
    }

    void enterClicked(const Boss& boss) override { enter(boss.sceneId); }
};

} // namespace

ZK_PAGE(FlyBossPage)

} // namespace zk
