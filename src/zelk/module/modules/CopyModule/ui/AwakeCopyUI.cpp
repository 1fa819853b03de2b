/*
 * Shows a revive page inside the copy when the server sends the revive time, and takes it away on
 * revival, on the page's own callback or when the UI is disposed of.
 */
#include "module/modules/CopyModule/ui/AwakeCopyUI.h"

#include "engine/Scene.h"
#include "events/Combat.h"
#include "state/copy/CopyManager.h"

namespace zk {

void AwakeCopyUI::registerAll(bool isRegister) {
    registerCmd(&AwakeCopyUI::onGetRubbleTowerReliveTimeRsp, isRegister);
    registerCmd(&AwakeCopyUI::onRelive, isRegister);
}

void AwakeCopyUI::dispose() {
    if (!isDisposed()) {
        the<CopyManager>().showExitBtn(false);
        removeAwakeReviveUI();
        the<EventManager>().dispatchEvent(EventName::SKILL_PAGE_UPDATE_BODYSHIFT_EVENT, HideEvent{false});
    }
    CopyInfoUI::dispose();
}

void AwakeCopyUI::onGetRubbleTowerReliveTimeRsp(const GCGetRubbleTowerReliveTimeRsp& relive) {
    // While a page is open, a further answer is ignored, so the page isn't replaced.
    if (_awakeReviveUI) return;
    _awakeReviveUI = new AwakeReviveCopyUI(_root.get());
    _awakeReviveUI->load(AwakeReviveData{relive, {this, &AwakeCopyUI::removeAwakeReviveUI}});
    _awakeReviveUI->pos(the<Scene>().size().width / 2, -150);
}

void AwakeCopyUI::removeAwakeReviveUI() {
    // The member is emptied before dispose runs, so a repeated call finds no page and does
    // nothing.
    if (auto page = std::exchange(_awakeReviveUI, {})) page->dispose();
}

} // namespace zk
