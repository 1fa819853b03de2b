#pragma once
#include "events/World.h"
#include "loaddata/Addon.h"
#include "module/Modulable.h"

namespace zk {

// The hero collects something: a ring fills while he stands still, and then it is done. Walking away ends it.
class AddonModule : public Modulable {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void showTaskEffect();
    void createCollectEffect(std::string_view desc, Callback<void()> callback);
    void endRing();
    void onLeaveNpcEvent(const ObjUnselectedEvent& event);

    AddonData _data;
    Ref<Node> _ring;
};

} // namespace zk
