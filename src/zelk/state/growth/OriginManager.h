#pragma once
#include "core/Processable.h"
#include "protocol/Skill.h"
#include "tables/Role.h"

#include <map>

namespace zk {

namespace ORIGIN_TYPE {
enum : int { TYPE1 = 1, TYPE2, TYPE3, TYPE4, TYPE5 };
}

// The origins, which the player wins one after another in each of their chapters.
class OriginManager : public BaseManager {
public:
    static constexpr int ChapterStep = 10000, Won = 100; // percent
    struct Current {
        OriginConfig* cfg = nullptr; // nothing where the chapter has none
        const OriginData* data = nullptr;
    };

    void registerAll(bool isRegister) override;
    void clear() override;

    OriginConfig* getOriginCfgById(int originId) const;
    std::vector<OriginConfig*> getCfgByType(int type) const; // a chapter's, in order
    const OriginData* getDataById(int originId) const;       // nothing for one that he hasn't begun
    bool isWon(int originId) const;
    Current getCurCfgAndData(int type) const;        // the one that he is at; the last once all are won
    std::string getOpenLevelDes(int originId) const; // from which level it can be fought for; empty without a limit

    // The one that the player looks at, and whose copy he enters from there.
    int getCurSelectedOriginId() const { return _selected; }
    void setCurSelectedOriginId(int originId) { _selected = originId; }

    void reqOriginData();
    void reqUpgrade(int originId);

private:
    void onGCAskBenSourceDataRsp(const GCAskBenSourceDataRsp& answer);
    void onGCUpBenSourceDataNotify(const GCUpBenSourceDataNotify& notify);
    void reveal(const OriginConfig& won);

    std::map<int, OriginData> _data;
    int _selected = 0;
};

} // namespace zk
