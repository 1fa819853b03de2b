#include "module/modules/TipsModule/TipsShowAttrPanel.h"

#include "core/ClassRegistry.h"
#include "engine/Action.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/LayerManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/modules/TipsModule/TipsShowAttrProcessor.h"

namespace zk {

ZK_CLASS(TipsShowAttrPanel)

namespace {

constexpr TipsPace Pace{.showTimer = "TipsShowAttrPanel.onTiming",
                        .restTimer = "TipsShowAttrPanel_Set_State",
                        .checkTimer = "TipsShowAttrPanel_Delay_Check",
                        .batch = 8,
                        .gap = .33,
                        .rest = 1.5,
                        .check = 1.7};
constexpr int Order = 100000;
constexpr Point Start{-360, -340}; // from the centre of the screen
constexpr float Rise = 400, Row = 30;
constexpr float Height = 26, Margin = 30;

// The name, a plus and the gain on a strip, from the left edge of the name.
Ref<Node> createAttrTips(const AttrTip& tip) {
    Ref<Node> node = new Node;
    node->cascadeOpacity(true);
    auto* strip = node->add<Sprite9>("#main2plist/zhujiemian_xitongtishitiao.png");
    auto* name = node->add<Sprite>("#num2plist/" + tip.attrKeyImg)->anchor(0, .5f);
    node->add<Sprite>("#num2plist/shuxing_jiahao.png")->anchor(0, .5f)->pos(name->width() + 5, 0);
    auto* gain = node->add<Node>()->anchor(0, .5f)->pos(name->width() + 29, 0)->cascadeOpacity(true);
    GameUtil::numToPic(gain, tip.attrValue, NumCol::PUTONGGONGJI, -2);
    strip->size(name->width() + gain->width() + 2 * Margin, Height)->anchor(0, .5f)->pos(-Margin / 2, 0);
    return node;
}

} // namespace

TipsShowAttrPanel::TipsShowAttrPanel()
    : BasePage(the<LayerManager>().getLayer(LAYER::PLOT_LAYER)),
      _queue(new TipsQueue<AttrTip>(Pace, {this, &TipsShowAttrPanel::show})),
      _processor(new TipsShowAttrProcessor(this)) {}

void TipsShowAttrPanel::doLoad(const Data& loadData) {
    BasePage::doLoad(loadData);
    _processor->load();
    checkShowWord();
}

void TipsShowAttrPanel::onUnload() {
    _processor->unload();
    _queue->clear(); // another player may come next
    BasePage::onUnload();
}

void TipsShowAttrPanel::dispose() {
    _processor->dispose();
    _queue->clear();
    BasePage::dispose();
}

// Each one of a batch stops below the one before, rests there to be read, and leaves to the right.
void TipsShowAttrPanel::show(const AttrTip& tip, int index) {
    Ref<Node> node = createAttrTips(tip);
    node->pos(the<Scene>().centre() + Start);
    the<LayerManager>().getLayer(LAYER::PLOT_LAYER)->addChild(node.get(), Order);
    node->run(sequence({moveBy(1, {0, Rise - Row * float(index)})->ease("backOut"), delay(3),
                        together({moveBy(.5f, {55, 0})->ease("backOut"), fadeOut(.5f)}), removeSelf()}));
}

} // namespace zk
