/*
 * Shows the outcome of the fight: the names of the three best guilds and the player's prizes.
 * build makes the fixed parts once and has to run before doLoad, which writes into _guilds. doLoad
 * gathers the prizes in prizesOf from guild rank, extra prize and personal rank, and showPrizes
 * lays them out as a row or a list. The window, the confirm button and the show effect are all
 * given this class's onClose, so closing also leaves the copy.
 */
#include "base/PlayerText.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Boss.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/item/RewardRow.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/copy/CopyManager.h"
#include "state/people/GangManager.h"
#include "tables/GrabBoss.h"

namespace zk {
namespace {

using namespace Palette;

constexpr Size Frame{460, 420}, Prizes{380, 102}, PrizeList{350, 85};
constexpr std::size_t MostInRow = 4;

// The guilds' fight for bosses is over: who was best, and what the player gets. Who closes it leaves the copy.
class GrabBossResultModule : public UIModule {
protected:
    void build() override {
        auto* window = _root->add<Window>(Frame, "word/bangpai_zi_shachangzhengbajieshu.png", WindowType::SecondLevel);
        window->onClose({this, &GrabBossResultModule::onClose});
        _guilds = window->add<RichText>("", 20, COLOR_NEW_5)->wrap(300)->lineSpacing(5);
        _guilds->pos(0, 92);
        window->add<Label>(L("copy_grab_boss_gang_reward"), 20, COLOR_NEW_6)->pos(0, 30);
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Prizes)->pos(0, -38);
        window->add<Button>(UIUtil::YELLOW_FLOWER, L("teamSure"))
            ->size(170, 58)
            ->pos(0, -142)
            ->onTap({this, [this](Button*) { onClose(); }});
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const auto& result = loadData.as<GrabBossResultData>();
        auto guild = [&](std::size_t rank) {
            // Ranks count from 0 here, and a missing guild gives an empty name: with two guilds
            // guild(2) is "". The name is a copy because makePlainName changes it in place.
            std::string name = rank < result.gangInfoList.size() ? result.gangInfoList[rank] : "";
            makePlainName(name);
            return name;
        };
        _guilds->set(L("copy_grab_boss_result_gang_list", guild(0), guild(1), guild(2)));
        showPrizes(prizesOf(result));
        the<UIManager>().addUIShowEffect(_root.get(), {this, &GrabBossResultModule::onClose});
    }

private:
    using ByRank = std::vector<std::vector<Reward>>;

    static std::vector<Reward> prizesOf(const GrabBossResultData& result) {
        std::vector<Reward> all;
        // Ranks count from 1 here, so rank 2 takes prizes[1]. A rank of 0 or beyond the table adds
        // nothing, which lets the calls below pass on ranks unchecked.
        auto add = [&](const ByRank& prizes, int rank) {
            if (rank < 1 || rank > int(prizes.size())) return;
            const auto& own = prizes[std::size_t(rank) - 1];
            all.insert(all.end(), own.begin(), own.end());
        };
        const auto* prizes = require<GrabBossConfig>().find(1);
        if (prizes) add(prizes->gangRankPrize, result.gangRankIndex);
        // Two steps: the index from the result picks the table row, and the guild's rank picks the
        // prizes within it.
        if (const auto* extra = require<GrabBossPrizeConfig>().find(result.extraPrizeIndex))
            add(extra->extraPrize, result.gangRankIndex);
        // Personal prizes exist only for the first three guilds, and each of these has its own
        // table. The third player of the second guild gets secondGangPrize[2]; a player of the
        // fourth guild gets none.
        if (prizes && result.gangRankIndex == 1) add(prizes->fistGangPrize, result.personalRankIndex);
        if (prizes && result.gangRankIndex == 2) add(prizes->secondGangPrize, result.personalRankIndex);
        if (prizes && result.gangRankIndex == 3) add(prizes->thirdGangPrize, result.personalRankIndex);
        // The guild's rate is applied to the whole collection first, and the items are merged
        // after that. The merged count is what showPrizes goes by.
        return GameUtil::mergeItems(the<GangManager>().atRewardRate(all));
    }

    void showPrizes(const std::vector<Reward>& prizes) {
        // Up to four prizes stand as a centred row; from five on they go into a list that scrolls
        // sideways in the same place.
        if (prizes.size() <= MostInRow) {
            _root->add<RewardRow>()->show(prizes)->pos(0, -38);
            return;
        }
        auto* list = _root->add<ListView>(PrizeList, 87, ListView::Horizontal);
        list->anchor(.5f, .5f)->pos(0, -38);
        UIUtil::addItemOnList(list, prizes, 10);
    }

    void onClose() {
        // Leaves the copy before the base class closes the window.
        the<CopyManager>().leave();
        UIModule::onClose();
    }

    RichText* _guilds = nullptr;
};

} // namespace

ZK_MODULE(GrabBossResultModule)

} // namespace zk
