#pragma once
#include "core/Processable.h"
#include "protocol/Trade.h"
#include "tables/Trade.h"

#include <map>

namespace zk {

// The auction between servers. Lots are known by their rows in the table.
class CrossServiceSaleManager : public BaseManager {
public:
    static constexpr TradeLotState CLOSE = TradeLotState::Close, OPENING = TradeLotState::Opening,
                                   OVER = TradeLotState::Over;

    void registerAll(bool isRegister) override;
    void clear() override { _lots.clear(); }

    std::vector<int> getSortActivityIdArray() const; // on sale, then to come, then over; each by its time

    // ---- as it stands
    TradeLotState getActivityOpenStateById(int actId) const { return lot(actId).state; }
    std::int64_t getMaxPriceById(int actId) const { return lot(actId).maxPrice; }
    std::int64_t getSelfPriceById(int actId) const { return lot(actId).selfPrice; }
    std::string getMaxPriceHumanStrById(int actId, bool withServer) const; // empty when nobody has bid
    std::string getCountDownTimeStrById(int actId) const;                  // until it ends
    std::string getBtnShowActivityTimeById(int actId) const;

    // ---- what is sold
    std::int64_t getSinglePriceById(int actId) const { return row(actId).singlePrice; }
    std::int64_t getLeastPriceById(int actId) const { return row(actId).leastPrice; }
    int getCrossServicesFlagByActId(int actId) const { return row(actId).servers; }
    std::string getSaleTypeStrByFlag(int flag) const;
    std::string getTitleImgByFlag(int flag) const;
    std::string getActivityNameByIdAndCount(int actId, int index) const;
    Reward getSaleItemById(int actId) const { return row(actId).item; }
    std::string getBtnImageById(int actId) const { return row(actId).btnImage; }
    std::string getOverMoneyShowStrById(int actId) const; // rich text
    TradeLotConfig::Animation getAnimationInfoById(int actId) const { return row(actId).animation; }

private:
    const TradeLot& lot(int actId) const;
    static const TradeLotConfig& row(int actId);
    void onGCTradeLotsNotify(const GCTradeLotsNotify& all);
    void onGCNewItemStateNotify(const GCNewItemStateNotify& news);
    void onGCMaxPriceNotify(const GCMaxPriceNotify& news);

    std::map<int, TradeLot> _lots;
};

} // namespace zk
