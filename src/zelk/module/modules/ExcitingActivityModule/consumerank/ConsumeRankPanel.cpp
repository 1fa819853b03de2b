/*
 * Asks the server for the ranking by gold spent, thins out the answer and hands it to the base
 * page to show. The thinning depends on the player's own rank and on where the prize tiers of the
 * activity's configuration end. Along with the rows go the player count from the answer, the
 * closing time and the gold needed for each of the first three places.
 */
#include "core/Language.h"
#include "module/common/activity/RankingPage.h"
#include "state/activity/OpenActivityManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

// Who has spent the most gold while the activity runs. Of the places before the player's own only those are listed
// that tell him what comes next: the first three, and the last one of each prize.
class ConsumeRankPanel : public RankingPage {
public:
    explicit ConsumeRankPanel(Node* container)
        : RankingPage(container, {.headings = langText("consumerank_paimingbiaoti")}) {}

protected:
    void registerAll(bool isRegister) override {
        RankingPage::registerAll(isRegister);
        registerCmd(&ConsumeRankPanel::onGCConsumeRankDataRsp, isRegister);
    }
    bool ask() override { return request(CGConsumeRankDataReq{activityId()}), true; }

    std::string rules() const override {
        bool isMerged = cfg().activityType == OpenActivityManager::kCombineConsumeRank;
        return L(isMerged ? "consumerank_huodongshuoming_hefu" : "consumerank_huodongshuoming");
    }

private:
    void onGCConsumeRankDataRsp(const GCConsumeRankDataRsp& told) {
        constexpr int First = 3;
        const auto& tiers = cfg().reward;
        std::vector<RankRow> places = told.rankList;
        auto own = std::ranges::find(places, the<RoleManager>().getPlayerId(), &RankRow::playerId);
        int last = places.empty() ? 0 : places.back().rank;
        // A player who isn't listed is taken to stand just behind the last tier: with tiers up to
        // 20 he counts as 21. Without tiers the last listed rank serves, and an empty list gives
        // 0. Only the number is kept, since erasing below invalidates the iterator.
        int rank = own != places.end() ? own->rank : tiers.empty() ? last : tiers.back().rankRange.last + 1;
        std::erase_if(places, [&](const RankRow& place) {
            bool endsTier = std::ranges::any_of(
                tiers, [&](const ActivityReward& tier) { return tier.rankRange.last == place.rank; });
            // With tiers ending at 3, 10 and 20 and the player at 15, ranks 4 to 9 and 11 to 14
            // go, while 10 and everything from 15 on stay. The last listed place is kept too.
            return place.rank > First && place.rank < rank && place.rank != last && !endsTier;
        });
        const auto& other = cfg().otherParam;
        auto needs = [](std::int64_t gold) { return L("rechargerank_xuxiaofeiduoshao", gold); };
        showRanks(std::move(places), told.number, the<OpenActivityManager>().getCloseTime(activityId()),
                  {needs(other.firstRankGold), needs(other.secondRankGold), needs(other.thirdRankGold)});
    }
};
ZK_PAGE(ConsumeRankPanel)

} // namespace zk
