#pragma once
#include "module/UIModule.h"
#include "protocol/Benefit.h"

namespace zk {

class Button;

// Asks the player to rate the game in the store, and rewards him when he comes back.
class AppGradeModule : public UIModule {
public:
    void dispose() override;

protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    void onGotoGradeBtn();
    void onAppEvent(const std::string& what);
    void onFiveStarLikeTakeRsp(const GCFiveStarLikeTakeRsp& taken);

    Ref<Button> _rate;
    std::int64_t _leftAt = 0; // for the store
};

} // namespace zk
