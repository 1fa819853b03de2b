#include "module/modules/BagModule/EquipInheritModule.h"

#include "core/Language.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "protocol/ObjType.h"
#include "state/item/ForgeManager.h"

namespace zk {

ZK_MODULE(EquipInheritModule)

namespace {

constexpr Size WindowSize{724, 560}, ButtonSize{143, 58};
constexpr float SideX = 175, SideY = 24, ButtonY = -236;

} // namespace

void EquipInheritModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &EquipInheritModule::onClose});
    auto* window = _root->add<Node>();
    auto* back = window->add<Sprite9>("image/duanzao_ditu.png", WindowSize);
    back->onTouch({this, [](const TouchEvent&) {}});
    window->add<Button>(UIUtil::CLOSE)
        ->pos(WindowSize.width / 2 - 8, WindowSize.height / 2 - 8)
        ->z(10)
        ->onTap({this, &EquipInheritModule::onClose});
    const auto* data = loadData.find<EquipInheritData>();
    _sorceCon = addSide(window, data ? data->sorceData : nullptr, true);
    _targetCon = addSide(window, data ? data->targetData : nullptr, false);
    _sorceCon->setCompirsCon(_targetCon.get());
    _targetCon->setCompirsCon(_sorceCon.get());
    _targetCon->delayUpdate();
    _sorceCon->delayUpdate();
    window->add<Sprite>("#common2plist/xuanjue_jiantou.png")->pos(0, SideY);
    window->add<Button>(UIUtil::BLUE)
        ->face("word/duanzhao_zi_huhuan.png")
        ->size(ButtonSize)
        ->pos(-SideX / 2, ButtonY)
        ->onTap({this, &EquipInheritModule::onChangeItem});
    window->add<Button>(UIUtil::GREEN)
        ->face("word/duanzhao_zi_querenzhuanyi.png")
        ->size(ButtonSize)
        ->pos(SideX / 2, ButtonY)
        ->onTap({this, &EquipInheritModule::onHiret});
}

Ref<EquipTipsPopCon> EquipInheritModule::addSide(Node* window, const Ref<ItemData>& item, bool isRight) {
    Ref<EquipTipsPopCon> side = new EquipTipsPopCon(window, {.isRight = isRight, .inherits = true});
    side->getContainer()->pos(isRight ? SideX : -SideX, SideY);
    side->setItemData(item, item ? item->getBagType() : 0, true);
    return side;
}

void EquipInheritModule::doUnLoad(const Data& loadData) {
    for (Ref<EquipTipsPopCon>* con : {&_sorceCon, &_targetCon})
        if (Ref<EquipTipsPopCon> held = std::exchange(*con, nullptr)) held->dispose();
    UIModule::doUnLoad(loadData);
}

// The pieces change sides.
void EquipInheritModule::onChangeItem() {
    Ref<ItemData> right = _sorceCon->getItemData(), left = _targetCon->getItemData();
    if (!right && !left) return the<TipsWordManager>().showWord(L("EquipInheritModule_push"));
    _sorceCon->setItemData(left, left ? left->getBagType() : 0, true);
    _targetCon->setItemData(right, right ? right->getBagType() : 0, true);
    _sorceCon->delayUpdate();
    _targetCon->delayUpdate();
}

void EquipInheritModule::onHiret() {
    const Ref<ItemData>&receives = _sorceCon->getItemData(), &gives = _targetCon->getItemData();
    auto& forge = the<ForgeManager>();
    if (!receives || !gives) return the<TipsWordManager>().showWord(L("EquipInheritModule_push"));
    if (forge.isItemDataHasGem(*receives) && forge.isItemDataHasGem(*gives))
        return the<TipsWordManager>().showKey("forge_gem_inh_tips");
    CGTransEquipIntensifyReq transfer{gives->getBagType(), gives->getPos(), receives->getBagType(), receives->getPos()};
    int most = the<ForgeManager>().getEquipRefineMax(*receives);
    for (auto [index, level] : gives->getBurnishMap())
        if (level > most) return ask("forge_refine_inh_tips", transfer);
    bool bothBound = receives->getBind() == 0 && gives->getBind() == 0;
    if (ObjType::isFlyEquip(receives->getItemId()) || bothBound) return send(transfer);
    ask("EquipInheritModule_zhuanYi", transfer);
}

void EquipInheritModule::ask(std::string_view textKey, const CGTransEquipIntensifyReq& transfer) {
    the<AlertManager>().showAlert({.alertType = AlertType::EQUIPT_INHERIT_TIPS,
                                   .content = L(textKey),
                                   .finishHandler = {this, [this, transfer](AlertMode answer) {
                                                         if (answer == AlertMode::YES) send(transfer);
                                                     }}});
}

void EquipInheritModule::send(const CGTransEquipIntensifyReq& transfer) {
    request(transfer);
    closeSelf();
}

} // namespace zk
