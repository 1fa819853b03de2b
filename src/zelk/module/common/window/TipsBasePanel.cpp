/*
 * Builds a tips panel with two pages, information and sources, under a row of two tabs. The
 * constructor makes the frame, tabs and empty lists, and the owner then fills them through the
 * other methods in whatever order it likes. A tab tap turns the page view to the page of the same
 * number. Closing is left to the owner: onClose just calls the handler it has set.
 */
#include "module/common/window/TipsBasePanel.h"

#include "core/Language.h"
#include "engine/ListView.h"
#include "engine/PageView.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/choice/TabRow.h"
#include "module/common/window/Window.h"
#include "module/manager/LinkManager.h"
#include "module/util/Palette.h"

namespace zk {
namespace {

constexpr float FromEdge = 170 + 62; // its middle
constexpr Size Tab{128, 40};
constexpr float TabY = 84, PagesY = -50;
constexpr Point Badge{-118, 210};
// Tabs and pages are both counted from 1, and the same numbers serve for both.
constexpr int InfoPage = 1, SourcePage = 2;

ListView* addPage(PageView* pages) {
    auto* list = new ListView(TipsBasePanel::Info);
    pages->addPage(list->anchor(.5f, .5f));
    return list;
}

} // namespace

TipsBasePanel::TipsBasePanel() {
    pos(the<Scene>().size().width / 2 - FromEdge, 0)->pin(1, .5f);
    _window = add<Window>(Frame, "", WindowType::SpecialLevel)->onClose({this, &TipsBasePanel::onClose});
    // 12 larger than the page each way, so a rim of 6 shows around it.
    _window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{Info.width + 12, Info.height + 12})->pos(0, PagesY);
    _group = _window->add<TabRow>(std::vector{L("popTips_xingxi"), L("popTips_huoqutujin")}, Tab,
                                  Callback<void(int)>{this,
                                                      [this](int tab) {
                                                          if (tab == InfoPage) onInfo();
                                                          else onGetPath();
                                                      }},
                                  18.f);
    _group->select(InfoPage)->pos(-Info.width / 2, TabY);
    // Hidden until setShowSource gets at least one source.
    _group->tab(SourcePage)->visible(false);
    _pages = _window->add<PageView>(Info)->swipes(false)->anchor(.5f, .5f)->pos(0, PagesY);
    // The order in which the pages are added must match InfoPage and SourcePage.
    _info = addPage(_pages);
    _source = addPage(_pages);
    _source->gap(4);
}

void TipsBasePanel::createUpInfoNode(Node* node, float x, float y) {
    // The reference keeps the old node valid up to here, even if something else has taken it out
    // of the window. A null node just clears the place.
    if (_upInfoNode) _upInfoNode->remove();
    _upInfoNode = node;
    if (!node) return;
    _window->addChild(node);
    node->pos(x, y);
}

void TipsBasePanel::createBaseNode(Node* node) {
    if (node) _info->append(node);
}

// It closes once the player is on his way.
void TipsBasePanel::setShowSource(const std::vector<int>& source) {
    _group->tab(SourcePage)->visible(!source.empty());
    UIUtil::setPathwayToListView(_source, source, {this, [this](int linkId) {
                                                       // Following the link can make the owner take this
                                                       // panel away; the reference keeps it alive until
                                                       // onClose has run.
                                                       Ref<Node> held = this;
                                                       the<LinkManager>().gotoLink(linkId);
                                                       onClose();
                                                   }});
}

void TipsBasePanel::showBtn(const std::vector<ButtonLook>& buttons) {
    for (const ButtonLook& look : buttons) {
        auto* button = _window->add<Button>(look.picName)->size(look.sizeX, look.sizeY)->pos(look.posX, look.posY);
        button->face(look.btnTetx)->tag(look.tag);
        // The handler and tag are copied, since `look` belongs to the caller's list, which may be
        // gone by the time of the tap.
        button->onTap({this, [call = look.callFucn, tag = look.tag] { call(tag); }});
    }
}

void TipsBasePanel::showEquipText(bool isShow) {
    // The badge is made when it is first wanted, and afterwards just shown or hidden.
    if (!_equipPic && isShow) {
        _equipPic = _window->add<Sprite9>("#common2plist/cm_but_huangsea_normal.png", Size{76, 28})->pos(Badge);
        _equipPic->add<Label>("已穿戴", 15, Palette::COLOR_BTN_YELLO)->outline({66, 42, 20, 255})->pos(38, 14);
    }
    if (_equipPic) _equipPic->visible(isShow);
}

Ref<RichText> TipsBasePanel::createRichText(std::string_view text, Point at, Size size, Align align) {
    Ref<RichText> made = new RichText(text, 20, Palette::COLOR_NEW_5);
    made->lineSpacing(5)->anchor(0, 0)->pos(at);
    // Without a width the text stays unwrapped, and `align` has no effect.
    if (size.width > 0) made->wrap(size.width)->align(align);
    return made;
}

void TipsBasePanel::onInfo() { _pages->turnTo(InfoPage); }
void TipsBasePanel::onGetPath() { _pages->turnTo(SourcePage); }
void TipsBasePanel::onClose() {
    if (_closeFun) _closeFun(this);
}

} // namespace zk
