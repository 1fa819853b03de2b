/*
 * Greets the player once with a window that leads to the lucky cards. invite() puts the module in
 * the queue of waiting windows if the activity and the function are both open. The same test is
 * handed over with the module's registration, since things may have changed between queueing and
 * opening.
 */
#include "core/InGame.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/manager/ByItself.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/OpenActivityManager.h"
#include "state/player/FuncManager.h"
#include "state/player/Once.h"

namespace zk {
namespace {

constexpr Size Frame{560, 340};
constexpr int Activity = 910001, Function = 527;

bool arePlayed() {
    return the<OpenActivityManager>().isOpenPage(Activity) && the<FuncManager>().getFuncState(Function);
}

// Once, when he first comes while they are played.
void invite() {
    // The order matters: while the cards are closed isFirstTime() is not asked at all, so such a
    // visit cannot count as the first.
    if (arePlayed() && isFirstTime("LuckyCardEnter")) the<UIManager>().pushWaitingOpenModule("LuckyCardEnter");
}
ZK_IN_GAME(22, invite)

} // namespace

// Invites him to the lucky cards.
class LuckyCardEnterModule : public UIModule {
protected:
    void build() override {
        // The empty handler gives the frame a touch target of its own that does nothing.
        _root->add<Sprite9>("image/xingyunkapai_di1.png", Frame)->onTouch({this, [](const TouchEvent&) {}});
        _root->add<Sprite>("word/xingyunkapai_zi_xingyunkapai.png")->scale(1.3f)->pos(0, 132);
        constexpr std::string_view Cards[] = {"image/xingyunkapai_kapai2.png", "image/xingyunkapai_kapai1.png",
                                              "image/xingyunkapai_kapai2.png"};
        for (int i = 0; i < 3; ++i) {
            // Runs over -1, 0 and 1, which fans the cards out: rotations of -12, 0 and 12 at x
            // -108, 0 and 108.
            float side = float(i - 1);
            auto* card = _root->add<Sprite>(Cards[i])->rotation(side * 12)->pos(side * 108, i == 1 ? 22 : 12);
            if (i != 1) continue;
            // The middle card is added before the right one and needs the higher z to lie over
            // both neighbours.
            card->z(1)->scale(1.1f);
            card->add<Sprite>("word/xingyunkapai_bei.png")->pos(card->width() / 2, card->height() / 2);
        }
        _root->add<Button>("#common2plist/cm_but_xiaoguanbi_normal.png")
            ->pos(Frame.width / 2 - 26, Frame.height / 2 - 26)
            ->onTap({this, [this] { onClose(); }});
        auto* enter = _root->add<Button>(UIUtil::LARGE_YELLOW, "点击这里马上让元宝翻倍>>")->size(360, 62);
        // The cards are opened first, so that closing the module whose handler is running is the
        // last thing done here.
        enter->pos(0, -122)->onTap({this, [this] {
                                        the<ModuleManager>().open("LuckyCard");
                                        closeSelf();
                                    }});
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &LuckyCardEnterModule::onClose});
    }
};
ZK_MODULE(LuckyCardEnterModule)
ZK_COMES_AS(Greeting, [](const Data&) { return arePlayed(); })

} // namespace zk
