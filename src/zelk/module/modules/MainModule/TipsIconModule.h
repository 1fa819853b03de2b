#pragma once
#include "events/Main.h"
#include "events/World.h"
#include "module/UIModule.h"
#include "protocol/Hangup.h"

namespace zk {

class Label;

// A small column above the lower edge: icons that ask for a tap, what the hero does by himself, what he earns by being
// there, and a line that a copy puts up for a while.
class TipsIconModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    struct Entry {
        int index = 0;
        Ref<Node> icon, control;
    };
    void onShowTipsIconEvent(const TipsIconEvent& event);
    void removeIcon(int index);
    void placeEntries();

    void onShowFindWay(const WayTarget& target);
    void onShowBattle(bool fights);
    void showAct(std::string_view words, bool canFly);
    void onScreen(const std::string&);
    void hideActTips();
    void fly();

    void onExpRate(const GCPlayerOnLineExpRateNotify& notify);
    void onShowTips(const CopyTip& tip);
    void onSecond();
    void onEnterWorldEnd();
    void onSkillMove(bool away) { _icons->visible(!away); }
    void onVisible(bool visible) { _root->visible(visible); }

    std::vector<Entry> _entries; // in the order in which they came
    Ref<Node> _icons, _controls, _act, _exp;
    Ref<Label> _expText, _tip;
    WayTarget _way;
    double _tipEnd = 0;
    bool _earns = false;
};

} // namespace zk
