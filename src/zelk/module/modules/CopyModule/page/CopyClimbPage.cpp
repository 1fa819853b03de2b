/*
 * Shows the floors of the climb in a list split into two chapters, and lets the player fight the
 * next floor or sweep those he has beaten before. _today and _best, the floors done today and
 * ever, decide nearly all that is seen: load() reads them from CopyManager, server answers replace
 * them, and updatePage() brings list, buttons and red marks into line. Floors are numbered from 1
 * through both chapters, but list rows from 1 within a chapter, with firstOf() leading from one to
 * the other. The monsters' figures are kept by row and disposed of before the list is reloaded or
 * the page goes.
 */
#include "module/modules/CopyModule/page/CopyClimbPage.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "events/Module.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Role.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "module/common/ZelkUtil.h"
#include "module/common/item/RewardRow.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/page/CopyClimbHelpPage.h"
#include "module/modules/CopyModule/page/HallPages.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/CopyDef.h"
#include "protocol/ObjDef.h"
#include "state/copy/CopyManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/world/ResourceManager.h"

#include <algorithm>
#include <tuple>

namespace zk {

ZK_PAGE(CopyClimbPage)

namespace {

// Seen is the number of cells in view; it sets the list's width, the step of the arrows and the
// last cell a chapter may open at.
constexpr int HallTab = 5, Seen = 4;
constexpr Size Board{1060, 560}, Cell{208, 430}, ButtonSize{170, 58};
constexpr float ListY = 26, ArrowX = 478, ButtonY = -238, ScrollTime = .2f, FigureScale = .55f;
constexpr Point HelpAt{-470, 256};

} // namespace

void CopyClimbPage::registerAll(bool isRegister) {
    registerCmd(&CopyClimbPage::onSweep, isRegister);
    registerCmd(&CopyClimbPage::onInfo, isRegister);
    // The event starts the same fight as the button.
    addEvent(EventName::COPY_MODULE_CLIMB_START_BATTLE_EVENT, &CopyClimbPage::onEnterCopy, isRegister);
}

// Floors and progress have to be there before build() and updatePage(), whose list callbacks read
// them.
void CopyClimbPage::load(const Data& loadData) {
    if (isLoaded()) return;
    BasePage::load(loadData);
    _floors = the<CopyManager>().getCopyClimbCfg();
    // Counts the floors of chapter 1. Floor numbers up to _first are then taken as that chapter,
    // so the table must have all of them at its front.
    _first = int(std::ranges::count(_floors, 1, &CopyClimbConfig::cantoId));
    const GCGetPlotTowerInfoRsp& data = the<CopyManager>().getPlotTowerData();
    _today = data.towerCopyDailyNum, _best = data.towerCopyHistoryNum;
    // The nodes are built once; a later load only brings them up to date.
    if (!_list) build();
    updatePage();
    the<AudioManager>().playAudio(9256);
}

// The figures are disposed of before the base class takes the page down.
void CopyClimbPage::unload() {
    dropFigures();
    BasePage::unload();
}

void CopyClimbPage::build() {
    _root->add<Sprite9>("image/fubendating_bg.png", Board);
    _titles[0] = _root->add<Sprite>("word/xunxian_zi_xunxianpian.png")->pos(0, 256);
    _titles[1] = _root->add<Sprite>("word/xunxian_zi_zhenxianpian.png")->pos(0, 256);
    _list = _root->add<ListView>(Size{Cell.width * Seen, Cell.height}, Cell.width, ScrollView::Horizontal)
                ->anchor(.5f, .5f)
                ->pos(0, ListY);
    // One list serves both chapters: the callbacks look at _chapter when they are called, so a
    // reload after changing it is enough.
    _list->rows({this, [this] { return countOf(_chapter); }}, {this, &CopyClimbPage::fillFloor})->showBar(false);
    _list->onScroll({this, [this](const ScrollView::Event&) { showWays(); }});
    for (int way : {-1, 1}) {
        auto* arrow = _root->add<Button>("#common2plist/tongyong_jiantou.png")->pos(float(way) * ArrowX, ListY);
        arrow->scaleX(float(-way));
        arrow->onTap({this, [this, way](Button*) { onArrow(way); }});
    }
    // These buttons share the positions of the arrows; showWays() decides when they are seen.
    auto addChapter = [this](std::string_view word, float x) {
        return _root->add<Button>(UIUtil::BLUE)->face(word)->size(100, 64)->pos(x, ListY);
    };
    _back = addChapter("word/xunxian_zi_xunxianpian1.png", -ArrowX);
    // Opens chapter 1 at its end, next to where the player came from: with 20 floors that is 20 -
    // 4 + 1 = 17, so 17 to 20 are in view. Too short a chapter is caught by the clamp in
    // showToIndex().
    _back->onTap({this, [this](Button*) { showToIndex(_first - Seen + 1); }})->name("xunxian");
    _on = addChapter("word/xunxian_zi_zhenxianpian1.png", ArrowX);
    _on->onTap({this, [this](Button*) { onChapter2(); }})->name("zhenxian");
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // The label names the condition that onChapter2() checks on a tap.
    if (!human || human->getFlyStep() < 1)
        _on->add<Label>(L("copy_new_feishengkaiqi"), 16, Palette::COLOR_NEW_14)->pos(50, -14);

    _sweep = _root->add<Button>(UIUtil::BLUE)->face("word/fuben_zi_yijianshaodang.png")->size(ButtonSize);
    _sweep->pos(-110, ButtonY);
    // The answer comes back to onSweep(), which moves _today on.
    _sweep->onTap({this, [this](Button*) { request(CGAccomplishTowerCopyReq{CopyDef::PlotBoss}); }});
    _hint = CopyHall::addSweepHint(_root.get(), _sweep);
    _fight = _root->add<Button>(UIUtil::YELLOW_FLOWER)->face("word/fuben_zi_kaishitiaozhan.png")->size(ButtonSize);
    _fight->pos(110, ButtonY)->onTap({this, [this](Button*) { onEnterCopy(); }});
    _root->add<Button>(UIUtil::YELLOW, "称号", 18.f)->size(90, 40)->pos(HelpAt)->onTap({this, [this](Button*) {
                                                                                            showClickHelpPage();
                                                                                        }});
    _root->add<Label>(L("rule_wanfashuoming"), 18, Palette::COLOR_NEW_12)->anchor(1, .5f)->pos(472, 256);
    _root->add<Button>(UIUtil::HELP)->size(36, 36)->pos(496, 256)->onTap({this, [](Button*) {
                                                                              the<ModuleManager>().open(CopyRuleData{
                                                                                  .title = L("copyRulePlotBossTitle"),
                                                                                  .rule = L("copyRulePlotBossRule")});
                                                                          }});
}

// Which title comes next, and how many floors are missing for it.
void CopyClimbPage::showClickHelpPage() {
    // Past the last title there is no next floor, and the card shows the highest title instead.
    // With _best 12 and the next title at 20, 8 floors are missing; at 0 or less the text for
    // success is taken.
    auto [item, floor] = the<CopyManager>().getClimbNextTitleInfo(_best);
    if (!floor) std::tie(item, floor) = lastTitle();
    const ItemConfig* cfg = item ? the<BagManager>().getItemCfg(item) : nullptr;
    // Leaves without a card if the table has no title or the item is unknown.
    if (!cfg) return;
    int missing = floor - _best;
    // A help card that is still open goes first. The new one unloads itself through closeFunc when
    // its closing animation has ended.
    _pages.unload();
    _pages.show("CopyClimbHelpPage", _root.get(),
                CopyClimbHelpData{.closeFunc = {this, [this] { _pages.unload(); }},
                                  .text = missing > 0 ? L("copy_new_jiejintongguanshu", missing)
                                                      : L("copy_new_chenggongjiejin"),
                                  .desc = L("copy_new_xunxianchenghaomiaoshu"),
                                  .title = cfg->effect,
                                  .closePos = HelpAt});
}

// Looks from the top down, so the first title found is the highest. Without any, both values are
// 0, which showClickHelpPage() takes as nothing to show.
std::pair<ItemId, int> CopyClimbPage::lastTitle() const {
    for (int floor = int(_floors.size()); floor > 0; --floor)
        if (ItemId title = _floors[std::size_t(floor) - 1]->titleReward) return {title, floor};
    return {};
}

// ---- how far he is

void CopyClimbPage::onSweep(const GCAccomplishTowerCopyRsp& answer) {
    // Other towers are answered with the same message. A sweep changes only the floors of today,
    // since it can't raise the record.
    if (answer.copyType != CopyDef::PlotBoss) return;
    _today = answer.dailyNum;
    updatePage();
    CopyHall::showSweepResult(answer.rewardItemList);
}

void CopyClimbPage::onInfo(const GCGetPlotTowerInfoRsp& answer) {
    _today = answer.towerCopyDailyNum, _best = answer.towerCopyHistoryNum;
    updatePage();
}

// Sweeping makes sense while today's floor is below the record: 5 done today with a best of 30
// leaves something, 30 and 30 nothing. Button, hint and red marks all follow this one value.
void CopyClimbPage::updatePage() {
    bool canSweep = _today < _best;
    dropFigures();
    if (_list->show(_today)) showToIndex(_today);
    _sweep->grey(!canSweep);
    _hint->visible(canSweep);
    UIUtil::updateObjRedWid(_sweep, canSweep);
    // The hall's tab carries a mark of its own, so it is told as well.
    the<EventManager>().dispatchEvent(EventName::BG_PAGE_UPDATE_RED_STATE,
                                      TabRedEvent{.index = HallTab, .state = canSweep});
}

// Switches to the chapter of the given floor and puts that floor first in view where it can.
// Floors out of range are accepted: 0, before the first fight of the day, becomes 1.
void CopyClimbPage::showToIndex(int floor) {
    int last = int(_floors.size());
    // The inner max keeps the upper bound from falling below 1 on an empty table, which std::clamp
    // doesn't allow.
    floor = std::clamp(floor, 1, std::max(1, last));
    // Has to be set before the reload, as countOf() and fillFloor() work with it.
    _chapter = floor > _first ? 2 : 1;
    _titles[0]->visible(_chapter == 1);
    _titles[1]->visible(_chapter == 2);
    // Turns the floor into a cell of its chapter: with 20 floors in the first, floor 23 is cell 3
    // of the second.
    int cell = floor - firstOf(_chapter) + 1;
    dropFigures();
    // The start is held back so that the last cells still fill the view: a chapter of 10 opens at
    // cell 7 at the latest, one of fewer than 4 at cell 1.
    _list->reload(std::max(1, std::min(cell, countOf(_chapter) - Seen + 1)));
    // Grey when today's climb stands exactly at the end of the chapter shown.
    _fight->grey(_today == (_chapter == 1 ? _first : last));
    showWays();
}

// To the other chapter, in place of the arrow where this one ends.
void CopyClimbPage::showWays() {
    // The margins of 1 allow for scrolling that stops just short of an end. Without floors beyond
    // _first there is no way on.
    float x = _list->scroll().x, most = _list->range().x;
    _back->visible(_chapter == 2 && x <= 1);
    _on->visible(_chapter == 1 && x >= most - 1 && int(_floors.size()) > _first);
}

void CopyClimbPage::onArrow(int way) {
    // Moves by a whole view, 4 * 208 = 832, and the clamp below keeps it within the list.
    float to = _list->scroll().x + float(way * Seen) * Cell.width;
    _list->scrollTo({std::clamp(to, 0.f, _list->range().x), 0}, ScrollTime);
}

// A missing player record counts as not having reached the step, so the chapter stays shut with a
// tip.
void CopyClimbPage::onChapter2() {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    if (!human || human->getFlyStep() < 1) the<TipsWordManager>().showKey("copy_new_feishengdengjibuzu");
    else showToIndex(_first + 1);
}

// _today floors are done, so used as an index it means the next one: after 5 floors _floors[5] is
// floor 6. The first check also catches an empty table, and the max a negative count.
void CopyClimbPage::onEnterCopy() {
    if (_today >= int(_floors.size())) return the<TipsWordManager>().showKey("copy_new_yijingzuigaoceng");
    int copyId = _floors[std::size_t(std::max(_today, 0))]->copyId;
    if (copyId > 0) CopyHall::enter({.worldId = copyId, .line = 1});
}

// ---- the floors

void CopyClimbPage::fillFloor(ListRow& row) {
    int floor = firstOf(_chapter) + row.index() - 1;
    const CopyClimbConfig& cfg = *_floors[std::size_t(floor) - 1];
    Point middle{Cell.width / 2, Cell.height / 2};
    // A row is reused for other floors. Its nodes are added just once, and what depends on the
    // floor is set further down by their names.
    if (row.isNew()) {
        row.add<Sprite9>("#common2plist/tongyong_tipsneikuang.png", Size{Cell.width - 10, Cell.height - 6})
            ->pos(middle);
        row.add<Label>("", 20, Palette::COLOR_Q_9)->pos(middle.x, 404)->z(3)->name("name");
        row.add<Node>()->pos(middle.x, 196)->name("figure");
        row.add<Sprite>("word/fuben_yijisha.png")->pos(middle.x, 250)->z(3)->name("killed");
        row.add<Node>()->pos(middle.x, 356)->z(3)->name("title");
        row.add<Node>()->pos(0, 160)->name("track");
        row.add<Label>("", 16, Palette::COLOR_NEW_12)->pos(middle.x, 134)->name("limit");
        row.add<Sprite>("word/fuben_zi_meirijiangli.png")->pos(middle.x, 104)->name("daily");
        row.add<Sprite>("word/fuben_zi_shoutongjiangli.png")->pos(middle.x, 104)->name("first");
        row.add<RewardRow>(RewardRowOptions{.step = 77, .scale = .78f, .mostWidth = 190})
            ->pos(middle.x, 50)
            ->name("rewards");
    }
    // Known means beaten at some time, done means beaten today; texts, rewards and marks below
    // choose by these two.
    bool isKnown = floor <= _best, isDone = floor <= _today;
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // The warning colour is for floors still to be beaten; those beaten before get none, however
    // strong they are.
    bool isWeak = !isKnown && human && cfg.power > human->getPower();
    row.child<Label>("name")->text(L("copy_new_wenben_dijiguan_" + std::to_string(cfg.cantoId), row.index()));
    // isDone is asked first, because a floor done today is normally a known one too and would
    // otherwise get the text for sweeping.
    row.child<Label>("limit")
        ->text(isDone    ? L("copy_new_mingrikesaodang")
               : isKnown ? L("copy_new_kesaodang")
                         : L("copy_new_tuijianzhanli", cfg.power))
        ->color(isWeak    ? Palette::COLOR_NEW_14
                : isKnown ? Palette::COLOR_NEW_10
                          : Palette::COLOR_NEW_12);
    row.child("daily")->visible(isKnown);
    row.child("first")->visible(!isKnown);
    row.child("killed")->visible(isDone);
    row.child<RewardRow>("rewards")->show(isKnown ? cfg.dailyReward : cfg.firstReward);
    fillTrack(row, floor);
    updateSpine(row, floor);
    updateTitle(row, cfg);
}

// From floor to floor, lit as far as he has ever been.
void CopyClimbPage::fillTrack(ListRow& row, int floor) {
    // Each cell draws its own two halves of the line, 104 wide, with their middles at 52 and 156,
    // so neighbouring cells join up.
    constexpr Size Half{Cell.width / 2, 8};
    Node* track = row.child("track");
    track->removeChildren();
    auto add = [&](float x, bool isLit) {
        track->add<Sprite9>("image/zhujiemian_jindutiaodi.png", Half)->pos(x, 0);
        if (isLit) track->add<Sprite9>("image/zhujiemian_jindutiao.png", Half)->pos(x, 0);
    };
    // The half before a floor is lit once that floor was reached, the half after it once the next
    // one was. With _best 7, floor 7 is lit on its left side only and floor 8 on neither. The
    // outer halves at the chapter's ends are left out.
    if (row.index() > 1) add(Cell.width / 4, floor <= _best);
    if (row.index() < countOf(_chapter)) add(Cell.width * 3 / 4, floor < _best);
    track->add<Sprite>("image/fubendating_xingxing.png")->size(26, 26)->pos(Cell.width / 2, 0)->grey(floor > _best);
}

// Keeps the figure that a row already plays if the monster is the same, and replaces it otherwise,
// since the row may have been used for another floor.
void CopyClimbPage::updateSpine(ListRow& row, int floor) {
    std::uint32_t monsterId = _floors[std::size_t(floor) - 1]->monsterId;
    Figure& figure = _figures[&row];
    if (!figure.player || figure.monsterId != monsterId) {
        auto& movies = the<ResourceManager>();
        const ObjConfig* obj = the<CopyManager>().getObjCfg(monsterId);
        // The empty iterator only gives the expression its type; without obj the next line stops
        // before comparing it.
        auto body = obj ? obj->DecorateData.find(AvatarLayer::CLOTHES) : std::map<int, std::uint32_t>::const_iterator();
        MovieName movie = obj && body != obj->DecorateData.end() ? MovieName(body->second) : MovieName();
        // A monster without a movie of its own gets the general one for monsters.
        if (!movies.hasMovie(movie)) movie = movies.getRepAvatarDecorate(ObjCategory::MONSTER);
        // Has to go before the assignment below, which overwrites the only handle kept here to the
        // old player.
        if (figure.player) figure.player->dispose();
        figure = {monsterId, ZelkUtil::playStateMovie({.movieName = movie,
                                                       .parent = row.child("figure"),
                                                       .action = ObjAction::STAND,
                                                       .direction = ObjDirection::SOUTH_WEST,
                                                       .scaleX = FigureScale,
                                                       .scaleY = FigureScale})};
    }
    // Stands outside the condition because _today can change while the monster stays the same.
    row.child("figure")->grey(floor <= _today, true);
}

void CopyClimbPage::updateTitle(ListRow& row, const CopyClimbConfig& cfg) {
    Node* title = row.child("title");
    // The row may last have shown a floor with a title, so it is cleared even if this floor has
    // none.
    title->removeChildren();
    const ItemConfig* item = cfg.titleReward ? the<BagManager>().getItemCfg(cfg.titleReward) : nullptr;
    int titleId = item ? item->effect : 0;
    if (titleId <= 0) return;
    Node* picture = GameUtil::getPlotBossTitleNode(title, titleId);
    if (!picture) return;
    picture->scale(.8f);
    title->add<Sprite>("word/fuben_zi_chenghaojiangli.png")->pos(0, 24);
    // The id is captured by value, as the tap comes after the method has ended.
    picture->onTap({this, [titleId](Node*) { the<ModuleManager>().openOrTell(TitleTipsData{titleId}); }});
}

// The map is emptied before anything is disposed of, so a repeated call, as when updatePage() goes
// on to showToIndex(), finds nothing to dispose of twice.
void CopyClimbPage::dropFigures() {
    for (auto& [row, figure] : std::exchange(_figures, {}))
        if (figure.player) figure.player->dispose();
}

} // namespace zk
