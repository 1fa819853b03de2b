#pragma once
#include "module/UIModule.h"
#include "protocol/Records.h"

namespace zk {

class ItemCell;

// A seed that the finger carries to the field. Who keeps the field reads where it was let go.
class GrassSeedSetModule : public UIModule {
public:
    ItemId seed() const { return _itemId; }
    std::optional<Point> droppedAt() const { return _droppedAt; } // on the screen; nothing while it is carried

protected:
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    void carry(const TouchEvent& event);

    ItemId _itemId = 0;
    ItemCell* _cell = nullptr;
    std::optional<Point> _droppedAt;
};

} // namespace zk
