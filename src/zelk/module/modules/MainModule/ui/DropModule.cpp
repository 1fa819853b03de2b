/*
 * Shows the player's drops as a scrolling grid, four cells to a row. build makes the window and
 * asks the server, doLoad shows the list with what is in _dropData so far, and the answer refills
 * _dropData and shows the list again if it has something.
 */
#include "module/modules/MainModule/ui/DropModule.h"

#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/TitleInMiddle.h"

namespace zk {

ZK_MODULE(DropModule)

namespace {

constexpr float RowHeight = 78, CellStep = 80, FirstCell = 12;
constexpr Size WindowSize{397, 365}, Panel{341, 250}, View{341, 3 * RowHeight};
constexpr Point Middle{-20, -22};
constexpr int InRow = 4, LeastRows = 4;
constexpr ItemId NoItem = 99;

} // namespace

void DropModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&DropModule::onDropDataRsq, isRegister);
}

void DropModule::build() {
    auto* window =
        _root->add<Window>(WindowSize, "word/zhujiemian_zi_yewaidiaoluo.png", WindowType::FirstLevel, TitleInMiddle);
    window->onClose({this, &DropModule::onClose});
    window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Panel)->pos(Middle);
    _list = window->add<ListView>(View, RowHeight)->anchor(.5f, .5f)->pos(Middle);
    // 17 drops give 17 / 4 + 1 = 5 rows, and 8 give 3, raised to 4. The view is three rows high,
    // so there is always one more to scroll to.
    _list->rows({this, [this] { return std::max(LeastRows, int(_dropData.size()) / InRow + 1); }},
                {this, &DropModule::fillRow});
    request(CGDropDataReq{});
}

void DropModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &DropModule::onClose});
    _list->show();
}

void DropModule::onDropDataRsq(const GCDropDataRsq& drops) {
    _dropData.clear();
    for (auto [itemId, count] : drops.dropMap)
        if (itemId != NoItem && count != 0) _dropData.push_back({itemId, count, 1});
    if (!_dropData.empty()) _list->show();
}

void DropModule::fillRow(ListRow& row) {
    for (int i = 0; i < InRow; ++i) {
        // Cells are made once per row and found again by name when the row is refilled.
        if (row.isNew())
            row.add<ItemCell>()
                ->setShowQualityEffect(true)
                ->setNoshowLeftime(true)
                ->touchable(false)
                ->name("cell" + std::to_string(i))
                ->pos(FirstCell + CellStep * float(i), 0);
        auto* cell = row.child<ItemCell>("cell" + std::to_string(i));
        // Rows count from 1, cells from 0: the last cell of row 2 gets place 1 * 4 + 3 = 7, the
        // eighth drop.
        std::size_t place = std::size_t(row.index() - 1) * InRow + std::size_t(i);
        if (place < _dropData.size()) cell->setReward(_dropData[place]);
        else cell->clear();
    }
}

} // namespace zk
