/*
 * Opens a small window that lists a few items, each with a count, a description and a button.
 * doLoad puts the opener's data into _data, from which fillRow builds the rows as the list asks
 * for them. A tap only reports the row and the item through the opener's callFunc; the window
 * neither uses the item nor closes on its own.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/Copy.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/Window.h"
#include "module/modules/CopyModule/CopyLine.h"
#include "module/util/Palette.h"

namespace zk {
namespace {

constexpr Size ListSize{408, 210}, RowSize{408, 102};
constexpr Color CountGreen{0x11, 0xe7, 0x11};

// A few items that are of use here, each with a button. What it does is up to whoever has opened the list.
class UseItemListModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _data = loadData.as<UseItemListData>();
        NodeUtil::newShield(_root.get());
        auto* window = _root->add<Window>(Size{440, 320}, _data.title, WindowType::SecondLevel);
        window->onClose({this, &UseItemListModule::closeSelf});
        window->add<RichText>(_data.desc, 18.f, Palette::COLOR_NEW_5)->pos(0, 84);
        auto* list = window->add<ListView>(ListSize, RowSize.height)->anchor(.5f, .5f)->pos(0, -38);
        // Both callbacks read _data at the time they are called, so it must be set before
        // reload().
        list->rows({this, [this] { return int(_data.itemList.size()); }}, {this, &UseItemListModule::fillRow});
        list->reload();
    }

private:
    void fillRow(ListRow& row) {
        // Rows count from 1 and the vector from 0, so row 1 shows itemList[0].
        int index = row.index();
        const UseItemListData::Row& entry = _data.itemList[std::size_t(index) - 1];
        // A row can be filled more than once; without this the new widgets would pile up on the
        // old ones.
        row.removeChildren();
        row.add<Sprite9>("#common2plist/cm_but_xuanfu_normal.png", Size{408, 100})->anchor(0, 0);
        row.add<ItemCell>(entry.itemId)->anchor(.5f, .5f)->scale(.9f)->pos(54, 50);
        row.add<Sprite9>("image/duanzao_shuzidi.png", Size{90, 26})->pos(156, 72);
        row.add<Label>(entry.countTxt, 18.f, CountGreen)->anchor(1, .5f)->pos(196, 72);
        row.add<RichText>("", 18.f, Palette::COLOR_NEW_5)
            ->set(CopyLine::runsOf(entry.descMap))
            ->anchor(0, .5f)
            ->pos(112, 34);
        row.add<Button>(UIUtil::GREEN, L("Consume_shiYong"))
            ->size(110, 48)
            ->pos(344, 50)
            ->onTap({this, [this, index, itemId = entry.itemId] {
                         // The callback is copied before the call, and index and itemId were
                         // captured by value, so they stay valid even if the opener closes this
                         // window from inside the callback. The index passed on counts from 1.
                         Callback<void(int, ItemId)> tell = _data.callFunc;
                         tell(index, itemId);
                     }});
    }

    UseItemListData _data;
};

} // namespace
ZK_MODULE(UseItemListModule)
} // namespace zk
