/*
 * Lists the team copies beside the room and keeps the room's details in step with the chosen row.
 * begin loads the copies, works out which row to choose and scroll to, and passes it to
 * onSelected, the one place where a choice is accepted. That redraws the list and calls updateInfo
 * for the drops, the name, the day's runs and the room. Rows count from 1, so _selected is one
 * more than the index in _copies, and 0 means that nothing is chosen. Subclasses can replace the
 * source of the copies, the counts and the state drawn in a row.
 */
#include "module/modules/CopyModule/page/CopyTeamPage.h"

#include "base/Format.h"
#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/ui/RewardBox.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyTeamManager.h"
#include "state/copy/CopyUtil.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_PAGE(CopyTeamPage)

namespace {

using namespace Palette;

constexpr Size Board{636, 496}, CopyList{620, 415}, CopyRow{610, 100};
constexpr float BoardX = -212;
// Whole rows that fit the list: 4 * 100 and 3 gaps of 3 make 409 of its 415. It has to be changed
// together with the sizes above.
constexpr int InSight = 4; // copies
constexpr Color Edge{20, 30, 38, 255};

// Copies without a table entry all get kind 0 and so count as one kind.
int kindOf(const CopyTeamConfig* copy) {
    const CopyConfig* cfg = the<CopyManager>().getCopyCfg(copy->copyId);
    return cfg ? cfg->secondType : 0;
}

} // namespace

void CopyTeamPage::addCopies() {
    _root->add<Sprite9>("image/duanzao_ditu.png", Board)->pos(BoardX, 0);
    _list = _root->add<ListView>(CopyList, CopyRow.height)->gap(3)->anchor(.5f, 1)->pos(BoardX, Top - 6);
    // The list asks for the number of rows whenever it needs it, so a changed _copies shows up
    // with the next reload.
    _list->rows({this, [this] { return int(_copies.size()); }}, {this, &CopyTeamPage::fillCopy});
    _list->onRowTap({this, [this](ListRow& row, Point) { onSelected(row.index()); }});
    _drops = _root->add<RewardBox>(RewardBoxOptions{.view = {612, 70}, .glows = true});
    _drops->pos(BoardX - 306, -172);
    constexpr float Middle = PanelX + PanelWidth / 2;
    _counts = _root->add<Label>("", 18.f, COLOR_NEW_5)->pos(Middle, -202);
    _hint = _root->add<RichText>("#4E6070(次数用完可协助获得荣誉)", 16.f)->pos(Middle, -228);
}

std::vector<const CopyTeamConfig*> CopyTeamPage::getCopies() const {
    std::vector<CopyTeamConfig*> all = the<CopyManager>().getCopyTeamconfig();
    return {all.begin(), all.end()};
}

// A copy without progress gives 0, the same as one that isn't open yet.
int CopyTeamPage::getCopyState(int copyId) const {
    const CopyProgress* progress = the<CopyManager>().getCopyItem(copyId);
    return progress ? progress->state : 0;
}

void CopyTeamPage::begin(const CopyData& asked, bool isAsked) {
    _copies = getCopies();
    // Cleared first, because the old row may mean another copy in the new list. If onSelected then
    // refuses the row, getCopyId gives 0 instead of a stale copy.
    _selected = 0;
    auto [top, chosen] = isAsked ? getFirstAndSelectIndex(asked.copyId) : std::pair{1, 1};
    _list->reload(top);
    onSelected(chosen);
}

// Without a wish and a room it is the last copy that he can enter.
std::pair<int, int> CopyTeamPage::getFirstAndSelectIndex(int copyId) const {
    const CopyRoomData* room = the<CopyTeamManager>().getRoomData();
    // An explicit wish goes before the room that the player is already in.
    if (!copyId && room) copyId = room->copyId;
    int count = int(_copies.size());
    for (int row = 1; row <= count; ++row) {
        bool isWanted = _copies[std::size_t(row) - 1]->copyId == copyId;
        // The end of the list was reached without a match, so the last row is chosen and put at
        // the bottom. With 10 copies the first row in sight is 10 - 4 + 1 = 7.
        if (!isWanted && row == count) return {row <= InSight ? 1 : row - InSight + 1, row};
        // The search also stops before the first closed copy: with rows 1 to 3 open and row 6
        // wanted, it returns row 3. The order of the test matters, since a wanted last row has no
        // next copy to look at. A match is placed third, so that the following row shows too: row
        // 7 gives 5, with rows 5 to 8 in sight.
        if (isWanted || getCopyState(_copies[std::size_t(row)]->copyId) == 0)
            return {row < InSight ? 1 : row - InSight + 2, row};
    }
    return {1, 1};
}

void CopyTeamPage::fillCopy(ListRow& row) {
    const CopyTeamConfig& copy = *_copies[std::size_t(row.index()) - 1];
    const CopyConfig* cfg = the<CopyManager>().getCopyCfg(copy.copyId);
    int level = cfg ? cfg->level : 0;
    bool isOpen = getCopyState(copy.copyId) > 0;
    row.removeChildren();
    constexpr float Strip = .28f, Below = .36f; // of the place's picture
    // The size is that of the whole picture, 100 / .28 or about 357 high, of which part shows the
    // middle strip. That strip starts at .36 * 357, about 129, and moving the picture down by as
    // much brings it to the row's lower edge.
    row.add<Sprite>(copy.bgfile)
        ->part({0, Below, 1, Strip})
        ->size(CopyRow.width, CopyRow.height / Strip)
        ->anchor(0, 0)
        ->pos(5, -CopyRow.height * Below / Strip)
        ->grey(the<RoleManager>().getLevel() < level);
    if (row.index() == _selected) row.add<Sprite9>("image/haoyou_xuanzhongkuang.png", CopyRow)->anchor(0, 0)->pos(5, 0);
    if (!copy.title.empty()) row.add<Sprite>(copy.title)->anchor(0, .5f)->pos(24, 64);
    constexpr Size Band{480, 34}; // without its left end, so that it only fades to the right
    // The cut-off third is 160 of 480, so the band is moved left by 160 and its visible 320 begin
    // at 5, flush with the row's picture.
    row.add<Sprite>("image/fuben_jiefengdi.png")
        ->part({1 / 3.f, 0, 2 / 3.f, 1})
        ->size(Band)
        ->anchor(0, .5f)
        ->pos(5 - Band.width / 3, 26);
    fillState(row, level, isOpen);
}

// Openness comes from the copy's state, while the grey picture in fillCopy comes from the player's
// level. The two can differ.
void CopyTeamPage::fillState(ListRow& row, int level, bool isOpen) const {
    if (!isOpen) row.add<Sprite>("word/duorenfuben_zi_weikaiqing.png")->pos(CopyRow.width - 56, 70);
    auto* needed = row.add<Label>(L("copy_new_xuyaodengji"), 18.f, COLOR_1)->outline(Edge)->anchor(0, .5f)->pos(24, 26);
    row.add<Label>(format("%s级开启", level), 18.f, isOpen ? COLOR_NEW_10 : COLOR_NEW_14)
        ->outline(Edge)
        ->anchor(0, .5f)
        ->pos(24 + needed->width(), 26);
}

void CopyTeamPage::onSelected(int index) {
    // Refuses rows outside the list, such as row 1 of an empty one, as well as closed copies. The
    // earlier choice then stays as it was.
    bool exists = index >= 1 && index <= int(_copies.size());
    if (!exists || getCopyState(_copies[std::size_t(index) - 1]->copyId) <= 0)
        return the<TipsWordManager>().showKey("copy_tips_dengjibuzu");
    // Must be set before the refresh, as fillCopy draws the frame by it and updateInfo reads the
    // copy through it.
    _selected = index;
    _list->refresh();
    updateInfo();
}

void CopyTeamPage::updateInfo() {
    const CopyTeamConfig& copy = *_copies[std::size_t(_selected) - 1];
    // A copy of the table's list, because the items for other careers are erased from it.
    std::vector<Reward> drops = copy.dropItems;
    std::erase_if(drops, [](const Reward& drop) { return !GameUtil::isMyCareerItem(drop.itemId); });
    _drops->show(drops);
    const CopyConfig* cfg = the<CopyManager>().getCopyCfg(copy.copyId);
    _name->text(cfg ? format("%s(Lv.%d)", cfg->name, cfg->level) : "");
    // Finds the first listed copy of the same kind, whose progress holds the runs for all of them.
    // The search can't fail, as the chosen copy is itself in the list.
    int first = (*std::ranges::find(_copies, kindOf(&copy), kindOf))->copyId;
    const CopyProgress* progress = the<CopyManager>().getCopyItem(first);
    _times = progress ? progress->times : 0;
    // The runs left and those made add up to the day's total: 2 left and 1 made are shown as 1/3.
    _runs = addClamped(CopyUtil::getCopyTimes(first), _times);
    showCounts();
    updateRoom();
}

void CopyTeamPage::showCounts() {
    _counts->text(format("刷本次数：%s/%s", _times, _runs));
    _hint->visible(kindOf(_copies[std::size_t(_selected) - 1]) == CopyDef::sec_equip); // only there he can still help
}

} // namespace zk
