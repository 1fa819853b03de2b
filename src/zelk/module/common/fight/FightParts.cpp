/*
 * Builds the pieces that the pages beside a fight are made of, and fills them again when their
 * data changes. Rank and boss lists keep their own copy of what they show; a setter changes that
 * copy and then refreshes the list view, which asks back for the number of rows and has each row
 * filled from the copy. The single boss and the rows of the boss list share one way of drawing a
 * life bar. Places are counted from the upper left corner, so y is negative further down.
 */
#include "module/common/fight/FightParts.h"

#include "base/Format.h"
#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/ProgressBar.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Role.h"
#include "module/common/NodeUtil.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "tables/Monster.h"
#include "tables/Role.h"

#include <algorithm>
#include <tuple>
#include <utility>

namespace zk {

namespace FightLook {

// Rank 1 takes the first colour and rank 3 the last; 0, 4 and beyond get the plain colour, so the
// table is not read outside its three entries.
Color rankColor(int rank) {
    constexpr Color Colors[] = {Palette::COLOR_NEW_14, Palette::COLOR_NEW_3, Palette::COLOR_NEW_4};
    return rank >= 1 && rank <= 3 ? Colors[rank - 1] : Color{};
}

std::string percent(double value, int decimals) { return format(decimals == 2 ? "%.2f%%" : "%.1f%%", value); }

Label* word(Node* to, std::string_view text, Point at, float fontSize, Color color) {
    return to->add<Label>(text, fontSize, color)->outline(Edge)->anchor(.5f, .5f)->pos(at);
}

RichText* line(Node* to, std::string_view text, Point at, float fontSize) {
    return to->add<RichText>(text, fontSize, Palette::COLOR_NEW_12)->outline(Edge)->anchor(0, .5f)->pos(at);
}

Button* help(Node* to, Point at, TapFunc onTap) {
    return to->add<Button>(UIUtil::HELP)->size(32, 32)->pos(at)->name("help")->onTap(std::move(onTap));
}

} // namespace FightLook

using namespace FightLook;

// Experience starts over with a new level, so the new value may be below the old one. With 900 of
// 1000 before and 50 now, the difference is -850, and adding the 1000 of the level left behind
// gives 150. The role manager must already hold the new level, for the one before is looked up as
// one less. Without a config for it the gain counts as 0.
std::int64_t FightPage::expGained(const RoleValueEvent& change, int reason) {
    if (change.reason != reason) return 0;
    std::int64_t gain = subClamped(change.newValue, change.oldValue);
    if (gain >= 0) return gain;
    const auto& role = the<RoleManager>(); // it has lifted him to another level
    const PlayerExpConfig* before = role.getPlayerExpCfg(role.getLevel() - 1);
    return before ? std::max<std::int64_t>(0, addClamped(gain, before->expMax)) : 0;
}

Node* FightPage::addGround(float height) {
    return _root->add<Sprite9>("#main2plist/zhujiemian_renwubiaotidi.png", Size{Width, height})
        ->anchor(0, 1)
        ->onTouch([](const TouchEvent&) { return true; });
}

Node* FightPage::addTitle(float height) {
    return _root->add<Sprite9>("image/shijieboss_heitiao.png", Size{Width, height})->anchor(0, 1);
}

// The fill is 4 narrower and lower than its ground and starts 2 further right, which leaves a rim
// of 2 all round. Bar and label are both returned, since the callers have to set them later.
static std::pair<ProgressBar*, Label*> addLifeBar(Node* to, float width, float y) {
    to->add<Sprite9>("image/zhujiemian_jindutiaodi.png", Size{width, 18})->anchor(0, .5f)->pos(Side, y);
    auto* bar = to->add<ProgressBar>("image/zhujiemian_jindutiao.png", Size{width - 4, 14});
    bar->anchor(0, .5f)->pos(Side + 2, y);
    return {bar, word(to, "", {Side + width / 2, y})};
}

BossLife::BossLife(std::string_view go, TapFunc onGo, float width) {
    std::tie(_bar, _text) = addLifeBar(this, width, 0);
    add<Button>(UIUtil::YELLOW, go, 18)->size(68, 34)->pos(Width - 46, 0)->onTap(std::move(onGo));
    set(100);
}

// Exactly 100 is written without decimals, while 99.5 becomes "99.5%". The parameter hides the
// function of the same name, hence the qualified call.
void BossLife::set(double percent) {
    _bar->percent(float(percent));
    _text->text(percent == 100 ? "100%" : FightLook::percent(percent));
}

namespace {
constexpr float RankHeight = 20, HeadHeight = 24, BossHeight = 50;
// Middles of the columns: the outer two keep a fixed distance from the edges and the name moves
// with the width. A width of 260 gives 28, about 122 and 224.
struct Columns {
    explicit Columns(float width) : x{28, width * .47f, width - 36} {}
    float x[3];
};
} // namespace

HurtRanks::HurtRanks(float width, float height, const Heads& heads) : _width(width) {
    for (int i = 0; i < 3; ++i)
        word(this, heads[std::size_t(i)], {Columns(width).x[i], -HeadHeight / 2}, 16, Palette::COLOR_Q_9);
    // The list begins beneath the heads, so the whole piece is 24 taller than the height passed
    // in.
    _list = add<ListView>(Size{width, height}, RankHeight)->anchor(0, 1)->pos(0, -HeadHeight);
    _list->rows({this, &HurtRanks::count}, {this, &HurtRanks::fillRow});
}

void HurtRanks::set(std::vector<HurtRank> ranks, bool marksOwner) {
    _ranks = std::move(ranks);
    _marksOwner = marksOwner;
    _list->refresh();
}

void HurtRanks::fillRow(ListRow& row) {
    // Rows are numbered from 1, the entries from 0.
    const HurtRank& entry = _ranks[std::size_t(row.index()) - 1];
    const Columns columns(_width);
    // A row is emptied and built anew each time, so that no word or mark of an earlier entry stays
    // in it.
    row.removeChildren();
    bool isOwner = _marksOwner && entry.rank == 1, isMarked = isOwner || entry.isTeam;
    // Room for the name before it is cut: at a width of 260 it is 146, or 120 beside a mark. The
    // name also moves 10 to the right then, to clear the mark.
    float nameWidth = columns.x[2] - columns.x[0] - (isMarked ? 76 : 50);
    const std::string texts[] = {entry.rank ? std::to_string(entry.rank) : "",
                                 GameUtil::getStringByWidth(entry.name, nameWidth, 16),
                                 entry.hurt.empty() ? "" : entry.hurt + "%"};
    for (int i = 0; i < 3; ++i)
        word(&row, texts[i], {columns.x[i] + (i == 1 && isMarked ? 10 : 0), RankHeight / 2}, 16, rankColor(entry.rank));
    Point mark{columns.x[0] + 24, RankHeight / 2};
    // An entry gets one mark at most, and the owner's goes before the leader's.
    if (isOwner) row.add<Sprite>("image/kaifumijing_guishu.png")->name("owner")->scale(.7f)->pos(mark);
    else if (entry.isTeam) row.add<Sprite>("#main2plist/icon_143.png")->name("leader")->size(18, 18)->pos(mark);
}

BossList::BossList(float height, TapFunc onGo, bool tellsLevel) : _onGo(std::move(onGo)), _tellsLevel(tellsLevel) {
    _list = add<ListView>(Size{Width, height}, BossHeight)->anchor(0, 1);
    _list->rows({this, [this] { return int(_bosses.size()); }}, {this, &BossList::fillRow});
}

// Both the bosses and their texts are dropped first, because an update alone would keep the
// further bosses and the texts of those without life.
void BossList::set(std::vector<SceneBoss> bosses) {
    _bosses.clear();
    _texts.clear();
    update(bosses);
}

// Bosses are replaced by position, not by id, and the list only grows: two passed in while five
// are shown overwrite the first two and leave three.
void BossList::update(const std::vector<SceneBoss>& bosses) {
    _bosses.resize(std::max(_bosses.size(), bosses.size()));
    std::ranges::copy(bosses, _bosses.begin());
    // A text gives way only once its boss has life again; at a rate of 0 it stays.
    for (const SceneBoss& boss : bosses)
        if (boss.hpRate > 0) _texts.erase(boss.bossId);
    _list->refresh();
}

void BossList::updateText(const std::map<std::uint32_t, std::string>& texts) {
    for (const auto& [bossId, text] : texts) _texts[bossId] = text;
    _list->refresh();
}

void BossList::fillRow(ListRow& row) {
    constexpr float BarWidth = 160, BarY = 14;
    const SceneBoss& boss = _bosses[std::size_t(row.index()) - 1];
    // The parts are made once for each row and found again by name. The button is found by its
    // tag, because its name changes with the boss.
    if (row.isNew()) {
        line(&row, "", {Side, 36})->name("name");
        auto [bar, text] = addLifeBar(&row, BarWidth, BarY);
        bar->name("life"), text->name("text");
        row.add<Button>(UIUtil::YELLOW, L("needday_qianwang"), 18)->size(68, 34)->pos(Width - 46, 24)->tag(1);
    }
    const MonsterConfig* monster = _tellsLevel ? the<CopyManager>().getMonsterCfg(boss.bossId) : nullptr;
    row.child<RichText>("name")->set(monster ? boss.name + " " + L("copyBossLevel", monster->level) : boss.name);
    row.child<ProgressBar>("life")->percent(float(boss.hpRate * 100));
    auto text = _texts.find(boss.bossId);
    // A text goes before the life; without one, a rate of 0.4567 reads "45.67%".
    row.child<Label>("text")->text(text == _texts.end() ? percent(boss.hpRate * 100, 2) : text->second);
    auto* go = static_cast<Button*>(row.childByTag(1));
    // Set on every filling, since a row may come to show another boss; the tap handler can tell
    // from its target's name which one is meant.
    go->name(std::to_string(boss.bossId));
    go->onTap(_onGo);
}

} // namespace zk
