#pragma once
#include "events/Bag.h"
#include "events/Main.h"
#include "module/UIModule.h"
#include "module/modules/MainModule/icon/IconSet.h"
#include "module/modules/MainModule/icon/NewFunctionEffect.h"
#include "protocol/Skill.h"

namespace zk {

class Button;

// The menu at the lower left: a button that unfolds a row of icons along the edge. The chat bar, the joystick and the
// skill pad make room meanwhile, and the bars above unfold with it.
class MainTopIconModule : public UIModule {
public:
    void dispose() override;
    void showIcon();
    void hideIcon(bool force = false); // without force not while the tutorial needs it
    bool isExpanded() const { return _expanded; }
    IconSet& icons() { return *_icons; }

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void toggle();
    void unfold(bool open);
    void onToggled();
    void updateIconPos(bool animated);
    void onIconCallback(int id, Point at);
    void showBagFull(bool full);
    void onShowIcon(const TopIconEvent& event);
    void onLock(bool locked) { _cannotHide = locked; }
    void onState(const IconStateEvent& event);
    void onFlight(const ItemFlightEvent& event);
    void onFunctions(const std::string& bar);
    void onGuideClick(int id);
    void onOpenStart(int id);
    void foldAgain();
    void onNewSkill(const GCAddNewSkillNotify& notify);
    void showNewSkillEffect(int skillId);
    void popGetNewEquipTips(const ItemIdEvent& item);
    void onUnloaded(const std::string& moduleName);

    Ref<IconSet> _icons = new IconSet;
    Ref<NewFunctionEffect> _opening = new NewFunctionEffect;
    Ref<Node> _row, _catcher, _bagFull, _newEquip;
    Ref<Button> _button;
    bool _expanded = false, _busy = false, _cannotHide = false, _foldsAgain = false;
    std::optional<bool> _next; // what it does after the way that it is on
};

} // namespace zk
