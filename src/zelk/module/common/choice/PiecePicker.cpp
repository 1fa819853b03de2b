/*
 * Lists the given pieces in a small window, one button to a row, and reports the one tapped. A tap
 * on a row or on the action button first removes the picker and then calls back, so the callback
 * may open another window in its place. Closing the window calls nobody.
 */
#include "module/common/choice/PiecePicker.h"

#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr Size Row{300, 88};

} // namespace

PiecePicker::PiecePicker(std::string_view title, std::string_view word, std::vector<Ref<ItemData>> pieces,
                         Callback<void(const Ref<ItemData>&)> onPick)
    : _word(word), _pieces(std::move(pieces)), _onPick(std::move(onPick)) {
    z(50);
    _window = add<Window>(Frame, "", WindowType::SpecialLevel)->onClose({this, [this] { remove(); }});
    _window->add<Label>(title, 20, Palette::COLOR_NEW_6)->pos(0, Frame.height / 2 - 30);
    _list = _window->add<ListView>(Size{Row.width, 274}, Row.height)->gap(4)->anchor(.5f, .5f)->pos(0, 0);
    _list->rows({this, [this] { return int(_pieces.size()); }}, {this, &PiecePicker::fillRow})->reload();
}

void PiecePicker::addAction(std::string_view label, Callback<void()> onTap) {
    // The place is fixed, so a second action would cover the first.
    _window->add<Button>(UIUtil::BLUE, label, 18.f)
        ->size(110, 40)
        ->pos(0, -Frame.height / 2 + 28)
        ->onTap({this, [this, onTap] {
                     // remove() may let go of the last reference to the picker, and with it of
                     // this handler and its onTap; held keeps them until the call is over.
                     Ref<Node> held = this;
                     remove();
                     onTap();
                 }});
}

PiecePicker* PiecePicker::beside(Point place, Size panel) {
    // Stands on the side toward the parent's origin, 215 away: a place at x 100 puts it at -115.
    // In a panel 600 high, y is kept within 110 of the middle. The panel must be at least as high
    // as Frame, as clamp needs its bounds in order.
    float x = place.x + (place.x > 0 ? -1 : 1) * (Frame.width / 2 + 50);
    float most = (panel.height - Frame.height) / 2;
    pos(x, std::clamp(place.y, -most, most));
    return this;
}

PiecePicker* PiecePicker::rowName(std::string_view instead) {
    _rowName = instead;
    _list->refresh();
    return this;
}

void PiecePicker::fillRow(ListRow& row) {
    const Ref<ItemData>& piece = _pieces[std::size_t(row.index()) - 1];
    // A row can be filled more than once, as rowName() refreshes the list, so its earlier children
    // go first. Its index counts from 1.
    row.removeChildren();
    auto* button =
        row.add<Button>(ButtonImages{"#common2plist/cm_but_lan_normal.png", "#common2plist/cm_but_lan_pressed.png"});
    button->size(Row)->pos(Row.width / 2, Row.height / 2)->swallow(false);
    button->onTap({this, [this, piece] {
                       Ref<Node> held = this;
                       remove();
                       _onPick(piece);
                   }});
    row.add<ItemCell>(piece.get())->scale(.9f)->pos(10, 9)->swallow(true); // its tips choose nothing
    const ItemConfig* cfg = the<BagManager>().getCfg(piece->getItemId());
    row.add<Label>(_rowName.empty() && cfg ? cfg->name : _rowName, 18,
                   GameUtil::getQualityRGB(GameUtil::getConfigQuality(piece->getItemId()), 2))
        ->anchor(0, .5f)
        ->pos(94, _word.empty() ? 44 : 58);
    row.add<Label>(_word, 18, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(94, 30);
}

} // namespace zk
