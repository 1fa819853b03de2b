/*
 * Lays out a boss page of the hall: a list with optional tabs on one side, the chosen boss with
 * its figure, drops and entry button on the other, and score and fatigue where the look asks for
 * them. load() builds the widgets and then calls showGroup(1). Bosses come in through
 * showBosses(), and showStates() later changes only their states. _chosen is a row number counted
 * from 1, with 0 for none, and showChosen() redraws the details from it. The button leads to
 * enterClicked(), while enter() does the travelling and closes the hall.
 */
#include "module/modules/CopyModule/activity/BossHallPage.h"

#include "base/Format.h"
#include "core/Language.h"
#include "core/Questions.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Movie.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/Boss.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/common/Countdown.h"
#include "module/common/NodeUtil.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/ZelkUtil.h"
#include "module/common/choice/TabRow.h"
#include "module/common/item/ItemCell.h"
#include "module/common/item/RewardRow.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/activity/BossTexts.h"
#include "module/modules/CopyModule/page/HallPages.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/ObjDef.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/player/RoleManager.h"
#include "state/world/ResourceManager.h"
#include "state/world/WorldCfgManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

ZK_ASKS(CGBossFatigueCdReq)

namespace {

constexpr Size NamePlate{44, 230}, Side{316, 560}, Entry{300, 90}, Details{728, 560}, Tab{145, 51};
constexpr float SideX = -372, DetailsX = 166, TabRoom = 58, HintRoom = 40;
constexpr ItemId LostItem = 0x20030107; // stands for what one may lose where all servers meet
constexpr Color Edge{20, 30, 38, 255};
constexpr int Hour = 3600, Minute = 60;

std::string minutesAndSeconds(double seconds) {
    auto left = std::int64_t(seconds);
    return format("%s:%s", left / Minute, left % Minute);
}

} // namespace

// Rounds down to the largest whole unit: 7199 gives 1 hour and 150 gives 2 minutes. Below 60
// seconds the number is a fixed 1 behind a prefix, so that no 0 minutes appear.
std::string BossTexts::backIn(int seconds) {
    std::string when = seconds >= Hour     ? format("%s", seconds / Hour) + L("sit_word_unit_hour")
                       : seconds >= Minute ? format("%s", seconds / Minute) + L("sit_word_unit_minutes")
                                           : L("gold_buzu") + "1" + L("sit_word_unit_minutes");
    return when + L("copy_new_hou") + L("copy_new_shuaxin");
}
std::string BossTexts::backAt(std::string_view hour) {
    return std::string(hour) + L("swordPool_dian") + L("copy_new_shuaxin");
}

BossHallPage::BossHallPage(Node* container, Look look) : BasePage(container), _look(std::move(look)) {}

// Only pages with a score listen, because both handlers write to widgets that addScore() creates
// for those pages alone.
void BossHallPage::registerAll(bool isRegister) {
    if (!_look.hasScore) return;
    registerCmd(&BossHallPage::onFatigue, isRegister);
    registerCmd(&BossHallPage::onPlayerData, isRegister);
}

void BossHallPage::load(const Data& loadData) {
    if (isLoaded()) return;
    BasePage::load(loadData);
    addList();
    addDetails();
    if (_look.hasScore) {
        addScore();
        request(CGBossFatigueCdReq{});
    }
    // Comes last, since showing a group can lead to showBosses(), which writes to the list and the
    // details.
    showGroup(1);
}

void BossHallPage::unload() {
    // The figure goes before the place that holds it. _figure is left null, so the next load plays
    // a new movie under the new _figurePlace instead of reusing a disposed one.
    if (_figure) std::exchange(_figure, {})->dispose();
    BasePage::unload();
    _root->removeChildren();
}

// ---- where bosses come from

BossHallPage::Boss BossHallPage::bossOf(std::uint32_t id, const BossConfig& row) {
    const MonsterConfig* monster = the<CopyManager>().getMonsterCfg(id);
    // A boss starts out dead with a general state text until setStates() has an entry for it.
    // Without a monster config the name stays empty.
    return {.id = id,
            .sceneId = row.sceneId,
            .level = row.level,
            .name = monster ? monster->name : "",
            .drops = row.showItemList,
            .isCross = row.InterService == 1,
            .refreshText = BossTexts::backAt(row.refreshTime),
            .picture = row.bossPic,
            .isDead = true,
            .state = L("copy_new_dituzanweikaifang")};
}

// Orders by level, and by id among equal levels, which makes the order definite. lastFor() needs
// this order.
void BossHallPage::sort(std::vector<Boss>& bosses) {
    std::ranges::sort(bosses, {}, [](const Boss& boss) { return std::pair(boss.level, boss.id); });
}

// Gives the row, counted from 1, of the last boss at or below the level. The count equals a row
// number only if the list is sorted. With levels 10, 20 and 30, level 25 gives 2, while level 5
// counts 0 and is raised to 1.
int BossHallPage::lastFor(const std::vector<Boss>& bosses, std::int64_t level) {
    auto reached = std::ranges::count_if(bosses, [level](const Boss& boss) { return boss.level <= level; });
    return std::max(1, int(reached));
}

// ---- the list

void BossHallPage::addList() {
    auto* side = _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Side)->pos(SideX, 0);
    // Room is kept only for parts that exist: with tabs and hint the list is 560 - 16 - 58 - 40 =
    // 446 high, with neither it is 544.
    float tabs = _look.tabs.empty() ? 0 : TabRoom, hint = _look.hint.empty() ? 0 : HintRoom;
    if (tabs > 0) {
        // The tabs share a width of 300 with gaps of 6: two would get 147 and are capped at 145,
        // three get 96 each.
        float width = std::min(Tab.width, (Entry.width - 6 * float(_look.tabs.size() - 1)) / float(_look.tabs.size()));
        auto onTab = [this](int group) {
            if (std::exchange(_group, group) != group) showGroup(group);
        };
        _tabs = side->add<TabRow>(_look.tabs, Size{width, Tab.height}, Callback<void(int)>{this, onTab});
        // _group is set before select(), so that onTab, if it is called from there, sees no
        // change; load() makes the first showGroup() call itself.
        _tabs->select(_group = 1)->pos(8, Side.height - 8 - Tab.height / 2);
    }
    _list = side->add<ListView>(Size{Entry.width, Side.height - 16 - tabs - hint}, Entry.height)->gap(4);
    _list->anchor(0, 0)->pos(8, 8 + hint);
    _list->rows({this, [this] { return int(_bosses.size()); }}, {this, &BossHallPage::fillRow});
    _list->onRowTap({this, [this](ListRow& row, Point) { choose(row.index()); }});
    if (hint > 0)
        side->add<RichText>(L(_look.hint), 16, COLOR_NEW_5)
            ->wrap(Entry.width)
            ->anchor(.5f, .5f)
            ->pos(Side.width / 2, 28);
}

void BossHallPage::fillRow(ListRow& row) {
    row.removeChildren();
    const Boss& boss = _bosses[std::size_t(row.index()) - 1];
    // A boss with a picture keeps it as background, so the choice is marked by a frame on top;
    // without a picture the background itself changes.
    bool isChosen = row.index() == _chosen, isOnPicture = !boss.picture.empty();
    if (isOnPicture)
        CopyHall::addScene(&row, boss.picture, Entry)
            ->color({130, 130, 140, 255})
            ->pos(Entry.width / 2, Entry.height / 2);
    else
        row.add<Sprite9>(isChosen ? "#common2plist/cm_but_lan_pressed.png" : "#common2plist/cm_but_lan_normal.png",
                         Entry)
            ->anchor(0, 0);
    if (isOnPicture && isChosen) row.add<Sprite9>("image/huiyuanmijing_xuanzhongkuang.png", Entry)->anchor(0, 0)->z(1);
    const MonsterConfig* monster = the<CopyManager>().getMonsterCfg(boss.id);
    if (monster && !monster->icon.empty()) row.add<Sprite>(monster->icon)->size(62, 62)->pos(46, 46);
    if (boss.isDead) row.add<Sprite>(_look.dead)->pos(46, 30);
    Color words = isOnPicture ? COLOR_NEW_12 : isChosen ? COLOR_NEW_5 : COLOR_NEW_6;
    float edge = isOnPicture ? 1 : 0;
    row.add<Label>(boss.name, 20, words)->outline(Edge, edge)->anchor(0, .5f)->pos(90, 64);
    if (boss.isCross) row.add<Sprite>("word/feishengshouling_kuafuboss.png")->anchor(1, .5f)->pos(Entry.width - 12, 64);
    row.add<Label>(boss.need, 17, boss.isTooStrong ? COLOR_Q_6 : words)
        ->outline(Edge, edge)
        ->anchor(0, .5f)
        ->pos(90, 30);
    fillState(row, boss, {Entry.width - 12, 30});
}

void BossHallPage::fillState(ListRow& row, const Boss& boss, Point rightEnd) {
    bool isOnPicture = !boss.picture.empty();
    Color color = isOnPicture ? (boss.isDead ? COLOR_Q_9 : COLOR_NEW_10) : boss.isDead ? COLOR_Q_6 : COLOR_Q_11;
    row.add<Label>(boss.state, 17, color)->outline(Edge, isOnPicture ? 1 : 0)->anchor(1, .5f)->pos(rightEnd);
}

void BossHallPage::showBosses(std::vector<Boss> bosses, int chosen) {
    _bosses = std::move(bosses);
    // Cut to the size of the list, so an empty list gives 0 and chosen() returns null.
    _chosen = std::min(chosen, int(_bosses.size()));
    // Aims three rows above the chosen one, so that some of the earlier bosses stay in view: 10
    // goes to row 7, and 2 goes to row 1.
    if (_list->show(_group, _bosses.size())) _list->toRow(std::max(1, _chosen - 3));
    showChosen();
}

// The map gives seconds by boss id. 0 means the boss is there; a negative number means dead
// without a known wait, so the fixed refresh text is used; 150 means dead, with backAt at now +
// 150. Bosses that the map doesn't name keep their state.
void BossHallPage::setStates(std::vector<Boss>& bosses, const std::map<std::uint32_t, int>& states) {
    for (Boss& boss : bosses) {
        auto found = states.find(boss.id);
        if (found == states.end()) continue;
        int seconds = found->second;
        boss.isDead = seconds != 0;
        boss.backAt = seconds > 0 ? GameUtil::getTimerS() + seconds : 0;
        boss.state = seconds == 0  ? L("copyWorldBossAlreadyRefresh")
                     : seconds < 0 ? boss.refreshText
                                   : BossTexts::backIn(seconds);
    }
}

void BossHallPage::showStates(const std::map<std::uint32_t, int>& states) {
    setStates(_bosses, states);
    refresh();
}

void BossHallPage::refresh() { _list->refresh(); }

// Turns the row number into a boss, or null when nothing is chosen. The pointer leads into
// _bosses, so it must not be kept beyond the next showBosses().
const BossHallPage::Boss* BossHallPage::chosen() const {
    return _chosen > 0 && _chosen <= int(_bosses.size()) ? &_bosses[std::size_t(_chosen) - 1] : nullptr;
}

void BossHallPage::choose(int index) {
    if (index == _chosen || index < 1 || index > int(_bosses.size())) return;
    _chosen = index;
    refresh();
    showChosen();
}

// ---- the chosen one

void BossHallPage::addDetails() {
    auto* details = _root->add<Node>()->pos(DetailsX, 0);
    details->add<Sprite9>("image/duanzao_ditu.png", Details);
    _figurePlace = details->add<Node>()->pos(0, -50);
    if (!_look.title.empty()) details->add<Sprite>(_look.title)->pos(0, 248);
    if (_look.isUpright) details->add<Sprite9>("image/benyuan_mingchengdi.png", NamePlate)->pos(-316, 80);
    _name = details->add<Label>("", _look.isUpright ? 24 : 26, COLOR_NEW_12);
    _name->outline(Edge, 2)->pos(_look.isUpright ? Point{-316, 80} : Point{0, 200});
    Node* heading = nullptr;
    // The look gives either a picture path that starts with "word/" or a language key; the entry
    // button below follows the same rule.
    if (_look.drops.starts_with("word/")) heading = details->add<Sprite>(_look.drops);
    else heading = details->add<Label>(L(_look.drops), 20, COLOR_Q_9)->outline(Edge);
    heading->anchor(0, .5f)->pos(-340, -88);
    _dropNote = details->add<Label>("", 20, COLOR_Q_T_Q_8);
    // The heading starts at -340 and its width depends on its picture or text, so -328 plus that
    // width leaves a gap of 12.
    _dropNote->outline(Edge)->anchor(0, .5f)->pos(-328 + heading->width(), -88);
    _drops = details->add<RewardRow>(RewardRowOptions{.scale = .9f, .mostWidth = 660})->pos(0, -145);
    _risk = details->add<Node>()->pos(290, 60);
    _risk->add<Label>(L("copy_new_siwangdiaoluo"), 17, COLOR_NEW_14)->outline(Edge)->pos(0, 56);
    _risk->add<ItemCell>(Reward{LostItem, 1, 1})->setShowQualityEffect(true)->anchor(.5f, .5f);
    _need = details->add<RichText>("", 16, COLOR_NEW_12)->wrap(315);
    _need->anchor(0, .5f)->pos(-340, -235);
    _enter = details->add<Button>(UIUtil::YELLOW_FLOWER)->size(170, 58)->pos(255, -235);
    if (_look.enter.starts_with("word/")) _enter->face(_look.enter);
    else _enter->text(L(_look.enter));
    _enter->onTap({this, [this] {
                       if (const Boss* boss = chosen()) enterClicked(*boss);
                   }});
    // Without a rule the method ends here, so widgets that every page needs have to be added
    // above.
    if (_look.rule.empty()) return;
    details->add<Button>(UIUtil::HELP)->pos(334, 248)->onTap({this, &BossHallPage::onRule});
    if (!_look.ruleWord.empty())
        details->add<Button>(ButtonImages{"image/cm_null.png"}, L(_look.ruleWord), 20.f)
            ->size(110, 44)
            ->pos(254, 248)
            ->onTap({this, &BossHallPage::onRule});
}

// Redraws the details for the current choice, or clears them when there is none: no button, name,
// drops or figure. chosenShown() runs last and is given the null too, so it has to allow for it.
void BossHallPage::showChosen() {
    const Boss* boss = chosen();
    _enter->visible(boss);
    _risk->visible(boss && boss->isCross);
    std::string name = boss ? boss->name : "";
    _name->text(_look.isUpright ? UIUtil::wordVertical(name) : name);
    _drops->show(boss ? boss->drops : std::vector<Reward>{});
    std::string missing = boss ? limit(*boss) : "";
    // The local variable hides the method of the same name, hence the this->.
    bool canEnter = boss && this->canEnter(*boss);
    _enter->grey(!canEnter)->touchable(canEnter);
    // Pages with tabs don't get the missing condition written here; their button is greyed all the
    // same when canEnter() says no.
    if (_look.tabs.empty()) _need->set(missing.empty() ? "" : COLOR_NEW_14_STR + missing);
    showFigure(boss ? boss->id : 0);
    chosenShown(boss);
}

// One figure is reused: the first boss creates it, and later ones only swap its movie. Without a
// config the place is hidden, and an existing figure is kept for the next boss.
void BossHallPage::showFigure(std::uint32_t monsterId) {
    const ObjConfig* figure = monsterId ? the<WorldCfgManager>().getObjCfg(monsterId) : nullptr;
    _figurePlace->visible(figure);
    if (!figure) return;
    MovieName movie = the<ResourceManager>().getMonsterMovie(*figure);
    if (_figure) _figure->setMovieName(movie, ObjAction::STAND, ObjDirection::SOUTH_WEST);
    else _figure = ZelkUtil::playStateMovie({.movieName = movie, .parent = _figurePlace});
}

void BossHallPage::onRule() {
    the<ModuleManager>().openOrTell(CopyRuleData{.title = L(_look.ruleTitle), .rule = L(_look.rule)});
}

// ---- score and fatigue

void BossHallPage::addScore() {
    auto* line = _root->add<Node>()->pos(DetailsX, 248);
    _score = line->add<Label>("", 18, COLOR_NEW_12);
    _score->outline(Edge)->anchor(0, .5f)->pos(-340, 0);
    line->add<Label>(L("copy_new_dichukuafu"), 18, COLOR_NEW_14)->outline(Edge)->anchor(0, .5f)->pos(-30, 0);
    _fatigue = line->add<Countdown>(
        18.f, COLOR_NEW_12,
        CountdownOptions{.text = L("copy_new_pilaodudaojishi") + "%s", .over = "", .format = minutesAndSeconds});
    _fatigue->anchor(0, .5f)->pos(150, 0);
    auto* shop = _root->add<Button>(UIUtil::BLUE, "积分商店")->size(170, 58)->pos(DetailsX + 70, -235);
    shop->onTap({this, [] { the<ModuleManager>().openOrTell(BossMoneyShopData{}); }});
    showScore();
}

void BossHallPage::showScore() {
    const PlayerRecord* player = the<RoleManager>().getHumanData();
    // Without a player record the old text stays.
    if (player)
        _score->text(L("copy_new_bossjifen") + format("%s    ", player->getBossScore()) + L("copy_new_pilaodu") +
                     format("%s", player->getFatigueValue()));
}

void BossHallPage::onFatigue(const GCBossFatigueCdRsp& answer) {
    // fatigueCdTime is a point in time, not a duration. If it lies 90 seconds ahead the countdown
    // runs to it; if it is past or less than a second away, the countdown is halted.
    if (double(answer.fatigueCdTime) - GameUtil::getTimerS() >= 1) _fatigue->until(double(answer.fatigueCdTime));
    else _fatigue->halt();
}
void BossHallPage::onPlayerData(const GCPlayerDataUpdata&) { showScore(); }
bool BossHallPage::isTired() const { return _fatigue && _fatigue->left() > 0; }

// ---- the way there

bool BossHallPage::refuse(std::string_view tip) const {
    the<TipsWordManager>().showKey(tip);
    return false;
}

bool BossHallPage::isElsewhere(const Boss& boss) const {
    return the<RoleManager>().getSceneId() != boss.sceneId || refuse("copy_tips_yizaigaichangjing");
}

// Only YES leads to enter(); another answer changes nothing here. sceneId is captured by value,
// because the answer comes after this method has returned.
void BossHallPage::ask(std::string_view alertType, const std::string& question, int sceneId, bool canSilence) {
    the<AlertManager>().showAlert({.alertType = alertType,
                                   .content = question,
                                   .finishHandler = {this,
                                                     [this, sceneId](AlertMode answer) {
                                                         if (answer == AlertMode::YES) enter({.worldId = sceneId});
                                                     }},
                                   .size = {465, 235},
                                   .noShowTip = canSilence ? AlertNoShowTips::NO_TIP_THIS_LOGIN : std::string_view()});
}

// He goes on to the boss that he has chosen.
void BossHallPage::enter(const EnterWorldEvent& to) {
    // Scene, line and autoBuy come from the event, the target from the current choice. With a dead
    // boss the hero still travels, but without a monsterId or autoAttack.
    CopyEntry entry{.worldId = to.worldId, .line = to.line, .autoBuy = to.autoBuy};
    if (const Boss* boss = chosen(); boss && !boss->isDead)
        entry.monsterId = boss->id, entry.selectData.autoAttack = true;
    the<CopySceneManager>().enter(entry);
    the<ModuleManager>().close(CopyHall2Data::key);
}

} // namespace zk
