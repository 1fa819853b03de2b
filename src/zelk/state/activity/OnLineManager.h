#pragma once
#include "core/Processable.h"
#include "protocol/Benefit.h"
#include "tables/Benefit.h"

#include <optional>

namespace zk {

// Draws for the time that the player is online on a day.
class OnLineManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _data = {}, _since.reset(); }

    const OnlineAwardConfig* getNewCfg(int index) const; // from 1; nothing past the last
    std::vector<OnlineAwardConfig*> getNewCfg() const;
    const GCGetDailyOnlineDataRsp& geOnlineDatat() const { return _data; }
    double seconds() const;      // online today
    ItemId wonIn(int key) const; // what the draw of that minute has brought, 0 while it is open
    bool isOnLineFinish() const; // all of today's draws are made
    bool canDraw() const;        // one is due

    void onCGGetDailyOnlineDataReq() { request(CGGetDailyOnlineDataReq{}); }
    void onCGGetDailyOnlineAwardReq() { request(CGGetDailyOnlineAwardReq{}); }

private:
    void onGCGetDailyOnlineDataRsp(const GCGetDailyOnlineDataRsp& data);
    void onGCDailyOnlineAwardNotify(const GCDailyOnlineAwardNotify& data);

    GCGetDailyOnlineDataRsp _data;
    std::optional<double> _since; // when the seconds of today began, by the running clock
};

} // namespace zk
