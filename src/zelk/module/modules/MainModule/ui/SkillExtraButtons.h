#pragma once
#include "core/Processable.h"
#include "engine/Button.h"
#include "protocol/Player.h"
#include "protocol/Skill.h"

namespace zk {

class Movie;
class ProgressTimer;
class SkillCooldowns;

// The buttons of the skill pad that belong to no slot: the rage skill, which waits until the rage is full, the dodge
// with its charges, and the skill of the magic treasure.
class SkillExtraButtons : public Processable {
public:
    SkillExtraButtons(Node* parent, SkillCooldowns* cooldowns, Callback<void(Button*)> onTap);

    void useAngrySkill();
    void useDodge();
    void useLingBaoSkill();
    void updateAngrySkill();
    void updateLingBaoSkill();
    bool onSkillCast(int skillType); // false for one that is not the treasure's
    bool clearCooldown(const std::vector<int>& skills);

protected:
    void registerAll(bool isRegister) override;

private:
    void createAngryButton(Node* parent, const Callback<void(Button*)>& onTap);
    void createDodgeButton(Node* parent, const Callback<void(Button*)>& onTap);
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& update);
    void showRage(std::int64_t rage);
    void autoUseAngrySkill();
    void autoUseLingbaoSkill();
    void updateDodgeCount(int count);
    void updateDodgeCd(double seconds);
    void showAngryBtn() { _angry->visible(true); }

    Ref<SkillCooldowns> _cooldowns;
    Ref<Button> _angry, _dodge, _lingBao;
    Ref<ProgressTimer> _rageRing;
    Ref<Movie> _fullRage;
    PlayerSkill _treasure; // its skill, type 0 for none
    int _dodgeCount = 6;
};

} // namespace zk
