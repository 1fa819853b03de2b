#pragma once
#include "core/Processable.h"

namespace zk {

struct GCPlayerDataUpdata;

// The red dot of the hero's icon on the main screen: something waits on one of the pages behind it.
class HeroIcon : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _hasTitle = false; }

    void showTitle(bool isNew) { _hasTitle = isNew, update(); }
    void update();

private:
    template <class Change> void onChange(const Change&) { update(); }
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes);

    bool _hasTitle = false; // that he hasn't seen yet
};

} // namespace zk
