#pragma once
#include "core/Processable.h"
#include "protocol/Combat.h"
#include "protocol/Skill.h"
#include "tables/Skill.h"

namespace zk {

// The player's skills and buffs, and what the tables tell of all of them.
class SkillManager : public BaseManager {
public:
    static constexpr int Slots = 7; // the first holds the plain attack, the others can be filled
    static constexpr int AllRage = 100;

    void registerAll(bool isRegister) override;
    void clear() override;

    SkillConfig* getSkillCfg(int skillId) const; // nothing for one that titles grant
    TitleSkillConfig* getTitleSkillCfg(int skillId) const;
    TitleSkillConfig* getTitleSkillCfgByType(int type) const;
    std::vector<TitleSkillConfig*> getTitleSkillCfgList() const; // the place is the type
    bool isTitleSkill(int skillId) const { return getTitleSkillCfg(skillId) != nullptr; }
    int getTitleSkillTypeById(int skillId) const;
    std::vector<SkillConfig*> getCareerSkillCfg() const;
    std::map<int, std::vector<SkillConfig*>> getShowSkillCfg() const; // offered for upgrading, by skill type
    std::string getSkillIconBySkillId(int skillId) const;
    static std::string skillIcon(std::string_view icon); // the picture that a table names
    // What a level does, in the base colour 3d4f5a, and the attributes that it gives.
    std::pair<std::string, std::vector<ItemAttr>> getSkillDescStr(int skillId, int level) const;
    std::vector<PkModeConfig*> getPkModeDataList() const; // the place is the mode's number

    // Skills that he has learned, by id.
    std::map<int, PlayerSkill>& getSkillList() { return _skills; }
    PlayerSkill* getSkill(int skillId);
    int getSkillLevel(int skillId) const; // 0 not learned
    bool getSkillGetted(int skillId) const { return getSkillLevel(skillId) > 0; }
    int getSkillMaxLevel(int skillId) const;
    std::vector<PlayerSkill*> getBattleSkill();            // by slot, nothing in an empty one
    PlayerSkill* getLingBaoSkill() { return skillAt(11); } // the treasure's
    PlayerSkill* getAngerySkill() { return skillAt(12); }  // the one that takes rage
    int getAngeryMax() { return getAngerySkill() ? AllRage : 0; }
    int getSkillFunc(int slot) const; // function that opens a slot
    bool isSkillDisabled() const;
    void setUseBattleSkill() {} // the pad reads the slots itself

    // Changes to the bar wait until they are saved. Position 1 to 6 is slot 2 to 7.
    void setChangeUseList(int position, int skillId);
    void setChangeAutoState(int skillId, int flag);
    bool castsAlone(int skillId) const; // as he has set it last
    void saveChangeToServer();

    bool checkSkillIdCanSkillUp(int skillId) const;
    int checkCanSkillUp() const; // one that can be raised, 0 for none
    int getDefaulSkillId() const;
    bool checkRedWidget(bool isGet = false, int redType = 0);

    std::map<int, BuffRecord>& getBuffList() { return _buffs; } // the player's own, by id
    BuffConfig* getBufferCfg(int buffId) const;

private:
    PlayerSkill* skillAt(int position);
    void onGCGetSkillDataRsp(const GCGetSkillDataRsp& answer);
    void onGCAddNewSkillNotify(const GCAddNewSkillNotify& notify) { take(notify.skillList); }
    void onGCUpgradeSkillRsp(const GCUpgradeSkillRsp& answer);
    void onGCSwitchSkillRsp(const GCSwitchSkillRsp& answer) { take(answer.skillList); }
    void take(const std::vector<PlayerSkill>& skills);

    void onGCBuffListNotify(const GCBuffListNotify& notify);
    void onGCAddBuffNotify(const GCAddBuffNotify& notify) { takeBuffs(notify.buffList); }
    void onGCUpdateBuffNotify(const GCUpdateBuffNotify& notify) { takeBuffs(notify.buffList); }
    void onGCRemoveBuffNotify(const GCRemoveBuffNotify& notify);
    void takeBuffs(const std::vector<BuffRecord>& buffs);
    std::map<int, BuffRecord>* buffsOf(const ObjId& id);

    std::map<int, PlayerSkill> _skills;
    std::map<int, PlayerSkill> _changes;
    std::map<int, BuffRecord> _buffs;
};

} // namespace zk
