#include "core/Language.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/common/ActivityHead.h"
#include "module/common/ActivityPage.h"
#include "module/common/RankBoard.h"
#include "protocol/RedPacket.h"

namespace zk {
namespace {

constexpr float HeadHeight = 92, Gap = 6, Lists = ActivityPage::Room.height - HeadHeight - Gap;
constexpr Size Board{345, Lists}, Tier{256, 100};
constexpr std::int64_t Day = 86400;

struct Texts {
    std::string_view headings, amount, rules;
};

} // namespace

// A ranking of the red-packet weekend with what its places pay. It ends a day before the activity.
class RedPacketRankPanel : public ActivityPage {
public:
    RedPacketRankPanel(Node* container, const Texts& texts) : ActivityPage(container) {
        _head = _root->add<ActivityHead>(Size{Room.width, HeadHeight})->pos(0, (Room.height - HeadHeight) / 2);
        _head->button(L("consumerank_huodongxiangqing"),
                      {this, [rules = texts.rules] { the<ModuleManager>().openOrTell(HelpInfoData{{L(rules)}}); }});
        float y = -(HeadHeight + Gap) / 2;
        std::string headings = L(texts.headings), rank = L("redpacket__myrank"), amount = L(texts.amount);
        _board = _root->add<RankBoard>(Board, RankBoardOptions{.headings = headings,
                                                               .ownRank = rank,
                                                               .ownAmount = amount,
                                                               .icon = "#common2plist/icon_bangdingyuanbao.png",
                                                               .placeHeight = 46});
        _board->pos((Board.width - Room.width) / 2, y);
        _rewards = _root->add<ListView>(Size{Tier.width, Lists}, Tier.height)->gap(4)->delayCreate();
        _rewards->pos((Room.width - Tier.width) / 2, y);
    }
    void hidePage() override {
        ActivityPage::hidePage();
        askAgain(); // others go on meanwhile
    }

protected:
    void draw() override {
        _head->show(cfg())->until(double(_end), L("redpacket__countdown"));
        _rewards->rows({this, [this] { return rankRewardCount(cfg()); }},
                       {this, [this](ListRow& row) { fillRankReward(row, cfg(), Tier); }});
    }
    template <class Answer> void take(const Answer& answer) {
        _end = answer.closeTime > Day ? answer.closeTime - Day : 0;
        _board->show(answer.rankList, answer.number);
        arrived();
    }

private:
    ActivityHead* _head;
    RankBoard* _board;
    ListView* _rewards;
    std::int64_t _end = 0;
};

// By what is spent.
class RedPacketConsumeRankPanel : public RedPacketRankPanel {
public:
    explicit RedPacketConsumeRankPanel(Node* container)
        : RedPacketRankPanel(container, {"redpacket_consumepaimingbiaoti", "redpacket__unpack_get",
                                         "redpacket__consumepaimingrule"}) {}

protected:
    void registerAll(bool isRegister) override {
        RedPacketRankPanel::registerAll(isRegister);
        registerCmd(&RedPacketConsumeRankPanel::take<GCFoolRankDataRsp>, isRegister);
    }
    bool ask() override { return request(CGFoolRankDataReq{activityId()}), true; }
};

// By what red packets have brought.
class RedPacketProfitRankPanel : public RedPacketRankPanel {
public:
    explicit RedPacketProfitRankPanel(Node* container)
        : RedPacketRankPanel(
              container, {"redpacket_benefitpaimingbiaoti", "redpacket__get_money", "redpacket__benefitpaimingrule"}) {}

protected:
    void registerAll(bool isRegister) override {
        RedPacketRankPanel::registerAll(isRegister);
        registerCmd(&RedPacketProfitRankPanel::take<GCRedBagRankRsp>, isRegister);
    }
    bool ask() override { return request(CGRedBagRankReq{activityId()}), true; }
};

ZK_PAGE(RedPacketConsumeRankPanel)
ZK_PAGE(RedPacketProfitRankPanel)

} // namespace zk
