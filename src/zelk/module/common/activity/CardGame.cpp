/*
 * Lays out a grid of cards, shows what the server says lies on them, and animates shuffling and
 * turning over. _told holds the server's latest word and is changed by the answers; each handler
 * updates it first and then draws, since price, prizes and faces are all worked out from it.
 * Whether a card looks turned over is kept apart in its isUp, so that an animation can lag behind
 * _told. draw() ends all movement and brings both together.
 */
#include "module/common/activity/CardGame.h"

#include "core/Language.h"
#include "core/Spending.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/activity/DrawShow.h"
#include "module/common/item/ItemCell.h"
#include "module/common/item/PriceLabel.h"
#include "module/common/window/Window.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "protocol/RoleProp.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

// Pairs each request with its answer as spending; askToOpen() looks up whether the one for opening
// a card is still awaited.
ZK_SPENDS(CGOpenSecretCardReq, GCOpenSecretCardRsp)
ZK_SPENDS(CGRefreshSecretCardReq, GCRefreshSecretCardRsp)
ZK_SPENDS(CGResetSecretCardReq, GCResetSecretCardRsp)
ZK_SPENDS(CGStartSecretCardReq, GCStartSecretCardRsp)

namespace {

// The cards come together, lie there a moment, and go apart again.
constexpr float Together = .2f, Apart = .4f, Back = .8f, Landed = .9f;
constexpr float EdgeOn = .1f, Flat = .3f;
constexpr int TapEvery = 500, AboveAll = 200;
constexpr float MarkY = .36f; // of the card's height

// How much of the span has passed, from 0 to 1: at .6 of a span from .4 to .8 it is .5. The span
// must not be empty, as its length divides.
float share(float time, float from, float to) { return std::clamp((time - from) / (to - from), 0.f, 1.f); }
bool holds(const std::vector<int>& cards, int card) { return std::ranges::find(cards, card) != cards.end(); }

} // namespace

CardGame::CardGame(Node* container, const CardGameLook& look) : ActivityPage(container), _look(look) {
    for (int place = 1; place <= look.columns * look.rows; ++place) addCard(place);
    _show = _root->add<DrawShow>(Size{look.step.width * float(look.columns), look.step.height * float(look.rows)});
    _show->pos(look.middle);
}

void CardGame::registerAll(bool isRegister) {
    ActivityPage::registerAll(isRegister);
    registerCmd(&CardGame::onData, isRegister);
    registerCmd(&CardGame::onRefreshed, isRegister);
    registerCmd(&CardGame::onReset, isRegister);
    registerCmd(&CardGame::onStarted, isRegister);
    registerCmd(&CardGame::onOpened, isRegister);
}

bool CardGame::ask() {
    request(CGSecretCardDataReq{activityId()});
    return true;
}

void CardGame::hidePage() {
    closePrizes();
    ActivityPage::hidePage();
}

void CardGame::onUnload() {
    closePrizes();
    ActivityPage::onUnload();
}

// ---- cards

Point CardGame::home(int place) const {
    // Places count from 1, row by row from the upper left. With 3 columns and 3 rows, place 1 lies
    // one step left of and above the middle, and place 5 is column 1, row 1, the middle itself.
    float column = float((place - 1) % _look.columns), row = float((place - 1) / _look.columns);
    return {_look.middle.x + (column - float(_look.columns - 1) / 2) * _look.step.width,
            _look.middle.y - (row - float(_look.rows - 1) / 2) * _look.step.height};
}

void CardGame::addCard(int place) {
    Card card{};
    card.place = _root->add<Node>()->pos(home(place));
    card.button = card.place->add<Button>(_look.back)->size(_look.card)->clickInterval(TapEvery)->silent();
    card.button->touchable(false); // until it is known what it costs
    card.button->name("card" + std::to_string(place))->onTap({this, [this, place] { askToOpen(place); }});
    card.prize = card.place->add<Node>();
    card.cost = card.place->add<Node>()->pos(0, -_look.card.height / 2 + 24)->visible(false);
    float plate = _look.priceTitle.empty() ? 30 : 56;
    card.cost->add<Sprite9>("image/taotaole_wenzidi.png", Size{_look.card.width - 24, plate})->pos(0, (plate - 30) / 2);
    if (!_look.priceTitle.empty()) card.cost->add<Label>(_look.priceTitle, 18, COLOR_NEW_12)->pos(0, 28);
    card.price = card.cost->add<PriceLabel>(18.f, COLOR_NEW_12, COLOR_NEW_14);
    _cards.push_back(card);
}

int CardGame::cardAt(int place) const {
    auto found = _told.cardDataMap.find(place);
    // A missing entry and a negative one both count as face down.
    return found == _told.cardDataMap.end() ? 0 : std::max(0, found->second);
}

int CardGame::openCount() const {
    // Before the start the map may hold the cards that are shown beforehand; those have not been
    // paid for and must not raise the price.
    return isStarted() ? int(std::ranges::count_if(_told.cardDataMap, [](auto card) { return card.second > 0; })) : 0;
}

// While the game is unknown the price is 0, which hides the price plates and keeps the cards from
// being tapped.
std::int64_t CardGame::price() const { return game() ? game()->priceAfter(openCount()) : 0; }

void CardGame::face(int place, bool up) {
    Card& card = at(place);
    card.isUp = up;
    // Changing the images is followed by the size again, so that the card keeps its measure
    // whichever side is up.
    card.button->images({up ? _look.front : _look.back})->size(_look.card)->touchable(!up && price() > 0);
    card.prize->visible(up);
    card.cost->visible(!up && price() > 0);
}

// Renews price and prize but does not turn the card; face() or flip() does that. The old prize
// goes first, and a card that is face down is left without one.
void CardGame::drawCard(int place) {
    Card& card = at(place);
    card.price->money(RoleProp::gold, price());
    card.cost->visible(!card.isUp && price() > 0);
    card.prize->removeChildren();
    if (int id = cardAt(place)) fillCard(card.prize, id, false);
}

void CardGame::fillCard(Node* on, int card, bool inList) {
    const SecretCardConfig* cfg = game();
    // A multiplying card is drawn by the subclass. Any other gets an item cell, which stays empty
    // when the game has no prize for this card and the player's career.
    if (!showTimes(on, card, inList)) {
        auto* cell = on->add<ItemCell>()->setShowQualityEffect(true)->anchor(.5f, .5f)->scale(.9f);
        if (const Reward* prize = cfg ? cfg->prizeOf(card, int(the<RoleManager>().getProp(RoleProp::career))) : nullptr)
            cell->setReward(*prize);
    }
    // A card in both lists is marked as rare, because that is asked first.
    bool isRare = cfg && holds(cfg->secretCardHigh, card), isTreasure = cfg && holds(cfg->secretCardFinal, card);
    if (isRare || isTreasure)
        on->add<Sprite>(isRare ? "word/orvathshengdian_xiyou.png" : "word/orvathshengdian_zhenbao.png")
            ->scale(.9f)
            ->pos(0, inList ? 36 : _look.card.height * MarkY);
}

void CardGame::draw() {
    // An animation cut short may have left cards turned or away from home, so each is stopped, set
    // upright and put back before its side is chosen.
    _show->stop();
    for (int place = 1; place <= int(_cards.size()); ++place) {
        at(place).place->stopActions();
        at(place).place->turn(0)->pos(home(place));
        drawCard(place);
        face(place, cardAt(place) > 0);
    }
    drawState();
}

// Turns a card over. What has just been won comes up on it.
void CardGame::flip(int place, bool isPrize) {
    Card& card = at(place);
    // A turn still under way is dropped and the card begins flat again, so two turns never run on
    // one card.
    card.place->stopActions();
    card.button->touchable(false);
    // The side changes at 90 degrees, when the card is seen edge on and the change does not show.
    // face() may allow taps, so they are barred again until the card lies flat.
    auto over = [this, place] {
        face(place, !at(place).isUp);
        at(place).button->touchable(false);
    };
    auto done = [this, place, isPrize] {
        at(place).button->touchable(!at(place).isUp);
        if (isPrize) popUp(at(place).prize);
    };
    card.place->turn(0)->run(sequence({turnTo(EdgeOn, 90), call({this, over}), turnTo(Flat, 0), call({this, done})}));
}

// ---- shuffling

void CardGame::shuffle() {
    for (Card& card : _cards) card.place->stopActions(), card.place->turn(0);
    // Runs the time from 0 to .9 through gather() and ends in land(). _told must hold the new
    // cards already, because land() and draw() read them.
    _show->play(_root.get(), change(Landed, 0, Landed, {this, &CardGame::gather}), {this, &CardGame::land});
    // Without an animation land() is not waited for; draw() sets the final state at once.
    if (!_show->isPlaying()) return draw(); // nobody sees it
    _show->sound(DrawSound::Step);
}

void CardGame::gather(float time) {
    // 0 is at home and 1 in the middle. At .1 it is .5, from .2 to .4 it stays 1, at .6 it is .5
    // again, and from .8 on the cards are home.
    float away = std::min(share(time, 0, Together), 1 - share(time, Apart, Back));
    for (int place = 1; place <= int(_cards.size()); ++place) {
        Point from = home(place), to = _look.middle;
        at(place).place->pos(from.x + (to.x - from.x) * away, from.y + (to.y - from.y) * away);
        // Cards are turned down once they lie together, so that nobody can follow one to its
        // place. Those already down are passed over in later frames.
        if (time >= Together && at(place).isUp) face(place, false);
    }
}

void CardGame::land() {
    _show->sound(DrawSound::Step);
    for (int place = 1; place <= int(_cards.size()); ++place) {
        // Face down first, then the new prize is put on unseen, and then the cards that the server
        // shows are turned up. After a start those without an entry stay down.
        face(place, false);
        drawCard(place);
        if (cardAt(place)) flip(place, false);
    }
}

bool CardGame::isMoving() const {
    if (_show->isPlaying()) the<TipsWordManager>().showKey("orvath_mysteryCar_ing1");
    return _show->isPlaying();
}

void CardGame::start() {
    if (!isStarted()) request(CGStartSecretCardReq{activityId()});
}

// ---- turning cards over

// Each card makes the next one dearer, so that waits until its price is known.
void CardGame::askToOpen(int place) {
    // Asked before the question and again after the gold check, since a new answer may arrive
    // while a dialog is open: the game may have been reset, or the card turned over.
    auto canOpen = [this, place] {
        bool isOpening = the<SpendingRequests>().isAwaited<CGOpenSecretCardReq>();
        return isStarted() && !isOpening && !at(place).isUp && !cardAt(place) && price() > 0;
    };
    if (!activityId() || !canOpen()) return;
    auto onPaid = [this, place, canOpen](AlertMode paid) {
        if (paid == AlertMode::YES && canOpen()) request(CGOpenSecretCardReq{activityId(), place});
    };
    auto onAnswer = [this, onPaid](AlertMode answer) {
        // The request is sent from the handler of the gold check, so a refusal there or in the
        // question sends nothing.
        if (answer == AlertMode::YES)
            GameUtil::checkGoldEnough({.needGoldCount = price(), .finishHandler = {this, onPaid}});
    };
    the<AlertManager>().showAlert({.alertType = _look.question,
                                   .content = L("orvath_mysteryCar_open_tips", price()),
                                   .finishHandler = {this, onAnswer},
                                   .noShowTip = _look.noShowTip});
}

// ---- all prizes of the game

bool CardGame::isWon(int card) const {
    return std::ranges::any_of(_told.cardDataMap, [card](auto shown) { return shown.second == card; });
}

void CardGame::showRules() {
    the<ModuleManager>().openOrTell(CopyRuleData{.title = L("orvath_mysteryCar_tips_title"), .rule = L(_look.rules)});
}

void CardGame::showPrizes() {
    constexpr Size Step{112, 106};
    constexpr float Head = 84;
    // A list still open is taken away first, so there is at most one.
    closePrizes();
    _list = _root->add<Node>()->z(AboveAll)->pos(_look.middle);
    // With 3 rows this is 84 + 318 + 20 = 422 high. The first row then has its middle at 211 - 84
    // - 53 = 74 above the centre.
    Size frame{_look.listWidth, Head + Step.height * float(_look.rows) + 20};
    auto* window = _list->add<Window>(frame, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true});
    window->onClose({this, &CardGame::closePrizes});
    window->add<Label>(L("orvath_mysteryCar_reward_title"), 22, COLOR_NEW_6)->pos(0, frame.height / 2 - 36);
    for (int place = 1; place <= int(_cards.size()); ++place) {
        // The list comes from the log and not from the cards on the table, so it can name prizes
        // that still lie face down.
        auto found = _told.cardLogMap.find(place);
        if (found == _told.cardLogMap.end() || found->second <= 0) continue;
        float column = float((place - 1) % _look.columns), row = float((place - 1) / _look.columns);
        auto* prize = window->add<Node>()->pos((column - float(_look.columns - 1) / 2) * Step.width,
                                               frame.height / 2 - Head - (row + .5f) * Step.height);
        fillCard(prize, found->second, true);
        if (isWon(found->second)) prize->add<Sprite>("word/orvathshengdian_yihuode.png")->z(2)->pos(0, -26);
    }
    UIUtil::addShowEffect(_list.get(), {this, &CardGame::closePrizes}, 0);
}

void CardGame::closePrizes() {
    // _list is emptied before the node is removed, so a further call finds nothing to do; the
    // value handed back keeps the node alive meanwhile.
    if (_list) std::exchange(_list, nullptr)->remove();
}

// ---- answers

void CardGame::onData(const GCSecretCardDataRsp& told) {
    _told = told;
    // From here on the other answers are taken. They carry parts of the state and are dropped
    // while there is no whole to put them into.
    _isKnown = true;
    arrived();
}

void CardGame::onRefreshed(const GCRefreshSecretCardRsp& dealt) {
    if (!_isKnown) return;
    _told.freeTimes = dealt.freeTimes;
    _told.cardDataMap = dealt.cardDataMap, _told.cardLogMap = dealt.cardLogMap;
    drawState();
    shuffle();
}

void CardGame::onReset(const GCResetSecretCardRsp& dealt) {
    if (!_isKnown) return;
    _told.state = dealt.state;
    _told.cardDataMap = dealt.cardDataMap, _told.cardLogMap = dealt.cardLogMap;
    // An open list would show the prizes of the former game.
    closePrizes();
    drawState();
    shuffle();
}

void CardGame::onStarted(const GCStartSecretCardRsp& started) {
    if (!_isKnown) return;
    // The log is left alone, so showPrizes() still lists the prizes after the cards have been
    // turned down.
    _told.state = started.state, _told.cardDataMap = started.cardDataMap;
    drawState();
    shuffle();
}

void CardGame::onOpened(const GCOpenSecretCardRsp& opened) {
    // The index picks a card in _cards without a further check, so it must lie between 1 and their
    // number.
    if (!_isKnown || !isForThis(opened) || opened.cardIndex < 1 || opened.cardIndex > int(_cards.size())) return;
    _told.cardDataMap[opened.cardIndex] = opened.cardId;
    onWon(opened);
    // During a shuffle only _told is changed; land() then draws the card and turns it over with
    // the others.
    if (!_show->isPlaying()) {
        for (int place = 1; place <= int(_cards.size()); ++place)
            if (place == opened.cardIndex || !at(place).isUp) drawCard(place);
        if (!at(opened.cardIndex).isUp && cardAt(opened.cardIndex)) flip(opened.cardIndex, true);
    }
    drawState();
}

} // namespace zk
