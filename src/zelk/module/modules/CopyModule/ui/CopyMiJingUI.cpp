/*
 * Shows the player's progress through a storey of waves, with the rewards of the current wave and
 * of the next special one. initUI() finds the storey from the daily count and builds the lines and
 * boxes; updateUI() then fills them whenever the wave changes. Each new wave is also written to
 * CopyManager, so the run's progress can be read outside this panel.
 */
#include "base/Numbers.h"
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/RichText.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/CopyModule/ui/RewardBox.h"
#include "state/copy/CopyManager.h"
#include "state/world/HangupManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr const char* Gold = "#f7b71e";

// A storey of the secret realm: what this wave brings, and the next one that brings something special.
class CopyMiJingUI : public CopyInfoUI {
public:
    void updateUI(const GCGetCopyInfoRsp& state, const CopyConfig*, const WorldConfig*) override {
        // The first state that arrives fixes where the run began, even if no storey was found.
        if (!_oldWave) _oldWave = state.wave;
        // A repeated state of the same wave stops here; otherwise the rewards would fly into the
        // bag again.
        if (_curWave == state.wave || !_storey) return;
        _curWave = state.wave;
        _progress->set(L("copy_new_dijiguandijibo", _storey->index, state.wave));
        the<CopyManager>().showExitBtn(true, state.time);
        showSpecial(state.wave);
        // Waves count from 1 and the list from 0, so wave 3 reads element 2. A wave outside the
        // list gets an empty box.
        bool hasReward = state.wave >= 1 && state.wave <= int(_storey->waveReward.size());
        refill(_rewards, hasReward ? _storey->waveReward[std::size_t(state.wave) - 1] : std::vector<Reward>());
        save(state.wave);
    }
    void dispose() override {
        // Asked before the base class disposes, so that a second call leaves the exit button
        // alone.
        if (!isDisposed()) the<CopyManager>().showExitBtn(false);
        CopyInfoUI::dispose();
    }

protected:
    void initUI() override {
        auto& copies = the<CopyManager>();
        _number = copies.getMiJingData().nimbusCopyDailyNum;
        _number = addClamped(_number, 1);
        std::vector<MiJingConfig*> storeys = copies.getMiJingCfg();
        // The storey is one past the daily count, so a count of 2 opens storey 3. Beyond the table
        // _storey stays null, and updateUI() then changes nothing on the panel.
        if (_number >= 1 && _number <= int(storeys.size())) _storey = storeys[std::size_t(_number) - 1];
        addGround(250);
        auto* head = addLine(20, std::string(Gold) + L("copy_new_fubenjindu"));
        // Placed behind the heading by its measured width, as that depends on the language.
        _progress = addLine(20, L("copy_new_wenben_dijibo", 1))->x(LineX + head->width() + 12);
        addLine(50, std::string(Gold) + L("copy_new_benbojiangli"));
        _rewards = _root->add<RewardBox>()->pos(LineX, -64);
        _special = addLine(152);
        _specialRewards = _root->add<RewardBox>()->pos(LineX, -166);
        the<HangupManager>().setHangup(true);
        copies.showExitBtn(true, 60);
    }

private:
    // What he has just won flies into the bag.
    static void refill(RewardBox* box, const std::vector<Reward>& rewards) {
        // The flight comes first, while the box still holds the former rewards.
        box->flyToBag();
        box->show(rewards);
    }
    void showSpecial(int wave) {
        // Finds the first special wave not below this one: with special waves 5 and 10, wave 5
        // gives 5 and wave 6 gives 10. After the last one the line and its box stay as they are.
        auto next = _storey->specialWaveReward.lower_bound(wave);
        if (next == _storey->specialWaveReward.end() || next->first > int(_storey->waveReward.size())) return;
        _special->set(Gold + L("copy_new_tongguanjiangli1", next->first) + "#fffbe5  (" + std::to_string(wave) + "/" +
                      std::to_string(next->first) + ")");
        refill(_specialRewards, next->second);
    }
    void save(int wave) const {
        auto& copies = the<CopyManager>();
        SomeCopyInfo* saved = copies.getSomeCopyInfo(CopyDef::MiJing);
        if (!saved) saved = copies.setSomeCopyInfo(CopyDef::MiJing, SomeCopyInfo{});
        // _oldWave is set by then, since updateUI() fills it before it gets here.
        saved->curWave = wave, saved->oldWave = *_oldWave, saved->curStorey = _number;
        // The wave being fought is not yet done, so wave 4 is kept as 3.
        copies.getMiJingData().nimbusCopyDailyWave = subClamped(wave, 1);
    }

    const MiJingConfig* _storey = nullptr;
    int _number = 1;                       // of the storey
    std::optional<int> _oldWave, _curWave; // where this run began, and now
    RichText *_progress = nullptr, *_special = nullptr;
    RewardBox *_rewards = nullptr, *_specialRewards = nullptr;
};

} // namespace
ZK_CLASS(CopyMiJingUI)
} // namespace zk
