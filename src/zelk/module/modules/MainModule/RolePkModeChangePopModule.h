#pragma once
#include "events/Guide.h"
#include "module/UIModule.h"

namespace zk {

// The player chooses whom he may attack.
class RolePkModeChangePopModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    void onChosen(int mode);
    void switchTo(int mode);
    void onGuide(const GuidePkModeEvent& event);
};

} // namespace zk
