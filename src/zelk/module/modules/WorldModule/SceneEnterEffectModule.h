#pragma once
#include "module/UIModule.h"

namespace zk {

// Names the scene that the hero has entered, for a moment.
class SceneEnterEffectModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;
};

} // namespace zk
