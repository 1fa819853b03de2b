#pragma once
#include "core/Processable.h"
#include "protocol/AllGrowth.h"
#include "protocol/Player.h"
#include "tables/Growing.h"

namespace zk {

// The passion treasure: four words make a card that can be scratched for a prize.
class FeaturesPlayManager : public BaseManager {
public:
    enum State { noEngoughLevel, noEngoughItem, engoughItem }; // the last one: it can be scratched

    void registerAll(bool isRegister) override;
    void clear() override { _invited = 0; }

    State getState() const;
    float delayUpdateTime() const;
    const std::vector<ItemId>& getTreasureNeedItems() const;
    std::vector<Reward> getTreasureRewardItems() const; // what can be won
    std::string getCurSoureText() const;                // rich text whose links LinkManager follows; empty without any

    void scratch() { request(CGDabaoReq{}); }
    // All players of the server hear that he lacks a word, at most once a minute.
    void sendChatWord(ItemId itemId);
    int getSendChatCDTime() const; // seconds until he may ask again

    void initRedState(); // of its icon, and how many of the words he has

private:
    void onItems(const GCItemChangeNotify&) { initRedState(); }
    void onPlayerData(const GCPlayerDataUpdata& update);

    double _invited = 0; // until when he has to wait
};

} // namespace zk
