/*
 * Shows a button with the scene's name in the upper right corner, which opens the larger map where
 * the scene has one. Loading and both world events write the name from scratch, so a repeat
 * changes nothing, and MOVE_MIN_MAP slides the whole root out and back.
 */
#include "module/modules/MainModule/MainMiniMapModule.h"

#include "base/Log.h"
#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/MainModule/icon/IconSet.h"
#include "module/util/Palette.h"
#include "state/copy/CopyUtil.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldCfgManager.h"
#include "state/world/WorldManager.h"

namespace zk {

ZK_MODULE(MainMiniMapModule)

namespace {

// Added to home(), Aside puts the root 24 past the right edge and 254 above the top: -76 + 100 and
// -46 + 300.
constexpr Point FromCorner{-76, -46}, Aside{100, 300};

Point home() { return {the<Scene>().size().width + FromCorner.x, the<Scene>().size().height + FromCorner.y}; }

} // namespace

void MainMiniMapModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::WORLD_LOADING_UI_CLOSE, &MainMiniMapModule::onEnterWorldEnd, isRegister);
    addEvent(EventName::WORLD_ENTER_END, &MainMiniMapModule::onEnterWorldEnd, isRegister);
    addEvent(EventName::MOVE_MIN_MAP, &MainMiniMapModule::onMoveMinMap, isRegister);
}

void MainMiniMapModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _root->pos(home())->pin(1, 1);
    auto* button = _root->add<Button>("#main2plist/cm_but_ditu_normal.png");
    button->onTap({this, &MainMiniMapModule::onMapClick});
    _name = button->add<Label>("", 18.f, Palette::COLOR_NEW_12)
                ->outline({20, 40, 50, 255})
                ->anchor(.5f, .5f)
                ->pos(button->width() / 2, 16);
    // The label is empty until this runs, and the next world event may be a whole scene away.
    onEnterWorldEnd();
}

void MainMiniMapModule::onEnterWorldEnd() {
    int scene = the<WorldManager>().getQuarnel().getWorldId();
    const WorldConfig* cfg = the<WorldManager>().getWorldCfg(scene);
    // A scene without a configuration or a name goes by its number.
    std::string name = cfg && !cfg->sceneName.empty() ? cfg->sceneName : std::to_string(scene);
    int line = the<RoleManager>().getLine();
    if (line > 0 && CopyUtil::checkHasLine(scene)) name += L("MainMiniMap_xxXiang", line);
    _name->text((DEBUG > 0 ? std::to_string(scene) : "") + name);
}

void MainMiniMapModule::onMapClick() {
    const WorldConfig* scene = the<WorldManager>().getQuarnel().getWorldCfg();
    // A gap at any step, be it the scene, its map entry or the middle image, ends in the tip.
    const MapConfig* map = scene ? the<WorldCfgManager>().getMapCfg(scene->mapCfg) : nullptr;
    if (map && !map->middleImage.empty()) openFeature("SmallMap");
    else the<TipsWordManager>().showKey("MainMiniMap_changJinMeiYouXiao");
}

void MainMiniMapModule::onMoveMinMap(const HideEvent& event) {
    _root->run(moveTo(.5f, event.isHide ? home() + Aside : home())->ease("backOut"));
}

} // namespace zk
