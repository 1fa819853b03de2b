/*
 * Keeps a record of what the player has won in a solo copy and stores it in CopyManager. Two
 * streams feed it: copy states bring the wave, and pick-up messages lead to a request whose answer
 * brings the items. Either one ends in saveSomeCopyInfo, which needs a known wave.
 */
#include "module/modules/CopyModule/ui/SoloCopyUI.h"

#include "core/Language.h"
#include "engine/RichText.h"
#include "module/util/GameUtil.h"
#include "state/copy/CopyUtil.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::string_view PickTimer = "SoloCopyUI:onPickItemRsp";
constexpr double PickDelay = .3; // so that a heap of things is asked about once

} // namespace

void SoloCopyUI::registerAll(bool isRegister) {
    registerCmd(&SoloCopyUI::onPickItemRsp, isRegister);
    registerCmd(&SoloCopyUI::onCopyPickItemInfoRsp, isRegister);
}

void SoloCopyUI::dispose() {
    // The exit button and the timer's key are shared beyond this panel, so a second dispose must
    // not touch them.
    if (!isDisposed()) {
        the<SchedulerCaller>().removeCaller(PickTimer);
        the<CopyManager>().showExitBtn(false);
    }
    CopyInfoUI::dispose();
}

void SoloCopyUI::begin() {
    the<HangupManager>().setHangup(true);
    the<CopyManager>().showExitBtn(true);
}

int SoloCopyUI::currentCopy() { return the<RoleManager>().getCopyId(); }

void SoloCopyUI::updateUI(const GCGetCopyInfoRsp& state, const CopyConfig* copy, const WorldConfig*) {
    // _curWave is empty at first, so the first state counts as a new wave whatever its number.
    if (_curWave == state.wave) return;
    _curWave = state.wave;
    onWave(state);
    saveSomeCopyInfo(copy);
}

void SoloCopyUI::showKill(RichText* line, const std::string& name, int left) {
    // One kill is wanted: with left at 1 the line gets 0, with left at 0 it gets 1.
    if (!name.empty()) line->set(L("copy_new_jisha", name, left < 1, 1));
}

void SoloCopyUI::onPickItemRsp(const GCPickItemRsp&) {
    the<SchedulerCaller>().addCaller(PickTimer, {this, [this] { request(CGCopyPickItemInfoReq{}); }}, 1, PickDelay);
}

// A shorter list leaves the rest as it was.
void SoloCopyUI::onCopyPickItemInfoRsp(const GCCopyPickItemInfoRsp& picked) {
    // With five items held and three in the answer, the first three are overwritten and the last
    // two stay.
    _pickItems.resize(std::max(_pickItems.size(), picked.baseItemList.size()));
    std::ranges::copy(picked.baseItemList, _pickItems.begin());
    saveSomeCopyInfo(the<CopyManager>().getCopyCfg(currentCopy()));
}

void SoloCopyUI::saveSomeCopyInfo(const CopyConfig* copy) const {
    if (!copy || !_curWave) return;
    std::vector<Reward> won = CopyUtil::wonBefore(*copy, *_curWave, _pickItems);
    // An empty result is not stored, so it can't wipe out what was saved before.
    if (!won.empty())
        the<CopyManager>().setSomeCopyInfo(_savedAs, SomeCopyInfo{.rewardItems = GameUtil::mergeItems(won)});
}

} // namespace zk
