#pragma once
#include "core/Processable.h"
#include "protocol/Realm.h"
#include "tables/Role.h"

namespace zk {

// The titles that the player holds, and the skills that they grant.
class TitleManager : public BaseManager {
public:
    static constexpr int SpecialTitle = 10000; // greater keys are those of the plot bosses

    void registerAll(bool isRegister) override;
    void clear() override { _titles.clear(); }

    TitleConfig* getCfgKeyList(int titleId) const;
    int getcurAdornType() const; // the worn one, 0 none
    int getSpecialTitleFla() const { return SpecialTitle; }
    const TitleRecord* getSeverData(int key) const; // nothing for one that he does not hold

    // Skills by their type.
    int getCurTitleSkillLevel(int type) const; // 0 not learnt
    int getTitleSkillMaxLevel(int type) const;
    std::string getTitleSkillSource(int type, int level) const; // how the title that grants it is won

private:
    void onGCTitleDataRsp(const GCTitleDataRsp& all) { _titles = all.titleMap; }

    std::map<int, TitleRecord> _titles;
};

} // namespace zk
