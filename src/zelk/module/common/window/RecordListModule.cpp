#include "module/common/window/RecordListModule.h"

#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"

namespace zk {

ZK_MODULE(RecordListModule)

namespace {

constexpr Size WindowSize{515, 500}, ListSize{480, 420};
constexpr float RowHeight = 40;

} // namespace

void RecordListModule::doLoad(const Data& loadData) {
    _data = loadData.as<RecordListData>();
    UIModule::doLoad(loadData);
    auto* window = _root->add<Window>(WindowSize, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true})
                       ->onClose({this, &RecordListModule::onClose});
    window->add<Sprite>("#common2plist/tongyong_biaotilan_c.png")->pos(0, 210);
    window->add<Label>(_data.titleLable, 18, Palette::COLOR_NEW_5)->pos(0, 210);
    window->add<ListView>(ListSize, RowHeight)
        ->anchor(0, 0)
        ->pos(-240, -235)
        ->rows({this, &RecordListModule::rowCount}, {this, &RecordListModule::fillRow});
    the<UIManager>().addUIShowEffect(_root.get(), {this, &RecordListModule::onClose});
}

void RecordListModule::fillRow(ListRow& row) {
    if (row.isNew()) {
        row.add<Sprite9>("word/zinv_jiluxingxidi.png", Size{ListSize.width, RowHeight - 2})
            ->name("stripe")
            ->pos(ListSize.width / 2, RowHeight / 2);
        row.add<RichText>("", 18, Palette::COLOR_NEW_5)->name("text")->anchor(0, .5f)->pos(15, RowHeight / 2);
    }
    row.child("stripe")->visible(row.index() % 2 == 1);
    row.child<RichText>("text")->set(_data.labelInfo[std::size_t(row.index()) - 1]);
}

} // namespace zk
