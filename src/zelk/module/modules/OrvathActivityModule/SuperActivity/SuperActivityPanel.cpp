/*
 * Shows the turtle as a looping movie with a countdown and a button that sends the hero to it. The
 * server's answer feeds the countdown in draw, and its state is read only when the button is
 * tapped. goThere then closes the activity window, ends hanging up and starts the walk, in that
 * order.
 */
#include "core/EventManager.h"
#include "core/Language.h"
#include "engine/Sprite.h"
#include "events/Activity.h"
#include "events/World.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/OrvathActivityModule/CelebrationPage.h"
#include "protocol/ObjDef.h"
#include "state/activity/OrvathActivityManager.h"
#include "state/world/HangupManager.h"
#include "state/world/TaskFindWayManager.h"

namespace zk {

// The golden turtle that comes out in the world. Once it has, the hero can be sent there to strike it.
class SuperActivityPanel : public CelebrationPage {
public:
    explicit SuperActivityPanel(Node* container) : CelebrationPage(container, "word/orvathshengdian_chaojijingui.png") {
        constexpr std::uint32_t Turtle = 0x70130000;
        _root->add<Sprite>("image/benyuan_guangxiaodi.png")->scale(1.5f)->pos(0, -16);
        _turtle = ZelkUtil::playMovie({.movieName = Turtle,
                                       .parent = _root.get(),
                                       .y = -112,
                                       .action = ObjAction::STAND,
                                       .direction = ObjDirection::SOUTH_EAST,
                                       .loopTime = -1,
                                       .scaleX = .84f,
                                       .scaleY = .84f});
        addButton(L("orvath_woyaoyuanbao"), {this, &SuperActivityPanel::goThere});
    }
    void dispose() override {
        // The member is emptied before the movie is disposed of, so a second call finds nothing to
        // dispose of. The temporary reference keeps the movie alive until its own dispose has
        // returned.
        if (_turtle) std::exchange(_turtle, nullptr)->dispose();
        CelebrationPage::dispose();
    }

protected:
    void registerAll(bool isRegister) override {
        CelebrationPage::registerAll(isRegister);
        drawOn<GCTortoiseDataRsp>(isRegister);
    }
    bool ask() override { return request(CGTortoiseDataReq{activityId()}), true; }
    void draw() override {
        if (const auto* told = the<OrvathActivityManager>().data<GCTortoiseDataRsp>()) countTo(told->closeTime);
    }

private:
    void goThere() {
        const auto* told = the<OrvathActivityManager>().data<GCTortoiseDataRsp>();
        if (!told) return;
        if (told->tortoiseState != 1) return the<TipsWordManager>().showWord("金龟未刷新！");
        // Taken as a copy before the window is closed. After the close event only this copy and
        // the managers are used, nothing of the page itself, so the rest does not depend on the
        // page still being there.
        CelebrationConfig::Tortoise place = game().tortoiseOther;
        if (!place.sceneId) return;
        the<EventManager>().dispatchEvent(EventName::ORVATH_CLOSE_MODULE_EVENT, FunctionEvent{funcId()});
        // Switched off before the search for the way begins, so that the walk starts with hanging
        // up already ended.
        the<HangupManager>().setHangup(false);
        the<TaskFindWayManager>().find({place.sceneId, place.pos, {.autoAttack = true}});
    }

    Ref<MoviePlayer> _turtle;
};
ZK_PAGE(SuperActivityPanel)

} // namespace zk
