#pragma once
#include "engine/Node.h"
#include "module/common/GameUtilNodes.h"

#include <deque>
#include <vector>

namespace zk {

class Button;
class Label;
class Sprite;
struct OriginConfig;

// One origin among the others, with how far the player is with it.
class OriginCell : public NodeOf<OriginCell> {
public:
    OriginCell();
    void show(const OriginConfig& origin);
    void clear();
    int position = 0; // in its chapter
    int slot = 0;     // of the screen, 1 to 7

protected:
    void exiting() override { clear(); }

private:
    Node* _holder;
    Label* _name;
    Sprite* _state;
    GameUtil::ModelPlayers _players;
};

// The origins of a chapter side by side. The one in the middle is selected, which "Origin_updateSkinInfo" tells.
class OriginScrollPanel : public NodeOf<OriginScrollPanel> {
public:
    OriginScrollPanel();
    void load(int chapter, int originId = 0); // and goes to that origin, or to the one that the player is at

private:
    void goTo(int position);
    void calculateMovePosition(); // one step on, if any is left
    void moveAll(int by);
    void onMoved();
    void addCell(int position, int slot, bool atFront = false);
    void setMoving(bool to);
    static Point slotPlace(int slot);

    std::vector<OriginConfig*> _list;
    std::deque<Ref<OriginCell>> _cells; // in order of their slots
    std::vector<Ref<OriginCell>> _spare;
    Node* _place;
    Button *_left, *_right;
    int _current = 1, _target = 1;
    bool _isMoving = false;
};

} // namespace zk
