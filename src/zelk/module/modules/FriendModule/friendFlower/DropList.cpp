/*
 * A field that opens a panel of rows below itself and reports the chosen row by its number. The
 * owner supplies the count, the entries and the handler as callbacks, so the list holds no data
 * and reload makes it ask again.
 */
#include "module/modules/FriendModule/friendFlower/DropList.h"

#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/util/Palette.h"

namespace zk {
namespace {

constexpr int Rows = 4;
// Four rows of 42 make a view 168 high; the panel adds 16 to that and sets the list 8 above its
// lower edge.
constexpr Size Field{220, 40}, View{DropList::Row.width, DropList::Row.height*Rows};

} // namespace

DropList::DropList(Callback<int()> count, Callback<Entry(int)> entry, Callback<void(int)> choose)
    : _entry(std::move(entry)), _choose(std::move(choose)) {
    size(Field)->anchor(.5f, .5f);
    add<Sprite9>("#common2plist/tongyong_xianshikuang.png", Field)->anchor(0, 0);
    _text = add<Label>("", 20, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(12, Field.height / 2);
    add<Sprite>("#main2plist/cm_but_shousuo_normal.png")
        ->scale(.6f)
        ->rotation(90)
        ->pos(Field.width - 20, Field.height / 2);
    onTap({this, [this](Node*) { toggle(); }});
    _panel = add<Sprite9>("#common2plist/tongyong_teshudiban.png", Size{Field.width, View.height + 16});
    _panel->anchor(0, 1)->pos(0, -2)->visible(false)->onTouch({this, [](const TouchEvent&) {}});
    _list = _panel->add<ListView>(View, Row.height)->anchor(0, 0)->pos((Field.width - View.width) / 2, 8);
    _list->rows(std::move(count), {this, &DropList::fill});
    _list->onRowTap({this, [this](ListRow& row, Point) {
                         // Closed before the owner hears of the choice, so its handler finds the
                         // panel hidden.
                         close();
                         _choose(row.index());
                     }});
}

DropList* DropList::text(std::string_view to) {
    _text->text(to);
    return this;
}

DropList* DropList::reload() {
    _list->show();
    return this;
}

DropList* DropList::onOpening(Callback<void()> handler) {
    _opening = std::move(handler);
    return this;
}

void DropList::close() {
    _panel->visible(false);
    z(0);
}

void DropList::toggle() {
    if (_panel->visible()) return close();
    // The owner is called first, then the rows are counted anew. An empty list stays shut,
    // whatever was in it before.
    _opening();
    _list->reload();
    if (!_list->count()) return; // its owner has told why
    _panel->visible(true);
    z(10); // over what lies below it
}

void DropList::fill(ListRow& row) {
    Entry entry = _entry(row.index());
    row.removeChildren();
    // Drawn 4 lower than the row and raised by 2, which leaves a gap of 4 between neighbours.
    row.add<Sprite9>("#common2plist/cm_but_xialahongbai_normal.png", Size{Row.width, Row.height - 4})
        ->anchor(0, 0)
        ->pos(0, 2);
    row.add<Label>(entry.text, 18, entry.color)->pos(Row.width / 2, Row.height / 2);
}

} // namespace zk
