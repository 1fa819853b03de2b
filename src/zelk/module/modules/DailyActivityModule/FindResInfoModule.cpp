/*
 * Shows a rich text at the position, size, font and opacity given in the load data, over a shield
 * that closes it.
 */
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/DailyActivity.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/util/Palette.h"

namespace zk {

// A text in a small window.
class FindResInfoModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const auto& asked = loadData.as<FindResInfoData>();
        constexpr float Margin = 12;
        Size size{float(asked.size.width), float(asked.size.height)};
        NodeUtil::newShield(_root.get(), {this, &FindResInfoModule::closeSelf}, float(asked.opacity));
        auto* window = _root->add<Sprite9>("#common2plist/tips_di.png", size)->pos(asked.pos.x, asked.pos.y);
        // The empty handler lets the window take touches itself, so that a tap on the text isn't
        // one on the shield.
        window->onTouch({this, [](const TouchEvent&) {}});
        // Anchored by its top left corner, the text grows downwards.
        window->add<RichText>(asked.content, float(asked.font), Palette::COLOR_NEW_12)
            ->wrap(size.width - 2 * Margin)
            ->anchor(0, 1)
            ->pos(Margin, size.height - Margin);
    }
};
ZK_MODULE(FindResInfoModule)

} // namespace zk
