#pragma once
#include "loaddata/Bag.h"
#include "module/UIModule.h"
#include "protocol/Bag.h"
#include "protocol/Rubbles.h"

namespace zk {

class ItemCell;
class RichText;
class SetNumbBar;

// Slides in from the right with a new item that can be used at once.
class ItemQuickUseModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    void createPanel();
    void showName();
    void onUse();
    void onClose();
    void onMore();
    void onBetterItem(const ItemHintData& better);
    void onDressed(const GCDressEquipRsp& answer);
    void onRunes(const GCRubbleObtainNotify& gained);

    Ref<ItemData> _item, _queued; // shown, and as the queue of these notices knows it
    Ref<ItemCell> _cell;
    Ref<RichText> _name;
    Ref<SetNumbBar> _count;
};

} // namespace zk
