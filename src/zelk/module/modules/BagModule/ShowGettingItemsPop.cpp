/*
 * Shows the items the player has just got in a window that pops up, after which the cells fly in
 * from the right. createGrid() lays out hidden cells and queues their contents, so that filling is
 * separate from layout, and flyIn() reveals them once the window has its full size. A touch on the
 * dark layer empties the manager's list and closes the window.
 */
#include "module/modules/BagModule/ShowGettingItemsPop.h"

#include "base/Format.h"
#include "core/Language.h"
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/item/ItemCell.h"
#include "protocol/RoleProp.h"
#include "state/activity/TreasureManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(ShowGettingItemsPop)

namespace {

constexpr int GotSound = 2009, Columns = 6;
constexpr Size WindowSize{696, 213}; // it grows with a third row
constexpr float Cell = 73, SpaceX = 14, SpaceY = 10, OneRowTop = 80, RowsTop = 56, BottomMargin = 12;
constexpr float FlyFrom = 600, FlyTime = .2f, AllDelays = .5f, LongestDelay = .3f;
constexpr float BowlRoom = 44; // below the items
constexpr const char* BowlLine = "#f7fafa厉害了我的哥,你在聚宝盆里面获得#f7b71e %s 倍#f7fafa奖励";
constexpr std::string_view FillTimer = "ShowGettingItemsPop.delayUpdate";

} // namespace

void ShowGettingItemsPop::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<AudioManager>().playAudio(GotSound);
    _root->add<ColorLayer>(Color{0, 0, 0, 100})->onTouch({this, [this](const TouchEvent& event) {
                                                              if (event.phase == TouchEvent::Ended) onClose();
                                                          }});
    createGrid(the<BagManager>().getNeedtoShowItems());
    // createGrid() must have set _window and _cells by now, as the pop and flyIn() work on them.
    _window->scale(.01f)->run(sequence({scaleTo(.1f, 1)->ease("backOut"), call({this, &ShowGettingItemsPop::flyIn})}));
}

void ShowGettingItemsPop::doUnLoad(const Data& loadData) {
    // Drops fillings still waiting, so none reaches this module after it is unloaded.
    the<UIManager>().clearDelayUpdateData(FillTimer);
    _cells.clear();
    UIModule::doUnLoad(loadData);
}

void ShowGettingItemsPop::createGrid(const std::vector<BagManager::GotItem>& items) {
    // Rounds the rows up: 13 items give 18 / 6 = 3.
    int count = int(items.size()), rows = (count + Columns - 1) / Columns, columns = std::min(count, Columns);
    float scale = count > 2 * Columns ? .8f : 1;
    float stepX = Cell * scale + SpaceX, stepY = Cell * scale + SpaceY, top = rows > 1 ? RowsTop : OneRowTop;
    // One row needs 80 + 83 + 12 = 175 and keeps the 213. Two need 56 + 166 + 12 = 234, and three
    // at the smaller scale 56 + 205.2 + 12 = 273.2.
    Size size{WindowSize.width, std::max(WindowSize.height, top + float(rows) * stepY + BottomMargin)};
    // The count is tested first because front() must not be called on an empty list. The first
    // item decides for the whole window.
    bool ofBowl = count && items.front().reason == PLAY_CHARGE_NOTIFY_REASON::JubaoPlateReward;
    if (ofBowl) size.height += BowlRoom;
    _window = _root->add<Sprite9>("#common2plist/tongyong_teshudiban.png", size, Rect{20, 24, 1, 1});
    _window->add<Sprite>("word/huodewuping_zi_huodewuping.png")->pos(size.width / 2, size.height - 24);
    if (ofBowl) {
        Point at{size.width / 2, BowlRoom / 2};
        _window->add<Sprite9>("image/kuafu_ditiao.png", Size{size.width - 24, BowlRoom - 8})->pos(at);
        _window->add<RichText>(format(BowlLine, the<TreasureManager>().getBeiLv()), 18)->anchor(.5f, .5f)->pos(at);
    }
    _root->add<Label>(L("showget_clickclose"), 20.f)->anchor(.5f, .5f)->pos(0, -size.height / 2 - 28);

    // Every step includes a gap, so the one after the last column is given back to centre the
    // grid: six columns start at (696 - 522 + 14) / 2 = 94.
    auto* grid = _window->add<Node>()->pos((size.width - float(columns) * stepX + SpaceX) / 2, size.height - top);
    for (int i = 0; i < count; ++i) {
        Point place{float(i % Columns) * stepX, -Cell * scale - float(i / Columns) * stepY};
        _cells.push_back(grid->add<ItemCell>()->scale(scale)->pos(place)->visible(false)->touchable(false));
        // The filling holds its own copy of the entry, so it doesn't depend on the list that
        // onClose() empties.
        the<UIManager>().pushDelayUpdateData<Filling>(FillTimer, {this, &ShowGettingItemsPop::fill},
                                                      Filling{_cells.back(), items[std::size_t(i)]});
    }
}

void ShowGettingItemsPop::fill(const Filling& next) {
    next.cell->setItemData(next.got.itemData.get());
    // Set after the item data, so that the cell shows what was gained.
    if (next.got.itemData) next.cell->setCount(next.got.addCount);
    next.cell->touchable(false);
}

// The first row one after another, each with the one that many places into the rows below.
void ShowGettingItemsPop::flyIn() {
    // The most delay steps to share the half second: 14 items give 8 and a step of .0625. A single
    // item would get .5 and is held to .3. The max with 1 covers an empty list.
    int count = int(_cells.size()), most = std::max(std::min(count, Columns), count - Columns);
    float step = std::min(LongestDelay, AllDelays / float(std::max(1, most)));
    for (int i = 0; i < count; ++i) {
        ItemCell* cell = _cells[std::size_t(i)].get();
        Point place = cell->pos();
        cell->x(FlyFrom)->run(sequence(
            {delay(step * float(i < Columns ? i : i - Columns)), show(), moveTo(FlyTime, place)->ease("backOut")}));
    }
}

void ShowGettingItemsPop::onClose() {
    the<BagManager>().setNeedtoShowItems({});
    // Ends the opening if it still runs, so that flyIn() isn't called while the window shrinks.
    _window->stopActions();
    _window->run(sequence({scaleTo(.05f, .3f), call({this, &ShowGettingItemsPop::closeSelf})}));
}

} // namespace zk
