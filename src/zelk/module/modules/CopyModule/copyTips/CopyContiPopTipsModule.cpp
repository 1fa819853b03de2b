/*
 * Slides a small card with a title and a button in from the right, and runs a callback that came
 * with the load data when the button is tapped. doLoad builds the card and then calls show; the
 * update event calls show too, so an open card is refilled and slides in again. show keeps the
 * callback in _go until the tap. Entering a world closes the card if the player has a copy by
 * then.
 */
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Copy.h"
#include "events/World.h"
#include "loaddata/CopyHall.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/window/SideNotice.h"
#include "module/manager/ByItself.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

constexpr Size Card{414, 116};
constexpr float SlideTime = .3f;

} // namespace

// Slides in from the right: there is a copy that the player could go on with.
class CopyContiPopTipsModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        addEvent(EventName::COPYCONTIPOP_UPDATE, &CopyContiPopTipsModule::show, isRegister);
        addEvent(EventName::WORLD_ENTER_END, &CopyContiPopTipsModule::onEntered, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _card = _root->add<Node>();
        _card->add<SideNotice>();
        auto* window = _card->add<Window>(Card, "", WindowType::SpecialLevel);
        window->onClose({this, [this] { closeSelf(); }});
        auto* ribbon = window->add<Sprite>("image/zhujiemian_wenxintishi_yeqian.png")->anchor(0, 1);
        ribbon->pos(-Card.width / 2 + 10, Card.height / 2 - 10);
        _title = ribbon->add<Label>("", 18, Color{249, 255, 95, 255});
        _title->outline({97, 5, 0, 255}, 2)->anchor(.5f, .5f)->pos(ribbon->width() / 2, ribbon->height() / 2);
        window->add<Label>("您有新的副本可以挑战了", 20, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(-192, -14);
        window->add<Button>(UIUtil::YELLOW, "前往挑战", 20.f)
            ->size(130, 48)
            ->pos(126, -18)
            ->onTap({this, [this](Button*) {
                         // The local copy lets the callback run after closeSelf without reading
                         // _go from a module that has been closed.
                         Callback<void()> go = _go;
                         closeSelf();
                         go();
                     }});
        show(loadData.as<CopyContiPopTipsData>());
    }
    void doUnLoad(const Data& loadData) override {
        _card = nullptr;
        _title = nullptr;
        UIModule::doUnLoad(loadData);
    }

private:
    void onEntered() {
        if (the<RoleManager>().getCopyId()) closeSelf(); // he has one to go through
    }
    void show(const CopyContiPopTipsData& data) {
        _go = data.func;
        _title->text(data.titleStr.empty() ? "title" : data.titleStr);
        Point to = SideNotice::place(Card);
        // moveBy is relative, so a slide still running is stopped and the card goes back to its
        // start. Otherwise a second update would add the offset to wherever the card stood.
        _card->stopActions();
        // Half the scene plus half the card, counted from the middle, puts the card just outside:
        // a scene 1136 wide gives (1136 + 414) / 2 = 775.
        float from = (the<Scene>().size().width + Card.width) / 2;
        _card->pos(from, to.y)->pin(1, .5f);
        _card->run(moveBy(SlideTime, {to.x - from, 0})->ease("sineOut"));
    }

    Ref<Node> _card;
    Ref<Label> _title;
    Callback<void()> _go;
};
ZK_MODULE(CopyContiPopTipsModule)
ZK_COMES_AS(Card)

} // namespace zk
