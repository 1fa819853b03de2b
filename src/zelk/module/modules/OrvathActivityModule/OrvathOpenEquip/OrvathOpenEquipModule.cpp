/*
 * Lets the player smash a dragon egg held in the bag, with an option to pay for the heavenly eye
 * first. Control passes from a tap through a confirmation to smash(), whose animation ends in
 * useEgg(); the item change notice then brings the prize to showPrizes(). The eye has its own path
 * of gold check, confirmation and request, and the bag notice replaces _item with the special egg.
 * The flags _isSmashing, _isEyePending and _isOpened tie these together, and redraw() does nothing
 * while isWaiting() holds, so whoever ends a wait must clear its flag before redrawing.
 */
#include "base/Format.h"
#include "core/Spending.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/OrvathActivity.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/ZelkUtil.h"
#include "module/common/activity/DrawShow.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/ItemUse.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameEnum.h"
#include "protocol/Orvath.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"

namespace zk {

using namespace ENUM::ITEM_ID;

ZK_SPENDS(CGUpgradeImmortallChestReq, GCUpgradeImmortallChestRsp)

namespace {

constexpr Size Frame{640, 460};
constexpr float BelowTips = -54, EggsApart = 230, EggY = 34; // the bag tells what comes and goes
constexpr std::int64_t EyePrice = 10000;
constexpr int TapEvery = 1000, Waits = 1; // the tag of the time that the server has for its answer
// The strike takes Swing + Burst = 0.22 + 0.7 = 0.92 before the egg is used, and the wait of 6 for
// an answer starts after that.
constexpr float Patience = 6, Swing = .22f, Burst = .7f;
constexpr std::string_view Whole = "image/fengkuangzadan_caidan.png", Broken = "image/fengkuangzadan_pocaidan.png";

} // namespace

// Smashes an egg of the celebration: one of two, or the one that the heavenly eye has found. The bag then tells what
// was in it.
class OrvathOpenEquipModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&OrvathOpenEquipModule::onGCUpgradeImmortallChestRsp, isRegister);
        registerCmd(&OrvathOpenEquipModule::onGCItemChangeNotify, isRegister);
        registerCmd(&OrvathOpenEquipModule::onRefused, isRegister);
    }

    void build() override {
        _board = _root->add<Node>()->pos(0, BelowTips);
        _board->add<Sprite9>("image/orvathshengdian_di1.png", Frame)->onTouch({this, [](const TouchEvent&) {}});
        _board->add<Sprite>("word/orvathshengdian_zhadandi.png")->scale(1.5f)->pos(0, 196);
        _board->add<Button>("#common2plist/cm_but_xiaoguanbi_normal.png")
            ->pos(Frame.width / 2 - 30, Frame.height / 2 - 30)
            ->onTap({this, [this] { onClose(); }});
        _prompt = _board->add<Label>("请选择一个龙蛋砸开", 20, Palette::COLOR_NEW_12)->pos(0, 154);
        for (int egg : {1, 2}) addEgg(egg);
        _line = _board->add<RichText>("", 18)->anchor(.5f, .5f)->pos(0, -128);
        _eye = _board->add<Button>("#common2plist/cm_but_huangsea_normal.png")
                   ->face("word/orvathshengdian_zi_kaitianyan.png")
                   ->size(170, 58);
        _eye->name("eye")->pos(0, -182)->onTap({this, &OrvathOpenEquipModule::onOpenEyeHandler});
        _show = _board->add<DrawShow>(Size{Frame.width - 100, 240})->pos(0, EggY);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _item = loadData.as<OrvathOpenEquipData>().itemData;
        // Must come before redraw() below, which returns early if a wait is left over from the
        // previous showing.
        _isSmashing = _isEyePending = _isOpened = false;
        // The nodes are made once in build() and reused, so the broken picture and the prize that
        // showPrizes() leaves behind are undone here.
        for (Egg& egg : _eggs) {
            egg.button->images({Whole});
            egg.prize->visible(false);
        }
        constexpr float Dark = 180;
        constexpr int Opening = 2001;
        auto shown = [] { the<TipsWordManager>().showWord("#eda5ff恭喜您获得特殊宝物！"); };
        the<UIManager>().addUIShowEffect(_root.get(), {this, &OrvathOpenEquipModule::onClose}, Dark, Opening,
                                         {this, shown});
        redraw();
    }

    void doUnLoad(const Data& loadData) override {
        // Closing in the middle of a strike would otherwise leave the burst running and the egg's
        // button hidden for the next load.
        endBurst();
        UIModule::doUnLoad(loadData);
    }

private:
    struct Egg {
        Node* place;
        Button* button;
        Sprite *word, *mallet;
        ItemCell* prize;
    };
    // Eggs are numbered 1 and 2, so egg 1 is _eggs[0]. Other numbers are out of range and are not
    // checked.
    Egg& at(int egg) { return _eggs[egg - 1]; }

    void addEgg(int egg) {
        Egg& made = at(egg);
        made.place = _board->add<Node>();
        made.place->add<Sprite>("image/fuben_kadian.png")->scale(1.4f)->pos(0, -84);
        made.button = made.place->add<Button>(Whole)->clickInterval(TapEvery)->silent();
        made.button->name("egg" + std::to_string(egg))->onTap({this, [this, egg] { onOpenHandler(egg); }});
        made.word = made.place->add<Sprite>("word/fengkuangzadan_za.png")->pos(0, -46);
        made.prize = made.place->add<ItemCell>()->anchor(.5f, .5f)->scale(.8f)->pos(0, 20);
        made.mallet = made.place->add<Sprite>("image/zadan_chuizi.png")->scale(1.5f)->visible(false);
    }

    // False for an empty _item as well as for the special egg, so callers that must tell these two
    // apart test _item too.
    bool isOrdinary() const { return _item && _item->getItemId() != ORVATH_ITEMID_2; }
    // The special egg may reach the bag before the server answers the eye request. It then counts
    // as waiting until that answer clears _isEyePending. If the answer comes first, redraw() still
    // shows two eggs, and the bag notice turns them into one.
    bool isWaiting() const { return _isSmashing || (_item && !isOrdinary() && _isEyePending); }

    // Both eggs, or the one that surely holds the best.
    void redraw() {
        // A redraw during a strike would hide the mallet and bring back the egg's button, so it is
        // put off until the wait has ended.
        if (isWaiting()) return;
        bool two = !_item || isOrdinary();
        // Two eggs stand at -115 and 115. A single one is egg 1, moved to the middle, with egg 2
        // hidden; showPrizes() relies on that visibility.
        at(1).place->pos(two ? -EggsApart / 2 : 0, EggY);
        at(2).place->pos(EggsApart / 2, EggY)->visible(two);
        for (Egg& egg : _eggs) egg.word->visible(!_isOpened), egg.mallet->visible(false), egg.button->visible(true);
        _prompt->visible(two && !_isOpened);
        _eye->visible(two)->grey(_isOpened, true)->touchable(_item && !_isOpened);
        _line->set(two ? format("#2cef1d花费#ff1fe2%d元宝#2cef1d开天眼，#ff1fe2必定#2cef1d识别出特殊龙蛋", EyePrice)
                       : "#2cef1d本次砸蛋必定获得极品大奖");
    }

    // ---- the heavenly eye

    void onOpenEyeHandler() {
        if (!_item || _isOpened || _isSmashing) return;
        if (!isOrdinary()) return the<TipsWordManager>().showWord("天眼已开启");
        auto onAnswer = [this](AlertMode answer) {
            // Checked again because the dialogs leave time in which a strike may have begun or the
            // egg may have been opened.
            if (answer != AlertMode::YES || _isSmashing || _isOpened) return;
            _isEyePending = true;
            request(CGUpgradeImmortallChestReq{});
        };
        // Runs once the gold check has answered. It holds its own copy of onAnswer, since the
        // handler that made it has returned by then.
        auto onChecked = [this, onAnswer](AlertMode paid) {
            if (paid != AlertMode::YES) return;
            the<AlertManager>().showAlert(
                {.alertType = "OrvathOpenEquipModule_onOpenEyeHandler",
                 .content = format("您确定花费%d元宝开天眼吗？\n#ba03fe开天眼后必定获得极品大奖", EyePrice),
                 .finishHandler = {this, onAnswer},
                 .size = {440, 240}});
        };
        GameUtil::checkGoldEnough({.needGoldCount = EyePrice, .finishHandler = {this, onChecked}});
    }

    void onGCUpgradeImmortallChestRsp(const GCUpgradeImmortallChestRsp&) {
        _isEyePending = false;
        redraw();
    }

    // ---- smashing

    void onOpenHandler(int egg) {
        if (_isOpened) return;
        if (isWaiting()) return the<TipsWordManager>().showWord("请稍后");
        // The special egg is smashed without a question, as there is nothing left to choose. An
        // empty _item takes this way too, and useEgg() then ends the wait without using anything.
        if (!isOrdinary()) return smash(1);
        auto onAnswer = [this, egg](AlertMode answer) {
            // The state is tested again when the answer comes. If the eye has worked in the
            // meantime egg 2 is hidden, so the strike goes to egg 1 whichever was tapped.
            if (answer == AlertMode::YES && !isWaiting() && !_isOpened) smash(isOrdinary() ? egg : 1);
        };
        the<AlertManager>().showAlert(
            {.alertType = "OrvathOpenEquipModule_onOpenHandler",
             .content = "您确定打开该龙蛋吗？\n（可获得十阶赐福或极品大奖）\n#ba03fe开天眼后必定获得极品大奖",
             .finishHandler = {this, onAnswer},
             .noLabel = "开天眼",
             .size = {440, 240}});
    }

    // The mallet comes down, the egg bursts into light, and then it is used.
    void smash(int egg) {
        constexpr std::uint32_t Smashing = 0x94100038;
        _chosen = egg;
        // From here isWaiting() is true, which turns away further taps on the eggs and holds
        // redraw() back. The eye and the word are therefore changed directly below.
        _isSmashing = true;
        _eye->grey(true, true)->touchable(false);
        at(egg).word->visible(false);
        at(egg).mallet->visible(true)->pos(72, 84)->rotation(30);
        // Runs when the mallet has swung from 30 to -35 degrees. The egg's button is hidden so
        // that the burst appears in its place; endBurst() shows it again.
        auto hit = [this, egg] {
            _show->sound(DrawSound::Hit);
            at(egg).mallet->visible(false);
            at(egg).button->visible(false);
            _burst = ZelkUtil::playMovie({.movieName = Smashing,
                                          .parent = at(egg).place,
                                          .y = 14,
                                          .completeFunc = {this, [this] { _burst = nullptr; }},
                                          .playEndRemove = true,
                                          .scaleX = 1.3f,
                                          .scaleY = 1.3f});
        };
        // The closing delay gives the burst time to be seen, because useEgg() cuts off whatever is
        // left of it.
        _show->play(at(egg).mallet, sequence({rotateTo(Swing, -35)->ease("in"), call({this, hit}), delay(Burst)}),
                    {this, &OrvathOpenEquipModule::useEgg});
    }

    void endBurst() {
        // The member is emptied before dispose() is called, so it never points to a movie that is
        // being disposed of.
        if (_burst) std::exchange(_burst, nullptr)->dispose();
        at(_chosen).button->visible(true);
    }

    void useEgg() {
        endBurst();
        if (!_item) return stopWaiting();
        // The timer is set going before the item is used. Its tag lets showPrizes() or
        // stopWaiting() cancel it; with no answer by then, the egg becomes tappable again.
        _root->run(sequence({delay(Patience), call({this, &OrvathOpenEquipModule::stopWaiting})})->tag(Waits));
        GameUtil::useItem(_item->getPos(), 1);
    }

    // The egg is as it was, and can be smashed again.
    void stopWaiting() {
        _root->stopAction(Waits);
        _isSmashing = _isEyePending = false;
        redraw();
    }
    void onRefused(const GCError&) {
        // An error that arrives while the mallet is still swinging is passed over, since the egg
        // has not been used yet, and so is one after the prize has come. The contents of the error
        // are not looked at.
        if (!_show->isPlaying() && !_isOpened) stopWaiting();
    }

    void onGCItemChangeNotify(const GCItemChangeNotify& notify) {
        for (const ItemRecord& record : notify.changeItemList) {
            // Entries with nothing left, such as an egg that has been used up, are no gain and are
            // skipped.
            if (record.count <= 0) continue;
            if (notify.reason == PLAY_CHARGE_NOTIFY_REASON::upgradeImmortallChest && record.itemId == ORVATH_ITEMID_2) {
                // The new egg replaces the ordinary one. While the eye's answer is outstanding the
                // redraw has no effect, and onGCUpgradeImmortallChestRsp() draws it later.
                _item = the<BagManager>().getBagDataByPos(record.pos);
                return redraw();
            }
            if (notify.reason == PLAY_CHARGE_NOTIFY_REASON::openGift &&
                (record.itemId == ORVATH_ITEMID_OPEN_1 || record.itemId == ORVATH_ITEMID_OPEN_2))
                return showPrizes(record);
        }
    }

    // His own, and what the other egg would have held.
    void showPrizes(const ItemRecord& won) {
        // A second prize notice must not open the egg twice, and one that comes during the strike
        // is not shown.
        if (_isOpened || _show->isPlaying()) return;
        _root->stopAction(Waits);
        // Both flags change before redraw(): the first lets it run at all, the second makes it
        // hide the words and the prompt and grey the eye.
        _isSmashing = false, _isOpened = true;
        redraw();
        at(_chosen).button->images({Broken});
        at(_chosen).prize->initForIcon(won.itemId, {.bind = won.bind})->setShowQualityEffect(true)->visible(true);
        popUp(at(_chosen).prize);
        // 3 - _chosen gives the other egg: 2 for 1, and 1 for 2. It is hidden when the special egg
        // was smashed, and then there is no second prize to show.
        Egg& other = at(3 - _chosen);
        if (!other.place->visible()) return;
        // The two possible prizes are taken as a pair, so the egg left alone shows whichever the
        // player did not win.
        ItemId left = won.itemId == ORVATH_ITEMID_OPEN_1 ? ORVATH_ITEMID_OPEN_2 : ORVATH_ITEMID_OPEN_1;
        other.prize->initForIcon(left, {.bind = 0})->setShowQualityEffect(false)->visible(true);
    }

    Ref<ItemData> _item; // the egg
    Node* _board = nullptr;
    Egg _eggs[2]{};
    Label* _prompt = nullptr;
    RichText* _line = nullptr;
    Button* _eye = nullptr;
    DrawShow* _show = nullptr;
    Ref<MoviePlayer> _burst; // in place of the egg
    // Starts at 1 so that endBurst() finds a valid egg even when the window closes before a
    // strike.
    int _chosen = 1;
    bool _isSmashing = false, _isEyePending = false, _isOpened = false;
};
ZK_MODULE(OrvathOpenEquipModule)

} // namespace zk
