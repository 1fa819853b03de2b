#include "module/modules/ChangeSkinModule/EatSkinAddPop.h"

#include "engine/Button.h"
#include "engine/Label.h"
#include "module/common/ItemCell.h"
#include "module/common/NodeUtil.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Frame{500, 540}, Slot{112, 112};
constexpr int Columns = 4, FewestSlots = 12;
constexpr float NameWidth = 100, NameSize = 16;

std::string shortened(const std::string& name) {
    if (GameUtil::getStringWidth(name, NameSize) <= NameWidth) return name;
    float room = NameWidth - GameUtil::getStringWidth("...", NameSize);
    return GameUtil::getStringByWidth(name, room, NameSize) + "...";
}

} // namespace

EatSkinAddPop::EatSkinAddPop(const std::vector<ItemData*>& food, Callback<void(const std::vector<int>&)> eat)
    : _food(food.begin(), food.end()), _eat(std::move(eat)) {
    for (const Ref<ItemData>& item : _food) _selected.insert(item->getPos());
    auto close = [this] {
        Ref<Node> held = this;
        remove();
    };
    NodeUtil::newShield(this, {this, close}, 100);
    auto* window = add<Window>(Frame, "", WindowType::SpecialLevel,
                               WindowOptions{.showContentBg = true, .offy = 88, .offHeight = 84})
                       ->onClose({this, close});
    window->onTouch({this, [](const TouchEvent&) {}});
    window->add<Label>("是否吞噬以下幻灵进行升级？", 22, COLOR_NEW_5)->pos(0, 236);
    window->add<Label>("(未兑换幻形的幻灵碎片不会被吞噬)", 18, COLOR_Q_2)->pos(0, 206);
    _list = window->add<ListView>(Size{Slot.width * Columns, 344}, Slot.height)->columns(Columns)->anchor(.5f, .5f);
    _list->pos(0, 0);
    _list->rows({this, &EatSkinAddPop::slots}, {this, &EatSkinAddPop::fillSlot});
    _list->onRowTap({this, &EatSkinAddPop::onSelect});
    _list->reload();
    window->add<Button>(UIUtil::YELLOW_FLOWER, "确定吞噬")
        ->size(170, 58)
        ->pos(0, -226)
        ->onTap({this, &EatSkinAddPop::onSmelt});
}

int EatSkinAddPop::slots() const {
    int count = int(_food.size()), full = (count + Columns - 1) / Columns * Columns;
    return std::max(FewestSlots, std::min(full, std::max(count, the<BagManager>().getMaxBagCellNum())));
}

void EatSkinAddPop::fillSlot(ListRow& row) {
    row.removeChildren();
    auto* cell = row.add<ItemCell>()->setItemData(nullptr);
    cell->pos((Slot.width - ItemCell::WIDTH) / 2, 26)->touchable(false);
    if (row.index() > int(_food.size())) return;
    ItemData& item = *_food[std::size_t(row.index()) - 1];
    cell->setItemData(&item)->showSelectIcon()->updateSelectIconFlag(_selected.contains(item.getPos()));
    if (const ItemConfig* cfg = the<BagManager>().getCfg(item.getItemId()))
        row.add<Label>(shortened(cfg->name), NameSize, GameUtil::getQualityRGB(cfg->quality, 2))
            ->pos(Slot.width / 2, 12);
}

void EatSkinAddPop::onSelect(ListRow& row, Point) {
    if (row.index() > int(_food.size())) return;
    int place = _food[std::size_t(row.index()) - 1]->getPos();
    if (!_selected.erase(place)) _selected.insert(place);
    _list->refresh();
}

void EatSkinAddPop::onSmelt() {
    std::vector<int> places; // in the order in which they stand
    for (const Ref<ItemData>& item : _food)
        if (_selected.contains(item->getPos())) places.push_back(item->getPos());
    if (places.empty()) return the<TipsWordManager>().showWord("请选择碎片进行升级！");
    Ref<Node> held = this;
    _eat(places);
    remove();
}

} // namespace zk
