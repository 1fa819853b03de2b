/*
 * Builds the window of the ready rooms once and then only changes what its widgets show. The
 * constructor places the widgets, keeps pointers to those that vary and ends with update, which
 * fills them from the info; the zone name is written in the constructor alone. Taps are passed on
 * to the owner's callbacks, so no rule of the championship is decided here. The arrow and the hint
 * are created and removed on demand, and their references double as the record of whether they are
 * shown.
 */
#include "module/modules/CopyModule/GoldBattleModule/GoldBattleReadyPage.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Clip.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/Countdown.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {
namespace {

using namespace Palette;

constexpr Size Frame{620, 640};
// Left is the edge where most texts begin. The countdown ends at -Left, so the two edges mirror
// each other at -270 and 270.
constexpr float Left = -270, Radius = 37.5f;
constexpr std::string_view Paper = "#common2plist/tongyong_toudi1.png", Unknown = "word/kuafuzhenba_wenhao.png";

} // namespace

GoldBattleReadyPage::GoldBattleReadyPage(const GoldBattleReadyInfo& info, const Taps& taps) {
    _window = add<Window>(Frame, info.title, WindowType::SecondLevel)->onClose(taps.close);
    _stage = _window->add<Label>("", 24, COLOR_NEW_6);
    _stage->pos(0, 230);
    _rewards = _window->add<RewardRow>(RewardRowOptions{.scale = .8f})->pos(0, 178);

    _window->add<Label>(L("gold_battle_shengyushengming"), 20, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, 116);
    // The hearts stand 34 apart, from x -152 for the first to -16 for the fifth. They start out
    // empty and get their pictures in update.
    for (int i = 0; i < MaxLife; ++i)
        _hearts.push_back(_window->add<Sprite>("image/kuafu_xindi.png")->pos(Left + 118 + 34 * float(i), 116));
    _price = _window->add<RichText>("", 18, COLOR_NEW_5);
    _price->anchor(0, .5f)->pos(Left + 280, 116);
    _refill = _window->add<Button>(UIUtil::GREEN, L("gold_battle_huiman"), 20)->size(104, 44)->pos(206, 116);
    // The callback is copied into the lambda because taps is only a reference, and the screens
    // pass a temporary that is gone after construction.
    _refill->countsOnce()->onTap({this, [refill = taps.refill](Button*) { refill(); }});

    _window
        ->add<RichText>(L("gold_battle_suoshuzhanqu") + COLOR_Q_4_STR + "<line:zones>" + info.zoneName, 20, COLOR_NEW_6)
        ->onLink({this, [zones = taps.zones](const LinkEvent&) { zones(); }})
        ->anchor(0, .5f)
        ->pos(Left, 74);
    _left = _window->add<Countdown>(18, COLOR_Q_3, CountdownOptions{.over = "", .format = GameUtil::getTimerString});
    _left->anchor(1, .5f)->pos(-Left, 74);
    _bets = _window->add<Label>("", 18, COLOR_NEW_5);
    _bets->anchor(0, .5f)->pos(Left, 42);

    _window->add<Sprite9>(Paper, Size{556, 136})->pos(0, -46);
    _window->add<Label>(L("gold_battle_xialunduishou"), 20, COLOR_NEW_6)->anchor(0, .5f)->pos(Left + 10, -2);
    _rival = _window->add<Node>()->pos(-94, -46);
    _rivalName = _window->add<Label>("", 20, COLOR_NEW_5);
    _rivalPower = _window->add<Label>("", 18, COLOR_NEW_5);
    _rivalBets = _window->add<Label>("", 18, COLOR_NEW_5);
    float y = -14;
    // exchange hands out the current y and lowers it for the next line, which gives -14, -46 and
    // -78.
    for (Label* line : {_rivalName, _rivalPower, _rivalBets}) line->anchor(0, .5f)->pos(-34, std::exchange(y, y - 32));

    _window->add<Label>(L("gold_battle_cansaixuzhi"), 20, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, -142);
    _window->add<Label>(L("gold_battle_cansaishuoming"), 18, COLOR_Q_2)->wrap(546)->anchor(0, 1)->pos(Left, -160);
    _enter = _window->add<Button>(UIUtil::YELLOW_FLOWER)->size(190, 58)->pos(0, -246);
    _enter->onTap({this, [enter = taps.enter](Button*) { enter(); }});
    // Has to come last, as update uses nearly all the widgets made above.
    update(info);
}

void GoldBattleReadyPage::update(const GoldBattleReadyInfo& info) {
    _window->setTitle(info.title);
    _stage->text(info.name);
    // With 3 lives the hearts 0 to 2 are red and 3 and 4 empty.
    for (std::size_t i = 0; i < _hearts.size(); ++i)
        _hearts[i]->picture(int(i) < info.life ? "image/kuafu_hongxin.png" : "image/kuafu_xindi.png");
    // Only hides the arrow. With lives missing it is left as it is, because whether to urge a
    // refill also depends on the phase, which the screen knows.
    if (info.life >= MaxLife) showRefillArrow(false);
    _price->set({{.text = "(" + std::to_string(info.goldCount), .size = 18, .color = COLOR_NEW_5},
                 {.size = 18, .picture = "#common2plist/icon_yuanbao.png"},
                 {.text = ")", .size = 18, .color = COLOR_NEW_5}});
    _refill->grey(info.buyBtnGray);
    _enter->face(info.btnImg)->name(info.btnName);
    showEnterHint(info.btnName == "EnterBattle");
    _rewards->show(info.itemList);
    // The player's bet gets its leading words here, while rivalGuessNum comes with them already.
    _bets->text(info.guessNum.empty() ? "" : L("gold_battle_huodebangyuantouzhu") + info.guessNum);
    showRival(info);
}

void GoldBattleReadyPage::showRival(const GoldBattleReadyInfo& info) {
    // The old picture must go first, or each update would lay another one over it.
    _rival->removeChildren();
    // The question mark is drawn as it is; a player's head is cut to a circle.
    if (info.rivalImg == Unknown) _rival->add<Sprite>(Unknown);
    else _rival->add<RoundPicture>(info.rivalImg, Radius);
    _rivalName->text(info.rivalName);
    _rivalPower->text(info.rivalPower);
    _rivalBets->text(info.rivalGuessNum);
}

void GoldBattleReadyPage::lockRefill() { _refill->touchable(false); }

void GoldBattleReadyPage::nudge(Node* node) {
    // The two moves cancel out, so the node swings 10 to the right and back every .8 seconds
    // without drifting away.
    node->run(sequence({moveBy(.4f, {10, 0}), moveBy(.4f, {-10, 0})})->forever());
}

void GoldBattleReadyPage::showRefillArrow(bool isShown) {
    // The reference is emptied as the arrow is removed, so a later call can make a new one. Asking
    // twice for the same state changes nothing, which keeps the movement from starting over.
    if (!isShown && _arrow) std::exchange(_arrow, nullptr)->remove();
    if (!isShown || _arrow) return;
    _arrow = _window->add<Sprite>("image/jianchi_jiantou.png")->flip(true)->size(36, 36)->pos(276, 116);
    nudge(_arrow.get());
}

void GoldBattleReadyPage::showEnterHint(bool isShown) {
    // Works as the arrow does. It is called from each update, so without the check below hints
    // would pile up.
    if (!isShown && _hint) std::exchange(_hint, nullptr)->remove();
    if (!isShown || _hint) return;
    _hint = _window->add<Sprite>("word/kuafuyuanbaozhengba_dianjijinrubisai.png")->pos(184, -246);
    nudge(_hint.get());
}

} // namespace zk
