/*
 * Draws the worn runes on a disc of slots and, beside it, either the way to the bag or one rune
 * with its next level and price. A tap on a slot goes through onSlot, which sets _selected and
 * switches the side view; the bag reports its choice to onBagRune, which asks the server to put
 * the rune into _selected. The disc does not change with the request: the server's answers call
 * draw, which reads everything again from RubblesManager. draw has to run before selectFree,
 * because it sets the _nextSlot that selectFree relies on.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Growth.h"
#include "events/Main.h"
#include "loaddata/Rubbles.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/ZelkUtil.h"
#include "module/common/item/RunesCells.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameEnum.h"
#include "state/growth/RubblesManager.h"
#include "state/player/RoleManager.h"

#include <array>
#include <cmath>
#include <numbers>

namespace zk {

using namespace Palette;

// The disc with its eight slots, and beside it the rune that is chosen there, or the way to the rune bag.
class RubblesDressPanel : public BasePage {
public:
    // Builds the fixed parts only. What depends on the player's runes is filled in by onChosen, so
    // the views hold no rune until then.
    explicit RubblesDressPanel(Node* container);
    void onChosen(const Data&) override;

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data&) override { updateBagRed(); }

private:
    static constexpr int Slots = RubblesManager::Slots;

    void addDisc();
    void addBagView();
    void addRuneView();
    void draw();
    void select(int slot); // 0 for none
    // Returns true if it moved the selection, and leaves _selected alone otherwise, so that the
    // caller can fall back to another slot.
    bool selectFree();
    void onSlot(const Ref<ItemData>& rune, int slot);
    // With true, the bag shows the type of the rune in the chosen slot; with an empty slot that
    // comes to the same as false.
    void openBag(bool ofSameType);
    void onBagRune(const Ref<ItemData>& rune);
    void showBag();
    void showRune(const Ref<ItemData>& rune);
    void showNextLevel(const ItemData& rune, const RuneConfig& cfg);
    void showCost(std::int64_t cost);
    void upgrade();
    void celebrate(int slot);
    Ref<ItemData> wornAt(int slot) const;

    void onGCWearRubbleRsp(const GCWearRubbleRsp& worn);
    void onGCUpgradeRubbleRsp(const GCUpgradeRubbleRsp& raised);
    void onGCUnloadRubbleRsp(const GCUnloadRubbleRsp& taken);
    void onGCRubbleObtainNotify(const GCRubbleObtainNotify&) { draw(); }
    void onGCRubbleLoseNotify(const GCRubbleLoseNotify&);
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes);
    void onRubbleUp(const RuneEvent& event);
    void onIconState(const IconStateEvent& icon);
    void updateBagRed();

    Node *_disc, *_bagView, *_runeView, *_marker;
    RunesCells *_slots, *_cell;
    // The red marks have nodes of their own above the cells, so draw can switch them without
    // touching what the cells show. Slot n is at index n - 1.
    std::array<Node*, Slots> _dots{};
    RichText *_unlock, *_cost;
    Label *_name, *_topText;
    RichText* _now;
    Node* _next;
    Button *_bagButton, *_replace, *_raise;
    // _selected is the slot that wear and upgrade requests are sent for. _nextSlot is worked out
    // again by each draw.
    int _selected = 0, _nextSlot = 0; // the lowest that is still locked, 0 for none
    // The rune in the side view, null while the bag view is up. The handlers of server messages
    // use it to tell which view they have to bring up to date.
    Ref<ItemData> _shown;
    // The essence that the next level costs, as last shown. upgrade and the update of the held
    // amount reuse it.
    std::int64_t _price = 0;
    // Empty as long as the shown rune can still be raised, so it also serves as the flag for that.
    std::string _topTip;
};

ZK_PAGE(RubblesDressPanel)

namespace {

constexpr Size Board{552, 560}, Side{492, 560}, Wide{170, 58};
constexpr Point BoardAt{-254, 0}, SideAt{284, 0}, DiscAt{0, 36};
// The square that holds the cells: 2 * (155 + 60) = 430 a side, which leaves 60 around the circle
// of slot centres.
constexpr float Radius = 155, Ring = 2 * (Radius + 60);
constexpr std::uint32_t Gained = 0x94100094;
constexpr const char* TopLevel = "已满级！";

Point placeOf(int slot) { // clockwise from straight up
    // An eighth of a turn for each slot. Slot 1 is at (110, 110), slot 2 at the right at (155, 0),
    // and slot 8 comes round to the top at (0, 155).
    float angle = float(slot) * std::numbers::pi_v<float> / 4;
    return {std::round(Radius * std::sin(angle)), std::round(Radius * std::cos(angle))};
}

const std::vector<ItemAttr>& attrsAt(const RuneConfig& cfg, int level) {
    static const std::vector<ItemAttr> none;
    // Levels count from 1 and the vector from 0. A level outside the table gives an empty list,
    // which is static because callers keep a reference to it.
    return level >= 1 && level <= int(cfg.attr.size()) ? cfg.attr[std::size_t(level) - 1] : none;
}

} // namespace

RubblesDressPanel::RubblesDressPanel(Node* container) : BasePage(container) {
    addDisc();
    _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Side)->pos(SideAt);
    addBagView();
    addRuneView();
}

void RubblesDressPanel::registerAll(bool isRegister) {
    registerCmd(&RubblesDressPanel::onGCWearRubbleRsp, isRegister);
    registerCmd(&RubblesDressPanel::onGCUpgradeRubbleRsp, isRegister);
    registerCmd(&RubblesDressPanel::onGCUnloadRubbleRsp, isRegister);
    registerCmd(&RubblesDressPanel::onGCRubbleObtainNotify, isRegister);
    registerCmd(&RubblesDressPanel::onGCRubbleLoseNotify, isRegister);
    registerCmd(&RubblesDressPanel::onGCPlayerDataUpdata, isRegister);
    addEvent(EventName::RUBBLE_UP_EVENT, &RubblesDressPanel::onRubbleUp, isRegister);
    addEvent(EventName::ICON_FULL_STATE_CHANGE_EVENT, &RubblesDressPanel::onIconState, isRegister);
}

// ---- its parts

void RubblesDressPanel::addDisc() {
    _root->add<Sprite9>("image/duanzao_ditu.png", Board)->pos(BoardAt);
    _disc = _root->add<Node>()->pos(BoardAt + DiscAt);
    _disc->add<Sprite>("image/lixianguaji_diwen.png")->scale(1.5f);
    std::map<int, Point> places;
    // placeOf measures from the centre of the disc, the cells from the corner of their square, so
    // half the ring is added: slot 2 moves from (155, 0) to (370, 215).
    for (int slot = 1; slot <= Slots; ++slot) places[slot] = placeOf(slot) + Point{Ring / 2, Ring / 2};
    _slots = _disc->add<RunesCells>(RunesOptions{.otherUrl = "image/jineng_suo.png", .noShowName = true});
    _slots->size(Ring, Ring)->anchor(.5f, .5f);
    _slots->setPositionList(std::move(places))->setShowBg(true)->setOtherEnabled(RunesCells::Marks::OnAll);
    _slots->setClickFunction({this, &RubblesDressPanel::onSlot});
    _marker = _disc->add<Sprite>("image/jineng_xuanzhong.png");
    // Added after the cells and the marker, so that the red marks are drawn above them. These
    // nodes are centred on the disc and take placeOf as it is.
    for (int slot = 1; slot <= Slots; ++slot)
        _dots[std::size_t(slot) - 1] = _disc->add<Node>()->size(76, 76)->anchor(.5f, .5f)->pos(placeOf(slot));
    _disc->add<Button>(UIUtil::YELLOW, "属性总览", 18.f)
        ->size(110, 44)
        ->onTap(
            {this, [](Button*) { the<ModuleManager>().open(RubblesAttrListData{.awakeId = RubblesManager::OwnSet}); }});
    _unlock = _root->add<RichText>("", 18.f, COLOR_NEW_12)->anchor(.5f, .5f)->pos(BoardAt.x, -248);
    _root->add<Button>(UIUtil::BLUE, "符石总览", 18.f)
        ->size(120, 44)
        ->pos(BoardAt.x + 200, 248)
        ->onTap({this, [](Button*) { the<ModuleManager>().open("RubblesAll"); }});
}

void RubblesDressPanel::addBagView() {
    _bagView = _root->add<Node>()->pos(SideAt);
    _bagView->add<Sprite>("#main2plist/icon_164.png")->scale(1.8f)->pos(0, 110);
    _bagView->add<Label>("打开符石背包可以选择符石镶嵌哦！", 20, COLOR_NEW_5)->pos(0, 10);
    _bagButton = _bagView->add<Button>(UIUtil::YELLOW_FLOWER, "符石背包")->size(Wide)->pos(0, -205);
    _bagButton->onTap({this, [this](Button*) { openBag(true); }});
}

void RubblesDressPanel::addRuneView() {
    _runeView = _root->add<Node>()->pos(SideAt);
    _cell = _runeView->add<RunesCells>(RunesOptions{.noShowName = true, .showTips = true});
    _cell->setLayoutData(1, 1)->pos(-43, 162);
    _name = _runeView->add<Label>("", 20)->pos(0, 140);
    _now = _runeView->add<RichText>("", 18.f, COLOR_NEW_5)->align(Align::Centre)->anchor(.5f, 1)->pos(0, 116);
    _runeView->add<Label>("升级预览", 20, COLOR_NEW_6)->pos(0, 34);
    _next = _runeView->add<Node>()->pos(0, 0);
    _topText = _runeView->add<Label>(TopLevel, 20, COLOR_Q_3)->pos(0, -146);
    _cost = _runeView->add<RichText>("", 20.f, COLOR_NEW_5)->anchor(.5f, .5f)->pos(0, -146);
    _replace = _runeView->add<Button>(UIUtil::BLUE, "替  换")->size(Wide)->pos(-105, -205);
    _replace->onTap({this, [this](Button*) { openBag(true); }});
    _raise = _runeView->add<Button>(UIUtil::YELLOW_FLOWER, "升  级")->size(Wide)->pos(105, -205);
    _raise->onTap({this, [this](Button*) { upgrade(); }});
}

// ---- the disc

Ref<ItemData> RubblesDressPanel::wornAt(int slot) const {
    // Null for an empty slot and also for slot 0, so callers may pass _selected without checking
    // it first.
    const auto& worn = the<RubblesManager>().getAwakeRubbles();
    auto found = worn.find(slot);
    return found == worn.end() ? nullptr : found->second;
}

void RubblesDressPanel::draw() {
    auto& service = the<RubblesManager>();
    // The player's tower level decides which slots are open. A slot whose unlock floor equals that
    // level counts as open.
    int floor = service.getRubbleTowerLevel();
    std::map<int, Ref<ItemData>> worn;
    std::set<int> locked;
    // Must start from 0, or a slot that has been opened since the last draw would still count as
    // the next one and selectFree would stop short of it.
    _nextSlot = 0;
    for (int slot = 1; slot <= Slots; ++slot) {
        Ref<ItemData> rune = wornAt(slot);
        const RuneConfig* cfg = rune ? service.getRuneCfg(rune->getItemId()) : nullptr;
        bool isOpen = service.getUnlockFloor(slot) <= floor, isRed = isOpen && service.canWearMore();
        if (rune) worn[slot] = rune;
        if (!isOpen) locked.insert(slot);
        // Only the first locked slot is kept. If slot 4 needs floor 15 and the player is at 10,
        // _nextSlot stays 4 whatever follows, and the text below the disc names floor 15.
        if (!isOpen && !_nextSlot) _nextSlot = slot;
        // An empty open slot is marked when one more rune can be worn. A worn one replaces that
        // test with its own: the manager's check for its stone type or its check for this very
        // rune must hold.
        if (rune)
            isRed = isOpen && cfg &&
                    (service.checkRubblesCahgenRedWidByType(cfg->stoneType) || service.checkRubblesRedWidByPos(*rune));
        UIUtil::updateObjRedWid(_dots[std::size_t(slot) - 1], isRed);
    }
    _slots->setItemDatas(std::move(worn))->setOtherValueMap(std::move(locked))->rendCells();
    _unlock->visible(_nextSlot != 0);
    if (_nextSlot)
        _unlock->set(format("通关#7df130符石塔%s层#fffbe5开启下一个镶嵌槽解锁", service.getUnlockFloor(_nextSlot)));
    updateBagRed();
}

void RubblesDressPanel::select(int slot) {
    _selected = slot;
    // For 0 the marker is hidden, so it does not matter that placeOf(0) gives the same point as
    // slot 8.
    _marker->visible(slot != 0)->pos(placeOf(slot));
}

// The first empty slot, as long as others are still locked.
bool RubblesDressPanel::selectFree() {
    // With _nextSlot 5, slots 1 to 4 are looked at, and if 1 and 2 are filled, 3 is chosen. When
    // no slot is locked, _nextSlot is 0 and the loop does not run at all.
    for (int slot = 1; slot < _nextSlot; ++slot)
        if (!wornAt(slot)) return select(slot), true;
    return false;
}

void RubblesDressPanel::onChosen(const Data&) {
    // Clears the choice of an earlier visit. draw then sets _nextSlot, selectFree looks for an
    // empty slot below it, and slot 1 is the fallback.
    select(0);
    draw();
    if (!selectFree()) select(1);
    showBag();
}

void RubblesDressPanel::onSlot(const Ref<ItemData>& rune, int slot) {
    auto& service = the<RubblesManager>();
    // A locked slot does not become the chosen one: a tap there shows the bag view, but neither
    // moves the marker nor opens the bag.
    bool isOpen = service.getUnlockFloor(slot) <= service.getRubbleTowerLevel();
    if (isOpen) select(slot);
    if (rune) return showRune(rune);
    showBag();
    // An empty slot has no type to match, so the bag opens unfiltered.
    if (isOpen) openBag(false);
}

void RubblesDressPanel::celebrate(int slot) {
    Point at = placeOf(slot);
    ZelkUtil::playMovie({.movieName = Gained,
                         .parent = _disc,
                         .x = at.x,
                         .y = at.y,
                         .playEndRemove = true,
                         .scaleX = .7f,
                         .scaleY = .7f});
}

// ---- the rune bag

void RubblesDressPanel::openBag(bool ofSameType) {
    // The bag takes its filter from the rune given here. A null one lists the runes of all types.
    the<ModuleManager>().open(RubblesBagData{.selectItemData = ofSameType ? wornAt(_selected) : nullptr,
                                             .selectCallBack = {this, &RubblesDressPanel::onBagRune}});
}

void RubblesDressPanel::onBagRune(const Ref<ItemData>& rune) {
    if (!rune) return;
    // Uses the slot that is chosen now, not the one chosen when the bag was opened. The bag closes
    // in either case, even when only the hint was shown.
    if (_selected) request(CGWearRubbleReq{.srcPos = rune->getPos(), .dstPos = _selected});
    else the<TipsWordManager>().showWord("请选择装备的位置");
    the<ModuleManager>().close(RubblesBagData::key);
}

void RubblesDressPanel::onIconState(const IconStateEvent& icon) {
    if (icon.type == ENUM::ICON_ID::RUBBLES) updateBagRed();
}
void RubblesDressPanel::updateBagRed() {
    auto& service = the<RubblesManager>();
    UIUtil::updateObjRedWid(_bagButton, service.canWearMore() || service.canWearBetter());
}

void RubblesDressPanel::showBag() {
    // Forgetting the rune keeps later messages from filling the hidden rune view.
    _shown = nullptr;
    _bagView->visible(true);
    _runeView->visible(false);
}

// ---- one rune

void RubblesDressPanel::showRune(const Ref<ItemData>& rune) {
    auto& service = the<RubblesManager>();
    const RuneConfig* cfg = rune ? service.getRuneCfg(rune->getItemId()) : nullptr;
    // Covers a null rune as well as one without configuration, so callers can pass the result of
    // wornAt as it is.
    if (!cfg) return showBag();
    _shown = rune;
    _bagView->visible(false);
    _runeView->visible(true);
    _cell->setItemDatas({{1, rune}})->rendCells();
    _name->text(cfg->name + "   LV." + std::to_string(rune->getLevel()))
        ->color(GameUtil::getQualityRGB(cfg->quality, 2));
    _now->set(RubblesManager::getRubblesAttrDesc(attrsAt(*cfg, rune->getLevel())));
    showNextLevel(*rune, *cfg);
    UIUtil::updateObjRedWid(_replace, service.checkRubblesCahgenRedWidByType(cfg->stoneType));
}

void RubblesDressPanel::showNextLevel(const ItemData& rune, const RuneConfig& cfg) {
    bool isTop = rune.getLevel() >= cfg.maxLevel;
    // Has to be set for both cases, since upgrade and onGCPlayerDataUpdata read it and the text of
    // the last rune would otherwise remain.
    _topTip = isTop ? TopLevel : "";
    _next->removeChildren();
    _topText->visible(isTop);
    _cost->visible(!isTop);
    // At the top level there is no next level to list and no price to show. _price keeps its old
    // value, and upgrade stops at _topTip before it uses it.
    if (isTop) return UIUtil::updateObjRedWid(_raise, false);
    // For a rune of level 4 these are entries 3 and 4 of the table: what it gives now and what it
    // would give at level 5.
    const auto &now = attrsAt(cfg, rune.getLevel()), &next = attrsAt(cfg, rune.getLevel() + 1);
    auto addText = [this](const ItemAttr& attr, float x, float y, const char* value) {
        _next->add<RichText>(RubblesManager::getRubblesAttrDesc({attr}, COLOR_NEW_5_STR, value), 18.f)
            ->anchor(.5f, .5f)
            ->pos(x, y);
    };
    float y = 0;
    // Follows the attributes of the next level, one line every 30 downwards. An attribute that the
    // rune does not have yet gets an arrow and a right side, but nothing on the left.
    for (std::size_t i = 0; i < next.size(); ++i, y -= 30) {
        if (i < now.size()) addText(now[i], -120, y, COLOR_NEW_5_STR);
        _next->add<Sprite>("image/kuafuzhenba_jiantou.png")->pos(0, y);
        addText(next[i], 120, y, COLOR_Q_3_STR);
    }
    showCost(the<RubblesManager>().getUpgradeEssence(rune));
}

void RubblesDressPanel::showCost(std::int64_t cost) {
    _price = cost;
    // The held amount is read each time, so calling this with the old price is enough to refresh
    // the line. With 80 held and a price of 100 it reads 80/100 in COLOR_Q_6_STR and the button
    // has no mark; at 100 both change.
    std::int64_t held = the<RoleManager>().getProp(RoleProp::rubbleEssence);
    _cost->set(std::string("升级需要：") + (held >= cost ? COLOR_Q_3_STR : COLOR_Q_6_STR) + std::to_string(held) + "/" +
               std::to_string(cost) + COLOR_NEW_5_STR + " 符石精华");
    UIUtil::updateObjRedWid(_raise, held >= cost);
}

void RubblesDressPanel::upgrade() {
    if (!_selected) return;
    if (!_topTip.empty()) return the<TipsWordManager>().showWord(_topTip);
    // The slot is fixed at the tap, because the answer may come later, when another slot is
    // chosen. Nothing is sent unless the answer is YES.
    auto send = [this, slot = _selected](AlertMode answer) {
        if (answer == AlertMode::YES) request(CGUpgradeRubbleReq{.dstPos = slot});
    };
    GameUtil::checkCoinEnough(
        {.coinType = RoleProp::rubbleEssence, .needCount = _price, .finishHandler = {this, send}});
}

// ---- what the server says

void RubblesDressPanel::onGCWearRubbleRsp(const GCWearRubbleRsp& worn) {
    // Brings _nextSlot and the cells up to date before selectFree looks for the next empty slot.
    draw();
    celebrate(worn.dstPos);
    // If another open slot is empty, the selection moves there and the bag is offered, so slots
    // can be filled one after another. Otherwise the rune just worn is shown.
    if (selectFree()) showBag();
    else showRune(wornAt(worn.dstPos));
}

void RubblesDressPanel::onGCUpgradeRubbleRsp(const GCUpgradeRubbleRsp& raised) {
    draw();
    celebrate(raised.dstPos);
    // The rune is taken from the manager again by its slot, so that name, attributes and price
    // follow its new level.
    showRune(wornAt(raised.dstPos));
}

void RubblesDressPanel::onGCUnloadRubbleRsp(const GCUnloadRubbleRsp&) {
    draw();
    // The rune may have been taken off from the attribute list, for a slot other than the chosen
    // one. The view changes only if the shown rune no longer lies in the chosen slot.
    if (_shown && wornAt(_selected) != _shown) showBag();
}

void RubblesDressPanel::onGCRubbleLoseNotify(const GCRubbleLoseNotify&) {
    draw();
    // What is left in the bag decides the mark on the replace button, so the shown rune is drawn
    // again as well.
    if (_shown) showRune(_shown);
}

void RubblesDressPanel::onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) {
    // Without a rune, or with one at its top level, the cost line is not on view and there is
    // nothing to refresh.
    bool isPriced = _shown && _topTip.empty();
    if (isPriced && RoleManager::valueIn(changes, RoleProp::rubbleEssence)) showCost(_price);
}

void RubblesDressPanel::onRubbleUp(const RuneEvent& event) {
    if (!event.itemData) return;
    // A worn rune's position is its slot, so it can be selected directly. The range check keeps a
    // position outside the disc away from _selected, though the rune is still shown.
    int slot = event.itemData->getPos();
    if (slot >= 1 && slot <= Slots) select(slot);
    showRune(event.itemData);
}

} // namespace zk
