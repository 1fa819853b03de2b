#pragma once
#include "module/PageHost.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "protocol/Duel.h"

namespace zk {

// Duels of one against one: the ranking, and the player's own score with the prize that comes next.
class DuelCopyUI : public CopyInfoUI {
public:
    void dispose() override;

protected:
    void initUI() override;
    void showInfo(const GCGetPVPInfoRsp& info);

private:
    PageHost _pages;
};

} // namespace zk
