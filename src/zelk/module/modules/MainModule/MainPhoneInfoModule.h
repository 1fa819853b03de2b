#pragma once
#include "events/Role.h"
#include "module/UIModule.h"

namespace zk {

class Label;
class ProgressBar;
class Sprite;
class Sprite9;

// The strip along the lower edge: the phone's clock, battery and network, and the player's experience.
class MainPhoneInfoModule : public UIModule {
public:
    void dispose() override;

protected:
    void registerAll(bool isRegister) override;
    void build() override;

private:
    void stretch();
    void showPhoneTime();
    void updateBattery();
    void updateNetState();
    void updateExp(const RoleValueEvent& event);
    void updateExpBar();
    void stepExpBar();
    void expAddToBar();
    float target() const;

    Ref<Sprite9> _strip; // along the lower edge of the screen
    Ref<Label> _clock;
    Ref<Sprite9> _battery;
    Ref<Sprite> _net;
    Ref<ProgressBar> _exp;
};

} // namespace zk
