#pragma once
#include "base/Object.h"
#include "tables/Promote.h"

namespace zk {

enum class PromoteType { kToBeStronger = 1, kToGetExp, kToGetGold, kToGetEquip, kToGetItem, kToBeFashion };
enum class PromoteState { kOpen, kLock, kFinish, kComplete };

// A row of the guidance.
struct PromoteRecord {
    PromoteConfig cfg{};
    PromoteState state = PromoteState::kOpen;
    std::int64_t curPro = 0, maxPro = 1; // what the player has, and what others of his level have
    std::string reason{};                // why it is locked
    std::vector<PromoteRecord> subDataList{};
};

// Where the player is weaker than others of his level, and where he can grow.
class PromoteManager : public Object {
public:
    std::int64_t getRecomPower(int level) const; // combat power of others of that level
    // Where he lags behind comes first, and what isn't open yet last.
    std::vector<PromoteRecord> getDataListByType(PromoteType type) const;
    void openPromoteTips(); // after a defeat: what he can raise at once, or else where he lags behind

private:
    static PromoteRecord recordOf(const PromoteConfig& cfg);
};

} // namespace zk
