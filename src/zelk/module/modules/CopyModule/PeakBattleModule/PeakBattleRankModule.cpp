/*
 * Shows the season's ranking in a table that can be narrowed to one segment. The module asks for
 * the ranking once per opening, turns the answer into ready texts and keeps them all in _places. A
 * tap on a tab sends the segment's name from the panel to the module, which filters _places and
 * hands the result back, with no new request. Ranks are given before filtering, so a player keeps
 * the overall rank under each tab.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/BaseUI.h"
#include "module/common/NpcTips.h"
#include "module/common/activity/RankRow.h"
#include "module/common/choice/TabColumn.h"
#include "module/common/item/MoneyBar.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/battle/PeakBattleManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr Size Row{840, 52}, View{840, 430};
// Measured from the left edge of a row, in the order of the headings and of the texts in
// fillRow().
constexpr float Columns[] = {180, 330, 430, 550, 670, 780};

struct PeakPlace {
    int rank = 0;
    std::string name{}, server{}, duanwei{}, jisha{}, shenglv{}, jifen{};
    bool isOwn = false;
};

class PeakBattleRankPanel : public NodeOf<PeakBattleRankPanel, BaseUI> {
public:
    void create() override {
        auto* window = add<Window>(Size{960, 600}, "word/dianfengduijue_zi_quanfupaiming.png", WindowType::SecondLevel);
        window->onClose({this, [this] { callHd("Close")(); }});
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{View.width + 16, 496})->pos(-16, -22);
        const std::string_view heads[] = {"peakbattle_wanjiaming", "peakbattle_qufu",    "peakbattle_duanwei",
                                          "peakbattle_jisha",      "peakbattle_shenglv", "peakbattle_jifen"};
        // Headings are placed in the window and not in a row, so the columns are shifted to the
        // list's left edge. The list is 840 wide and centred on -16, which turns 180 into -256.
        for (int i = 0; i < 6; ++i)
            window->add<Label>(L(heads[i]), 20, COLOR_NEW_6)->pos(Columns[i] - View.width / 2 - 16, 204);
        _list = window->add<ListView>(View, Row.height)->gap(4);
        _list->anchor(.5f, .5f)->pos(-16, -36);
        _list->rows({this, [this] { return int(_players.size()); }}, {this, &PeakBattleRankPanel::fillRow});
        // These texts are also what the module compares with the segments' names, so they have to
        // read exactly the same, or a tab would show nobody.
        for (std::string_view key : {"peakbattle_wangzhe", "peakbattle_dashi", "peakbattle_zuanshi",
                                     "peakbattle_baijin", "peakbattle_huangjin"})
            _tiers.push_back(L(key));
        _tabs = window->add<TabColumn>(_tiers, Size{46, 84}, Callback<void(int)>{this, &PeakBattleRankPanel::onTier});
        _tabs->pos(438, 214);
        for (int i = 1; i <= _tabs->count(); ++i) _tabs->tab(i)->name("tier" + std::to_string(i));
    }
    void reloadPlayerList(std::vector<PeakPlace> players) {
        _players = std::move(players);
        _list->show(_tier);
        // Removed first in either case, so that two empty lists in a row don't leave two tips.
        delNd("NoPlayerTips", true);
        if (_players.empty())
            addNd("NoPlayerTips",
                  add<NpcTips>(L("peakbattle_paihangwuren"), NpcTipsOptions{.scale = .8f})->pos(-16, -40));
    }

private:
    void onTier(int index) { // once more on the chosen one: all again
        // Tapping tab 2 sets 2, and tapping it again sets 0, which goes out as an empty string and
        // so means all.
        _tier = _tier == index ? 0 : index;
        the<Scene>().swallowSecondTap(); // or a double tap would choose nothing
        _tabs->select(_tier);
        callHd("Tier", _tier ? _tiers[std::size_t(_tier) - 1] : std::string())();
    }
    void fillRow(ListRow& row) {
        // Rows count from 1, the vector from 0.
        const PeakPlace& place = _players[std::size_t(row.index() - 1)];
        row.removeChildren();
        fillRank(row, place.rank,
                 {{Columns[0], place.name},
                  {Columns[1], place.server},
                  {Columns[2], place.duanwei},
                  {Columns[3], place.jisha},
                  {Columns[4], place.shenglv},
                  {Columns[5], place.jifen}},
                 place.isOwn, Row);
    }

    std::vector<PeakPlace> _players;
    std::vector<std::string> _tiers;
    TabColumn* _tabs = nullptr;
    int _tier = 0; // 0 for all
    ListView* _list = nullptr;
};

// The best players of the peak battle's season. A tab shows those of its segment, and tapped again all.
class PeakBattleRankModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&PeakBattleRankModule::onRank, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // Clears what an earlier opening left. The new panel starts without a chosen tab, so a
        // segment kept here would filter the list with no tab to show for it.
        _places.clear();
        _tier.clear();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &PeakBattleRankModule::onClose});
        _panel = new PeakBattleRankPanel;
        _panel->init(_root.get())->pos(0, -20); // below the money
        updateMoney(_root.get());
        _panel->setCallback("Close", {this, [this](const Data&) { onClose(); }});
        _panel->setCallback("Tier", {this, [this](const Data& tier) {
                                         _tier = tier.as<std::string>();
                                         show();
                                     }});
        // Comes last, since onRank() fills the panel and needs it to be there.
        request(CGCross3v3RankReq{});
    }

private:
    void onRank(const GCCross3v3RankRsp& answer) {
        _places.clear();
        for (const PeakRankRow& row : answer.rankList) {
            // A score without a segment leaves the name empty. Such a player is listed under all,
            // but under none of the tabs.
            const PeakSegmentConfig* segment = the<PeakBattleManager>().getSegment(row.score);
            // The check avoids dividing by zero for somebody without battles. Starting with 100.
            // makes it a floating-point division: 7 wins in 9 battles give 77.8, shown as 78%.
            double rate = row.battleCount > 0 ? 100. * row.winCount / row.battleCount : 0;
            // The rank is the place in the answer, counted from 1. Nothing is sorted here, so the
            // order of the answer decides.
            _places.push_back({.rank = int(_places.size()) + 1,
                               .name = row.roleName,
                               .server = GameUtil::getServerPrefix(GameUtil::getServerId(row.playerId)),
                               .duanwei = segment ? segment->name : "",
                               .jisha = std::to_string(row.killCount) + "/" + std::to_string(row.deadCount) + "/" +
                                        std::to_string(row.helpCount),
                               .shenglv = std::to_string(std::lround(rate)) + "%",
                               .jifen = std::to_string(row.score),
                               .isOwn = row.playerId == the<RoleManager>().getPlayerId()});
        }
        show();
    }
    // Copies the matching places instead of moving them, because _places has to stay complete for
    // the next tab.
    void show() {
        std::vector<PeakPlace> shown;
        std::ranges::copy_if(_places, std::back_inserter(shown),
                             [this](const PeakPlace& place) { return _tier.empty() || place.duanwei == _tier; });
        _panel->reloadPlayerList(std::move(shown));
    }

    std::vector<PeakPlace> _places;
    std::string _tier; // empty for all
    Ref<PeakBattleRankPanel> _panel;
};

} // namespace
ZK_MODULE(PeakBattleRankModule)
} // namespace zk
