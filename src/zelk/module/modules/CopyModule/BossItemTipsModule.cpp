/*
 * Shows an item with the number held and needed, three lines of text and a button to agree. Texts
 * and counts come ready in the load data; the window works out only the colour of the count.
 * Agreeing runs the caller's callback or, failing that, enters a scene.
 */
#include "module/modules/CopyModule/BossItemTipsModule.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/util/Palette.h"
#include "state/copy/CopySceneManager.h"

namespace zk {

ZK_MODULE(BossItemTipsModule)

using namespace Palette;

namespace {

constexpr Size WindowSize{440, 320}, CountBack{74, 24};
constexpr Point CellAt{-184, 8};
constexpr float TextX = -88, FirstY = 70, SecondY = 34, PriceY = -36, SureY = -102;

} // namespace

void BossItemTipsModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _data = loadData.as<BossItemTipsData>();
    auto* window = NodeUtil::newBgLevel3(
        _root.get(), {.size = WindowSize, .title = "boss_tishi", .closeFunc = {this, &BossItemTipsModule::onClose}});
    auto* cell = window->add<ItemCell>()->setNotShowUseMask(true)->initForIcon(_data.itemId)->pos(CellAt);
    // The high z values keep the count's ground above the icon, and the number one step above its
    // ground.
    cell->add<Sprite9>("image/duanzao_shuzidi.png", CountBack)->anchor(1, 0)->pos(ItemCell::WIDTH, 0)->z(20);
    // Holding 2 of 5 shows 2/5 in the colour for too few; 5 of 5 already takes the other.
    Color held = _data.bagCount < _data.count ? COLOR_NEW_14 : COLOR_NEW_10;
    cell->add<Label>(std::to_string(_data.bagCount) + "/" + std::to_string(_data.count), 18, held)
        ->anchor(1, .5f)
        ->pos(ItemCell::WIDTH - 5, CountBack.height / 2)
        ->z(21);
    window->add<RichText>(_data.txt, 20, COLOR_NEW_5)->anchor(0, .5f)->pos(TextX, FirstY);
    window->add<RichText>(_data.countTxt, 20, COLOR_NEW_5)->anchor(0, .5f)->pos(TextX, SecondY);
    window->add<RichText>(_data.priceTxt, 20, COLOR_NEW_5)->anchor(.5f, .5f)->pos(0, PriceY);
    window->add<Button>(UIUtil::YELLOW_FLOWER, L("popwindow_queding"))
        ->size(120, 50)
        ->pos(0, SureY)
        ->onTap({this, &BossItemTipsModule::onSure});
}

void BossItemTipsModule::onSure() {
    // A callback comes first, and the scene is then not entered from here even if one is given.
    // With neither, nothing happens. Entering this way asks for automatic buying.
    if (_data.callback) _data.callback();
    else if (_data.sceneId) the<CopySceneManager>().checkAndEnterScene({.worldId = _data.sceneId, .autoBuy = 1});
}

} // namespace zk
