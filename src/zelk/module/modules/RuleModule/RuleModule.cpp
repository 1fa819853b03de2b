/*
 * Builds a window of the size given in the load data, with a title and a text that can scroll, and
 * then has it shown with the usual effect. Everything is made from the data while loading, and
 * both the window and the effect are given the same close handler.
 */
#include "module/modules/RuleModule/RuleModule.h"

#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"

namespace zk {

ZK_MODULE(RuleModule)

namespace {

constexpr float TitleFromTop = 37;
constexpr float TextFromTop = 66;
constexpr float Margin = 20;
constexpr std::string_view TextColor = "#5d6e7b";

} // namespace

void RuleModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    createUI(loadData.as<RuleData>());
    the<UIManager>().addUIShowEffect(_root.get(), {this, &RuleModule::onClose});
}

void RuleModule::createUI(const RuleData& data) {
    // Places below are measured from the middle of the window, so its upper edge is at size.height
    // / 2.
    Size size{float(data.winSize.width), float(data.winSize.height)};
    auto* window = _root->add<Window>(size, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true})
                       ->onClose({this, &RuleModule::onClose});
    window->add<Sprite>("#common2plist/tongyong_biaotilan_c.png")->pos(0, size.height / 2 - TitleFromTop);
    window->add<Label>(data.titleTxt, 24, Palette::COLOR_NEW_5)->pos(0, size.height / 2 - TitleFromTop);
    // Without a text the window keeps just its title, and no scroll view is made.
    if (data.contentTxt.empty()) return;
    // A text that is longer than the window scrolls.
    auto* view = window->add<ScrollView>(Size{size.width - 2 * Margin, size.height - TextFromTop - Margin})
                     ->anchor(.5f, 1)
                     ->pos(0, size.height / 2 - TextFromTop);
    // The colour goes in front as markup for the rich text; without the flag the text is passed on
    // unchanged and brings its own colours, if it has them.
    std::string text = (data.defaulColor ? std::string(TextColor) : "") + data.contentTxt;
    view->content()->add<RichText>(text, 20)->wrap(size.width - 2 * Margin)->lineSpacing(5)->anchor(0, 1);
}

} // namespace zk
