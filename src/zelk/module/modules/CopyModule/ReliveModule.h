#pragma once
#include "base/SecondsLeft.h"
#include "loaddata/Copy.h"
#include "module/UIModule.h"
#include "protocol/World.h"

namespace zk {

class Button;
class Label;
class RichText;
class Sprite;

// The hero is dead: who has killed him, and two ways to come back, of which the second is taken when the time is over.
// Or only a countdown.
class ReliveModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void resetInfoMap(const Data& loadData) override;
    void createInfoPage() override;
    void releaseInfoPage() override;

private:
    struct ChoiceNodes {
        Ref<Button> button;
        Ref<RichText> note;
        SecondsLeft greyTime;
    };

    void onGCPlayerReliveRsp(const GCPlayerReliveRsp&) { closeSelf(); }
    void createCountdown();
    void createChoices();
    void createChoice(std::size_t index, Node* window);
    void onSecond();
    void updateChoices();
    void take(std::size_t index);
    void onBlacklist();
    void onEntrance();

    ReliveData _data;
    SecondsLeft _left;
    Ref<Sprite> _digits;
    Ref<Label> _time;
    std::vector<ChoiceNodes> _choices;
};

} // namespace zk
