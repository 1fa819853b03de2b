#pragma once
#include "core/Processable.h"
#include "protocol/Bag.h"
#include "protocol/Copy.h"
#include "protocol/Love.h"
#include "protocol/Player.h"
#include "tables/Love.h"

#include <optional>
#include <set>

namespace zk {

// The player's marriage, and what he and his spouse grow together.
class LoveManager : public BaseManager {
public:
    enum Type : int { Info = 1, Ring, Tie, Flower, Copy, Birth }; // tabs of the love screen

    void registerAll(bool isRegister) override;
    void clear() override;

    bool isMarry() const;
    bool isDivorece() const; // after a marriage; what has grown stays
    int getMarryLimitLevel() const { return config().limitLevel; }
    int getMarryHoneyValue() const { return config().honeyValue; }
    ItemId getMarryRingId() const { return config().marryRingItemId; }
    ItemId getLoveRingId() const { return config().loveRingItemId; }
    std::vector<MarryConfig*> getMarryConfig() const; // the three rings
    MarryTypeConfig* getProsCfgByType(int type) const;
    std::string getProsNameByType(int type) const;
    std::string getTitleImgByType(int type) const; // "" for none
    // One call for marriage on the world channel every few seconds: what is left of the wait.
    double canSendSeekingMsg(double wait) const;
    std::uint32_t getAnimationNameOfCareer(int career) const; // his figure, dressed for the wedding
    void refreshSeekingMsgTimeStamp();

    // The ring that he wears, of whichever kind.
    int getRingLevel() const; // of the wedding ring that he wears, 0 without one
    std::int64_t getRingExp() const { return _ringExp; }
    std::vector<ItemAttr> getBuffAttr(int ringLevel) const; // what its buff adds
    std::int64_t getUpdateExpBy(int level) const;           // that fills the level
    int getMaxLevel() const;
    std::map<ItemId, int> getRingsStuff() const { return items().ringStuff; } // experience by material

    // The tie and the flower. The last answers of the server are kept.
    const GCGetConjugalTieDataRsp& getTie() const { return _tie; }
    const ConjugalTieConfig::Level* getConjugaltieData(int step, int level) const;
    std::optional<double> getConjugalTieAttrAddRate(int step) const; // nothing past the table
    bool isMaxLoveStepAndLevel() const;
    const GCGetLoveFlowerDataRsp& getFlower() const { return _flower; }
    LoveFlowerConfig* getLoveFlowerData(int level) const;
    std::vector<LoveFlowerConfig*> getLoveFlowerData() const;
    ItemId getLoveFlowerItemId() const { return items().loveFlowerItemId; }
    ItemId getGrowItemId() const { return items().growItemId; }
    ItemId getQualityItemId() const { return items().qualityItemId; }
    std::vector<ItemAttr> getAddAttrByGrowth(int count) const;
    double getAddAttrByQuality(int count) const { return items().qualityRate * count; }
    int getMaxCountGrowByLevel(int level) const;
    int getMaxCountQualityByLevel(int level) const;
    struct ItemUse {
        bool isRed = false;
        int count = 0; // that would have an effect now
        bool isShown = false;
    };
    ItemUse isCanUseTongXinJie() const;  // for its growth
    ItemUse isCanUseYuanYangSuo() const; // and its quality

    // Red dots, by tab.
    bool getRedRedState(int type) const;
    void tellRed() const; // they may have changed
    void checkRingsWidget();
    void checkLoveWidget();
    void checkLoveFlowerWidget();
    void checkCopyWidget(int entriesLeft) { setRed(Copy, isMarry() && entriesLeft > 0); }

private:
    static constexpr double Never = -1e9;
    static const MarryConfig& config();
    static const LoveItemConfig& items();
    void setRed(int type, bool on);

    void onGCGetWeddingRingDataNotify(const GCGetWeddingRingDataNotify& ring) { _ringExp = ring.ringExp; }
    void onGCGetConjugalTieDataRsp(const GCGetConjugalTieDataRsp& tie);
    void onGCGrowConjugalTieLevelRsp(const GCGrowConjugalTieLevelRsp& tie);
    void onGCGetLoveFlowerDataRsp(const GCGetLoveFlowerDataRsp& flower);
    void onGCGrowLoveFlowerRsp(const GCGrowLoveFlowerRsp& flower);
    void onGCLoveFlowerManureRsp(const GCLoveFlowerManureRsp& flower);
    void onGCProposeMarriageNotify(const GCProposeMarriageNotify& proposal);
    void onGCProposeMarriageEchoNotify(const GCProposeMarriageEchoNotify& answer);
    void onGCDivorceMarryNotify(const GCDivorceMarryNotify& wish);
    void onGCDivorceMarryEchoNotify(const GCDivorceMarryEchoNotify& answer);
    void onGCGetMarryRecordRsp(const GCGetMarryRecordRsp& weddings) { markWeddings(weddings.rewardNum); }
    void onGCGetMarryActivityRewardRsp(const GCGetMarryActivityRewardRsp& left) { markWeddings(left.rewardNum); }
    static void markWeddings(int rewards);
    void onGCMarryCopyInviteNotify(const GCMarryCopyInviteNotify& invitation);
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes);
    void onGCItemChangeNotify(const GCItemChangeNotify&);
    void onGCUpdateCopyDataNotify(const GCUpdateCopyDataNotify&);

    std::int64_t _ringExp = 0;
    GCGetConjugalTieDataRsp _tie;
    GCGetLoveFlowerDataRsp _flower;
    std::set<int> _red;
    double _soughtAt = Never;
};

} // namespace zk
