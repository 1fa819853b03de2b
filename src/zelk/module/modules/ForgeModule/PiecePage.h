#pragma once
#include "module/BasePage.h"
#include "protocol/Bag.h"
#include "protocol/Player.h"

namespace zk {

class BagPanel;
class Button;
class ItemData;
class Repeater;
struct ForgeItemEvent;

// A page of the forge that works on one piece: a board with what is made of it, and at the right the pieces to choose
// from. While it is hidden it hears nothing.
class PiecePage : public BasePage {
public:
    static constexpr Size Board{726, 560};

    void load(const Data& loadData = {}) override;
    void unload() override;
    void dispose() override;
    void showPage() override;
    void hidePage() override;
    void onChosen(const Data& asked) override; // a ForgeData may name the piece to begin with

protected:
    PiecePage(Node* container, int forgeType, std::string_view ground);
    void registerAll(bool isRegister) override;
    virtual ItemData* usualPiece() = 0; // where none is asked for
    virtual void update() = 0;          // all that is shown of the piece, which there may not be

    ItemData* piece() const;
    void choose(const ItemData* piece);
    void refreshPiece(); // it has changed, or somebody else's place has been taken
    void refreshList();

    Node *_board, *_side; // from their middles; the latter is the room below the list, 300 x 96 and 50 below that
    int _bagType = 0, _pos = 0;
    Ref<Repeater> _repeater; // where it can work by itself; that ends with the page

private:
    void onGCDressEquipRsp(const GCDressEquipRsp& dressed);
    void onPiece(const ForgeItemEvent& chosen);
    void onGCError(const GCError& refusal);

    int _forgeType;
    Ref<BagPanel> _list;
};

// Does a step again and again, each half a second after the answer to the last one, until it can't or is stopped.
class Repeater : public Disposable {
public:
    Repeater(std::string_view timer, Button* button, std::string_view start, std::string_view stop,
             std::function<bool()> step);
    void toggle();
    void stop();
    void answered();
    void dispose() override;

private:
    void run();

    std::string _timer, _start, _stop;
    Ref<Button> _button;
    std::function<bool()> _step;
    bool _on = false;
};

} // namespace zk
