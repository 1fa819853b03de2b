/*
 * Follows a run through the tower wave by wave. Each new wave that updateUI is told of refreshes
 * the progress, the first-time reward and the rewards gathered in this run, and is then saved in
 * CopyManager, so that a panel made anew can go on from the same starting wave. The claim button
 * updates the panel at once, without waiting for the server's answer.
 */
#include "base/Numbers.h"
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/NodeUtil.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/CopyModule/ui/RewardBox.h"
#include "module/util/UIUtil.h"
#include "protocol/Tower.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "tables/World.h"

#include <algorithm>

namespace zk {
namespace {

constexpr const char* Gold = "#f7b71e";
// Distances downward from the panel's top; they are negated where a position is set.
constexpr float RowTop = 62, FirstTop = 150;

// The experience tower: what this run has brought so far, and what some waves bring for the first time.
class ExpCopyUI : public CopyInfoUI {
public:
    void updateUI(const GCGetCopyInfoRsp& state, const CopyConfig*, const WorldConfig* scene) override {
        // Has to be set before updateFirst runs, which takes a claim at or beyond _waves as
        // everything claimed.
        if (scene) _waves = scene->maxwave;
        // A state for the same wave ends here, so rewards are not flown in twice; the exit
        // button's time is not renewed either.
        if (_curWave == state.wave) return;
        auto& copies = the<CopyManager>();
        // The first state finds _curWave empty, so goesOn is false and the rewards appear without
        // the flight. That covers entering as well as coming back into a run.
        bool goesOn = std::exchange(_curWave, state.wave).has_value();
        const SomeCopyInfo* saved = copies.getSomeCopyInfo(CopyDef::ExpTower);
        // The smaller of the two, so that a saved start never lies beyond the present wave.
        int oldWave = saved ? std::min(saved->oldWave, state.wave) : state.wave; // where this run began
        _progress->set(L("copy_new_wenben_dijibo", state.wave));
        copies.showExitBtn(true, state.time);
        updateFirst(state.wave, copies.getExpTempData().expCopyFirstRewardFlag);
        int done = subClamped(state.wave, 1); // the last one that he has cleared
        // With a start at wave 10 and the present wave 13, gathered is asked for with 9 and 12,
        // and the newest part with 11 and 12, since wave 13 is still being fought.
        std::vector<Reward> gathered = copies.getExpCopyRewardItems(subClamped(oldWave, 1), done);
        showNewReward(goesOn ? copies.getExpCopyRewardItems(subClamped(done, 1), done) : std::vector<Reward>(),
                      gathered);
        copies.setSomeCopyInfo(CopyDef::ExpTower,
                               SomeCopyInfo{.rewardItems = gathered, .curWave = state.wave, .oldWave = oldWave});
    }
    void dispose() override {
        if (!isDisposed()) {
            request(CGGetExpTowerInfoReq{});
            // Who has only lost his connection goes on with his run.
            if (the<RoleManager>().getCopyId() != CopyDef::COPY_ID_EXP_TOWER)
                the<CopyManager>().setSomeCopyInfo(CopyDef::ExpTower);
            the<CopyManager>().showExitBtn(false);
        }
        CopyInfoUI::dispose();
    }

protected:
    void initUI() override {
        auto& copies = the<CopyManager>();
        addGround(250);
        auto* head = addLine(18, std::string(Gold) + L("copy_new_fubenjindu"));
        _progress = addLine(18, L("copy_new_wenben_dijibo", 1))->x(LineX + head->width() + 12);
        addLine(46, std::string(Gold) + L("copy_new_leijijingyanjiangli"));
        // Lies where the reward row comes and is hidden once something has been gathered.
        _none = addLine(RowTop + 26, L("copy_new_tongguanhuode"), 16);
        _rewards =
            _root->add<RewardBox>(RewardBoxOptions{.view = {240, 62}, .scale = .7f, .step = 62})->pos(LineX, -RowTop);
        _firstHead = addLine(136, std::string(Gold) + L("copy_new_shoutongjiangli"));
        _claimed = addLine(FirstTop + 28, L("copy_new_yijinglingqu"), 16);
        _firstRewards =
            _root->add<RewardBox>(RewardBoxOptions{.view = {112, 62}, .scale = .7f, .step = 56})->pos(LineX, -FirstTop);
        _take = _root->add<Button>(UIUtil::YELLOW, L("fiveStar_lingQuJiangLi"), 18.f)->size(104, 38);
        _take->pos(PanelWidth - 62, -FirstTop - 30)->onTap({this, &ExpCopyUI::onBtnClick});
        // Greys the button from the start; there is no arrow yet, so nothing is removed.
        updateTakeBtn(false);
        the<HangupManager>().setHangup(true);
        // Stands until the first state brings the real time.
        copies.showExitBtn(true, 60);
    }

private:
    // What he has passed and not yet claimed comes first, else the next one ahead.
    void updateFirst(int wave, int claimed) {
        auto& copies = the<CopyManager>();
        // With 10 claimed the search starts at 11. If it gives 20, that reward can be claimed from
        // wave 21 on, but not at 20, which is not yet cleared. A next of 0 means that none is
        // left.
        int next = claimed < _waves ? copies.getExpCopyNextFirstRewardWave(addClamped(claimed, 1)) : 0;
        bool isWaiting = next > 0 && next < wave;
        if (next && !isWaiting) next = copies.getExpCopyNextFirstRewardWave(std::max(next, wave));
        updateTakeBtn(isWaiting);
        showFirst(next ? copies.getExpCopyNextFirstReward(next) : std::vector<Reward>());
        // At wave 13 with the reward at 20 this reads 12/20; at wave 25 with 20 still unclaimed it
        // stays at 20/20.
        std::string counter =
            "#fffbe5 ( " + std::to_string(std::min(subClamped(wave, 1), next)) + "/" + std::to_string(next) + " )";
        _firstHead->set(Gold + L("copy_new_shoutongjiangli") + (next ? counter : ""));
    }
    void showFirst(const std::vector<Reward>& rewards) {
        _claimed->visible(rewards.empty());
        _firstRewards->show(rewards);
    }
    void updateTakeBtn(bool isActive) {
        _take->grey(!isActive, true)->touchable(isActive);
        // The arrow is there exactly while the button is active, so _pointer serves as the old
        // state and repeated calls do not stack arrows.
        if (isActive == bool(_pointer)) return;
        if (!isActive) return std::exchange(_pointer, nullptr)->remove();
        _pointer = _root->add<Sprite>("image/kuafuzhenba_jiantou.png")->pos(PanelWidth - 130, _take->y());
        // Ten to the right and ten back, so that the endless repeat does not drift.
        _pointer->run(sequence({moveBy(.4f, {10, 0}), moveBy(.4f, {-10, 0})})->forever());
    }
    void onBtnClick() {
        // Claims up to the last cleared wave: at wave 25 it sends 24.
        int claimed = subClamped(_curWave.value_or(1), 1);
        // Has to come before updateFirst, which puts other rewards into the box.
        _firstRewards->flyToBag();
        request(CGGetExpTowerFirstRewardReq{claimed});
        updateFirst(addClamped(claimed, 1), claimed);
    }

    // The first new one grows beside the row and joins it.
    void showNewReward(const std::vector<Reward>& news, const std::vector<Reward>& gathered) {
        // Holds gathered by value, because it may run after the flight, when the caller's list is
        // gone.
        auto showAll = [this, gathered] {
            if (!gathered.empty()) _none->visible(false);
            _rewards->show(gathered);
        };
        if (news.empty()) return showAll();
        auto* cell =
            _root->add<ItemCell>(news.front())->anchor(.5f, .5f)->scale(.2f)->z(1)->pos(PanelWidth + 50, -RowTop - 28);
        // Takes 0.4 + 0.5 + 0.5 = 1.4 seconds; until then the row keeps its old content. The row
        // is filled before the cell goes, so that no gap shows.
        cell->run(sequence({scaleTo(.4f, 1), delay(.5f),
                            together({moveTo(.5f, {LineX + 28, -RowTop - 28}), scaleTo(.5f, .9f)}),
                            call({this, showAll}), removeSelf()}));
    }

    std::optional<int> _curWave;
    int _waves = 0; // of the tower
    RichText *_progress = nullptr, *_none = nullptr, *_firstHead = nullptr, *_claimed = nullptr;
    RewardBox *_rewards = nullptr, *_firstRewards = nullptr;
    Button* _take = nullptr;
    Ref<Node> _pointer;
};

} // namespace
ZK_CLASS(ExpCopyUI)
} // namespace zk
