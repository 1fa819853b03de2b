/*
 * Turns the join records of a siege into display rows and lists them in a popup for the local or
 * the cross-server siege. siegePlayerRow() does the conversion and can be called from other files.
 * In the popup, onLocal() and onCross() pass an answer on only if it belongs to the siege on show;
 * showPlayers() then converts the records into _players, from which fillRow() draws. The popup
 * sends no request itself.
 */
#include "module/modules/CopyModule/LocalBattle/SiegePlayers.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/common/NodeUtil.h"
#include "module/modules/CopyModule/LocalBattle/SiegePopup.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/battle/LocalBattleManager.h"
#include "state/battle/ServerBattleManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr float RowHeight = 44;
constexpr Color Green{3, 178, 52, 255}, Red{230, 22, 22, 255}, Blue{3, 77, 178, 255};
constexpr std::string_view Heads[] = {"gang_wan_jia_ming_zi", "serverbattle_suoshuqufu", "serverbattle_shifouzaixian",
                                      "serverbattle_suozaichangjing"};
// Centres of the four columns, in the order of Heads. A zero leaves a column out, heading and
// cells alike, so the local list has no server column.
constexpr float CrossColumns[] = {110, 300, 450, 620}, LocalColumns[] = {110, 0, 290, 470};

} // namespace

// Starts from the words for a player outside the siege's cities, then puts in the city's name if
// his scene is one of them. The server shown is the viewer's own, taken from his record, and stays
// blank while there is no such record.
SiegePlayerRow siegePlayerRow(const SiegeJoinRow& player, bool isCross) {
    const auto& cities = isCross ? the<ServerBattleManager>().getDataCenter().cityList
                                 : the<LocalBattleManager>().getDataCenter().cityList;
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    bool isOnline = player.online > 0;
    SiegePlayerRow row{.name = player.name,
                       .server = human ? GameUtil::getServerPrefix(human->getCurServerId()) : "",
                       .online = L(isOnline ? "gang_zai_xian" : "serverbattle_lixian"),
                       .scene = L(player.curSceneId ? "serverbattle_weizaihuodongchangjing" : "serverbattle_lixian"),
                       .onlineColor = isCross    ? (isOnline ? COLOR_NEW_7 : COLOR_NEW_14)
                                      : isOnline ? Green
                                                 : Red,
                       .sceneColor = isCross ? COLOR_NEW_15 : Red,
                       .zone = player.zone};
    auto city = std::ranges::find(cities, player.curSceneId, &SiegeCity::copyId);
    // Scene 0 is turned away even if the search found something, because a city whose copyId is 0
    // would match it.
    if (!player.curSceneId || city == cities.end()) return row;
    row.scene = city->name;
    if (!isCross) row.sceneColor = Blue;
    return row;
}

namespace {

// Who takes part in a siege, in the server's order. The siege's screen asks for them.
class SiegePlayers : public SiegePopup {
protected:
    void registerAll(bool isRegister) override {
        SiegePopup::registerAll(isRegister);
        registerCmd(&SiegePlayers::onLocal, isRegister);
        registerCmd(&SiegePlayers::onCross, isRegister);
    }
    void doLoad(const Data& loadData) override;

private:
    // Both answers are registered whichever siege is on show, so each handler has to drop the one
    // that isn't its own.
    void onLocal(const GCAskNsJoinListRsp& answer) {
        if (!isCross()) showPlayers(answer.joinList);
    }
    void onCross(const GCGetJoinListRsp& answer) {
        if (isCross()) showPlayers(answer.joinList);
    }
    void showPlayers(const std::vector<SiegeJoinRow>& players);
    void fillRow(ListRow& row);

    std::vector<SiegePlayerRow> _players;
    ListView* _list = nullptr;
};

void SiegePlayers::doLoad(const Data& loadData) {
    SiegePopup::doLoad(loadData);
    // Rows of an earlier opening must not show up in the new list before an answer comes.
    _players.clear();
    // The title is a picture for the cross-server siege and a text key for the local one.
    auto* window =
        NodeUtil::newBgLevel2(_root.get(), {.size = {isCross() ? 780.f : 620.f, 540},
                                            .title = isCross() ? "word/kuafugongchengzhan_zi_cansaiwanjiaxinxi.png"
                                                               : "localbattle_chakancansaimingdan",
                                            .closeFunc = {this, &SiegePlayers::closeSelf}});
    Rect room = window->area();
    auto* paper = window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{room.width, room.height});
    paper->pos(room.middle());
    const float* columns = isCross() ? CrossColumns : LocalColumns;
    for (int i = 0; i < 4; ++i)
        if (columns[i] > 0) paper->add<Label>(L(Heads[i]), 20, COLOR_NEW_6)->pos(columns[i], room.height - 24);
    _list = paper->add<ListView>(Size{room.width - 16, room.height - 56}, RowHeight);
    _list->anchor(0, 0)->pos(8, 8);
    _list->rows({this, [this] { return int(_players.size()); }}, {this, &SiegePlayers::fillRow});
}

// An empty answer changes nothing, so rows already on show stay. Otherwise the names of cities and
// the colours are settled here, and a later change in the city list shows only after another
// answer.
void SiegePlayers::showPlayers(const std::vector<SiegeJoinRow>& players) {
    if (players.empty()) return;
    _players.clear();
    for (const SiegeJoinRow& player : players) _players.push_back(siegePlayerRow(player, isCross()));
    _list->show();
}

void SiegePlayers::fillRow(ListRow& row) {
    // Row indices start at one, the vector's at zero.
    const SiegePlayerRow& player = _players[std::size_t(row.index()) - 1];
    const float* columns = isCross() ? CrossColumns : LocalColumns;
    // The texts are views into the entry of _players, which isn't changed while the row is being
    // filled. Their order has to match Heads and the columns.
    const std::pair<std::string_view, Color> texts[] = {{player.name, COLOR_NEW_6},
                                                        {player.server, COLOR_NEW_8},
                                                        {player.online, player.onlineColor},
                                                        {player.scene, player.sceneColor}};
    row.removeChildren();
    // The list begins 8 to the right of the paper's edge, where the headings are measured from.
    // Taking 8 off puts a cell at 102 in its row, which is 110 on the paper, right under its
    // heading.
    for (int i = 0; i < 4; ++i)
        if (columns[i] > 0) row.add<Label>(texts[i].first, 18, texts[i].second)->pos(columns[i] - 8, RowHeight / 2);
}

} // namespace
ZK_MODULE(SiegePlayers)
} // namespace zk
