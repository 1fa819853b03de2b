/*
 * Shows one ranking of several as a page with tabs on top, prizes at the left and the player's own
 * standing with links at the right. Tabs, rows and board draw on the stored GCRankActivityDataRsp
 * through told, and on the configuration of the current activity. A full build of tabs and links
 * happens when the list reports a change in show; other draws update marks, countdown and board in
 * place. Prizes for places and prizes for values share one list, told apart by their index.
 */
#include "base/Format.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/ActivityNew.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/common/Countdown.h"
#include "module/common/activity/ActivityPage.h"
#include "module/common/activity/PrizeRow.h"
#include "module/common/choice/TabRow.h"
#include "module/manager/LinkManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/FestivalActivityManager.h"
#include "state/activity/OpenActivityManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Page{ActivityPage::Wide.width, 558}, Tab{135, 46}, Row{700, 117}, Board{296, 558 - 52};
// The list gets what tabs, foot and two gaps leave of the page: 558 - 46 - 44 - 12 = 456.
constexpr float Gap = 6, Top = Page.height / 2, Foot = 44, ListHeight = Page.height - Tab.height - Foot - 2 * Gap;
// Both are centres: the list lies flush with the left edge of the page, the board with the right
// one.
constexpr float ListX = (Row.width - Page.width) / 2, BoardX = (Page.width - Board.width) / 2;
constexpr int ForRank = 10;   // key of the prize for a place
constexpr int ByMail = 60005; // the ranking whose prizes come by mail

constexpr std::string_view Ended = "word/xiaofeipaihang_zi_huodongyijieshu.png";

} // namespace

// Rankings that open one a day: what the places pay once they are settled, what is there for whoever reaches a value,
// and how to get further.
class ActivityRankPanel : public ActivityPage {
public:
    explicit ActivityRankPanel(Node* container) : ActivityPage(container) {
        _tabs = _root->add<Node>()->pos(-Page.width / 2, Top - Tab.height / 2);
        _list = _root->add<ListView>(Size{Row.width, ListHeight}, Row.height)->gap(Gap)->delayCreate();
        _list->pos(ListX, Top - Tab.height - Gap - ListHeight / 2);
        _list->rows({this, [this] { return int(cfg().reward.size() + cfg().extraPrize.size()); }},
                    {this, &ActivityRankPanel::fillPrizeRow});
        addFoot();
        addBoard();
    }

protected:
    void registerAll(bool isRegister) override {
        ActivityPage::registerAll(isRegister);
        drawOn<GCRankActivityDataRsp>(isRegister);
    }
    // The ranking paid by mail stops here, without calling the base's ask.
    bool ask() override { return activityId() != ByMail && ActivityPage::ask(); }

    // Values change while he reads: what he holds his finger on stays.
    void draw() override {
        if (_list->show(activityId())) {
            drawTabs();
            drawLinks();
        }
        markTabs();
        _left->until(double(OpenActivityManager::secondsOf(cfg().settlementTime)), {this, &ActivityRankPanel::draw});
        // The width of the countdown changes with its text, so the hint is placed only after until
        // has been called, and shows only while time is left.
        _hurry->visible(_left->isRunning())->pos(_left->x() + _left->width() + 10, _left->y());
        drawBoard();
    }
    void onClaimed(int) override { _list->refresh(); }
    void onMark(const IndexEvent& marked) override {
        ActivityPage::onMark(marked);
        markTabs();
    }

private:
    // Falls back to an empty answer, so that callers can read ranks, prizes and progress without a
    // check of their own.
    const GCRankActivityDataRsp& told() const {
        static const GCRankActivityDataRsp none{};
        const auto* known = the<OpenActivityManager>().data<GCRankActivityDataRsp>(activityId());
        return known ? *known : none;
    }
    // Gives 0 when the player is not among the told places; stateOf and drawBoard rely on that to
    // mean unranked.
    int ownRank() const {
        auto own = std::ranges::find(told().rankList, the<RoleManager>().getPlayerId(), &RankRow::playerId);
        return own == told().rankList.end() ? 0 : own->rank;
    }

    // ---- the rankings

    void drawTabs() {
        // The order of _ids is that of the tabs: tab n belongs to _ids[n - 1], which markTabs and
        // choose both count on.
        _ids = the<OpenActivityManager>().getIdByTypeList(cfg().activityType);
        std::vector<std::string> names;
        for (int id : _ids) names.push_back(require<ActivityConfig>().find(id)->name);
        _tabs->removeChildren();
        _row = _tabs->add<TabRow>(names, Tab, Callback<void(int)>{this, &ActivityRankPanel::choose}, 20.f);
    }
    void markTabs() {
        auto own = std::ranges::find(_ids, activityId());
        // A mark can arrive before the first draw has built the tabs, so _row may still be null.
        if (!_row || own == _ids.end()) return;
        _row->select(int(own - _ids.begin()) + 1);
        for (int i = 0; i < int(_ids.size()); ++i)
            _row->red(i + 1, the<FestivalActivityManager>().isCanget(_ids[std::size_t(i)]));
    }
    void choose(int place) {
        int id = _ids[std::size_t(place) - 1];
        if (the<OpenActivityManager>().isOpenPage(id)) {
            // A tap on the tab already shown changes nothing; another open ranking is handed to
            // onChosen.
            if (id != activityId()) onChosen(ActivityPageData{id, id, funcId()});
            return;
        }
        int day = require<ActivityConfig>().find(id)->openTime.openDay;
        // A ranking that is not open is either past or still to come. One of day 3 counts as over
        // on server day 5, while on day 2 the player is told that it opens on day 3.
        bool isOver = day <= the<RoleManager>().getOpenServerDay();
        the<TipsWordManager>().showWord(isOver ? "#ff5a46活动已结束"
                                               : format("#e8edf2开服第#2af054%d#e8edf2天后开启", day));
        markTabs(); // the tap has moved the mark
    }

    // ---- prizes: those of the places, and then those for a value, whose keys count from 1

    AMState stateOf(std::size_t row) const {
        // The list of claimed keys covers both kinds of prize: ForRank for a place, and 1 upward
        // for the values.
        auto has = [this](int key) { return std::ranges::find(told().prize, key) != told().prize.end(); };
        std::size_t tiers = cfg().reward.size();
        if (row >= tiers) {
            // With 5 places in the configuration, row 7 (counted from 0) is the third value prize
            // and has key 3.
            int key = int(row - tiers) + 1;
            bool isReached = told().process >= cfg().extraPrize[row - tiers].prizeCond;
            return !isReached ? AMState::kDisable : has(key) ? AMState::kGot : AMState::kCanGet;
        }
        // Both ends of the range belong to it: 4 to 10 pays ranks 4 and 10 alike. Rank 0 is turned
        // away first, whatever the range says.
        auto [first, last] = cfg().reward[row].rankRange;
        int own = ownRank();
        if (own < 1 || own < first || own > last) return AMState::kDisable;
        // A place can be claimed only once rankState is 1; before that the rank may still change.
        return has(ForRank) ? AMState::kGot : told().rankState == 1 ? AMState::kCanGet : AMState::kDisable;
    }

    void fillPrizeRow(ListRow& row) {
        // List rows count from 1, the configuration from 0; indices from tiers on run into
        // extraPrize.
        std::size_t index = std::size_t(row.index()) - 1, tiers = cfg().reward.size();
        const auto& prizes = index < tiers ? cfg().reward[index].prize : cfg().extraPrize[index - tiers].prize;
        std::vector<Prize> mine;
        // Items meant for other careers are left out, so a row can show fewer prizes than are
        // configured.
        std::ranges::copy_if(prizes, std::back_inserter(mine),
                             [](const Prize& prize) { return GameUtil::isMyCareerItem(prize.itemId); });
        const auto& texts = cfg().rewardDes;
        AMState state = stateOf(index);
        // Once the ranking is settled, whatever can't be claimed counts as over, and that includes
        // prizes already taken.
        bool isMail = activityId() == ByMail, isOver = told().rankState == 1 && state != AMState::kCanGet;
        auto* button =
            fillPrize(row, index < texts.size() ? texts[index] : cfg().details, mine,
                      isOver ? AMState::kDisable : state, {.size = Row, .instead = isMail ? "邮件发送" : ""});
        // The hidden button still serves to place the stamp. Mail prizes keep their button, which
        // carries the mail text instead.
        if (isOver && !isMail) {
            button->visible(false);
            row.add<Sprite>(Ended)->scale(.8f)->pos(button->pos());
        }
        button->button()->text("领取奖励");
        // Place rows share one key, since a player holds a single rank: with 5 places, index 2
        // claims key 10 and index 7 claims key 3.
        int key = index < tiers ? ForRank : int(index - tiers) + 1;
        button->onTake({this, [this, key] { claim(key); }});
    }

    // ---- what stands around them

    void addFoot() {
        constexpr float Y = -Top + Foot / 2 - 4, Left = -Page.width / 2;
        _root->add<Button>(UIUtil::HELP)
            ->scale(.8f)
            ->pos(Left + 24, Y)
            ->onTap({this, [this] {
                         std::string rules =
                             cfg().act_rule.empty() ? "请在serviceactivity表act_rule字段配" : cfg().act_rule;
                         the<ModuleManager>().openOrTell(CopyRuleData{.title = "活动说明", .rule = rules});
                     }});
        auto* caption = _root->add<Label>("活动倒计时：", 18, COLOR_NEW_6)->anchor(0, .5f)->pos(Left + 54, Y);
        _left = _root->add<Countdown>(18.f, COLOR_NEW_5,
                                      CountdownOptions{.text = "#0d773f%s", .over = "#dd1c1c活动已结束"});
        _left->anchor(0, .5f)->pos(caption->x() + caption->width(), Y);
        // It gets no position here, because that depends on the countdown's width; draw sets it.
        _hurry = _root->add<Label>("以23点服务时间为准，请提前1小时冲榜", 18, COLOR_Q_2)->anchor(0, .5f);
    }

    void addBoard() {
        constexpr float Middle = Board.width / 2, TextX = 40;
        auto* board = _root->add<Sprite9>("image/duanzao_ditu.png", Board);
        board->pos(BoardX, -Top + Board.height / 2);
        _own = board->add<Node>();
        // Makes a plate with an empty label on it and returns the label, for drawBoard to fill.
        auto value = [&](float y) {
            _own->add<Sprite9>("#common2plist/tongyong_jinbiwenzidi.png", Size{Board.width - 60, 34})->pos(Middle, y);
            return _own->add<Label>("", 20, COLOR_Q_9)->pos(Middle, y);
        };
        _own->add<Label>("我的排行", 20, COLOR_NEW_12)->anchor(0, .5f)->pos(TextX, Board.height - 34);
        _rank = value(Board.height - 68);
        _valueTitle = _own->add<Label>("我的等级", 20, COLOR_NEW_12)->anchor(0, .5f)->pos(TextX, Board.height - 104);
        _value = value(Board.height - 138);
        // The height of 0 is provisional here and for the links: drawBoard moves both, depending
        // on whether the own standing is shown above them.
        _ways = board->add<Label>("我要冲级", 20, COLOR_Q_9)->pos(Middle, 0);
        _links = board->add<Node>()->pos(Middle, 0);
        _show = board->add<Button>(UIUtil::YELLOW_FLOWER, "查看排行")->size(170, 56)->pos(Middle, 48);
        // Passes the activity id, by which ActivityRankModule finds the same stored answer.
        _show->onTap({this, [this] { the<ModuleManager>().openOrTell(ActivityRankData{activityId()}); }});
    }

    // Who is sent on his way wants to see it.
    static void follow(int linkId) {
        if (linkId <= 0) return;
        const LinkConfig* link = the<LinkManager>().getLinkCfg(linkId);
        // The kind of link is looked up before the jump and the windows are closed after it. The
        // function is static and takes the id by value, so it needs nothing from a page that goes
        // away with its window.
        bool isWay = link && link->func == "FindWay";
        the<LinkManager>().gotoLink(linkId);
        for (std::string_view window : {OpenServerActivityData::key, AllGrowthActivityData::key})
            if (isWay) the<ModuleManager>().close(window);
    }

    void drawBoard() {
        int rank = ownRank();
        bool isRanked = activityId() != ByMail;
        // Without the own standing the rest moves up: the heading stands at 506 - 184 = 322 for a
        // ranking with places and at 506 - 40 = 466 for the one paid by mail. The links start 56
        // lower.
        float top = Board.height - (isRanked ? 184 : 40);
        _own->visible(isRanked);
        _rank->text(rank > 0 ? std::to_string(rank) : "未上榜");
        _valueTitle->text("我的" + cfg().desckey);
        _value->text(std::to_string(told().process));
        _ways->text(cfg().details)->y(top);
        _show->visible(isRanked);
        _links->y(top - 56);
    }
    void drawLinks() {
        _links->removeChildren();
        constexpr int Most = 4;
        constexpr Point Step{124, 108};
        const auto& links = cfg().otherParam.link;
        for (int i = 0; i < std::min(Most, int(links.size())); ++i) {
            const auto& link = links[std::size_t(i)];
            // Fills a grid of two columns, row by row: link 0 lands at (-62, 0), link 3 at (62,
            // -108). i / 2 has to stay an integer division, or the tiles of a row would slant.
            Point at{(float(i % 2) - .5f) * Step.x, -float(i / 2) * Step.y};
            auto* tile = _links->add<Button>("#common2plist/tongyong_jinbiwenzidi.png")->size(74, 74)->pos(at);
            tile->add<Sprite>(link.icon)->pos(37, 37);
            tile->onTap({this, [id = link.linkId] { follow(id); }});
            auto* name = _links->add<Label>(link.iconName, 18, COLOR_NEW_12)->pos(at.x, at.y - 52);
            name->onTap({this, [id = link.linkId](Node*) { follow(id); }});
        }
    }

    Node* _tabs;
    // Belongs to _tabs and is replaced by each drawTabs; null until the first one.
    TabRow* _row = nullptr;
    ListView* _list;
    Countdown* _left = nullptr;
    Label *_hurry = nullptr, *_rank = nullptr, *_valueTitle = nullptr, *_value = nullptr, *_ways = nullptr;
    Node *_own = nullptr, *_links = nullptr;
    Button* _show = nullptr;
    std::vector<int> _ids; // of the tabs
};
ZK_PAGE(ActivityRankPanel)

} // namespace zk
