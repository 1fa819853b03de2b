#pragma once
#include "core/Processable.h"
#include "protocol/Benefit.h"

namespace zk {

// Gifts that a player gets once.
class GiftManager : public BaseManager {
public:
    void registerAll(bool isRegister) override { registerCmd(&GiftManager::onGCFiveStarLikeTakeRsp, isRegister); }
    void clear() override { _isRated = false; }

    bool isFiveStarLikeGetted() const { return _isRated; } // for rating the game

private:
    void onGCFiveStarLikeTakeRsp(const GCFiveStarLikeTakeRsp& taken) { _isRated = _isRated || taken.result == 1; }

    bool _isRated = false;
};

} // namespace zk
