#pragma once
#include "core/Processable.h"
#include "protocol/Fashion.h"

namespace zk {

// The fashions that the player has and wears.
class FashionManager : public BaseManager {
public:
    using Fashions = std::map<int, FashionRecord>; // by fashion
    void registerAll(bool isRegister) override;
    void clear() override;

    const Fashions* getFashionData() const { return _known ? &_fashions : nullptr; } // nothing until they are known
    void setCallBack(Callback<void()> known) { _onKnown = std::move(known); }        // called once they are
    struct Worn {
        int avatarId = 0; // 0 none, and so is the next
        int weaponId = 0;
    };
    Worn getWearFashion() const { return _worn; }

    bool checkFashionRedWidget() const; // something can be made of a fashion in the bag
    bool checkCanGemMountWidget(bool isGet = false, int redType = 0);

private:
    void onGCAddFashionNotify(const GCAddFashionNotify& gained);
    void onGCDressFashionRsp(const GCDressFashionRsp& dressed) { _worn = {dressed.avatarId, dressed.weaponId}; }
    void onGCUpgradeFashionStarRsp(const GCUpgradeFashionStarRsp& raised);

    Fashions _fashions;
    Worn _worn;
    bool _known = false;
    Callback<void()> _onKnown;
};

} // namespace zk
