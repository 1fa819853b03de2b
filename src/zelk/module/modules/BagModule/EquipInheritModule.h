#pragma once
#include "module/UIModule.h"
#include "module/modules/BagModule/EquipTipsPopCon.h"
#include "protocol/Forge.h"

namespace zk {

// Moves all that has been made of one piece of equipment, on the left, onto another, on the right, which is shown as it
// will be.
class EquipInheritModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    Ref<EquipTipsPopCon> addSide(Node* window, const Ref<ItemData>& item, bool isRight);
    void onChangeItem();
    void onHiret();
    void ask(std::string_view textKey, const CGTransEquipIntensifyReq& transfer);
    void send(const CGTransEquipIntensifyReq& transfer);

    Ref<EquipTipsPopCon> _sorceCon, _targetCon; // receives, gives
};

} // namespace zk
