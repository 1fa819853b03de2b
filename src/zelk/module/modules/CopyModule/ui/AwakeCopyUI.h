#pragma once
#include "module/modules/CopyModule/ui/AwakeReviveCopyUI.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "protocol/World.h"

namespace zk {

// Base of the panels of copies in which the player changes his form: when one falls, a page tells about the others.
class AwakeCopyUI : public CopyInfoUI {
public:
    void dispose() override;

protected:
    void registerAll(bool isRegister) override;

private:
    void onGetRubbleTowerReliveTimeRsp(const GCGetRubbleTowerReliveTimeRsp& relive);
    void onRelive(const GCPlayerReliveRsp&) { removeAwakeReviveUI(); }
    void removeAwakeReviveUI();

    Ref<AwakeReviveCopyUI> _awakeReviveUI;
};

} // namespace zk
