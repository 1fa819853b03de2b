#include "module/modules/TipsModule/TipsShowItemPanel.h"

#include "base/Numbers.h"
#include "core/ClassRegistry.h"
#include "engine/Action.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/LayerManager.h"
#include "module/common/item/ItemCell.h"
#include "module/modules/TipsModule/TipsShowItemProcessor.h"
#include "module/util/Palette.h"

namespace zk {

ZK_CLASS(TipsShowItemPanel)

namespace {

constexpr TipsPace UpPace{.showTimer = "TipsShowItemPanel.onTimingUp",
                          .restTimer = "TipsShowItemPanel_Set_StateUp",
                          .checkTimer = "TipsShowItemPanel_Delay_CheckUp",
                          .batch = 1,
                          .gap = 4,
                          .rest = 0,
                          .check = .5};
constexpr TipsPace DownPace{.showTimer = "TipsShowItemPanel.onTimingDown",
                            .restTimer = "TipsShowItemPanel_Set_State",
                            .checkTimer = "TipsShowItemPanel_Delay_CheckDown",
                            .batch = 3,
                            .gap = .3,
                            .rest = 2,
                            .check = 3};
constexpr int Order = 100001; // over the gains of properties
constexpr float Slide = 160;  // that each tip moves in

constexpr Point UpStart{160, 150}; // from the centre of the screen
constexpr Size Banner{242, 85};
constexpr float NameX = 160, NameWidth = 130, CellX = 4;

constexpr float DownHeight = .32f, DownX = -80, DownGap = 90, DownScale = .8f; // height as a share of the screen's
constexpr Point DownEnd{300, 50};

// Nobody can tap what flies by, nor is kept from tapping what lies below it.
ItemCell* addCell(Node* node) {
    auto* cell = node->add<ItemCell>();
    cell->cascadeOpacity(true)->touchable(false);
    return cell;
}

Ref<Node> createUpItemTips(const ItemTip& tip) {
    Ref<Node> node = new Node;
    node->cascadeOpacity(true);
    auto* name = new RichText(tip.itemName, 20, Palette::COLOR_NEW_5);
    Ref<Node> held = name;
    float wider = std::max(0.f, name->width() - NameWidth);
    auto* banner = node->add<Sprite9>("#common2plist/xinshouyindao_yindaoduihuakuang.png",
                                      Size{Banner.width + wider, Banner.height});
    banner->cascadeOpacity(true);
    addCell(banner)->setItemData(tip.itemData.get())->pos(CellX, (Banner.height - ItemCell::WIDTH) / 2);
    name->outline(Color{247, 247, 251, 200}, 2)->anchor(.5f, .5f)->pos(NameX + wider / 2, Banner.height / 2);
    banner->addChild(name);
    return node;
}

Ref<Node> createDownItemTips(const ItemTip& tip) {
    Ref<Node> node = new Node;
    node->cascadeOpacity(true);
    auto* cell = addCell(node.get());
    if (tip.itemData) cell->setItemData(tip.itemData.get());
    else cell->initForIcon(tip.itemKey, {.count = tip.count, .bind = 1});
    cell->scale(DownScale)->pos(-ItemCell::WIDTH * DownScale / 2, -ItemCell::WIDTH * DownScale / 2);
    return node;
}

void start(Node* tip, Point at, Ref<Action> flight) {
    tip->pos(at)->opacity(0);
    the<LayerManager>().getLayer(LAYER::PLOT_LAYER)->addChild(tip, Order);
    tip->run(sequence({together({fadeIn(.5f), moveBy(.5f, {-Slide, 0})}), std::move(flight), removeSelf()}));
}

} // namespace

TipsShowItemPanel::TipsShowItemPanel()
    : BasePage(the<LayerManager>().getLayer(LAYER::PLOT_LAYER)),
      _up(new TipsQueue<ItemTip>(UpPace, {this, &TipsShowItemPanel::showUp})),
      _down(new TipsQueue<ItemTip>(DownPace, {this, &TipsShowItemPanel::showDown})),
      _processor(new TipsShowItemProcessor(this)) {}

void TipsShowItemPanel::doLoad(const Data& loadData) {
    BasePage::doLoad(loadData);
    _processor->load();
}

void TipsShowItemPanel::onUnload() {
    _processor->unload();
    _up->clear(); // another player may come next
    _down->clear();
    BasePage::onUnload();
}

void TipsShowItemPanel::dispose() {
    _processor->dispose();
    _up->clear();
    _down->clear();
    BasePage::dispose();
}

// Money that still waits makes one sum: a fight would go on paying long after its end.
void TipsShowItemPanel::addDownWaitQueueWord(ItemTip tip) {
    ItemTip* same =
        tip.itemKey ? _down->find([&tip](const ItemTip& other) { return other.itemKey == tip.itemKey; }) : nullptr;
    if (same) same->count = addClamped(same->count, tip.count);
    else _down->push(std::move(tip));
}

void TipsShowItemPanel::showUp(const ItemTip& tip) {
    start(createUpItemTips(tip).get(), the<Scene>().centre() + UpStart,
          sequence({delay(1), together({fadeOut(.5f), moveBy(.5f, {-Slide, 0})})}));
}

void TipsShowItemPanel::showDown(const ItemTip& tip, int index) {
    Size screen = the<Scene>().size();
    start(createDownItemTips(tip).get(),
          {screen.width / 2 + DownX + DownGap * float(index), screen.height * DownHeight},
          sequence({delay(.3f), together({fadeOut(.7f), moveTo(.7f, DownEnd)})}));
}

} // namespace zk
