#pragma once
#include "module/modules/CopyModule/ui/SoloCopyUI.h"

namespace zk {

// Solo copies: the wave, what clearing them brings, and what their boss may drop.
class SingleCopyUI : public SoloCopyUI {
public:
    SingleCopyUI() : SoloCopyUI(CopyDef::Single) {}

protected:
    struct Items {
        std::vector<Reward> rewardItems{}, dropItems{};
    };
    void initUI() override;
    virtual Items items() const;
    void onWave(const GCGetCopyInfoRsp& state) override;

private:
    RichText* _wave = nullptr;
};

} // namespace zk
