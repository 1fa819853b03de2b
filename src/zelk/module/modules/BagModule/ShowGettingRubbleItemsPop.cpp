/*
 * Shows runes just gained and offers to open another box without leaving the window. Both the
 * notice of new runes and the update event lead to showRunes(), which replaces the row and then
 * has findNextBox() look for what is left in the bag. onUse() spends one box from the place found
 * there. The window is built once per load, while row and button are renewed with every batch.
 */
#include "module/modules/BagModule/ShowGettingRubbleItemsPop.h"

#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "events/Growth.h"
#include "loaddata/Bag.h"
#include "module/ModuleManager.h"
#include "module/common/item/RunesCells.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/UIUtil.h"
#include "state/copy/CopyRuneTowerManager.h"
#include "state/growth/RubblesManager.h"
#include "state/item/BagManager.h"

namespace zk {

ZK_MODULE(ShowGettingRubbleItemsPop)

namespace {

constexpr int GotSound = 2009, Columns = 6, MostInBox = 6;
constexpr Size WindowSize{696, 213};
constexpr float RowY = 100, Space = 30, NextY = -160;

} // namespace

void ShowGettingRubbleItemsPop::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&ShowGettingRubbleItemsPop::onRunes, isRegister);
    addEvent(EventName::SHOW_UPDATE_RUBBLE_EVENT, &ShowGettingRubbleItemsPop::showRunes, isRegister);
}

void ShowGettingRubbleItemsPop::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<AudioManager>().playAudio(GotSound);
    const auto* opened = loadData.find<ShowGetRubblePopData>();
    // Opened without data, the window starts with an empty list and can still offer a box.
    std::vector<ItemRecord> runes = opened ? opened->newRubbleList : std::vector<ItemRecord>{};
    // Chosen from the first batch and kept for those that follow: 13 runes or more give .8.
    _scale = runes.size() > 2 * Columns ? .8f : 1;
    createWindow();
    showRunes(runes);
}

void ShowGettingRubbleItemsPop::createWindow() {
    _root->add<ColorLayer>(Color{0, 0, 0, 100})->onTouch({this, [this](const TouchEvent& event) {
                                                              if (event.phase == TouchEvent::Ended) closeSelf();
                                                          }});
    // The empty handler keeps touches on the window from reaching the dark layer, which would
    // close it.
    _window = _root->add<Sprite9>("#common2plist/tongyong_teshudiban.png", WindowSize, Rect{20, 24, 1, 1})
                  ->onTouch({this, [](const TouchEvent&) {}});
    Point title{WindowSize.width / 2, WindowSize.height - 28};
    _window->add<Sprite>("#common2plist/tongyong_biaotilan_c.png")->pos(title);
    _window->add<Sprite>("word/huodewuping_zi_huodewuping.png")->pos(title);
    // The old row belonged to an earlier window, so showRunes() must not try to remove it.
    _row = nullptr;

    _next = _root->add<Node>()->pos(0, NextY);
    _icon = _next->add<Sprite>()->pos(-80, 0);
    _count = _next->add<Label>("", 18.f)->outline(Color{0, 0, 0, 255})->anchor(1, 0)->pos(-50, -32);
    _next->add<Button>(UIUtil::YELLOW, "使用")
        ->size(130, 46)
        ->pos(40, 0)
        ->onTap({this, &ShowGettingRubbleItemsPop::onUse});
}

void ShowGettingRubbleItemsPop::showRunes(const std::vector<ItemRecord>& runes) {
    if (_row) _row->remove();
    std::map<int, Ref<ItemData>> records;
    // Keys run from 1 in the order of the list, so equal runes keep separate cells.
    for (const ItemRecord& rune : runes) records[int(records.size()) + 1] = new ItemData(rune.itemId);
    _row = _window->add<RunesCells>()
               ->setLayoutData(1, Columns, {Space, Space})
               ->setItemDatas(std::move(records))
               ->rendCells()
               ->setClickFunction({this,
                                   [](const Ref<ItemData>& rune, int) {
                                       if (rune) the<ModuleManager>().open(RubbleTipsPopData{.itemData = rune});
                                   }})
               ->scale(_scale)
               ->anchor(.5f, .5f)
               ->pos(WindowSize.width / 2, RowY);
    findNextBox();
}

void ShowGettingRubbleItemsPop::findNextBox() {
    auto held = the<BagManager>().getBagIdItems();
    int count = 0;
    _boxPos = 0;
    // The order of RuneBoxes decides: the first kind that is held wins and later kinds are
    // skipped. The number adds up all piles of that kind, so piles of 5 and 3 show 8, while
    // _boxPos names just the first pile.
    for (ItemId box : CopyRuneTowerManager::RuneBoxes) {
        if (_boxPos || !held.contains(box)) continue;
        for (const auto& [pos, pile] : held.at(box)) count += pile->getCount();
        _boxPos = held.at(box).begin()->first;
        _icon->picture(GameUtil::getItemIcon(box));
    }
    _count->text(std::to_string(count));
    // Hidden when no box was found, so onUse() can't be tapped with a place of 0.
    _next->visible(_boxPos && count);
}

void ShowGettingRubbleItemsPop::onUse() {
    // Needs room for six runes before a box is opened: were BagMax 100, then 94 runes would pass
    // and 95 be refused.
    if (the<RubblesManager>().getBagRubbelsCount() > RubblesManager::BagMax - MostInBox) {
        the<TipsWordManager>().showWord("符石背包已满 不可打开宝箱");
        return closeSelf();
    }
    // The window stays open; runes that arrive are shown through onRunes() or the event, which
    // also renews the count.
    the<BagManager>().useItem(_boxPos, 1);
}

} // namespace zk
