#pragma once
#include "core/Processable.h"
#include "protocol/Rank.h"
#include "tables/Rank.h"

#include <optional>

namespace zk {

// The server's rankings of players and guilds.
class RankManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    // In groups: of each the rankings that the player can see, or its first one while he can see none.
    struct Group {
        std::string typeName;
        std::vector<RankType> openType;
        int funcId = 0; // that opens it, 0 once he can see something there
    };
    std::vector<Group> rankBtnType() const;
    const RankTypeConfig* getTypeList(RankType type) const;

    // A guild stands in its ranking under its id, in the place of a player's.
    const std::vector<RankRow>& getRankingData(RankType type) const;     // best first
    const std::vector<RankRow>& getSelfRankList(RankType type) const;    // the places around the player
    const RankPlayer* getPlayerRankData(const PlayerId& playerId) const; // of a guild its leader
    const RankGang* getGangRankData(const GangId& gangId) const;
    int getRankByRankLink(RankType type, const PlayerId& playerId) const; // 0 for none

    struct Values {
        std::string name, gangName;
        std::int64_t power = 0, truePower = 0; // what the ranking goes by, and combat power
        int realm = 0, vipLevel = 0;
    };
    Values packRankValueList(RankType type, const RankRow& row) const;

    bool getRsp() const { return _isKnown; } // the rankings have come since the screen has asked for them
    void forgetRsp() { _isKnown = false; }

private:
    void onGCGetPlayerRankingInfRsp(const GCGetPlayerRankingInfRsp& all);
    void onGCGetGangRankingInfRsp(const GCGetGangRankingInfRsp& all);

    std::map<RankType, std::vector<RankRow>> _ranks, _own;
    std::map<PlayerId, RankPlayer> _players;
    std::vector<RankGang> _gangs;
    bool _isKnown = false;
};

} // namespace zk
