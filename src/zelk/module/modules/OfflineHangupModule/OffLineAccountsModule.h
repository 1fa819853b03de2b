#pragma once
#include "module/UIModule.h"
#include "protocol/Hangup.h"

namespace zk {

// What the character has won while his player was away.
class OfflineAccountsModule : public UIModule {
public:
    static std::string getShowNum(std::int64_t number); // "1.2万"

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;

private:
    void offLineRewardRsp(const GCGetNewOffLineRewardRsp& answer);
    void addGains(const GCGetNewOffLineRewardRsp& answer, bool hasRisen);
    void addEquips(const GCGetNewOffLineRewardRsp& answer, float top);
    void openSettings();
};

} // namespace zk
