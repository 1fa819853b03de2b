/*
 * Shows the ranking of the players as a list under a single heading. doLoad builds an empty list
 * and sends the request; the answer comes to onRanking, which fills _ranking and switches between
 * the rows and the notice that nobody is ranked. Both fillRow and onRow look up their player in
 * _ranking by the row's index, so the vector and the shown list have to change together.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/CheckRole.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/activity/RankRow.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/Duel.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr Size Head{612, 38}, List{600, 225}, Row{600, 55};
constexpr float HeadSize = 24; // of its text, whose words stand over the columns
// Column positions within a row. The heading is one translated string, so moving a column here
// does not move its word above.
constexpr float Career = 92, Name = 186, Guild = 324, Power = 444, Score = 564;

// How the players stand in the guilds' fight for bosses. A tap shows who it is.
class GrabBossRankPanel : public BasePage {
public:
    using BasePage::BasePage;

protected:
    void registerAll(bool isRegister) override { registerCmd(&GrabBossRankPanel::onRanking, isRegister); }

    void doLoad(const Data&) override {
        _root->removeChildren();
        // The list counts its rows from this vector; cleared, it stays empty until the new answer.
        _ranking.clear();
        auto* head = _root->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Head)->pos(0, 134);
        head->add<Label>(L("grabbossrank_title"), HeadSize, COLOR_NEW_6)->pos(Head.width / 2, Head.height / 2);
        _list = _root->add<ListView>(List, Row.height);
        _list->anchor(.5f, .5f)->pos(0, -8);
        _list->rows({this, [this] { return int(_ranking.size()); }}, {this, &GrabBossRankPanel::fillRow});
        _list->onRowTap({this, &GrabBossRankPanel::onRow});
        _nobody = _root->add<Label>(L("grabbossrank_wushangbang"), 22, COLOR_Q_2);
        // Hidden while the answer is on its way, so that an empty list is not yet taken for an
        // empty ranking.
        _nobody->visible(false);
        request(CGGetPVPRankReq{});
    }

private:
    void onRanking(const GCGetPVPRankRsp& answer) {
        // A ranking in which all scores are 0 counts as empty. One score is enough to show the
        // full list: 7, 0, 0 gives three rows.
        bool hasScores = std::ranges::any_of(answer.playerList, [](const DuelRankRow& row) { return row.score != 0; });
        _ranking = hasScores ? answer.playerList : std::vector<DuelRankRow>{};
        _nobody->visible(!hasScores);
        _list->show();
    }

    static bool isOwn(const DuelRankRow& row) { return row.playerId == the<RoleManager>().getPlayerId(); }

    void fillRow(ListRow& row) {
        const DuelRankRow& who = _ranking[std::size_t(row.index()) - 1];
        const PlayerRecord* player = the<RoleManager>().getHumanData();
        // Players without a guild all have an empty name, which must not make them guildmates of
        // each other.
        bool isGuildmate = player && !who.gangName.empty() && who.gangName == player->getGangName();
        fillRank(row, who.rank,
                 {{Name, who.roleName},
                  {Guild, who.gangName, isGuildmate ? COLOR_Q_11 : COLOR_NEW_5},
                  {Power, std::to_string(who.power)},
                  {Score, std::to_string(who.score), COLOR_Q_3}},
                 isOwn(who), Row);
        row.add<Sprite>(GameUtil::getCareerImage(who.career))->scale(.5f)->pos(Career, Row.height / 2);
    }

    void onRow(ListRow& row, Point) {
        const DuelRankRow& who = _ranking[std::size_t(row.index()) - 1];
        // The player's own row opens his own page; another row hands over id and name to look that
        // player up.
        if (isOwn(who)) the<ModuleManager>().openOrTell("Role");
        else the<ModuleManager>().openOrTell(CheckRoleData{who.playerId, who.roleName});
    }

    std::vector<DuelRankRow> _ranking;
    ListView* _list = nullptr;
    Label* _nobody = nullptr;
};

} // namespace

ZK_PAGE(GrabBossRankPanel)

} // namespace zk
