#pragma once
#include "loaddata/Bag.h"
#include "module/UIModule.h"

namespace zk {

class Button;
class ItemCell;
class RichText;

// Slides in from the right with something better to wear, and wears it at a tap; for players of low levels by itself.
class ItemHintModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void showItem(const ItemData& named);
    void slideIn();
    void countDown();
    void wearByItself();
    void onWear();
    void onDismiss();
    void onCloseAll();
    void onBetterItem(const ItemHintData& better);
    void closeHint();
    ItemId kind() const;

    ItemHintData _shown;
    std::string _closeTimer;
    int _secondsLeft = 0;
    Ref<Node> _panel;
    Ref<ItemCell> _cell;
    Ref<RichText> _name;
    Ref<Button> _wear;
};

} // namespace zk
