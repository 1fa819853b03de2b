/*
 * Shows the standings of two kinds of duel, each as the player's own result or as a ranking. Both
 * pages keep the last data in _data and draw from it, so a change of tab needs no new message, and
 * before the first updatePage there is nothing to draw. The first page leaves the change of view
 * to begin and redraw of its base. The second builds each view when it is first needed, and from
 * then on refreshes its texts and switches its visibility.
 */
#include "module/modules/MainModule/InfoPage/DuelInfoPages.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/battle/PvpAcrossManager.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "tables/Battle.h"

namespace zk {

using namespace FightLook;

// ---- one against one

void PVPInfoPage::doLoad(const Data&) {
    // The second tab redraws only when the ranking is not the view already.
    addTabs(L("GangDonateModule_paiming"),
            {this,
             [this] {
                 if (_view != Ranking) redraw(Ranking);
             }},
            L("towerdefensecopy_jifen"));
}

void PVPInfoPage::draw() {
    if (!_data) return;
    // The first draw with data settles on the own score. A view whose half of the data is missing
    // is not filled, and the last branch calls begin with None instead.
    if (_view == None) _view = Personal;
    if (_view == Personal && _data->geren) fillOwn(*_data->geren);
    else if (_view == Ranking && _data->paihang) fillRanking();
    else begin(None, false);
}

namespace {
constexpr float DuelColumns[] = {32, 126, 220};
}

void PVPInfoPage::fillRanking() {
    constexpr float RowHeight = 32, Rows = 5;
    // When begin answers false, the table from an earlier call still stands, so a refresh of _list
    // is enough.
    if (!begin(Ranking, true)) return void(_list->refresh());
    const std::string heads[] = {L("Promote_PvpmingCi"), L("new_wanjia"), L("towerdefensecopy_jifen")};
    for (int i = 0; i < 3; ++i) word(_content, heads[i], {DuelColumns[i], -14}, 16, Palette::COLOR_Q_9);
    _list = _content->add<ListView>(Size{Width, RowHeight * Rows}, RowHeight)->anchor(0, 1)->pos(0, -28);
    // Both callbacks read _data at the moment they are called and hold no copy of the list. That
    // is why a refresh shows new rows, and why paihang must be set whenever the list asks.
    _list->rows({this, [this] { return int(_data->paihang->size()); }}, {this, &PVPInfoPage::fillRow});
}

void PVPInfoPage::fillRow(ListRow& row) {
    // Rows count from 1, the vector from 0: row 1 shows element 0.
    const DuelRankRow& player = (*_data->paihang)[std::size_t(row.index()) - 1];
    const auto* human = the<RoleManager>().getHumanData();
    // The own row is found by name. Without human data no row is marked.
    bool isOwn = human && human->getRoleName() == player.roleName;
    const std::string texts[] = {std::to_string(player.rank), GameUtil::getStringByWidth(player.roleName, 124, 16),
                                 std::to_string(player.score)};
    // Clears the texts of an earlier filling, or the new ones would lie on top of them.
    row.removeChildren();
    for (int i = 0; i < 3; ++i)
        word(&row, texts[i], {DuelColumns[i], 16}, 16, isOwn ? Palette::COLOR_NEW_10 : Palette::COLOR_NEW_12);
}

// ---- two against four

namespace {
constexpr int RewardedFights = 10; // further ones bring no items
constexpr float PrizeScale = .8f;

// What a place of the ranking gets, of which 0 is none yet. The bands tell their last places.
std::vector<Reward> placePrize(const std::vector<Pvp2v4AwardConfig*>& bands, int rank) {
    if (rank <= 0) return {};
    // Takes the first band that reaches the rank, so the bands must come in rising order. With
    // last places 1, 3 and 10, rank 2 gets the band of 3, and rank 50 falls through to the award
    // of the last band.
    for (const auto* band : bands)
        if (band->rank >= rank) return band->award;
    return bands.empty() ? std::vector<Reward>() : bands.back()->award;
}
} // namespace

void PVPAcrossInfoPage::doLoad(const Data&) {
    constexpr Size Tab{116, 38};
    constexpr std::string_view Chosen = "#main2plist/cm_but_duiwu_pressed.png";
    addGround(304);
    addTitle(50);
    auto tab = [&](float x, bool ranking) {
        return _root->add<Button>(ButtonImages{"image/shijieboss_heitiao.png", Chosen, Chosen})
            ->size(Tab)
            ->pos(x, -26)
            ->onTap({this, [this, ranking] { choose(ranking); }});
    };
    _ownTab = tab(Width / 2 - 62, false)->name("btn1");
    _rankingTab = tab(Width / 2 + 62, true)->name("btn2");
    // Sets the faces of the tabs at once; the views wait for data.
    choose(false);
}

void PVPAcrossInfoPage::choose(bool ranking) {
    _ranking = ranking;
    // The chosen tab is disabled, so only the other one can be tapped.
    _ownTab->enabled(ranking)->face(ranking ? "word/kuafu_zi_wodexinxia.png" : "word/kuafu_zi_wodexinxi.png");
    _rankingTab->enabled(!ranking)->face(ranking ? "word/kuafu_zi_paimingxinxi.png"
                                                 : "word/kuafu_zi_paimingxinxia.png");
    draw();
}

void PVPAcrossInfoPage::draw() {
    if (!_data) return;
    // Filling comes first because it may create the view whose visibility is set below. The other
    // view may never have been opened, hence the null checks.
    _ranking ? fillRanking() : fillOwn();
    if (_own) _own->visible(!_ranking);
    if (_places) _places->visible(_ranking);
}

PVPAcrossInfoPage::Prizes PVPAcrossInfoPage::addPrizes(Node* view, std::string_view title, float y,
                                                       const std::vector<Reward>& rewards) {
    if (!title.empty()) word(view, title, {Side, y}, 18, Palette::COLOR_Q_9)->anchor(0, .5f);
    // Node and cells are returned together, since updateItemList needs both again if the row is to
    // change later, as _mine does.
    Prizes prizes{view->add<Node>()->pos(Side, y - 12 - ItemCell::WIDTH * PrizeScale)};
    GameUtil::updateItemList(prizes.node, prizes.cells, rewards, PrizeScale);
    return prizes;
}

void PVPAcrossInfoPage::fillOwn() {
    // Built once. The two award rows come from the configuration and are not touched again;
    // without one they stay empty.
    if (!_own) {
        const auto* cfg = the<CopyManager>().getPvp2v4Cfg();
        _own = _root->add<Node>();
        _score = word(_own, "", {Side, -66}, 18);
        _score->anchor(0, .5f);
        _count = line(_own, "", {Side, -94}, 18);
        _won = addPrizes(_own, L("pvpacrossready_sreward"), -122, cfg ? cfg->winAward : std::vector<Reward>());
        _lost = addPrizes(_own, L("pvpacrossready_freward"), -214, cfg ? cfg->loseAward : std::vector<Reward>());
        _got = _own->add<Sprite>("word/fuli_yilingqu.png")->pos(Width - 50, -214);
    }
    // The ninth fight still leaves the note about items in place; from the tenth on the note goes
    // and the picture appears.
    bool isRewarded = _data->count < RewardedFights;
    _score->text(L("pvpacrossready_myscord", _data->score));
    _count->set(L("pvpacrossready_fightCount", _data->count) + (isRewarded ? "#f7b71e<fs18>(道具奖励)" : ""));
    _got->visible(!isRewarded);
}

void PVPAcrossInfoPage::fillRanking() {
    const auto bands = the<CopyManager>().getPvp2v4AwardCfg();
    if (!_places) {
        _places = _root->add<Node>();
        _leader = line(_places, "", {Side, -66}, 16);
        _first = addPrizes(_places, L("pvpacrossready_topreward"), -92,
                           bands.empty() ? std::vector<Reward>() : bands.front()->award);
        _place = line(_places, "", {Side, -182}, 18);
        // Starts empty and is filled at the end of each call, because the player's rank can change
        // between messages.
        _mine = addPrizes(_places, "", -182, {});
        auto button = [this](std::string_view text, float x, std::string_view screen) {
            _places->add<Button>(UIUtil::YELLOW, text, 18)
                ->size(112, 34)
                ->pos(x, -282)
                ->onTap({this, [screen] { the<ModuleManager>().openOrTell(screen); }});
        };
        button("积分排名", Width / 2 - 60, "PVPAcrossScordRank");
        button("排名奖励", Width / 2 + 60, "PVPAcrossRewardShow");
    }
    std::string name = PvpAcrossManager::getSelverRoleName(_data->player);
    // Without a leader's name a text from the language table takes its place.
    if (name.empty()) name = L("SearchPop_wu");
    _leader->set(L("pvpacrossready_topdesc", GameUtil::getStringByWidth(name, 110, 16), _data->player.score));
    _place->set(L("pvpacrossready_selfreward", _data->rank));
    GameUtil::updateItemList(_mine.node, _mine.cells, placePrize(bands, _data->rank), PrizeScale);
}

ZK_PAGE(PVPInfoPage)
ZK_PAGE(PVPAcrossInfoPage)

} // namespace zk
