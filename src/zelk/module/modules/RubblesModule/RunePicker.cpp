/*
 * Shows the runes of the bag in rows of a scrolling list and keeps a set of picked bag places,
 * from which the essence is summed and the request to the server is built. showBag takes the
 * snapshot on which the picking, summing and resolving methods work, so it has to run first and
 * again after the bag has changed. Rows draw their marks from the picked set when they are filled,
 * while a tap changes the marks of the loaded rows directly. The owner hears of new picks through
 * the change callback and then asks for the new state.
 */
#include "module/modules/RubblesModule/RunePicker.h"

#include "base/Numbers.h"
#include "core/Language.h"
#include "core/MsgManager.h"
#include "engine/CheckBox.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/common/item/RunesCells.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "protocol/Rubbles.h"
#include "state/growth/RubblesManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::string_view Box = "#common2plist/tongyong_gouxuankuang.png",
                           Ticked = "#common2plist/tongyong_gouxuan.png";
constexpr std::string_view Separator = "#common2plist/tongyong_fengexian.png", Grid = "grid";
constexpr double BetweenLayers = .05;

// Null for a rune without a config; showBag leaves such runes out of the list.
const RuneConfig* cfgOf(const ItemData& rune) { return the<RubblesManager>().getRuneCfg(rune.getItemId()); }

} // namespace

QualityBoxes::QualityBoxes(std::initializer_list<int> qualities, std::string_view ending, float step,
                           Callback<void()> onChange)
    : _onChange(std::move(onChange)) {
    float x = 0;
    for (int quality : qualities) {
        auto choose = [this, quality](bool on, CheckBox*) {
            // The set is changed before the callback runs, so has() already gives the new answer
            // inside it.
            if (on) _chosen.insert(quality);
            else _chosen.erase(quality);
            _onChange();
        };
        std::string name = L("common_quality" + std::to_string(quality)) + std::string(ending);
        auto* box = add<CheckBox>(Box, Ticked, name, 20.f)->labelColor(GameUtil::getQualityRGB(quality, 2));
        // std::exchange hands out the old x and then moves it on: with a step of 100 the boxes
        // stand at 0, 100, 200.
        box->onChange({this, choose})->pos(std::exchange(x, x + step), 0);
        float width = box->label()->width(); // a single character would lie on the box
        // Half of both widths plus 8: a box 40 wide with a label 20 wide gives an offset of 38.
        if (width <= box->width()) box->labelOffset((box->width() + width) / 2 + 8, 0);
    }
}

RunePicker::RunePicker(const RunePickerLook& look, Callback<void()> onChange)
    : _look(look), _onChange(std::move(onChange)) {
    size(look.view)->anchor(.5f, .5f);
    _list = add<ListView>(look.view, look.rowHeight)->anchor(0, 0);
    // Rounds up, so that a last row that is only partly filled still counts: 9 runes at 4 to a row
    // give (9 + 3) / 4 = 3 rows.
    _list->rows({this, [this] { return (int(_runes.size()) + perRow() - 1) / perRow(); }},
                {this, &RunePicker::fillRow});
}

void RunePicker::showBag() {
    const auto& bag = the<RubblesManager>().getBagRubbleList();
    // Must come before _runes is cleared, since the old list tells which runes were known. A place
    // stays picked only if the rune lying there now has the id of one listed before; an emptied
    // place is dropped.
    std::erase_if(_picked, [&](int pos) { // another one may have come there
        auto there = bag.find(pos);
        return there == bag.end() || std::ranges::none_of(_runes, [&](const Ref<ItemData>& rune) {
                   return rune->getSId() == there->second->getSId();
               });
    });
    _runes.clear();
    for (const auto& [pos, rune] : bag)
        if (cfgOf(*rune)) _runes.push_back(rune);
    _list->show();
}

void RunePicker::fillRow(ListRow& row) {
    // The grid and the separator are built once for each row; a row that comes back with another
    // index only gets new data below.
    if (row.isNew()) {
        auto* grid = row.add<RunesCells>(
            RunesOptions{.delayRendTime = BetweenLayers, .runesSize = _look.rune, .showDesc = _look.showDesc});
        // The gap after the last column does not count: 4 columns of 86 with gaps of 33 take 4 *
        // 119 - 33 = 443.
        float width = float(_look.columns) * (_look.rune.width + _look.space.width) - _look.space.width;
        grid->setLayoutData(0, _look.columns, _look.space, perRow())->name(Grid);
        grid->setOtherEnabled(RunesCells::Marks::OnRunes)
            ->pos((_look.view.width - width - _look.rune.width + RunesCells::WIDTH) / 2, 0);
        grid->setClickFunction({this, [this](const Ref<ItemData>& rune, int) { onRune(rune); }});
        row.add<Sprite>(Separator)->size(_look.view.width - 20, 2)->pos(_look.view.width / 2, 1);
    }
    std::map<int, Ref<ItemData>> runes;
    // Rows count from 1, as do the keys of the map: at 4 to a row, row 2 puts _runes[4] to
    // _runes[7] under keys 1 to 4.
    std::size_t first = std::size_t(row.index() - 1) * std::size_t(perRow());
    for (std::size_t i = first; i < _runes.size() && i < first + std::size_t(perRow()); ++i)
        runes[int(i - first) + 1] = _runes[i];
    auto* grid = row.child<RunesCells>(Grid);
    grid->setItemDatas(std::move(runes))->setOtherValueMap(_picked)->rendCells();
    grid->y(_look.rowHeight - grid->height() - 8);
}

void RunePicker::pickOnly(const Wants& wants) {
    // Gives no signal of its own; pickAlso does so once, when the new set is complete.
    _picked.clear();
    pickAlso(wants);
}

void RunePicker::pickAlso(const Wants& wants) {
    for (const auto& rune : _runes)
        if (wants(*rune, *cfgOf(*rune))) _picked.insert(rune->getPos());
    _list->refresh();
    _onChange();
}

void RunePicker::clearPicked() {
    _picked.clear();
    _onChange();
}

void RunePicker::onRune(const Ref<ItemData>& rune) {
    if (!rune) return;
    int pos = rune->getPos();
    // insert tells whether the place was new: a first tap picks it, a second finds it there and
    // takes it out again.
    bool picks = _picked.insert(pos).second;
    if (!picks) _picked.erase(pos);
    for (ListRow* row : _list->loadedRows()) row->child<RunesCells>(Grid)->setOtherByCellKey(picks, pos);
    _onChange();
}

void RunePicker::tapInFirstRow(int index) {
    if (_runes.empty()) return;
    // An index outside the runes of the first row falls back to the first rune: with 3 runes,
    // index 4 taps _runes[0].
    bool holds = index >= 1 && index <= std::min(perRow(), int(_runes.size()));
    onRune(_runes[holds ? std::size_t(index) - 1 : 0]);
}

std::int64_t RunePicker::essence() const {
    std::int64_t sum = 0;
    for (const auto& rune : _runes)
        if (_picked.contains(rune->getPos())) sum = addClamped(sum, the<RubblesManager>().getRubbleSoule(*rune));
    return sum;
}

void RunePicker::resolve() {
    CGRubbleResolveReq request;
    // Goes by the list, not by the set, so a picked place without a listed rune is not sent. The
    // picks stay as they are here; the next showBag drops the places that have become empty.
    for (const auto& rune : _runes)
        if (_picked.contains(rune->getPos())) request.posList.push_back(rune->getPos());
    if (request.posList.empty()) the<TipsWordManager>().showWord("请选择回收的符石！");
    else the<MsgManager>().request(request);
}

std::vector<Point> RunePicker::pickedPlaces() const {
    std::vector<Point> places;
    // Rows that are not loaded have no grid to ask, so their picked runes are missing here
    // although essence() and resolve() count them.
    for (ListRow* row : _list->loadedRows())
        for (Point place : row->child<RunesCells>(Grid)->markedPlaces()) places.push_back(place);
    return places;
}

} // namespace zk
