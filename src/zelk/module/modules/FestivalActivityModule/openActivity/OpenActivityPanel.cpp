/*
 * Shows the prizes of an activity as a list under a head, with tabs for group buying or a column
 * for the leader of a ranking where the kind calls for them. Each draw makes a new
 * OpenActivityProcessor, which decides the rows, their texts and their states, so that the page
 * only lays them out. The order within draw matters: head, tabs and row size all ask the
 * processor, and drawLeader takes the first row out of _rows before the list shows the others.
 */
#include "base/Format.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/Rank.h"
#include "module/ModuleManager.h"
#include "module/common/activity/HeadedPage.h"
#include "module/common/activity/PrizeAgain.h"
#include "module/common/activity/PrizeRow.h"
#include "module/common/choice/TabRow.h"
#include "module/common/item/RewardRow.h"
#include "module/manager/LinkManager.h"
#include "module/modules/FestivalActivityModule/openActivity/OpenActivityProcessor.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/OpenActivityManager.h"

#include <algorithm>
#include <optional>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Room = ActivityPage::Room;
constexpr float Gap = HeadedPage::Gap, GroupHeight = 44, ColumnWidth = 220;
// Rows of a ranking give up the width of the leader's column and one gap.
constexpr Size WideRow{Room.width, 112}, NarrowRow{Room.width - ColumnWidth - Gap, 112};

// Numbers outside 2 to 7, 1 among them, end up at mountType.
RankType rankOf(int growthSystem) {
    switch (growthSystem) {
    case 2: return RankType::wingType;
    case 3: return RankType::magicWpType;
    case 4: return RankType::petType;
    case 5: return RankType::pet_magicWpType;
    case 6: return RankType::pet_mountType;
    case 7: return RankType::pet_wingType;
    default: return RankType::mountType;
    }
}

} // namespace

// The usual page of activities: recharging, spending, growing, rankings. Each prize has a row that tells what it takes.
class OpenActivityPanel : public HeadedPage {
public:
    explicit OpenActivityPanel(Node* container) : HeadedPage(container) {
        _groups = _root->add<Node>();
        _leader = _root->add<Node>()->pos(-(Room.width - ColumnWidth) / 2, BelowY);
        _list = _root->add<ListView>(WideRow, WideRow.height)->gap(Gap)->delayCreate();
        _list->rows({this, [this] { return int(_rows.size()); }}, {this, &OpenActivityPanel::fillRow});
    }

protected:
    void registerAll(bool isRegister) override {
        HeadedPage::registerAll(isRegister);
        drawOn<GCGangActivityDataRsp, GCUpgradeActivityRsp, GCCumulativeChargeRsp, GCTargetActivityRsp,
               GCRankActivityDataRsp, GCMobilizeActivityRsp, GCFirstChargeActivityRsp, GCConsumeTotalDataRsp,
               GCMServerChargeAllRsp, GCFestivalChargeRsp, GCMServerLigeanceRsp>(isRegister);
    }

    void draw() override {
        // The processor reads the progress once, in its constructor, so it is replaced on each
        // draw to show new numbers. Before the first draw _rules is empty, and group, rowSize and
        // fillRow must not run.
        _rules.emplace(activityId(), cfg());
        drawHead();
        drawGroups();
        // A row points to prizes in the config or, for the repeatable prize, inside _rules itself.
        // Whenever _rules is replaced, the rows have to be fetched again too.
        _rows = _rules->rows(group());
        drawLeader();
        // What lies above the list is taken from its height, and half of it moves the centre down.
        // Narrow rows also shift right by half of what they lack, which frees the column on the
        // left.
        float under = HeadHeight + Gap + (_rules->groups().empty() ? 0 : GroupHeight), width = rowSize().width;
        _list->size(width, Room.height - under)->pos((Room.width - width) / 2, -under / 2);
        _list->show(activityId(), group());
    }

private:
    Size rowSize() const { return _rules->isRanking() ? NarrowRow : WideRow; }

    void drawHead() {
        // Without a link id the text is empty, which stands for no button.
        std::string_view link = cfg().linkId ? _rules->linkText() : "";
        HeadedPage::draw();
        _head->progress(_rules->progressText());
        _head->button(link, {this, [this] { the<LinkManager>().gotoLink(cfg().linkId); }});
        if (cfg().activityType == OpenActivityManager::kCumulateRecharge) _head->until(-1);
    }

    // Group buying has prizes for each number of players that take part.
    void drawGroups() {
        _groups->removeChildren();
        std::vector<std::string> names;
        for (int players : _rules->groups()) names.push_back("团购" + std::to_string(players) + "人");
        // The old tabs are already removed here, so an activity without groups keeps none from the
        // one before.
        if (names.empty()) return;
        auto* tabs = _groups->add<TabRow>(names, Size{112, GroupHeight - 6},
                                          Callback<void(int)>{this, &OpenActivityPanel::onGroup}, 18.f);
        tabs->pos(-Room.width / 2, Room.height / 2 - HeadHeight - GroupHeight / 2 - 2);
        tabs->select(group());
        // Tabs and groups both count from 1, in the same order. canGet builds the full rows of a
        // group, so each tab marks its own claimable prizes and not just those of the chosen one.
        for (int i = 1; i <= tabs->count(); ++i) tabs->red(i, _rules->canGet(i));
    }
    void onGroup(int group) {
        _group = group;
        draw();
    }
    // The choice outlives a redraw and may not fit the groups that exist now, so it is limited
    // when read: a choice of 3 with two groups gives 2, and no groups give 1.
    int group() const { return std::clamp(_group, 1, std::max(1, int(_rules->groups().size()))); }

    // Of a ranking: who leads, and what he gets, which is the first of the prizes.
    void drawLeader() {
        _leader->removeChildren();
        // The check for empty rows protects the front() and begin() below.
        if (!_rules->isRanking() || _rows.empty()) return;
        Size size{ColumnWidth, Room.height - HeadHeight - Gap};
        // Both kinds of ranking have this column, but only ktoTop has a list to open and a title
        // that speaks of one.
        bool hasRanking = cfg().activityType == OpenActivityManager::ktoTop;
        auto [name, career] = leader();
        float top = size.height / 2;
        _leader->add<Sprite9>("image/duanzao_ditu.png", size);
        _leader->add<Label>(hasRanking ? format("当前%s榜第一名", cfg().desckey) : cfg().desckey, 18, COLOR_Q_9)
            ->pos(0, top - 24);
        // A career of 0 means that nobody leads yet, so there is no portrait.
        if (career) _leader->add<Sprite>(GameUtil::getCareerImage(career))->size(76, 76)->pos(0, top - 82);
        _leader->add<Label>(name, 18, COLOR_NEW_12)->pos(0, top - 138);
        auto* prizes = _leader->add<RewardRow>(RewardRowOptions{.scale = .7f, .most = 4, .mostWidth = size.width - 20});
        prizes->show(*_rows.front().prizes)->pos(0, top - 196);
        _leader->add<Label>("奖励通过邮件发送", 16, COLOR_9)->pos(0, top - 246);
        if (hasRanking)
            _leader->add<Button>(UIUtil::BLUE, "查看排行榜", 18)
                ->size(140, 46)
                ->pos(0, 34 - top)
                ->onTap({this, [this] { the<ModuleManager>().openOrTell(RankData{rankOf(cfg().secondType)}); }});
        // The column now shows this prize, so the list must not repeat it. This has to stay behind
        // the last use of _rows.front().
        _rows.erase(_rows.begin());
    }
    std::pair<std::string, int> leader() const {
        // Generic because the two answers are different types that share these fields. No answer,
        // or an empty player id, gives the placeholder name and career 0.
        auto from = [](const auto* data) {
            bool has = data && !data->firstPlayerId.empty();
            return has ? std::pair(data->firstPlayerName, data->firstCareer) : std::pair(std::string("虚位以待"), 0);
        };
        auto& activities = the<OpenActivityManager>();
        return cfg().activityType == OpenActivityManager::ktoTop
                   ? from(activities.data<GCRankActivityDataRsp>(activityId()))
                   : from(activities.data<GCMServerLigeanceRsp>(activityId()));
    }

    void fillRow(ListRow& row) {
        using Row = OpenActivityRow;
        const Row& prize = _rows[std::size_t(row.index()) - 1];
        // Both states for taking the prize again count as claimable here; the text and the tap are
        // changed for them further down.
        AMState state = prize.state == Row::Got          ? AMState::kGot
                        : prize.state == Row::NotReached ? AMState::kDisable
                                                         : AMState::kCanGet;
        auto* button = fillPrize(row, prize.title, *prize.prizes, state,
                                 {.size = rowSize(), .instead = prize.byMail ? "邮件发送" : ""});
        // A target of 0, as with prizes counted in stars, shows no progress.
        if (prize.target > 0) button->progress(prize.process, prize.target, prize.isEnough);
        if (prize.state == Row::AgainNow || prize.state == Row::AgainAfterRecharge) button->button()->text("再领一次");
        if (prize.state == Row::AgainAfterRecharge) {
            // He must recharge before he can claim again, so the red dot goes and the tap leads to
            // the offer instead of sending a claim.
            UIUtil::updateObjRedWid(button->button(), false);
            button->onTake({this, [this] { offerPrizeAgain(activityId(), "OpenActivityItem_onGetHandler"); }});
        } else {
            // The claim key is worked out now and captured by value, because _rows may have been
            // rebuilt by the time he taps.
            button->onTake({this, [this, key = _rules->claimKey(prize)] { claim(key); }});
        }
    }

    Node *_groups, *_leader;
    ListView* _list;
    std::optional<OpenActivityProcessor> _rules;
    std::vector<OpenActivityRow> _rows;
    int _group = 1; // that he has chosen last
};

ZK_PAGE(OpenActivityPanel)

} // namespace zk
