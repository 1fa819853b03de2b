#include "base/Numbers.h"
#include "core/ClassRegistry.h"
#include "loaddata/Arena.h"
#include "module/ModuleManager.h"
#include "module/modules/CopyModule/processor/DuelProcessor.h"
#include "protocol/CopyDef.h"
#include "state/battle/PvpAcrossManager.h"

namespace zk {
namespace {

constexpr int StartsIn = 5; // seconds after a match was found

// Duels of two against four, from the match that is found in the waiting room to the result.
class Processor121 : public DuelProcessor {
public:
    Processor121() : DuelProcessor(CopyDef::COPY_ID_PVPACROSS_READY) {}

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&Processor121::onMatch, isRegister);
        registerCmd(&Processor121::onNoMatch, isRegister);
        registerCmd(&Processor121::onResult, isRegister, MsgManager::MSG_MAX_LEVEL); // while the old place is known
    }

private:
    void onMatch(const GC2v4MatchNotify& match) {
        the<ModuleManager>().open(PVPAcrossMatchData{.team2 = match.team2, .team4 = match.team4, .time = StartsIn});
    }
    void onNoMatch(const GC2v4MatchFailedNotify&) { the<ModuleManager>().close(PVPAcrossMatchData::key); }
    void onResult(const GC2v4ResultNotify& result) {
        end();
        int before = the<PvpAcrossManager>().get2v4Info().rank;
        PVPAcrossResultData data;
        data.result = result.result;
        data.rank = result.rank;
        data.changeRank = before > 0 ? subClamped(before, result.rank) : 0;
        data.score = result.score;
        data.changeScore = result.changeScore;
        data.award = result.award;
        the<ModuleManager>().open(std::move(data));
    }
};

} // namespace
ZK_CLASS(Processor121)
} // namespace zk
