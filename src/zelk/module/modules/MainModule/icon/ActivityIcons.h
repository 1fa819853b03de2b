/*
 * Declares a Processable that keeps a set of small displays beside the main view's icon bars:
 * countdown texts, VIP level, offline state and hint bubble. Player updates, offline notices and
 * icon events each have a private handler, and the module that owns the bars is reached through
 * one stored reference.
 */
#pragma once
#include "core/Processable.h"
#include "engine/Movie.h"
#include "events/Main.h"
#include "protocol/Hangup.h"
#include "protocol/Player.h"
#include "tables/Copy.h"

namespace zk {

class Button;
class DigitText;
class Hourglass;
class Label;
class MainIconModule;
class Sprite;
class Sprite9;

// Icons of timed activities with their countdowns, the buttons under the portrait, the offline doll, and the bubble at
// the hint icon.
class ActivityIcons : public Processable {
public:
    // Keeps a reference and no ownership, so the module must outlive this object.
    explicit ActivityIcons(MainIconModule& bars) : _bars(bars) {}
    void onFunctions(); // some have opened or closed

protected:
    // One function serves both directions: isRegister tells whether the handlers are put on or
    // taken off.
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void onUnload() override;

private:
    void createButtons();
    void updateVip(std::int64_t level);
    void onPlayerData(const GCPlayerDataUpdata& update);
    void onVipRed(bool on);
    void onPercent(const IconPercentEvent& event);
    void onState(const IconStateEvent& event);
    void onOffline(const GCOffLineDataNotify& notify);
    void updateOffline(float time);

    void onActivityTimes();
    void showNextActIcon();
    void showNext(int iconId, int funcId, const CopyActConfig::Hour* time, int copyId);
    void updateFinal();
    void updateBooze(int time);
    void updateHall(int activity, int funcId);
    void showActTips(int id);
    void onLeftTime(const IconTimeEvent& event);
    void onSecond();
    // Callers that give no size get 18.
    void setText(int iconId, std::string_view text, float fontSize = 18);

    void onHint(const IconHintEvent& event);
    void cycleHint(bool show);

    MainIconModule& _bars;
    // Counted references, so a node stays alive here even after its parent lets go of it; they
    // start out empty.
    Ref<Button> _vip, _passion, _offline;
    Ref<DigitText> _vipLevel;
    std::vector<Ref<Sprite>> _quarters;
    Ref<Label> _offlineText, _hintText;
    Ref<Hourglass> _glass;
    Ref<Node> _hint;
    Ref<Sprite9> _bubble;
    std::map<int, int> _leftTimeMap;
    int _minute = -1;
    bool _showBooze = false, _invitedToBooze = false;
};

} // namespace zk
