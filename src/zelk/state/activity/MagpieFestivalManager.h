#pragma once
#include "core/Processable.h"
#include "protocol/Activity.h"
#include "tables/Activity.h"

#include <string>

namespace zk {

// The magpie festival: a bridge that grows with each day on which the player recharges, and four words to collect.
class MagpieFestivalManager : public BaseManager {
public:
    // Its pages, as load data names them, and the red dots of the first two.
    enum page { type_record = 1, type_instrument, type_home };
    static constexpr int kRecord = 36, kInstrument = 20; // kinds of its activities
    static constexpr int RecordRed = 97, InstrumentRed = 98;

    void registerAll(bool isRegister) override;

    // ---- the bridge
    int getRecordActId() const;                 // 0 while it isn't open
    const GCValentineChargeRsp& record() const; // an empty one before the server has told it
    // Keys of the first prize that can be claimed, 0 for none: for the days, and for what was recharged today.
    int firstDayPrize() const;
    int firstPrizeOfToday() const;
    std::string getPrizeLabelShowCfg(int key) const; // what stands below a prize for the days

    // ---- the words
    int getInstrumentActId() const;

private:
    void onGCValentinePrizeRsp(const GCValentinePrizeRsp& claimed);
    void onGCValentineOtherRsp(const GCValentineOtherRsp& claimed);
    void updateReds();
};

} // namespace zk
