/*
 * Draws the tutorial's two overlays: a dark layer with a hole in it, and a speaker with a speech
 * box. The hole lives in two phases told apart by _pulsing: step first shrinks it from the
 * screen's size to the control, then lets it grow and shrink there. Each change goes through
 * drawHole, which also records the place and size that the touch test reads. The speaker is built
 * once, and say then changes only its place and text.
 */
#include "module/common/GuideNodes.h"

#include "engine/Clip.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/common/ZelkUtil.h"
#include "module/util/Palette.h"

namespace zk {
namespace {

constexpr float BeyondScreen = 50;  // the hole begins that much larger than the screen
// A hole 100 wide lets touches through up to 35 to each side of its middle, so its outer rim still
// counts as beside it.
constexpr float ThroughPart = .35f; // of the hole to each side of its middle lets touches through
constexpr Size SpeechSize{280, 100};
constexpr float SpeechWidth = 210, SpeechMargin = 40, SpeechFont = 20;

} // namespace

Spotlight::Spotlight(const SpotlightOptions& options) {
    Size screen = the<Scene>().size();
    size(screen);
    // Must exist before start, which paints into it at once.
    _render = add<RenderNode>(screen)->pos(the<Scene>().centre());
    start(options);
}

void Spotlight::start(const SpotlightOptions& options) {
    _options = options;
    // Copied into strings because the options hold only views, and the shape is read again at
    // every redraw.
    _shape = options.file1, _edge = options.file2;
    // A frame from an earlier start is only hidden, so a later one with an edge can use it again.
    if (_frame) _frame->visible(!_edge.empty());
    if (!_edge.empty()) {
        if (!_frame) _frame = add<Sprite9>(_edge);
        _frame->picture(_edge);
    }
    _shrunk = _growth = 0, _direction = 1, _pulsing = false;
    // There is nothing to shrink here, so the second phase is set at once: takesTouches and move
    // both go by it.
    if (options.still) {
        _pulsing = true;
        return drawHole(options.at, options.size);
    }
    drawHole(the<Scene>().centre(), {width() + BeyondScreen, height() + BeyondScreen});
    onFrame({this, &Spotlight::step});
}

void Spotlight::move(Point at, Size size) {
    _options.at = at, _options.size = size;
    // While the hole still closes in, the new target is enough, as the next step reads it.
    // Afterwards it is redrawn here with the growth it has, so the breathing doesn't jump.
    if (_pulsing) drawHole(at, {size.width + _growth, size.height + _growth});
}

void Spotlight::drawHole(Point at, Size size) {
    _holeAt = at, _holeSize = size;
    Ref<Node> hole;
    if (_options.still) hole = (new Sprite(_shape))->size(size)->pos(at)->blend(Blend::Erase);
    else hole = (new Sprite9(_shape, size))->pos(at)->blend(Blend::Erase);
    // The layer is filled anew first, otherwise the holes of earlier frames would stay open.
    _render->clear(_options.color)->paint(hole);
    if (_frame) _frame->size(size)->pos(at);
}

Rect Spotlight::hole() const {
    return {_holeAt.x - _holeSize.width / 2, _holeAt.y - _holeSize.height / 2, _holeSize.width, _holeSize.height};
}

void Spotlight::step(float dt) {
    if (!_pulsing) {
        // The lower bound keeps a time of 0 from dividing by zero; the hole then closes within
        // about a frame.
        _shrunk = std::min(1.f, _shrunk + dt / std::max(_options.time2, .001f));
        float left = 1 - _shrunk;
        Point centre = the<Scene>().centre();
        // With _shrunk at .5, a hole that goes from 1050 to 100 wide is 100 + 950 * .5 = 575 wide,
        // and its middle is half way to the control.
        drawHole(centre + (_options.at - centre) * _shrunk,
                 {_options.size.width + (width() + BeyondScreen - _options.size.width) * left,
                  _options.size.height + (height() + BeyondScreen - _options.size.height) * left});
        _pulsing = _shrunk >= 1;
        return;
    }
    _growth += _options.length / std::max(_options.time, .001f) * _direction * dt;
    // The direction turns at either end before the clamp takes back the overshoot. A length of 20
    // and a time of .5 give 40 units a second.
    if (_growth >= _options.length || _growth <= 0) _direction = _growth <= 0 ? 1 : -1;
    _growth = std::clamp(_growth, 0.f, _options.length);
    drawHole(_options.at, {_options.size.width + _growth, _options.size.height + _growth});
}

bool Spotlight::touch(const TouchEvent& event) {
    if (event.phase != TouchEvent::Began) return true;
    // False leaves the touch to what lies below. Only its beginning is tested; later phases that
    // arrive here are kept.
    if (letsThrough(event.at)) return false;
    _options.callback();
    return true;
}

bool Spotlight::letsThrough(Point screen) const {
    Point at = fromScreen(screen) - _holeAt;
    return std::abs(at.x) < _holeSize.width * ThroughPart && std::abs(at.y) < _holeSize.height * ThroughPart;
}

GuideHuman::GuideHuman(const GuideHumanOptions& options) {
    pos(options.humanPos);
    _box = add<Sprite9>(options.bgImg, SpeechSize)->anchor(.4f, 1)->pos(5, 50)->visible(!options.isNotShowText);
    if (options.spine)
        _movie = ZelkUtil::playMovie({.movieName = options.spine,
                                      .parent = this,
                                      .x = options.spinePos.x,
                                      .y = options.spinePos.y,
                                      .action = options.action,
                                      .loopTime = -1,
                                      .scaleX = options.humanScale.x,
                                      .scaleY = options.humanScale.y});
    else
        add<Sprite>("image/hecheng_juese.png")
            ->anchor(.5f, 0)
            ->scale(.56f)
            ->pos(-150, -80)
            ->visible(!options.isNotShowHuman);
    _text = add<RichText>("", SpeechFont, Palette::COLOR_NEW_5)
                ->wrap(SpeechWidth)
                ->align(Align::Centre)
                ->anchor(.5f, .5f)
                ->pos(35, 0)
                ->visible(!options.isNotShowText);
    setText(options);
}

GuideHuman::~GuideHuman() {
    // The movie was started by this object, so it has to be disposed with it.
    if (_movie) _movie->dispose();
}

void GuideHuman::say(const GuideHumanOptions& options) {
    pos(options.humanPos);
    setText(options);
}

void GuideHuman::setText(const GuideHumanOptions& options) {
    if (auto* runs = std::get_if<std::vector<TextRun>>(&options.text)) _text->set(*runs);
    else _text->set(std::get<std::string>(options.text), SpeechFont);
    // The box grows with a long text, around the same middle.
    float height = std::max(SpeechSize.height, _text->height() + SpeechMargin);
    // The box hangs from its top edge, so half the height as y keeps its middle at 0, where the
    // text sits. A text 90 high gives a box of 130 at y 65.
    _box->size(SpeechSize.width, height)->y(height / 2);
}

} // namespace zk
