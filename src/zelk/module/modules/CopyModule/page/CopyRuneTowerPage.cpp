/*
 * Shows the rune tower as a list that is dragged floor by floor, with the rewards of the floor
 * under the mark beside it. The server's answer sets _curFloor, the floor to fight next, and
 * _rewardFloor, the one whose daily reward waits. jumpToFloor or the end of a drag sets
 * _selectFloor, and updatePage redraws the right side from these three. Fighting goes by the
 * manager's data and not by the floor that is looked at. Floors count from 1, while the table
 * _floors is read from 0.
 */
#include "module/modules/CopyModule/page/CopyRuneTowerPage.h"

#include "base/Format.h"
#include "core/Language.h"
#include "core/RedPointManager.h"
#include "core/Spending.h"
#include "device/SysUtils.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "loaddata/Bag.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/RewardRow.h"
#include "module/common/item/RunesCells.h"
#include "module/modules/CopyModule/page/HallPages.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/copy/AwakeOrderManager.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyRuneTowerManager.h"

#include <algorithm>
#include <cmath>

namespace zk {

ZK_PAGE(CopyRuneTowerPage)
ZK_SPENDS(CGGetRubbleTowerDailyRewardReq, GCGetRubbleTowerDataRsp)

namespace {

constexpr int DailyRed = 124;
constexpr Size Board{1060, 496}, TowerView{450, 413}, Floor{450, 130}, FloorPicture{400, 118}, ButtonSize{170, 58};
// The mark lies over the second row in view: 206.5 - 195 puts its centre at 11.5. SnapTime is a
// duration for each unit of way, so a whole floor of 130 takes .065.
constexpr float TowerX = -290, MarkY = TowerView.height / 2 - Floor.height * 1.5f, SnapTime = .0005f;
constexpr float RightX = 236, Left = -30;
constexpr Color Gold{204, 187, 128, 255}, BrightGold{254, 229, 142, 255}, Dim{78, 96, 112, 255},
    FloorEdge{151, 55, 22, 255};

} // namespace

// Everything is built here, so an answer can be drawn whenever it comes. The table is taken first
// because the number of rows depends on it.
CopyRuneTowerPage::CopyRuneTowerPage(Node* container)
    : BasePage(container), _floors(the<CopyRuneTowerManager>().getMainCfg()) {
    _board = _root->add<Sprite9>("image/fubendating_bg.png", Board);
    addTower();
    addRewards();
}

void CopyRuneTowerPage::registerAll(bool isRegister) {
    registerCmd(&CopyRuneTowerPage::onGCGetRubbleTowerDataRsp, isRegister);
    addEvent(EventName::GUIDE_ON_CLICK_GOTO_TOWER_COPY, &CopyRuneTowerPage::onStartFight, isRegister,
             MsgManager::MSG_MIN_LEVEL);
}

void CopyRuneTowerPage::load(const Data& loadData) {
    if (isLoaded()) return;
    BasePage::load(loadData);
    // Only the first load asks the server. Later ones look at what the manager has received since.
    if (!std::exchange(_isAsked, true)) return request(CGGetRubbleTowerDataReq{});
    // An answer that came while another page was shown.
    const auto& data = the<CopyRuneTowerManager>().getTowerData();
    // The tower is hidden until the first answer is drawn, so a visible one means that the two
    // numbers can be compared. The 1 is added because _curFloor is the floor after the one
    // cleared.
    bool isShown = _tower->visible() && data && data->copyRubbleTowerFloor + 1 == _curFloor &&
                   data->copyRubbleTowerRewardFloor == _rewardFloor;
    if (data && !isShown) onGCGetRubbleTowerDataRsp(*data);
}

void CopyRuneTowerPage::fill(Size room) { _board->size(room); }

// A free place above the top floor and two below the first let each floor stand under the mark.
void CopyRuneTowerPage::addTower() {
    _tower = _root->add<ListView>(TowerView, Floor.height)->anchor(.5f, .5f)->pos(TowerX, 0);
    // The three rows more than there are floors are the free places.
    _tower->rows({this, [this] { return lastFloor() + 3; }}, {this, &CopyRuneTowerPage::fillFloor});
    _tower->showBar(false)->bounces(false)->visible(false);
    _tower->onScroll({this, &CopyRuneTowerPage::onTouchTower});
    _mark = _root->add<Sprite>("image/brenvikta_ta1.png")->size(FloorPicture.width + 10, FloorPicture.height + 8);
    _mark->pos(TowerX, MarkY);
}

void CopyRuneTowerPage::addRewards() {
    using namespace Palette;
    _title = _root->add<Label>("", 20, COLOR_Q_9)->pos(RightX, 216);
    _rewards = _root->add<RewardRow>(RewardRowOptions{.step = 90, .mostWidth = 480})->pos(RightX, 158);
    _passed = _root->add<Sprite>("word/brenvikta_yitongguandi.png")->pos(RightX + 210, 216);
    _passed->visible(false);
    _unlockTitle = _root->add<Label>("通关30关:", 20, COLOR_Q_9)->pos(RightX, 90);
    _unlock =
        _root->add<Label>("开启新的符文镶孔\n解锁新的符文类型", 18, COLOR_NEW_12)->anchor(.5f, 1)->pos(RightX, 74);
    _runes = _root->add<Node>()->pos(RightX, -2);
    _root->add<Sprite>(UIUtil::HELP.normal)->size(30, 30)->pos(Left, -72);
    _root->add<Label>(L("runeTower_every_reward"), 20, COLOR_Q_9)->anchor(0, .5f)->pos(Left + 24, -72);
    _daily = _root->add<RewardRow>(RewardRowOptions{.step = 90, .mostWidth = 330});
    _claim = _root->add<Button>(UIUtil::GREEN, "领 取")->size(140, 50)->pos(415, -132);
    _claim->onTap({this, &CopyRuneTowerPage::onReward});
    _fight = _root->add<Button>(UIUtil::YELLOW_FLOWER, "开始挑战")->size(ButtonSize)->pos(RightX + 95, -206);
    _fight->onTap({this, &CopyRuneTowerPage::onStartFight});
    _root->add<Button>(UIUtil::BLUE, "觉醒顺序")
        ->size(ButtonSize)
        ->pos(RightX - 95, -206)
        ->onTap({this, [](Button*) { the<AwakeOrderManager>().ask(); }});
    _top = _root->add<Sprite>("word/fushita_zi_yidadaozuigaoceng.png")->pos(RightX + 95, -206);
    _top->visible(false);
}

void CopyRuneTowerPage::onGCGetRubbleTowerDataRsp(const GCGetRubbleTowerDataRsp& data) {
    // With 50 floors, 9 cleared gives 10, and 50 cleared gives 51, one past the top. That last
    // value is how updatePage knows that the tower is done.
    _curFloor = std::clamp(data.copyRubbleTowerFloor, 0, lastFloor()) + 1;
    _rewardFloor = data.copyRubbleTowerRewardFloor;
    if (_tower->visible(true)->show(_curFloor)) jumpToFloor(_curFloor);
    else updatePage();
}

// ---- the tower

void CopyRuneTowerPage::fillFloor(ListRow& row) {
    // Rows run from the top down. With 50 floors, row 1 gives 51, row 2 gives 50, row 51 gives 1
    // and the last two give 0 and -1. Numbers outside 1 to 50 are the free places, where the label
    // is hidden.
    int floor = lastFloor() + 2 - row.index();
    bool isFloor = floor >= 1 && floor <= lastFloor(), isFar = isFloor && floor > _curFloor;
    Point middle{Floor.width / 2, Floor.height / 2};
    // Rows are used again for other floors, so the children are made once and found by name; all
    // that depends on the floor is set below each time.
    if (row.isNew()) {
        row.add<Sprite9>("image/brenvikta_ta.png", FloorPicture)->pos(middle)->name("picture");
        row.add<Label>("", 36)->outline(FloorEdge, 2)->pos(middle)->name("floor");
    }
    row.child("picture")->opacity(isFar ? 100 : 255);
    auto* label = row.child<Label>("floor");
    label->text("第" + std::to_string(floor) + "层")->color(isFar ? Dim : floor == _curFloor ? BrightGold : Gold);
    label->opacity(isFar ? 100 : 255)->visible(isFloor);
}

void CopyRuneTowerPage::jumpToFloor(int floor) {
    // After the top is cleared the floor handed in is one too high, so the choice is held to the
    // last one and the scroll below to 0.
    _selectFloor = std::clamp(floor, 1, std::max(1, lastFloor()));
    _isSnapping = false;
    _tower->stopScrolling();
    // The wanted floor lands in the second row in view. With 50 floors, floor 10 scrolls to 40 *
    // 130 = 5200, where floor 11 is uppermost and 10 lies under the mark.
    _tower->scroll({0, Floor.height * float(std::max(lastFloor() - floor, 0))});
    _mark->visible(true);
    updatePage();
}

// It can be dragged from the first floor to the one that is next, and comes to rest on a floor.
void CopyRuneTowerPage::onTouchTower(const ScrollView::Event& event) {
    using Event = ScrollView::Event;
    if (event.kind == Event::Began) _isSnapping = false; // the finger has stopped it
    // The snap below moves the list and may send events of its own; taken for a drag, they would
    // start another snap.
    if (_isSnapping) return;
    // The scroll grows downwards, so the highest floor allowed has the lowest value. With 50
    // floors and 10 to be fought next, y stays between 5200 and 6370.
    float lowest = Floor.height * float(std::max(lastFloor() - _curFloor, 0)),
          highest = Floor.height * float(std::max(lastFloor() - 1, 0)),
          y = std::clamp(_tower->scroll().y, lowest, highest);
    if (event.kind == Event::Began) _mark->visible(false);
    // Written back only if it was out of range, so a drag within the limits isn't disturbed.
    if (event.kind == Event::Moved && y != _tower->scroll().y) _tower->scroll({0, y});
    if (event.kind != Event::Ended) return;
    // Rounds to the nearest floor, with a half going to the upper one. Of 50 floors, 5265 / 130 is
    // 40.5 and gives row 40, floor 10, while 5270 gives row 41, floor 9.
    int row = int(std::ceil(y / Floor.height - .5f));
    _selectFloor = std::clamp(lastFloor() - row, 1, std::max(1, std::min(_curFloor, lastFloor())));
    float to = Floor.height * float(lastFloor() - _selectFloor);
    // Must be set before scrollTo, whose events would otherwise get past the test above.
    _isSnapping = true;
    _tower->scrollTo({0, to}, std::abs(_tower->scroll().y - to) * SnapTime,
                     {this, [this] {
                          // The rewards change only once the tower rests, so they aren't rebuilt
                          // for each floor that passes by.
                          _isSnapping = false;
                          _mark->visible(_selectFloor == _curFloor);
                          updatePage();
                      }});
}

// ---- what it brings

void CopyRuneTowerPage::updatePage() {
    int passed = _curFloor - 1;
    bool isDone = passed >= lastFloor();
    _title->text(format("通关第%s层奖励", _selectFloor));
    _passed->visible(_selectFloor < _curFloor);
    // The button is grey while a floor other than the next is looked at. Once all are cleared it
    // gives its place to the picture for the top.
    _fight->grey(_selectFloor != _curFloor)->visible(!isDone);
    _top->visible(isDone);
    showDaily();
    // With an empty table _selectFloor is still 1, and reading its entry would run past the end.
    if (_floors.empty()) return;
    const CopyConfig* copy = the<CopyManager>().getCopyCfg(_floors[std::size_t(_selectFloor) - 1]->copyId);
    _rewards->show(copy ? copy->item : std::vector<Reward>());
    showUnlock();
}

void CopyRuneTowerPage::showDaily() {
    // A waiting reward shows its own floor. Otherwise the highest cleared floor is shown, or floor
    // 1 before there is one.
    int floor = _rewardFloor > 0 ? _rewardFloor : std::max(_curFloor - 1, 1);
    bool isFloor = floor <= lastFloor();
    _daily->show(isFloor ? _floors[std::size_t(floor) - 1]->dailyReward : std::vector<Reward>());
    // The row is placed by its middle, so that moves by half a cell of 90 for each item and the
    // left edge stays at -44: 2 items put it at 46, 3 at 91.
    _daily->pos(Left - 14 + 45 * float(_daily->count()), -132);
    _claim->grey(_rewardFloor <= 0);
    UIUtil::updateObjRedWid(_claim, the<RedPointManager>().getRedState(DailyRed), Point{50, 20});
}

void CopyRuneTowerPage::showUnlock() {
    // Looks from the selected floor, so dragging the tower changes what is promised. Floor 0 means
    // that nothing is left to unlock; the title is then hidden and no cells are made.
    auto next = the<CopyRuneTowerManager>().getUnLockRuneData(_selectFloor);
    _unlockTitle->text(format("通关第%s层奖励:", next.floor))->visible(next.floor != 0);
    _unlock->text(next.floor ? (next.runes.empty() ? "" : L("runeTower_unlock_b")) +
                                   (next.sockets > 0 ? L("runeTower_unlock_a") : "")
                             : "您已经成功解锁所有符文类型");
    _runes->removeChildren();
    int runes = int(next.runes.size()), count = runes + next.sockets;
    if (!next.floor || !count) return;
    // Cells count from 1, runes first and then the sockets. With 2 runes and 1 socket, the items
    // get 1 and 2, the set of empty cells holds 3, and the row is 3 long.
    std::map<int, Ref<ItemData>> items;
    for (ItemId rune : next.runes) items[int(items.size()) + 1] = new ItemData(rune);
    std::set<int> empty;
    for (int cell = runes + 1; cell <= count; ++cell) empty.insert(cell);
    _runes->add<RunesCells>(RunesOptions{.otherUrl = "image/brenvikta_fyshikong.png", .noShowName = true})
        ->setLayoutData(1, count, {}, count)
        ->setShowBg(true)
        ->setOtherEnabled(RunesCells::Marks::OnAll)
        ->setOtherValueMap(empty)
        ->setClickFunction({this,
                            [](const Ref<ItemData>& rune, int) {
                                // A cell for a socket has no rune, so a tap on it does nothing.
                                if (rune) the<ModuleManager>().open(RubbleTipsPopData{.itemData = rune});
                            }})
        ->setItemDatas(items)
        ->rendCells()
        ->anchor(.5f, .5f);
}

// Always the floor after the highest one that is cleared, whichever is looked at. The rules come first, until he wants
// to see them no more.
void CopyRuneTowerPage::onStartFight() {
    const auto& data = the<CopyRuneTowerManager>().getTowerData();
    if (!data || _floors.empty()) return;
    // The number of cleared floors is also the index of the next one: after 9 floors, _floors[9]
    // is floor 10. A negative number counts as none cleared.
    int floor = std::max(data->copyRubbleTowerFloor, 0);
    int copyId = _floors[floor < lastFloor() ? std::size_t(floor) : 0]->copyId;
    // The stored text "true" means that the rules are no longer wanted, and the copy is entered
    // directly. Otherwise the scene is checked first, so nobody reads the rules only to be turned
    // away.
    if (the<SysUtils>().getStringForKey(CopyRunePopTipsData::key) == "true") CopyHall::enter({.worldId = copyId});
    else if (the<CopySceneManager>().checkToSceneAndShowReason(copyId))
        the<ModuleManager>().open(CopyRunePopTipsData{copyId});
}

void CopyRuneTowerPage::onReward() {
    request(CGGetRubbleTowerDailyRewardReq{});
    // Asked after the claim, so that the answer already counts it. It is this answer that brings
    // the new _rewardFloor and with it the state of the button.
    request(CGGetRubbleTowerDataReq{});
}

} // namespace zk
