#pragma once
#include "core/Processable.h"
#include "engine/Node.h"
#include "protocol/Copy.h"

#include <optional>

namespace zk {

class Label;
class RichText;
class Sprite9;
struct CopyConfig;
struct WorldConfig;

// Base of the panels at the left side of the main screen: the tasks and the team of the open world, and what goes on in
// a copy. Whoever shows one creates it in a node whose origin is the left edge of the screen, loads it once, and from
// then on only hides and shows it until it is disposed. A panel draws downward from its root and registers itself with
// ZK_CLASS, so that a copy's title can name it:
//
//     ZK_CLASS(WaveCopyInfoUI)
//     void WaveCopyInfoUI::initUI() { addGround(80), _wave = addLine(24), _monsters = addLine(56); }
//     void WaveCopyInfoUI::updateUI(const GCGetCopyInfoRsp& state, const CopyConfig*, const WorldConfig*) {
//         _wave->set(L("wavecopy_dangqianhuihe", state.wave));
//     }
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

    // A part that folds while the rest of the root stays on the screen. What the next ones make goes into it.
    Node* addFolding() { return _folding = _root->add<Node>(); }

    // What most panels are made of: a ground as wide as the bar, a heading in its middle, and lines at its left edge,
    // whose middles lie so far below the panel's top.
    static constexpr float PanelWidth = 260, LineX = 12;
    Sprite9* addGround(float height, float top = 0);
    Label* addHeading(float below, std::string_view text);
    RichText* addLine(float below, std::string_view text = "", float fontSize = 18);

    Ref<Node> _root = new Node;

private:
    Node* _folding = _root.get();
};

} // namespace zk
