#pragma once
#include "core/Processable.h"
#include "protocol/Activity.h"
#include "tables/Activity.h"

#include <map>
#include <vector>

namespace zk {

// The server's timed activities: which run, and what the server has told of the player in them. A page asks for that as
// it opens, and reads the whole answer of its kind:
//
//     the<OpenActivityManager>().requsetOpenActData(activityId);
//     if (auto* eggs = the<OpenActivityManager>().data<GCLotteryDataRsp>(activityId)) ...
class OpenActivityManager : public BaseManager {
public:
    enum Type : int {
        kSeven = 1,
        kStepUp,
        kAmassRecharge,
        kTeamBuy,
        kMbzation,
        kGangBest = 7,
        kRechargeRank,
        kConsumeCumulate,
        kCumulateRecharge,
        kSecExchange,
        kLoginAct = 13,
        kGoodLuckLottery,
        kCombineAmassRecharge = 21,
        kCombineConsumeRank,
        kCombineExchange,
        kCombineLigeanceAct,
        kCombineLoginAct,
        kAmassRechargeNew = 27,
        ktoTop = 32,
    };
    // Keys of prizes that can be earned again and again, and of second claims beside the first.
    static constexpr int kRepeatablePrize = 100, kSecondClaim = 100;

    void registerAll(bool isRegister) override;
    void clear() override { _known.clear(); }

    ActivityConfig* getCfg(int activityId) const; // nothing for an unknown one
    int panelID2type(int activityId) const;       // 0 for an unknown one
    bool isOpenPage(int activityId) const;
    bool isOngoing(int activityId) const;   // open, and not settled yet
    int getOpenActIdByType(int type) const; // 0 while none is open
    std::vector<int> getIdByTypeList(int type) const;
    std::int64_t getCloseTime(int activityId) const; // in seconds, -1 for one without an end

    void requsetOpenActData(int activityId) { request(CGServiceActivityDataReq{activityId}); }
    void reqGetReward(int activityId, int prizeKey) { request(CGServiceActivityPrizeReq{activityId, prizeKey}); }

    // The last answer of its kind, in which later claims are noted; nothing before it has come.
    template <class Answer> Answer* data(int activityId) const {
        auto found = _known.find(activityId);
        return found == _known.end() ? nullptr : found->second.answer.template find<Answer>();
    }
    std::int64_t getOpenActProcess(int activityId) const;
    const std::vector<int>& getOpenActGettedList(int activityId) const; // keys of the prizes that he has

    static std::int64_t secondsOf(const OpenTime& time); // -1 for one that is not told

private:
    struct Known {
        Data answer;
        const std::int64_t* process = nullptr; // both lie in the answer, where its kind has them
        const std::vector<int>* prize = nullptr;
        void (*claim)(const Data& answer, int prizeKey) = nullptr;
    };
    template <class Answer> void take(const Answer& answer);
    template <class... Answers> void takeAll(bool isRegister);
    void onGCServiceActivityPrizeRsp(const GCServiceActivityPrizeRsp& claimed);
    void onGCLotteryDrawRsp(const GCLotteryDrawRsp& drawn);
    void onGCRefreshLotteryRsp(const GCRefreshLotteryRsp& fresh);

    std::map<int, Known> _known;
};

} // namespace zk
