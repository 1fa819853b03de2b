/*
 * Presents the skill of an origin just won, and then closes or first flies the origin's picture to
 * a place on the screen. doLoad takes a lock named after the origin, stops the hero and builds the
 * panel. The button, a touch and the timer all lead to onContinue, which acts once per showing. A
 * flight ends in finish, which shows the button, sends its events and closes. doUnLoad gives the
 * lock back through leave before it clears the data that the lock's name is made from.
 */
#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Combat.h"
#include "events/Main.h"
#include "events/Task.h"
#include "loaddata/Origin.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/GameUtilNodes.h"
#include "module/manager/ByItself.h"
#include "module/modules/OriginModule/panel/Chapters.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/growth/OriginManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/world/LockManager.h"
#include "state/world/SkillManager.h"
#include "state/world/WorldManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr int RageOrigin = 10002;                  // which has no button among the slots
constexpr Point Home{0, 150}, RagePlace{230, 220}; // the latter from the lower right corner
constexpr Size Panel{500, 120};
constexpr float PanelY = -22; // above the strip that tells of more power
constexpr float FlyTime = .5f;
constexpr double GoesOnAfter = 5;
constexpr std::string_view Timer = "main_skill_open_delay_schedule";

} // namespace

// An origin is won. Its skill shows, and then flies to the button of the skill pad that comes with it.
class OriginGetModule : public UIModule {
public:
    void dispose() override {
        _players.dispose();
        UIModule::dispose();
    }

protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _data = loadData.as<OriginGetData>();
        // If the same object is loaded a second time, flags left at true would make onContinue and
        // leave return at once: the panel would ignore the button, and the lock would stay.
        _isGoingOn = _isClosing = false;
        the<LockManager>().lock(lockName()); // whom he is on his way to would speak behind it
        if (Hero* hero = the<WorldManager>().getHero()) hero->stop();
        const OriginConfig* origin = the<OriginManager>().getOriginCfgById(_data.originId);
        const SkillConfig* skill = origin ? originSkill(*origin) : nullptr;
        buildInfo(origin, skill);
        the<UIManager>().addUIShowEffect(_root.get(), {this, [this](const TouchEvent&) { onContinue(); }});
        // A flight is asked for but no skill is found, so the module closes right away. The return
        // also keeps the timer from being added for a panel that is closing.
        if (_data.needFly && !skill) return giveUp();
        the<SchedulerCaller>().addCaller(Timer, {this, &OriginGetModule::onContinue}, 1, GoesOnAfter);
    }
    void doUnLoad(const Data& loadData) override {
        // This has to come before _data is emptied, because leave reads originId for the lock's
        // name and for the test against RageOrigin.
        leave();
        the<SchedulerCaller>().removeCaller(Timer);
        _players.dispose();
        _players = {};
        _data = {};
        UIModule::doUnLoad(loadData);
    }

private:
    // Lock and unlock must build the same name, so _data.originId may not change between them.
    // Origin 10002 gives "originLock:10002".
    std::string lockName() const { return "originLock:" + std::to_string(_data.originId); }

    // What goes into _info vanishes when the flight begins; _flying is a child of _root instead,
    // so it stays visible and can travel alone. Without an origin there is no model and no name
    // plate, and without a skill the frame stays empty.
    void buildInfo(const OriginConfig* origin, const SkillConfig* skill) {
        _info = _root->add<Node>();
        _info->add<Sprite>("image/qichong_dizuo.png")->scale(.75f)->pos(Home.x, Home.y - 56);
        _flying = _root->add<Sprite>("image/benyuan_texiaodi.png")->pos(Home);
        if (origin) {
            _players = GameUtil::createSpineOrMovie(_flying.get(), {.spineName = origin->spineId, .x = 50, .y = 20});
            auto* plate =
                _info->add<Sprite9>("image/benyuan_mingchengdi.png", Size{42, 170})->pos(Home.x + 150, Home.y);
            plate->add<Label>(origin->name, 18, Color::rgb(0xfafa00))->upright()->pos(21, 85);
        }
        _info->add<Sprite9>("image/benyuan_huodebenyuandi.png", Panel)->pos(0, PanelY);
        _info->add<Sprite>("#main2plist/cm_but_jinengb_normal.png")->size(84, 84)->pos(-192, PanelY);
        if (skill) {
            _info->add<Sprite>(the<SkillManager>().getSkillIconBySkillId(skill->skillId))
                ->size(68, 68)
                ->pos(-192, PanelY);
            _info->add<Label>(L("origin_get_activeSkill") + skill->name, 20, COLOR_Q_9)
                ->anchor(0, .5f)
                ->pos(-134, PanelY + 34);
            _info->add<Label>(L("origin_get_skillContent"), 18, COLOR_NEW_12)->anchor(0, 1)->pos(-134, PanelY + 14);
            // The words are those of level 1, whatever level the skill has.
            _info->add<RichText>(originSkillWords(skill->skillId, 1, "ffae20"), 18)
                ->wrap(270)
                ->anchor(0, 1)
                ->pos(-40, PanelY + 14);
        }
        _info->add<Button>(UIUtil::YELLOW_FLOWER, "确定")->size(170, 58)->pos(0, -188)->onTap({this, [this] {
                                                                                                   onContinue();
                                                                                               }});
    }

    // The button, a touch beside it or the time, whichever comes first.
    void onContinue() {
        // The old value comes back from exchange, so a second touch, or the timer after a touch,
        // can't start another flight or close twice.
        if (std::exchange(_isGoingOn, true)) return;
        // RageOrigin flies even when needFly is false. The others close here, and their timer is
        // removed in doUnLoad.
        if (!_data.needFly && _data.originId != RageOrigin) return onClose();
        the<SchedulerCaller>().removeCaller(Timer);
        _info->visible(false);
        _flying->run(sequence({moveTo(FlyTime, target())->ease("sineOut"), call({this, &OriginGetModule::finish})}));
    }
    // A button's position counts in its parent's coordinates, so it goes by way of the screen into
    // those of _root. With no button in the tree, RageOrigin gets a fixed place: on a screen 1280
    // wide that is x 1280 - 230 = 1050, y 220. Any other origin flies to the zero point of _root.
    Point target() const {
        if (_data.btn && _data.btn->parent()) return _root->fromScreen(_data.btn->parent()->toScreen(_data.btn->pos()));
        if (_data.originId != RageOrigin) return {};
        return _root->fromScreen({the<Scene>().size().width - RagePlace.x, RagePlace.y});
    }
    void finish() {
        // The cast gives null both for no node and for a node that isn't a Button, and then
        // nothing is switched on.
        if (auto* button = dynamic_cast<Button*>(_data.btn.get())) button->enabled(true)->visible(true);
        if (_data.originId != RageOrigin) {
            // The state is set before the events go out, so that whoever listens already finds the
            // function open.
            the<FuncManager>().setFuncState(_data.iconIndex, true);
            the<EventManager>().dispatchEvent(EventName::UPDATE_MAIN_PANEL_SKILL_STATUS);
            the<EventManager>().dispatchEvent(EventName::OPEN_MAIN_ICON_DONE, _data.iconIndex);
        }
        // Closing comes last, since doUnLoad empties _data and the lines above still read it.
        onClose();
    }
    void giveUp() {
        // Copied first, because closing may empty _data before the event is sent.
        int icon = _data.iconIndex;
        onClose();
        the<EventManager>().dispatchEvent(EventName::OPEN_MAIN_ICON_DONE, icon);
    }

    // However it closes, the hero is free again.
    void leave() {
        if (std::exchange(_isClosing, true)) return;
        the<LockManager>().unlock(lockName());
        // The two events belong to RageOrigin alone, and go out after the unlock so that listeners
        // don't meet this lock.
        if (_data.originId != RageOrigin) return;
        the<EventManager>().dispatchEvent(EventName::GUIDE_SELECT_MAIN_TASK_EVENT, 1);
        the<EventManager>().dispatchEvent(EventName::SHOW_ANGRY_BTN);
    }

    OriginGetData _data;
    Ref<Node> _info;
    Ref<Sprite> _flying;
    GameUtil::ModelPlayers _players;
    bool _isGoingOn = false, _isClosing = false;
};

ZK_MODULE(OriginGetModule)
ZK_COMES_AS(Moment)

} // namespace zk
