/*
 * Runs the side panel of a timed hunting event. _time drives it: doLoad and activity notices fetch
 * it, onSecondUpdate counts it towards 0, and kills count only while it is positive. The hunting
 * place is drawn at random on each load and serves both the link and the shoes button. The
 * guardian's cell and button are rebuilt as a whole by updateGuardian, whether an equip, purchase,
 * bag change or expiry calls for it.
 */
#include "core/ClassRegistry.h"
#include "core/Date.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Bag.h"
#include "events/Copy.h"
#include "events/Main.h"
#include "events/Task.h"
#include "loaddata/Copy.h"
#include "loaddata/Role.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/UIUtilWidgets.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Bag.h"
#include "protocol/CopyDef.h"
#include "protocol/Shop.h"
#include "state/copy/CopyManager.h"
#include "state/copy/HuntManager.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/player/RoleManager.h"
#include "state/world/TaskFindWayManager.h"

#include <cstdlib>

namespace zk {
namespace {

// The first also gives the icon shown when he has none, and is the one offered when he has to
// renew.
constexpr ItemId Guardians[] = {281034769, 281038883};
constexpr std::string_view GuardianTimer = "hangup_shouhu_equip";
constexpr int PotionGoods = 20007;

struct Potion {
    ItemId itemId;
    std::string_view bonus;
    bool isAlwaysShown; // the strong ones only when he has them
};
// Listed in this order in the window that onPotions opens, strongest first.
constexpr Potion Potions[] = {
    {537395204, "+400%", false}, {537395203, "+200%", false}, {537395202, "+100%", true}, {537395201, "+50%", true}};

constexpr float Height = 260, LineStep = 27, CellScale = .7f, CellY = -175, ButtonY = -198;
constexpr float GuardianX = 70, PotionX = 190;

// Hours at which monsters give more experience: how long they last, where to hunt, what it has brought, and what makes
// it more.
class HangUpCopyInfoUI : public CopyInfoUI {
public:
    void onSecondUpdate(std::int64_t, std::optional<int>) override {
        // At 0 the count rests until updateTime or stopTick replaces it.
        if (!_time || *_time == 0) return;
        _timeWord->text(L(*_time > 0 ? "HangUpCopy_left_time" : "HangUpCopy_kaiqiyugao"));
        *_time += *_time > 0 ? -1 : 1;
        showTime(GameUtil::getCountTimeStr2(std::abs(*_time), true).value_or(""));
    }
    void dispose() override {
        if (!isDisposed()) stopTick();
        CopyInfoUI::dispose();
    }

protected:
    void initUI() override {
        addGround(Height)->onTouch([](const TouchEvent&) { return true; });
        _timeWord = addWord(0, L("HangUpCopy_left_time"));
        _timeText = addValue(_timeWord);
        Label* place = addWord(1, L("HangUpCopy_tuijianguajidian"));
        _place = _root->add<RichText>("", 16.f)->anchor(0, .5f)->pos(place->x() + place->width(), place->y());
        _place->onLink({this, &HangUpCopyInfoUI::onPlace});
        _shoes = _root->add<Button>(UIUtil::COMMON_BUTTON_SHOES)->name("shoes")->size(37.8f, 37.8f);
        _shoes->onTap({this, &HangUpCopyInfoUI::onShoes});
        // Fills the line until choosePlace finds a real one. It has to come after the shoes button
        // is made, because showPlace moves that button.
        showPlace("新手村");
        Label* exp = addWord(2, L("HangUpCopy_exp_add"));
        _exp = _root->add<Node>()->anchor(0, .5f)->pos(exp->x() + exp->width(), exp->y());
        _bonus = addValue(addWord(3, L("HangUpCopy_exp_add1")));
        addGuardian();
        addPotions();
        _root->add<Label>(L("HangUpCopy_chengweiviphenlihai"), 16.f, Palette::COLOR_Q_9)
            ->outline(Edge)
            ->pos(PanelWidth / 2, -Height + 22);
        showExp();
        // Needs the cell, button and sprite that addGuardian has made above.
        updateGuardian();
    }
    void registerAll(bool isRegister) override {
        registerCmd(&HangUpCopyInfoUI::onMonsterDead, isRegister);
        registerCmd(&HangUpCopyInfoUI::onDressed, isRegister);
        registerCmd(&HangUpCopyInfoUI::onBought, isRegister);
        registerCmd(&HangUpCopyInfoUI::onActivities, isRegister);
        addEvent(EventName::BAG_ITEMS_SORT_END_EVENT, &HangUpCopyInfoUI::updateGuardian, isRegister);
        addEvent(EventName::SHOW_GET_ITEM_TIPS, &HangUpCopyInfoUI::onItem, isRegister);
    }
    void doLoad(const Data&) override {
        updateTime();
        showExp();
        choosePlace();
    }
    // Clearing the time also makes onMonsterDead ignore kills until updateTime sets it again.
    void onUnload() override { stopTick(); }

private:
    static constexpr Color Edge{20, 30, 38, 255};

    Label* addWord(int line, std::string_view text) {
        // Anchored at the left, so the lines stand at heights -22, -49, -76 and -103, and x plus
        // width is where the value may begin.
        return _root->add<Label>(text, 16.f, Palette::COLOR_NEW_12)
            ->outline(Edge)
            ->anchor(0, .5f)
            ->pos(LineX, -22 - LineStep * float(line));
    }
    Label* addValue(Label* word) {
        return _root->add<Label>("", 16.f, Palette::COLOR_NEW_10)
            ->outline(Edge)
            ->anchor(0, .5f)
            ->pos(word->x() + word->width(), word->y());
    }

    // ---- time

    void updateTime() {
        int time = the<CopyManager>().getCopyActivityTime(CopyDef::Hangup);
        // Any other value than 0 is taken, including a negative one for an event still to come; 0
        // means over and falls through to the closing steps.
        if (time) return void(_time = time);
        stopTick();
        the<EventManager>().dispatchEvent(EventName::ACTIVITY_SWICH_UPDATE);
        showTime("已结束");
        the<EventManager>().dispatchEvent(EventName::GUIDE_SHOW_MIN_BOX_EVENT, std::string("task"));
    }
    // The word in front changes between the time left and the time until the start, so the value
    // is moved to its new end each time.
    void showTime(std::string_view text) { _timeText->text(text)->x(_timeWord->x() + _timeWord->width()); }
    // Stops both clocks: without _time the second update returns at once, and the guardian's
    // expiry is no longer awaited.
    void stopTick() {
        _time.reset();
        the<SchedulerCaller>().removeCaller(GuardianTimer);
    }
    void onActivities(const GCCopyActivityStateNotify&) { updateTime(); }

    // ---- the place

    void choosePlace() {
        _hunt = the<HuntManager>().getHuntCopyCfgData();
        if (!_hunt) return;
        // The same index is used for the name and the coordinate, so both lists must be equally
        // long and not empty.
        _index = std::size_t(randomInt(0, int(_hunt->coordinate.size()) - 1));
        showPlace(_hunt->name[_index]);
    }
    void showPlace(const std::string& name) {
        _place->set({TextRun{.text = name, .color = Palette::COLOR_NEW_10, .underline = true, .link = "place"}});
        // The button stands behind the name, whose width differs from place to place.
        _shoes->pos(_place->x() + _place->width() + 21, _place->y());
    }
    void onPlace(const LinkEvent&) {
        dropTask();
        if (_hunt) the<HuntManager>().onChangeScene(*_hunt);
    }
    void onShoes() {
        dropTask();
        // No copy results when no place was found, so one test below covers both cases. The flight
        // goes to the copy's first scene, at the very spot whose name is shown.
        const CopyConfig* copy = _hunt ? the<CopyManager>().getCopyCfg(_hunt->mapID) : nullptr;
        if (!copy || copy->sceneList.empty()) return;
        the<TaskFindWayManager>().flyway(WayTarget{
            .sceneId = copy->sceneList.front(), .pos = _hunt->coordinate[_index], .selectData = {.autoAttack = true}});
    }
    static void dropTask() { the<EventManager>().dispatchEvent(EventName::CLEAR_MAIN_TASK_SELECT); }

    // ---- experience

    void onMonsterDead(const GCMonsterDeadNotify& death) {
        // Nothing counts before the start, when the time is negative, nor once it has reached 0.
        if (!_time || *_time <= 0) return;
        // The percentage is taken from every death reported, but experience is added only for his
        // own kills. The total lives in HuntManager, so it doesn't depend on this panel.
        _bonus->text(std::to_string(death.expPercentage) + "%");
        if (death.playerId == the<RoleManager>().getPlayerId()) the<HuntManager>().addHangUpTotalExp(death.exp);
        showExp();
    }
    void showExp() { GameUtil::numToPic(_exp, the<HuntManager>().getHangUpTotalExp(), NumCol::TASKOPENSYS, -5); }

    // ---- the guardian

    void addGuardian() {
        _guardian = _root->add<ItemCell>()->anchor(.5f, 0)->scale(CellScale)->pos(GuardianX, CellY);
        _guardian->tipsOptions({.hideBtn = true, .noCompaire = true});
        _dress =
            _root->add<Button>(UIUtil::YELLOW, "续费", 18.f)->name("guardian")->size(90, 34)->pos(GuardianX, ButtonY);
        _dress->onTap({this, &HangUpCopyInfoUI::onGuardian});
        _worn = _root->add<Sprite>("word/wenquan_yizhuangbei.png")->pos(GuardianX, ButtonY);
    }

    // A worn one that still lasts is best, then one in the bag, then whatever he once had.
    void updateGuardian() {
        // A timer left from an earlier call would belong to an item that may have been swapped
        // since; a new one is set below if needed.
        the<SchedulerCaller>().removeCaller(GuardianTimer);
        ItemData *worn = nullptr, *held = nullptr;
        for (ItemId id : Guardians) {
            auto has = the<EquipManager>().checkHasEquip(id);
            if (!worn) worn = has.worn;
            // A lasting one already found is kept, an expired one gives way to the next. If the
            // first has expired and the second lasts, the second is held.
            if (has.inBag && (!held || !lasts(held))) held = has.inBag;
        }
        bool isWorn = worn && lasts(worn);
        // Decides what the button does: put on the held one, or renew. It is false while a worn
        // one lasts, when the button is hidden anyway.
        _canDress = !isWorn && held && lasts(held);
        // An expired worn one is shown only if the bag holds none. With neither, this is null and
        // the default icon is used.
        ItemData* shown = isWorn || !held ? worn : held;
        _shown = shown;
        if (shown) _guardian->setItemData(shown);
        else _guardian->initForIcon(Guardians[0], {.bind = 1});
        _worn->visible(isWorn);
        _dress->visible(!isWorn)->text(_canDress ? "装备" : "续费");
        // No timer is set unless the end lies ahead. The extra second makes the check fall after
        // it: at 100 with an end at 160, the delay is 61.
        if (isWorn && worn->getVanishTime() > the<Clock>().now())
            the<SchedulerCaller>().addCaller(GuardianTimer, {this, &HangUpCopyInfoUI::updateGuardian}, 1,
                                             double(worn->getVanishTime()) - the<Clock>().now() + 1);
    }
    static bool lasts(const ItemData* item) { return !the<BagManager>().checkItemInvalid(item->getVanishTime()); }

    void onGuardian() {
        dropTask();
        // When _canDress holds, _shown is the one from the bag, so its position is what the
        // request needs.
        if (_canDress && _shown) request(CGDressEquipReq{_shown->getPos()});
        else the<ModuleManager>().openOrTell(ShouhuTipsData{.equipId = Guardians[0]});
    }
    static bool isGuardian(const ItemData* item) {
        // Either side of an item change may be null, which counts as no guardian.
        return item && (item->getItemId() == Guardians[0] || item->getItemId() == Guardians[1]);
    }
    void onDressed(const GCDressEquipRsp& answer) {
        // Goes by the slot rather than by the ids in Guardians, so anything put on there refreshes
        // the cell.
        if (BagManager::getEquipPos(answer.equip.itemId) == GameDef::SHOUHU) updateGuardian();
    }
    void onBought(const GCMallBuyRsp& answer) {
        // The purchase is recognised by comparing its id with the buyCost of each guardian's
        // config; the first match is enough, as the update looks at both.
        for (ItemId id : Guardians)
            if (auto* cfg = the<EquipManager>().getShouhuCfgByItemId(id); cfg && cfg->buyCost == answer.id)
                return updateGuardian();
    }
    void onItem(const ItemChangeEvent& change) {
        if (isGuardian(change.oldItem.get()) || isGuardian(change.newItem.get())) updateGuardian();
    }

    // ---- potions

    void addPotions() {
        _root->add<Sprite>("image/icon_daoju_jingyanlingpai.png")->scale(.85f)->pos(PotionX, CellY + 27);
        _root->add<Button>(UIUtil::YELLOW, L("HangUpCopy_use"), 18.f)
            ->size(90, 34)
            ->pos(PotionX, ButtonY)
            ->onTap({this, &HangUpCopyInfoUI::onPotions});
    }
    void onPotions() {
        dropTask();
        UseItemListData list{.title = L("copy_new_xiaolv"),
                             .desc = L("copy_new_shiyongjingyanyaoshui"),
                             .callFunc = {this, &HangUpCopyInfoUI::usePotion}};
        for (const Potion& potion : Potions) {
            int count = the<BagManager>().getItemCount(potion.itemId);
            // With none in the bag, the two strong ones are left out while the weaker two are
            // listed as "0/1", from where a tap leads to the shop.
            if (!potion.isAlwaysShown && count < 1) continue;
            list.itemList.push_back({.itemId = potion.itemId,
                                     .countTxt = std::to_string(count) + "/1",
                                     .descMap = {{.text = L("needday_jingyan"), .size = 20, .color = "4e6070"},
                                                 {.text = std::string(potion.bonus), .size = 20, .color = "0d773f"},
                                                 {.file = "#common2plist/beibao_jiantou.png"}}});
        }
        the<ModuleManager>().open(std::move(list));
    }
    void usePotion(int, ItemId itemId) {
        // Looked up again at the tap, as the count in the list may be out of date by then and the
        // position is needed for use.
        auto held = the<BagManager>().find(itemId);
        if (held.count > 0) the<BagManager>().useItem(held.pos);
        else the<ModuleManager>().openOrTell(ShopData{.mallId = PotionGoods});
        // Closed in both cases, so the counts of an open list never go stale after a use.
        the<ModuleManager>().close("UseItemList");
    }

    std::optional<int> _time; // seconds left, below 0 until it begins; none once it is over
    // Empty until choosePlace succeeds; the link and the shoes then only clear the task selection.
    std::optional<HuntManager::Place> _hunt;
    std::size_t _index = 0; // of the place in it
    // Written by updateGuardian together with _canDress and read by onGuardian, so the two must
    // change together.
    Ref<ItemData> _shown;   // the guardian
    bool _canDress = false;

    Label *_timeWord = nullptr, *_timeText = nullptr, *_bonus = nullptr;
    RichText* _place = nullptr;
    Button *_shoes = nullptr, *_dress = nullptr;
    Node* _exp = nullptr;
    ItemCell* _guardian = nullptr;
    Sprite* _worn = nullptr;
};

} // namespace
ZK_CLASS(HangUpCopyInfoUI)
} // namespace zk
