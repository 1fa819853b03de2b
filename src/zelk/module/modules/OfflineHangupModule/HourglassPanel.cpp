#include "module/modules/OfflineHangupModule/HourglassPanel.h"

#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Clip.h"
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
constexpr float EmptySand = -180, SandRise = 175, FullMinutes = 1200;
constexpr std::uint32_t SandMovie = 0x98200001;

} // namespace

float HourglassPanel::sandHeight(std::int64_t seconds) {
    return EmptySand + SandRise * float(seconds / 60) / FullMinutes;
}

HourglassPanel::HourglassPanel(std::string_view title1, std::string_view title2, Callback<void()> close) {
    add<ColorLayer>(Color{0, 0, 0, 150})->onTap({this, [close] { close(); }});
    add<Sprite9>("image/gongchengzhan_di1.png", PanelSize)->onTouch({this, [](const TouchEvent&) {}});
    add<Button>("#common2plist/cm_but_guanbi_normal.png")
        ->pos(PanelSize.width / 2 - 8, PanelSize.height / 2 - 8)
        ->onTap({this, [close] { close(); }});
    add<Sprite>(title1)->pos(-70, 240);
    add<Sprite>(title2)->pos(75, 240);

    add<Sprite>("image/lixianguaji_diwen.png")->pos(Glass);
    add<Sprite>("image/lixianguaji_shalou.png")->pos(Glass)->scale(GlassScale);
    auto* clip = add<StencilNode>(new Sprite("image/jiqingdabao_boli.png"), .1f)->pos(Glass)->scale(GlassScale);
    _sand = clip->add<Node>()->pos(0, EmptySand);
    _sand->add<ColorLayer>(Color::rgb(0xe9b95f), Size{256, 320})
        ->pos(0, -85); // it reaches the glass's floor when there is none left
    _movie = ZelkUtil::playMovie({.movieName = SandMovie, .parent = _sand.get(), .loopTime = -1});

    add<Sprite9>("image/lixianguaji_shijiandi.png", Size{220, 38})->pos(Glass.x, -150);
    _time = add<Label>("", 20.f, Palette::COLOR_NEW_12)->anchor(.5f, .5f)->pos(Glass.x, -150);
    add<Sprite9>("image/gongchengzhan_di10.png", Size{PanelSize.width - 40, 80})->pos(0, -225);
}

HourglassPanel::~HourglassPanel() { _movie->dispose(); }

void HourglassPanel::setTime(std::string_view text) const { _time->text(text); }

void HourglassPanel::setSand(std::int64_t seconds, float time) {
    Point to{0, sandHeight(seconds)};
    if (time > 0) _sand->run(moveTo(time, to));
    else _sand->pos(to);
}

RichText* HourglassPanel::addPath(const std::string& text, Point at) {
    return add<RichText>(text, 18.f, Palette::COLOR_NEW_12)
        ->onLink({&the<LinkManager>(), [](const LinkEvent& link) { the<LinkManager>().gotoLink(link.target); }})
        ->anchor(.5f, .5f)
        ->pos(at);
}

} // namespace zk
