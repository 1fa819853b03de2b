#include "module/modules/BagModule/PagedCells.h"

#include "core/SchedulerCaller.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "module/UIManager.h"
#include "module/common/item/ItemCell.h"
#include "module/util/Palette.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

constexpr double SecondTapWithin = .25, RowEvery = .02;
constexpr float TapReach = 15, ArrowX = 62, FooterGap = 22;

} // namespace

// Turns endlessly through three nodes, up to the first and the last page.
class PagedCells::Ring : public PageView {
public:
    Ring(Size view, PagedCells& owner) : PageView(view), _owner(owner) {}

protected:
    int neighbour(int way) const override {
        int page = _owner._page + way;
        return page < 1 || page > _owner._options.pages ? 0 : (page - 1) % Nodes + 1;
    }

private:
    PagedCells& _owner;
};

PagedCells::PagedCells(const PagedCellsOptions& options, Callback<void(ItemCell*, int)> fill)
    : _options(options), _fill(std::move(fill)), _fillTimer(std::string(options.owner) + ".delayUpdate"),
      _tapTimer(std::string(options.owner) + "_checkClickCell") {
    Size view{float(options.columns) * Step, float(options.rows) * Step};
    _ring = add<Ring>(view, *this);
    _ring->onPageChange({this, &PagedCells::onTurned});
    for (PageNode& node : _nodes) addPageNode(node);
    makeRows(_nodes[0], _options.rows);
    float footer = -view.height / 2 - FooterGap;
    _label = add<Label>("", 20.f, Palette::COLOR_NEW_5)->pos(0, footer);
    addArrow(-ArrowX, -1);
    addArrow(ArrowX, 1);
    show();
}

PagedCells::~PagedCells() { stop(); }

void PagedCells::addPageNode(PageNode& made) {
    made.area = new Node;
    made.area->size(_ring->size())->anchor(.5f, .5f);
    made.area->swallow(false); // so that the page can be dragged
    made.area->onTouch({this, [this, &made](const TouchEvent& event) { touched(made, event); }});
    _ring->addPage(made.area.get());
}

void PagedCells::makeRows(PageNode& node, int rows) {
    constexpr float Inset = (Step - ItemCell::WIDTH) / 2;
    for (int place = int(node.cells.size()); place < rows * _options.columns; ++place) {
        int row = place / _options.columns, column = place % _options.columns;
        auto* cell = node.area->add<ItemCell>()->touchable(false);
        cell->pos(float(column) * Step + Inset, node.area->height() - float(row + 1) * Step + Inset);
        node.cells.push_back(cell->clear());
    }
}

void PagedCells::addArrow(float x, int way) {
    auto* arrow = add<Button>("#common2plist/tongyong_jiantou.png")->pos(x, _label->y())->clickInterval(250);
    arrow->onTap({this, [this, way] { gotoPage(_page + way); }});
    if (way > 0) arrow->scaleX(-1); // the picture points to the left
    _arrows[way > 0] = arrow;
}

BagManager::EquipState PagedCells::showItem(ItemCell* cell, ItemData* item, bool isOpen, bool isTicked) {
    using enum BagManager::EquipState;
    cell->setItemData(item, true);
    if (!item && !isOpen) cell->setNotOpen();
    if (!item) return None;
    cell->showSelectIcon()->updateSelectIconFlag(isTicked);
    if (!item->getSpecialAttrList().empty()) cell->showLeftTopTips("魔化");
    auto state = the<BagManager>().checkEquipState(*item).state;
    cell->setTrendFlag(state == Better || state == Worse, state == Better);
    return state;
}

// ---- pages

void PagedCells::gotoPage(int page) {
    if (page < 1 || page > _options.pages || page == _page) return;
    int from = std::exchange(_page, page);
    if (!_ring->turnTo((page - 1) % Nodes + 1, false)) _page = from; // it is turning
}

// By the player to one of its neighbours, or by the program to a page that is known already.
void PagedCells::onTurned() {
    int node = _ring->page() - 1;
    if (node != (_page - 1) % Nodes) _page += node == _page % Nodes ? 1 : -1;
    show();
}

void PagedCells::show() {
    _label->text(std::to_string(_page) + "/" + std::to_string(_options.pages));
    _arrows[0]->visible(_page > 1);
    _arrows[1]->visible(_page < _options.pages);
    for (int page : {_page, _page + 1, _page - 1})
        if (page >= 1 && page <= _options.pages && nodeOf(page).page != page) {
            nodeOf(page).page = page;
            fillLater(page);
        }
}

void PagedCells::fillLater(int page) {
    for (int row = 0; row < _options.rows; ++row)
        the<UIManager>().pushDelayCallFunc(
            this, _fillTimer,
            [this, page, row] {
                if (nodeOf(page).page != page) return; // turned on meanwhile
                makeRows(nodeOf(page), row + 1);
                int first = (page - 1) * cellsInPage() + row * _options.columns + 1;
                refresh(first, first + _options.columns - 1);
            },
            RowEvery);
}

void PagedCells::refresh() {
    the<UIManager>().clearDelayCallFunc(this, _fillTimer);
    for (PageNode& node : _nodes) node.page = 0; // also one out of reach now, which is filled when its turn comes
    show();
}

void PagedCells::refresh(int first, int last) {
    last = std::min(last, _options.pages * cellsInPage());
    for (int pos = std::max(1, first); pos <= last; ++pos)
        if (ItemCell* shown = cell(pos)) _fill(shown, pos);
}

ItemCell* PagedCells::cell(int pos) const {
    if (pos < 1 || pos > _options.pages * cellsInPage()) return nullptr;
    int page = (pos - 1) / cellsInPage() + 1;
    const PageNode& node = _nodes[(page - 1) % Nodes];
    std::size_t place = std::size_t((pos - 1) % cellsInPage());
    return node.page == page && place < node.cells.size() ? node.cells[place] : nullptr;
}

void PagedCells::each(const std::function<void(ItemCell*, int)>& act) const {
    for (const PageNode& node : _nodes)
        for (std::size_t place = 0; place < node.cells.size(); ++place)
            act(node.cells[place], (node.page - 1) * cellsInPage() + int(place) + 1);
}

void PagedCells::stop() {
    the<UIManager>().clearDelayCallFunc(this, _fillTimer);
    the<SchedulerCaller>().removeCaller(_tapTimer);
    _waiting = 0;
}

void PagedCells::pauseMovies(bool pause) {
    each([pause](ItemCell* cell, int) { pause ? cell->stopAllMovies() : cell->playAllMovies(); });
}

// ---- taps

void PagedCells::touched(const PageNode& node, const TouchEvent& event) {
    if (event.phase != TouchEvent::Ended || event.scrolling || std::abs(event.at.x - event.start.x) >= TapReach ||
        std::abs(event.at.y - event.start.y) >= TapReach)
        return;
    Point at = node.area->fromScreen(event.at);
    int column = int(std::floor(at.x / Step)), row = int(std::floor((node.area->height() - at.y) / Step));
    if (column < 0 || column >= _options.columns || row < 0 || row >= _options.rows) return;
    tapped((node.page - 1) * cellsInPage() + row * _options.columns + column + 1);
}

void PagedCells::tapped(int pos) {
    if (_tapsAtOnce()) return _onTap(pos);
    if (_waiting == Rests) return;
    int first = std::exchange(_waiting, _waiting ? Rests : pos);
    the<SchedulerCaller>().addCaller(_tapTimer, {this, &PagedCells::settleTap}, 1, SecondTapWithin);
    if (first) _onDoubleTap(first);
}

void PagedCells::settleTap() {
    if (int pos = std::exchange(_waiting, 0); pos != Rests) _onTap(pos);
}

} // namespace zk
