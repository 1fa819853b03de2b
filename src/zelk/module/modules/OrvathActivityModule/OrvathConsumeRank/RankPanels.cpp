/*
 * Draws two ranking pages, one for gold consumed and one for gold recharged, from a single
 * template. The constructor lays out a heading, three rows and the player's own line; the texts
 * and prizes are filled in by draw(). ask() sends the Request, and draw() reads the matching
 * Answer from the manager, so the two template arguments must belong together. The subclasses
 * differ in those types, the title, the captions and the countdown colour.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/item/RewardRow.h"
#include "module/modules/OrvathActivityModule/CelebrationPage.h"
#include "module/util/Palette.h"
#include "state/activity/OrvathActivityManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr int Places = 3;
constexpr Size Head{580, 34}, Row{580, 80};
// Row i stands at FirstY - Step * i, which gives 36, -48 and -132. Rows are 80 high and 84 apart,
// so a gap of 4 remains. Heading and rows share the X values, which keeps the columns in line.
constexpr float HeadY = 98, FirstY = 36, Step = 84, PlaceX = 60, PrizeX = 280, LeaderX = 500;
constexpr std::int64_t Day = 86400;

} // namespace

// The first three places of a ranking by gold, who holds them, and what they get. It ends a day before the activity.
template <class Answer, class Request> class OrvathRankPage : public CelebrationPage {
public:
    OrvathRankPage(Node* container, std::string_view title, std::string_view amount, std::string_view hint,
                   std::string_view overColor)
        : CelebrationPage(container, title), _amountCaption(amount), _overColor(overColor) {
        auto* head = _root->add<Sprite9>("image/orvathshengdian_kuang2.png", Head)->pos(0, HeadY);
        head->add<Sprite>("word/orvathshengdian_paihang.png")->pos(PlaceX, Head.height / 2);
        head->add<Sprite>("word/orvathshengdian_jiangli.png")->pos(PrizeX, Head.height / 2);
        head->add<Sprite>("word/orvathshengdian_lingxianmingdan.png")->pos(LeaderX, Head.height / 2);
        for (int i = 0; i < Places; ++i) {
            auto* row = _root->add<Sprite9>("image/orvathshengdian_kuang3.png", Row)->pos(0, FirstY - Step * float(i));
            row->add<Label>(L("orvath_mingci"), 20, COLOR_NEW_12)->pos(PlaceX, Row.height / 2);
            // The digit sits at the same point as the label and is added after it, so the two read
            // as one. File names count from 1, hence i + 1.
            row->add<Sprite>("word/orvathshengdian_shuzi_" + std::to_string(i + 1) + ".png")
                ->pos(PlaceX, Row.height / 2);
            _prizes[i] = row->add<RewardRow>(RewardRowOptions{.scale = .85f, .mostWidth = 300});
            _prizes[i]->pos(PrizeX, Row.height / 2);
            _leaders[i] = row->add<Label>("", 18, COLOR_NEW_12)->pos(LeaderX, Row.height / 2);
        }
        _own = _root->add<RichText>("", 18, COLOR_NEW_12)->anchor(.5f, .5f)->pos(0, -184);
        _root
            ->add<RichText>(L("orvath_weixintishi") + "#00ff00" + L(hint) + "#fffbe5" + L("orvath_weixintishitip2") +
                                L("orvath_huodongjieshu"),
                            16, COLOR_NEW_12)
            ->anchor(.5f, .5f)
            ->pos(0, -207);
    }

protected:
    void registerAll(bool isRegister) override {
        CelebrationPage::registerAll(isRegister);
        drawOn<Answer>(isRegister);
    }
    // The comma sends the request first and then yields true, whatever the request itself returns.
    bool ask() override { return request(Request{activityId()}), true; }

    void draw() override {
        const auto* known = the<OrvathActivityManager>().data<Answer>();
        // Until an answer has come the rows stay as the constructor left them.
        if (!known) return;
        for (int i = 0; i < Places; ++i) {
            const auto& rewards = cfg().reward;
            // rewards[0] belongs to the first place. If the table has fewer than three entries,
            // the remaining rows are not given a prize.
            if (i < int(rewards.size())) _prizes[i]->show(rewards[std::size_t(i)].prize);
            // Looked up by rank and not by position, so the list need not be sorted, and a place
            // that nobody holds shows the placeholder text.
            auto leader = std::ranges::find(known->rankList, i + 1, &RankRow::rank);
            _leaders[i]->text(leader == known->rankList.end() ? "暂无" : leader->roleName);
        }
        // The player's rank comes from the same list, so one who is missing from it reads as
        // unranked, while the amount after it is shown either way.
        auto own = std::ranges::find(known->rankList, the<RoleManager>().getPlayerId(), &RankRow::playerId);
        std::string rank = own == known->rankList.end() ? "未上榜" : std::to_string(own->rank);
        _own->set(L("orvath_wodepaiming") + "#f7b71e" + rank + "　　#fffbe5" + _amountCaption + "#f7b71e" +
                  std::to_string(known->number));
        // Takes the last day off the count: a closeTime of 90000 gives 3600, and one of 86400 or
        // less gives 0 rather than a negative number.
        countTo(known->closeTime > Day ? known->closeTime - Day : 0, _overColor);
    }

private:
    std::string _amountCaption;
    // A view and not a copy, so the text passed in must outlive the page. Both subclasses pass
    // literals, which do.
    std::string_view _overColor;
    RewardRow* _prizes[Places];
    Label* _leaders[Places];
    RichText* _own;
};

class OrvathConsumeRank : public OrvathRankPage<GCConsumeRankExtraRsp, CGConsumeRankExtraReq> {
public:
    explicit OrvathConsumeRank(Node* container)
        : OrvathRankPage(container, "word/orvathshengdian_xiaofeipaihang.png", "消耗元宝：", "orvath_weixintishitip1",
                         "#ff5a46") {}
};
ZK_PAGE(OrvathConsumeRank)

class RechargeRank : public OrvathRankPage<GCChargeRankExtraRsp, CGChargeRankExtraReq> {
public:
    explicit RechargeRank(Node* container)
        : OrvathRankPage(container, "word/orvathshengdian_chongzhipaihang.png", "充值元宝：", "orvath_weixintishitip3",
                         "#00ff00") {}
};
ZK_PAGE(RechargeRank)

} // namespace zk
