/*
 * Puts the celebration's controls around a game of nine cards: the time left, the free and paid
 * refreshes, and two buttons whose meaning changes when the game starts. CardGame keeps the state
 * and deals with the cards, while this panel supplies the layout, the table row and the requests.
 * Before the start the left button refreshes the prizes and the right one starts; afterwards the
 * left one resets and the right one lists the prizes. Where gold is needed or progress would be
 * lost, the request goes out only after the player has agreed.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/activity/CardGame.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/OrvathActivityModule/CelebrationPage.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr float SideX = 174;
constexpr int NearlyAll = 8; // cards; who has turned over so many isn't asked before a reset

} // namespace

// The celebration's game of cards: nine prizes, which can be dealt anew before it begins.
class MysteryCarActivityPanel : public CardGame {
public:
    explicit MysteryCarActivityPanel(Node* container)
        : CardGame(container, {.columns = 3,
                               .rows = 3,
                               .middle = {-122, 0},
                               .step = {116, 148},
                               .card = {108, 142},
                               .back = "image/orvathshengdian_kapai2.png",
                               .front = "image/orvathshengdian_kapai1.png",
                               .question = "mysterycar_open",
                               .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN,
                               .rules = "orvath_mysteryCar_tips_content",
                               .listWidth = 390}) {
        // The page comes from CardGame and not from CelebrationPage, so it makes its own board.
        // That happens after the base is built, and the negative z puts the board behind what is
        // already there.
        _board = _root->add<CelebrationBoard>("", CelebrationLook{.left = {SideX - 8, 196}, .leftSize = 16})->z(-1);
        _root->add<Label>("免费刷新：", 20, COLOR_NEW_12)->anchor(1, .5f)->pos(SideX + 4, 96);
        _free = _root->add<Label>("0", 20, COLOR_NEW_10)->anchor(0, .5f)->pos(SideX + 4, 96);
        _root->add<Label>("立即刷新：", 20, COLOR_NEW_12)->anchor(1, .5f)->pos(SideX + 4, 62);
        _price = _root->add<Label>("0", 20, COLOR_Q_9)->anchor(0, .5f)->pos(SideX + 4, 62);
        // The faces given here hold until drawState sets them by the state of the game.
        _left = _root->add<Button>(UIUtil::BLUE)->face("word/orvathshengdian_chongzhi.png")->size(170, 58);
        _left->name("refresh")->pos(SideX, -10)->onTap({this, &MysteryCarActivityPanel::onFlashHandler});
        _right = _root->add<Button>(UIUtil::GREEN)->face("word/orvathshengdian_kaishi.png")->size(170, 58);
        _right->name("start")->pos(SideX, -80)->onTap({this, &MysteryCarActivityPanel::onStarHandler});
        _root->add<Button>(UIUtil::HELP)->size(40, 40)->pos(SideX - 62, -190)->onTap({this, [this] { showRules(); }});
        _root->add<RichText>("#7df130<line:role>温馨提示", 20)
            ->onLink({this, [this] { showRules(); }})
            ->anchor(.5f, .5f)
            ->pos(SideX + 14, -190);
    }

protected:
    const SecretCardConfig* game() const override {
        // Null where the table has no such row, which the callers check for.
        return require<SecretCardConfig>().find(celebrationKey(funcId(), activityId()));
    }

    void draw() override {
        CardGame::draw();
        // _told is the base's copy of the server's data, and the countdown is set anew from it at
        // each draw.
        _board->countTo(_told.closeTime, "#00ff00");
    }

    void drawState() override {
        _right->face(isStarted() ? "word/orvathshengdian_jiangliliebiao.png" : "word/orvathshengdian_kaishi.png");
        _left->face(isStarted() ? "word/orvathshengdian_chongzhi.png" : "word/orvathshengdian_shuaxin.png");
        _free->text(std::to_string(std::max(0, _told.freeTimes)));
        _price->text(std::to_string(freshMoney()) + "元宝");
    }

    // Returns whether a picture was put on the node. A card that timesPrize doesn't list gets
    // none, one listed with 2 gets the x2 picture, and other entries get the x3 one.
    bool showTimes(Node* on, int card, bool) override {
        if (!game()) return false;
        const auto& times = game()->secretCardOther.timesPrize;
        auto found = times.find(card);
        if (found == times.end()) return false;
        on->add<Sprite>(found->second == 2 ? "word/orvathshengdian_x2.png" : "word/orvathshengdian_x3.png");
        return true;
    }

private:
    std::int64_t freshMoney() const { return game() ? game()->secretCardOther.freshMoney : 0; }

    void onStarHandler() {
        // No tap counts before the data has arrived or while cards are moving.
        if (!isKnown() || isMoving()) return;
        if (isStarted()) showPrizes();
        else start();
    }

    void onFlashHandler() {
        // The row is needed as well, because without it freshMoney would give a price of 0.
        if (!isKnown() || !game() || isMoving()) return;
        if (isStarted()) reset();
        else if (_told.freeTimes > 0) request(CGRefreshSecretCardReq{activityId()});
        else askToRefresh();
    }

    // Two answers are needed: yes to the question, which leads to the check of the gold, and yes
    // from that check, which sends the request.
    void askToRefresh() {
        auto onPaid = [this](AlertMode paid) {
            // The game may have started while the windows were open, and a refresh belongs only to
            // the time before that.
            if (paid == AlertMode::YES && !isStarted()) request(CGRefreshSecretCardReq{activityId()});
        };
        auto onAnswer = [this, onPaid](AlertMode answer) {
            if (answer == AlertMode::YES)
                GameUtil::checkGoldEnough({.needGoldCount = freshMoney(), .finishHandler = {this, onPaid}});
        };
        the<AlertManager>().showAlert({.alertType = "mysterycar_flash",
                                       .content = L("orvath_mysteryCar_flash_tips", freshMoney()),
                                       .finishHandler = {this, onAnswer},
                                       .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
    }

    void reset() {
        // With no card turned over there is nothing to reset, so a tip is shown. From 1 to 7 cards
        // the player is asked first, and with 8 or 9 the request goes out at once.
        if (openCount() == 0) return the<TipsWordManager>().showKey("orvath_mysteryCar_reset_tips");
        if (openCount() >= NearlyAll) return request(CGResetSecretCardReq{activityId()});
        auto onAnswer = [this](AlertMode answer) {
            // Checked again, as the game may have ended or been reset while the question stood
            // open.
            if (answer == AlertMode::YES && isStarted()) request(CGResetSecretCardReq{activityId()});
        };
        the<AlertManager>().showAlert({.alertType = "mysterycar_reset_tips2",
                                       .content = L("orvath_mysteryCar_reset_tips2"),
                                       .finishHandler = {this, onAnswer},
                                       .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
    }

    CelebrationBoard* _board;
    Label *_free, *_price;
    Button *_left, *_right;
};
ZK_PAGE(MysteryCarActivityPanel)

} // namespace zk
