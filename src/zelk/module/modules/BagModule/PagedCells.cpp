#include "module/modules/BagModule/PagedCells.h"

#include "core/SchedulerCaller.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "module/UIManager.h"
#include "module/common/ItemCell.h"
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
    float footer = -view.height / 2 - FooterGap;
    _label = add<Label>("", 20.f, Palette::COLOR_NEW_5)->pos(0, footer);
    addArrow(-ArrowX, -1);
    addArrow(ArrowX, 1);
    show();
}

PagedCells::~PagedCells() { stop(); }

void PagedCells::addPageNode(PageNode& made) {
    Ref<Node> area = new Node;
    area->size(_ring->size())->anchor(.5f, .5f);
    for (int row = 0; row < _options.rows; ++row)
        for (int column = 0; column < _options.columns; ++column) {
            float inset = (Step - ItemCell::WIDTH) / 2;
            auto* cell = area->add<ItemCell>()->touchable(false);
            cell->pos(float(column) * Step + inset, area->height() - float(row + 1) * Step + inset);
            made.cells.push_back(cell->clear());
        }
    area->swallow(false); // so that the page can be dragged
    area->onTouch({this, [this, &made, area = area.get()](const TouchEvent& event) { touched(made, area, event); }});
    _ring->addPage(area.get());
}

void PagedCells::addArrow(float x, int way) {
    auto* arrow = add<Button>("#common2plist/tongyong_jiantou.png")->pos(x, _label->y())->clickInterval(250);
    arrow->onTap({this, [this, way] { gotoPage(_page + way); }});
    if (way > 0) arrow->scaleX(-1); // the picture points to the left
    _arrows[way > 0] = arrow;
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
                int first = (page - 1) * cellsInPage() + row * _options.columns + 1;
                refresh(first, first + _options.columns - 1);
            },
            RowEvery);
}

void PagedCells::refresh() {
    the<UIManager>().clearDelayCallFunc(this, _fillTimer);
    for (int page : {_page, _page + 1, _page - 1})
        if (page >= 1 && page <= _options.pages) fillLater(page);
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
    return node.page == page ? node.cells[std::size_t((pos - 1) % cellsInPage())].get() : nullptr;
}

void PagedCells::stop() {
    the<UIManager>().clearDelayCallFunc(this, _fillTimer);
    the<SchedulerCaller>().removeCaller(_tapTimer);
    _waiting = 0;
}

void PagedCells::pauseMovies(bool pause) {
    for (PageNode& node : _nodes)
        for (const Ref<ItemCell>& cell : node.cells) pause ? cell->stopAllMovies() : cell->playAllMovies();
}

// ---- taps

void PagedCells::touched(const PageNode& node, Node* area, const TouchEvent& event) {
    if (event.phase != TouchEvent::Ended || event.scrolling || std::abs(event.at.x - event.start.x) >= TapReach ||
        std::abs(event.at.y - event.start.y) >= TapReach)
        return;
    Point at = area->fromScreen(event.at);
    int column = int(std::floor(at.x / Step)), row = int(std::floor((area->height() - at.y) / Step));
    if (column < 0 || column >= _options.columns || row < 0 || row >= _options.rows) return;
    tapped((node.page - 1) * cellsInPage() + row * _options.columns + column + 1);
}

void PagedCells::tapped(int pos) {
    if (_tapsAtOnce()) return _onTap(pos);
    if (int first = std::exchange(_waiting, 0)) {
        the<SchedulerCaller>().removeCaller(_tapTimer);
        return _onDoubleTap(first);
    }
    _waiting = pos;
    the<SchedulerCaller>().addCaller(_tapTimer, {this, &PagedCells::settleTap}, 1, SecondTapWithin);
}

void PagedCells::settleTap() { _onTap(std::exchange(_waiting, 0)); }

} // namespace zk
