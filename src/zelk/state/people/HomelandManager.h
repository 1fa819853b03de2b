#pragma once
#include "core/Processable.h"
#include "protocol/Homeland.h"

namespace zk {

// The homes of the players.
class HomelandManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _home = {}; }

    bool isInHomeScene() const;
    bool isInMyHomeScene() const;

private:
    void onGCGetHomeDataRsp(const GCGetHomeDataRsp& answer) { _home = answer.homeData; }

    HomeData _home; // in which he stands, or stood last
};

} // namespace zk
