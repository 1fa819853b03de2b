#pragma once
#include "module/UIModule.h"
#include "protocol/Benefit.h"
#include "protocol/Player.h"

namespace zk {

// Welcomes a new player with a gift, and sends him on his way.
class FirstRewardModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void addGifts(Node* board);
    void take();
    void onTakeRsp(const GCTakeFirstRewardRsp&);
};

} // namespace zk
