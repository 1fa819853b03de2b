/*
 * Keeps up to two movies beside a player and moves them to his other side when he turns round.
 * show() decides which movies there are, follow() tells what he does, and both use place() to set
 * pose and position. The last action and direction are remembered, so a newcomer starts in the
 * right pose.
 */
#include "module/modules/WorldModule/Followers.h"

#include "engine/Action.h"
#include "module/common/ZelkUtil.h"
#include "protocol/ObjDef.h"

namespace zk {
namespace {

// In the order of the movies in show(): first the pet, then the magic weapon.
constexpr Point Places[] = {{-118, 8}, {-104, 140}}; // behind one who looks to the right
constexpr float CatchUp = .3f;

bool looksLeft(int direction) { return direction >= 2 && direction <= 4; }

} // namespace

Followers::~Followers() {
    for (Follower& one : _all)
        if (one.player) one.player->dispose();
}

void Followers::show(std::uint32_t pet, std::uint32_t magicWeapon) {
    const std::uint32_t movies[] = {pet, magicWeapon};
    for (std::size_t i = 0; i < _all.size(); ++i) {
        Follower& one = _all[i];
        // The new number is stored while the old one is compared, so an unchanged follower is not
        // restarted.
        if (std::exchange(one.movie, movies[i]) == movies[i]) continue;
        if (one.player) std::exchange(one.player, nullptr)->dispose();
        if (!one.movie || !MovieArt::look(one.movie)) continue;
        one.player = ZelkUtil::playStateMovie({.movieName = one.movie, .parent = this});
        place(one, false);
    }
}

void Followers::follow(int action, int direction) {
    bool turns = looksLeft(direction) != looksLeft(std::exchange(_direction, direction));
    if (!turns && action == _action) return;
    _action = action;
    for (Follower& one : _all)
        if (one.player) place(one, true);
}

void Followers::place(Follower& one, bool moves) {
    // The index comes from the address, so the follower must be an element of _all.
    Point at = Places[&one - _all.data()];
    if (looksLeft(_direction)) at.x = -at.x;
    one.player->setMovieName(one.movie, _action == ObjAction::RUN ? ObjAction::RUN : ObjAction::STAND, _direction);
    Node* container = one.player->getContainer();
    // An earlier move that is still running would pull against the new one.
    container->stopActions();
    if (moves) container->run(moveTo(CatchUp, at)->ease("inOut"));
    else container->pos(at);
}

} // namespace zk
