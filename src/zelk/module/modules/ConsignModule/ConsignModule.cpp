/*
 * Builds the market's window with its gold bar, tabs and bottom strip, and shows one of two pages
 * inside it. build makes the nodes once for doLoad to fill: it asks for the goods on sale,
 * refreshes the money and shows the current page. Choosing a tab swaps the page in _place. The
 * static helpers draw the backgrounds, titles and buttons that the pages share.
 */
#include "module/modules/ConsignModule/ConsignModule.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Role.h"
#include "module/UIManager.h"
#include "module/common/choice/TabColumn.h"
#include "module/common/item/MoneyBar.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "protocol/Trade.h"
#include "state/player/RoleManager.h"

namespace zk {

ZK_MODULE(ConsignModule)

using namespace Palette;

namespace {

constexpr Size WindowSize{1050, 626}, Strip{837, 80}, GoldBar{207, 34}, Tab{54, 150}, ButtonSize{150, 54};
// MoneyAt works out to 50, 278, measured from the middle of the window.
constexpr Point Panel{0, 19}, TabsAt{-474, 232}, MoneyAt{WindowSize.width / 2 - 475, WindowSize.height / 2 - 35};
constexpr float StripY = -243;
// In the order of the tabs made in build; page numbers start at 1, so page 2 is Pages[1].
constexpr std::string_view Pages[] = {"BuyPanel", "SalePanel"};

} // namespace

// ---- parts of the pages

Node* ConsignModule::createComBg(Node* parent, Size size) {
    auto* ground = parent->add<Sprite9>("#common2plist/tongyong_diban_b.png", size);
    // The frame is placed from the ground's corner, so half the size centres it. The caller
    // positions the ground that is returned, and the frame moves along.
    ground->add<Sprite9>("#common2plist/tongyong_biankuang_a.png", size)->pos(size.width / 2, size.height / 2);
    return ground;
}

Node* ConsignModule::createPanelTitle(Node* parent, float width, std::string_view text) {
    constexpr auto Flourish = "#common2plist/zuoqi_biaotihuawen.png";
    constexpr float FromEnd = 46.5f;
    auto* strip = parent->add<Node>();
    // The strip's origin is its middle, so the two flourishes mirror each other: a width of 247
    // puts them at -77 and 77.
    strip->add<Sprite>(Flourish)->pos(FromEnd - width / 2, 0);
    strip->add<Sprite>(Flourish)->flip(true)->pos(width / 2 - FromEnd, 0);
    strip->add<Sprite>("#common2plist/zuoqi_biaotidi.png");
    strip->add<Label>(text, 28);
    return strip;
}

Button* ConsignModule::createBaseBtn(Node* page, int place, std::string_view text, Callback<void(Button*)> callback) {
    constexpr float Last = 320, Step = 167;
    auto* button = page->add<Button>(place ? UIUtil::BLUE : UIUtil::YELLOW_FLOWER, text, 24)->size(ButtonSize);
    // Place 0 is at 320 and place 1 at 153. The page sits 19 above the window's middle, so that is
    // taken off to reach the strip: -243 - 19 = -262.
    return button->pos(Last - Step * float(place), StripY - Panel.y)->onTap(std::move(callback));
}

// ---- the window

void ConsignModule::build() {
    auto* window = _root->add<Window>(WindowSize, "word/jishou_zi_jishou.png|#main2plist/icon_paimai.png");
    window->onClose({this, &ConsignModule::onClose});
    auto* strip = window->add<Sprite9>("#common2plist/tongyong_diban_c.png", Strip)->pos(0, StripY);
    auto* bar = strip->add<Sprite9>("#common2plist/tongyong_xianshikuang.png", GoldBar);
    bar->anchor(0, .5f)->pos(20, Strip.height / 2);
    bar->add<Sprite>(GameUtil::getPropIcon(RoleProp::gold))->size(28, 28)->pos(20, GoldBar.height / 2);
    _gold = bar->add<Label>("0", 18, COLOR_NEW_5)->anchor(0, .5f)->pos(42, GoldBar.height / 2);
    _place = window->add<Node>()->pos(Panel);
    _tabs = window->add<TabColumn>(std::vector{L("consign_main_buy"), L("consign_main_seal")}, Tab,
                                   Callback<void(int)>{this, &ConsignModule::choose}, 22.f);
    _tabs->pos(TabsAt);
}

void ConsignModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::ROLE_MONEY_CHANGE_EVENT, &ConsignModule::updateMoney, isRegister);
}

void ConsignModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    request(CGGetConsignItemsReq{});
    the<UIManager>().addUIShowEffect(_root.get(), {this, &ConsignModule::onClose});
    // Qualified because the member of the same name would hide the free function, which takes the
    // root and a position.
    zk::updateMoney(_root.get(), MoneyAt);
    updateMoney();
    _tabs->select(_page);
    // Needed besides select: choose does nothing when the page stays the same, so the first page
    // would never appear.
    _pages.show(Pages[_page - 1], _place);
}

void ConsignModule::updateMoney() { _gold->text(std::to_string(the<RoleManager>().getProp(RoleProp::gold))); }

void ConsignModule::choose(int page) {
    // exchange stores the new page and returns the old one, so tapping the open tab again does not
    // rebuild the page.
    if (std::exchange(_page, page) != page) _pages.show(Pages[page - 1], _place);
}

} // namespace zk
