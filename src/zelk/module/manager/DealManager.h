#pragma once
#include "core/Processable.h"
#include "engine/Label.h"
#include "events/Net.h"
#include "protocol/Bag.h"
#include "protocol/Player.h"
#include "protocol/Trade.h"

#include <map>
#include <optional>

namespace zk {

// Swapping things and money with another player: who it is, what both put in, and how far they are. It opens the
// screens of a swap when it begins, and closes them when it has ended. Things stay in the bag until the server has
// swapped them.
class DealManager : public BaseManager {
public:
    static constexpr int Lasts = 90; // seconds
    static constexpr int MostItems = 4;

    struct DealItem {
        int itemPos = 0;
        int count = 0;
        ItemSId sId = 0; // the piece, which may move in the bag
    };
    struct Dealer {
        std::string name;
        std::int64_t gold = 0, tael = 0; // that he has put in
    };

    void registerAll(bool isRegister) override;
    void clear() override;

    bool requestToDeal(const PlayerId& playerId, const std::string& name); // false when he can't be asked now

    // ---- what both put in
    const std::vector<DealItem>& getLocalDealItems() const { return _items; }
    const std::map<int, std::int64_t>& getLocalDealMoney() const { return _money; } // by property key
    std::int64_t getLocalDealMoney(int type) const;
    const std::optional<Dealer>& getDealer() const { return _dealer; }
    std::vector<ItemRecord> packItemDataList(bool isSelf) const;

    void pushDealItem(int pos, std::int64_t count, bool isOut);
    void pushDealMoney(int itemType, std::int64_t count, bool isOut); // the whole sum, of which isOut takes some back
    void removeItem(int pos);

    // ---- how far they are
    bool isPrepare(bool isSelf) const { return (isSelf ? _data.own : _data.other).isReady; }
    bool isSure(bool isSelf) const { return (isSelf ? _data.own : _data.other).isSure; }
    void sendReady(); // from now on his offer is final
    void onSureDeal();
    void cancelDeal();
    void clearnDealdata();

    std::optional<int> getDealTime() const; // seconds since it began, nothing while there is none
    void setPrepareText(Label* label) { _prepareText = label, showTexts(); }
    void setTimeText(Label* label) { _timeText = label, showTexts(); }
    void setTimeText2(Label* label) { _timeText2 = label, showTexts(); }

private:
    void onGCTradeInviteNotify(const GCTradeInviteNotify& invitation);
    void onGCTradeDataNotify(const GCTradeDataNotify& data);
    void onGCTradeEndNotify(const GCTradeEndNotify& end);
    void onItemChange(const GCItemChangeNotify&) { followItems(); }
    void onBagSort(const GCBagSortRsp&) { followItems(); }
    void onNetStatus(const NetStatusEvent& event);
    void onScreenClosed(const std::string& screen);
    void answer(const PlayerId& playerId, bool isAccepted, bool isBusy = false);
    void followItems();
    void changed();
    void closeScreens();
    void showTexts();
    void startClock(bool start);

    GCTradeDataNotify _data;
    std::vector<DealItem> _items;
    std::map<int, std::int64_t> _money;
    std::optional<Dealer> _dealer;
    std::optional<double> _begunAt; // by the running clock
    Weak<Label> _prepareText, _timeText, _timeText2;
    PlayerId _asksHim; // whose question he hasn't answered
    int _left = 0;     // the swap that he has left last
    bool _isDealing = false, _sentReady = false, _agreed = false;
};

} // namespace zk
