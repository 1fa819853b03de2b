/*
 * Shows the flower rankings of the running activities: tabs, a board of places with the player's
 * own rank below it, and the leader's figure beside it. Showing the page rebuilds the tabs and
 * asks the processor for fresh rankings. The processor keeps the chosen index and the rankings,
 * and calls updatePanel when an answer comes or another ranking is chosen. updatePanel copies the
 * rows into _rows, which the board, the leader's part and the taps read. Tabs and places count
 * from 1, the vectors behind them from 0.
 */
#include "core/Language.h"
#include "engine/CheckBox.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "loaddata/FlowerRank.h"
#include "loaddata/Friend.h"
#include "loaddata/Main.h"
#include "loaddata/Role.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/Countdown.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "module/common/activity/RankRow.h"
#include "module/modules/FlowerRankModule/FlowerRankProcesser.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/FestivalActivityManager.h"
#include "state/activity/OpenActivityManager.h"
#include "state/growth/PartnerManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr std::string_view Paper = "#common2plist/tongyong_toudi1.png";
constexpr Point Middle{-54, -24}; // of the window's room
constexpr Size Tab{56, 150}, Board{440, 560}, Place{400, 60}, Show{540, 560};
constexpr float TabsX = -500, BoardX = -236, ShowX = 262, HeadHeight = 40, OwnHeight = 48;
// The board shows at least 3 places, vacant ones included, and at most 50, however many rows
// arrive.
constexpr int FlowerClass = 20, MostPlaces = 50, LeastPlaces = 3, FirstNeeds = 600, OthersNeed = 300;
constexpr std::int64_t Day = 86400;
constexpr Color Edge{20, 30, 38, 255};

// A place that nobody holds has an empty id or "0", so both have to be ruled out before a name is
// shown or a tap is answered.
bool isPlayer(const PlayerId& id) { return !id.empty() && id != "0"; }

} // namespace

// The rankings by flowers that players were given, and that they have given.
class FlowerRankPanel : public BasePage {
public:
    explicit FlowerRankPanel(Node* container)
        : BasePage(container), _processor(new FlowerRankProcessor({this, &FlowerRankPanel::updatePanel})) {
        NodeUtil::newBgLevel1(_root.get(), {.title = L("flower_rank_title"),
                                            .closeFunc = {this, [] { the<ModuleManager>().close("FlowerRank"); }}});
        _in = _root->add<Node>()->pos(Middle);
        addBoard();
        addShow();
        // A figure of career 1 stands there until a ranking brings a leader. It is put into
        // _figure, so addShow has to come first.
        showFigure({.career = 1});
    }

    void dispose() override {
        // The pointer is cleared as the processor is disposed, and dropFigure empties its list
        // likewise, so a second call finds nothing left. Both go before the base class takes down
        // the page.
        if (_processor) std::exchange(_processor, nullptr)->dispose();
        dropFigure();
        BasePage::dispose();
    }

protected:
    void doLoad(const Data& loadData) override { _processor->load(loadData); }
    void onUnload() override {
        _processor->unload();
        the<ModuleManager>().close(LinkGotoData::key);
    }

    // What runs may have changed since the last showing.
    void onChosen(const Data&) override {
        _activities = the<FestivalActivityManager>().getOpenActIdListByClassify(FlowerClass);
        // The number of tabs follows the running activities, so the old row is thrown away and not
        // reused. The pointer is cleared with it, as no new row follows when nothing runs.
        if (_tabs) std::exchange(_tabs, nullptr)->remove();
        // Without an activity there is nothing to rank, so no request is sent either.
        if (_activities.empty()) return;
        std::vector<std::string> labels;
        for (int id : _activities) labels.push_back(the<OpenActivityManager>().getCfg(id)->btnName);
        TabGroupLook look{.off = "#common2plist/cm_but_yeqianheng_normal.png",
                          .on = "#common2plist/cm_but_yeqianheng_pressed.png",
                          .offColor = COLOR_NEW_6,
                          .onColor = COLOR_NEW_5,
                          .upright = true,
                          .tabSize = Tab};
        _tabs = _in->add<TabGroup>(labels, look,
                                   Callback<void(int)>{this, [this](int index) { _processor->onChoseRank(index); }});
        // The index lives in the processor, so a rebuilt row takes up the ranking that was chosen
        // before.
        _tabs->select(_processor->getSelectedIndex())->pos(TabsX, Board.height / 2);
        // The closing time is known without the rankings, so the countdown starts before the
        // answer arrives.
        updateCfgData();
        _processor->reLoadData();
    }

private:
    void addBoard() {
        auto* board = _in->add<Sprite9>(Paper, Board)->pos(BoardX, 0);
        // With the sizes above, top is 560 - 20 - 2 = 538 and left is (440 - 400) / 2 = 20. The
        // column positions count from the edge of a place, so each heading is moved by left to
        // stand over its column: the name's from 190 to 210.
        float top = Board.height - HeadHeight / 2 - 2, left = (Board.width - Place.width) / 2;
        auto addHead = [&](std::string_view text, float x) {
            return board->add<Label>(text, 20, COLOR_NEW_6)->pos(left + x, top);
        };
        addHead(L("flower_rank_paiming"), RankX);
        addHead(L("flower_rank_wanjiamingzi"), NameX);
        _countHead = addHead(L("flower_rank_xianhuashuliang"), CountX);
        // Leaves room for the headings above and the own rank below: 560 - 40 - 48 - 14 = 458,
        // which shows a little more than seven places of 60 at a time.
        _list = board->add<ListView>(Size{Place.width, Board.height - HeadHeight - OwnHeight - 14}, Place.height);
        _list->anchor(0, 0)->pos(left, OwnHeight + 10);
        // The count is read from _rows on demand, so _rows has to be filled before the list is
        // shown.
        _list->rows({this, [this] { return std::min(MostPlaces, int(_rows.size())); }},
                    {this, &FlowerRankPanel::fillPlace});
        _list->onRowTap({this, [this](ListRow& row, Point) { onPlace(row.index()); }});
        auto* own = board->add<Sprite9>("image/juezhanhuashan_di.png", Size{Place.width, OwnHeight});
        own->pos(Board.width / 2, OwnHeight / 2 + 6);
        auto* caption = own->add<Label>(L("flower_rank_wodepaiming"), 18, COLOR_NEW_6)->anchor(0, .5f);
        caption->pos(14, OwnHeight / 2);
        // Placed by the measured width of the caption, so the number follows it whatever the
        // language: the caption starts at 14, which leaves a gap of 2.
        _ownRank = own->add<Label>("0", 20, COLOR_Q_3)->anchor(0, .5f)->pos(16 + caption->width(), OwnHeight / 2);
        // Anchored at its right end, so a longer count grows to the left and stays inside the
        // strip.
        _ownCount = own->add<Label>(L("flower_rank_xianhuashuliang1") + ":0", 18, COLOR_NEW_5)->anchor(1, .5f);
        _ownCount->pos(Place.width - 14, OwnHeight / 2);
    }

    void addShow() {
        auto* show = _in->add<Sprite9>("image/duanzao_ditu.png", Show)->pos(ShowX, 0);
        auto* centre = show->add<Node>()->pos(Show.width / 2, Show.height / 2);
        // The time itself comes from updateCfgData; until it is set there, only the two texts are
        // given.
        _left = centre->add<Countdown>(
            18, COLOR_NEW_12,
            CountdownOptions{.text = COLOR_NEW_10_STR + L("consumerank_huodongdaojishi"),
                             .over = COLOR_NEW_14_STR + L("consumerank_huodongdaojishi", L("consumerank_yijieshu"))});
        _left->anchor(.5f, .5f)->pos(0, 250);
        _title = centre->add<Sprite>("image/haoyou_hua.png")->scale(.75f)->pos(0, 176);
        centre->add<Sprite>("image/qichong_dizuo.png")->scale(.8f)->pos(0, -112);
        _figure = centre->add<Node>()->pos(0, -100);
        centre->add<Sprite9>("#common2plist/beibao_jiaosemingzidi.png", Size{280, 32})->pos(0, -172);
        _leader = centre->add<Label>("", 20, COLOR_NEW_5)->pos(0, -172);
        _leaderCount = centre->add<Label>(L("flower_rank_xianhuashuliang1"), 18, COLOR_NEW_12)->outline(Edge);
        _leaderCount->pos(0, -202);
        centre->add<Button>(UIUtil::BLUE, L("flower_rank_huodongxiangqing"), 20)
            ->size(150, 50)
            ->pos(-90, -246)
            ->onTap({this, &FlowerRankPanel::showRules});
        centre->add<Button>(UIUtil::YELLOW_FLOWER, L("flower_rank_jiangliliebiao"), 20)
            ->size(150, 50)
            ->pos(90, -246)
            ->onTap({this, &FlowerRankPanel::showRewards});
    }

    // ---- the chosen ranking

    bool isFresh() const { return _processor->getSelectedIndex() == 1; }
    // Each row carries both sums, and the chosen tab decides which one counts. Tab 1 is the fresh
    // flowers, matching the order in which the processor stores the rankings.
    int countOf(const FriendFlowerRow& row) const { return isFresh() ? row.sumFresh : row.sumProtect; }
    std::string countTitle() const {
        return L(isFresh() ? "flower_rank_xianhuashuliang1" : "flower_rank_xianhuashuliang");
    }
    const ActivityConfig* cfg() const { // nothing while none runs
        // An index of 0 would wrap round to a huge number, so the single comparison below refuses
        // it as well as one past the last activity.
        std::size_t tab = std::size_t(_processor->getSelectedIndex()) - 1;
        return tab < _activities.size() ? the<OpenActivityManager>().getCfg(_activities[tab]) : nullptr;
    }

    void updatePanel() {
        updateCfgData();
        _countHead->text(countTitle());
        // This fills _rows, whose first entry the next call takes as the leader, so the two can't
        // be swapped.
        updateListViewUI();
        updateRoleMovieUI();
    }

    // The ranking ends a day before the activity.
    void updateCfgData() {
        std::size_t tab = std::size_t(_processor->getSelectedIndex()) - 1;
        // Day is in seconds, as the closing time has to be: one of 1000000 makes the countdown end
        // at 913600. With no activity behind the tab the countdown is left as it was.
        if (tab < _activities.size())
            _left->until(double(the<OpenActivityManager>().getCloseTime(_activities[tab]) - Day));
    }

    void updateListViewUI() {
        _rows.clear();
        // Without a ranking _rows stays empty here and is filled up with vacant places below.
        if (const auto* ranking = _processor->getCurRankData()) _rows = ranking->rows;
        // Searched before the vacant rows are added, and in the whole ranking: a player in place
        // 60 is told so although the list ends at 50. The rank is the distance from the front plus
        // one.
        auto own = std::ranges::find(_rows, the<RoleManager>().getPlayerId(), &FriendFlowerRow::playerId);
        bool isRanked = own != _rows.end();
        _ownRank->text(isRanked ? std::to_string(own - _rows.begin() + 1) : "未上榜");
        _ownCount->text(countTitle() + ":" + std::to_string(isRanked ? countOf(*own) : 0));
        // One row becomes three, four stay four. From here on _rows is never empty, so a place has
        // to be tested with isPlayer to know whether somebody holds it.
        if (_rows.size() < LeastPlaces) _rows.resize(LeastPlaces);
        _list->show(_processor->getSelectedIndex());
    }

    void fillPlace(ListRow& row) {
        const FriendFlowerRow& place = _rows[std::size_t(row.index()) - 1];
        std::string name, count = std::to_string(countOf(place));
        if (isPlayer(place.playerId)) name = GameUtil::getServerAndName(place.playerId, place.roleName);
        else if (row.index() <= LeastPlaces) {
            // A vacant place among the first three names what it takes instead of a count: 600 for
            // the first, 300 for the second and third. Vacant places further down keep an empty
            // name.
            name = "暂无玩家达成";
            count = L("flower_rank_condition" + std::to_string(_processor->getSelectedIndex()),
                      row.index() == 1 ? FirstNeeds : OthersNeed);
        }
        fillRank(row, row.index(), {{NameX, name}, {CountX, count, COLOR_Q_3}},
                 place.playerId == the<RoleManager>().getPlayerId(), Place);
    }

    void updateRoleMovieUI() {
        const ActivityConfig* activity = cfg();
        const auto* ranking = _processor->getCurRankData();
        if (!activity || !ranking) return;
        // The picture belongs to the first prize of the first reward. Each step may be absent, and
        // then the present picture stays.
        if (!activity->reward.empty() && !activity->reward.front().prize.empty())
            if (const auto* shown =
                    the<PartnerManager>().getItemShowSpine(activity->reward.front().prize.front().itemId);
                shown && !shown->movieList.empty())
                _title->picture(shown->movieList.front());
        if (_rows.empty() || !isPlayer(_rows.front().playerId)) return void(_leader->text("暂无玩家达成"));
        const FriendFlowerRow& first = _rows.front();
        _leader->text(GameUtil::getServerAndName(first.playerId, first.roleName));
        _leaderCount->text(countTitle() + ":" + std::to_string(countOf(first)));
        // The name and count come from the first row, but the looks come from the leader that the
        // server sends beside the rows.
        showFigure({.avatarId = ranking->leader.avatarId, .weaponId = ranking->leader.weaponId});
    }

    void showFigure(GameUtil::RoleSpineOptions figure) {
        // The old players are disposed before _players is overwritten, since the list is the only
        // hold this class has on them. The options are taken by value, so the scale can be set
        // here for both callers.
        dropFigure();
        figure.scale = 1.3f;
        _players = GameUtil::createRoleSpine(_figure, figure);
    }
    void dropFigure() {
        for (const auto& player : std::exchange(_players, {})) player->dispose();
    }

    // ---- taps

    void onPlace(int index) {
        const Hero* hero = the<WorldManager>().getHero();
        const FriendFlowerRow& place = _rows[std::size_t(index) - 1];
        // Flowers can be sent only to another player of the hero's own server. The test of the id
        // also stops taps on the vacant places that updateListViewUI adds.
        if (!hero || !isPlayer(place.playerId) || place.playerId == the<RoleManager>().getPlayerId() ||
            place.serverId != hero->getMServerId())
            return;
        the<ModuleManager>().openOrTell(
            FriendFlowerData{.type = "SendFlower", .playerId = place.playerId, .name = place.roleName});
        the<ModuleManager>().close(PlayerMenuData::key);
    }

    void showRewards() {
        // With no activity behind the chosen tab there are no rewards to list, and the tap does
        // nothing.
        if (const ActivityConfig* activity = cfg())
            the<ModuleManager>().openOrTell(FlowerRewardData{activity->reward, activity->otherParam.participatePrize});
    }

    void showRules() {
        // Empty only until the first updatePanel, as the rows are filled up to three there. The
        // rules therefore open even for a ranking that nobody has entered.
        if (_rows.empty()) return;
        std::string tab = std::to_string(_processor->getSelectedIndex());
        the<ModuleManager>().openOrTell(
            CopyRuleData{.title = L("flower_rank_tipsName" + tab), .rule = L("flower_rank_tipsDesc" + tab)});
    }

    static constexpr float RankX = 52, NameX = 190, CountX = 334; // in a place

    Ref<FlowerRankProcessor> _processor;
    std::vector<int> _activities; // those that run, by tab
    // Ends with vacant rows when fewer than three players are ranked, so its size is not the
    // number of ranked players.
    std::vector<FriendFlowerRow> _rows;
    GameUtil::MoviePlayers _players;
    // These have no initial value; addBoard and addShow set them, so the constructor has to call
    // both before any update runs.
    Node *_in, *_figure;
    TabGroup* _tabs = nullptr;
    ListView* _list;
    Countdown* _left;
    Sprite* _title;
    Label *_countHead, *_ownRank, *_ownCount, *_leader, *_leaderCount;
};
ZK_PAGE(FlowerRankPanel)

} // namespace zk
