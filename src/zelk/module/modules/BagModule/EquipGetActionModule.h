#pragma once
#include "module/UIModule.h"
#include "module/common/GameUtilNodes.h"
#include "protocol/Records.h"

#include <map>
#include <set>

namespace zk {

// New equipment is put on: a panel with the slots comes in, each piece hops into view and flies to its slot, and the
// panel leaves once all have arrived.
class EquipGetActionModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void initCells();
    void dressLater(ItemId itemId);
    void starFlyAction(ItemId itemId);
    void landed(Node* icon, int cell);
    void checkCanhide();
    void hideWindowAction();
    void onScreen(const std::string& screen);
    void onClose();

    Ref<Node> _window;
    GameUtil::MoviePlayers _figure;
    std::map<int, ItemId> _equipActionData; // by cell
    std::map<int, Ref<Node>> _icons;
    std::multiset<int> _flyingMap; // cells
    Callback<void()> _closeCallBack;
};

} // namespace zk
