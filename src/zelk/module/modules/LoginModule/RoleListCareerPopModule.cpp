#include "module/modules/LoginModule/RoleListCareerPopModule.h"

#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "loaddata/Login.h"
#include "module/util/Palette.h"
#include "tables/Role.h"

namespace zk {

ZK_MODULE(RoleListCareerPopModule)

namespace {

constexpr Size PanelSize{285, 255};

} // namespace

void RoleListCareerPopModule::build() {
    auto* beside = _root->add<ColorLayer>(Color{0, 0, 0, 0});
    beside->onTap({this, &RoleListCareerPopModule::closeSelf});
    auto* panel = _root->add<Sprite9>("#common2plist/tongyong_tipsdiban.png", PanelSize)
                      ->pos(the<Scene>().size().width / 2 - 200, -90)
                      ->pin(1, .5f);
    // Takes the touches that fall on the panel, so that they don't reach the layer beside it and
    // close the module.
    panel->onTouch({this, [](const TouchEvent&) {}});
    _icon = panel->add<Sprite>()->pos(55, PanelSize.height - 50)->scale(.8f);
    _name = panel->add<Label>("", 28.f, Color{235, 222, 255, 255})
                ->outline({60, 30, 90, 255})
                ->anchor(0, .5f)
                ->pos(105, PanelSize.height - 50);
    _desc = panel->add<RichText>("", 18.f, Palette::COLOR_NEW_12)
                ->wrap(PanelSize.width - 50)
                ->anchor(0, 1)
                ->pos(25, PanelSize.height - 95);
}

void RoleListCareerPopModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    const auto& data = loadData.as<RoleListCareerPopData>();
    const CareerConfig* career = require<CareerConfig>().find(data.careerId);
    CareerConfig::TranCareer shown;
    // selectIndex counts from 1, so 1 picks element 0. An unknown career or an index outside the
    // list leaves shown empty, and the texts below fall back.
    if (career && data.selectIndex >= 1 && data.selectIndex <= int(career->tranCareerInfo.size()))
        shown = career->tranCareerInfo[std::size_t(data.selectIndex) - 1];
    _icon->picture(shown.icon);
    _name->text(shown.nameStr.empty() ? "大地" : shown.nameStr);
    _desc->set(shown.desc.empty() ? "正文" : shown.desc);
}

} // namespace zk
