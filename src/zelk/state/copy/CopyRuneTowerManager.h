#pragma once
#include "core/Processable.h"
#include "loaddata/CopyHall.h"
#include "protocol/Tower.h"
#include "tables/Copy.h"

#include <optional>

namespace zk {

// The rune tower, which unlocks runes floor by floor.
class CopyRuneTowerManager : public BaseManager {
public:
    struct Unlock {
        int floor = 0; // whose clearing unlocks them, 0 for none
        std::vector<ItemId> runes{};
        int sockets = 0; // that it opens
    };

    void registerAll(bool isRegister) override;
    void clear() override;

    std::vector<RuneTowerConfig*> getMainCfg() const; // the place is the floor
    std::optional<GCGetRubbleTowerDataRsp>& getTowerData() { return _data; }
    int getCurFloor() const { return _curFloor; } // that he fights on
    void setCurFloor(int floor) { _curFloor = floor; }
    void setRubbleTowerFloor(int floor); // he has cleared it
    void toNextRuneTowerCopy();
    void checkCopyContiPopTips(); // reminds who has begun with it of a next floor that he is strong enough for
    Unlock getUnLockRuneData(int floor) const; // of that floor, or the next one that unlocks something
    static int socketsAt(int floor);           // that are open once it is cleared
    // What the player changes into there, in their order.
    std::vector<CopyAwakeSetData::Awake> makeAwakeData(const GCGetRubbleTowerReliveTimeRsp& relive) const;
    // The boxes that hold runes; those of the first kind are opened first.
    static constexpr ItemId RuneBoxes[] = {0x20040022, 0x2004030D};
    bool isRubblesBox(ItemId itemId) const { return itemId == RuneBoxes[0] || itemId == RuneBoxes[1]; }

private:
    void onGCGetRubbleTowerDataRsp(const GCGetRubbleTowerDataRsp& answer);

    std::optional<GCGetRubbleTowerDataRsp> _data;
    int _curFloor = 0;
};

} // namespace zk
