/*
 * Shows one floor of the rune tower and what the next unlock brings. initUI lays out empty lines;
 * the first state then fills them through updateUI, showFloor and showUnlocks. Floor, rewards and
 * exit time are redone only when the wave changes, the condition on each state.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/item/RunesCells.h"
#include "module/modules/CopyModule/ui/AwakeCopyUI.h"
#include "module/modules/CopyModule/ui/RewardBox.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyRuneTowerManager.h"
#include "state/world/HangupManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::string_view EmptyHole = "image/brenvikta_fyshikong.png";

// A floor of the rune tower: what it brings, and the runes and places for them that open next.
class RuneTowerCopyUI : public AwakeCopyUI {
public:
    void updateUI(const GCGetCopyInfoRsp& state, const CopyConfig* copy, const WorldConfig*) override {
        // Empty at first, so the first state always gets through, which matters because nothing
        // else fills the title and rewards.
        if (_curWave != state.wave) {
            _curWave = state.wave;
            showFloor(state.copyId, copy);
            the<CopyManager>().showExitBtn(true, state.time);
        }
        // A copy with a condition shows it as 0 or 1 done; without one, the number of monsters
        // left is shown.
        if (copy && !copy->conditionStr.empty())
            _condition->set(L("copy_new_jisha", copy->conditionStr, state.monsterCount < 1, 1));
        else _condition->set(L("singleboss_copy_shenyuguaiwu", state.monsterCount)); // all of them
    }

protected:
    void initUI() override {
        addGround(250);
        _title = addHeading(18, L("copy_new_runeTower", ""));
        addHeading(42, L("copy_new_tongguantiaojian"));
        _condition = addLine(64, "", 16);
        addHeading(86, L("copy_new_tongguanjiangli"));
        _rewards = _root->add<RewardBox>(RewardBoxOptions{.view = {206, 64}, .columns = 3, .scale = .8f, .step = 66});
        _rewards->pos((PanelWidth - 196) / 2, -98);
        _next = addLine(178, "", 16);
    }

private:
    void showFloor(int copyId, const CopyConfig* copy) {
        auto& tower = the<CopyRuneTowerManager>();
        the<HangupManager>().setHangup(true);
        // Rewards come from the copy and are shown even if the tower's table has no such floor.
        // Title, current floor and unlocks need the table and are left as they were in that case.
        if (copy) _rewards->show(copy->item);
        std::vector<RuneTowerConfig*> floors = tower.getMainCfg();
        auto floor = std::ranges::find(floors, copyId, &RuneTowerConfig::copyId);
        if (floor == floors.end()) return;
        int number = (*floor)->num;
        _title->text(L("copy_new_runeTower", number));
        tower.setCurFloor(number);
        showUnlocks(number);
    }

    // Runes and empty places in one centred row.
    void showUnlocks(int floor) {
        constexpr float RuneStep = 60, HoleStep = 70, Y = -216;
        // The old row is removed before the check below, so it does not linger when nothing more
        // is to be unlocked.
        if (_unlocks) _unlocks->remove();
        _unlocks = _root->add<Node>();
        CopyRuneTowerManager::Unlock next = the<CopyRuneTowerManager>().getUnLockRuneData(floor);
        _next->set(next.floor ? L("copy_new_tongguohuodefuwen", next.floor) : "");
        if (!next.floor) return;
        int runes = int(next.runes.size()), holes = next.sockets;
        // Half of what the row leaves free is its left edge. Two runes and one hole take 2 * 60 +
        // 70 = 190, so the row starts at (PanelWidth - 190) / 2.
        float x = (PanelWidth - float(runes) * RuneStep - float(holes) * HoleStep) / 2;
        if (runes > 0) {
            std::map<int, Ref<ItemData>> data;
            for (int i = 0; i < runes; ++i) {
                Ref<ItemData> rune = new ItemData;
                rune->setItemId(next.runes[std::size_t(i)]);
                // Keys count from 1 while the list of runes counts from 0.
                data[i + 1] = rune;
            }
            auto* cells = _unlocks->add<RunesCells>(RunesOptions{.otherUrl = EmptyHole, .noShowName = true});
            cells->setLayoutData(1, runes, {34, 0})->setItemDatas(data)->rendCells();
            // Anchored at its left edge, so that x is where the runes begin.
            cells->scale(.5f)->anchor(0, .5f)->pos(x, Y);
        }
        // Holes follow the runes and are placed by their centre, hence the half step: after two
        // runes the first is at x + 120 + 35.
        for (int i = 0; i < holes; ++i)
            _unlocks->add<Sprite>(EmptyHole)->scale(.58f)->pos(
                x + float(runes) * RuneStep + HoleStep * (float(i) + .5f), Y);
    }

    std::optional<int> _curWave;
    Label* _title = nullptr;
    RichText *_condition = nullptr, *_next = nullptr;
    RewardBox* _rewards = nullptr;
    Ref<Node> _unlocks;
};

} // namespace
ZK_CLASS(RuneTowerCopyUI)
} // namespace zk
