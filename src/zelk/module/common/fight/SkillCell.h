#pragma once
#include "engine/Button.h"
#include "module/manager/CDManager.h"

namespace zk {

class DigitText;
class Sprite;

// The button of a skill, with its cooldown sweeping over it.
class SkillCell : public NodeOf<SkillCell, Button>, public CooldownCell {
public:
    static constexpr float WIDTH = 95;

    explicit SkillCell(std::string_view picture = "#main2plist/cm_but_jineng_normal.png");
    ~SkillCell() override;

    // Shows a skill, 0 for none; an unknown one leaves it empty. `needCD` shows its cooldowns as well.
    SkillCell* setSkillData(int skillType, bool needCD = false);
    int skillType() const { return _skillType; }
    SkillCell* setGray(bool to); // a grey one shows no cooldown
    bool isCDing() const { return _leftTime > 0; }
    Sprite* getIcon() const { return _icon.get(); }

    Node* cdNode() override { return this; }
    bool addCDEffect(Node* effect, double cd) override;
    void updateCD(double leftTime) override;
    void removeCDEffect() override;
    Size getCDEffectSize() override { return {width() * .75f, height() * .75f}; }

private:
    void listen(bool to);

    Ref<Sprite> _icon;
    Ref<DigitText> _count;
    Ref<CDObjManager> _cooldowns; // of the player that it listens for; he may have left the game meanwhile
    int _skillType = 0, _leftTime = 0;
    bool _needCD = false, _listens = false;
};

} // namespace zk
