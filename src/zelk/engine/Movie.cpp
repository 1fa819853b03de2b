/*
 * Turns a movie's name, action and direction into something drawable and steps it through time.
 * Setting a movie asks the entry source for timing and box, then looks for the frames of a sheet,
 * then for the drawn pictures of its family. Drawing falls back in that same order, and at last to
 * a glow or an outline. One frame counter, which starts at 1, serves all these ways, and the
 * update moves it on while the movie plays. The player wraps a movie in a container node and ties
 * its end to a completion callback and, if asked, to its own removal.
 */
#include "engine/Movie.h"

#include "base/Format.h"
#include "base/Instance.h"
#include "base/Log.h"
#include "engine/MovieHands.h"

#include <algorithm>
#include <charconv>
#include <numbers>

namespace zk {
namespace {

// The highest hexadecimal digit decides: 0x80000001 gives 8 and is an effect, 0x7FFFFFFF gives 7
// and is not.
bool isEffect(std::uint32_t id) { return id >> 28 >= 8; }

constexpr std::string_view HeldPictures = "figure/held-";

void drawHeld(Canvas& canvas, const Affine& person, const Picture& picture, const HandPlace& hand, bool isMirrored,
              const Paint& paint) {
    // Hand angles grow downward, so the sign is turned: 90 gives along 0 and up -1, and the
    // picture's x axis points down. Mirroring negates just the x parts of the matrix.
    float angle = -hand.angle * std::numbers::pi_v<float> / 180, side = isMirrored ? -1.f : 1.f;
    float along = std::cos(angle), up = std::sin(angle);
    Size size = picture.size;
    canvas.picture(picture, person * Affine{side * along, up, side * -up, along, side * hand.x, -hand.y},
                   {-size.width / 2, -size.height / 2, size.width, size.height}, paint);
}

std::uint32_t readHex(std::string_view text) {
    // from_chars takes no "0x" of its own. Text that is no number, or one beyond 32 bits, leaves
    // the id at 0.
    if (text.starts_with("0x") || text.starts_with("0X")) text.remove_prefix(2);
    std::uint32_t id = 0;
    std::from_chars(text.data(), text.data() + text.size(), id, 16);
    return id;
}

} // namespace

MovieName::MovieName(std::string_view text) {
    // Of "animation/0A000001/0A000001_4_2" the part behind the last slash is read: number
    // 0x0A000001, action 4, direction 2.
    if (std::size_t slash = text.rfind('/'); slash != std::string_view::npos) text.remove_prefix(slash + 1);
    std::size_t first = text.find('_');
    _id = readHex(text.substr(0, first));
    if (first == std::string_view::npos) return;
    // The reading stops at the second underscore by itself, so the text needs no cut there.
    std::from_chars(text.data() + first + 1, text.data() + text.size(), _action);
    if (std::size_t second = text.find('_', first + 1); second != std::string_view::npos)
        std::from_chars(text.data() + second + 1, text.data() + text.size(), _direction);
}

std::string MovieName::digits() const { return format("%08X", _id); }

Movie::Movie(const MovieName& name, int action, int direction) { set(name, action, direction); }

void Movie::set(const MovieName& name, int action, int direction) {
    // Poses outlive a change of action, as they stand in for pictures that are not drawn yet.
    // Those of another figure must not.
    if (name.id() != _name.id()) _poses.clear();
    _name = name;
    // A 0 asks for what the name tells. If that is 0 too, the source chooses.
    if (!action) action = name.action();
    if (!direction) direction = name.direction();
    _entry = source(name, action, direction);
    _frames.clear();
    auto& pictures = the<PictureCache>();
    std::string sheet = "animation/" + name.digits() + "/" + _entry.plistName + "/";
    // The first picture tells whether the sheet is there; the frame list then gives the numbers
    // and their order.
    if (!_entry.plistName.empty() && pictures.exists(sheet + "1.png"))
        for (int frame : _entry.frameList) _frames.push_back(pictures.get(sheet + std::to_string(frame) + ".png"));
    _art = {};
    if (_frames.empty())
        _art = MovieArt::find(name.id(), action ? action : _entry.action, direction ? direction : _entry.direction);
    for (const Ref<Picture>& picture : _art.frames)
        if (std::ranges::find(_poses, picture) == _poses.end()) _poses.push_back(picture);
    _time = 0;
    _frame = 1;
    _held = false;
    needsUpdate(_playing); // it may have rested on a still picture
    redraw();
}

Rect Movie::box() const {
    const MovieLook* look = _art.frames.empty() ? nullptr : MovieArt::look(_name.id());
    // Without a drawn picture or a head height the box of the entry counts. Otherwise it is 60
    // percent of the picture's width: 200 wide at scale 1.5 gives 180.
    if (!look || look->head <= 0) return _entry.rect;
    return {0, 0, _art.frames.front()->size.width * _art.scale * .6f, look->head * _art.scale};
}

// The pictures share the time of all frames evenly.
std::size_t Movie::artFrame() const {
    // With 4 pictures and 12 frames, frames 1 to 3 give picture 0, frame 4 gives 3 * 4 / 12 = 1
    // and frame 12 gives 3. There must be a picture, or count - 1 would wrap around.
    std::size_t count = _art.frames.size(), all = std::size_t(std::max(1, _entry.totalFrame));
    return std::min(count - 1, std::size_t(_frame - 1) * count / all);
}

// Large pictures are drawn beside the frames. Until one is there, the figure stays as it was.
const Picture& Movie::pose() const {
    const Picture& picture = *_art.frames[artFrame()];
    auto drawn = std::ranges::find_if(_poses, [](const Ref<Picture>& pose) { return bool(pose->texture); });
    return picture.texture || drawn == _poses.end() ? picture : **drawn;
}

float Movie::secondsAFrame() const {
    constexpr float Shortest = .005f; // whatever a table or a caller asks for
    // A play time that was set goes before the table's rate. The lower bound also limits the steps
    // that update takes to catch up after a long pause.
    return std::max(Shortest, _playTime > 0 ? _playTime : _entry.frameRate > 0 ? 1 / _entry.frameRate : 1);
}
Movie* Movie::playTime(float seconds) { return _playTime = seconds, this; }
Movie* Movie::addsLight(bool to) { return _light = to, redraw(), this; }

void Movie::play(int loops, Callback<void()> done) {
    _loops = std::max(0, loops);
    _done = std::move(done);
    _time = 0;
    if (_frame >= _entry.totalFrame) restep(); // after an end, from the beginning
    goOn();
}

void Movie::stop() {
    // A second stop must not forget that the first one interrupted something.
    _held = _held || _playing;
    _playing = false;
    needsUpdate(false);
}

void Movie::goOn() {
    // Frame, time, loops and callback stay as they are, so a held movie resumes where it stopped.
    _held = false;
    _playing = true;
    needsUpdate(true);
}

void Movie::gotoFrame(int frame) {
    // The inner max keeps the upper bound from falling below 1, which clamp requires.
    _frame = std::clamp(frame, 1, std::max(1, _entry.totalFrame));
    _time = 0;
    redraw();
}

void Movie::update(float dt) {
    if (!_playing) return;
    // A still picture that plays for ever needs nobody to look after it.
    if (_entry.totalFrame <= 1 && _loops == 0) return needsUpdate(false);
    // A single picture counts .1 seconds a loop, so three loops end after .3 seconds and still
    // call back.
    float length = _entry.totalFrame <= 1 ? .1f : secondsAFrame();
    _time += dt;
    while (_time >= length && _playing) {
        // The rest is carried over: at 12 frames a second, a dt of .2 makes two steps and leaves
        // about .033.
        _time -= length;
        if (_frame < _entry.totalFrame) {
            // With 2 loops the first end leaves 1 and rewinds, the second leaves 0 and finishes on
            // the last frame.
            ++_frame;
        } else if (_loops == 0 || --_loops > 0) {
            _frame = 1;
        } else {
            stop();
            // Stopping has just marked it as held, but a movie at its end must start anew when it
            // is played again.
            _held = false;
            // The callback is taken out before it runs, since it may call play and store a new
            // one. Nothing of the movie is touched afterwards.
            Callback<void()> done = std::exchange(_done, {});
            done();
            return;
        }
        redraw();
    }
}

void Movie::draw(Canvas& canvas, const Affine& place, const Paint& paint) {
    Paint own = paint;
    if (_light) own.blend = Blend::Add;
    if (!_frames.empty()) {
        // A sheet with fewer pictures than the entry has frames rests on its last one.
        const Picture& picture = *_frames[std::min(std::size_t(_frame), _frames.size()) - 1];
        canvas.picture(picture, place,
                       {_entry.rect.x - picture.size.width / 2, _entry.rect.y, picture.size.width, picture.size.height},
                       own);
    } else if (!_art.frames.empty()) {
        const Picture& picture = pose();
        float lift = artFrame() % 2 ? _art.hop : 0;
        Size size{picture.size.width * _art.scale, picture.size.height * _art.scale};
        if (picture.path.starts_with(HeldPictures)) {
            bool isBack = _entry.direction >= 4 && _entry.direction <= 6;
            // The hand is looked up with the same picture index as the person's pose, so both move
            // in step. Without a hand nothing is drawn.
            const HandPlace* hand = findHand(_entry.action, isBack, artFrame());
            if (hand) drawHeld(canvas, place, picture, *hand, _art.mirrored, own);
            return;
        }
        canvas.picture(picture, place, {-size.width / 2, (lift - _art.foot) * _art.scale, size.width, size.height}, own,
                       _art.mirrored);
    } else if (isEffect(_name.id())) {
        drawEffect(canvas, place, own);
    } else if (_name) {
        drawFigure(canvas, place, own);
    }
    if (DEBUG > 0 && _entry.isKnown) drawMarks(canvas, place, paint);
}

// The outline breathes, and leans into what it does.
void Movie::drawFigure(Canvas& canvas, const Affine& place, const Paint& paint) const {
    Ref<Picture> figure = the<PictureCache>().get("art/figure.png");
    // The share stays below 1, so the last frame leads smoothly back to the first. Of 12 frames,
    // the 4th has a share of .25 and the full wave.
    float share = float(_frame - 1) / float(std::max(1, _entry.totalFrame));
    float wave = std::sin(share * 2 * std::numbers::pi_v<float>);
    float lean = _entry.action <= 2 ? 0 : wave * .08f;
    Rect box = _entry.rect;
    // Lean and stretch grow with the height, so the feet at y = 0 stay put.
    Affine moved = place * Affine{1, 0, lean, 1 + wave * .012f, 0, 0};
    canvas.picture(*figure, moved, {box.x - box.width / 2, box.y, box.width, box.height}, paint, _entry.direction > 4);
}

void Movie::drawEffect(Canvas& canvas, const Affine& place, const Paint& paint) const {
    Ref<Picture> glow = the<PictureCache>().get("art/light.png");
    float share = float(_frame - 1) / float(std::max(1, _entry.totalFrame));
    // Half a sine: faint at the start, strongest in the middle.
    float swell = std::sin(share * std::numbers::pi_v<float>);
    Paint own = paint;
    own.blend = Blend::Add;
    own.alpha *= .12f + .4f * swell;
    float side = _entry.rect.width * (.82f + .18f * swell);
    canvas.picture(*glow, place,
                   {_entry.rect.x - side / 2, _entry.rect.y + (_entry.rect.height - side) / 2, side, side}, own);
}

void Movie::drawMarks(Canvas& canvas, const Affine& place, const Paint& paint) const {
    Paint mark = paint;
    auto bar = [&](Color color, float x, float y, float width, float height) {
        mark.tint = color;
        canvas.fill(place, {x, y, width, height}, mark);
    };
    auto [x, y, width, height] = _entry.rect;
    Color frame = _frame == _entry.trigger && _entry.totalFrame > 1 ? Color::rgb(0xe04030) : Color::rgb(0x4070a0);
    x -= width / 2;
    for (float side : {y, y + height}) bar(frame, x, side, width, 1);
    for (float side : {x, x + width}) bar(frame, side, y, 1, height);
    if (_entry.namePosition) bar(Color::rgb(0x209040), _entry.namePosition->x - 20, _entry.namePosition->y, 40, 2);
    if (_entry.mountPosition) bar(Color::rgb(0xc07010), _entry.mountPosition->x - 20, _entry.mountPosition->y, 40, 2);
}

// ---- the player

MoviePlayer::MoviePlayer(const MovieName& name, int action, int direction)
    : _container(new Node), _movie(new Movie(name, action, direction)) {
    _container->addChild(_movie.get());
}
MoviePlayer::~MoviePlayer() = default;

// One that removes itself does so also when nobody has kept its player.
Callback<void()> MoviePlayer::atEnd() {
    if (!playEndRemove) return {this, &MoviePlayer::ended};
    Node* container = _container.get();
    return {container, [container, player = Weak<MoviePlayer>(this), done = completeFunc] {
                // A living player ends in its usual way. Otherwise the container is removed here,
                // and the callback that was copied when play began is called.
                if (player.get()) return player.get()->ended();
                container->remove();
                done();
            }};
}

void MoviePlayer::play() {
    // Going on keeps the loops and the callback of the earlier play.
    if (_movie->isHeld()) return _movie->goOn();
    _movie->play(loops, atEnd());
}

void MoviePlayer::gotoAndPlay(int frame) {
    // Play comes first, because it rewinds a movie that stands at its end and would undo the
    // chosen frame.
    _movie->play(loops, atEnd());
    _movie->gotoFrame(frame);
}

void MoviePlayer::setMovieName(const MovieName& name, int action, int direction) {
    _movie->set(name, action, direction);
}

void MoviePlayer::ended() {
    // Disposing or the callback may drop the last reference to the player, so one is kept until
    // the end.
    Ref<MoviePlayer> held = this;
    Callback<void()> done = completeFunc;
    if (playEndRemove) dispose();
    done();
}

void MoviePlayer::dispose() {
    if (isDisposed()) return;
    // Marked before the rest, so that a nested call returns at once.
    markDisposed();
    _movie->stop();
    _container->remove();
}

} // namespace zk
