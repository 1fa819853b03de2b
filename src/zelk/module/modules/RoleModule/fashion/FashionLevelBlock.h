#pragma once
#include "engine/Node.h"
#include "protocol/Fashion.h"

namespace zk {

class Button;
class HelpInfoPage;
class Label;
class ProgressBar;

// The level that all clothes, or all weapons, share: how much of its essence the player holds, where that comes from,
// and the way to the next one.
class FashionLevelBlock : public NodeOf<FashionLevelBlock> {
public:
    FashionLevelBlock();
    void show(FashionType type);
    void closeHelp();

private:
    void upgrade();
    void resolve();
    void openHelp();
    bool isTop() const;

    FashionType _type = FashionType::Clothes;
    Label *_level, *_count;
    ProgressBar* _bar;
    Button *_resolve, *_upgrade;
    Ref<HelpInfoPage> _help;
};

} // namespace zk
