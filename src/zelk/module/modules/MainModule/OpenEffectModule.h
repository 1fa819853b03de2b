#pragma once
#include "engine/Movie.h"
#include "loaddata/Main.h"
#include "module/UIModule.h"

namespace zk {

class Label;

// Shows what the player has just gained, large and alone: a mount, wings, a suit. It also shows a card about a function
// to come, a red packet that a tap opens, and a portal that a tap goes through.
class OpenEffectModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void onClose();

    // Something gained.
    void showEffect();
    void addTitle(Node* panel);
    void addButton(Node* panel);
    void onFirstFrame();
    void addThing();
    void addMagicWeapon(Point at);
    void addWords();
    void showNextWord();
    void countDown();

    void showEffect2(); // the card

    void showHongBao();
    void showHongBaoClick();

    void openPortal();
    void lockWorld(bool to);
    void openPortalClick();

    OpenEffectData _data; // with what is usual for its kind
    Ref<Node> _panel, _block, _upper, _lower;
    Label* _hint = nullptr;
    std::vector<Ref<MoviePlayer>> _players;
    int _word = 0; // words that have appeared
    bool _isLocking = false, _isOpening = false;
};

} // namespace zk
