#pragma once
#include "core/Processable.h"
#include "protocol/Duel.h"

namespace zk {

// Duels of two against four between servers.
class PvpAcrossManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    GCGet2v4InfoRsp& get2v4Info() { return _info; } // the player's standing: one record, which changes in place
    static std::string getSelverRoleName(const DuelFighter& player); // with his server in front
    struct Place {
        int type = 0;  // his team, 2 or 4
        int index = 0; // place in its list, from 1
    };
    const std::map<PlayerId, Place>& getCacheGameInfoIndexMap() const { return _places; } // who fights now
    bool getIsEnemy(const PlayerId& playerId) const;

private:
    void onGCGet2v4InfoRsp(const GCGet2v4InfoRsp& answer) { _info = answer; }
    void onGCUpdate2v4RankNotify(const GCUpdate2v4RankNotify& notify) { _info.player = notify.player; }
    void onGC2v4ResultNotify(const GC2v4ResultNotify& result);
    void onGCGet2v4GameInfoRsp(const GCGet2v4GameInfoRsp& game);
    void onGCUpdate2v4GameInfoNotify(const GCUpdate2v4GameInfoNotify& notify);

    GCGet2v4InfoRsp _info;
    std::map<PlayerId, Place> _places;
};

} // namespace zk
