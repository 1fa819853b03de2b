/*
 * Keeps one PVPInfoPage filled with the ranking and the player's own score. initUI closes the two
 * ways in, opens the page and asks for the data; showInfo turns an answer into page data.
 */
#include "module/modules/CopyModule/ui/DuelCopyUI.h"

#include "module/ModuleManager.h"
#include "module/modules/CopyModule/ui/ScoreSteps.h"
#include "module/modules/MainModule/InfoPage/DuelInfoPages.h"
#include "state/copy/CopyManager.h"

#include <algorithm>

namespace zk {

void DuelCopyUI::dispose() {
    if (!isDisposed()) the<CopyManager>().setExitBtnState(false);
    _pages.dispose();
    CopyInfoUI::dispose();
}

void DuelCopyUI::initUI() {
    for (std::string_view way : {"PVPEnter", "CopyHall"}) the<ModuleManager>().close(way);
    _pages.show("PVPInfoPage", _root.get());
    the<CopyManager>().setExitBtnState(true);
    request(CGGetPVPInfoReq{});
}

void DuelCopyUI::showInfo(const GCGetPVPInfoRsp& info) {
    PVPInfoData data{.geren = ownScore(info.playerInfo.score, the<CopyManager>().getPVPAutoRewardCfg()),
                     .paihang = info.playerList};
    // While nobody has scored, the ranking is emptied, so that no rows of zeros appear.
    if (std::ranges::none_of(info.playerList, [](const auto& row) { return row.score != 0; })) data.paihang->clear();
    // With another page open, or none, the cast gives null and the data is dropped.
    if (auto* page = dynamic_cast<PVPInfoPage*>(_pages.current())) page->updatePage(data);
}

} // namespace zk
