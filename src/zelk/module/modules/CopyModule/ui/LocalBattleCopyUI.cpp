/*
 * Fits the city battle panel to a siege between guilds. The overrides give the base the cities,
 * the names of its pages and the tests for who holds a city. askState() sends one of two requests,
 * and the answers come back through onKingState() or onCityState(), which turn them into the plain
 * values that onKing() and onCity() take. The cities are handed out by reference from
 * LocalBattleManager's data, so a change made through cities() is a change to that shared data.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "module/ModuleManager.h"
#include "module/modules/CopyModule/ui/CityBattlePanel.h"
#include "state/battle/LocalBattleManager.h"
#include "state/copy/CopyManager.h"

#include <cstdlib>

namespace zk {
namespace {

// An id stands for a guild if it reads as a number above zero. atoll() gives 0 for text that
// doesn't begin with a number, which therefore counts as no guild.
bool isGuild(const GangId& id) { return std::atoll(id.c_str()) > 0; }

// Between the guilds of a server.
class LocalBattleCopyUI : public CityBattlePanel {
protected:
    void initUI() override {
        // Whoever has come back to the game here knows nothing of the siege yet.
        if (!the<LocalBattleManager>().getDataCenter().battleId) request(CGGetNewSiegeDataReq{});
        CityBattlePanel::initUI();
    }
    void registerAll(bool isRegister) override {
        // The base has registrations of its own, so it must be called both when registering and
        // when taking them back.
        CityBattlePanel::registerAll(isRegister);
        registerCmd(&LocalBattleCopyUI::onKingState, isRegister);
        registerCmd(&LocalBattleCopyUI::onCityState, isRegister);
        registerCmd(&LocalBattleCopyUI::onTamerPlace, isRegister);
        registerCmd(&LocalBattleCopyUI::onChange, isRegister);
    }

    std::vector<SiegeCity>& cities() override { return the<LocalBattleManager>().getDataCenter().cityList; }
    int curSceneId() override {
        const CopyProcessor* processor = the<CopyManager>().getCurProcessor();
        return processor ? processor->getCurSceneId() : 0;
    }
    void askState(bool isKing) override { isKing ? request(CGAskNsZhuInfoReq{}) : request(CGAskNsWeiInfoReq{}); }
    std::string_view infoPage() const override { return "LocalBattleInfoPage"; }
    std::string_view ranking() const override { return "LocalBattleScoreRank"; }
    bool isHeld(const SiegeCity& city) const override { return isGuild(city.gangId); }
    bool isOwnCity(const SiegeCity& city) const override { return LocalBattleManager::isOwnGuild(city.gangId); }
    void fillHolder(const SiegeCity& city) override {
        _data.gangId = city.gangId;
        // isHeld() goes by the id, so a city without a holder gets the text for no name even if a
        // gangName is still stored.
        _data.gangName = isHeld(city) ? city.gangName : L("rank_no_name_text");
        // The holder is a guild here, so its name and id fill the server's fields too.
        _data.serverName = _data.gangName;
        _data.serverId = std::atoll(city.gangId.c_str());
    }
    void openBonus() override { the<ModuleManager>().open("LocalBattleWinBreak"); }

private:
    void onKingState(const GCAskNsZhuInfoRsp& king) {
        onKing({.totems = king.totemCount,
                .tamerId = king.aniMasterPlayerId,
                .isTamed = isGuild(king.aniMasterServerId),
                .isOwn = LocalBattleManager::isOwnGuild(king.aniMasterServerId),
                .tamer = king.aniMasterName,
                .tamerGuild = king.aniMasterGangName,
                .shield = king.maxShieldNum,
                .startTime = king.startTime});
    }
    void onCityState(const GCAskNsWeiInfoRsp& state) {
        // A city's answer that comes while the panel is on the king is dropped before anything is
        // written.
        if (isKing()) return;
        // The holder is stored before onCity(), so that isHeld() and isOwnCity() already judge by
        // the new id.
        city().gangId = state.occServeerId, city().gangName = state.occGangName;
        City now{.totemRate = state.totemRate, .startTime = state.startTime};
        // Places follow the order of the server's rows: the size before each push plus 1 gives 1,
        // 2, 3.
        for (const SiegeGangHurtRow& row : state.weiData)
            now.ranks.push_back(rank(int(now.ranks.size()) + 1, row.gangName, row.hurtRate,
                                     LocalBattleManager::isOwnGuild(row.gangId)));
        onCity(now);
    }
    void onTamerPlace(const GCNewSiegeAniPlayerPosRsp& tamer) { walkTo(tamer.pos, "find_player"); }
    void onChange(const GCNewSiegeCityBrushNotify& change) {
        if (change.battleId == the<LocalBattleManager>().getDataCenter().battleId) onCitiesChange();
    }
};

} // namespace
ZK_CLASS(LocalBattleCopyUI)
} // namespace zk
