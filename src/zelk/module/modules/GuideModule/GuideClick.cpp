/*
 * Draws one guide step over the screen and keeps it in place until the step ends. begin() draws at
 * once when the place is fixed; otherwise it asks for the place by an event, and the answer leads
 * to draw(). That puts up a container at _at, adds light, touch node and shield where they are
 * wanted, and runs the function the step names. From then on follow() shifts container and light
 * with the control. clear() takes down what draw() made, so that onResized() can draw anew, while
 * the lock on the hero stays until dispose().
 */
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Guide.h"
#include "events/Net.h"
#include "events/World.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/common/GuideNodes.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/ZelkUtil.h"
#include "module/modules/GuideModule/GroundMarker.h"
#include "module/modules/GuideModule/GuideBase.h"
#include "module/modules/GuideModule/GuidePlaces.h"
#include "state/world/LockManager.h"
#include "state/world/WorldManager.h"

namespace zk {

// Shows the player where to touch, and waits until he has done so. It darkens the screen but for a hole over the place,
// points at it, and lets a figure explain. The place is a point of the screen, or a control that is searched for; with
// such a one the step goes on searching, and its guide is over once the control is gone.
class GuideClick : public GuideBase {
public:
    void dispose() override;

protected:
    void registerAll(bool isRegister) override;
    void begin() override;
    void clear() override;

private:
    // the place
    void takePlace();
    void onResized();
    void askForPlace();
    void onPlace(const GuidePlaceEvent& answer);
    void onItemPlace(const GuideItemPosEvent& answer);
    std::optional<Rect> findTarget() const;
    void follow();
    // A guide with a mask must not ask for the lock, since lockHero() may have set one for it and
    // it would hide itself. _target has to be current before this is called.
    bool waits() const { return _target && !mask() && the<LockManager>().islock(); } // another guide has the screen
    void onTargetTouch();

    void draw();
    void addSpotlight();
    void addShield();
    void onBeside();
    void useShield();
    void onCounted();
    void lockHero();

    void guideClick();
    void guideClick2();
    void addHand();
    void explainTarget();
    Point figurePlace(const Rect& hole) const;
    void guideSlide();
    void checkMoved();
    void guideShowBtnEffect();
    void guideShowTalkOnScene();
    void guideNothing() {}

    Node* layer() const { return the<LayerManager>().getLayer(object().layer.value_or(LAYER::PLOT_LAYER)); }
    const std::optional<GuideMask>& mask() const { return object().mask ? object().mask : object().mask2; }
    std::string lockName() const { return tagged("guide_"); }

    Point _at;                   // to which all places count
    std::optional<Rect> _target; // the control, where one was searched for
    double _missing = 0;         // seconds without it
    // Events heard so far; clear() leaves it alone, so a resize does not start the count again.
    int _counted = 0;
    Point _heroAt;
    bool _isMarked = false;
    Ref<Node> _container, _shield, _catcher, _bubble;
    Ref<Spotlight> _light;
    Ref<MoviePlayer> _hand;
};
ZK_CLASS(GuideClick)

namespace {

constexpr int LightOrder = 11100, PointerOrder = 11111, ShieldOrder = 44444;
constexpr double LookAgain = .2, MoveCheck = .1;
constexpr float Moved = 5;
constexpr std::string_view FollowTimer = "guide_click_follow", ShieldTimer = "guide_click_shield_tips_delay",
                           MoveTimer = "guide_role_move", BubbleTimer = "guide_show_bubble_schedule",
                           TapTimer = "guide_click_tapped";

// Around a control that was searched for.
constexpr float Around = 26, Breath = 10, NearEnough = .5f;
// The right edge lies at -225 + 402 = 177 and the top at -84 + 236 = 152, so the area is not
// centred on its place.
constexpr Rect Figure{-225, -84, 402, 236}; // what the figure and its speech cover, from its place
constexpr float Gap = 66;                   // between it and the hole, for the arrow

Color colorOf(const GuideShade& shade) {
    auto part = [](float share) { return std::uint8_t(std::clamp(share, 0.f, 1.f) * 255); };
    return {part(shade.r), part(shade.g), part(shade.b), part(shade.a)};
}

// Half of Around goes on each side, so the middle stays: a control of 100 by 40 at (200, 300)
// becomes 126 by 66 at (187, 287).
Rect around(const Rect& target) {
    return {target.x - Around / 2, target.y - Around / 2, target.width + Around, target.height + Around};
}

std::string_view orUsual(const std::string& given, std::string_view usual) { return given.empty() ? usual : given; }

} // namespace

void GuideClick::registerAll(bool isRegister) {
    const auto& event = object().event;
    if (event.size() < 2) return;
    if (isRegister) hear(event, [this] { onCounted(); });
    else the<EventManager>().removeEventListener(event[0], this);
}

void GuideClick::onCounted() {
    // A count below 1 is raised to 1, so the first event ends the step; with a count of 3 the
    // third does.
    if (++_counted >= std::max(1, object().count)) endItem();
}

void GuideClick::takePlace() {
    Size screen = the<Scene>().size();
    const auto& share = object().percentPos;
    // Shares of .5 and .25 on a screen of 1280 by 720 give (640, 180). A control that is found
    // overrides this; with neither, _at keeps its value, such as an answered place during a
    // resize.
    if (share.size() > 1) _at = {share[0] * screen.width, share[1] * screen.height};
    if (auto target = findTarget()) _at = target->middle();
}

void GuideClick::onResized() {
    // Without a container nothing has been drawn, so there is nothing to renew. Clearing has to
    // come before draw(), which overwrites the fields without removing what they hold.
    if (!_container) return;
    clear();
    takePlace();
    draw();
}

void GuideClick::begin() {
    addEvent(EventName::SCREEN_RESIZED, &GuideClick::onResized, true);
    takePlace();
    if (!object().itemId && !object().dynamicPos) return draw();
    // The third argument says whether to listen, so only one of the two is heard, and an item goes
    // before a dynamicPos. The listener must stand before askForPlace(), or an answer sent during
    // its dispatch would be lost.
    addEvent(EventName::GUIDE_CLICK_GET_BAG_ITEM_POSITION, &GuideClick::onItemPlace, object().itemId != 0);
    addEvent(EventName::GUIDE_CLICK_SET_DYNAMIC_POS_EVENT, &GuideClick::onPlace, !object().itemId);
    addTimer(tagged(FollowTimer), {this, &GuideClick::follow}, 0, LookAgain);
    askForPlace();
}

// ---- a control that is searched for

void GuideClick::askForPlace() {
    auto& events = the<EventManager>();
    if (object().itemId) events.dispatchEvent(EventName::GUIDE_CLICK_MOVE_BAG_ITEM_POSITION, object().itemId);
    else
        events.dispatchEvent(EventName::GUIDE_CLICK_GET_DYNAMIC_POS_EVENT, GuidePlaceEvent{object().dynamicPos->where});
}

void GuideClick::onPlace(const GuidePlaceEvent& answer) {
    // Other guides may use the same event, so the answer must name this step's place. Once there
    // is a container, a further answer would draw a second one.
    if (_container || !object().dynamicPos || answer.where != object().dynamicPos->where) return;
    _at = {answer.pos.x, answer.pos.y};
    draw();
}

void GuideClick::onItemPlace(const GuideItemPosEvent& answer) {
    if (_container || answer.itemId != object().itemId) return;
    _at = {answer.pos.x, answer.pos.y};
    draw();
}

std::optional<Rect> GuideClick::findTarget() const {
    if (object().itemId) return GuidePlaces::findItem(object().itemId);
    return object().dynamicPos ? GuidePlaces::find(object().dynamicPos->where) : std::nullopt;
}

void GuideClick::follow() {
    if (_container && !_target) return; // a screen has told the place itself
    auto target = findTarget();
    // A failed look adds .2 seconds and a successful one starts over, so with a patience of 1 the
    // fifth failure in a row ends the guide. The patience must be above 0, since a found control
    // sets 0 and would meet the test as well.
    _missing = target ? 0 : _missing + LookAgain;
    GuideWhere where = object().dynamicPos.value_or(GuideWhere());
    if (_missing >= where.patience) return endGuide(where.later);
    if (!_container) return target ? askForPlace() : void();
    _container->visible(target && !waits());
    // The light needs no waits(): it exists only with a mask, and then waits() is false.
    if (_light) _light->visible(target.has_value());
    if (!target || !_target) return;
    Point from = _target->middle(), to = target->middle();
    // _target stays as it was while the control counts as standing, so slow shifts add up: two of
    // .3 in one direction make .6 and are then followed.
    bool stands = distance(from, to) < NearEnough && std::abs(target->width - _target->width) < NearEnough;
    if (stands) return;
    _target = target;
    _at = to;
    // What hangs in the container keeps its offset and goes along; the light hangs in the layer
    // and has to be moved on its own.
    _container->pos(to);
    Rect hole = around(*target);
    if (_light) _light->move(to, {hole.width, hole.height});
}

// He has touched it, through the hole: what it does comes first.
void GuideClick::onTargetTouch() {
    auto tell = [this] {
        the<EventManager>().dispatchEvent(EventName::BUTTON_CLICK_EVENT, std::string(object().dynamicPos->where));
    };
    // A single timer of 0 seconds puts the event off until the touch has been handled. Without a
    // dynamicPos there is no name to send.
    if (object().dynamicPos) addTimer(tagged(TapTimer), {this, tell}, 1, 0);
}

// ---- what all functions show

void GuideClick::draw() {
    // Searched first, because waits(), addSpotlight() and guideClick2() read it. It may be empty
    // even after an answer, and follow() then leaves the place as told.
    _target = findTarget();
    _container = layer()->add<Node>()->pos(_at)->z(PointerOrder);
    Size screen = the<Scene>().size();
    _container->pin(_at.x / screen.width, _at.y / screen.height)->visible(!waits());
    if (!object().onlyEvent && mask()) addSpotlight();
    if (_target) {
        Rect hole = around(*_target);
        // This node only watches: swallow(false) leaves the touch to the control below as well. It
        // is Breath larger than the hole, so a control 100 wide gives 126 and then 136; with a
        // light, letsThrough() still decides which touches count.
        _container->add<Node>()
            ->size(hole.width + Breath, hole.height + Breath)
            ->anchor(.5f, .5f)
            ->swallow(false)
            ->onTouch({this, [this](const TouchEvent& event) {
                           if (event.phase == TouchEvent::Began) return !_light || _light->letsThrough(event.at);
                           if (event.isTap()) onTargetTouch();
                           return true;
                       }});
    }
    using C = GuideClick;
    // DoModule and ClickItem have rows though their function is empty: light, touch node and
    // shield are all they show.
    static constexpr Function<C> Functions[] = {{"Click", &C::guideClick},
                                                {"Click2", &C::guideClick2},
                                                {"Slide", &C::guideSlide},
                                                {"ShowBtnEffect", &C::guideShowBtnEffect},
                                                {"ShowTalkOnScene", &C::guideShowTalkOnScene},
                                                {"DoModule", &C::guideNothing},
                                                {"ClickItem", &C::guideNothing}};
    runFunction(Functions);
    if (object().clickShield) addShield();
}

void GuideClick::addSpotlight() {
    const GuideMask& mask = *this->mask();
    bool still = object().mask.has_value();
    SpotlightOptions options{.file1 = still ? mask.file : mask.file1,
                             .file2 = still ? "" : std::string_view(mask.file2),
                             .color = colorOf(mask.color),
                             .at = _at + Point{mask.x, mask.y},
                             .size = {mask.width, mask.height},
                             .length = mask.length,
                             .time = mask.time,
                             .still = still};
    // A size in the table goes before the control's. Without a width, a control of 100 by 40 gets
    // a hole of 126 by 66; with no control, or with only a width given, the picture's own size is
    // taken.
    if (_target && options.size.width <= 0) {
        Rect hole = around(*_target);
        options.size = {hole.width, hole.height};
        if (options.length <= 0) options.length = Breath;
    } else if (options.size.width <= 0 || options.size.height <= 0) {
        options.size = the<PictureCache>().get(options.file1)->size;
    }
    // Set only if there is a deed for it; onBeside() relies on that when it reads module without a
    // test.
    if (object().clickEvent || object().module) options.callback = {this, &GuideClick::onBeside};
    _light = layer()->add<Spotlight>(options)->z(LightOrder);
}

void GuideClick::onBeside() {
    const auto& sent = object().clickEvent;
    if (sent) the<EventManager>().dispatchEvent(sent->name, guideData(sent->data));
    else the<ModuleManager>().open(object().module->name, guideData(object().module->data));
    endItem();
}

void GuideClick::addShield() {
    _shield = layer()->add<Node>()->size(the<Scene>().size())->fillScreen()->z(ShieldOrder);
    _shield->onTouch({this, [this](const TouchEvent& event) {
                          if (event.phase == TouchEvent::Began) useShield();
                      }});
    if (object().clickShield->time > 0)
        addTimer(tagged(ShieldTimer), {this, &GuideClick::useShield}, 1, object().clickShield->time);
}

void GuideClick::useShield() {
    // Touch and timer both lead here, so the timer is taken away before it can do the deed again.
    // Only the first deed that is filled in is done; with none the step just ends.
    removeTimer(tagged(ShieldTimer));
    const GuideDeed& deed = *object().clickShield;
    if (!deed.openModule.empty()) the<ModuleManager>().open(deed.openModule, guideData(deed.data));
    else if (!deed.closeModule.empty()) the<ModuleManager>().close(deed.closeModule, guideData(deed.data));
    else if (!deed.clickEvent.empty()) the<EventManager>().dispatchEvent(deed.clickEvent, guideData(deed.data));
    if (deed.audio) the<AudioManager>().playAudio(deed.audio);
    endItem();
}

void GuideClick::lockHero() {
    the<LockManager>().lock(lockName());
    if (Hero* hero = the<WorldManager>().getHero()) hero->reset(lockName());
}

void GuideClick::clear() {
    // Each field is emptied before its node is taken down, so a second call finds nothing left.
    // The hand's movie goes before the container that holds its parent. _isMarked keeps a step
    // that showed no marker from hiding one that something else has set.
    if (_hand) std::exchange(_hand, nullptr)->dispose();
    for (Ref<Node>* node : {&_container, &_shield, &_catcher, &_bubble})
        if (*node) std::exchange(*node, nullptr)->remove();
    if (_light) std::exchange(_light, nullptr)->remove();
    if (std::exchange(_isMarked, false)) GroundMarker::hide();
}

void GuideClick::dispose() {
    if (isDisposed()) return;
    the<LockManager>().unlock(lockName());
    GuideBase::dispose();
}

// ---- pointers

// Steps as the table tells them.
static Ref<Action> motionOf(const std::vector<GuideMotion>& steps,
                            const std::function<void(const GuideMotion&)>& playMovie, Object* owner) {
    // Unknown actions are passed over, and a list that yields none gives null, on which
    // guideSlide() falls back to its own motion. scaleTo reads its scale from x. The callback
    // copies its step because it runs after this loop.
    std::vector<Ref<Action>> actions;
    for (const GuideMotion& step : steps) {
        if (step.action == "moveBy") actions.push_back(moveBy(step.time, {step.x, step.y}));
        else if (step.action == "moveTo") actions.push_back(moveTo(step.time, {step.x, step.y}));
        else if (step.action == "scaleTo") actions.push_back(scaleTo(step.time, step.x));
        else if (step.action == "fadeIn") actions.push_back(fadeIn(step.time));
        else if (step.action == "fadeOut") actions.push_back(fadeOut(step.time));
        else if (step.action == "delay") actions.push_back(delay(step.time));
        else if (step.action == "movie") actions.push_back(call({owner, [step, playMovie] { playMovie(step); }}));
    }
    return actions.empty() ? nullptr : sequence(std::move(actions));
}

void GuideClick::guideClick() {
    if (mask()) lockHero();
    // An entry is x, y and perhaps a time: {40, 0} becomes a moveBy of .5 seconds, {40, 0, 1} one
    // of 1 second, and a single number is skipped.
    std::vector<GuideMotion> moves;
    for (const auto& to : object().posto)
        if (to.size() > 1) moves.push_back({"moveBy", to.size() > 2 ? to[2] : .5f, to[0], to[1]});
    UIUtil::addNavigator(_container.get(), place(),
                         {.file = orUsual(object().file, "image/xinshouyindao_yindaojiantou3.png"),
                          .dir = object().dir,
                          .text = orUsual(object().text, "just text"),
                          .motion = motionOf(moves, {}, this),
                          .bgfile = orUsual(object().bgfile, "#common2plist/xinshouyindao_yindaoduihuakuang.png"),
                          .labelwidth = object().labelwidth,
                          .fontsize = object().fontsize});
}

void GuideClick::guideClick2() {
    if (object().mask || (object().mask2 && !object().notLock)) lockHero();
    if (object().handPos) addHand();
    // With a handPos nothing is placed around the control by reckoning; a figure then shows only
    // where the table gives a humanPos.
    if (_target && !object().handPos) return explainTarget();
    if (!object().humanPos) return;
    GuideHumanOptions figure{.humanPos = {object().humanPos->x, object().humanPos->y},
                             .text = object().text,
                             .spine = int(object().spine),
                             .humanScale = {object().humanScaleX, object().humanScaleY},
                             .action = object().action,
                             .isNotShowText = object().isNotShowText,
                             .isNotShowHuman = object().isNotShowHuman};
    figure.spinePos = {object().spineX.value_or(figure.spinePos.x), object().spineY.value_or(figure.spinePos.y)};
    if (!object().bgImg.empty()) figure.bgImg = object().bgImg;
    _container->add<GuideHuman>(figure);
}

void GuideClick::addHand() {
    auto* hand = _container->add<Node>()->pos(object().handPos->x, object().handPos->y);
    if (object().movieHand) {
        _hand = ZelkUtil::playMovie({.movieName = object().movieHand, .parent = hand, .loopTime = -1});
        return;
    }
    auto* arrow = hand->add<Sprite>(orUsual(object().file, "image/xinshouyindao_jiantou.png"));
    arrow->rotation(90 * float(object().dir - 1))->visible(!object().isNotShowArrow);
    auto play = [hand](const GuideMotion& step) {
        ZelkUtil::playMovie({.movieName = step.movie, .parent = hand, .x = step.x, .y = step.y, .playEndRemove = true});
    };
    if (auto motion = motionOf(object().aniparams, play, this)) arrow->run(motion->forever());
}

// Where there is most room beside the control, with the arrow on a side that is left.
void GuideClick::explainTarget() {
    Rect hole = around(*_target);
    const auto& given = object().humanPos;
    // Reckoned in the layer's coordinates, to compare with hole and screen; _at is taken off again
    // when something goes into the container.
    Point at = given ? _at + Point{given->x, given->y} : object().text.empty() ? Point() : figurePlace(hole);
    Rect figure{at.x + Figure.x, at.y + Figure.y, Figure.width, Figure.height};
    if (!object().text.empty())
        _container->add<GuideHuman>(GuideHumanOptions{.humanPos = at - _at, .text = object().text});
    if (object().isNotShowArrow) return;
    Size screen = the<Scene>().size();
    constexpr float Length = 96;
    struct Side {
        int dir;
        Point tip;
        Rect room;
    };
    Point centre = hole.middle();
    // Tried in this order; the first side whose strip of 96 by 60 lies on the screen and clear of
    // the speech gets the arrow. With the hole at x = 50 the left strip would start at -46 and is
    // dropped. If none fits, there is no arrow.
    const Side sides[] = {
        {4, {centre.x, hole.top()}, {centre.x - 30, hole.top(), 60, Length}},
        {3, {hole.x, centre.y}, {hole.x - Length, centre.y - 30, Length, 60}},
        {1, {hole.right(), centre.y}, {hole.right(), centre.y - 30, Length, 60}},
        {2, {centre.x, hole.y}, {centre.x - 30, hole.y - Length, 60, Length}},
    };
    for (const Side& side : sides) {
        bool isFree = side.room.x >= 0 && side.room.y >= 0 && side.room.right() <= screen.width &&
                      side.room.top() <= screen.height && (object().text.empty() || !side.room.intersects(figure));
        if (!isFree) continue;
        UIUtil::addNavigator(_container.get(), side.tip - _at, {.dir = side.dir});
        return;
    }
}

Point GuideClick::figurePlace(const Rect& hole) const {
    Size screen = the<Scene>().size();
    constexpr float Rim = 8;
    Point centre = hole.middle();
    // These bounds keep the figure 8 from the edges: on 1280 by 720, x runs from 233 to 1095 and y
    // from 92 to 560. std::clamp needs the lower bound not above the upper, so the screen has to
    // be at least 418 by 252.
    float left = Rim - Figure.x, right = screen.width - Rim - Figure.right();
    float low = Rim - Figure.y, high = screen.height - Rim - Figure.top();
    Point beside{0, std::clamp(centre.y - 20, low, high)}, above{std::clamp(centre.x, left, right), 0};
    const Point places[] = {{hole.x - Gap - Figure.right(), beside.y},
                            {hole.right() + Gap - Figure.x, beside.y},
                            {above.x, hole.top() + Gap - Figure.y},
                            {above.x, hole.y - Gap - Figure.top()}};
    for (Point place : places)
        if (place.x >= left && place.x <= right && place.y >= low && place.y <= high) return place;
    // No side has room, so the figure goes to the end away from the hole: a middle above half the
    // height gives low.
    return {std::clamp(centre.x, left, right), centre.y > screen.height / 2 ? low : high};
}

// ---- the other functions

void GuideClick::guideSlide() {
    auto motion = motionOf(object().aniparams, {}, this);
    // The last moveBy takes 0 seconds and undoes the slide of (75, 72) after the fade out, so
    // another round would start from the same place.
    if (!motion)
        motion = sequence({fadeIn(.15f), moveBy(.5f, {75, 72}), fadeOut(.15f), delay(.15f), moveBy(0, {-75, -72})});
    UIUtil::addNavigator(_container.get(), place(),
                         {.file = orUsual(object().file, "image/yindao_shouzhi.png"),
                          .text = orUsual(object().text, "just text"),
                          .motion = motion,
                          .bgfile = orUsual(object().bgfile, "#common2plist/xinshouyindao_yindaoduihuakuang.png"),
                          .labelwidth = object().labelwidth,
                          .fontsize = object().fontsize})
        ->cascadeOpacity(true);
    if (const Hero* hero = the<WorldManager>().getHero()) _heroAt = hero->getPosition();
    if (object().signPoint) {
        GroundMarker::show({object().signPoint->x, object().signPoint->y});
        _isMarked = true;
    }
    addTimer(tagged(MoveTimer), {this, &GuideClick::checkMoved}, 0, MoveCheck);
}

void GuideClick::checkMoved() {
    const Hero* hero = the<WorldManager>().getHero();
    if (!hero) return;
    Point way = hero->getPosition() - _heroAt;
    // One axis alone must reach 5: a way of (3, 4) does not end the step though it is 5 long,
    // while (5, 0) does.
    if (std::abs(way.x) >= Moved || std::abs(way.y) >= Moved) endItem();
}

void GuideClick::guideShowBtnEffect() {
    auto* button = _container->add<Node>()->size(object().width, object().height)->anchor(.5f, .5f);
    if (object().pos) button->pos(object().pos->x, object().pos->y);
    UIUtil::createBtnEffect(button);
}

void GuideClick::guideShowTalkOnScene() {
    if (object().audio > 0) the<AudioManager>().playAudio(object().audio);
    // The bubble goes to the map by the event and not into the container, so clear() needs this
    // field to find and remove it.
    _bubble = new Node;
    Node* talk = UIUtil::createBubbleTalk(_bubble.get(), object().text,
                                          object().dir == 2 ? UIUtil::Tail::Right : UIUtil::Tail::Left);
    if (object().pos) talk->pos(object().pos->x, object().pos->y);
    the<EventManager>().dispatchEvent(EventName::MAP_ADD_OBJ_DISPLAY,
                                      ObjDisplayEvent{object().id, _bubble, std::atoi(object().type.c_str())});
    if (object().time.value_or(0) > 0) addTimer(tagged(BubbleTimer), {this, &GuideClick::endItem}, 1, *object().time);
    _catcher = the<LayerManager>().getLayer(LAYER::PLOT_LAYER)->add<Node>()->size(the<Scene>().size())->fillScreen();
    // Returning false leaves the touch unclaimed for what lies below, while the step ends all the
    // same.
    _catcher->onTouch({this, [this](const TouchEvent& event) {
                           if (event.phase == TouchEvent::Began) delayEndItem(tagged("guideclick_delay_end"));
                           return false;
                       }});
}

} // namespace zk
