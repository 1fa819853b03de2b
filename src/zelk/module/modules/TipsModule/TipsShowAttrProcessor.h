#pragma once
#include "core/Processable.h"
#include "protocol/Player.h"

namespace zk {

class TipsShowAttrPanel;

// Finds out by how much the player's properties rise.
class TipsShowAttrProcessor : public Processable {
public:
    explicit TipsShowAttrProcessor(TipsShowAttrPanel* owner) : _owner(owner) {}
    void dispose() override;

protected:
    void registerAll(bool isRegister) override;
    void onUnload() override;

private:
    void onUpdatePlayerDataRsp(const GCPlayerDataUpdata& update);

    TipsShowAttrPanel* _owner;
};

} // namespace zk
