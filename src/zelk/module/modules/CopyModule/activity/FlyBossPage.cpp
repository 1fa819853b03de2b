/*
 * Fills the common boss page from the ascension boss table, where a boss counts as dead once the
 * player has no tries left in its copy. showGroup works out tries and texts once and hands them
 * over, and the base class then calls limit, canEnter and fillState for what it draws. Two
 * conditions guard the way in, the ascension step kept in Boss::level and the player's own level,
 * which levelOf looks up again by copy. The guide's events choose a boss and start it through the
 * same enterClicked as the button.
 */
#include "base/Format.h"
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "module/common/GameUtilNodes.h"
#include "module/modules/CopyModule/activity/BossHallPage.h"
#include "module/util/Palette.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyUtil.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

// Bosses of ascension, each in a copy for one player. What he has left of them stays as it was when the hall opened.
class FlyBossPage : public BossHallPage {
public:
    explicit FlyBossPage(Node* container)
        : BossHallPage(container, {.enter = "word/fubenz-zi_jinrutiaozhan.png",
                                   .title = "word/feishengfuben_zi_feishengboss.png",
                                   .drops = "copy_new_gailvdiaoluo",
                                   .dead = "word/fubenz-yitongguan.png"}) {}

protected:
    void registerAll(bool isRegister) override {
        BossHallPage::registerAll(isRegister);
        addEvent(EventName::COPY_MODULE_SELECT_VIP_COPY, &FlyBossPage::onSelect, isRegister);
        addEvent(EventName::COPY_MODULE_VIP_START_BATTLE_EVENT, &FlyBossPage::onStart, isRegister);
    }

    void showGroup(int) override {
        std::vector<Boss> bosses;
        for (const FlyBossConfig* row : the<CopyManager>().getFlyBossConfig()) {
            // Rows with index 0 don't get into the list.
            if (!row->index) continue;
            int left = CopyUtil::getCopyTimes(row->copyId);
            bosses.push_back({.id = row->monsterId,
                              .sceneId = row->copyId,
                              .level = row->flyLevel,
                              .name = row->title,
                              .drops = row->rewardItems,
                              .isDead = left <= 0,
                              .state = L("copy_new_shengyucishu") + format("%s", left)});
        }
        showBosses(std::move(bosses), 1);
    }

    // The step is tested before the level, so a player who lacks both reads about the step first.
    // An empty text means nothing stands against him.
    std::string limit(const Boss& boss) const override {
        if (the<RoleManager>().getHumanData()->getFlyStep() < boss.level) return L("copy_new_feishengdengjibuzu2");
        return the<RoleManager>().getLevel() < levelOf(boss) ? L("skillUpRoleLvNotEoungh") : "";
    }
    // Tries that are used up block the button as well, though limit gives no reason for them.
    bool canEnter(const Boss& boss) const override { return !boss.isDead && limit(boss).empty(); }

    // Beside what is left of the day: what it takes.
    void fillState(ListRow& row, const Boss& boss, Point rightEnd) override {
        row.add<Label>(boss.state, 16, boss.isDead ? COLOR_Q_6 : COLOR_Q_11)->anchor(0, .5f)->pos(90, 42);
        auto* words = row.add<Label>(L("copy_new_jinrutiaojian") + L("copy_new_feisheng"), 16, COLOR_NEW_6);
        words->anchor(0, .5f)->pos(90, 20);
        // The number is a picture placed behind the words, so its position follows their width. It
        // is scaled to a height of 20: one 40 high and 30 wide gets scale 0.5, and the next label
        // starts 15 + 4 to the right of it. The max keeps an empty picture from dividing by zero.
        auto* place = row.add<Node>()->pos(94 + words->width(), 20);
        auto* step = GameUtil::numToPic(place, boss.level, NumCol::VIP, -3);
        float scale = 20 / std::max(1.f, step->height());
        step->scale(scale)->anchor(0, .5f);
        row.add<Label>(L("traning_jie"), 16, COLOR_NEW_6)
            ->anchor(0, .5f)
            ->pos(place->x() + step->width() * scale + 4, 20);
        // A level of 0 asks nothing of the player, so no label is added.
        if (int level = levelOf(boss))
            row.add<Label>(format("%s级", level), 18, COLOR_Q_6)->anchor(1, .5f)->pos(rightEnd.x, 68);
    }

    void enterClicked(const Boss& boss) override { enter({.worldId = boss.sceneId, .line = 1}); }

private:
    // Boss has room for one level only, and the step takes it. The scene id leads back to the
    // table row.
    static int levelOf(const Boss& boss) { // of the player, 0 for any
        for (const FlyBossConfig* row : the<CopyManager>().getFlyBossConfig())
            if (row->copyId == boss.sceneId) return row->level;
        return 0;
    }

    // The guide chooses one and goes there, whatever stands against it.
    void onSelect(const IndexEvent& event) { choose(event.index); }
    // Goes straight to enterClicked, which doesn't ask canEnter; with no boss chosen nothing
    // happens.
    void onStart() {
        if (const Boss* boss = chosen()) enterClicked(*boss);
    }
};

} // namespace

ZK_PAGE(FlyBossPage)

} // namespace zk
