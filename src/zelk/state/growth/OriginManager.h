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
    struct Current {
        OriginConfig* cfg = nullptr; // nothing where the chapter has none
        const OriginData* data = nullptr;
    };

    void registerAll(bool isRegister) override;
    void clear() override { _data.clear(); }

    OriginConfig* getOriginCfgById(int originId) const;
    const OriginData* getDataById(int originId) const; // nothing for one that he hasn't begun
    Current getCurCfgAndData(int type) const;          // the one that he is at; the last once all are won
    std::string getOpenLevelDes(int originId) const;   // from which level it can be fought for; empty without a limit

private:
    void onGCAskBenSourceDataRsp(const GCAskBenSourceDataRsp& answer);
    void onGCUpBenSourceDataNotify(const GCUpBenSourceDataNotify& notify);

    std::map<int, OriginData> _data;
};

} // namespace zk
