/*
 * Draws one side's offer and reports taps on it, without changing the offer itself. The
 * constructor builds a fixed set of rows and the gold bar once; after that setItemDataList,
 * setMoneyNum and setTargetName only refill them. A tap looks up the record now behind its row and
 * passes it to the owner's callback, and the owner is expected to call the setters again with the
 * new state. A locked cell gets no tap handlers.
 */
#include "module/modules/DealModule/DealCell.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "module/common/item/ItemCell.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr auto Paper = "#common2plist/tongyong_toudi1.png", Card = "#common2plist/tongyong_wenzidikuang.png";
constexpr Size Ground{288, 508}, List{262, 385}, RowSize{257, 92}, MoneySize{242, 36}, Head{280, 34};
constexpr float Top = 520, HeadY = Top - 24, ListY = 276, MoneyY = 44, RowStep = 97, NameX = 92, NameWidth = 128,
                HeadSide = 22;

} // namespace

DealCell::DealCell(bool isLocked) : _isLocked(isLocked) {
    size(Frame)->anchor(.5f, .5f);
    float middle = Frame.width / 2;
    add<Sprite9>(Paper, Ground)->pos(middle, Frame.height / 2);
    auto* head = add<Sprite9>("image/jingjichang_cishudi.png", Head)->pos(middle, HeadY);
    head->add<Label>(L("DealCell_jiaoHuangGei"), 18, COLOR_Q_9)->anchor(0, .5f)->pos(HeadSide, Head.height / 2);
    head->add<Label>(L("DealCell_deWuZhi"), 18, COLOR_Q_9)->anchor(1, .5f)->pos(Head.width - HeadSide, Head.height / 2);
    _target = head->add<Label>("", 20)->outline({20, 30, 38, 255});
    _target->pos(Head.width / 2, Head.height / 2);
    auto* list = add<ScrollView>(List)->anchor(.5f, .5f)->pos(middle, ListY);
    for (int i = 0; i < int(_rows.size()); ++i) addRow(list->content(), i);
    addMoney();
    // Puts the new rows into their empty state, so it has to come after they are built.
    setItemDataList({});
}

const ItemRecord* DealCell::at(int index) const {
    // A negative index turns into a huge unsigned one, so it too gives null.
    return std::size_t(index) < _itemDataList.size() ? &_itemDataList[std::size_t(index)] : nullptr;
}

void DealCell::addRow(Node* content, int index) {
    auto* ground = content->add<Sprite9>(Card, RowSize);
    // Rows hang down from the content's top: the first has its lower edge at -92, the second at
    // -189, leaving a gap of 5.
    ground->anchor(0, 0)->pos((List.width - RowSize.width) / 2, -RowStep * float(index) - RowSize.height);
    Row& row = _rows[std::size_t(index)];
    row.cell = ground->add<ItemCell>()->tipsOptions({.hideBtn = true});
    row.cell->pos(9, 8);
    row.name = ground->add<Label>("", 18)->wrap(NameWidth)->anchor(0, .5f)->pos(NameX, RowSize.height / 2);
    // Stops before the handlers and the button, so remove stays null in a locked cell and
    // setItemDataList must test it.
    if (_isLocked) return;
    // The index is captured, not the record, because the list is replaced on every update. A tap
    // on an empty row does nothing.
    ground->onTap({this, [this, index] {
                       if (const ItemRecord* item = at(index)) _onChange(*item);
                   }});
    row.remove = ground->add<Button>(UIUtil::CLOSE)->scale(.6f)->pos(RowSize.width - 16, RowSize.height - 16);
    row.remove->onTap({this, [this, index] {
                           // The handler gets a copy, since it may lead back to setItemDataList,
                           // which overwrites the stored record.
                           if (const ItemRecord* item = at(index)) _onRemove(ItemRecord(*item));
                       }});
}

void DealCell::addMoney() {
    auto* bar = add<Sprite9>("#common2plist/tongyong_xianshikuang.png", MoneySize)->pos(Frame.width / 2, MoneyY);
    bar->add<Sprite>(GameUtil::getPropIcon(RoleProp::gold))->size(30, 30)->pos(20, MoneySize.height / 2);
    _money = bar->add<Label>("0", 20, COLOR_NEW_5);
    _money->pos(MoneySize.width / 2 + 12, MoneySize.height / 2);
    if (!_isLocked) bar->onTap({this, [this] { _onMoney(); }});
}

DealCell* DealCell::setItemDataList(const std::vector<ItemRecord>& list) {
    // Stored first because at reads from it. Records beyond the last row are kept but not drawn.
    _itemDataList = list;
    for (int i = 0; i < int(_rows.size()); ++i) {
        const Row& row = _rows[std::size_t(i)];
        const ItemRecord* item = at(i);
        if (row.remove) row.remove->visible(item);
        Ref<ItemData> shown = item ? new ItemData(*item) : nullptr;
        row.cell->setItemData(shown.get());
        const ItemConfig* cfg = item ? the<BagManager>().getCfg(item->itemId) : nullptr;
        // An empty row invites the player to put something in, unless the cell is locked; then it
        // stays blank.
        row.name->text(cfg ? cfg->name : _isLocked ? "" : L("DealCell_qingFangRuWuPing"));
        row.name->color(GameUtil::getQualityRGB(cfg ? cfg->quality : 1, 2));
    }
    return this;
}

DealCell* DealCell::setMoneyNum(std::string_view text, int type) {
    if (type == RoleProp::gold) _money->text(text);
    return this;
}

DealCell* DealCell::setTargetName(std::string_view name, Color color) {
    // The name is cut to a width of 122 at font size 20 to fit between the two head labels.
    _target->text(GameUtil::getStringByWidth(name, 122, 20))->color(color);
    return this;
}

} // namespace zk
