/*
 * Shows the ranking of the duels of two against four by points, with the player's own place below
 * it. The own line is written on load from what PvpAcrossManager already holds, while the list
 * stays empty until the server answers the request. The list draws from the players kept in the
 * module, so they are replaced before it is shown again.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"
#include "state/battle/PvpAcrossManager.h"

namespace zk {
namespace {

constexpr Size Row{612, 46};
constexpr float Columns[] = {56, 226, 410, 544};

// Who has most points in the duels of two against four, and the player's own place.
class PVPAcrossScordRankModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&PVPAcrossScordRankModule::onRanking, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // Drops what an earlier opening left, so that old rows do not show while the new answer is
        // on its way.
        _players.clear();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &PVPAcrossScordRankModule::onClose});
        auto* window =
            _root->add<Window>(Size{670, 580}, "word/juezhanhuashan_zi_jifenpaihangbang.png", WindowType::SecondLevel);
        window->onClose({this, &PVPAcrossScordRankModule::onClose});
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{624, 400})->pos(0, 24);
        const std::string_view heads[] = {"pvpacrossready_paiMing", "pvpacrossready_xingMing",
                                          "pvpacrossready_fightCount2", "pvpacrossready_zhiFeng"};
        // The columns count from a row's left edge and the heads from the window's middle: 56
        // becomes 56 - 306 = -250.
        for (int i = 0; i < 4; ++i)
            window->add<Label>(L(heads[i]), 20, Palette::COLOR_NEW_6)->pos(Columns[i] - Row.width / 2, 202);
        _list = window->add<ListView>(Size{Row.width, 356}, Row.height);
        _list->gap(4)->anchor(.5f, .5f)->pos(0, 4);
        _list->rows({this, [this] { return int(_players.size()); }}, {this, &PVPAcrossScordRankModule::fillRow});
        addOwn(window);
        // Sent last, when the list that the answer fills has been built.
        request(CGGet2v4RankReq{});
    }

private:
    void addOwn(Node* window) {
        const GCGet2v4InfoRsp& own = the<PvpAcrossManager>().get2v4Info();
        // A rank of 0 or less means no place yet, and then both place and points stay blank after
        // their labels.
        auto text = [&own](int value) { return own.rank > 0 ? std::to_string(value) : ""; };
        window->add<Label>(L("pvpacrossready_myRank"), 20, Palette::COLOR_NEW_6)->pos(0, -196);
        window->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{Row.width, 44})->pos(0, -236);
        window->add<Label>(L("pvpacrossready_myRank") + ": " + text(own.rank), 20, Palette::COLOR_NEW_5)
            ->pos(-150, -236);
        window->add<Label>("积分：" + text(own.score), 20, Palette::COLOR_NEW_5)->pos(150, -236);
    }
    void onRanking(const GCGet2v4RankRsp& answer) {
        _players = answer.playerList;
        // Must come before the list is shown, as it counts its rows from what is left. Places
        // follow from the row's index, so points of 40, 0 and 25 appear as places 1 and 2.
        std::erase_if(_players, [](const DuelFighter& player) { return player.score == 0; });
        _list->show();
    }
    void fillRow(ListRow& row) {
        // Row indices start at 1, which also makes them fit to be shown as the place.
        const DuelFighter& player = _players[std::size_t(row.index() - 1)];
        const std::string texts[] = {std::to_string(row.index()), PvpAcrossManager::getSelverRoleName(player),
                                     std::to_string(player.battleCount), std::to_string(player.score)};
        // A row may be filled again for another player, and without this the new labels would lie
        // over the old ones.
        row.removeChildren();
        row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Row)->anchor(0, 0);
        for (int i = 0; i < 4; ++i) row.add<Label>(texts[i], 18, Palette::COLOR_NEW_5)->pos(Columns[i], Row.height / 2);
    }

    std::vector<DuelFighter> _players;
    Ref<ListView> _list;
};

} // namespace
ZK_MODULE(PVPAcrossScordRankModule)
} // namespace zk
