#pragma once
#include "module/modules/CopyModule/ui/SoloCopyUI.h"

namespace zk {

class Label;

// Copies whose last wave brings a boss: whom to defeat, and what it brings.
class VipCopyUI : public SoloCopyUI {
public:
    VipCopyUI() : SoloCopyUI(CopyDef::NewVip) {}
    void updateUI(const GCGetCopyInfoRsp& state, const CopyConfig* copy, const WorldConfig* scene) override;

protected:
    void initUI() override;
    virtual std::pair<std::string, std::vector<Reward>> titleAndRewards() const = 0;

private:
    RichText* _condition = nullptr;
};

} // namespace zk
