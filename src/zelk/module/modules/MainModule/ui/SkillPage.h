#pragma once
#include "engine/Button.h"
#include "module/BasePage.h"
#include "protocol/Player.h"
#include "protocol/Skill.h"
#include "protocol/World.h"

#include <array>
#include <set>

namespace zk {

class NewFunctionEffect;
class SkillCooldowns;
class SkillExtraButtons;
class Sprite;
struct AutoAttackEvent;
struct SkillIdEvent;

// The round buttons in the lower right corner with which the player fights: the plain attack, four skills, the next
// target, auto-fight, and the extra ones. A tap is handed to the world, which tells when a skill has been cast.
class SkillPage : public BasePage {
public:
    SkillPage();
    ~SkillPage() override;

    void onBtnClicked(Button* button);

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void onUnload() override;

private:
    struct Slot {
        int iconIndex = 0; // function that opens it
        bool isOpen = false;
        PlayerSkill skillData;
        std::string icon;
        int commonCDId = 0;
        double cdTime = 0, commonCdTime = 0; // seconds that it shows
        bool needCloned = false;             // the hero's clone casts it
        bool worksInCage = false;
        Ref<Button> button;
    };

    void createSlots();
    void createHangupButton();
    Button* newButton(Node* group, std::string_view name, std::string_view picture, Point at);

    // Slots.
    void useSkill(std::size_t index);
    void updateSkillState();
    void updateSkillSprite(Slot& slot);
    void changeToNormalSkill();
    void resetNormalSkillBtnData(Slot& slot, const PlayerSkill* skill);
    void onGCSwitchSkillRsp(const GCSwitchSkillRsp&) { updateSkills(); }
    void onGCGetSkillDataRsp(const GCGetSkillDataRsp&) { updateSkills(); }
    void onGCAddNewSkillNotify(const GCAddNewSkillNotify&) { updateSkills(); }
    void updateSkills();
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& update);
    void onReloadHeroSkill();

    // Cooldowns.
    void onStartCdEvent(const SkillIdEvent& cast);
    void updateSkillCommonCd(const Slot& cast);
    void restoreCd(const Slot& slot);
    void clearSkillCdEvent(const std::vector<int>& skills);

    // The next target.
    void findPlayer();
    bool selectNext();
    void clearTabInfo();

    // Auto-fight.
    void onHangupTap();
    void refuseHangup();
    void onBtnAutoAttack(const AutoAttackEvent& event);
    void showHangup(bool on);
    void onGCUpdataFuncRsp(const GCUpdataFuncRsp& changes);
    void changeHangupVisible(bool visible);
    void moveHangup(bool toLeft);

    void onOpenBtn(int funcId);
    void openSlot(const Slot& slot);
    void openHangup(int funcId);
    void finishOpening(int funcId);
    void slide(bool out);

    Node* _fixedNode = nullptr; // stays when the others slide aside
    Node* _movedNode = nullptr;
    std::array<Slot, 5> _slots;
    Ref<Button> _hangup;
    Ref<Sprite> _hangupWord;
    Ref<SkillExtraButtons> _extras;
    Ref<SkillCooldowns> _cooldowns;
    Ref<NewFunctionEffect> _opening;
    std::map<int, double> _cdMap; // when a skill's cooldown ends, by the clock
    std::set<int> _registered;    // skills that the cooldown manager knows of
    std::vector<ObjId> _playerList;
    std::size_t _curIndex = 0; // in it, of the next target
    int _lockTime = 0;         // refused taps on auto-fight in a row
};

} // namespace zk
