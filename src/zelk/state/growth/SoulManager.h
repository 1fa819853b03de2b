#pragma once
#include "core/Processable.h"
#include "protocol/Realm.h"

namespace zk {

// The player's soul, which grows with experience of its own.
class SoulManager : public BaseManager {
public:
    struct SoulData {
        int level = 0, maxLevel = 0;
        std::int64_t hp = 0, nextHp = 0; // its life, at this level and at the next
        std::int64_t absort = 0, nextAbsort = 0;
        std::int64_t exp = 0, expCfg = 0; // held, and what the next level takes
        bool isHighest() const { return level >= maxLevel; }
    };
    struct Rise {
        bool rises = false;
        int level = 0; // that is reached
    };

    void registerAll(bool isRegister) override { registerCmd(&SoulManager::onGCOpenSoulPageRsp, isRegister); }

    SoulData buildData(int soulLevel, std::int64_t soulExp) const;
    SoulData getMainData() const;                       // as it is now
    Rise getCanUpdateSoulLevel(std::int64_t exp) const; // with so much more of it
    bool getRedState() const { return getCanUpdateSoulLevel(0).rises; }
    std::int64_t getOrgHp() const; // the player's life, and his soul's
    std::int64_t getOrgMp() const;

private:
    void onGCOpenSoulPageRsp(const GCOpenSoulPageRsp& soul);
};

} // namespace zk
