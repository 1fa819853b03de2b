#pragma once
#include "core/Processable.h"
#include "loaddata/CopyHall.h"
#include "protocol/Tower.h"

namespace zk {

// The order in which the player's heroes fight in the rune tower. The server keeps it.
class AwakeOrderManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _isAsked = false; }

    void ask(); // for the order, to set it

    // The hero of each place; one that the client doesn't know stays out.
    static std::vector<CopyAwakeSetData::Awake> placesOf(const std::vector<TowerAwakeSlot>& slots);

private:
    void onOrder(const GCGetRubbleTowerAwakeDataRsp& answer);

    bool _isAsked = false;
};

} // namespace zk
