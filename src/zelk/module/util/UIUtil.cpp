/*
 * Small helpers that change nodes in place: the red dot, a move to another parent, grey, vertical
 * words and short scale or shake actions. The red dot is found again by its name and the shake by
 * its tag, so repeated calls don't pile them up.
 */
#include "module/util/UIUtil.h"

#include "base/Utf8.h"
#include "engine/Action.h"
#include "engine/Sprite.h"

namespace zk::UIUtil {

Ref<Node> createRedState() { return (new Sprite("#main2plist/zhujiemian_hongdian.png"))->name(RedDotName); }

void updateObjRedWid(Node* node, bool state, std::optional<Point> offset, bool pulses) {
    if (!node) return;
    Node* dot = node->child(RedDotName);
    if (!state) {
        if (dot) dot->remove();
        return;
    }
    if (!dot) {
        Ref<Node> made = createRedState();
        node->addChild(made.get(), 100);
        dot = made.get();
        // Only a new dot begins to pulse; for one that is already there the argument changes
        // nothing.
        if (pulses) dot->run(sequence({scaleTo(.35f, 1.35f), scaleTo(.35f, 1)})->forever());
    }
    Point corner{node->width() - 6, node->height() - 6};
    dot->pos(offset ? Point{node->width() / 2 + offset->x, node->height() / 2 + offset->y} : corner);
}

void reAddToNode(Node* node, Node* target) {
    if (!node || !target || node->parent() == target) return;
    // Must come before addChild(), while the old parent can still convert the position.
    if (node->parent()) node->pos(node->parent()->toNode(node->pos(), *target));
    target->addChild(node);
}

void setGray(Node* node, bool grey, bool all) {
    if (node) node->grey(grey, all);
}

std::string wordVertical(std::string_view text) {
    std::string made;
    // Steps by whole characters, as a cut inside one of several bytes would break the text.
    for (std::size_t at = 0; at < text.size(); at += utf8::length(text, at))
        made.append(at ? "\n" : "").append(text, at, utf8::length(text, at));
    return made;
}

void ranScaleAction(Node* node) { node->run(sequence({scaleTo(.1f, 1.2f), scaleTo(.1f, 1)})); }
void runReleaseAction(Node* node, float most, float least, float time) {
    node->run(sequence({scaleTo(time, most), scaleTo(time, least), scaleTo(time, 1)}));
}

void ranRotationAction(Node* node, float restTime, float shakeTime) {
    constexpr int ShakeTag = 0x5a4b;
    // One swing takes 1 + 2 + 1 steps and runs twice, so 8 steps fill shakeTime: at 1 second a
    // step is .125.
    float step = shakeTime / 8;
    auto shake = sequence({rotateTo(step, 10), rotateTo(step * 2, -10), rotateTo(step, 0)})->times(2);
    node->stopAction(ShakeTag);
    node->run((restTime < 0 ? shake : sequence({shake, delay(restTime)})->forever())->tag(ShakeTag));
}

} // namespace zk::UIUtil
