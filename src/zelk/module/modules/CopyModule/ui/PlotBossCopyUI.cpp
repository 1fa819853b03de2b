/*
 * Shows one floor of a climb beside the fight. initUI finds the floor by the player's copy id and
 * lays out the lines; updateUI then fills in the condition on each state, and the exit's time and
 * the next title when the wave changes. Without a matching floor _cfg stays null: the headings
 * still appear, but rewards and title are left out. Leaving asks the server for the tower's info
 * again.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/Action.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/GameUtilNodes.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/CopyModule/ui/RewardBox.h"
#include "protocol/Tower.h"
#include "state/copy/CopyManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "tables/Monster.h"

#include <algorithm>

namespace zk {
namespace {

// A floor of the climb: its boss, what it brings, and the title that comes next.
class PlotBossCopyUI : public CopyInfoUI {
public:
    void updateUI(const GCGetCopyInfoRsp& state, const CopyConfig* copy, const WorldConfig*) override {
        // _curWave is empty at first, so the first state counts as a change whatever its wave is.
        if (_curWave != state.wave) {
            _curWave = state.wave;
            the<CopyManager>().showExitBtn(true, state.time);
            showNextTitle(state.wave);
        }
        // The copy's own condition goes before the boss's name. With neither, the line stays as it
        // was.
        std::string target = copy ? copy->conditionStr : "";
        const MonsterConfig* boss = _cfg ? the<CopyManager>().getMonsterCfg(_cfg->monsterId) : nullptr;
        if (target.empty() && boss) target = boss->name;
        // The comparison serves as the number done out of 1: 0 while a monster is left, 1 after
        // that.
        if (!target.empty()) _condition->set(L("copy_new_jisha", target, state.monsterCount < 1, 1));
    }
    void dispose() override {
        if (!isDisposed()) {
            request(CGGetPlotTowerInfoReq{});
            the<CopyManager>().showExitBtn(false);
        }
        CopyInfoUI::dispose();
    }

protected:
    void initUI() override {
        auto& copies = the<CopyManager>();
        std::vector<CopyClimbConfig*> floors = copies.getCopyClimbCfg();
        auto at = std::ranges::find(floors, the<RoleManager>().getCopyId(), &CopyClimbConfig::copyId);
        // The position in the list is also the number of floors before this one: the first floor
        // gives 0.
        if (at != floors.end()) _cfg = *at, _before = int(at - floors.begin());
        addGround(250);
        addHeading(20, L("copy_new_xunxianwendao", _cfg ? std::to_string(_cfg->num) : ""));
        addHeading(46, L("copy_new_tongguantiaojian"));
        _condition = addLine(70, "", 16);
        addHeading(94, L("copy_new_tongguanjiangli"));
        auto* box = _root->add<RewardBox>(RewardBoxOptions{.view = {210, 70}, .columns = 3, .scale = .8f, .step = 70});
        box->pos((PanelWidth - 206) / 2, -108);
        _next = addLine(232, "", 16);
        // Comes before the return below, so it is switched on even when the floor is not found.
        the<HangupManager>().setHangup(true);
        if (!_cfg) return;
        box->show(_cfg->dailyReward);
        // From here on at points to a real floor, so stepping past it is allowed. On the last one
        // there is no next, and cantoId falls back to 1.
        bool hasNext = std::next(at) != floors.end();
        copies.setSomeCopyInfo(
            copies.getCopyType(_cfg->copyId),
            SomeCopyInfo{.cantoId = hasNext ? (*std::next(at))->cantoId : 1, .nextCopyId = _cfg->nextCopyId});
    }

private:
    void showNextTitle(int wave) {
        // The old title goes first, even if no new one follows; otherwise two would lie on top of
        // each other.
        if (_title) std::exchange(_title, nullptr)->remove();
        if (!_cfg) return;
        auto& copies = the<CopyManager>();
        auto [item, floor] = copies.getClimbNextTitleInfo(_before);
        const ItemConfig* title = item ? the<BagManager>().getItemCfg(item) : nullptr;
        if (title) _title = GameUtil::getPlotBossTitleNode(_root.get(), title->effect);
        if (_title) {
            _title->anchor(.5f, .5f)->scale(.8f)->pos(PanelWidth / 2, -196);
            // Shrinks and grows back to the scale set above, so the endless loop runs without a
            // jump.
            _title->run(sequence({scaleTo(.5f, .7f), scaleTo(.5f, .8f)})->forever());
        }
        // floor counts from 1 over all chapters, so floor 12 is entry 11, whose num is shown.
        // Without a title the wave is shown instead.
        int number = title ? copies.getCopyClimbCfg()[std::size_t(floor) - 1]->num : wave; // in its chapter
        _next->set(L("copy_new_tongguohuodechenghao", number));
    }

    const CopyClimbConfig* _cfg = nullptr;
    int _before = 0; // floors before this one, in all chapters
    std::optional<int> _curWave;
    RichText *_condition = nullptr, *_next = nullptr;
    Ref<Node> _title;
};

} // namespace
ZK_CLASS(PlotBossCopyUI)
} // namespace zk
