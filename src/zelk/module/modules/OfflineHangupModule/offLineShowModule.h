#pragma once
#include "core/AlertMode.h"
#include "events/Bag.h"
#include "module/UIModule.h"
#include "protocol/Hangup.h"

namespace zk {

class CheckBox;
class HourglassPanel;
class Label;
class Sprite;

// How much offline time the player holds, and how to get more: by rising to level 60, then by a card for gold.
class offLineShowModule : public UIModule {
public:
    // Whether bound gold is offered first.
    static bool getInitSelectBindType();

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    void showTime(std::int64_t seconds, float time);
    void showLowTips(int level);
    void showHightTips();
    void choose(bool bound);
    void onBuyItem();
    void onBuyItemGoto(AlertMode answer);
    void updatbagNum();
    void onOfflineTimeChangeNotify(const GCOffLineDataNotify& notify);

    Ref<HourglassPanel> _panel;
    Ref<Label> _cowNumText;
    Ref<Sprite> _yuanbao;
    Ref<CheckBox> _goldBox, _boundBox;
    bool _isBindType = false;
};

} // namespace zk
