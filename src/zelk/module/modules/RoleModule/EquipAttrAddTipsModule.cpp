/*
 * Shows a popup with two blocks of text, one for the equipment set tier reached and one for the
 * tier after it. doLoad picks title and config by gemType and calls addTier twice, the second
 * block starting where the first one ended. addTier looks up the tier's row and writes its
 * condition, power and attributes. On the next tier it also sets beside each value what that tier
 * adds to the current one.
 */
#include "module/modules/RoleModule/EquipAttrAddTipsModule.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/item/EquipManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <cmath>

namespace zk {

ZK_MODULE(EquipAttrAddTipsModule)

using namespace Palette;

namespace {

constexpr Size Frame{360, 500}, Board{316, 400}, List{300, 384};
constexpr float Line = 28, Left = 10, Gains = 196;

std::string titleOf(int kind) {
    constexpr const char* Keys[] = {"equipAttr_quanShengQiangHuaTitle", "equipAttr_quanShengXinjiTitle",
                                    "equipAttr_quanShengBaoShiTitle"};
    // Kinds start at 1, the array at 0. A kind outside 1 to 3 gets the fallback title instead of
    // reading past the array.
    return kind >= 1 && kind <= 3 ? L(Keys[kind - 1]) : "未知套装";
}
std::string_view headingOf(int kind) {
    return kind == 2   ? "equipAttr_quanShengJinJie"
           : kind == 3 ? "equipAttr_quanShengBaoShi"
                       : "equipAttr_quanShengQiangHua";
}
// A missing row or attribute counts as 0, so an attribute that is new on the next tier shows its
// full value as gain.
std::int64_t valueIn(const EquipTotalConfig* row, int key) {
    if (!row) return 0;
    auto found = std::ranges::find(row->prop, key, &ItemAttr::key);
    return found == row->prop.end() ? 0 : found->value;
}

} // namespace

void EquipAttrAddTipsModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _data = loadData.as<EquipAATipsData>();
    auto* window = _root->add<Window>(Frame, titleOf(_data.gemType) + "加成", WindowType::SecondLevel);
    window->onClose({this, &EquipAttrAddTipsModule::onClose});
    window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Board)->pos(0, -20);
    auto* list = window->add<ScrollView>(List)->anchor(.5f, .5f)->pos(0, -20);
    float top = addTier(list->content(), _data.level, -8);
    // The first block's length depends on its attributes, so the second starts 16 below its last
    // line.
    addTier(list->content(), _data.level + 1, top - 16);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &EquipAttrAddTipsModule::onClose});
}

float EquipAttrAddTipsModule::addTier(Node* content, int tier, float top) {
    auto& equips = the<EquipManager>();
    auto kind = EquipManager::Total(_data.gemType);
    bool isNext = tier > _data.level;
    // Only the next tier has something to compare with. For the current one, before stays null and
    // addGain draws nothing.
    const EquipTotalConfig *row = equips.getIntensifySuitCfg(tier, kind),
                           *before = isNext ? equips.getIntensifySuitCfg(tier - 1, kind) : nullptr;
    auto add = [&](std::string_view text, Color color = COLOR_NEW_5) {
        // Moves top down before placing the line, so top afterwards is the height of the line just
        // written. A start at -8 puts the first line at -36.
        content->add<RichText>(text, 18, color)->anchor(0, .5f)->pos(Left, top -= Line);
    };
    add(isNext ? "下级效果：" : "当前效果：", COLOR_NEW_6);
    // Without a row the current tier is not reached yet, while a missing next tier means the top
    // is reached.
    if (!row || row->prop.empty()) {
        add(isNext ? titleOf(_data.gemType) + "已满级" : "未获得", COLOR_Q_2);
        return top;
    }
    std::string progress =
        isNext ? "(" + std::to_string(_data.detailLevel) + "/" + std::to_string(row->total) + ")" : "(已激活)";
    add(L(headingOf(_data.gemType), row->total, isNext ? "#da1a27" : "#0d773f", progress));
    // Draws at the present top, so it must directly follow the add() of its line.
    auto addGain = [&](std::string_view gain) {
        if (!isNext) return;
        content->add<Sprite>("#common2plist/tongyong_jiantoulv.png")->pos(Gains, top);
        content->add<Label>(gain, 18, COLOR_Q_3)->anchor(0, .5f)->pos(Gains + 16, top);
    };
    std::vector<ItemAttr> gains = row->prop;
    // With 120 on this tier and 80 on the one before, the gain is 40. The order of row->prop is
    // kept, so the loop below can use one index for both lists.
    for (ItemAttr& gain : gains) gain.value -= valueIn(before, gain.key);
    auto powerOf = [](const std::vector<ItemAttr>& attrs) {
        // Rounds up, separately for the full power and for the gain.
        return std::to_string(std::int64_t(std::ceil(GameUtil::getPowerByAttr(attrs))));
    };
    add("战斗力： +" + powerOf(row->prop), COLOR_Q_6);
    addGain(powerOf(gains));
    for (std::size_t i = 0; i < gains.size(); ++i) {
        const ItemAttr& attr = row->prop[i];
        add(GameUtil::getAttrNameByKey(attr.key) + "： +" + the<RoleManager>().getAttrValue(attr.key, attr.value));
        addGain(the<RoleManager>().getAttrValue(attr.key, gains[i].value));
    }
    return top;
}

} // namespace zk
