#pragma once
#include "engine/Node.h"

namespace zk {

class Button;
class ProgressBar;
class Label;

// The wardrobe's level: how much it raises what the skins give, now and on the next one, and how far that is.
class SkinLevelBlock : public NodeOf<SkinLevelBlock> {
public:
    SkinLevelBlock();
    void update();
    void onUpgrade(Callback<void()> handler);

private:
    Node* _words;
    ProgressBar* _bar;
    Label* _exp;
    Node *_now, *_next;
    Button* _upgrade;
};

} // namespace zk
