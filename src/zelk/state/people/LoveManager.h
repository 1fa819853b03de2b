#pragma once
#include "core/Processable.h"
#include "protocol/Love.h"
#include "tables/Love.h"

namespace zk {

// The player's marriage.
class LoveManager : public BaseManager {
public:
    void registerAll(bool isRegister) override { registerCmd(&LoveManager::onRing, isRegister); }
    void clear() override { _ringExp = 0; }

    std::vector<MarryConfig*> getMarryConfig() const; // the three rings
    int getRingLevel() const;                         // of the wedding ring that he wears, 0 without one
    std::int64_t getRingExp() const { return _ringExp; }
    std::vector<ItemAttr> getBuffAttr(int ringLevel) const; // what its buff adds

private:
    void onRing(const GCGetWeddingRingDataNotify& ring) { _ringExp = ring.ringExp; }

    std::int64_t _ringExp = 0;
};

} // namespace zk
