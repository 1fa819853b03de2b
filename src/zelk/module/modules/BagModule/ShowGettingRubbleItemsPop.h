#pragma once
#include "module/UIModule.h"
#include "protocol/Rubbles.h"

namespace zk {

class Label;
class Sprite;

// The runes out of a box, and a button that opens the next one.
class ShowGettingRubbleItemsPop : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    void createWindow();
    void showRunes(const std::vector<ItemRecord>& runes);
    void findNextBox();
    void onUse();
    void onRunes(const GCRubbleObtainNotify& gained) { showRunes(gained.newRubbleList); }

    Ref<Node> _window, _row, _next; // _next: what belongs to the next box
    Ref<Sprite> _icon;
    Ref<Label> _count;
    float _scale = 1;
    int _boxPos = 0;
};

} // namespace zk
