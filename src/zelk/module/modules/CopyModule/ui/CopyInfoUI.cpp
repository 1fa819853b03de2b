/*
 * Holds what the side panels share: attaching and removing the root, folding, and helpers that
 * place a ground, headings and lines. The helpers build into _folding, which is the root itself
 * until addFolding() sets a part of its own.
 */
#include "module/modules/CopyModule/ui/CopyInfoUI.h"

#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/util/Palette.h"

namespace zk {

namespace {
constexpr float FoldTime = .2f;
constexpr Color Edge{20, 30, 38, 255};
} // namespace

void CopyInfoUI::create(Node* container) {
    container->addChild(_root.get());
    initUI();
}

void CopyInfoUI::dispose() {
    // A second call must not remove the root again.
    if (isDisposed()) return;
    Processable::dispose();
    _root->remove();
}

// Without a folding part of its own, the whole panel slides out by its width.
void CopyInfoUI::expand(bool isExpand) { _folding->run(moveXTo(FoldTime, isExpand ? 0 : -PanelWidth)); }

// Heights are given downward from the panel's top, so they are negated for the engine: a top of 40
// becomes y -40.
Sprite9* CopyInfoUI::addGround(float height, float top) {
    return _folding->add<Sprite9>("#main2plist/zhujiemian_renwubiaotidi.png", Size{PanelWidth, height})
        ->anchor(0, 1)
        ->pos(0, -top);
}

Label* CopyInfoUI::addHeading(float below, std::string_view text) {
    return _folding->add<Label>(text, 18.f, Palette::COLOR_Q_9)->outline(Edge)->pos(PanelWidth / 2, -below);
}

RichText* CopyInfoUI::addLine(float below, std::string_view text, float fontSize) {
    return _folding->add<RichText>(text, fontSize, Palette::COLOR_NEW_12)
        ->outline(Edge)
        ->anchor(0, .5f)
        ->pos(LineX, -below);
}

} // namespace zk
