/*
 * Makes portraits on the page's container on demand and keeps a reference to each, so that
 * unloading the page can remove them.
 */
#include "module/modules/MainModule/ui/HeaderPage.h"

#include "core/ClassRegistry.h"
#include "module/LayerManager.h"
#include "module/common/fight/HeaderUI.h"

#include <utility>

namespace zk {

ZK_CLASS(HeaderPage)

HeaderPage::HeaderPage() : BasePage(the<LayerManager>().getLayer(LAYER::MAIN_LAYER)) {}
HeaderPage::~HeaderPage() = default;

Ref<HeaderUI> HeaderPage::updateUI(Ref<HeaderUI> ui) {
    if (ui) return ui;
    ui = new HeaderUI;
    ui->init(_container.get());
    _uis.push_back(ui);
    return ui;
}

void HeaderPage::removeUI(std::vector<Ref<HeaderUI>>& uis) {
    // The list is emptied before the first remove, so nothing that runs meanwhile finds
    // half-removed portraits in it.
    for (const Ref<HeaderUI>& ui : std::exchange(uis, {})) ui->remove();
}

void HeaderPage::onUnload() {
    removeUI(_uis);
    BasePage::onUnload();
}

} // namespace zk
