#pragma once
#include "core/Processable.h"
#include "events/Bag.h"
#include "protocol/Player.h"

#include <deque>

namespace zk {

// Writes changes of items into the bag before anybody else hears of them, marks what was gained, and tells the player
// one change after another.
class ItemProcessor : public Processable {
public:
    void dispose() override;

protected:
    void registerAll(bool isRegister) override;

private:
    void onItemChange(const GCItemChangeNotify& notify);
    void onPlayerData(const GCPlayerDataUpdata& update);
    void handleNext();
    void handle(const ItemChangeEvent& change);
    void gained(const ItemChangeEvent& change, int count);

    std::deque<ItemChangeEvent> _delayDealDataList;
};

} // namespace zk
