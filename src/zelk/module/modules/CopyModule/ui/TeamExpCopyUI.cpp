/*
 * Shows six figures of a team fight and offers two buttons, one to buy more damage and one to use
 * experience potions. initUI builds the rows and buttons, load fills in what is known at the start
 * and asks for the inspires bought so far, and later notices rewrite single rows. Each button
 * opens another screen, which calls back here with the player's choice. The two hint bubbles take
 * turns, driven by onSecondUpdate, and _hints holds how far each has come.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "core/Spending.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Main.h"
#include "loaddata/Copy.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/common/UIUtilWidgets.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/processor/BaseProcessor.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/util/GameUtil.h"
#include "module/util/UIUtil.h"
#include "protocol/Combat.h"
#include "protocol/CopyRoom.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyTeamManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"

#include <algorithm>
#include <array>
#include <optional>
#include <utility>

namespace zk {
namespace {

constexpr float Step = 30, Height = 200;
// BonusForEach counts for each member beyond the first, BonusOfInspire for each inspire of either
// kind.
constexpr int BonusForEach = 15, BonusOfInspire = 10; // percent
// The ten count both kinds together. As tael can pay for five at most, at least five must be paid
// in gold to reach the limit.
constexpr int MostInspires = 10, MostTaelInspires = 5;
constexpr std::int64_t TaelPrice = 2000, GoldPrice = 5;
constexpr int PotionMall = 20007;
constexpr int HintTime = 500000; // seconds: until he has used its button

// From the strongest on. The weaker ones are offered also when he has none.
constexpr struct {
    // The bag is searched by item, the hero's buff list by buff, and bonus is the percent that the
    // running buff adds.
    ItemId item;
    int buff, bonus;
    bool isAlwaysShown;
} Potions[] = {
    {0x20080004, 3204, 400, false},
    {0x20080003, 3203, 200, false},
    {0x20080002, 3202, 100, true},
    {0x20080001, 3201, 50, true},
};
bool isPotion(int buffId) {
    return std::ranges::any_of(Potions, [=](const auto& potion) { return potion.buff == buffId; });
}

std::string percent(std::int64_t value) { return std::to_string(value) + "%"; }

// The team's fight for experience: what it has brought, and two ways to gain more.
class TeamExpCopyUI : public CopyInfoUI {
public:
    void load(const Data& loadData = {}) override {
        // The base goes first: the calls below write through _values, which initUI must have
        // filled by then.
        CopyInfoUI::load(loadData);
        const CopyProcessor* rules = the<CopyManager>().getCurProcessor();
        const WorldConfig* scene = rules ? rules->getCurSceneCfg() : nullptr;
        _maxWave = scene ? scene->maxwave : 0;
        showWaves(_maxWave);
        int members = int(the<CopyTeamManager>().getTempMemberList().size());
        // Four members give 3 * 15 = 45%. An empty list would make -1 others, which the max turns
        // into 0%.
        show(Team, percent(std::max(0, members - 1) * BonusForEach));
        showPotionBonus();
        // The answer arrives in onInspired while _isAsked is still false, so it fills the row
        // without a tip about success.
        request(CGGetCopyRoomInspireReq{});
        startHint(0);
    }
    void dispose() override {
        // Both screens hold callbacks into this object, so they are closed along with it. The
        // check keeps a second dispose from closing them again.
        if (!isDisposed())
            for (std::string_view screen : {InspireTipsData::key, UseItemListData::key})
                the<ModuleManager>().close(screen);
        CopyInfoUI::dispose();
    }

    void updateUI(const GCGetCopyInfoRsp& state, const CopyConfig*, const WorldConfig*) override {
        // With 10 waves, wave 3 leaves 7. A wave past the last is cut to 10 and leaves 0.
        showWaves(std::clamp(_maxWave - std::clamp(state.wave, 0, _maxWave), 0, _maxWave));
    }
    void onSecondUpdate(std::int64_t, std::optional<int>) override {
        // A count of 0 still tests as present and drops to -1 here, which ends the hint. Ending
        // the first starts the second, and the loop then reaches that one in the same pass, so its
        // first second is taken off at once.
        for (std::size_t i = 0; i < _hints.size(); ++i)
            if (_hints[i].left && --*_hints[i].left < 0) endHint(i);
    }

protected:
    void initUI() override {
        _root->pos(0, 0);
        addFolding();
        addGround(Height);
        constexpr std::string_view Captions[] = {"copy_new_shengyuboshu",           "copy_new_zuduishaguai",
                                                 "copy_new_jingyanhuode",           "copy_new_guwushanghai",
                                                 "copy_new_yaoshuijingyanjiacheng", "copy_new_zuduijingyanjiacheng"};
        constexpr std::string_view First[] = {"0/0", "0", "0", "0%", "0%", "0%"};
        // The index doubles as the Line value, so both tables above must keep the order of that
        // enum.
        for (std::size_t i = 0; i < std::size(Captions); ++i) {
            float below = 25 + Step * float(i);
            auto* caption = addLine(below, "#ff8f16" + L(Captions[i]));
            // Captions differ in length with the language, so each value starts 4 past the
            // measured end of its own caption.
            auto* value = addLine(below)->x(LineX + caption->width() + 4);
            _values[i] = value;
            show(Line(i), std::string(First[i]));
        }
        addWay(0, 170, "guwu", "copy_new_guwukedafutishengzhanli", &TeamExpCopyUI::openInspire);
        addWay(1, 70, "xiaolv", "copy_new_shiyongduobeijingyanling", &TeamExpCopyUI::openPotions);
    }
    void registerAll(bool isRegister) override {
        registerCmd(&TeamExpCopyUI::onInspired, isRegister);
        registerCmd(&TeamExpCopyUI::onError, isRegister);
        registerCmd(&TeamExpCopyUI::onExpData, isRegister);
        registerCmd(&TeamExpCopyUI::onAddBuff, isRegister);
        registerCmd(&TeamExpCopyUI::onRemoveBuff, isRegister);
        addEvent(EventName::MOVE_MIN_MAP, &TeamExpCopyUI::onMoveMinMap, isRegister);
    }

private:
    // These are indices into _values. A new row needs an entry here, in both tables of initUI and
    // in the array's size.
    enum Line { Waves, Kills, Exp, Inspire, Potion, Team };
    struct Hint {
        Button* button = nullptr;
        Ref<Node> bubble{};        // nothing once he knows
        // Empty while the hint waits for its turn or is over; 0 means that the next second ends
        // it.
        std::optional<int> left{}; // seconds
    };

    // A button at the right edge of the screen, and a bubble that leads to it.
    void addWay(std::size_t place, float fromRight, std::string_view word, std::string_view hint,
                void (TeamExpCopyUI::*onTap)()) {
        Size screen = the<Scene>().size();
        // The place is given on the screen but the button is a child of _root, so it has to be
        // converted into the coordinates of _root.
        Point at = _root->fromScreen({screen.width - fromRight, screen.height - 60});
        std::string name(word);
        auto* button = _root->add<Button>("#main2plist/icon_zhujiemian_" + name + ".png")->grows()->name(name);
        button->pos(at)->pin(1, 1)->onTap({this, onTap});
        auto* label = button->add<Sprite>("#main2plist/fubendating_" + name + ".png")->pos(button->width() / 2, -6);
        label->onTap({this, [button](Node*) { button->click(); }}); // it hangs below the button
        Node* bubble = UIUtil::createBubbleTalk(_root.get(), L(hint), UIUtil::Tail::Right);
        // It stays hidden until startHint, as the second bubble has to wait for the first to end.
        bubble->pos(at + Point{10, -126})->pin(1, 1)->visible(false);
        _hints[place] = {button, bubble};
    }

    // ---- the rows

    void show(Line line, const std::string& text) { _values[line]->set("#2af054" + text); }
    void showWaves(int left) { show(Waves, L("copy_new_boshu", left, _maxWave)); }
    void showPotionBonus() {
        // The sum is made anew from the buff list each time, so a gained and a lost buff need no
        // separate arithmetic. Buffs 3204 and 3202 together give 400 + 100 = 500%.
        int bonus = 0;
        for (const auto& potion : Potions)
            if (the<SkillManager>().getBuffList().contains(potion.buff)) bonus += potion.bonus;
        show(Potion, percent(bonus));
    }

    void onExpData(const GCCopyRoomExpDataNotify& data) {
        show(Exp, BaseProcessor::getShowNum(data.addExp));
        show(Kills, std::to_string(data.killMonsterNum));
    }
    void onAddBuff(const GCAddBuffNotify& added) {
        PlayerId me = the<RoleManager>().getPlayerId();
        // The notice can carry buffs of other targets too, so both the target and the buff have to
        // match before the row is rewritten.
        if (std::ranges::any_of(added.buffList,
                                [&](const auto& buff) { return buff.targetId == me && isPotion(buff.buffId); }))
            showPotionBonus();
    }
    void onRemoveBuff(const GCRemoveBuffNotify& removed) {
        // This list is keyed by player, with one buff id for each, so a lookup takes the place of
        // the search used for added buffs.
        auto own = removed.buffList.find(the<RoleManager>().getPlayerId());
        if (own != removed.buffList.end() && isPotion(own->second)) showPotionBonus();
    }

    // ---- more damage

    void openInspire() {
        // This only makes the hint due: the next onSecondUpdate ends it and starts the second.
        // Once it has ended, left is empty and a tap changes nothing here.
        if (_hints[0].left) _hints[0].left = 0;
        // The choice set beforehand is 1 until the five tael inspires are used up, then 2.
        the<ModuleManager>().openOrTell(InspireTipsData{.taelTxt = L("copy_new_meici", TaelPrice),
                                                        .goldTxt = L("copy_new_meici", GoldPrice),
                                                        .defaultIndex = _taelNum >= MostTaelInspires ? 2 : 1,
                                                        .callFunc = {this, &TeamExpCopyUI::inspire}});
    }
    void inspire(int button, int selection) {
        constexpr int Confirm = 2;
        if (button != Confirm) return the<ModuleManager>().close(InspireTipsData::key);
        auto& tips = the<TipsWordManager>();
        auto way = CopyRoomInspire(selection);
        bool isTael = way == CopyRoomInspire::Tael, isGold = way == CopyRoomInspire::Gold;
        // The order decides which tip is shown. With 5 by tael and 5 by gold the common limit
        // answers first; with 5 and 2 only tael is refused, and gold may still be used. A
        // selection that is neither kind sends nothing.
        if (std::int64_t(_taelNum) + _goldNum >= MostInspires) tips.showKey("copy_new_guwuyiman");
        else if (isTael && _taelNum >= MostTaelInspires) tips.showKey("copy_new_tongqianguwu5ci");
        else if (isTael && GameUtil::getTaelCount() < TaelPrice) tips.showKey("copy_new_tongqianbuzu");
        else if (isGold && GameUtil::getAllColdCount() < GoldPrice) tips.showKey("taoBaoShopModule_yuanBaoBuZhu");
        else if (isTael || isGold) {
            // The mark tells onInspired that the next answer belongs to a purchase and not to the
            // question asked by load.
            _isAsked = true;
            request(CGBuyCopyRoomInspireReq{way});
        }
    }
    // Without this, a later answer could still be taken for the result of the refused purchase.
    void onError(const GCError&) { _isAsked = false; }
    void onInspired(const GCGetCopyRoomInspireRsp& inspired) {
        std::int64_t before = std::int64_t(_taelNum) + _goldNum;
        _taelNum = inspired.taelNum;
        _goldNum = inspired.goldNum;
        std::int64_t now = std::int64_t(_taelNum) + _goldNum;
        // Three by tael and two by gold make 5 * 10 = 50%.
        std::string bonus = percent(now * BonusOfInspire);
        show(Inspire, bonus);
        // The exchange stands first so that the mark is cleared by every answer, also by one that
        // brings no increase.
        if (std::exchange(_isAsked, false) && now > before)
            the<TipsWordManager>().showKey("copy_new_guwuchenggong", bonus);
    }

    // ---- more experience

    void openPotions() {
        // A running hint is made due for the next second. One that still waits loses its bubble
        // instead, and startHint then passes it over when its turn comes.
        if (_hints[1].left) _hints[1].left = 0;
        else if (_hints[1].bubble) std::exchange(_hints[1].bubble, nullptr)->remove();
        UseItemListData list{.title = L("copy_new_xiaolv"),
                             .desc = L("copy_new_shiyongjingyanyaoshui"),
                             .callFunc = {this, &TeamExpCopyUI::usePotion}};
        for (const auto& potion : Potions) {
            int held = the<BagManager>().getItemCount(potion.item);
            // With an empty bag the list still has the potions of 100% and 50%, each marked 0/1.
            if (!held && !potion.isAlwaysShown) continue;
            list.itemList.push_back({potion.item,
                                     std::to_string(held) + "/1",
                                     {{.text = L("needday_jingyan"), .size = 20, .color = "4e6070"},
                                      {.text = "+" + percent(potion.bonus), .size = 20, .color = "0d773f"},
                                      {.file = "#common2plist/beibao_jiantou.png"}}});
        }
        the<ModuleManager>().openOrTell(std::move(list));
    }
    void usePotion(int, ItemId itemId) {
        auto& bag = the<BagManager>();
        // One potion is used from the place where it was found. If he has none, the shop opens
        // instead, and the list closes in both cases.
        if (auto held = bag.find(itemId); held.count > 0) bag.useItem(held.pos, 1);
        else the<ModuleManager>().openOrTell(ShopData{.mallId = PotionMall});
        the<ModuleManager>().close(UseItemListData::key);
    }

    // ---- the hints, one after the other

    void startHint(std::size_t place) {
        Hint& hint = _hints[place];
        // The bubble is gone if he opened the potions before this hint had its turn.
        if (!hint.bubble) return;
        hint.left = HintTime;
        // The two moves cancel out, so the bubble comes back to its place after each round of 1.6
        // seconds.
        hint.bubble->visible(true)->run(sequence({moveBy(.8f, {0, 10}), moveBy(.8f, {0, -10})})->forever());
        UIUtil::ranRotationAction(hint.button, 15, 3);
    }
    void endHint(std::size_t place) {
        Hint& hint = _hints[place];
        hint.left.reset();
        if (hint.bubble) std::exchange(hint.bubble, nullptr)->remove();
        hint.button->stopActions();
        // The swing may have been stopped halfway, which would leave the button tilted.
        hint.button->rotation(0);
        if (place + 1 < _hints.size()) startHint(place + 1);
    }

    // They have no room beside the main icons.
    void onMoveMinMap(const HideEvent& away) {
        for (Hint& hint : _hints) {
            hint.button->visible(away.isHide);
            // A bubble whose turn has not come must stay hidden even when there is room, hence the
            // test of left, which also passes at 0.
            if (hint.bubble) hint.bubble->visible(away.isHide && hint.left);
        }
    }

    std::array<RichText*, 6> _values{};
    std::array<Hint, 2> _hints{}; // to more damage and to more experience
    int _maxWave = 0, _taelNum = 0, _goldNum = 0;
    bool _isAsked = false; // for an inspire
};

} // namespace
ZK_CLASS(TeamExpCopyUI)
ZK_SPENDS(CGBuyCopyRoomInspireReq, GCGetCopyRoomInspireRsp)
} // namespace zk
