#pragma once
#include "core/Processable.h"
#include "protocol/Team.h"

namespace zk {

// The team copy in which each player draws an identity.
class WerewolfKillManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    void setHeroInfo(std::map<int, PlayerId> drawn) { _drawn = std::move(drawn); } // by identity
    const std::map<int, PlayerId>& getHeroInfo() const { return _drawn; }
    int getMyselfHeroType() const;                      // the player's identity, 0 before he has drawn one
    void setGetCopyScore(int score) { _score = score; } // that he has gained in this copy
    int getGetCopyScore() const { return _score; }

private:
    void onGCGetTeamCopyHeroInfoRsp(const GCGetTeamCopyHeroInfoRsp& answer) { _drawn = answer.heroTypeMap; }
    void onGCTeamCopyChoiceHeroNotify(const GCTeamCopyChoiceHeroNotify& drawn) {
        _drawn[drawn.heroType] = drawn.playerId;
    }

    std::map<int, PlayerId> _drawn;
    int _score = 0;
};

} // namespace zk
