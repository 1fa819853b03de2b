/*
 * Builds the common frame of pages that list prizes beside a side panel, and leaves the content to
 * subclasses. draw gathers the listed keys into _order and sorts them by placeOf; the list then
 * calls fillRow, which turns a row into a key, gets its Entry from entryOf and passes it to
 * fillEntry. Keys count from 1 throughout.
 */
#include "module/modules/ActivityNew/panel/PrizeListPage.h"

#include "base/Format.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "module/common/Countdown.h"
#include "module/common/activity/PrizeRow.h"
#include "module/manager/GameUtilMoney.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/OpenActivityManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Page = ActivityPage::Wide;

} // namespace

// The rows end at the right edge of the page, so _left follows from their width.
PrizeListPage::PrizeListPage(Node* container, std::string_view timeCaption, float above, float below)
    : ActivityPage(container), _left(Page.width / 2 - Row.width) {
    _side = _root->add<ActivitySide>();
    _time = _root->add<Countdown>(18.f, COLOR_NEW_6,
                                  CountdownOptions{.text = std::string(timeCaption) + "#0d773f%s", .over = ""});
    _time->anchor(0, .5f)->pos(_left + 8, Page.height / 2 - 20);
    _list = _root->add<ListView>(Size{Row.width, Page.height - above - below}, Row.height)->gap(6)->delayCreate();
    // The centre shifts by half the difference of the margins: with 134 above and 30 below, the
    // list is 164 shorter than the page and sits 52 lower.
    _list->pos(_left + Row.width / 2, (below - above) / 2);
    _list->rows({this, [this] { return int(_order.size()); }}, {this, &PrizeListPage::fillRow});
}

void PrizeListPage::addRecharging() {
    float middle = ActivitySide::Panel.width / 2;
    // Stays null for subclasses that don't call this, and draw then skips the text.
    _paid = _side->free()->add<RichText>("", 20, COLOR_NEW_12)->anchor(.5f, .5f)->pos(middle, 150);
    _side->add<Button>(UIUtil::YELLOW_FLOWER, "前往充值")
        ->size(170, 58)
        ->pos(middle, 60)
        ->onTap({this, [] { GameUtil::rechargeMoney(); }});
}

bool PrizeListPage::hasGot(int key) const {
    const auto& got = the<OpenActivityManager>().getOpenActGettedList(activityId());
    return std::ranges::find(got, key) != got.end();
}

AMState PrizeListPage::stateOf(int key, bool reached) const {
    // Claimed is tested first, because the condition of a claimed prize usually still holds and
    // would offer it again.
    return hasGot(key) ? AMState::kGot : reached ? AMState::kCanGet : AMState::kDisable;
}

std::int64_t PrizeListPage::placeOf(int key) const {
    AMState state = entryOf(key).state;
    return state == AMState::kCanGet ? 0 : state == AMState::kDisable ? 1 : 2;
}

void PrizeListPage::draw() {
    _side->show(cfg());
    _time->until(double(the<OpenActivityManager>().getCloseTime(activityId())));
    if (_paid)
        _paid->set(format("已充值#fff229%d#ffffff元宝", the<OpenActivityManager>().getOpenActProcess(activityId())));
    _order.clear();
    for (int key = 1; key <= int(cfg().reward.size()); ++key)
        if (isListed(key)) _order.push_back(key);
    // The sort is stable, so equal places keep the order of their keys. If key 1 is claimed, 2 and
    // 4 are disabled and 3 can be claimed, the list reads 3, 2, 4, 1.
    std::ranges::stable_sort(_order, {}, [this](int key) { return placeOf(key); });
    _list->show(activityId());
}

// _order is left alone, so the rows stay where they are and only their content is read anew.
void PrizeListPage::onClaimed(int) { _list->refresh(); }

void PrizeListPage::fillRow(ListRow& row) {
    int key = _order[std::size_t(row.index()) - 1];
    Entry entry = entryOf(key);
    std::vector<Prize> mine;
    std::ranges::copy_if(reward(key).prize, std::back_inserter(mine),
                         [](const Prize& prize) { return GameUtil::isMyCareerItem(prize.itemId); });
    fillEntry(row, key, entry, mine);
}

void PrizeListPage::fillEntry(ListRow& row, int key, const Entry& entry, const std::vector<Prize>& prizes) {
    auto* button = fillPrize(row, entry.title, prizes, entry.state, {.size = Row});
    button->button()->text("领取奖励");
    // The key is captured by value, as the row may show another prize by the time the order
    // changes.
    button->progress(entry.process, entry.target)->onTake({this, [this, key] { claim(key); }});
}

} // namespace zk
