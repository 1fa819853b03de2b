#pragma once
#include "core/Processable.h"
#include "engine/Node.h"
#include "protocol/Copy.h"

#include <optional>

namespace zk {

struct CopyConfig;
struct WorldConfig;

// Base of the panels at the left side of the main screen: the tasks and the team of the open world, and what goes on in
// a copy. Whoever shows one creates it in a node whose origin is the left edge of the screen, loads it once, and from
// then on only hides and shows it until it is disposed. A panel draws downward from its root and registers itself with
// ZK_CLASS, so that a copy's title can name it.
class CopyInfoUI : public Processable {
public:
    void create(Node* container);
    void dispose() override;
    Node* getContainer() const { return _root.get(); } // where its pages go

    void show() { _root->visible(true); }
    void hide() { _root->visible(false); } // it still hears all that happens
    bool isHide() const { return !_root->visible(); }
    virtual void expand(bool isExpand); // unfolds, or folds out of the screen

    virtual void updateUI(const GCGetCopyInfoRsp&, const CopyConfig*, const WorldConfig*) {
    } // the copy's state has come
    virtual void onSecondUpdate(std::int64_t /*now*/, std::optional<int> /*seconds left of the copy*/) {}

protected:
    virtual void initUI() {} // builds its nodes, before it is loaded

    Ref<Node> _root = new Node;
};

} // namespace zk
