#pragma once
#include "loaddata/Bag.h"
#include "module/UIModule.h"

namespace zk {

class Button;
class ItemCell;
class RichText;
class SideNotice;

// Slides in from the right with something better to wear, and wears it at a tap; for players of low levels by itself.
class ItemHintModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    void showItem(const ItemData& named);
    void slideIn();
    void showTime(float dt); // until it is worn by itself
    void wearByItself();
    void onWear();
    void onDismiss();
    void onCloseAll();
    void onBetterItem(const ItemHintData& better);
    void closeHint();
    ItemId kind() const;

    ItemHintData _shown;
    bool _isHelped = false;
    Ref<Node> _panel;
    Ref<SideNotice> _notice;
    Ref<ItemCell> _cell;
    Ref<RichText> _name;
    Ref<Button> _wear;
};

} // namespace zk
