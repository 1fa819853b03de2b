#pragma once
#include "module/UIModule.h"
#include "module/common/UIUtilWidgets.h"
#include "module/modules/BagModule/EquipTipsPopCon.h"
#include "state/item/BagManager.h"

namespace zk {

class Button;

// The tips of a piece of equipment. At its left stands the worn piece that it would replace, or how it looks.
class EquipTipsPopModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    BagManager::WornPair worn(const EquipTipsPopData& data) const;
    void compare(const BagManager::WornPair& worn);
    void showCompared(ItemData* item);
    void onSwichCompaireData();
    void addSpine(bool isAlone);
    void onShowClick();

    Ref<EquipTipsPopCon> _sorceCon, _targetCon;
    Ref<ItemData> _item, _selfItemData, _kidItemData, _compaireItemData;
    Ref<Button> _swichBtn, _lookSpineBtn;
    UIUtil::ShowTips _spine;
};

} // namespace zk
