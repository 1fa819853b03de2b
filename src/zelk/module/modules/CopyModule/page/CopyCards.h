#pragma once
#include "module/BasePage.h"
#include "module/modules/CopyModule/page/HallPages.h"

namespace zk {

class ListRow;
class ListView;

// What a card tells of its copy.
struct CopyCard {
    std::string picture{}, title{};
    bool isGrey = false;                             // the picture
    std::vector<Reward> first{}, rewards{}, drops{}; // of the latter two the first ones are shown
    std::string line{};                              // rich text above the button, or in its place
    std::string button{};                            // a picture of its word, or a text; empty for none
    bool isLocked = false;                           // the button is grey and does nothing
    bool isDouble = false, comesBack = false;        // marks: it pays twice; there are new entries tomorrow
};

// Copies for one player on cards in a row. A tap on a card is one on its button.
class CopyCards : public BasePage {
public:
    using BasePage::BasePage;

protected:
    virtual int count() const = 0;
    virtual CopyCard card(int place) const = 0; // from 1
    virtual void enter(int place) = 0;

    void addCards(float height, float y); // of the middle of the cards
    void showCards(bool anew = false);    // anew from where he can go on
    bool isShown() const { return _root->isRunning(); }
    void start(int copyId); // and closes the hall, unless the player is in there already

private:
    void fill(ListRow& row);
    void turn(int way);
    void showArrows(); // where there are more cards

    ListView* _cards = nullptr;
    Node* _arrows[2] = {};
};

} // namespace zk
