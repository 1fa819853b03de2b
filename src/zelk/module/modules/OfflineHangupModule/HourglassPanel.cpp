/*
 * Builds a window around an hourglass and leaves its content to the module that adds it. The
 * constructor places the fixed parts and starts the sand movie inside the glass; afterwards the
 * owner sets the time text and the sand separately, so it has to keep the two in step. Closing is
 * left to the owner through the callback.
 */
#include "module/modules/OfflineHangupModule/HourglassPanel.h"

#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/LinkManager.h"
#include "module/util/Palette.h"

namespace zk {
namespace {

constexpr Size PanelSize{940, 560};
constexpr Point Glass{-300, 40};
constexpr float GlassScale = .85f;
constexpr std::uint32_t SandMovie = 0x98200001;

} // namespace

HourglassPanel::HourglassPanel(std::string_view title1, std::string_view title2, Callback<void()> close) {
    add<ColorLayer>(Color{0, 0, 0, 150})->onTap({this, [close] { close(); }});
    add<Sprite9>("image/gongchengzhan_di1.png", PanelSize)->onTouch({this, [](const TouchEvent&) {}});
    // Places count from the middle of the panel: the button stands at 462, 272, just inside the
    // upper right corner.
    add<Button>("#common2plist/cm_but_guanbi_normal.png")
        ->pos(PanelSize.width / 2 - 8, PanelSize.height / 2 - 8)
        ->onTap({this, [close] { close(); }});
    add<Sprite>(title1)->pos(-70, 240);
    add<Sprite>(title2)->pos(75, 240);

    add<Sprite>("image/lixianguaji_diwen.png")->pos(Glass);
    add<Sprite>("image/lixianguaji_shalou.png")->pos(Glass)->scale(GlassScale);
    _glass = add<Hourglass>()->pos(Glass)->scale(GlassScale);
    // The movie repeats without end, so the panel keeps its player and disposes of it in the
    // destructor.
    _movie = ZelkUtil::playMovie({.movieName = SandMovie, .parent = _glass->sand(), .loopTime = -1});

    add<Sprite9>("image/lixianguaji_shijiandi.png", Size{220, 38})->pos(Glass.x, -150);
    _time = add<Label>("", 20.f, Palette::COLOR_NEW_12)->anchor(.5f, .5f)->pos(Glass.x, -150);
    add<Sprite9>("image/gongchengzhan_di10.png", Size{PanelSize.width - 40, 80})->pos(0, -225);
}

HourglassPanel::~HourglassPanel() { _movie->dispose(); }

void HourglassPanel::setTime(std::string_view text) const { _time->text(text); }

// The text is centred on the given point. It is returned so that a caller can change that, as
// offLineShowModule does to line it up on the left.
RichText* HourglassPanel::addPath(const std::string& text, Point at) {
    return add<RichText>(text, 18.f, Palette::COLOR_NEW_12)
        ->onLink({&the<LinkManager>(), [](const LinkEvent& link) { the<LinkManager>().gotoLink(link.target); }})
        ->anchor(.5f, .5f)
        ->pos(at);
}

} // namespace zk
