#pragma once
#include "module/UIModule.h"
#include "protocol/Player.h"

namespace zk {

// The wisdom book has run out.
class WisdomBookStateTipsModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    void openBook();
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& update);
};

} // namespace zk
