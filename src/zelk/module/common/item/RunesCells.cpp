/*
 * Draws runes on numbered cells and turns taps into cell numbers, where 0 stands for no cell.
 * _runes and _places are both keyed by cell: setItemDatas fills the first, and layOut works out
 * the second unless setPositionList gave it. rendCells then draws layer by layer, at once or
 * through delayed updates; drawCell decides what a cell shows and render makes or moves its node.
 * Layout has to come first, since a node is positioned only if its cell has a place. Nodes stay in
 * _renders and are hidden while not needed.
 */
#include "module/common/item/RunesCells.h"

#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Bag.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/growth/RubblesManager.h"
#include "tables/Equip.h"
#include "tables/Item.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::string_view Back = "image/fuwen_fushikongjiesuo.png";
constexpr float TapReach = 15;
constexpr Point NamePos{0, -50}, DescPos{0, -60};
constexpr float DescWidth = 200;

const RuneConfig* cfgOf(const Ref<ItemData>& rune) {
    return rune ? require<RuneConfig>().find(rune->getItemId()) : nullptr;
}
// The floor of 1 matters to descOf, whose level - 1 would otherwise wrap around to a huge index.
int levelOf(const ItemData& rune) { return std::max(1, rune.getLevel()); }

std::string descOf(const RuneConfig& cfg, int level) {
    std::size_t place = std::size_t(level - 1);
    std::string text = place < cfg.attr.size() ? RubblesManager::getRubblesAttrDesc(cfg.attr[place]) : "";
    // Levels past the end take the last text: level 5 with three texts gives min(4, 2) = 2, the
    // third one.
    if (text.empty() && !cfg.desc.empty()) text = cfg.desc[std::min(place, cfg.desc.size() - 1)];
    return text;
}

} // namespace

RunesCells::RunesCells(const RunesOptions& options) : _options(options), _guid(getZelkGuid()) {
    swallow(false);
    // A runesSize of 100 by 100 shifts by 50 - 43 = 7 each way. render, cellAt and markedPlaces
    // all add this shift, which keeps pictures, taps and marks together.
    if (options.showDesc) _centre = {options.runesSize.width / 2 - 43, options.runesSize.height / 2 - 43};
    const int orders[] = {-5, 3, 7, options.otherZorder, 7};
    for (int layer = 0; layer < LayerCount; ++layer) _layers[std::size_t(layer)] = add<Node>()->z(orders[layer]);
}

// The guid tells this instance's pending draws from those of others, so that clearing them leaves
// the others alone.
std::string RunesCells::delayKey() const { return "RunesCells_delay_" + std::to_string(_guid); }

// ---- layout

RunesCells* RunesCells::setLayoutData(int rows, int columns, Size space, int least) {
    _rows = rows, _columns = columns, _space = space, _least = least;
    return this;
}

RunesCells* RunesCells::setPositionList(std::map<int, Point> centres) {
    _places = std::move(centres);
    _hasOwnPlaces = true;
    return this;
}

// A page of a list keeps its places for fewer runes, and gets more of them when it needs them.
void RunesCells::layOut() {
    int count = std::max(_runes.empty() ? 0 : _runes.rbegin()->first, _least);
    if (_hasOwnPlaces || count <= int(_places.size())) return;
    // A given row count wins and fills column by column; only without one does the column count
    // fill row by row. Five cells in 2 rows need (5 + 1) / 2 = 3 columns, and cell 4 (i = 3) lands
    // in column 1, row 1, counted from 0.
    bool byColumn = _rows > 0 || _columns <= 0;
    int rows = std::max(1, _rows), columns = _columns;
    if (byColumn) columns = (count + rows - 1) / rows;
    else rows = (count + columns - 1) / columns;
    Size cell = _options.runesSize;
    // Set before the loop, because height() is what the rows are counted down from. The last
    // column and row have no space after them.
    size(float(columns) * (cell.width + _space.width) - _space.width,
         float(rows) * (cell.height + _space.height) - _space.height);
    for (int i = 0; i < count; ++i) {
        int column = byColumn ? i / rows : i % columns, row = byColumn ? i % rows : i / columns;
        _places[i + 1] = {cell.width / 2 + float(column) * (cell.width + _space.width),
                          height() - cell.height / 2 - float(row) * (cell.height + _space.height)};
    }
}

int RunesCells::cellAt(Point screen) const {
    Point own = fromScreen(screen);
    for (const auto& [cell, place] : _places) {
        Point off = own - place - _centre;
        if (std::abs(off.x) <= WIDTH / 2 && std::abs(off.y) <= WIDTH / 2) return cell;
    }
    return 0;
}

std::vector<Point> RunesCells::markedPlaces() const {
    std::vector<Point> places;
    for (const auto& [cell, rune] : _runes)
        if (auto place = _places.find(cell); place != _places.end() && getOtherByCellKey(keyOf(*rune, cell)))
            places.push_back(toScreen(place->second + _centre));
    return places;
}

// ---- runes

RunesCells* RunesCells::setItemDatas(std::map<int, Ref<ItemData>> runes) {
    _runes = std::move(runes);
    // Drops null runes and those without a config, so other methods can dereference each entry.
    // Nothing is drawn until rendCells or drawWholeCell.
    std::erase_if(_runes, [](const auto& entry) { return !cfgOf(entry.second); });
    layOut();
    return this;
}

int RunesCells::cellOf(int key) const {
    for (const auto& [cell, rune] : _runes)
        if (keyOf(*rune, cell) == key) return cell;
    return 0;
}

// Puts a rune into the cell with this key, or empties that cell if the rune is null or has no
// config. A key of 0 means the rune's own position. Returns the changed cell, or 0 if nothing
// changed.
int RunesCells::updateItemData(const Ref<ItemData>& rune, int key) {
    bool holds = cfgOf(rune) != nullptr;
    // The first rune goes to cell 1 whatever its key, by way of setItemDatas, which also lays out
    // the places.
    if (holds && _runes.empty()) return setItemDatas({{1, rune}}), drawWholeCell(1), 1;
    if (!key && holds) key = rune->getPos();
    if (!key) return 0;
    int cell = cellOf(key);
    if (!holds) {
        if (!cell) return 0;
        _runes.erase(cell);
        return drawWholeCell(cell), cell;
    }
    // Skipped if the key was found; otherwise the lowest free place is taken. With places 1 to 4
    // and runes on 1 and 3, that is cell 2.
    for (auto place = _places.begin(); !cell && place != _places.end(); ++place)
        if (!_runes.contains(place->first)) cell = place->first;
    if (!cell) return 0;
    _runes[cell] = rune;
    drawWholeCell(cell);
    return cell;
}

RunesCells* RunesCells::setOtherByCellKey(bool value, int key) {
    // Marks are stored by key rather than by cell, so they outlast a new set of runes and can be
    // set before a rune with that key arrives.
    if (!key || value == getOtherByCellKey(key)) return this;
    if (value) _marked.insert(key);
    else _marked.erase(key);
    if (int cell = cellOf(key)) {
        if (value) render(Other, cell)->visible(true);
        else if (auto found = _renders[Other].find(cell); found != _renders[Other].end()) found->second->visible(false);
    }
    return this;
}

// ---- drawing

bool RunesCells::isShown(Layer layer) const {
    if (layer == Other) return _marks != Marks::Off;
    if (layer == Name) return !_options.noShowName;
    return layer != Desc || (_options.showDesc && !_options.noShowName);
}

RunesCells* RunesCells::rendCells() {
    layOut();
    // Draws still pending from an earlier call go first, or their layers would be drawn twice.
    the<UIManager>().clearDelayUpdateData(delayKey());
    for (int layer = 0; layer < LayerCount; ++layer) {
        if (!isShown(Layer(layer))) continue;
        if (_options.delayRendTime <= 0) drawLayer(Layer(layer));
        else
            the<UIManager>().pushDelayUpdateData<int>(
                delayKey(), {this, [this](const int& next) { drawLayer(Layer(next)); }}, layer, _options.delayRendTime);
    }
    return this;
}

// The pending callbacks draw into this node, so they must not outlive its time on screen.
void RunesCells::exiting() { the<UIManager>().clearDelayUpdateData(delayKey()); }

int RunesCells::cellCount() const {
    int count = _runes.empty() ? 0 : _runes.rbegin()->first;
    return std::max(count, int(_places.size()));
}

void RunesCells::drawLayer(Layer layer) {
    int count = cellCount();
    // Goes on to the last cell ever drawn so that leftovers get hidden: with six nodes made but
    // four places and runes left, cells 5 and 6 are visited too.
    if (!_renders[layer].empty()) count = std::max(count, _renders[layer].rbegin()->first);
    for (int cell = 1; cell <= count; ++cell) drawCell(layer, cell);
}

void RunesCells::drawWholeCell(int cell) {
    for (int layer = 0; layer < LayerCount; ++layer)
        if (isShown(Layer(layer))) drawCell(Layer(layer), cell);
}

Node* RunesCells::render(Layer layer, int cell) {
    // Indexing adds an empty entry for a new cell, and the node is then made through this
    // reference.
    Ref<Node>& node = _renders[layer][cell];
    if (!node) {
        switch (layer) {
        case Bg: node = new Sprite(Back); break;
        case Icon: node = new Sprite; break;
        case Name: node = new Label("", 20, Palette::COLOR_NEW_5); break;
        case Other: node = new Sprite(_options.otherUrl); break;
        default:
            node = (new RichText("", 16, Palette::COLOR_Q_1))
                       ->wrap(DescWidth)
                       ->align(Align::Centre)
                       ->lineSpacing(2)
                       ->anchor(.5f, 1);
        }
        _layers[layer]->addChild(node.get());
    }
    Point offset = layer == Name ? NamePos : layer == Other ? _options.otherPos : layer == Desc ? DescPos : Point{};
    // Done on each call, not just for new nodes, because layOut or setPositionList may have moved
    // the place.
    if (auto place = _places.find(cell); place != _places.end()) node->pos(place->second + _centre + offset);
    return node.get();
}

void RunesCells::drawCell(Layer layer, int cell) {
    auto found = _runes.find(cell);
    Ref<ItemData> rune = found == _runes.end() ? nullptr : found->second;
    const RuneConfig* cfg = cfgOf(rune);
    // From here on cfg can be null only for Bg and Other, which may show on an empty cell; the
    // other layers read it below.
    bool shows = cfg != nullptr;
    if (layer == Bg) shows = shows || (_showBg && _places.contains(cell));
    // An empty cell is looked up by its number in place of a key, and shows its mark only with
    // OnAll.
    if (layer == Other) shows = _marked.contains(rune ? keyOf(*rune, cell) : cell) && (shows || _marks == Marks::OnAll);
    if (!shows) {
        if (auto node = _renders[layer].find(cell); node != _renders[layer].end()) node->second->visible(false);
        return;
    }
    Node* node = render(layer, cell)->visible(true);
    if (layer == Icon)
        static_cast<Sprite*>(node)->picture("icon/rubbles/" + cfg->icon + (cfg->icon.ends_with(".png") ? "" : ".png"));
    else if (layer == Name)
        static_cast<Label*>(node)
            ->text(cfg->name + "Lv." + std::to_string(levelOf(*rune)))
            ->color(GameUtil::getQualityRGB(cfg->quality, 2)); // on paper
    else if (layer == Desc) static_cast<RichText*>(node)->set(descOf(*cfg, levelOf(*rune)));
}

bool RunesCells::touch(const TouchEvent& event) {
    if (event.phase != TouchEvent::Ended || event.scrolling) return true;
    // A finger that moved 15 or more along either axis is no tap; 14 on both still is. The cell is
    // then taken from where the touch began.
    if (std::abs(event.at.x - event.start.x) >= TapReach || std::abs(event.at.y - event.start.y) >= TapReach)
        return true;
    int cell = cellAt(event.start);
    if (!cell) return true;
    auto found = _runes.find(cell);
    Ref<ItemData> rune = found == _runes.end() ? nullptr : found->second;
    // The listener replaces the tips and is called for empty cells too, with a null rune.
    if (_click) _click(rune, cell);
    else if (_options.showTips && rune) the<ModuleManager>().open(RubbleTipsPopData{.itemData = rune});
    return true;
}

} // namespace zk
