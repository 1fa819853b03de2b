/*
 * Builds a panel in the middle of the plot layer with a row for each configured module that the
 * module manager knows, each row opening its module by name. The panel's fixed node name lets a
 * new call find and remove the former one.
 */
#include "module/modules/CheatModule/ScreenList.h"

#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Scene.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/modules/CheatModule/CheatPanel.h"
#include "module/util/UIUtil.h"

namespace zk {

void showScreenList() {
    constexpr Size List{420, 560};
    Node* layer = the<LayerManager>().getLayer(LAYER::PLOT_LAYER);
    layer->removeChild("screenList");
    Node* panel = layer->add<Node>()->name("screenList")->z(9999999)->pos(the<Scene>().centre());
    std::vector<TextList::Entry> rows;
    for (const auto& [key, cfg] : require<ModuleCfg>())
        if (the<ModuleManager>().exists(key.text))
            rows.push_back({key.text + " " + cfg.moduleShowName,
                            {panel, [name = key.text] { the<ModuleManager>().openOrTell(name); }}});
    // The panel's origin is its middle, so the list starts at -210, -280 and the close button sits
    // at 210, 280.
    panel->add<TextList>(List, std::move(rows))->pos(-List.width / 2, -List.height / 2);
    panel->add<Button>(UIUtil::CLOSE)->pos(List.width / 2, List.height / 2)->onTap({panel, [panel] {
                                                                                        panel->remove();
                                                                                    }});
}

} // namespace zk
