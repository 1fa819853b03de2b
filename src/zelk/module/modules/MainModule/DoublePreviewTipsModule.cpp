/*
 * Puts two panels side by side with an arrow between them, each with a spine figure on a pedestal.
 * doLoad picks the contents by item id and createPanel draws whatever parts its Panel has filled
 * in. The figures are collected in _figures, so that unloading can dispose of them.
 */
#include "module/modules/MainModule/DoublePreviewTipsModule.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/Main.h"
#include "module/UIManager.h"
#include "module/common/ZelkUtil.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"
#include "state/item/BagManager.h"

namespace zk {

ZK_MODULE(DoublePreviewTipsModule)

namespace {

constexpr ItemId VipCard = 550502666;
constexpr Size PanelSize{335, 520};
// The panels stand at -80 and 255, which is one panel width of 335 apart, so they meet at 87.5 and
// the arrow at 90 lies on the seam.
constexpr float ArrowX = 90, TitleY = 210, ConditionY = 220, NameY = 170, PedestalY = -160, FigureY = -100;

} // namespace

void DoublePreviewTipsModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    ItemId itemId = loadData.as<DoublePreviewTipsData>().itemId;
    if (itemId == VipCard) {
        const ItemConfig* item = the<BagManager>().getCfg(itemId);
        createPanel({.spine = 0x10E04007,
                     .x = -80,
                     .zorder = 1,
                     .name = item ? item->name : "",
                     .cdt = L("vip_card_ji_huo_huo_de")});
        createPanel({.spine = 0x10E02006, .x = 255, .title = "word/beibao_dingjizhanshi.png", .canClose = true});
    }
    _root->add<Sprite>("#common2plist/xuanjue_jiantou.png")->z(2)->pos(ArrowX, 0);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &DoublePreviewTipsModule::onClose});
}

void DoublePreviewTipsModule::doUnLoad(const Data& loadData) {
    // The list is emptied first, so the next load starts without old figures.
    for (auto& figure : std::exchange(_figures, {})) figure->dispose();
    UIModule::doUnLoad(loadData);
}

void DoublePreviewTipsModule::createPanel(const Panel& panel) {
    auto* window = _root->add<Window>(PanelSize, "", WindowType::SpecialLevel)->pos(panel.x, 0);
    // Just one of the two windows gets the close handler, as it closes the whole module.
    if (panel.canClose) window->onClose({this, &DoublePreviewTipsModule::onClose});
    window->add<Sprite>("image/xinshouyindao_faguangdi.png")->scale(1.2f)->pos(0, -20);
    if (!panel.title.empty()) window->add<Sprite>(panel.title)->pos(0, TitleY);
    if (!panel.name.empty()) {
        window->add<Sprite>("#common2plist/tongyong_biaotilan_c.png")->pos(0, NameY);
        window->add<Label>(panel.name, 20, Palette::COLOR_NEW_5)->pos(0, NameY);
    }
    if (!panel.cdt.empty()) window->add<Label>(panel.cdt, 20, Palette::COLOR_NEW_6)->pos(0, ConditionY);
    window->add<Sprite>("image/juese_jiaodi.png")->scale(.8f)->pos(0, PedestalY);
    // The longest path is 6 + 8 + 1 + 8 characters and the closing zero, 24 in all. 0x10E04007
    // becomes "spine/10E04007/10E04007".
    char file[32];
    std::snprintf(file, sizeof file, "spine/%X/%X", panel.spine, panel.spine);
    // The figure's y is -100 - 60 = -160, the same as that of the pedestal.
    _figures.push_back(ZelkUtil::playSpine(
        {.file = file, .parent = window, .y = FigureY - 60, .scaleX = 1, .scaleY = 1, .zorder = panel.zorder}));
}

} // namespace zk
