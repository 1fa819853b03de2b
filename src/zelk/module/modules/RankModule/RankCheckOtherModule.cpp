/*
 * Opens a window with the wings or the magic weapon of another player. doLoad points the shared
 * GrowthSystemManager at that player, shows the growth page in the middle of the window and then
 * asks the server for the data that belongs to the kind of ranking.
 */
#include "core/Questions.h"
#include "loaddata/Partner.h"
#include "loaddata/Rank.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/TitleInMiddle.h"
#include "state/growth/GrowthSystemManager.h"

namespace zk {

ZK_ASKS(CGOtherPlayerWingedLevelReq)

namespace {

constexpr Size WindowSize{1120, 690};

// The wings or the magic weapon of a player who stands in their ranking.
class TrainingModule : public UIModule {
protected:
    void build() override {
        auto* window =
            _root->add<Window>(WindowSize, "word/xiulian_zi_xiulian.png", WindowType::FirstLevel, TitleInMiddle);
        window->onClose({this, &TrainingModule::onClose});
        Rect room = window->area();
        _place = window->add<Node>()->pos(room.x + room.width / 2, room.y + room.height / 2);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &TrainingModule::onClose});
        auto asked = loadData.as<TrainingData>();
        bool isWing = asked.rankType == RankType::wingType;
        // A ranking of another kind leaves the window open but empty, and the manager is not
        // touched.
        if (!isWing && asked.rankType != RankType::magicWpType) return;
        the<GrowthSystemManager>().lookAt(asked.playerId);
        _pages.show(
            "GrowUpPanel", _place.get(),
            Data(CheckGrowthData{asked.playerId, isWing ? GrowthSystemType::E_ROLE_WING : GrowthSystemType::E_FA_QI}));
        // Without a player id the page is still shown, but there is nobody to ask the server
        // about.
        if (asked.playerId.empty()) return;
        if (isWing) request(CGOtherPlayerWingedLevelReq{asked.playerId});
        else request(CGGetPlayerMagicWeaponDataReq{asked.playerId});
    }

private:
    Ref<Node> _place;
};
ZK_MODULE(TrainingModule)

} // namespace
} // namespace zk
