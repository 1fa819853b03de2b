/*
 * Opens a window with two boxes side by side, one for the current suit level handed in by the
 * opener and one for the level after it. The star total is not handed in but read from the forge
 * manager.
 */
#include "core/Tables.h"
#include "engine/Label.h"
#include "loaddata/Forge.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/item/ForgeManager.h"
#include "tables/FlyEquip.h"

namespace zk {

using namespace Palette;

// What the stars of all washed pieces give together, now and at the next step.
class EquipWashSuitTips : public UIModule {
protected:
    void doLoad(const Data& loadData) override;

private:
    void addStep(Node* window, float x, std::string_view title, int level);
};

ZK_MODULE(EquipWashSuitTips)

void EquipWashSuitTips::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    // Clears what an earlier load built, so that loading again doesn't stack a second window on
    // the first.
    _root->removeChildren();
    auto* window = NodeUtil::newBgLevel2(
        _root.get(), {.size = {560, 360}, .title = "洗练套装", .closeFunc = {this, &EquipWashSuitTips::closeSelf}});
    int level = loadData.as<EquipWashSuitTipsData>().level, stars = the<ForgeManager>().getWashOwnStar();
    window->add<Label>("已穿戴仙器的洗练星数：" + std::to_string(stars), 20.f, COLOR_NEW_5)->pos(0, 92);
    addStep(window, -130, "当前", level);
    // May ask for a level past the last; addStep copes with that.
    addStep(window, 130, "下一级", level + 1);
}

void EquipWashSuitTips::addStep(Node* window, float x, std::string_view title, int level) {
    constexpr Size Box{244, 190};
    auto* box = window->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Box)->pos(x, -40);
    box->add<Label>(title, 20.f, COLOR_NEW_6)->pos(Box.width / 2, Box.height - 24);
    const WashSuitConfig* cfg = require<WashSuitConfig>().find(level);
    // Lines run down from 190 - 62 = 128 in steps of 30: 128, 98, 68.
    float y = Box.height - 62;
    auto add = [&](const std::string& text, Color color) {
        box->add<Label>(text, 18.f, color)->pos(Box.width / 2, y);
        y -= 30;
    };
    // A missing row has two meanings: at level 0 no suit is active yet, above it the last level
    // has been passed.
    if (!cfg) return add(level > 0 ? "已达最高级" : "未激活", COLOR_Q_2);
    add(std::to_string(level) + "级（" + std::to_string(cfg->star) + "星）", COLOR_NEW_5);
    for (const ItemAttr& attr : cfg->attr) add(GameUtil::getPropAdd(attr), COLOR_Q_3);
}

} // namespace zk
