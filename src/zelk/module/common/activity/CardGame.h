#pragma once
#include "module/common/activity/ActivityPage.h"
#include "protocol/LuckyCard.h"
#include "protocol/Player.h"
#include "tables/Celebration.h"

namespace zk {

class Button;
class DrawShow;
class PriceLabel;

struct CardGameLook {
    int columns = 3, rows = 3;
    Point middle{}; // of the cards
    Size step{}, card{};
    std::string_view back{}, front{};
    std::string_view question{}, noShowTip{}; // that is asked before a card is turned over
    std::string_view priceTitle{};            // above the price
    std::string_view rules{};                 // text key
    float listWidth = 0;                      // of the window with all prizes
};

// A game of cards. Its prizes are seen before it begins; then they are shuffled face down, and each card that is turned
// over costs gold. The server knows what lies where. A subclass adds what stands around the cards, and what its cards
// are that bring no item.
class CardGame : public ActivityPage {
public:
    void hidePage() override;

protected:
    CardGame(Node* container, const CardGameLook& look);
    void registerAll(bool isRegister) override;
    bool ask() override;
    void draw() override;
    void onUnload() override;

    virtual const SecretCardConfig* game() const = 0; // nothing before it is known
    virtual void drawState() = 0;                     // buttons and numbers
    // A card that multiplies shows itself; false for any other.
    virtual bool showTimes(Node* on, int card, bool inList) = 0;
    virtual bool isWon(int card) const;
    virtual bool isForThis(const GCOpenSecretCardRsp&) const { return true; }
    virtual void onWon(const GCOpenSecretCardRsp&) {} // before the card is seen

    bool isKnown() const { return _isKnown; }
    bool isStarted() const { return _told.state == 1; }
    int openCount() const;
    bool isMoving() const; // and tells him to wait
    void start();
    void showPrizes(); // of this game, in a window
    void showRules();
    GCSecretCardDataRsp _told;

private:
    struct Card {
        Node* place; // its middle
        Button* button;
        Node *prize, *cost;
        PriceLabel* price;
        bool isUp = false;
    };
    void addCard(int place);
    Card& at(int place) { return _cards[std::size_t(place) - 1]; }
    Point home(int place) const;
    int cardAt(int place) const; // 0 for one that is face down
    std::int64_t price() const;
    void face(int place, bool up);
    void drawCard(int place);
    void flip(int place, bool isPrize);
    void fillCard(Node* on, int card, bool inList);

    void shuffle();
    void gather(float time);
    void land();

    void askToOpen(int place);
    void closePrizes();

    void onData(const GCSecretCardDataRsp& told);
    void onRefreshed(const GCRefreshSecretCardRsp& dealt);
    void onReset(const GCResetSecretCardRsp& dealt);
    void onStarted(const GCStartSecretCardRsp& started);
    void onOpened(const GCOpenSecretCardRsp& opened);

    CardGameLook _look;
    std::vector<Card> _cards;
    DrawShow* _show;
    Ref<Node> _list;
    bool _isKnown = false;
};

} // namespace zk
