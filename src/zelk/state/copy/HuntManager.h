#pragma once
#include "core/Processable.h"
#include "protocol/Hangup.h"

namespace zk {

// The player's day on the hunting map.
class HuntManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _day = {}; }

    void enterHuntCopyAuto(); // the hunting map that suits him
    std::string getHuntSceneName() const;
    int getHangupAddExpState() const; // CopyDef::ActStateDoing while the double time runs
    void addGetExp(std::int64_t gain) { _day.exp += gain; }
    void addGetBindTeal(std::int64_t gain) { _day.bindTael += gain; }
    std::int64_t exp() const { return _day.exp; } // earned today
    std::int64_t bindTael() const { return _day.bindTael; }
    int getToDayLeftTime() const { return _day.toDayLeftTime; }
    void setToDayLeftTime(int seconds) { _day.toDayLeftTime = seconds; }

private:
    void onGCGuaJiDataRsp(const GCGuaJiDataRsp& answer) { _day = answer; }
    void onGCBuyDoubleGuaJiRsp(const GCBuyDoubleGuaJiRsp&) { _day.useDouble = true; }

    GCGuaJiDataRsp _day;
};

} // namespace zk
