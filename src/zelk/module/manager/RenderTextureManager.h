#pragma once
#include "core/Processable.h"
#include "engine/Clip.h"

#include <deque>

namespace zk {

// Draws what is slow to draw, such as long lines of text, into pictures that are then shown many times. One is drawn a
// frame, in order, and kept under its key.
class RenderTextureManager : public Disposable {
public:
    using MakeContent = Callback<Ref<Node>()>; // its origin is the picture's lower left corner
    using OnDone = Callback<void(const std::string& key, const Ref<Picture>& picture)>;

    void dispose() override;
    // A key that is kept or waits already is not drawn again; each call is told all the same, on a later frame.
    void addToRender(std::string_view key, Size size, MakeContent makeContent, OnDone onDone);
    Ref<Picture> getTexture(std::string_view key) const; // nothing for an unknown key
    void removeTexture(std::string_view key);            // a sprite that shows it keeps it

private:
    struct Order {
        std::string key;
        Size size;
        MakeContent makeContent;
        OnDone onDone;
    };
    void next();
    void finish();

    std::map<std::string, Ref<Picture>, std::less<>> _pictures;
    std::deque<Order> _orders;
    Ref<RenderNode> _render; // paints the first order in the present frame
};

} // namespace zk
