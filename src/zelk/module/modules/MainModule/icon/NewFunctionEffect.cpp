/*
 * Shows a new function's icon in the middle of the screen and flies it to its place in a bar.
 * open() fills in the options for a bar's icon and calls start(); a touch or the delay then leads
 * to moveOn(), and the end of the flight to end(). _node doubles as the sign that an effect is
 * running, so one runs at a time.
 */
#include "module/modules/MainModule/icon/NewFunctionEffect.h"

#include "core/EventManager.h"
#include "engine/Action.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Main.h"
#include "module/LayerManager.h"
#include "module/UIManager.h"
#include "module/modules/MainModule/icon/IconSet.h"
#include "state/player/FuncManager.h"

namespace zk {
namespace {

constexpr float ShownFor = 3, Flight = .5f;
constexpr std::string_view MaskName = "layerColorBg"; // of the show effect

} // namespace

// The nodes hang in a layer of the scene and would stay there after this object is gone.
NewFunctionEffect::~NewFunctionEffect() { stop(); }

void NewFunctionEffect::open(IconSet& icons, int id, const Bar& bar) {
    MainIcon* icon = icons.find(id);
    if (!icon || icon->cfg->openType != 1 || isRunning()) return;
    // A child has no place in the row, so it flies to the icon that opens it.
    MainIcon* place = icon->parentId ? icons.find(icon->parentId) : icon;
    bar.unfold();
    // The icon's place stays blank until the flying picture arrives; `done` shows the icon again.
    if (place == icon) icon->cell->visible(false);
    start({
        .name = "#main2plist/" + icon->cfg->name,
        .image = "#main2plist/" + icon->cfg->imageName,
        .reached = {bar.owner,
                    [icon, arrange = bar.arrange, opens = place == icon || bar.opensChildren] {
                        // Must come before arrange(): a closed function would leave the new icon
                        // out when the bar is laid out.
                        if (opens) the<FuncManager>().setFuncState(icon->cfg->funcId, true);
                        arrange();
                    }},
        .target = [place, placeOf = bar.placeOf] { return placeOf(*place); },
        .done = {bar.owner,
                 [icon, id] {
                     icon->cell->visible(true);
                     the<EventManager>().dispatchEvent(EventName::OPEN_MAIN_ICON_DONE, id);
                 }},
    });
}

bool NewFunctionEffect::start(Options options) {
    if (isRunning()) return false;
    _options = std::move(options);
    _node =
        the<LayerManager>().getLayer(LAYER::FRAME_LAYER)->add<Node>()->pos(the<Scene>().centre())->pin(.5f, .5f)->z(3);
    _plate = _node->add<Node>()->pos(0, 15);
    auto* glow = _plate->add<Sprite>("image/kaiqingxingongneng_beijinguang.png")->scale(1.1f)->pos(0, 20);
    glow->run(rotateBy(3, 360)->forever());
    _plate->add<Sprite>(_options.title)->pos(0, 130);
    _plate->add<Sprite9>("image/fenjie_heitiao.png", Size{120, 33})->pos(0, -40);
    _plate->add<Sprite>(_options.name)->pos(0, -40);
    _sprite = _node->add<Sprite>(_options.image)->pos(0, 40);
    the<UIManager>().addUIShowEffect(_node.get(), {this, &NewFunctionEffect::moveOn});
    // The delay runs on the plate, which moveOn() removes, so a touch ends the wait as well.
    _plate->run(sequence({delay(ShownFor), call({this, &NewFunctionEffect::moveOn})}));
    return true;
}

void NewFunctionEffect::moveOn() {
    // The touch and the delay both lead here; whichever comes second finds no plate and does
    // nothing.
    if (!_plate) return;
    std::exchange(_plate, nullptr)->remove();
    _node->removeChild(MaskName);
    // Makes room first, because the target asked for in the next step depends on how the icons
    // then stand.
    _options.reached();
    _sprite->run(sequence({moveTo(Flight, _node->fromScreen(_options.target()))->ease("sineOut"),
                           call({this, &NewFunctionEffect::end})}));
}

void NewFunctionEffect::end() {
    // The effect is cleared and the options are moved out before done() is called, so done() may
    // start another effect at once.
    stop();
    std::exchange(_options, {}).done();
}

void NewFunctionEffect::stop() {
    if (_node) _node->remove();
    _node = _plate = _sprite = nullptr;
}

} // namespace zk
