/*
 * Shows the tips of a piece of equipment and, at its left, the worn piece to compare it with.
 * doLoad builds the right panel, asks worn for the player's and his child's piece, and hands these
 * to compare, which makes the left panel the partner of the right one. The model from addSpine
 * takes that same left place, so beside a comparison the two are shown by turns. doUnLoad disposes
 * the panels and the model and lets go of the items.
 */
#include "module/modules/BagModule/EquipTipsPopModule.h"

#include "engine/Button.h"
#include "module/UIManager.h"
#include "module/util/UIUtil.h"
#include "protocol/ObjType.h"

namespace zk {

ZK_MODULE(EquipTipsPopModule)

namespace {

// The panels stand at -175 and 175; as one is 340 wide, a gap of 10 is left between them.
constexpr float Step = 350;   // from the left panel to the right one
constexpr float AboveY = 280; // of the buttons over the panels and who wears them
constexpr Size Above{120, 40};
constexpr std::string_view Look = "查看外观", Compare = "属性对比";

} // namespace

void EquipTipsPopModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    const auto* data = loadData.find<EquipTipsPopData>();
    _item = data ? data->itemData : nullptr;
    the<UIManager>().addUIShowEffect(_root.get(), {this, &EquipTipsPopModule::onClose});
    if (!_item) return;
    _sorceCon = new EquipTipsPopCon(_root.get(), {.playerData = data->playerData,
                                                  .hideBtn = data->hideBtn,
                                                  .btnCallData = data->btnCallData,
                                                  .closeCallBack = {this, &EquipTipsPopModule::onClose}});
    _sorceCon->setItemData(_item, data->mode, true);
    BagManager::WornPair pair = worn(*data);
    if (pair.own || pair.kid) compare(pair);
    // Comes after compare, so that the partner and its piece are already set when this panel is
    // updated.
    _sorceCon->delayUpdate();
    addSpine(!_targetCon);
    // With neither a worn piece nor a model at the left, the panel stays in the middle.
    bool isAlone = !_targetCon && !_spine.node;
    _sorceCon->getContainer()->pos(isAlone ? 0 : Step / 2, 0);
}

void EquipTipsPopModule::doUnLoad(const Data& loadData) {
    for (Ref<EquipTipsPopCon>* con : {&_sorceCon, &_targetCon})
        if (Ref<EquipTipsPopCon> held = std::exchange(*con, nullptr)) held->dispose();
    _spine.dispose();
    _item = _selfItemData = _kidItemData = _compaireItemData = nullptr;
    _swichBtn = _lookSpineBtn = nullptr;
    UIModule::doUnLoad(loadData);
}

// ---- the worn piece

// What the player and his child wear in its place. His own worn pieces are compared with nothing.
BagManager::WornPair EquipTipsPopModule::worn(const EquipTipsPopData& data) const {
    // A worn mode together with playerData means another wearer, so such a piece is still
    // compared.
    bool isOwn = data.mode == GameDef::BAGTYPE_EQUIP || data.mode == GameDef::BAGTYPE_Fly_EQUIP;
    if (data.noCompaire || (isOwn && !data.playerData)) return {};
    auto& bag = the<BagManager>();
    int slot = BagManager::getEquipPos(_item->getItemId());
    BagManager::WornPair pair;
    if (data.compaireAll) pair.own = bag.getChangeTargetEquipData(*_item);
    else if (slot == GameDef::IMM_RING_1 || ObjType::isFlyEquip(_item->getItemId()))
        pair = bag.getTheSameFlyRing(_item->getItemId());
    else pair = bag.getTheSamePosEquip(slot);
    const ItemData* compared = pair.own ? pair.own : pair.kid;
    // The child's piece is checked only if there is no own one. Pieces without an id are never
    // taken for the same one. A match drops the whole pair, even a child's piece beside the own
    // one.
    bool isItself = compared && _item->getSId() && compared->getSId() == _item->getSId();
    return isItself ? BagManager::WornPair() : pair;
}

void EquipTipsPopModule::compare(const BagManager::WornPair& worn) {
    _selfItemData = worn.own, _kidItemData = worn.kid;
    _targetCon = new EquipTipsPopCon(_root.get(), {.isRight = false, .hideBtn = true});
    _targetCon->getContainer()->pos(-Step / 2, 0);
    _sorceCon->setCompirsCon(_targetCon.get());
    if (worn.own && worn.kid) {
        _swichBtn = _root->add<Button>(UIUtil::YELLOW, "", 18.f)->size(Above)->pos(-Step / 2, AboveY);
        _swichBtn->onTap({this, &EquipTipsPopModule::onSwichCompaireData});
    }
    showCompared(worn.own ? worn.own : worn.kid);
}

void EquipTipsPopModule::showCompared(ItemData* item) {
    _compaireItemData = item;
    _targetCon->setItemData(_compaireItemData, GameDef::BAGTYPE_EQUIP, true);
    _targetCon->delayUpdate();
    // The button names the piece that a tap would bring, not the one on view.
    if (_swichBtn) _swichBtn->text(_compaireItemData == _selfItemData ? "查看子女" : "查看自己");
}

void EquipTipsPopModule::onSwichCompaireData() {
    showCompared(_compaireItemData == _selfItemData ? _kidItemData.get() : _selfItemData.get());
    // The right panel compares itself with its partner, whose piece has just changed.
    _sorceCon->delayUpdate();
}

// ---- its look

void EquipTipsPopModule::addSpine(bool isAlone) {
    _spine = UIUtil::createSpineShowTips(_root.get(), {-Step / 2, 0}, _item->getItemId());
    if (!_spine.node || isAlone) return;
    _spine.node->visible(false);
    _lookSpineBtn = _root->add<Button>(UIUtil::YELLOW, Look, 18.f)->size(Above)->pos(Step / 2, AboveY);
    _lookSpineBtn->countsOnce()->onTap({this, &EquipTipsPopModule::onShowClick});
}

void EquipTipsPopModule::onShowClick() {
    bool looks = !_spine.node->visible();
    _spine.node->visible(looks);
    // The button exists only beside a comparison, so there is a left panel here.
    _targetCon->getContainer()->visible(!looks);
    if (_swichBtn) _swichBtn->visible(!looks);
    _lookSpineBtn->text(looks ? Compare : Look);
}

} // namespace zk
