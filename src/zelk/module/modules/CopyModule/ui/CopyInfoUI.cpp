#include "module/modules/CopyModule/ui/CopyInfoUI.h"

#include "engine/Action.h"

namespace zk {

namespace {
constexpr float Width = 260, FoldTime = .2f;
}

void CopyInfoUI::create(Node* container) {
    container->addChild(_root.get());
    initUI();
}

void CopyInfoUI::dispose() {
    if (isDisposed()) return;
    Processable::dispose();
    _root->remove();
}

void CopyInfoUI::expand(bool isExpand) { _root->run(moveXTo(FoldTime, isExpand ? 0 : -Width)); }

} // namespace zk
