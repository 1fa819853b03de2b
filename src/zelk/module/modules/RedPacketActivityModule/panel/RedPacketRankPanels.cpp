/*
 * Sets up two ranking pages that differ in the message they send, the answer they wait for and the
 * texts around the list. On each, ask() sends the request with the activity's id, the handler
 * signed up in registerAll takes the answer, and showRanks of the base page gets the ranks, the
 * number and the closing time from it. Neither page keeps any state of its own.
 */
#include "core/Language.h"
#include "module/common/activity/RankingPage.h"
#include "protocol/RedPacket.h"

namespace zk {
namespace {

constexpr std::string_view BoundGold = "#common2plist/icon_bangdingyuanbao.png";

} // namespace

// The rankings of the red-packet weekend: by what is spent, and by what red packets have brought.
class RedPacketConsumeRankPanel : public RankingPage {
public:
    explicit RedPacketConsumeRankPanel(Node* container)
        : RankingPage(container,
                      {.headings = langText("redpacket_consumepaimingbiaoti"),
                       .ownRank = langText("redpacket__myrank"),
                       .ownAmount = langText("redpacket__unpack_get"),
                       .icon = BoundGold},
                      "word/xiaofeipaihang_xuanchuandi.png") {}

protected:
    void registerAll(bool isRegister) override {
        // The base gets the same flag, so that its own handlers come and go together with the one
        // added here.
        RankingPage::registerAll(isRegister);
        registerCmd(&RedPacketConsumeRankPanel::onGCFoolRankDataRsp, isRegister);
    }
    // The comma sends the request first and then yields true, whatever the request itself gives
    // back.
    bool ask() override { return request(CGFoolRankDataReq{activityId()}), true; }
    std::string rules() const override { return L("redpacket__consumepaimingrule"); }
    void onGCFoolRankDataRsp(const GCFoolRankDataRsp& told) { showRanks(told.rankList, told.number, told.closeTime); }
};
ZK_PAGE(RedPacketConsumeRankPanel)

class RedPacketProfitRankPanel : public RankingPage {
public:
    explicit RedPacketProfitRankPanel(Node* container)
        : RankingPage(container,
                      {.headings = langText("redpacket_benefitpaimingbiaoti"),
                       .ownRank = langText("redpacket__myrank"),
                       .ownAmount = langText("redpacket__get_money"),
                       .icon = BoundGold},
                      "word/shouyipaihang_xuanchuandi.png") {}

protected:
    void registerAll(bool isRegister) override {
        RankingPage::registerAll(isRegister);
        registerCmd(&RedPacketProfitRankPanel::onGCRedBagRankRsp, isRegister);
    }
    // Asks for the ranks by profit; the answer must be the type that registerAll names above, or
    // the list stays unfilled.
    bool ask() override { return request(CGRedBagRankReq{activityId()}), true; }
    std::string rules() const override { return L("redpacket__benefitpaimingrule"); }
    void onGCRedBagRankRsp(const GCRedBagRankRsp& told) { showRanks(told.rankList, told.number, told.closeTime); }
};
ZK_PAGE(RedPacketProfitRankPanel)

} // namespace zk
