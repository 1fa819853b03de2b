/*
 * Finds out how long the spouse has been away and offers the ways of divorce that fit. Loading
 * just sets up the show effect and sends the question; the window is built when the answer
 * arrives, by showAlone() or showUsual(). Both get the frame and the texts from addWindow() and
 * place their buttons at the height it returns. The choices end in part(), the forced one after a
 * check of the gold, which sends the kind of divorce and closes the module.
 */
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "module/manager/GameUtilMoney.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Love.h"
#include "protocol/RoleProp.h"

namespace zk {
namespace {

using namespace Palette;

// 259200 is 3 * 24 * 3600, three days. The texts below spell out the three days and the 300 again,
// and so does the label in showUsual() with the price, so they have to change together.
constexpr std::int64_t LeftAlone = 259200, Price = 300; // seconds without the spouse; bound gold
constexpr float TextWidth = 380;
constexpr Size Choice{176, 56};
constexpr std::string_view Rules =
    "#44403d离婚需要一方发起，另一方同意才可离婚;\n"
    "花费#0b8109300#44403d绑元可单方面强行离婚，无需对方同意;\n若对方离线超过3天，可以直接离婚";
constexpr std::string_view AloneRules = "#44403d对方离线3天您可以单方面离婚";
constexpr std::string_view Warning =
    "#da1a27温馨提示:#44403d离婚之后爱神花、情缘养成都将锁定并取消伴侣加成；情缘副本无法挑战。";

// How the player can part from his spouse.
class DivorceApplyModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&DivorceApplyModule::onGCGetMarryPlayerLastTimeRsp, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // Forgets the window of an earlier load, so that the next answer does not try to remove
        // it.
        _window = nullptr;
        the<UIManager>().addUIShowEffect(_root.get(), {this, &DivorceApplyModule::onClose});
        request(CGGetMarryPlayerLastTimeReq{});
    }

private:
    void onGCGetMarryPlayerLastTimeRsp(const GCGetMarryPlayerLastTimeRsp& answer) {
        // A further answer replaces the window instead of laying a second one over it.
        if (_window) _window->remove();
        // A time of 0 never counts as absence and leads to the usual window. The limit is
        // inclusive: 259200 seconds are enough, 259199 are not.
        bool isAlone = answer.lastTime && GameUtil::getTimerS() - double(answer.lastTime) >= double(LeftAlone);
        isAlone ? showAlone() : showUsual();
    }

    // The window grows with its texts, which stand below one another.
    float addWindow(std::string_view rules, float width, float told = 0) {
        // Of the 220, Top takes 78 and Gap 14, which leaves 128 below the texts. The buttons reach
        // 52 + 28 = 80 up from the lower edge, and the price stands above them at 96.
        constexpr float Room = 220, Top = 78, Gap = 14;
        Ref<RichText> rule = new RichText(rules, 18, COLOR_NEW_5), warning = new RichText(Warning, 16, COLOR_NEW_5);
        // The texts are wrapped before their heights are read below, because the number of lines
        // decides how tall they are.
        rule->lineSpacing(5)->wrap(TextWidth);
        warning->wrap(TextWidth);
        // A height that is passed in wins over the measured one; the texts then have to fit into
        // it.
        float height = told > 0 ? told : rule->height() + warning->height() + Room;
        auto* window =
            _root->add<Window>(Size{width, height}, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true});
        _window = window->onClose({this, &DivorceApplyModule::onClose});
        window->add<Sprite9>("image/zhanchang_biaotou.png", Size{200, 40})->pos(0, height / 2 - 40);
        window->add<Label>("离婚申请", 22, COLOR_NEW_12)->pos(0, height / 2 - 40);
        rule->anchor(0, 1)->pos(-TextWidth / 2, height / 2 - Top);
        warning->anchor(0, 1)->pos(-TextWidth / 2, height / 2 - Top - rule->height() - Gap);
        window->addChild(rule.get());
        window->addChild(warning.get());
        return -height / 2 + 52; // for buttons
    }

    void showUsual() {
        float y = addWindow(Rules, 440);
        // The blanks inside the brackets keep room for the icon, which is placed on the label at x
        // 20.
        Label* cost = _window->add<Label>("(      300)", 18, COLOR_NEW_5)->pos(-96, y + 44);
        cost->add<Sprite>(GameUtil::getPropIcon(RoleProp::bindGold))->size(22, 22)->pos(20, cost->height() / 2);
        _window->add<Button>(UIUtil::BLUE, "强制离婚")
            ->size(Choice)
            ->pos(-96, y)
            ->onTap({this, &DivorceApplyModule::askPrice});
        _window->add<Button>(UIUtil::YELLOW_FLOWER, "协议离婚")
            ->size(Choice)
            ->pos(96, y)
            ->onTap({this, [this] { part(DivorceKind::Agreed); }});
    }
    void showAlone() {
        // The fixed height of 270 puts the button at -135 + 52 = -83.
        float y = addWindow(AloneRules, 450, 270);
        // Sends the same kind as the forced divorce, but without the gold check before it.
        _window->add<Button>(UIUtil::YELLOW_FLOWER, "单方离婚")
            ->size(Choice)
            ->pos(0, y)
            ->onTap({this, [this] { part(DivorceKind::OneSided); }});
    }

    void askPrice() {
        // Only a YES leads on to the divorce; after another answer the window stays open. The
        // price is used for this check alone and is not part of the request.
        GameUtil::checkGoldEnough(
            {.needGoldCount = Price, .useBind = 1, .finishHandler = {this, [this](AlertMode answer) {
                                                                         if (answer == AlertMode::YES)
                                                                             part(DivorceKind::OneSided);
                                                                     }}});
    }
    void part(DivorceKind how) {
        // The module closes right after sending and does not wait for the outcome.
        request(CGDivorceMarryReq{how});
        onClose();
    }

    Ref<Node> _window;
};

} // namespace
ZK_MODULE(DivorceApplyModule)
} // namespace zk
