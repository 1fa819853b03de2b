/*
 * Fills a window's list with a card for each tier the subclass delivers, title on the left and
 * prizes on the right. Without a timer name the rows are added together; with one, the first is
 * added on load and a repeating caller slides in the rest. The tiers are kept in the module
 * because those later ticks still read them.
 */
#include "module/modules/CopyModule/pvp/DuelRewardModule.h"

#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"

namespace zk {

static constexpr double RowAfter = .05;

void DuelRewardModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &DuelRewardModule::onClose});
    auto* window = _root->add<Window>(_look.window, _look.title, WindowType::SecondLevel);
    window->onClose({this, &DuelRewardModule::onClose});
    Rect room = window->area();
    _list = window->add<ListView>(Size{_look.row.width, room.height - 12}, _look.row.height);
    _list->anchor(.5f, .5f)->pos(0, room.y + room.height / 2);
    _tiers = tiers();
    // Without tiers there is no front row to add and nothing for the timer to do.
    if (_tiers.empty()) return;
    if (_look.timer.empty()) {
        for (const Tier& tier : _tiers) addRow(tier);
    } else {
        addRow(_tiers.front());
        the<SchedulerCaller>().addCaller(_look.timer, {this, &DuelRewardModule::addNext}, 0, RowAfter);
    }
}

void DuelRewardModule::doUnLoad(const Data& loadData) {
    // The module may close before the last row is in, and the caller would then go on calling into
    // it.
    if (!_look.timer.empty()) the<SchedulerCaller>().removeCaller(_look.timer);
    UIModule::doUnLoad(loadData);
}

Node* DuelRewardModule::addRow(const Tier& tier) {
    Ref<Node> row = new Node;
    auto* card = row->size(_look.row)->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png",
                                                    Size{_look.row.width, _look.row.height - 4});
    card->anchor(0, 0);
    // The card is 4 lower than its row, so its middle lies 2 below half the row's height: a row of
    // 88 has a card of 84 with its middle at 42.
    float middle = _look.row.height / 2 - 2;
    card->add<Label>(tier.title, 20, Palette::COLOR_NEW_6)->anchor(0, .5f)->pos(18, middle);
    card->add<RewardRow>(_look.rewards)->pos(_look.row.width - 224, middle)->show(tier.rewards);
    _list->append(row.get());
    return card;
}

void DuelRewardModule::addNext() {
    // The rows already in the list give the index of the next tier, so no counter is needed. With
    // 5 tiers, one row comes on load, four ticks add the others and the fifth tick ends the timer.
    std::size_t next = std::size_t(_list->count());
    if (next >= _tiers.size()) return the<SchedulerCaller>().removeCaller(_look.timer);
    the<UIManager>().showObjListAction(
        {addRow(_tiers[next])},
        {.runTime = .3f, .vdirection = ObjListAction::Up, .moveValue = 100, .easing = "sineOut"});
}

} // namespace zk
