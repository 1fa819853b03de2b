/*
 * Shows the players of a siege in four tabs, one for each war zone. doLoad builds the window and
 * requests the list that belongs to the siege in question; the answer is sorted into _dataList by
 * zone, and reload() shows the zone chosen by _curIndex. The list, its row count and the note for
 * an empty zone all read through showList(), so changing the tab needs no new request.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/NpcTips.h"
#include "module/common/choice/TabColumn.h"
#include "module/common/window/Window.h"
#include "module/modules/CopyModule/LocalBattle/SiegePlayers.h"
#include "module/modules/CopyModule/LocalBattle/SiegePopup.h"
#include "module/util/Palette.h"

#include <array>

namespace zk {
namespace {

using namespace Palette;

// Also the size of _dataList and the number of tabs, for which a title text with the zone's number
// must exist.
constexpr int Zones = 4;
constexpr Size Frame{860, 560}, Tab{50, 118};
constexpr float Columns[] = {130, 320, 480, 660}, RowHeight = 54;

// The players of a siege in its war zones, best first. Both sieges open it, each by a key of its own.
class ServerBattleRank : public SiegePopup {
protected:
    void registerAll(bool isRegister) override {
        SiegePopup::registerAll(isRegister);
        // Both answers are registered whichever siege is shown; the handlers sort out the one that
        // does not concern this window.
        registerCmd(&ServerBattleRank::onLocal, isRegister);
        registerCmd(&ServerBattleRank::onCross, isRegister);
    }
    void doLoad(const Data& loadData) override {
        SiegePopup::doLoad(loadData);
        // Clears what an earlier opening left behind, so that the old players do not show up until
        // the answer arrives.
        _dataList = {};
        _curIndex = 1;
        the<UIManager>().addUIShowEffect(_root.get(), {this, &ServerBattleRank::onClose});
        auto* window = _root->add<Window>(Frame, "siege_paihangbang", WindowType::SecondLevel);
        window->onClose({this, &ServerBattleRank::onClose});
        Rect room = window->area();
        auto* paper = window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{room.width, room.height});
        paper->pos(room.middle());
        constexpr std::string_view Heads[] = {"gang_wan_jia_ming_zi", "serverbattle_suoshuqufu",
                                              "serverbattle_shifouzaixian", "serverbattle_suozaichangjing"};
        for (int i = 0; i < 4; ++i)
            paper->add<Label>(L(Heads[i]), 20, COLOR_NEW_6)->pos(Columns[i] + 8, room.height - 24);
        _list = paper->add<ListView>(Size{room.width - 16, room.height - 56}, RowHeight);
        _list->anchor(0, 0)->pos(8, 8);
        // The count is asked through showList() each time, so it follows the selected zone.
        _list->rows({this, [this] { return int(showList().size()); }}, {this, &ServerBattleRank::fillRow});
        // Hidden at first, as an empty list does not yet mean an empty zone before the answer is
        // there.
        _nobody = paper->add<NpcTips>(L("siege_saiquwuren"), NpcTipsOptions{.scale = .8f});
        _nobody->pos(room.width / 2, room.height / 2)->visible(false);
        std::vector<std::string> titles;
        for (int zone = 1; zone <= Zones; ++zone)
            titles.push_back(L("serverbattle_paimingbiaoti_" + std::to_string(zone)));
        // Made after the list and the note, because a change of tab leads to reload(), which uses
        // both.
        _tabs = window->add<TabColumn>(titles, Tab, Callback<void(int)>{this, &ServerBattleRank::onSelected});
        _tabs->pos(Frame.width / 2 + 18, room.middle().y + room.height / 2)->select(_curIndex);
        // The two sieges have different requests, and onLocal() and onCross() use the same test to
        // take the matching answer.
        if (isCross()) request(CGGetJoinListReq{});
        else request(CGAskNsJoinListReq{});
    }

private:
    // _curIndex must stay within 1 and Zones: tab 1 reads _dataList[0], tab 4 reads _dataList[3].
    const std::vector<SiegePlayerRow>& showList() const { return _dataList[std::size_t(_curIndex) - 1]; }

    // The list of the other siege may arrive while this window is open, since other screens
    // request it too; it must not replace the players shown.
    void onLocal(const GCAskNsJoinListRsp& answer) {
        if (!isCross()) show(answer.joinList);
    }
    void onCross(const GCGetJoinListRsp& answer) {
        if (isCross()) show(answer.joinList);
    }
    // A new answer replaces all four zones. Within a zone the players keep the order of the
    // answer, as nothing is sorted here, and that order decides their rank. A zone outside 1 to 4
    // has no tab and no place in the array, so such a player is left out.
    void show(const std::vector<SiegeJoinRow>& players) {
        _dataList = {};
        for (const SiegeJoinRow& player : players)
            if (player.zone >= 1 && player.zone <= Zones)
                _dataList[std::size_t(player.zone) - 1].push_back(siegePlayerRow(player, isCross()));
        reload();
    }
    void reload() {
        _list->show(_curIndex);
        _nobody->visible(showList().empty());
    }
    // The exchange stores the new index and returns the former one. Going from 1 to 3 reloads;
    // selecting 1 again does nothing, which also holds for the first select() in doLoad().
    void onSelected(int index) {
        if (std::exchange(_curIndex, index) != index) reload();
    }

    void fillRow(ListRow& row) {
        // The first three rows get pictures 1 to 3, the rows after them share picture 0.
        constexpr std::string_view Grounds[] = {
            "#common2plist/tongyong_xinxitaitou.png", "#common2plist/tongyong_paimingb.png",
            "#common2plist/tongyong_paiminga.png", "#common2plist/tongyong_paimingd.png"};
        const SiegePlayerRow& player = showList()[std::size_t(row.index()) - 1];
        row.removeChildren();
        row.add<Sprite9>(Grounds[row.index() <= 3 ? row.index() : 0], Size{796, RowHeight - 4}, Rect{136, 20, 1, 1})
            ->anchor(0, 0);
        // Pairs the texts with their colours in the order of Columns. The player lives in
        // _dataList, so the texts outlast the loop that uses them.
        const std::pair<std::string_view, Color> texts[] = {{player.name, COLOR_NEW_5},
                                                            {player.server, COLOR_NEW_5},
                                                            {player.online, player.onlineColor},
                                                            {player.scene, player.sceneColor}};
        for (int i = 0; i < 4; ++i)
            row.add<Label>(texts[i].first, 18, texts[i].second)->pos(Columns[i], RowHeight / 2 - 2);
    }

    // The index is the zone minus 1.
    std::array<std::vector<SiegePlayerRow>, Zones> _dataList;
    int _curIndex = 1;
    ListView* _list = nullptr;
    TabColumn* _tabs = nullptr;
    NpcTips* _nobody = nullptr;
};

} // namespace
ZK_MODULE(ServerBattleRank)
} // namespace zk
