/*
 * Shows help texts as rows of a scrolling list inside a window, over a shield that covers the
 * screen. doLoad builds the window and the list and then goes through updatePage, which a caller
 * can also use later to change the texts. The list asks back for the row count and the content of
 * each row, so _infoList must be current before it reloads.
 */
#include "module/common/window/HelpInfoPage.h"

#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/common/NodeUtil.h"
#include "module/manager/LinkManager.h"
#include "module/util/Palette.h"

namespace zk {
namespace {

constexpr Size WindowSize{490, 365}, Board{454, 278}, View{434, 262};
constexpr float BoardY = -21, TextWidth = 430, RowGap = 8;

} // namespace

void HelpInfoPage::doLoad(const Data& loadData) {
    const auto& data = loadData.as<HelpInfoPageData>();
    Size screen = the<Scene>().size();
    NodeUtil::newShield(_root.get(), data.closeFunc, data.opacity)
        ->size(screen.width * 3, screen.height * 3); // wherever the page stands
    auto* window = _root->add<Window>(WindowSize, data.title, WindowType::SecondLevel)->onClose(data.closeFunc);
    window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Board)->pos(0, BoardY);
    _list = window->add<ListView>(View, 30.f)->gap(RowGap)->anchor(.5f, .5f)->pos(0, BoardY);
    _list->rows({this, [this] { return int(_infoList.size()); }}, {this, &HelpInfoPage::fillRow});
    updatePage(data);
}

void HelpInfoPage::updatePage(const HelpInfoPageData& data) {
    resetInfoList(data);
    // There is no list before doLoad; until then only the texts are stored.
    if (_list) _list->reload();
}

void HelpInfoPage::fillRow(ListRow& row) {
    // Rows are reused, so the text node is built once and found again by its name.
    if (row.isNew())
        row.add<RichText>("", 18, Palette::COLOR_NEW_5)
            ->wrap(TextWidth)
            ->lineSpacing(6)
            ->anchor(0, 0)
            ->name("text")
            ->onLink({this, [](const LinkEvent& link) { the<LinkManager>().gotoLink(link.target); }});
    auto* text = row.child<RichText>("text");
    text->set(_infoList[std::size_t(row.index()) - 1]);
    // Must follow the new text, as the wrapped height depends on it; rows count from 1, the vector
    // from 0.
    row.size(View.width, text->height());
}

ZK_PAGE(HelpInfoPage)

} // namespace zk
