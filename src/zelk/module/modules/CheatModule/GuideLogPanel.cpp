/*
 * Turns guide operation events into text lines, keeps them in order of arrival, shows the newest
 * in a bar and lists them all when the bar is tapped. Both events pass through add, which the list
 * later reads back from the same vector.
 */
#include "module/modules/CheatModule/GuideLogPanel.h"

#include "base/Format.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/modules/CheatModule/CheatPanel.h"

namespace zk {

GuideLogPanel::GuideLogPanel(Node* console) : BasePage(console) {
    Size screen = the<Scene>().size();
    _root->pos(-console->x(), -console->y()); // the console's own place is elsewhere
    auto* bar = _root->add<Sprite9>("image/baiyinlibao_heitiao.png", Size{screen.width - 100, 25});
    bar->pos(screen.width / 2, 12)->onTap({this, [this] { openList(); }});
    _latest = bar->add<Label>("dddddddddddd", 20.f)->pos(bar->width() / 2, 12);
}

void GuideLogPanel::registerAll(bool isRegister) {
    addEvent(EventName::GUIDE_BEGIN_OPERATE_EVENT, &GuideLogPanel::onBegin, isRegister);
    addEvent(EventName::GUIDE_END_OPERATE_EVENT, &GuideLogPanel::onEnd, isRegister);
}

void GuideLogPanel::add(std::string_view text, const GuideOperateEvent& operation) {
    _lines.push_back(format(text, operation.name, operation.guideId, operation.operateId));
    _latest->text(_lines.back());
}

void GuideLogPanel::openList() {
    // A second tap on the bar while the list is open does nothing. The close button empties _list
    // before removing the node, so the next tap builds a new one.
    if (_list) return;
    Size screen = the<Scene>().size();
    _list = _root->add<Node>();
    std::vector<TextList::Entry> rows;
    // The rows are copies taken at opening: lines added later reach the bar, but not a list
    // already open.
    for (const std::string& line : _lines) rows.push_back({line, {}});
    _list->add<TextList>(Size{screen.width - 100, screen.height / 2 - 20}, std::move(rows))->pos(50, 10);
    _list->add<Button>("image/cm_but_zhulingfanhui_normal.png")
        ->pos(screen.width - 70, screen.height / 2 - 30)
        ->onTap({this, [this] { std::exchange(_list, nullptr)->remove(); }});
}

} // namespace zk
