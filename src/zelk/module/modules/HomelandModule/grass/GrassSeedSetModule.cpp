#include "module/modules/HomelandModule/grass/GrassSeedSetModule.h"

#include "engine/Label.h"
#include "engine/Scene.h"
#include "loaddata/Homeland.h"
#include "module/common/ItemCell.h"
#include "module/util/Palette.h"
#include "state/item/BagManager.h"

namespace zk {

ZK_MODULE(GrassSeedSetModule)

void GrassSeedSetModule::build() {
    auto* field = _root->add<Node>()->size(the<Scene>().size())->anchor(.5f, .5f)->fillScreen();
    field->onTouch({this, &GrassSeedSetModule::carry});
    _cell = _root->add<ItemCell>()->setBgShowAlways(true);
    _cell->anchor(.5f, .5f)->touchable(false);
    _root->add<Label>("将种子拖到空闲的灵田上", 20, Palette::COLOR_NEW_12)->outline({20, 30, 38, 255})->pos(0, 70);
}

void GrassSeedSetModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _itemId = loadData.as<GrassSeedSetData>().itemId;
    _droppedAt = {};
    int pos = the<BagManager>().getItemPosByItemId(_itemId);
    _cell->setItemData(pos ? the<BagManager>().getBagDataByPos(pos) : nullptr);
    _cell->pos(0, 0);
}

void GrassSeedSetModule::carry(const TouchEvent& event) {
    if (event.phase == TouchEvent::Moved) _cell->pos(_root->fromScreen(event.at));
    if (event.phase != TouchEvent::Ended) return;
    _droppedAt = event.at;
    onClose();
}

} // namespace zk
