/*
 * Draws the page that raises the levels of worn pieces, and runs the blows, single or automatic.
 * Choosing a slot leads through onSelect to update, which redraws from the chosen piece. A blow
 * passes from strike through a money check to onChecked, which sends the request; the answer plays
 * the effects, queues the experience gained and redraws a moment later. In automatic mode this
 * late redraw also schedules the next blow. The answer is judged against _level, the level at the
 * last full redraw.
 */
#include "module/modules/ForgeModule/intensify/IntensifyPanel.h"

#include "base/Format.h"
#include "base/Numbers.h"
#include "core/SchedulerCaller.h"
#include "core/Spending.h"
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/Sprite.h"
#include "events/Forge.h"
#include "events/Role.h"
#include "module/common/NodeUtil.h"
#include "module/common/ZelkUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/ForgeModule/PageTab.h"
#include "module/modules/ForgeModule/PieceRow.h"
#include "module/modules/ForgeModule/WornList.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/TopNode.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/item/ForgeManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_SPENDS(CGIntensifyEquipReq, GCIntensifyEquipRsp)

ZK_PAGE(IntensifyPanel)

namespace {

constexpr Size Anvil{728, 560}, LevelSize{130, 32}, BarSize{414, 18}, ButtonSize{170, 58};
constexpr float ListX = -372, AnvilX = 166;
constexpr float CellY = 188, NameY = 118, LevelY = 70, LevelX = 110, AttributeY = 24, AttributeStep = 38;
constexpr float BarX = 50, BarY = -106, CostY = -150, ButtonX = 105, ButtonY = -205, NoteY = -254;
constexpr Color Edge{20, 30, 38, 255};
constexpr const char* WearFirst = "穿戴装备后才可强化";
constexpr std::uint32_t Fire = 0x94100086, Blow = 0x94100087, Double = 0x94100076, Triple = 0x94100077;
constexpr int BlowSound = 2014, ClickPause = 800;
constexpr double NextBlowAfter = .5, ShownAfter = .1, FireAfter = .5, AnswerWithin = 6;
constexpr std::string_view AutoTimer = "intensify_auto_delay", UpdateTimer = "IntensifyPanel_delayUpdateProgress",
                           FireTimer = "IntensifyPanel_delayShowMainMovie";

// The comparison is >= so that a level above the maximum of this very item counts as finished too.
bool isAtMost(const ItemData& worn) {
    return worn.getEqstreData().intensifyLevel >= the<ForgeManager>().getEquipIntensifyMax(worn.getItemId());
}

} // namespace

IntensifyPanel::IntensifyPanel(Node* container) : BasePage(container) {
    addList();
    addAnvil();
    addButtons();
    // The order is settled once here and not again after a blow, so rows don't change places while
    // the player raises them, and the positions that selectAt counts stay the same.
    findPieces();
    // The fire starts half a second late, and hidePage removes this caller so that it can't start
    // on a hidden page. Until it has run _fire is null, which is why setAuto and dispose test it.
    the<SchedulerCaller>().addCaller(
        FireTimer,
        {this,
         [this] {
             _fire = ZelkUtil::playMovie(
                 {.movieName = Fire, .parent = _cell, .x = 38, .y = 20, .direction = 2, .loopTime = -1, .zorder = -20});
         }},
        1, FireAfter);
}

void IntensifyPanel::registerAll(bool isRegister) {
    registerCmd(&IntensifyPanel::onGCIntensifyEquipRsp, isRegister);
    registerCmd(&IntensifyPanel::onGCError, isRegister);
    addEvent(EventName::FORGE_MODULE_CHECK_FORGE_RED_END, &IntensifyPanel::updateRed, isRegister);
    addEvent(EventName::ROLE_MONEY_CHANGE_EVENT, &IntensifyPanel::updateCost, isRegister);
    addEvent(EventName::INTENSIFY_PANEL_SELECT_EQUIPT, &IntensifyPanel::selectAt, isRegister);
    // These two events end in the same handlers as the buttons, so a blow can be started without a
    // tap.
    addEvent(EventName::INTENSIFY_PANEL_ON_CLICK_INTENSIFY, &IntensifyPanel::onIntensify, isRegister);
    addEvent(EventName::INTENSIFY_PANEL_ON_CLICK_AUTO_INTENSIFY, &IntensifyPanel::onAuto, isRegister);
}

void IntensifyPanel::addList() {
    _list = _root->add<WornList>(
        "当前可强化装备", [this](Node* row, const ItemData& piece) { fillPiece(row, piece); },
        Callback<void(int)>{this, &IntensifyPanel::onSelect});
    _list->pos(ListX, 0);
    // A dot needs three things: a piece in the slot, room below its maximum, and the slot being in
    // the red set of ForgeManager. An empty slot gives null and so no dot.
    _list->setRed([](int slot) {
        const ItemData* worn = the<BagManager>().getEquipByPos(slot);
        return worn && !isAtMost(*worn) &&
               the<ForgeManager>().getRedRedState(ForgeManager::type_intensify).contains(slot);
    });
}

void IntensifyPanel::addAnvil() {
    auto* panel = _root->add<Node>()->pos(AnvilX, 0);
    panel->add<Sprite9>("image/duanzao_ditu.png", Anvil);
    _tab = panel->add<PageTab>("强化", ForgeManager::type_intensify);
    auto* frame = panel->add<Node>()->scale(1.2f)->pos(0, CellY); // blows make the cell itself swell and shrink
    _cell = frame->add<ItemCell>()->anchor(.5f, .5f)->tipsOptions({.hideBtn = true});
    _name = panel->add<Label>("", 24.f)->pos(0, NameY);
    for (float x : {-LevelX, LevelX}) panel->add<Sprite9>("image/qianghua_dengjidi.png", LevelSize)->pos(x, LevelY);
    _now = panel->add<Label>("", 20.f, Palette::COLOR_NEW_12)->pos(-LevelX, LevelY);
    _next = panel->add<Label>("", 20.f, Palette::COLOR_NEW_10)->pos(LevelX, LevelY);
    panel->add<Sprite>("image/kuafuzhenba_jiantou.png")->pos(0, LevelY);
    _attributes = panel->add<Node>();
    panel->add<Label>("熟练度", 20.f, Palette::COLOR_Q_9)->anchor(0, .5f)->pos(-250, BarY);
    panel->add<Sprite9>("#common2plist/tongyong_jindutiaodi.png", Size{BarSize.width + 6, BarSize.height + 6})
        ->pos(BarX, BarY);
    _bar = panel->add<ProgressBar>("#common2plist/tongyong_jindutiao.png", BarSize)->pos(BarX, BarY);
    _exp = panel->add<Label>("0/0", 16.f)->outline(Edge)->pos(BarX, BarY);
    // Starts invisible; showNextGain makes it opaque for each gain and fades it out again.
    _gain = panel->add<Label>("", 24.f, Palette::COLOR_NEW_10)->outline(Edge)->pos(BarX, BarY + 30)->opacity(0);
    _cost = panel->add<Label>("", 20.f)->pos(-16, CostY);
    // updateCost finds the coin again by this name.
    _cost->add<Sprite>(GameUtil::getPropIcon(RoleProp::tael))->name("coin")->size(28, 28);
    panel->add<Label>("强化等级在换装时会无损失传承给同部位装备", 16.f, Palette::COLOR_9)->pos(0, NoteY);
}

void IntensifyPanel::addButtons() {
    // The buttons hang on _root and not on the anvil's panel, so AnvilX has to be added: they
    // stand at 166 - 105 = 61 and 166 + 105 = 271.
    _autoBtn = _root->add<Button>(UIUtil::BLUE, "自动强化")->size(ButtonSize)->pos(AnvilX - ButtonX, ButtonY);
    _autoBtn->clickInterval(ClickPause)->onTap({this, &IntensifyPanel::onAuto});
    _once = _root->add<Button>(UIUtil::YELLOW_FLOWER, "强化")->size(ButtonSize)->pos(AnvilX + ButtonX, ButtonY);
    _once->name("intensify");
    _once->clickInterval(ClickPause)->onTap({this, &IntensifyPanel::onIntensify});
}

// ---- its life

void IntensifyPanel::showPage() {
    BasePage::showPage();
    updateRed(ForgeManager::type_intensify);
    _list->show(_slots);
}

void IntensifyPanel::hidePage() {
    // Leaving the page ends the automatic run first, which also lifts the block on red checks. The
    // timers must go as well, since their callbacks work on this page.
    setAuto(false);
    for (std::string_view timer : {AutoTimer, UpdateTimer, FireTimer}) the<SchedulerCaller>().removeCaller(timer);
    _gains.clear();
    // Goes back together with the queue. If it stayed true, the next answer would leave its gain
    // to an animation that may no longer be running.
    _showsGain = false;
    BasePage::hidePage();
}

void IntensifyPanel::dispose() {
    if (isDisposed()) return;
    // Hiding comes first, so the block on red checks is already lifted when checkCanForgeWidget
    // runs, and no timer is left to touch the fire.
    hidePage();
    if (_fire) _fire->dispose();
    the<ForgeManager>().checkCanForgeWidget();
    BasePage::dispose();
}

// ---- the pieces

// What can still be raised comes first, the lowest before all.
void IntensifyPanel::findPieces() {
    auto& bag = the<BagManager>();
    _slots.clear();
    for (const auto& [slot, worn] : bag.getEquips())
        if (slot <= GameDef::SHOE) _slots.push_back(slot);
    // The pair compares its flag first, and false sorts before true. Levels 12, 5 and 3, with the
    // 5 already at its maximum, come out as 3, 12, 5. Equal pairs keep the order of getEquips.
    std::ranges::stable_sort(_slots, {}, [&bag](int slot) {
        const ItemData& worn = *bag.getEquipByPos(slot);
        return std::pair(isAtMost(worn), worn.getEqstreData().intensifyLevel);
    });
}

void IntensifyPanel::fillPiece(Node* row, const ItemData& piece) {
    std::string level = isAtMost(piece) ? "MAX" : std::to_string(piece.getEqstreData().intensifyLevel);
    row->add<Label>("+" + level, 18.f, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(94, 30);
}

// Without a piece this is 0, the same as for a piece never raised, so callers that care must test
// the piece itself.
int IntensifyPanel::level() const { return _list->piece() ? _list->piece()->getEqstreData().intensifyLevel : 0; }
// Also true when nothing is chosen or when the level has no config. strike relies on that: it
// reads the config's price without a null test once isMax is false.
bool IntensifyPanel::isMax() const {
    return !_list->piece() || isAtMost(*_list->piece()) || !the<ForgeManager>().getIntensifyCfg(level());
}

void IntensifyPanel::onSelect(int slot) {
    // Another slot ends the automatic run, while choosing the same one again lets it go on.
    if (slot != _slot) setAuto(false);
    _slot = slot;
    update();
}

void IntensifyPanel::selectAt(int index) {
    // Index 1 means _slots[0]; an index outside the list is ignored.
    if (index >= 1 && index <= int(_slots.size())) _list->select(_slots[std::size_t(index) - 1]);
}

// ---- what it shows

void IntensifyPanel::update() {
    ItemData* worn = _list->piece();
    // This is the one place that sets _level. It therefore still holds the old level when an
    // answer arrives, and the answer can tell a rise from mere experience.
    _level = level();
    _cell->setItemData(worn);
    _name->text(worn ? the<EquipManager>().getEquipName(*worn) : WearFirst);
    _now->text(worn ? std::to_string(_level) + "级" : "");
    _next->text(!worn ? "" : isMax() ? "MAX" : std::to_string(_level + 1) + "级");
    for (Button* button : {_once, _autoBtn}) button->grey(isMax(), true);
    updateAttributes();
    updateProgress();
    _list->refresh();
}

void IntensifyPanel::updateAttributes() {
    _attributes->removeChildren();
    ItemData* worn = _list->piece();
    if (!worn) return;
    auto& role = the<RoleManager>();
    std::vector<ItemAttr> now = the<ForgeManager>().getIntensifyAttrList(worn->getItemId(), _level), next;
    if (!isMax()) next = the<ForgeManager>().getIntensifyAttrList(worn->getItemId(), _level + 1);
    // Where the present level gives nothing yet, the lines take their keys from the next level, so
    // the player still sees what the first rise brings.
    if (now.empty())
        for (const ItemAttr& attr : next) now.push_back({.key = attr.key});
    float y = AttributeY;
    for (std::size_t i = 0; i < now.size(); ++i, y -= AttributeStep) {
        auto [key, value] = std::pair(now[i].key, now[i].value);
        // The two lists are matched by position, not by key, so both must name the same attributes
        // in the same order. With 120 now and 150 next the gain is 30. At the maximum next is
        // empty and so is the gain.
        std::string gain = i < next.size() ? role.getAttrValue(key, next[i].value - value) : "";
        addAttrLine(_attributes, y, GameUtil::getAttrNameByKey(key), role.getAttrValue(key, value), gain);
    }
}

void IntensifyPanel::updateProgress() {
    updateCost();
    if (!_list->piece()) return;
    int exp = _list->piece()->getEqstreData().intensifyExp;
    const IntensifyConfig* cfg = the<ForgeManager>().getIntensifyCfg(level());
    int full = cfg ? cfg->fullExp : 0;
    // A missing config or a full of 0 shows a full bar instead of dividing by zero. Otherwise 30
    // of 120 gives 25 percent.
    _bar->percent(isMax() || !full ? 100 : 100.f * float(exp) / float(full));
    _exp->text(isMax() ? format("MAX(超出%d)", exp) : std::to_string(exp) + "/" + std::to_string(full));
}

// Runs by itself when the player's money changes, so the colour of the price follows without a
// full redraw. Without a config the price is 0.
void IntensifyPanel::updateCost() {
    _cost->visible(_list->piece() != nullptr);
    const IntensifyConfig* cfg = the<ForgeManager>().getIntensifyCfg(level());
    std::int64_t cost = cfg ? cfg->tael : 0;
    _cost->text("强化费用：" + std::to_string(cost));
    _cost->color(GameUtil::getTaelCount() >= cost ? Palette::COLOR_NEW_12 : Palette::COLOR_NEW_14);
    // The coin follows the width of the text, so it can be placed only after the new text is set.
    _cost->child("coin")->pos(_cost->width() + 20, _cost->height() / 2);
}

void IntensifyPanel::updateRed(int page) {
    // The event names the page it is about; other pages' news is dropped here.
    if (page != ForgeManager::type_intensify) return;
    _list->refresh();
    _tab->updateRed();
}

// ---- blows

void IntensifyPanel::onIntensify() {
    // A single blow by hand ends the automatic run, so the two never go on side by side.
    setAuto(false);
    strike();
}

void IntensifyPanel::onAuto() {
    setAuto(!_auto);
    if (_auto) strikeAgain();
}

// The answer brings the next blow. Where it gets lost with the connection, that comes by itself.
void IntensifyPanel::strikeAgain() {
    // The run ends when something covers the button, when the piece can't be raised further, or
    // when the money check fails. setAuto(false) then restores the button too.
    if (isCovered(_autoBtn) || !strike()) return setAuto(false);
    // Waits six seconds for an answer. The shorter wait after an answer uses the same timer name,
    // so setAuto can end either with one removal.
    the<SchedulerCaller>().addCaller(AutoTimer, {this, &IntensifyPanel::strikeAgain}, 1, AnswerWithin);
}

void IntensifyPanel::setAuto(bool on) {
    // Comes before the early return, so a waiting blow is dropped even if the mode doesn't change.
    the<SchedulerCaller>().removeCaller(AutoTimer);
    if (_auto == on) return;
    _auto = on;
    _autoBtn->text(on ? "停止" : "自动强化");
    if (_fire) _fire->getContainer()->visible(!on);
    // Red checks stay blocked for the whole run, so each way of ending it has to pass through
    // setAuto(false) rather than clear _auto directly.
    the<ForgeManager>().setBlockCheckRed(ForgeManager::type_intensify, on);
}

// False when there is nothing to raise or no money for it.
bool IntensifyPanel::strike() {
    if (isMax()) {
        the<TipsWordManager>().showWord(_list->piece() ? "该部位已强化到上限" : WearFirst);
        return false;
    }
    return GameUtil::checkCoinEnough({.coinType = RoleProp::tael,
                                      .needCount = the<ForgeManager>().getIntensifyCfg(level())->tael,
                                      .finishHandler = {this, &IntensifyPanel::onChecked}});
}

// The piece is looked up again, as the player's answer may come after the question was asked for
// another one.
void IntensifyPanel::onChecked(AlertMode answer) {
    if (answer == AlertMode::YES && _list->piece())
        request(CGIntensifyEquipReq{GameDef::BAGTYPE_EQUIP, _list->piece()->getPos()});
}

void IntensifyPanel::onGCIntensifyEquipRsp(const GCIntensifyEquipRsp& answer) {
    // A pos of 0 is not taken as another slot, so such an answer counts for the chosen one.
    if (answer.equip.pos && answer.equip.pos != _slot) return _list->refresh(); // another piece is chosen by now
    // Takes the config of the level before the blow, as that level decides how much experience a
    // blow gives.
    const IntensifyConfig* cfg = the<ForgeManager>().getIntensifyCfg(_level);
    the<AudioManager>().playAudio(BlowSound);
    UIUtil::ranScaleAction(_cell);
    ZelkUtil::playMovie({.movieName = Blow, .parent = _cell, .x = 38, .y = 38, .playEndRemove = true, .zorder = 60});
    // With _level 7, an answer of 8 is a rise and one of 7 only adds experience.
    bool isUp = answer.intensifyLevel != _level;
    if (isUp) showLevelUp();
    // The experience is multiplied by crit: an addExp of 10 with a crit of 3 is told as 30.
    _gains.push_back({mulClamped(cfg ? cfg->addExp : 0, answer.crit), answer.crit});
    // When a gain is already being shown, its animation fetches this one from the queue at its
    // end.
    if (!_showsGain) showNextGain();
    // A rise needs the full redraw, which also brings _level up to date; otherwise the bar and the
    // price are enough. _auto is read when this runs, so a stop in between is respected.
    auto show = [this, isUp] {
        isUp ? update() : updateProgress();
        if (_auto) the<SchedulerCaller>().addCaller(AutoTimer, {this, &IntensifyPanel::strikeAgain}, 1, NextBlowAfter);
    };
    the<SchedulerCaller>().addCaller(UpdateTimer, {this, show}, 1, ShownAfter);
}

void IntensifyPanel::showLevelUp() {
    // Z 70 puts the words over the blow at 60 and the double or triple at 65.
    auto* words = _cell->add<Sprite>("word/qianghua_zi_qianghuachenggong.png")->pos(38, 60)->z(70);
    words->run(sequence({together({moveBy(1, {0, 150})->ease("backOut"), fadeOut(1)}), removeSelf()}));
}

// Takes one gain from the queue and calls itself when its animation ends. On an empty queue it
// clears _showsGain, and the next answer starts it anew.
void IntensifyPanel::showNextGain() {
    _showsGain = !_gains.empty();
    if (!_showsGain) return;
    Gain gain = _gains.front();
    _gains.pop_front();
    if (gain.crit > 1)
        ZelkUtil::playMovie({.movieName = gain.crit == 2 ? Double : Triple,
                             .parent = _cell,
                             .x = 38,
                             .y = 38,
                             .playEndRemove = true,
                             .zorder = 65,
                             .playTime = .2f});
    _gain->text("+ " + std::to_string(gain.exp))->opacity(255)->scale(1);
    // The animation takes .06 + .2 + .3 = .56 seconds, and the last gain in the queue rests .3
    // longer. Of three waiting gains the first two take .56 each and the third .86.
    float rest = _gains.empty() ? .3f : 0; // blows come faster than they could be told with it
    _gain->run(sequence({scaleTo(.06f, 1.5f), scaleTo(.2f, 1.2f), fadeOut(.3f), delay(rest),
                         call({this, &IntensifyPanel::showNextGain})}));
}

} // namespace zk
