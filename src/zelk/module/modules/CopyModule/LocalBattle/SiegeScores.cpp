/*
 * Shows the ranking of guilds in the local siege or of servers in the cross-server one. doLoad()
 * builds the window first and then sends the request that fits the siege. The answer comes to
 * onGuilds() or onServers(), which turn it into the same Side records, so showSides() and
 * fillRow() work alike for both. The order of the answer is taken as the ranking; nothing is
 * sorted here.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/window/Window.h"
#include "module/modules/CopyModule/LocalBattle/SiegePopup.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/Siege.h"
#include "state/battle/LocalBattleManager.h"
#include "state/battle/ServerBattleManager.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

using namespace Palette;

constexpr Size WindowSize{480, 480};
// Column centres counted from the left edge of a row.
constexpr float Columns[] = {50, 200, 350}, RowHeight = 36, ListWidth = 400, ListHeight = 260;

// isCross() is the index into Looks, so the local entry has to stay first.
constexpr struct Look {     // text keys
    std::string_view title; // empty for none
    std::string_view heads[3];
    std::string_view rank, point; // of his own side
} Looks[] = {{"localbattle_jifenpaihangbang",
              {"new_paihang", "new_xingming", "peakbattle_jifen"},
              "localbattle_benbangpaihang",
              "localbattle_jifen1"},
             {"",
              {"serverbattle_paihang", "serverbattle_qufu", "serverbattle_jifen"},
              "serverbattle_benbangpaihang",
              "serverbattle_jifen1"}};

// Who has how many points in a siege, best first, and below them the player's own side.
class SiegeScores : public SiegePopup {
protected:
    void registerAll(bool isRegister) override {
        SiegePopup::registerAll(isRegister);
        registerCmd(&SiegeScores::onGuilds, isRegister);
        registerCmd(&SiegeScores::onServers, isRegister);
    }
    void doLoad(const Data& loadData) override {
        SiegePopup::doLoad(loadData);
        // Sides left from an earlier opening must be gone before the new list asks for its row
        // count.
        _sides.clear();
        addWindow(Looks[isCross()]);
        // The request goes out after addWindow(), because showing the answer needs the list and
        // labels made there.
        if (isCross()) request(CGAskServerRankReq{});
        else request(CGAskNsGangRankReq{});
    }

private:
    struct Side {
        std::string name;
        int point = 0;
        bool isOwn = false;
    };

    // Both answers are registered for either siege, so one meant for the other ranking is dropped
    // here, and likewise in onServers().
    void onGuilds(const GCAskNsGangRankRsp& answer) {
        if (isCross()) return;
        std::vector<Side> sides;
        for (const SiegeGangPointRow& gang : answer.gangPointRank)
            sides.push_back({gang.gangName, gang.point, LocalBattleManager::isOwnGuild(gang.gangId)});
        showSides(std::move(sides));
    }
    void onServers(const GCAskServerRankRsp& answer) {
        if (!isCross()) return;
        std::vector<Side> sides;
        for (const SiegeServerPointRow& server : answer.serverPointRank)
            sides.push_back({GameUtil::getServerPrefix(server.serverId), server.point,
                             ServerBattleManager::isOwnServer(server.serverId)});
        showSides(std::move(sides));
    }
    void addWindow(const Look& look);
    void showSides(std::vector<Side> sides);
    void showOwn(std::size_t rank, int point);
    void fillRow(ListRow& row);

    std::vector<Side> _sides;
    std::string _rankWord, _pointWord;
    ListView* _list = nullptr;
    Label *_rank = nullptr, *_point = nullptr;
};

// Builds the window with an empty list, and the own side's line at rank 0 with 0 points until an
// answer tells more.
void SiegeScores::addWindow(const Look& look) {
    the<UIManager>().addUIShowEffect(_root.get(), {this, &SiegeScores::onClose});
    // The cross-server look has no title, and so gets another kind of window.
    auto type = look.title.empty() ? WindowType::SpecialLevel : WindowType::SecondLevel;
    auto* window = _root->add<Window>(WindowSize, look.title, type)->onClose({this, &SiegeScores::onClose});
    Rect room = window->area();
    Point middle = room.middle();
    window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{room.width, room.height})->pos(middle);
    auto* in = window->add<Node>()->pos(middle);
    // Headings are placed from the centre and cells from the row's left edge, so half the list's
    // width is taken off: 50 becomes -150, right above the first cell.
    for (int i = 0; i < 3; ++i)
        in->add<Label>(L(look.heads[i]), 20, COLOR_NEW_6)->pos(Columns[i] - ListWidth / 2, ListHeight / 2 + 46);
    _list = in->add<ListView>(Size{ListWidth, ListHeight}, RowHeight);
    _list->anchor(.5f, .5f)->pos(0, 24);
    _list->rows({this, [this] { return int(_sides.size()); }}, {this, &SiegeScores::fillRow});
    // The words are kept because showOwn() writes the whole label anew each time. They have to be
    // set before the call at the end of this method.
    _rankWord = L(look.rank), _pointWord = L(look.point);
    _rank = in->add<Label>("", 20, COLOR_NEW_6)->pos(-90, -132);
    _point = in->add<Label>("", 20, COLOR_NEW_6)->pos(90, -132);
    // The player's own server is added for the cross-server siege alone, and left out while there
    // is no record of him.
    if (const PlayerRecord* human = the<RoleManager>().getHumanData(); human && isCross())
        in->add<Label>(L("serverbattle_wodequfu") + GameUtil::getServerPrefix(human->getCurServerId()), 18, COLOR_NEW_5)
            ->pos(0, -162);
    showOwn(0, 0);
}

void SiegeScores::fillRow(ListRow& row) {
    // The row's index starts at one, so it also serves as the rank in the first column.
    const Side& side = _sides[std::size_t(row.index()) - 1];
    row.removeChildren();
    // Names are cut to a width of 190 at font size 20, the size the labels use.
    const std::string texts[] = {std::to_string(row.index()), GameUtil::getStringByWidth(side.name, 190, 20),
                                 std::to_string(side.point)};
    for (int i = 0; i < 3; ++i)
        row.add<Label>(texts[i], 20, side.isOwn ? COLOR_Q_3 : COLOR_NEW_5)->pos(Columns[i], RowHeight / 2);
}

void SiegeScores::showOwn(std::size_t rank, int point) {
    _rank->text(_rankWord + std::to_string(rank));
    _point->text(_pointWord + std::to_string(point));
}

// Without his own side in it, what is told of that stays.
void SiegeScores::showSides(std::vector<Side> sides) {
    _sides = std::move(sides);
    _list->show();
    for (std::size_t i = 0; i < _sides.size(); ++i)
        if (_sides[i].isOwn) showOwn(i + 1, _sides[i].point);
}

} // namespace
ZK_MODULE(SiegeScores)
} // namespace zk
