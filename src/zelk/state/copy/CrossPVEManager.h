#pragma once
#include "core/Processable.h"

namespace zk {

struct CrossPVEConfig;

// The cross-server challenge, whose posts are won from the bosses that hold them.
class CrossPVEManager : public BaseManager {
public:
    void clear() override { _position = 0; }

    void setCurrentChallengePos(int position) { _position = position; }
    std::string getMonsterNameByPos(int position) const; // empty for an unknown position, like the others
    std::string getTitleImgByPos(int position) const;
    std::string getBeatBossText() const; // rich text: what the boss of the present position brings

private:
    static const CrossPVEConfig* cfgOf(int position);
    int _position = 0;
};

} // namespace zk
