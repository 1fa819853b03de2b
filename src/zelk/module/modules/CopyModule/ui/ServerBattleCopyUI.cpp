/*
 * Fits the siege panel of CityBattlePanel to a battle between servers. The base class runs the
 * panel and calls the overrides here for the city list, the scene, the requests and the question
 * of who holds a city. The message handlers go the other way: they put each answer into the base's
 * own form and hand it to onKing, onCity, walkTo or onCitiesChange. A holder is a server id
 * throughout, and 0 or less means nobody.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "module/modules/CopyModule/ui/CityBattlePanel.h"
#include "module/util/GameUtil.h"
#include "state/battle/ServerBattleManager.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"

namespace zk {
namespace {

constexpr int ExitTime = 60;

// Between servers.
class ServerBattleCopyUI : public CityBattlePanel {
public:
    void dispose() override {
        if (!isDisposed()) the<CopyManager>().showExitBtn(false);
        CityBattlePanel::dispose();
    }

protected:
    void initUI() override {
        the<CopyManager>().showExitBtn(true, ExitTime);
        the<HangupManager>().setHangup(false);
        CityBattlePanel::initUI();
    }
    void registerAll(bool isRegister) override {
        // The base has handlers of its own, which would be neither added nor removed without this
        // call.
        CityBattlePanel::registerAll(isRegister);
        registerCmd(&ServerBattleCopyUI::onKingState, isRegister);
        registerCmd(&ServerBattleCopyUI::onCityState, isRegister);
        registerCmd(&ServerBattleCopyUI::onTamerPlace, isRegister);
        registerCmd(&ServerBattleCopyUI::onChange, isRegister);
    }

    // Handed out by reference, so a change made through it reaches the manager's list itself.
    std::vector<SiegeCity>& cities() override { return the<ServerBattleManager>().getDataCenter().cityList; }
    int curSceneId() override { return the<RoleManager>().getSceneId(); }
    void askState(bool isKing) override { isKing ? request(CGAskZhuInfoReq{}) : request(CGAskWeiInfoReq{}); }
    std::string_view infoPage() const override { return "ServerBattleInfoPage"; }
    std::string_view ranking() const override { return "ServerBattleScoreRank"; }
    bool isHeld(const SiegeCity& city) const override { return city.serverId > 0; }
    bool isOwnCity(const SiegeCity& city) const override { return ServerBattleManager::isOwnServer(city.serverId); }
    // A city without a holder gets the placeholder name, as there is no server to take a prefix
    // from.
    void fillHolder(const SiegeCity& city) override {
        _data.serverId = city.serverId;
        _data.serverName = isHeld(city) ? GameUtil::getServerPrefix(city.serverId) : L("rank_no_name_text");
    }

private:
    void onKingState(const GCAskZhuInfoRsp& king) {
        onKing({.totems = king.totemCount,
                .tamerId = king.aniMasterPlayerId,
                .isTamed = king.aniMasterServerId > 0,
                .isOwn = ServerBattleManager::isOwnServer(king.aniMasterServerId),
                .tamer = GameUtil::getServerPrefix(king.aniMasterServerId) + king.aniMasterName,
                .shield = king.maxShieldNum,
                .startTime = king.startTime});
    }
    void onCityState(const GCAskWeiInfoRsp& state) {
        // An answer about an ordinary city may still arrive after he has gone on to the king's; it
        // must not be written over that one.
        if (isKing()) return;
        // Set before onCity, so that whatever asks for the holder from there on finds the new one.
        city().serverId = state.occServeerId;
        City now{.totemRate = state.totemRate, .startTime = state.startTime};
        for (const SiegeServerHurtRow& row : state.weiData)
            now.ranks.push_back(rank(int(now.ranks.size()) + 1, GameUtil::getServerPrefix(row.serverId), row.hurtRate,
                                     ServerBattleManager::isOwnServer(row.serverId)));
        onCity(now);
    }
    void onTamerPlace(const GCCrossSiegeAniPlayerPosRsp& tamer) { walkTo(tamer.pos, "find_player"); }
    void onChange(const GCCrossSiegeCityBrushNotify&) { onCitiesChange(); }
};

} // namespace
ZK_CLASS(ServerBattleCopyUI)
} // namespace zk
