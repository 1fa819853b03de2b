#pragma once
#include "core/Processable.h"
#include "protocol/Growth.h"
#include "tables/Role.h"

namespace zk {

// What the player can change into.
class ChangeBodyManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _owned.clear(); }

    const std::vector<GrowthAwake>& getAwakeData() const { return _owned; }
    std::string getHeroSysShowAvatarId(int awakeId) const;       // its figure, "" for none
    const AwakeConfig* getSkillDataByAwakeId(int awakeId) const; // nothing for what has no skills of its own

private:
    void onGCAwakeDataRsp(const GCAwakeDataRsp& answer) { _owned = answer.awakeData; }

    std::vector<GrowthAwake> _owned;
};

} // namespace zk
