/*
 * Opens a window with four banquet cards in two rows of two, pictures and titles coming from
 * BanquetLook; closing the window closes the module.
 */
#include "engine/Sprite.h"
#include "module/common/banquet/BanquetMain.h"
#include "module/common/window/Window.h"

namespace zk {

// An older window of the banquets, which only shows their grades.
class CompotationMainModule : public UIModule {
protected:
    void build() override {
        auto* window = _root->add<Window>(Size{788, 540}, BanquetTitle, WindowType::SecondLevel);
        window->onClose({this, &CompotationMainModule::closeSelf});
        for (int grade = 1; grade <= 4; ++grade) {
            // Odd grades go left and even ones right, so grade 3 lands at -182, -136.
            auto* card = window->add<Node>()->pos(grade % 2 ? -182.f : 182.f, grade <= 2 ? 96.f : -136.f);
            card->add<Sprite>(BanquetLook::of(grade).card)->size(355, 225);
            card->add<Sprite>(BanquetLook::of(grade).title)->pos(0, 84);
        }
    }
};
ZK_MODULE(CompotationMainModule)

} // namespace zk
