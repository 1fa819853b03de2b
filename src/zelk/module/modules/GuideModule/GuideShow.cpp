/*
 * Carries out the guide steps that put something on the screen: films, figures, words, an egg that
 * hatches, a swipe, and windows. begin() hands a table of names and functions to runFunction().
 * Functions that build a display hang it below _node, a film that belongs to the step is kept in
 * _movie, and the end comes from a touch, a callback or a timer. clear() takes both away. The
 * counting screens set _seconds and their texts before they start the timer that uses them.
 */
#include "core/Language.h"
#include "device/VideoManager.h"
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Module.h"
#include "loaddata/Guide.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/common/ZelkUtil.h"
#include "module/common/window/Window.h"
#include "module/manager/AlertManager.h"
#include "module/modules/GuideModule/GuideBase.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/task/GuideManager.h"
#include "state/world/TaskFindWayManager.h"

namespace zk {

// Puts something before the player for a while: films and figures, words, questions, windows.
class GuideShow : public GuideBase {
protected:
    void begin() override;
    void clear() override;

private:
    void guideShowVideo();
    void guideShowMovie();
    void guideShowSpine();
    void guideCloseModuleOnLayers();
    void guideGoto();
    void guideShowAlert();
    void guideShowWord();
    void hatch();
    void sayGoodbye();
    void openSoulBeast();
    void endWord();
    void guideShowSlideAction();
    void countDown();
    void guideShowLabelUI();
    void guideShowHeaderLabel();
    void guideShowFlyShopUI();
    void countToFlight();
    void fly();
    void guideCommonWindow();
    void press(const GuideControl& control);

    Node* addNode(int layer, Point at);
    int movieLayer() const;
    Point moviePlace() const;
    void play(const ZelkUtil::MovieOptions& options) {
        // The earlier film goes before the new one starts, so _movie holds the one that clear()
        // has to dispose of. hatch() relies on this to swap the resting egg for the hatching one.
        if (_movie) _movie->dispose();
        _movie = ZelkUtil::playMovie(options);
    }
    void endAfter(std::string_view timer, double seconds) {
        addTimer(std::string(timer), {this, &GuideShow::endItem}, 1, seconds);
    }

    Ref<Node> _node;
    Ref<MoviePlayer> _movie;
    // Not owned, like _text: the tree below _node holds them both, so neither may be used after
    // clear().
    Label* _label = nullptr; // that counts
    RichText* _text = nullptr;
    int _seconds = 0;
    bool _isHatched = false;
};
ZK_CLASS(GuideShow)

namespace {

constexpr std::string_view SlideTimer = "GuideShow.updateTime", TipsTimer = "GuideShow.guideShowTips",
                           FlyTimer = "GuideShow.showFlyShopUI", WindowTimer = "guideCommonWindow",
                           WordTimer = "guide_show_word_end", GoodbyeTimer = "guide_show_word_exit";
constexpr double HatchTime = 2, BeastTime = 5;
constexpr std::uint32_t Egg = 0x98200019, Hatching = 0x9820001A;
constexpr int Stands = 2, BeforeOthers = 20000;
constexpr float SwipeLength = 10;
constexpr Color Pale{199, 237, 255}, Speech{221, 241, 246}, Yellow{255, 243, 53};

Point pointOf(const std::optional<GuidePoint>& point, Point usual = {}) {
    return point ? Point{point->x, point->y} : usual;
}

} // namespace

void GuideShow::begin() {
    using S = GuideShow;
    static constexpr Function<S> Functions[] = {{"ShowVideo", &S::guideShowVideo},
                                                {"ShowMovie", &S::guideShowMovie},
                                                {"ShowSpine", &S::guideShowSpine},
                                                {"CloseModuleOnLayers", &S::guideCloseModuleOnLayers},
                                                {"Goto", &S::guideGoto},
                                                {"ShowAlert", &S::guideShowAlert},
                                                {"ShowWord", &S::guideShowWord},
                                                {"ShowSlideAction", &S::guideShowSlideAction},
                                                {"ShowLabelUI", &S::guideShowLabelUI},
                                                {"ShowHeaderLabel", &S::guideShowHeaderLabel},
                                                {"ShowFlyShopUI", &S::guideShowFlyShopUI},
                                                {"CommonWindow", &S::guideCommonWindow}};
    runFunction(Functions);
}

void GuideShow::clear() {
    // The film goes first, since it may hang below _node and would otherwise lose its parent.
    if (_movie) std::exchange(_movie, nullptr)->dispose();
    if (_node) std::exchange(_node, nullptr)->remove();
}

Node* GuideShow::addNode(int layer, Point at) {
    Size screen = the<Scene>().size();
    // _node remembers just the last node made, so a function may call this once per step; an
    // earlier node would no longer be removed by clear().
    _node = the<LayerManager>().getLayer(layer)->add<Node>()->pos(at)->cascadeOpacity(true);
    // The pin is a share of the screen: on one of 1000 by 600, a node at (500, 150) is pinned at
    // (.5, .25).
    return _node->pin(at.x / screen.width, at.y / screen.height);
}

// ---- films and figures

int GuideShow::movieLayer() const {
    int layer = object().layer.value_or(LAYER::PLOT_LAYER);
    // A layer below MAIN_LAYER or above PLOT_LAYER is replaced by PLOT_LAYER, which is also used
    // when the table names none.
    return layer < LAYER::MAIN_LAYER || layer > LAYER::PLOT_LAYER ? int(LAYER::PLOT_LAYER) : layer;
}

Point GuideShow::moviePlace() const {
    Size screen = the<Scene>().size();
    const auto& share = object().percentPos;
    // Despite its name percentPos holds shares of 1. On a screen of 1000 by 600, {.5, .5} gives
    // (500, 300), and a place() of (0, -40) moves that to (500, 260). With fewer than two numbers
    // place() counts from (0, 0).
    Point from = share.size() > 1 ? Point{share[0] * screen.width, share[1] * screen.height} : Point();
    return from + place();
}

void GuideShow::guideShowVideo() { the<VideoManager>().addVideo(object().file, {this, &GuideShow::endItem}); }

void GuideShow::guideShowMovie() {
    Point at = moviePlace();
    // Not kept in _movie, so clear() does not cut it short. Without waitting the step ends while
    // the film may still be running, and playEndRemove takes it away when it is through.
    ZelkUtil::playMovie({.movieName = object().id,
                         .parent = the<LayerManager>().getLayer(movieLayer()),
                         .x = at.x,
                         .y = at.y,
                         .completeFunc = {this,
                                          [this] {
                                              // With waitting the end of the film starts the
                                              // delay; without it the line after the call does.
                                              // The two conditions exclude each other, so the
                                              // delay is not set twice.
                                              if (object().waitting) delayEndItem(tagged("guide_showmovie_delay"));
                                          }},
                         .playEndRemove = true});
    if (!object().waitting) delayEndItem(tagged("guide_showmovie_delay"));
}

void GuideShow::guideShowSpine() {
    Point at = moviePlace();
    // Kept in _movie, so that clear() takes the figure away, unlike the film of guideShowMovie().
    _movie = ZelkUtil::playSpine({.file = object().file,
                                  .parent = the<LayerManager>().getLayer(movieLayer()),
                                  .x = at.x,
                                  .y = at.y,
                                  .scaleX = object().scalex,
                                  .scaleY = object().scaley});
    delayEndItem(tagged("guide_showspine_delay"), object().time.value_or(0));
}

// ---- screens and guides

void GuideShow::guideCloseModuleOnLayers() {
    std::set<std::string> except;
    for (const auto& [key, stays] : object().except)
        if (stays) except.insert(key);
    // TaskTalk is spared only when the table gives no list at all. A list such as {"Forge": false}
    // is not empty, so it spares neither Forge nor TaskTalk.
    if (object().except.empty()) except.insert("TaskTalk");
    the<ModuleManager>().closeAllModuleOnLayers({object().layers.begin(), object().layers.end()}, except);
    // Closing the screens may have disposed of this step, and then no timer may be set for it.
    if (!isDisposed()) delayEndItem(tagged("guide_show_layer_delay"));
}

void GuideShow::guideGoto() {
    Size screen = the<Scene>().size();
    addNode(object().layer.value_or(LAYER::PLOT_LAYER), {screen.width - 100, screen.height - 30})
        ->add<Sprite>("word/login_skip_video.png")
        ->onTouch({this, [this](const TouchEvent& event) {
                       // Acts when the finger is lifted. The step is not ended here; GuideManager
                       // is asked to take the whole guide to the step given in the table.
                       if (event.phase == TouchEvent::Ended)
                           the<GuideManager>().jumpGuideToStep(object().guideId, object().step);
                   }});
}

void GuideShow::guideShowAlert() {
    std::string text = field("text");
    the<AlertManager>().showAlert({.alertType = AlertType::SHOP_CLICK_BUY,
                                   .content = text.empty() ? "测试数据" : text,
                                   .finishHandler = {this, &GuideShow::endItem},
                                   .mode = AlertMode::OK,
                                   .yesLabel = "立刻反击",
                                   .size = {480, 270},
                                   .btnConY = -90});
}

// ---- an egg that hatches

void GuideShow::guideShowWord() {
    Point from = pointOf(object().starPos), to = pointOf(object().endPos);
    Node* node = addNode(object().layer.value_or(LAYER::PLOT_LAYER), {from.x, from.y - 150});
    node->add<Sprite>("image/huangyingjiemian_beijingtu.png")->flip(object().npcDir == 1)->onTouch({this, [] {}});
    node->add<Sprite>("image/huangyingjiemian_guang.png")->pos(125, 0);
    play({.movieName = Egg, .parent = node, .x = 125, .y = 30, .action = Stands, .loopTime = -1});
    node->add<Button>("image/cm_but_huangying_normal", "唤醒")
        ->clickInterval(20000)
        ->pos(133, -150)
        ->onTap({this, &GuideShow::hatch});
    // Only the height of endPos is used. The group comes to rest 50 beside the centre of the
    // screen whatever x the table gives.
    node->run(moveTo(float(object().time.value_or(.5)), {the<Scene>().centre().x - 50, to.y - 60}));
    if (object().audioId) the<AudioManager>().preloadAudio(object().audioId);
    // A player who does not press the button sees the egg hatch by itself after endTime, or after
    // half a second if none is set.
    addTimer(std::string(WordTimer), {this, &GuideShow::hatch}, 1, object().endTime > 0 ? object().endTime : .5);
}

void GuideShow::hatch() {
    // Both the button and the timer lead here, and the flag lets the first of them through.
    // Without it a tap during the hatching would start the film and the goodbye over again.
    if (std::exchange(_isHatched, true)) return;
    removeTimer(std::string(WordTimer));
    play({.movieName = Hatching, .parent = _node.get(), .x = 125, .y = 30, .action = Stands});
    addTimer(std::string(GoodbyeTimer), {this, &GuideShow::sayGoodbye}, 1, HatchTime);
}

void GuideShow::sayGoodbye() {
    // From here on a module that unloads ends the step early, for instance when the player closes
    // the screen that openSoulBeast() opens. Otherwise endWord() comes at the end of the sequence,
    // after 1 second of flight and 5 of BeastTime.
    addEvent(EventName::MODULABLE_UNLOAD, &GuideShow::endWord, true, BeforeOthers);
    Point away{50 - the<Scene>().centre().x, the<Scene>().size().height + 200};
    // The node has to stay although it has faded out, because its sequence also does the timing:
    // removed earlier, it would take the calls to openSoulBeast() and endWord() with it.
    _node->run(sequence({together({fadeOut(1), moveTo(1, away), scaleTo(1, .2f)->ease("out")}),
                         call({this, &GuideShow::openSoulBeast}), delay(float(BeastTime)),
                         call({this, &GuideShow::endWord})}));
}

void GuideShow::openSoulBeast() {
    SoulBeastActivityData beast;
    beast.isNotShowSkill = true;
    the<ModuleManager>().open(beast);
}

void GuideShow::endWord() {
    // The listener has to go before close(), which unloads a module and would otherwise lead
    // straight back here.
    addEvent(EventName::MODULABLE_UNLOAD, &GuideShow::endWord, false);
    endItem();
    the<ModuleManager>().close(SoulBeastActivityData::key);
}

// ---- a swipe

void GuideShow::guideShowSlideAction() {
    Point centre = the<Scene>().centre();
    Node* node = addNode(LAYER::PLOT_LAYER, {centre.x - 100, centre.y});
    the<UIManager>().addUIShowEffect(node, {this, [] {}});
    // Fractions are cut off, so a time of 2.9 counts from 2.
    _seconds = int(object().time.value_or(10));
    _label = node->add<Label>("", 24, Yellow)->pos(120, -170);
    play({.movieName = object().animation.empty() ? "9610000E" : object().animation,
          .parent = node,
          .x = 125,
          .loopTime = -1,
          .useBlend = true});
    // A node without a picture that catches the swipe wherever it begins. Its parent lies 100 to
    // the left of the centre, so 100 to the right brings it over the whole screen.
    node->add<Node>()
        ->size(the<Scene>().size())
        ->anchor(.5f, .5f)
        ->pos(100, 0)
        ->onTouch({this, [this](const TouchEvent& event) {
                       // On release, y must have grown by more than 10: from 200 to 211 ends the
                       // step, from 200 to 210 does not. A plain tap or a swipe sideways leaves it
                       // waiting.
                       if (event.phase == TouchEvent::Ended && event.at.y > event.start.y + SwipeLength) endItem();
                   }});
    _label->text(L("guideshow_uphand", _seconds));
    addTimer(std::string(SlideTimer), {this, &GuideShow::countDown}, 0, 1);
}

void GuideShow::countDown() {
    // Starting from 3, the label shows 3, 2 and 1 for a second each, and the third call ends the
    // step, so 0 is not shown.
    if (_seconds < 2) return endItem();
    _label->text(L("guideshow_uphand", --_seconds));
}

// ---- words

void GuideShow::guideShowLabelUI() {
    Node* node = addNode(LAYER::PLOT_LAYER, pointOf(object().starPos, the<Scene>().centre()));
    if (!object().bgImg.empty())
        node->add<Sprite>(object().bgImg)->pos(object().bgX, object().bgY)->onTouch({this, [] {}});
    if (!object().text.empty())
        node->add<RichText>(object().text, 20, Pale)
            ->outline({86, 91, 97, 255})
            ->align(Align::Centre)
            ->anchor(.5f, .5f)
            ->pos(object().x, object().y);
    // Picture, words and film are each optional, and a part that the table leaves out is not made.
    if (object().spine1)
        play({.movieName = object().spine1,
              .parent = node,
              .x = object().spine1X,
              .y = object().spine1Y,
              .action = 4,
              .loopTime = -1});
    // The move does not hold the step open: with a moveTime of 5 and a showTime of 3, the step is
    // over before the node arrives.
    if (object().isMove) node->run(moveTo(float(object().moveTime), pointOf(object().endPos)));
    endAfter(TipsTimer, object().showTime > 0 ? object().showTime : 3);
}

void GuideShow::guideShowHeaderLabel() {
    Point from = pointOf(object().starPos), to = pointOf(object().endPos);
    Node* node = addNode(object().layer.value_or(LAYER::PLOT_LAYER), {from.x, from.y - 150});
    node->add<Sprite>("image/xinshoujindao_duihuakuang.png")->flip(object().npcDir == 1)->onTouch({this, [] {}});
    // npcDir chooses the side: 0 puts the portrait at -140, and 1 at -140 + 285 = 145, where the
    // frame above is flipped to match.
    if (!object().heroImg.empty()) node->add<Sprite>(object().heroImg)->pos(-140 + float(object().npcDir) * 285, 0);
    node->add<RichText>(object().text, 18, Speech)->wrap(190)->lineSpacing(10)->anchor(.5f, .5f)->pos(0, 8);
    node->run(moveTo(float(object().time.value_or(.5)), {the<Scene>().centre().x - 50, to.y - 60}));
    endAfter(TipsTimer, object().showTime > 0 ? object().showTime : 3);
}

// ---- a flight that begins by itself

void GuideShow::guideShowFlyShopUI() {
    Node* node = addNode(LAYER::PLOT_LAYER, the<Scene>().centre());
    auto* window = node->add<Window>(Size{380, 250}, "", WindowType::SecondLevel);
    // Closing the window does not call the flight off. It leads to fly() just as the button and
    // the end of the count do.
    window->onClose({this, &GuideShow::fly});
    window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Size{360, 130})->pos(0, 10);
    _seconds = int(object().showTime);
    _text = window->add<RichText>(format(textOrKey(object().text), _seconds), 18, Palette::COLOR_NEW_5);
    _text->wrap(344)->align(Align::Centre)->anchor(.5f, .5f)->pos(0, 20);
    auto* button =
        window->add<Button>("#common2plist/cm_but_huangseda_normal.png", "确定(" + std::to_string(_seconds) + ")");
    button->pos(0, -85)->onTap({this, &GuideShow::fly});
    _label = button->label();
    addTimer(std::string(FlyTimer), {this, &GuideShow::countToFlight}, 0, 1);
}

void GuideShow::countToFlight() {
    // Counts down first, so from 3 the player sees 3, 2 and 1 and flies at the third call. A start
    // at 0 becomes -1 at the first call, which is why the test is not for 0 alone.
    if (--_seconds <= 0) return fly();
    _text->set(format(textOrKey(object().text), _seconds));
    _label->text("确定(" + std::to_string(_seconds) + "秒)");
}

void GuideShow::fly() {
    // When the button or the window leads here, the timer is still running and could start the
    // flight a second time.
    removeTimer(std::string(FlyTimer));
    Point to = place();
    the<TaskFindWayManager>().flyway(WayTarget{.sceneId = object().sceneId, .pos = {to.x, to.y}}, object().line);
    endItem();
}

// ---- a window that the table puts together

void GuideShow::guideCommonWindow() {
    Point centre = the<Scene>().centre();
    // Here starPos and endPos are offsets from the centre of the screen, unlike in
    // guideShowLabelUI(), where they are places on it. A missing starPos therefore means the
    // centre itself.
    Node* node = addNode(LAYER::PLOT_LAYER, centre + pointOf(object().starPos));
    for (const GuideControl& control : object().uiControlList) {
        Node* made = nullptr;
        if (control.controlName == "image") made = node->add<Sprite>(control.image);
        // The control is captured by value, because the button may be tapped long after the loop,
        // whose variable is only a reference.
        if (control.controlName == "button")
            made = node->add<Button>(control.image, control.buttonText, 18.f)->onTap({this, [this, control] {
                                                                                          press(control);
                                                                                      }});
        // A control with some other name makes nothing and is passed over.
        if (!made) continue;
        made->pos(control.pos.x, control.pos.y);
        // One number is not enough to scale by; with fewer than two the control keeps its size.
        if (control.scale.size() > 1) made->scale(control.scale[0], control.scale[1]);
    }
    if (object().isMove) node->run(moveTo(float(object().moveTime), centre + pointOf(object().endPos)));
    // Without a showTime no timer is set, and the window waits for a button with closeSelf or for
    // something outside to end the step.
    if (object().showTime > 0) endAfter(WindowTimer, object().showTime);
}

void GuideShow::press(const GuideControl& control) {
    // A control does one thing: an event goes before a module, and closeSelf counts only when both
    // names are empty. A button that opens a module therefore leaves this window open, even with
    // closeSelf set.
    if (!control.eventName.empty()) the<EventManager>().dispatchEvent(control.eventName, guideData(control.eventData));
    else if (!control.moduleName.empty()) the<ModuleManager>().open(control.moduleName, guideData(control.moduleData));
    else if (control.closeSelf) endItem();
}

} // namespace zk
