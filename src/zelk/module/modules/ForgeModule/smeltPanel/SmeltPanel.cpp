/*
 * Lets the player gather bag items in a row of cells, previews what smelting them yields, and
 * sends the order. Picks live in _selected and are redrawn by updateData. A tap on smelt moves
 * them to _waiting, a short timer then has send turn them into a request, and they stay in _sent
 * until a bag change shows that they are gone. Level and experience take another path: load asks
 * for them, and the answer fills the right-hand panel.
 */
#include "module/modules/ForgeModule/smeltPanel/SmeltPanel.h"

#include "core/Language.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/Sprite.h"
#include "events/Forge.h"
#include "loaddata/Common.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/ForgeModule/smeltPanel/SmeltAddPop.h"
#include "module/modules/ForgeModule/smeltPanel/Smelting.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <cmath>

namespace zk {

using namespace Palette;

ZK_PAGE(SmeltPanel)

namespace {

constexpr Size Board{704, 560}, Panel{340, 560}, BarSize{210, 18};
constexpr float BoardX = -178, PanelX = 360, CellStep = 124, RowStep = 100, InY = 172, OutY = -100;
constexpr float BonusTop = 108, BonusStep = 34, BarY = -140;
constexpr int InRow = 4, SuccessSound = 2014;
constexpr ItemId Taels = 0xA0300001, Experience = 0xA0400001;
constexpr double SentAfter = .5;
constexpr std::string_view SendTimer = "SmeltProcessor_delayClear";
constexpr Color Edge{20, 30, 38, 255};

// Compares the object itself, not its id: an item counts as gone once its place holds anything but
// this very object, even another item of the same kind.
bool isGone(const Ref<ItemData>& item) { return the<BagManager>().getBagDataByPos(item->getPos()) != item.get(); }

} // namespace

SmeltPanel::SmeltPanel(Node* container) : BasePage(container) {
    auto* board = _root->add<Node>()->pos(BoardX, 0);
    board->add<Sprite9>("word/fenjie_dib.png", Board);
    addPlaces(board);
    auto* panel = _root->add<Node>()->pos(PanelX, 0);
    panel->add<Sprite9>("#common2plist/tongyong_toudi1.png", Panel);
    addLevel(panel);
}

void SmeltPanel::addPlaces(Node* board) {
    auto add = [board](float top, int i) {
        // Place i sits in column i % 4 of row i / 4. Place 5 of the upper block gets x = 124 * (1
        // - 1.5) + 30 = -32 and y = 172 - 100 = 72.
        Point at{CellStep * (float(i % InRow) - 1.5f) + 30, top - RowStep * float(i / InRow)};
        board->add<Sprite>("image/fenjie_kuangzi.png")->pos(at);
        return board->add<ItemCell>()->anchor(.5f, .5f)->pos(at);
    };
    board->add<Label>("放入物品", 20.f, COLOR_Q_9)->pos(30, InY + 66);
    board->add<Label>("熔炼获得", 20.f, COLOR_Q_9)->pos(30, OutY + 66);
    board->add<Sprite>("image/mohua_jiantou1.png")->rotation(180)->pos(30, 12);
    // Both lists grow together to Smelting::Places cells, so an index below that number is good
    // for either.
    for (int i = 0; i < Smelting::Places; ++i) {
        _in.push_back(add(InY, i));
        _out.push_back(add(OutY, i));
    }
    board->add<Button>("image/cm_but_jiadian_normal.png")->pos(-300, 226)->onTap({this, &SmeltPanel::onQuickSelect});
    board->add<Label>(L("smeltPanel_oneAdd"), 18.f, COLOR_NEW_12)->pos(-300, 186);
}

void SmeltPanel::addLevel(Node* panel) {
    _step = panel->add<Label>("0 阶", 24.f, COLOR_NEW_6)->pos(0, 246);
    panel->add<Label>("战力", 20.f, COLOR_NEW_5)->anchor(1, .5f)->pos(-16, 204);
    _power = panel->add<Node>()->anchor(0, .5f)->pos(0, 204);
    panel->add<Sprite>("word/fenjie_zi_ronglian.png")->pos(0, 150);
    _bonuses = panel->add<Node>();
    panel->add<Sprite>("word/fenjie_zi_ronglianzhi.png")->pos(-110, BarY + 34);
    _bar = panel->add<Node>()->pos(0, BarY);
    _bar->add<Sprite9>("#common2plist/tongyong_jindutiaodi.png", Size{BarSize.width + 6, BarSize.height + 6});
    _fill = _bar->add<ProgressBar>("#common2plist/tongyong_jindutiao.png", BarSize);
    _exp = _bar->add<Label>("0/50", 16.f)->outline(Edge);
    _gain = panel->add<Label>("", 18.f, COLOR_Q_3)->anchor(0, .5f)->pos(BarSize.width / 2 + 8, BarY);
    _isMost = panel->add<Sprite>("word/fenjie_zi_yidadaozuigao.png")->visible(false)->pos(0, BarY);
    auto showRules = [] {
        the<ModuleManager>().openOrTell(
            RuleData{.titleTxt = L("smeltPanel_tipsName"), .contentTxt = L("smeltPanel_tipsDesc")});
    };
    panel->add<Button>("image/cm_but_wenhao_normal.png")->pos(138, 246)->onTap({this, showRules});
    panel->add<Button>(UIUtil::GREEN)
        ->face("word/fenjie_zi_zhinengronglian.png")
        ->size(190, 62)
        ->pos(0, -226)
        ->onTap({this, &SmeltPanel::onSmelt});
}

void SmeltPanel::registerAll(bool isRegister) {
    registerCmd(&SmeltPanel::onCGRecycleDataRsp, isRegister);
    registerCmd(&SmeltPanel::onGCItemChangeNotify, isRegister);
    addEvent(EventName::SMELT_PANEL_SELECT_ONKEY, &SmeltPanel::onQuickSelect, isRegister);
    addEvent(EventName::SMELT_PANEL_ON_SMELT, &SmeltPanel::onSmelt, isRegister);
}

void SmeltPanel::load(const Data& loadData) {
    BasePage::load(loadData);
    // Until onCGRecycleDataRsp hears the answer, the labels keep the texts given in addLevel.
    request(CGRecycleDataReq{});
}

void SmeltPanel::unload() {
    the<SchedulerCaller>().removeCaller(SendTimer); // what still waits is not smelted
    if (_pop) _pop->remove();
    BasePage::unload();
}

void SmeltPanel::showPage() {
    BasePage::showPage();
    // Each showing starts with nothing picked, and this call also draws the cells, with the add
    // symbol in the first.
    showSelectCells({});
}

// Other pages may spend what the window lists.
void SmeltPanel::hidePage() {
    if (_pop) _pop->remove();
    BasePage::hidePage();
}

// ---- what goes in, and what comes out

void SmeltPanel::showSelectCells(const Items& items) {
    // Replaces the whole selection; whoever calls must pass what is to stay in as well.
    _selected = items;
    updateData();
}

// What is about to be smelted still lies in the bag.
SmeltPanel::Items SmeltPanel::offered() const {
    Items items = Smelting::smeltable();
    // The timer is asked first because _waiting outlives it: unload stops the timer without
    // emptying the list, and those items can then be offered again.
    if (the<SchedulerCaller>().hasCaller(SendTimer))
        std::erase_if(items, [this](const Ref<ItemData>& item) { return std::ranges::count(_waiting, item); });
    return items;
}

void SmeltPanel::updateData() {
    // Has to come first, so that neither the cells nor the computed gain include something that
    // has left the bag.
    std::erase_if(_selected, isGone);
    for (std::size_t i = 0; i < _in.size(); ++i) {
        _in[i]->setItemData(i < _selected.size() ? _selected[i].get() : nullptr);
        // Marks just the first free place. With 3 items picked that is index 3; with all 8 places
        // taken no index matches and the symbol is absent.
        if (i == _selected.size()) _in[i]->showAddSymbol({this, &SmeltPanel::openAddPop});
        // A tap on a filled cell takes its item out, and the redraw closes the gap since cells are
        // filled by index.
        _in[i]->onTap({this, [this](const Ref<ItemData>& item) {
                           std::erase(_selected, item);
                           updateData();
                       }});
    }
    SmeltGain gain = Smelting::gainOf(_selected);
    std::vector<Reward> results;
    // Money and experience are plain sums, so they are wrapped as rewards under fixed ids to be
    // drawn like the items. A zero sum adds no entry and so leaves no empty cell.
    if (gain.tael > 0) results.push_back({Taels, gain.tael});
    if (gain.exp > 0) results.push_back({Experience, gain.exp});
    results.insert(results.end(), gain.items.begin(), gain.items.end());
    // Draws as many results as there are cells, and hides the cells that are left over.
    for (std::size_t i = 0; i < _out.size(); ++i) {
        _out[i]->visible(i < results.size());
        if (i < results.size()) _out[i]->setReward(results[i]);
    }
    _gain->text(gain.smeltExp > 0 ? "+" + std::to_string(gain.smeltExp) : "");
}

void SmeltPanel::openAddPop() {
    // _pop still refers to a window that has removed itself, so having a parent is what tells an
    // open window from a closed one.
    if (_pop && _pop->parent()) return;
    _pop =
        _root->add<SmeltAddPop>(offered(), _selected, Callback<void(const Items&)>{this, &SmeltPanel::showSelectCells});
    _pop->z(100000);
}

// What is worn in its place is better, so nobody misses it.
void SmeltPanel::onQuickSelect() {
    // Speaks up only when no place is free; otherwise the picks below replace what was chosen by
    // hand instead of joining it.
    if (int(_selected.size()) >= Smelting::Places) return the<TipsWordManager>().showKey("SmeltProcessor_tips_1");
    Items items;
    // The offered items come with the easiest to part with first, so stopping at the eighth match
    // keeps those.
    for (const Ref<ItemData>& item : offered())
        if (int(items.size()) < Smelting::Places && Smelting::isLesser(*item)) items.push_back(item);
    if (items.empty()) the<TipsWordManager>().showKey("SmeltProcessor_tips_2");
    showSelectCells(items);
}

void SmeltPanel::onSmelt() {
    if (_selected.empty()) return the<TipsWordManager>().showKey("SmeltProcessor_tips_3");
    // _waiting is overwritten below, so a batch still held by the timer must go out now or it
    // would be lost.
    if (the<SchedulerCaller>().hasCaller(SendTimer)) send(); // the ones before
    // Keeping a copy lets the cells be cleared at once, while offered leaves these items out as
    // long as the timer runs.
    _waiting = _selected;
    the<SchedulerCaller>().addCaller(SendTimer, {this, &SmeltPanel::send}, 1, SentAfter);
    the<AudioManager>().playAudio(SuccessSound);
    showSelectCells({});
}

// Something else may lie in a place by now.
void SmeltPanel::send() {
    std::erase_if(_waiting, isGone);
    // Empties _waiting in the same step. From here on _sent stands for the latest batch alone, the
    // one whose disappearance is watched.
    _sent = std::exchange(_waiting, {});
    CGRecycleReq order;
    // The order names places, not items. That is why those whose place has changed hands are
    // dropped first.
    for (const Ref<ItemData>& item : _sent) order.itemList.push_back(item->getPos());
    // If all of them have left the bag meanwhile, no request is made.
    if (!_sent.empty()) request(order);
}

void SmeltPanel::onGCItemChangeNotify(const GCItemChangeNotify&) {
    // Success is read from the bag: the tip waits until every sent item is gone. If 2 of 3 have
    // vanished, nothing is told yet. Clearing the list keeps later changes from repeating the tip.
    if (!_sent.empty() && std::ranges::all_of(_sent, isGone)) {
        _sent.clear();
        the<TipsWordManager>().showKey("smeltPanel_fengJieChengGong");
    }
    if (!_selected.empty()) updateData();
}

// ---- the smelting level

void SmeltPanel::onCGRecycleDataRsp(const CGRecycleDataRsp& answer) {
    // The level must be set before the experience, because updateExp looks up the needed amount by
    // _level.
    updateStep(answer.recycleLevel);
    updateExp(answer.recycleExp);
}

void SmeltPanel::updateStep(int level) {
    // _level starts unset rather than 0, so a first answer of level 0 still gets through and draws
    // the bonuses.
    if (_level == level) return;
    _level = level;
    _step->text(std::to_string(level) + "  阶");
    const std::vector<ItemAttr>& attrs = rowOrNone<RecycleConfig>(level).attr;
    _bonuses->removeChildren();
    float y = BonusTop;
    for (const ItemAttr& attr : attrs) {
        auto* name = _bonuses->add<Label>(GameUtil::getAttrNameByKey(attr.key, true) + ": ", 20.f, COLOR_NEW_6);
        name->anchor(0, .5f)->pos(-90, y);
        // Placed by the measured width of the name, so the value starts 10 to the right of it
        // however long the name is.
        _bonuses->add<Label>(the<RoleManager>().getAttrValue(attr.key, attr.value), 20.f, COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(name->x() + name->width() + 10, y);
        y -= BonusStep;
    }
    // Rounds up, so a computed power of 120.2 is shown as 121.
    GameUtil::numToPic(_power, std::int64_t(std::ceil(GameUtil::getPowerByAttr(attrs))), NumCol::ZHANLI_SHUXING);
}

void SmeltPanel::updateExp(std::int64_t exp) {
    // An amount of zero or less means there is no further level: the bar gives way to the sign for
    // the highest one.
    std::int64_t full = rowOrNone<RecycleConfig>(_level.value_or(0)).upgradeExp;
    _isMost->visible(full <= 0);
    _bar->visible(full > 0);
    _exp->text(std::to_string(exp) + "/" + std::to_string(full));
    // The check on full also keeps the division from meeting zero. With 30 of 50 the bar stands at
    // 60.
    _fill->percent(full > 0 ? 100 * float(double(exp) / double(full)) : 100);
}

} // namespace zk
