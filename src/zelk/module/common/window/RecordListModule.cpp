/*
 * Shows recorded lines as a striped list under a title, in a window as wide as the longest line
 * needs. doLoad keeps a copy of the data, measures the lines, and sizes the window and list from
 * the result. The list then calls rowCount and fillRow, which read that copy and the width, so
 * both must be set before the list is made.
 */
#include "module/common/window/RecordListModule.h"

#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/NpcTips.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"

#include <algorithm>

namespace zk {

ZK_MODULE(RecordListModule)

namespace {

constexpr Size WindowSize{515, 500}, ListSize{480, 420};
constexpr float RowHeight = 40, TextSize = 18, TextX = 15, MostWidth = 910; // of the list, for long lines

} // namespace

void RecordListModule::doLoad(const Data& loadData) {
    _data = loadData.as<RecordListData>();
    UIModule::doLoad(loadData);
    _width = ListSize.width;
    // One text node, which is not added to the window, measures each line in turn. A longest line
    // of 600 gives a list width of 630, with the margin of 15 on both sides, and a window width of
    // 665. Short lines keep the usual 480, and long ones stop at 910.
    for (Ref<RichText> text = new RichText; const std::string& line : _data.labelInfo)
        _width = std::max(_width, text->set(line, TextSize)->width() + 2 * TextX);
    _width = std::min(_width, MostWidth);
    Size size{WindowSize.width + _width - ListSize.width, WindowSize.height};
    auto* window = _root->add<Window>(size, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true})
                       ->onClose({this, &RecordListModule::onClose});
    window->add<Sprite>("#common2plist/tongyong_biaotilan_c.png")->pos(0, 210);
    window->add<Label>(_data.titleLable, 18, Palette::COLOR_NEW_5)->pos(0, 210);
    // Anchored at its lower left corner, so half the width to the left centres it; it reaches from
    // -235 up to 185, below the title.
    window->add<ListView>(Size{_width, ListSize.height}, RowHeight)
        ->anchor(0, 0)
        ->pos(-_width / 2, -235)
        ->rows({this, &RecordListModule::rowCount}, {this, &RecordListModule::fillRow});
    if (_data.labelInfo.empty()) window->add<NpcTips>("暂无记录", NpcTipsOptions{.scale = .8f})->pos(0, -40);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &RecordListModule::onClose});
}

void RecordListModule::fillRow(ListRow& row) {
    if (row.isNew()) {
        row.add<Sprite9>("word/zinv_jiluxingxidi.png", Size{_width, RowHeight - 2})
            ->name("stripe")
            ->pos(_width / 2, RowHeight / 2);
        row.add<RichText>("", TextSize, Palette::COLOR_NEW_5)->name("text")->anchor(0, .5f)->pos(TextX, RowHeight / 2);
    }
    // Set on each fill, as a reused row may change from an odd to an even number. Rows 1, 3 and 5
    // have the stripe.
    row.child("stripe")->visible(row.index() % 2 == 1);
    row.child<RichText>("text")->set(_data.labelInfo[std::size_t(row.index()) - 1]);
}

} // namespace zk
