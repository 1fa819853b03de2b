#pragma once
#include "engine/Movie.h"
#include "module/UIModule.h"

namespace zk {

class Sprite;

// While somebody attacks the hero, a button with that player's career: a tap strikes back.
class HostilityModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void updateIcon(int career);
    void showTips();
    Claim onSelect(const TouchEvent& event);
    void onMovePanel(const std::string& way);
    void clear();

    Ref<Node> _button;
    Ref<Sprite> _face;
    Ref<MoviePlayer> _glow;
    bool _isAway = false;
};

} // namespace zk
