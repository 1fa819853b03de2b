/*
 * Shows the siege's info page and keeps the gate on the map in step with the server. Loading asks
 * for the state of the siege, and onSiege takes the answer: it first adds or removes the gate's
 * objects, then builds the page's data from the player's score and the guilds' points. The score
 * is kept between answers, the ranks are worked out anew from each one.
 */
#include "core/ClassRegistry.h"
#include "engine/AudioManager.h"
#include "module/ModuleManager.h"
#include "module/PageHost.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/CopyModule/ui/ScoreSteps.h"
#include "protocol/GuildContest.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldCfgManager.h"
#include "state/world/WorldManager.h"

namespace zk {
namespace {

constexpr std::string_view WayIn = "10001_GateWay_1"; // closed while the fight lasts
constexpr int GateFalls = 2012;                       // sound

// Guilds storm a castle for the flag behind its gate.
class SiegeCopyUI : public CopyInfoUI {
public:
    void dispose() override {
        // The page was shown on _root, so it is taken down before the base class disposes the
        // panel.
        _pages.dispose();
        CopyInfoUI::dispose();
    }

protected:
    void initUI() override {
        the<ModuleManager>().close("Siege");
        _pages.show("SiegeInfoPage", _root.get());
        the<WorldManager>().removeObj(ObjId(WayIn));
    }
    void doLoad(const Data&) override {
        the<ModuleManager>().close("Siege");
        request(CGGetSiegeInfoReq{});
    }
    void registerAll(bool isRegister) override { registerCmd(&SiegeCopyUI::onSiege, isRegister); }

private:
    void onSiege(const GCGetSiegeInfoRsp& siege) {
        setGate(siege.gateFlag);
        // An answer may come without the player's points. The last known score then stays; it is 0
        // until one has come.
        if (siege.selfPoint) _score = *siege.selfPoint;
        SiegeInfoData data{.geren = ownScore(_score, the<CopyManager>().getSiegeAutoRewardCfg()),
                           .xianmeng = SiegeInfoData::Gangs{.hp = siege.hpRate / 100., .rankList = ranks(siege)}};
        // The cast gives null when there is no page or one of another kind, and the answer then
        // changes nothing on screen.
        if (auto* page = dynamic_cast<SiegeInfoPage*>(_pages.current())) page->updatePage(data);
    }

    // The best three guilds, and the player's own once more in the last row.
    static decltype(SiegeInfoData::Gangs::rankList) ranks(const GCGetSiegeInfoRsp& siege) {
        constexpr std::size_t Best = 3;
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        std::vector<std::pair<std::string, int>> guilds(siege.gangPointMap.begin(), siege.gangPointMap.end());
        // Equal points keep the order of the map, as the sort is stable.
        std::ranges::stable_sort(guilds, std::greater(), &std::pair<std::string, int>::second);
        decltype(SiegeInfoData::Gangs::rankList) rows;
        for (std::size_t i = 0; i < guilds.size(); ++i) {
            SiegeInfoData::Row row{int(i) + 1, guilds[i].first, guilds[i].second};
            // With five guilds and the player's own in fifth place, rows 0 to 2 hold the best and
            // row 3 holds his with place 5. If his guild is second, it stands in rows 1 and 3.
            // Without a match row 3 keeps its default.
            if (i < Best) rows[i] = row;
            if (human && row.name == human->getGangName()) rows[Best] = row;
        }
        return rows;
    }

    static void setGate(bool isDown) {
        const WorldConfig* cfg = the<WorldCfgManager>().getWorldCfg(the<RoleManager>().getSceneId());
        if (!cfg || cfg->objDynamic.empty()) return;
        const auto& gate = cfg->objDynamic.front();
        GameWorld& world = the<WorldManager>().getQuarnel();
        if (isDown) { // which the server tells again and again
            // This has to be asked before the removal. When the message is repeated nothing stands
            // any more, so the sound isn't played again.
            bool stood = std::ranges::any_of(gate.removeObjs, [&](const ObjId& id) { return world.getObj(id); });
            for (const ObjId& id : gate.removeObjs) the<WorldManager>().removeObj(id);
            if (stood) the<AudioManager>().playAudio(GateFalls);
        } else
            for (const ObjLayout& part : gate.addObjs)
                if (!world.getObj(part.ObjId)) the<WorldManager>().addObj(new ObjInfo(part));
    }

    int _score = 0;
    PageHost _pages;
};

} // namespace
ZK_CLASS(SiegeCopyUI)
} // namespace zk
