/*
 * Shows what the player's present rank earns, a preview list of the rank brackets, and a countdown
 * to the server's next midnight. Loading collects pointers to the table's rows, finds the player's
 * bracket, and only then drops the closing row, so that the list shows real brackets alone. The
 * countdown is written once at load and then by a timer, which is removed at unload by the same
 * name.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Arena.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/RewardRow.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/player/RoleManager.h"
#include "tables/Battle.h"
#include "tables/Role.h"

#include <cmath>

namespace zk {

using namespace Palette;

static constexpr std::string_view RewardTimer = "ArenaRewardRuleModule.onRewardTiming";
static constexpr Size Row{390, 90};

// What the ranks of the arena pay each midnight.
class ArenaRewardRuleModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &ArenaRewardRuleModule::onClose});
        auto* window =
            _root->add<Window>(Size{760, 500}, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true});
        window->onClose({this, &ArenaRewardRuleModule::onClose});
        // The last row only closes the table.
        _brackets.clear();
        for (auto& [key, bracket] : require<ArenaRewardConfig>()) _brackets.push_back(&bracket);
        // The lookup needs the closing row as the upper bound of the last real bracket, so it has
        // to run before the pop_back.
        const ArenaRewardConfig* own = bracketOf(loadData.as<ArenaRewardRuleData>().rank);
        if (!_brackets.empty()) _brackets.pop_back();

        window->add<Label>(L("arenarewardrule_title"), 24, COLOR_NEW_6)->pos(-215, 200);
        window->add<RichText>(L("arenarewardrule_desc"), 18, COLOR_NEW_5)->wrap(200)->anchor(.5f, 1)->pos(-215, 176);
        window->add<Label>(L("arenarewardrule_dangqianjiangli"), 20, COLOR_NEW_6)->pos(-215, -66);
        // No reward row is made when the table has fewer than two rows, since then there is no
        // bracket to show.
        if (own)
            window->add<RewardRow>(RewardRowOptions{.scale = .9f, .most = 3})->pos(-215, -124)->show(own->itemReward);
        _left = window->add<Label>("", 18, COLOR_Q_3);
        _left->pos(-215, -188);
        window->add<Label>(L("arenarewardrule_jiangliyulang"), 20, COLOR_NEW_6)->pos(140, 200);
        auto* list = window->add<ListView>(Size{Row.width, 390}, Row.height);
        list->anchor(.5f, .5f)->pos(140, -12);
        list->rows({this, [this] { return int(_brackets.size()); }}, {this, &ArenaRewardRuleModule::fillRow});
        // Fills the label at once, so it does not stay blank until the timer first fires. _left
        // has to be set by then.
        showLeft();
        the<SchedulerCaller>().addCaller(RewardTimer, {this, &ArenaRewardRuleModule::showLeft}, 0, 1);
    }

    void doUnLoad(const Data& loadData) override {
        the<SchedulerCaller>().removeCaller(RewardTimer);
        UIModule::doUnLoad(loadData);
    }

private:
    // A row's ranking is the first rank of its bracket, and rows must ascend. With rankings 1, 2,
    // 3, 10, rank 5 meets 10 first and gets the row of 3. Rank 50 meets nothing greater and also
    // gets the row of 3, the last before the closing one.
    const ArenaRewardConfig* bracketOf(int rank) const {
        if (_brackets.size() < 2) return nullptr;
        for (std::size_t i = 1; i < _brackets.size(); ++i)
            if (_brackets[i]->ranking > rank) return _brackets[i - 1];
        return _brackets[_brackets.size() - 2];
    }
    void fillRow(ListRow& row) {
        const ArenaRewardConfig& bracket = *_brackets[std::size_t(row.index() - 1)];
        row.removeChildren();
        row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{Row.width, Row.height - 4})->anchor(0, 0);
        row.add<RichText>("#a8118d" + bracket.name, 18)->anchor(0, .5f)->pos(14, 43);
        row.add<RewardRow>(RewardRowOptions{.scale = .9f, .most = 3})->pos(264, 43)->show(bracket.itemReward);
    }
    // Until midnight where the server stands.
    void showLeft() {
        constexpr std::int64_t Day = 86400;
        // The zone is in hours and may be a fraction: 5.5 gives 19800 seconds.
        std::int64_t zone = std::llround(the<RoleManager>().getGlobalconfig().serverTimeZone * 3600);
        // Adding a day before the second modulo keeps the result from 0 to 86399 even for a
        // negative sum. With 50000 seconds into the UTC day and zone 8, today is 78800 and 7600
        // seconds are left. Exactly at midnight the outer modulo below shows 0, not a full day.
        std::int64_t today = ((the<SchedulerCaller>().getServerTime() + zone) % Day + Day) % Day;
        _left->text(L("arenarewardrule_daojishi") + GameUtil::getTimerString(double((Day - today) % Day)));
    }

    std::vector<const ArenaRewardConfig*> _brackets;
    Ref<Label> _left;
};
ZK_MODULE(ArenaRewardRuleModule)

} // namespace zk
