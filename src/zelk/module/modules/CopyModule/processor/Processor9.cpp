#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/DeviceStore.h"
#include "module/modules/CopyModule/processor/BaseProcessor.h"
#include "protocol/Arena.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

constexpr int MostReports = 10;
constexpr std::string_view NextReport = "url", Opponent = "http"; // what parts the reports, and each from its opponent

// The arena. The device keeps a report of each duel, also of those that the player didn't see.
class Processor9 : public BaseProcessor {
protected:
    void registerAll(bool isRegister) override { registerCmd(&Processor9::onReport, isRegister); }

private:
    void onReport(const GCArenaReportNotify& report) {
        bool isOwn = report.relation == 1, isWon = report.result == 1;
        std::string name = report.playerName; // a Curly would part his report: a mark without effect keeps it whole
        for (std::string_view part : {NextReport, Opponent})
            for (std::size_t at = 0; (at = name.find(part, at)) != std::string::npos;) name.insert(at + 1, "<fs20>");
        std::string text = L(isOwn ? "CopyProcessor_tiaoZhangThiShi" : "CopyProcessor_beiTiaoZhang", name);
        text += L(isOwn   ? isWon ? "CopyProcessor_chengGong" : "CopyProcessor_shiBai"
                  : isWon ? "CopyProcessor_shengLi"
                          : "CopyProcessor_shengXB");
        text += report.changeRank == 0
                    ? L("CopyProcessor_paiMingBB")
                    : L(report.changeRank > 0 ? "CopyProcessor_paiMingSS" : "CopyProcessor_paiMingXJ", report.rank);
        std::string key = the<RoleManager>().getPlayerId() + "arenaReport";
        std::string all = text + std::string(Opponent) + report.playerId + std::string(NextReport) +
                          the<DeviceStore>().getStringForKey(key);
        std::size_t end = 0;
        for (int i = 0; i < MostReports && end != std::string::npos; ++i) end = all.find(NextReport, i ? end + 1 : 0);
        if (end != std::string::npos) all.resize(end);
        the<DeviceStore>().setStringForKey(key, all);
    }
};

} // namespace
ZK_CLASS(Processor9)
} // namespace zk
