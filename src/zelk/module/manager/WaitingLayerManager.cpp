/*
 * Keeps a list of who waits and until when, and holds one layer over the screen as long as the
 * list is not empty. Opening, closing and the timer each change the list and then call show, which
 * alone creates or removes the layer and ends the timer.
 */
#include "module/manager/WaitingLayerManager.h"

#include "engine/Action.h"
#include "engine/Scene.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "module/LayerManager.h"

#include <limits>

namespace zk {

ZK_MANAGER(WaitingLayerManager)

namespace {

constexpr std::string_view Timer = "WaitingLayerManager_timeout";
constexpr float ShowDelay = .5f; // a short wait is not worth an icon
constexpr int OverAll = 90000;

} // namespace

void WaitingLayerManager::registerAll(bool isRegister) {
    addEvent(EventName::OPEN_WAITING_LAYRE, &WaitingLayerManager::onOpen, isRegister);
    addEvent(EventName::CLOSE_WAITING_LAYER, &WaitingLayerManager::onClose, isRegister);
}

void WaitingLayerManager::onOpen(const WaitingLayerEvent& event) {
    // Asking again under the same info replaces the deadline and does not count twice, so one
    // close is enough. Without a positive waitTime the entry can't run out and stands until it is
    // closed.
    _waiting[event.info] =
        event.waitTime > 0 ? the<Clock>().running() + event.waitTime : std::numeric_limits<double>::infinity();
    the<SchedulerCaller>().addCaller(Timer, {this, &WaitingLayerManager::onSecond}, 0, .25);
    show();
}

void WaitingLayerManager::onClose(const WaitingLayerEvent& event) {
    _waiting.erase(event.info);
    show();
}

void WaitingLayerManager::onSecond() {
    std::erase_if(_waiting, [now = the<Clock>().running()](const auto& entry) { return entry.second <= now; });
    show();
}

void WaitingLayerManager::show() {
    if (_waiting.empty()) {
        the<SchedulerCaller>().removeCaller(Timer);
        if (_layer) _layer->remove();
        _layer = nullptr;
        return;
    }
    if (_layer) return;
    _layer = the<LayerManager>()
                 .getLayer(LAYER::PLOT_LAYER)
                 ->add<ColorLayer>(Color{0, 0, 0, 0})
                 ->pos(the<Scene>().centre())
                 ->pin(.5f, .5f)
                 ->z(OverAll);
    _layer->onTouch({this, [](const TouchEvent&) {}});
    // The layer takes touches from the start; only the sign waits for its delay.
    auto* sign = _layer->add<Node>()->pos(_layer->width() / 2, _layer->height() / 2)->visible(false);
    sign->add<Sprite9>("#main2plist/zhujiemian_kaiqidi.png", Size{150, 130})->pos(0, -26);
    sign->add<Sprite>("image/teshuchuangkou_jiazai.png")->run(rotateBy(1, 360)->forever());
    sign->add<Sprite>("word/teshuchuangkou_dengdaishuju.png")->pos(0, -60);
    // The zk:: is needed: in here a plain show would find the member function and not the action.
    sign->run(sequence({delay(ShowDelay), zk::show()}));
}

} // namespace zk
