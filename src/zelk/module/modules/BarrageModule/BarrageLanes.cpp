/*
 * Flies lines of text over the screen, at most one entering per lane. add puts a line at the end
 * of a queue, and showNext hands lines from its front to the lanes that are not busy. start gives
 * the line a flyer, from the spare ones if possible, and its actions carry it across until land
 * takes it off and keeps it for reuse.
 */
#include "module/modules/BarrageModule/BarrageLanes.h"

#include "engine/Action.h"
#include "engine/Scene.h"
#include "module/common/UIUtilWidgets.h"
#include "protocol/GameEnum.h"

namespace zk {
namespace {

constexpr float Beyond = 50, Gap = 100, FromTop = 95, Height = 26, Padding = 40;
constexpr float Radius = 37.5f;
constexpr Point HeadPlace{-7, 12};
constexpr std::size_t MostWaiting = 200;
constexpr float Speed = ENUM::GOLDBATTLE_DEFINE::BARRAGE_SPEED;

} // namespace

BarrageLanes::Flyer::Flyer() {
    ground = add<Sprite9>("image/kuafuzhenba_tanmudi.png", Size{200, Height})->anchor(0, 0);
    frame = add<Sprite9>("image/kuafuzhenba_tanmuliangkuang.png", Size{200, Height})->anchor(0, 0);
    text = add<RichText>("", 20)->anchor(0, .5f)->pos(Padding / 2, Height / 2);
    head = add<Node>()->scale(.5f)->pos(HeadPlace);
    portrait = head->add<RoundPicture>("image/cm_null.png", Radius);
    portraitFrame = head->add<Sprite>();
}

// Flyers are reused, so the size, the frame and the head are set for each line. Without a sender
// the old portrait stays in place but hidden.
void BarrageLanes::Flyer::show(const BarrageLine& line) {
    text->set(line.text);
    size(text->width() + Padding, Height);
    ground->size(size());
    frame->size(size())->visible(line.isOwn);
    head->visible(line.sender.has_value());
    if (!line.sender) return;
    portrait->picture(UIUtil::getPlayerHead(line.sender->playerId, false, line.sender->career));
    portraitFrame->picture(UIUtil::getPictureFrame(line.sender->playerId, false, line.sender->career));
}

void BarrageLanes::add(BarrageLine line) {
    // When 200 lines wait already, the new one is dropped and the older ones keep their turn.
    if (line.text.empty() || _waiting.size() >= MostWaiting) return;
    _waiting.push_back(std::move(line));
    showNext();
}

void BarrageLanes::showNext() {
    for (std::size_t lane = 0; lane < _busy.size() && !_waiting.empty(); ++lane) {
        if (_busy[lane]) continue;
        BarrageLine line = std::move(_waiting.front());
        _waiting.pop_front();
        start(lane, line);
    }
}

// A lane is free again as soon as its line is wholly on the screen.
void BarrageLanes::start(std::size_t lane, const BarrageLine& line) {
    Ref<Flyer> flyer;
    if (_spare.empty()) {
        flyer = new Flyer;
    } else {
        flyer = _spare.front();
        _spare.pop_front();
    }
    Size screen = the<Scene>().size();
    flyer->show(line);
    // Lanes lie a sixteenth of the height apart. At a height of 640 the first is at 640 - 95 - 40
    // = 505 and the twelfth at 65.
    flyer->pos(screen.width + Beyond, screen.height - FromTop - float(lane + 1) * screen.height / 16);
    addChild(flyer.get());
    _busy[lane] = true;
    ++_flying;
    // On a screen 1000 wide, a flyer of 200 starts at 1050 and first moves 300, so its tail is at
    // 950. The second move of 950 brings the tail to 0, just off the screen.
    float in = flyer->width() + Gap;
    flyer->run(sequence({moveBy(in / Speed, {-in, 0}),
                         call({this,
                               [this, lane] {
                                   showNext();
                                   _busy[lane] = false;
                               }}),
                         moveBy((screen.width + Beyond) / Speed, {Beyond - screen.width, 0}),
                         call({this, [this, flyer = flyer.get()] { land(flyer); }})}));
}

// The Ref is held by value, so the flyer lives on when detach takes it from its parent.
void BarrageLanes::land(Ref<Flyer> flyer) {
    flyer->stopActions();
    flyer->detach();
    _spare.push_back(flyer);
    --_flying;
}

void BarrageLanes::clearScreen() {
    // A copy, because land detaches each child while the loop runs. Only start adds children, so
    // all of them are Flyers.
    std::vector<Ref<Node>> all = children();
    for (const Ref<Node>& one : all) land(static_cast<Flyer*>(one.get()));
    // Stopping the actions also stops the calls that would have freed the lanes, so they are freed
    // here.
    _busy = {};
}

} // namespace zk
