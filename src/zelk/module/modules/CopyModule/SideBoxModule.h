#pragma once
#include "events/Main.h"
#include "module/UIModule.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"

namespace zk {

// Shows the panel of the side box in the open world: the tasks as "MainTask", the team as "TeamInfo", and what goes on
// in the main city at some hours.
class SideBoxModule : public UIModule {
public:
    void reOpenUpdate(const Data&) override;
    void dispose() override;
    CopyInfoUI* panel() const { return _panel.get(); }

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void onExpand(bool wasHidden);
    void onItem(const MinBoxItemEvent& item) { showPanel(item.type == _moduleName); }
    void showPanel(bool isShown);
    void closePanel();

    Ref<CopyInfoUI> _panel;
    bool _isHidden = false;
};

} // namespace zk
