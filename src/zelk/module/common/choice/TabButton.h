#pragma once
#include "engine/Button.h"

#include <string>

namespace zk {

// Pictures of a tab's icon and name, plain and chosen. A missing chosen one is the plain one, and the name may also be
// a text or its key.
struct BgTab {
    std::string iconNormal{}, iconPressed{}, wordNormal{}, wordPressed{};
};

// One tab of the column beside a large window.
class TabButton : public NodeOf<TabButton, Button> {
public:
    static constexpr Size Row{113, 101}; // what it takes of its column

    explicit TabButton(BgTab tab);

    using Button::onTap;
    TabButton* choose(bool to);
    bool isChosen() const { return _chosen; }
    TabButton* red(bool state, bool pulses = false); // its red dot

private:
    void show(Ref<Sprite>& part, const std::string& picture, float y, Size most);

    BgTab _tab;
    Ref<Sprite> _icon, _word, _wordBack; // a dark strip behind the word of the chosen one
    bool _chosen = false;
};

} // namespace zk
