/*
 * Builds a window with two tabs over one shared place, where choosing a tab shows the page that
 * belongs to it. Loading ends by choosing the page the subclass asks for, by the same way a tap on
 * a tab takes.
 */
#include "module/modules/CopyModule/pvp/DuelEnterModule.h"

#include "core/Language.h"
#include "engine/CheckBox.h"
#include "module/UIManager.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/choice/TabRow.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"

#include <algorithm>

namespace zk {

void DuelEnterModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &DuelEnterModule::onClose});
    auto* window = _root->add<Window>(Size{810, 580}, _title, WindowType::SecondLevel);
    window->onClose({this, &DuelEnterModule::onClose});
    std::vector<std::string> labels{L("pvp_enter_huodong"), L("pvp_enter_jifen")};
    _tabs = window->add<TabRow>(labels, Size{145, 46}, Callback<void(int)>{this, &DuelEnterModule::choose});
    _tabs->pos(-226, 196);
    _place = window->add<Node>()->pos(0, -46);
    // Pages count from 1 and index a pair of names, so the number asked for is clamped: 0 opens
    // page 1, 5 opens page 2. This comes last because choose needs both _tabs and _place.
    choose(std::clamp(askedPage(loadData), 1, 2));
}

void DuelEnterModule::choose(int page) {
    _tabs->select(page);
    _pages.show(_names[page - 1], _place.get());
}

} // namespace zk
