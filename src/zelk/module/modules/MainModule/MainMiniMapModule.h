#pragma once
#include "events/Main.h"
#include "module/UIModule.h"

namespace zk {

class Label;

// The button at the upper right that names the scene and opens its map.
class MainMiniMapModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    void onEnterWorldEnd();
    void onMapClick();
    void onMoveMinMap(const HideEvent& event);

    Ref<Label> _name;
};

} // namespace zk
