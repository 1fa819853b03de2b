/*
 * Fades in a sign with the name of the current scene, holds it and fades it out, 2.8 seconds in
 * all, and then closes itself as the last step of the same sequence.
 */
#include "module/modules/WorldModule/SceneEnterEffectModule.h"

#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/util/Palette.h"
#include "state/world/WorldManager.h"

namespace zk {

ZK_MODULE(SceneEnterEffectModule)

void SceneEnterEffectModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    const WorldConfig* scene = the<WorldManager>().getWorldCfg(the<WorldManager>().getQuarnel().getWorldId());
    // Opacity cascades, so one fade on the sign carries both the picture and the label.
    auto* sign = _root->add<Node>()->pos(0, 150)->cascadeOpacity(true)->opacity(0);
    sign->add<Sprite>("#common2plist/tongyong_biaotilan_c.png")->scale(1.6f, 1.3f)->opacity(200);
    // A scene without a config shows the bar with no name.
    sign->add<Label>(scene ? scene->sceneName : "", 36.f, Palette::COLOR_NEW_12)
        ->outline({40, 60, 80, 255}, 2)
        ->anchor(.5f, .5f);
    sign->run(
        sequence({fadeTo(.5f, 255), delay(1.5f), fadeTo(.8f, 0), call({this, &SceneEnterEffectModule::closeSelf})}));
}

} // namespace zk
