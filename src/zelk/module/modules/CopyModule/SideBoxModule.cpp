/*
 * Puts one panel into the side box, chosen by the module's own name, and keeps it in step with the
 * box's menu. doLoad creates the panel, menu events show, hide or expand it, and both doUnLoad and
 * dispose take it down. A name with no entry in Panels leaves _panel null, which the other methods
 * allow for.
 */
#include "module/modules/CopyModule/SideBoxModule.h"

#include "engine/Scene.h"
#include "events/Task.h"

namespace zk {

ZK_MODULE(SideBoxModule)

namespace {

constexpr float FromTop = 254; // right below the box's head
constexpr std::string_view PanelPath = ".module.modules.CopyModule.ui.";
// Module name first, then the class that is built for it under PanelPath: "TeamInfo" leads to
// ".module.modules.CopyModule.ui.TeamsCopyUI".
constexpr std::pair<std::string_view, std::string_view> Panels[] = {{"MainTask", "TaskCopyUI"},
                                                                    {"TeamInfo", "TeamsCopyUI"},
                                                                    {"RoastInfo", "RoastCopyUI"},
                                                                    {"CollectInfo", "CollectCopyUI"}};

} // namespace

void SideBoxModule::dispose() {
    closePanel();
    UIModule::dispose();
}

void SideBoxModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::MAIN_MIN_MENU_EXPAND, &SideBoxModule::onExpand, isRegister);
    addEvent(EventName::MAIN_MIN_MENU_ITEM, &SideBoxModule::onItem, isRegister);
}

void SideBoxModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _root->pos(0, the<Scene>().size().height - FromTop)->pin(0, 1);
    _isHidden = false;
    for (auto [key, panel] : Panels)
        if (key == _moduleName) _panel = ClassRegistry::newInstance<CopyInfoUI>(std::string(PanelPath).append(panel));
    if (!_panel) return;
    _panel->create(_root.get());
    _panel->load();
}

// The tasks are back in the box, which had put their list away.
void SideBoxModule::reOpenUpdate(const Data&) {
    showPanel(true);
    the<EventManager>().dispatchEvent(EventName::SHOW_MAIN_TASK_PAGE, ShowEvent{true});
}

void SideBoxModule::doUnLoad(const Data& loadData) {
    closePanel();
    UIModule::doUnLoad(loadData);
}

void SideBoxModule::closePanel() {
    // _panel is emptied before the panel's dispose() runs, so a second call, such as dispose()
    // after doUnLoad(), finds nothing left to do.
    if (_panel) std::exchange(_panel, nullptr)->dispose();
}

// The list of tasks stays open behind whatever else the box shows, and doesn't send the hero anywhere meanwhile.
void SideBoxModule::showPanel(bool isShown) {
    if (!_panel) return;
    if (isShown) _panel->show();
    else _panel->hide();
}

void SideBoxModule::onExpand(bool wasHidden) {
    // Acts only if the event's old state matches the one kept here. While open, false sets
    // _isHidden to true and calls expand(false); the same event again is dropped.
    if (wasHidden != _isHidden) return;
    _isHidden = !wasHidden;
    if (_panel) _panel->expand(!_isHidden);
}

} // namespace zk
