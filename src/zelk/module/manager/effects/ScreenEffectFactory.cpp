/*
 * Finds the start area for a row's initPosType and hands it to the container, and keeps used
 * pieces by effect type, so that a later wave takes one from the list before a new one is made.
 */
#include "module/manager/effects/ScreenEffectFactory.h"

#include "engine/Scene.h"
#include "module/manager/effects/IScreenEffectContainer.h"

#include <iterator>

namespace zk {

Ref<IScreenEffectContainer> ScreenEffectFactory::createEffectContainer(const ScreenEffectConfig& options) {
    Size screen = the<Scene>().size();
    const StartArea Areas[] = {{{0, screen.height}, screen},
                               {{}, screen, 180},
                               {{100, 50}, {screen.width - 200, screen.height - 200}, 100},
                               {{}, screen, 100},
                               {the<Scene>().centre(), {}, 180}};
    int type = options.initPosType;
    // The numbers count from 1, so 5 takes Areas[4]; 0 or 6 gives no container, and the player's
    // start then returns false.
    if (type < 1 || type > int(std::size(Areas))) return nullptr;
    return makeEffectContainer(options, Areas[type - 1], *this);
}

Ref<IScreenEffect> ScreenEffectFactory::createEffect(int effectType) {
    auto& idle = _idle[effectType];
    if (idle.empty()) {
        Ref<IScreenEffect> made = makeScreenEffect(effectType);
        if (made) made->setEffectType(effectType);
        return made;
    }
    Ref<IScreenEffect> used = std::move(idle.back());
    idle.pop_back();
    return used;
}

void ScreenEffectFactory::returnEffect(const Ref<IScreenEffect>& effect) {
    // The piece resets itself before it goes into the list, since createEffect hands it out again
    // as it is.
    effect->returnSelf();
    _idle[effect->getEffectType()].push_back(effect);
}

void ScreenEffectFactory::disposeAllEffects() {
    for (const auto& [type, idle] : _idle)
        for (const auto& effect : idle) effect->dispose();
    _idle.clear();
}

} // namespace zk
