/*
 * Lets the player drag a seed's cell across the screen and remembers where the finger let go.
 * doLoad sets the seed and forgets the previous drop, carry moves the cell, and the end of the
 * touch closes the module. The seed and the point stay readable until the next load.
 */
#include "module/modules/HomelandModule/grass/GrassSeedSetModule.h"

#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "loaddata/Homeland.h"
#include "module/common/item/ItemCell.h"
#include "module/util/Palette.h"
#include "state/item/BagManager.h"

namespace zk {

ZK_MODULE(GrassSeedSetModule)

void GrassSeedSetModule::build() {
    auto* field = _root->add<Node>()->size(the<Scene>().size())->anchor(.5f, .5f)->fillScreen();
    field->onTouch({this, &GrassSeedSetModule::carry});
    _cell = _root->add<ItemCell>()->setBgShowAlways(true);
    // The cell lies above the field and under the finger, so it would otherwise take the touches
    // that carry needs.
    _cell->anchor(.5f, .5f)->touchable(false);
    auto* hint = _root->add<Sprite>("image/jingjichang_cishudi.png")->pos(0, 176); // above the beds
    hint->add<Label>("将种子拖到空闲的灵田上", 20, Palette::COLOR_NEW_12)->pos(hint->width() / 2, hint->height() / 2);
}

void GrassSeedSetModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _itemId = loadData.as<GrassSeedSetData>().itemId;
    _droppedAt = {};
    int pos = the<BagManager>().getItemPosByItemId(_itemId);
    // Position 0 counts as not found, and the cell then gets no item.
    _cell->setItemData(pos ? the<BagManager>().getBagDataByPos(pos) : nullptr);
    _cell->pos(0, 0);
}

void GrassSeedSetModule::carry(const TouchEvent& event) {
    if (event.phase == TouchEvent::Moved) _cell->pos(_root->fromScreen(event.at));
    if (event.phase != TouchEvent::Ended) return;
    // Stored before onClose, so that the point is already there for whoever reacts to the closing.
    _droppedAt = event.at;
    onClose();
}

} // namespace zk
