#pragma once
#include "base/Numbers.h"
#include "core/Processable.h"
#include "protocol/Copy.h"
#include "protocol/Hangup.h"

namespace zk {

struct CopyConfig;

// The player's day on the hunting map.
class HuntManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _day = {}, _hasDay = false, _totalExp = 0; }

    void enterHuntCopyAuto(); // the hunting map that suits him: where his day's time runs, as long as some is left
    std::string getHuntSceneName() const;
    // The map of the hunting hours, with the middle of each kind of monster's ground, and what these are called;
    // nothing where none suits.
    struct Place {
        int mapID = 0; // the copy
        std::vector<MapPos> coordinate{};
        std::vector<std::string> name{};
    };
    std::optional<Place> getHuntCopyCfgData() const;
    void onChangeScene(const Place& place);                      // hunts there
    std::int64_t getHangUpTotalExp() const { return _totalExp; } // of the present activity
    void addHangUpTotalExp(std::int64_t gain) { _totalExp = addClamped(_totalExp, gain); }
    int getHangupAddExpState() const; // CopyDef::ActStateDoing while the hours of double experience run
    void addGetExp(std::int64_t gain) { _day.exp = addClamped(_day.exp, gain); }
    void addGetBindTeal(std::int64_t gain) { _day.bindTael = addClamped(_day.bindTael, gain); }
    std::int64_t exp() const { return _day.exp; } // earned today
    std::int64_t bindTael() const { return _day.bindTael; }
    int getToDayLeftTime() const { return _day.toDayLeftTime; }
    void setToDayLeftTime(int seconds) { _day.toDayLeftTime = seconds; }

    std::optional<bool> getUseDouble() const { return _hasDay ? std::optional(_day.useDouble) : std::nullopt; }
    std::string getRewardDes() const; // all that he has earned today

private:
    const CopyConfig* suitingCopy() const;
    void onGCGuaJiDataRsp(const GCGuaJiDataRsp& answer) { _day = answer, _hasDay = true; }
    void onActivity(const GCCopyActivityStateNotify& notify);
    void onGCBuyDoubleGuaJiRsp(const GCBuyDoubleGuaJiRsp&) { _day.useDouble = true; }

    GCGuaJiDataRsp _day;
    bool _hasDay = false;
    std::int64_t _totalExp = 0;
};

} // namespace zk
