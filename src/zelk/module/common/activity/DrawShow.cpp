/*
 * Plays an action on an actor and calls back once it is over. play() starts it, light() builds its
 * action from the stops and hands it to play(), and both a frame's update and a hurried finish()
 * end up in advance(), which moves the time and detects the end. While _show is set a show is
 * playing, and drawsOnShow counts it, so starting and stopping have to stay paired; gamesOnShow
 * counts the rooms entered and not yet left.
 */
#include "module/common/activity/DrawShow.h"

#include "engine/AudioManager.h"
#include "engine/Sprite.h"
#include "module/manager/Busy.h"

namespace zk {

DrawShow::DrawShow(Size room) {
    constexpr int AboveThePage = 100;
    size(room)->anchor(.5f, .5f)->z(AboveThePage);
}

// Gives the count back if the node goes while a show is still set; after stop() there is nothing
// left to subtract.
DrawShow::~DrawShow() {
    if (isPlaying()) --drawsOnShow;
}

// Ends a running show first, without calling its done. With skips() on, _hurries is set from the
// start, so the first advance() goes straight to the end.
void DrawShow::play(Node* actor, Ref<Action> show, Callback<void()> done) {
    stop();
    if (!isRunning()) return; // nobody sees it
    _actor = actor, _show = std::move(show), _done = std::move(done);
    _time = 0, _begun = false, _hurries = _skips;
    ++drawsOnShow;
    needsUpdate(true);
}

// Each stop lights up first and then waits, so the last light also stays for its time before done:
// times of .1, .2 and .3 light at 0, .1 and .3 and end at .6.
void DrawShow::light(const std::vector<Stop>& way, Callback<void(int)> lightUp, Callback<void()> done) {
    std::vector<Ref<Action>> steps;
    for (const Stop& stop : way) {
        auto step = [this, lightUp, place = stop.place] {
            lightUp(place);
            sound(DrawSound::Step);
        };
        steps.push_back(call({this, step}));
        steps.push_back(delay(stop.time));
    }
    play(this, sequence(std::move(steps)), std::move(done));
}

// Does nothing without a show, so it can be called repeatedly without lowering drawsOnShow twice.
void DrawShow::stop() {
    if (!std::exchange(_show, {})) return;
    _actor = {}, _done = {};
    --drawsOnShow;
    needsUpdate(false);
}

void DrawShow::finish() {
    if (!isPlaying()) return;
    _hurries = true;
    advance(0);
}

void DrawShow::update(float dt) { advance(dt); }

void DrawShow::entered() { ++gamesOnShow; }
void DrawShow::exiting() {
    --gamesOnShow;
    stop();
}

// The local references keep node, action and actor alive while callbacks run. The action begins
// here, not in play(), so its actor stays untouched until the first step.
void DrawShow::advance(float dt) {
    Ref<DrawShow> held = this; // its page may close with it
    Ref<Action> show = _show;
    Ref<Node> actor = _actor;
    if (!show) return;
    if (!std::exchange(_begun, true)) show->begin(*actor);
    _time += dt;
    bool isOver = _hurries || _time >= show->duration();
    show->at(*actor, isOver ? show->duration() : _time, isOver);
    // The step just made may have stopped this show or started another one; then its end is no
    // longer ours to report.
    if (!isOver || _show.get() != show.get()) return;
    // Copied because stop() clears _done. It is called last, when nothing is playing any more, so
    // it may start the next show itself.
    Callback<void()> done = _done;
    stop();
    done();
}

void DrawShow::sound(int id) const {
    if (!_hurries) the<AudioManager>().playAudio(id);
}

bool DrawShow::touch(const TouchEvent& event) {
    if (event.phase == TouchEvent::Ended) finish();
    return true;
}

void popUp(Node* prize, bool sounds) {
    constexpr float Time = .35f, Rays = 1.2f;
    constexpr int Rising = 7301; // marks the action
    // While it still grows its scale is a passing one, and a second call would take that for the
    // full size.
    if (prize->action(Rising)) return;
    float scale = prize->scale();
    Point middle = prize->box().middle();
    prize->scale(scale * .2f)->run(scaleTo(Time, scale)->ease("backOut")->tag(Rising));
    if (sounds) the<AudioManager>().playAudio(DrawSound::Won);
    if (!prize->parent()) return;
    auto* light = prize->parent()->add<Sprite>("image/benyuan_guangxiaodi.png")->scale(.3f)->z(prize->z() - 1);
    light->pos(middle);
    light->run(sequence({together({scaleTo(Time, 1.1f), rotateBy(Rays, 90), fadeOut(Rays)}), removeSelf()}));
}

} // namespace zk
