#pragma once
#include "core/Processable.h"
#include "events/Bag.h"
#include "protocol/Player.h"

namespace zk {

class TipsShowItemPanel;

// Finds out what the player has gained, and how it is shown.
class TipsShowItemProcessor : public Processable {
public:
    explicit TipsShowItemProcessor(TipsShowItemPanel* owner) : _owner(owner) {}
    void dispose() override;

protected:
    void registerAll(bool isRegister) override;
    void onUnload() override;

private:
    void onUpdatePlayerDataRsp(const GCPlayerDataUpdata& update);
    void onShowGetItemEvent(const ItemChangeEvent& change);
    void checkSoon();

    TipsShowItemPanel* _owner;
};

} // namespace zk
