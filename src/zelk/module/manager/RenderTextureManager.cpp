/*
 * Paints nodes into pictures, one order at a time, and keeps the pictures by key. addToRender
 * queues an order and starts the timer, whose ticks call next. While _render is set it belongs to
 * the first order in the queue, which finish relies on. Once it is painted, finish stores its
 * picture, removes the node and tells whoever ordered it.
 */
#include "module/manager/RenderTextureManager.h"

#include "engine/draw/Picture.h"
#include "module/LayerManager.h"

namespace zk {
namespace {

constexpr std::string_view Timer = "render_texture";
constexpr float OutOfSight = -10000;

} // namespace

void RenderTextureManager::dispose() {
    the<SchedulerCaller>().removeCaller(Timer);
    // Orders still waiting are dropped without a call of their onDone.
    _orders.clear();
    _pictures.clear();
    if (_render) _render->remove();
    _render = nullptr;
    Disposable::dispose();
}

Ref<Picture> RenderTextureManager::getTexture(std::string_view key) const {
    auto found = _pictures.find(key);
    return found == _pictures.end() ? nullptr : found->second;
}

void RenderTextureManager::removeTexture(std::string_view key) {
    if (auto found = _pictures.find(key); found != _pictures.end()) _pictures.erase(found);
}

void RenderTextureManager::addToRender(std::string_view key, Size size, MakeContent makeContent, OnDone onDone) {
    _orders.push_back({std::string(key), size, std::move(makeContent), std::move(onDone)});
    if (!the<SchedulerCaller>().hasCaller(Timer))
        the<SchedulerCaller>().addCaller(Timer, {this, &RenderTextureManager::next}, 0, 0);
}

void RenderTextureManager::next() {
    if (_render && !_render->isPainted()) return;
    if (_render) finish();
    // Whatever is there already only has to be told.
    while (!_orders.empty()) {
        Order& order = _orders.front();
        // Of two orders for one key the second gets the picture of the first. As _render is empty
        // here, finish merely reports.
        if (getTexture(order.key)) {
            finish();
            continue;
        }
        Ref<Node> content = order.makeContent();
        if (content) {
            _render = the<LayerManager>()
                          .getLayer(LAYER::PLOT_LAYER)
                          ->add<RenderNode>(order.size)
                          ->pos(OutOfSight, 0)
                          ->clear({0, 0, 0, 0})
                          ->paint(content);
            return;
        }
        _orders.pop_front(); // nobody is left who wants it
    }
    the<SchedulerCaller>().removeCaller(Timer);
}

// The first order has its picture.
void RenderTextureManager::finish() {
    // Taken out of the queue before onDone runs, since that may add an order itself.
    Order order = std::move(_orders.front());
    _orders.pop_front();
    if (Ref<RenderNode> render = std::exchange(_render, nullptr)) {
        _pictures[order.key] = render->picture();
        render->remove();
    }
    order.onDone(order.key, getTexture(order.key));
}

} // namespace zk
