/*
 * Builds a small window that sums up the player's fashions: how many are owned out of the whole
 * list, their joint power, and a scrolling list with one row per attribute. All of it is made in
 * doLoad from the FashionManager's present values, and nothing here listens for later changes.
 */
#include "base/Format.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/growth/FashionManager.h"
#include "state/player/RoleManager.h"

#include <cmath>

namespace zk {

using namespace Palette;

// What all fashions of the player give together.
class FashionPropTips : public UIModule {
protected:
    void doLoad(const Data& loadData) override;
};

ZK_MODULE(FashionPropTips)

void FashionPropTips::doLoad(const Data& loadData) {
    constexpr Size Frame{380, 440}, Rows{320, 264};
    constexpr float Line = 34;
    UIModule::doLoad(loadData);
    auto* window = _root->add<Window>(Frame, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true});
    window->onClose({this, &FashionPropTips::onClose});
    window->add<Sprite>("image/shizhuang_zi_tipsbiaotidi.png")->pos(0, 180);
    window->add<Sprite>("word/shizhuang_zi_shuxingzonglanb.png")->pos(0, 180);
    auto& fashions = the<FashionManager>();
    window
        ->add<RichText>(format("#532226已获得时装: #0b8109%s#da1a27/%s", fashions.getOwnedCount(),
                               fashions.getFashionList().size()),
                        22.f)
        ->anchor(0, .5f)
        ->pos(-150, 136);
    // The power may have a fraction and is rounded up: 1200.2 shows as 1201.
    window->add<Label>(format("战斗力: %s", std::int64_t(std::ceil(fashions.getFashionAllPower()))), 22, COLOR_NEW_6)
        ->anchor(0, .5f)
        ->pos(-150, 102);
    // At 34 a row, the height of 264 shows seven whole rows and part of an eighth; the rest is
    // reached by scrolling.
    auto* list = window->add<ListView>(Rows, Line)->anchor(.5f, .5f);
    list->pos(0, -56);
    for (const ItemAttr& attr : fashions.getPropartyList()) {
        // The Ref owns the new row while its labels are added and it is handed to the list. Names
        // start at 10 and values at 130, so the values line up whatever the length of the name.
        Ref<Node> row = new Node;
        row->add<Label>(GameUtil::getAttrNameByKey(attr.key) + ": ", 20, COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(10, Line / 2);
        row->add<Label>("+" + the<RoleManager>().getAttrValue(attr.key, attr.value), 20, COLOR_Q_3)
            ->anchor(0, .5f)
            ->pos(130, Line / 2);
        list->append(row.get(), {Rows.width, Line});
    }
    the<UIManager>().addUIShowEffect(_root.get(), {this, &FashionPropTips::onClose});
}

} // namespace zk
