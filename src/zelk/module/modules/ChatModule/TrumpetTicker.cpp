/*
 * Scrolls the queued trumpets through the strip one at a time. start shows the front of `_waiting`
 * and sets a timer on the clip; ended drops that front and starts the next, or announces the end
 * and removes the strip. The front stays queued while it is on show, so hasEnded turns true just
 * when the last one is through.
 */
#include "module/modules/ChatModule/TrumpetTicker.h"

#include "core/EventManager.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/RichText.h"
#include "state/people/ChatManager.h"

namespace zk {
namespace {

constexpr Size Strip{686, 36}, View{600, 32};
constexpr float Speed = 90, More = 250; // a text takes as long as one that is so much longer at this speed
constexpr float Pause = .5f;
constexpr std::uint32_t Horn = 0x94100051, Glint = 0x94100052;
constexpr float HornWidth = 40;

} // namespace

TrumpetTicker::TrumpetTicker(const TrumpetEvent& first) : _waiting{first} {
    add<Sprite9>("#main2plist/zhujiemian_xitongtishitiao.png", Strip);
    add<Movie>(Glint)->addsLight()->pos(-View.width / 2, -21)->play(0);
    _clip = add<ClipNode>(View)->anchor(.5f, .5f)->pos(16, 0);
    onEnter({this, [this] {
                 // Entering again while the timer runs must not restart the text, hence the look
                 // at the clip's actions.
                 if (!hasEnded() && !_clip->hasActions()) start();
             }});
}

// From beyond the right end to beyond the left one, however long it is.
void TrumpetTicker::start() {
    const TrumpetEvent& trumpet = _waiting.front();
    // Set before the event, so that its listeners can already ask for the current trumpet.
    the<ChatManager>().setTrumpetId(trumpet.time);
    the<EventManager>().dispatchEvent(EventName::CHAT_PANEL_UPDATE_TRUMPET_MSG, true);
    _clip->removeChildren();
    auto* text = _clip->add<RichText>()->set(trumpet.msg)->anchor(0, .5f)->pos(View.width, View.height / 2);
    text->onLink({text, [](const LinkEvent& link) { the<ChatManager>().chatInfoLinkto(link.target); }});
    text->add<Movie>(Horn)->scale(.5f)->pos(-HornWidth / 2, -4)->play(0);
    // Moved on by the width of the horn, which hangs to the left of the text and would otherwise
    // start inside the view.
    text->x(View.width + HornWidth);
    // A text 200 wide takes (250 + 200) / 90 = 5 seconds from x = 640 to x = -200.
    float time = (More + text->width()) / Speed;
    text->run(moveXTo(time, -text->width()));
    // The timer runs on the clip because the text is removed when the next one starts.
    _clip->run(sequence({delay(time + Pause), call({this, &TrumpetTicker::ended})}));
}

void TrumpetTicker::ended() {
    // The time is the key for the manager's copy and is read from the front, so this precedes the
    // pop.
    the<ChatManager>().removeTrumpetData(_waiting.front().time);
    _waiting.pop_front();
    if (!_waiting.empty()) return start();
    the<EventManager>().dispatchEvent(EventName::CHAT_PANEL_UPDATE_TRUMPET_MSG, false);
    // Last, since the strip may be gone after it.
    remove();
}

} // namespace zk
