/*
 * Lays a turning sweep with a countdown over a button and keeps it under a name until it ends or
 * is cleared. The sweep's own end callback takes it off the map, so isRunning follows the map
 * alone.
 */
#include "module/modules/MainModule/ui/SkillCooldowns.h"

#include "base/Numbers.h"
#include "engine/Action.h"
#include "engine/DigitText.h"
#include "module/common/NodeUtil.h"

#include <cmath>

namespace zk {
namespace {

constexpr float Scale = .8f, Radius = 50, SecondsY = -20;
constexpr int MostSeconds = 100; // more are told in minutes

std::string timeText(float left) {
    int seconds = clampTo<int>(std::ceil(double(left)));
    // Whole minutes round down: 100 still shows as 100, 101 as 1f and 130 as 2f.
    return seconds > MostSeconds ? std::to_string(seconds / 60) + "f" : std::to_string(seconds);
}

} // namespace

void SkillCooldowns::start(std::string_view name, Node* button, double cdTime, float progress) {
    if (cdTime <= 0 || isRunning(name)) return;
    // The name is copied, since the callback runs long after the caller's view may be gone.
    auto ended = [this, name = std::string(name)] { _nodes.erase(name); };
    Node* sweep = NodeUtil::newSectorCDEffect(
        button, {.cdTime = float(cdTime), .abduce = Radius, .progress = progress, .done = {this, ended}});
    sweep->anchor(.5f, .5f)->pos(button->width() / 2, button->height() / 2)->scale(Scale)->z(1);
    _nodes.emplace(name, sweep);

    float seconds = std::ceil(float(cdTime));
    auto* text = sweep->add<DigitText>(timeText(seconds), NumCol::Battle_WHITE);
    text->anchor(.5f, .5f)->pos(Radius, Radius + SecondsY);
    text->run(change(seconds, seconds, 0, {text, [text](float left) { text->set(timeText(left)); }}));
}

void SkillCooldowns::clear(std::string_view name) {
    auto found = _nodes.find(name);
    if (found == _nodes.end()) return;
    found->second->remove();
    _nodes.erase(found);
}

void SkillCooldowns::clearAll() {
    // The map is emptied first, so a removal can't disturb the loop.
    for (auto& [name, node] : std::exchange(_nodes, {})) node->remove();
}

} // namespace zk
