#pragma once
#include "engine/Node.h"

#include <vector>

namespace zk {

class Window;

// A small window of ways to get something. A tap follows the link, and then calls as its close button does:
//
//     _source = _root->add<LinkGotoPanel>(goods.source, Callback<void()>{this, &X::closeSelf})->pos(360, 0);
class LinkGotoPanel : public NodeOf<LinkGotoPanel> {
public:
    static constexpr Size SIZE{300, 420}; // around its place

    LinkGotoPanel(const std::vector<int>& source, Callback<void()> closeFunc);
    Window* getWindow() const { return _window; }

private:
    Window* _window;
};

} // namespace zk
