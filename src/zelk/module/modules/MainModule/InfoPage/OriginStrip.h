#pragma once
#include "engine/Node.h"

namespace zk {

class Label;
class ProgressBar;
class RichText;
class Sprite;

// The chapter of the origins that the player is at: its icon, its name and how far it is. When it has come further, an
// effect plays, the bar grows and the number counts up.
class OriginStrip : public NodeOf<OriginStrip> {
public:
    static constexpr float Width = 257, Height = 52;
    explicit OriginStrip(Node* effects); // where the effect plays
    void refresh();
    static void openOrigin(); // the screen of that chapter

private:
    void playEffect();
    void showBar();
    void countOn();

    Ref<Node> _effects;
    Ref<Sprite> _icon;
    Ref<RichText> _title;
    Ref<ProgressBar> _bar;
    Ref<Label> _percent;
    int _target = -1, _shown = 0;
};

} // namespace zk
