/*
 * Shows two duel rankings as lists of four columns, filled once the server answers. A shared base
 * draws the heads, the rows and a notice for an empty ranking, while the two pages ask for their
 * ranking on load and turn the answer into the base's places. New places are handed over through
 * show, which keeps list and notice in step with the same data.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "loaddata/CheckRole.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/activity/RankRow.h"
#include "module/util/Palette.h"
#include "protocol/Duel.h"
#include "state/battle/PvpAcrossManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr Size Row{720, 57};
constexpr float Columns[] = {52, 240, 450, 630};

// The ranking of a duel. A tap shows who it is.
class DuelRankPanel : public BasePage {
protected:
    struct Place {
        int rank;
        PlayerId playerId;
        std::string name, second;
        int score;
    };

    DuelRankPanel(Node* container, std::string_view nameKey, std::string_view secondKey) : BasePage(container) {
        const std::string_view heads[] = {"Promote_mingCi", nameKey, secondKey, "towerdefensecopy_jifen"};
        // Columns are measured from a row's left edge but the heads from the middle of the panel,
        // so half the row's width comes off: 52 becomes 52 - 360 = -308.
        for (int i = 0; i < 4; ++i)
            _root->add<Label>(L(heads[i]), 20, Palette::COLOR_NEW_6)->pos(Columns[i] - Row.width / 2, 192);
        _list = _root->add<ListView>(Size{Row.width, 370}, Row.height);
        _list->anchor(.5f, .5f)->pos(0, -12);
        // The count is read from _places at the time the list asks for it, so a new ranking needs
        // no new callbacks.
        _list->rows({this, [this] { return int(_places.size()); }}, {this, &DuelRankPanel::fillRow});
        _list->onRowTap({this, &DuelRankPanel::onRow});
        // Hidden until an answer has come, so that waiting for one does not look like an empty
        // ranking.
        _nobody = _root->add<Label>(L("pvp_rank_meishangbang"), 22, Palette::COLOR_Q_2);
        _nobody->visible(false);
    }

    // Emptying the places through show turns the notice on, so it has to be hidden afterwards; the
    // other way round it would stay visible.
    void onUnload() override { show({}), _nobody->visible(false); }

    void show(std::vector<Place> places) {
        // The list takes its row count and contents from _places, so these are replaced before it
        // is shown again.
        _places = std::move(places);
        _nobody->visible(_places.empty());
        _list->show();
    }

private:
    static bool isOwn(const Place& place) { return place.playerId == the<RoleManager>().getPlayerId(); }
    void fillRow(ListRow& row) {
        // The list counts its rows from 1, the vector from 0.
        const Place& place = _places[std::size_t(row.index() - 1)];
        fillRank(row, place.rank,
                 {{Columns[1], place.name}, {Columns[2], place.second}, {Columns[3], std::to_string(place.score)}},
                 isOwn(place), Row);
    }
    // The player's own row leads to his role module; another's carries the id and name to look up.
    void onRow(ListRow& row, Point) {
        const Place& place = _places[std::size_t(row.index() - 1)];
        if (isOwn(place)) the<ModuleManager>().openOrTell("Role");
        else the<ModuleManager>().openOrTell(CheckRoleData{place.playerId, place.name});
    }

    Ref<ListView> _list;
    Ref<Label> _nobody;
    std::vector<Place> _places;
};

} // namespace

class PVPRankPanel : public DuelRankPanel {
public:
    explicit PVPRankPanel(Node* container) : DuelRankPanel(container, "new_xingming", "copy_new_zhanli") {}

protected:
    void registerAll(bool isRegister) override { registerCmd(&PVPRankPanel::onRanking, isRegister); }
    void doLoad(const Data&) override { request(CGGetPVPRankReq{}); }

private:
    // With one score all are shown, also those without any.
    void onRanking(const GCGetPVPRankRsp& answer) {
        std::vector<Place> places;
        // If no score differs from 0, places stays empty and show puts up the notice instead of
        // rows.
        if (std::ranges::any_of(answer.playerList, [](const auto& row) { return row.score != 0; }))
            for (const DuelRankRow& row : answer.playerList)
                places.push_back({row.rank, row.playerId, row.roleName, std::to_string(row.power), row.score});
        show(std::move(places));
    }
};
ZK_PAGE(PVPRankPanel)

class PVPAcrossRankPanel : public DuelRankPanel {
public:
    explicit PVPAcrossRankPanel(Node* container)
        : DuelRankPanel(container, "new_wanjia", "pvpacrossready_fightCount2") {}

protected:
    void registerAll(bool isRegister) override { registerCmd(&PVPAcrossRankPanel::onRanking, isRegister); }
    void doLoad(const Data&) override { request(CGGet2v4RankReq{}); }

private:
    // Fighters with a score of 0 are left out, and places are counted over those kept, in the
    // order of the answer: scores of 30, 0 and 20 give places 1 and 2. A reordered answer would
    // therefore change the places shown.
    void onRanking(const GCGet2v4RankRsp& answer) {
        std::vector<Place> places;
        for (const DuelFighter& row : answer.playerList)
            if (row.score != 0)
                places.push_back({int(places.size()) + 1, row.playerId, PvpAcrossManager::getSelverRoleName(row),
                                  std::to_string(row.battleCount), row.score});
        show(std::move(places));
    }
};
ZK_PAGE(PVPAcrossRankPanel)

} // namespace zk
