#include "module/modules/RoleModule/TitleTipsModule.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/Role.h"
#include "module/UIManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/growth/TitleManager.h"
#include "tables/Role.h"

#include <cmath>

namespace zk {

ZK_MODULE(TitleTipsModule)

using namespace Palette;

void TitleTipsModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    int key = loadData.as<TitleTipsData>().titleKey;
    auto* window =
        _root->add<Window>(Size{300, 300}, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true});
    window->onClose({this, &TitleTipsModule::onClose});
    the<UIManager>().addUIShowEffect(_root.get(), {this, &TitleTipsModule::onClose}, 100);
    const TitleConfig* cfg = the<TitleManager>().getCfgKeyList(key);
    if (!cfg) return;
    bool isSpecial = key > the<TitleManager>().getSpecialTitleFla();
    if (Node* picture = GameUtil::getPlotBossTitleNode(window, key)) picture->pos(0, isSpecial ? 50 : 90);
    if (cfg->prop.empty()) return;
    float y = isSpecial ? -10 : 30;
    window->add<Label>(L("titleTips_zhangLi"), 24, COLOR_NEW_6)->anchor(1, .5f)->pos(-10, y);
    auto* power = window->add<Node>()->anchor(0, .5f)->pos(0, y);
    GameUtil::numToPic(power, std::int64_t(std::ceil(GameUtil::getPowerByAttr(cfg->prop))), NumCol::ZHANLI_SHUXING);
    y -= 36;
    for (const ItemAttr& attr : cfg->prop) {
        window->add<Label>(GameUtil::getAttrNameByKey(attr.key) + "：＋" + std::to_string(attr.value), 20, COLOR_NEW_5)
            ->pos(0, y);
        y -= 33;
    }
}

} // namespace zk
