/*
 * Builds a window that sets a growth system's present form beside that of its next step, with the
 * gains of the next level, the next gifts and the material below. The constructor makes the nodes
 * and ends with update(), which reads the managers afresh and can be called again after each
 * level. The material part gets only its type here; GrowthUpProcessor fills it through
 * consumePanel().
 */
#include "module/modules/PartnerModule/growthUp/GrowthAdvancePanel.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "module/common/NodeUtil.h"
#include "module/common/looks/BaseUpgradeViewPanel.h"
#include "module/common/looks/LookSide.h"
#include "module/modules/PartnerModule/growthUp/BaseConsumePanel.h"
#include "module/modules/PartnerModule/growthUp/BaseUpgradePanel.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/growth/GrowthSystemManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size Frame{920, 640}, Forms{872, 300}, Consume{872, 122}, Props{470, 62};
constexpr float FormsY = 104, MiddleY = -66, PropsX = -196, GiftsX = 270, ConsumeY = -232;
constexpr float Gap = 440, NameHeight = 186;

// A level without a row, such as one past the last step, gives a blank model.
BaseUpgradeViewPanel::Model modelOf(int type, int level) {
    const GrowthConfig* row = the<GrowthSystemManager>().getCfg(type, level);
    if (!row) return {};
    growth::Form form = growth::formOf(*row);
    return {form.spineName, form.name, GameUtil::numToChineseNum(growthStep(level)) + "阶"};
}

Label* addHeading(Node* to, std::string_view text, float x) {
    to->add<Sprite9>("image/jiaose_shuxingzidi.png", Size{240, 26})->pos(x, MiddleY);
    return to->add<Label>(text, 18, COLOR_NEW_6)->pos(x, MiddleY);
}

} // namespace

GrowthAdvancePanel::GrowthAdvancePanel(int type) : _type(type) {
    auto close = [this] {
        // Leaving the parent may drop the last reference, so this one keeps the panel alive until
        // remove() has returned.
        Ref<Node> held = this;
        remove();
    };
    NodeUtil::newShield(this, {this, close});
    auto* window =
        add<Window>(Frame, L("growth_name_" + std::to_string(type)) + L("growth_advance"), WindowType::SecondLevel)
            ->onClose({this, close});
    // The empty handler takes touches on the window itself, so that they don't reach the shield
    // behind it and close the panel.
    window->onTouch({this, [](const TouchEvent&) {}});
    window->add<Sprite9>("image/qichong_diban.png", Forms)->pos(0, FormsY);
    _forms = window->add<BaseUpgradeViewPanel>(Gap, NameHeight)->pos(0, FormsY - 76);
    window->add<Sprite>("#common2plist/xuanjue_jiantou.png")->size(56, 46)->pos(0, FormsY);
    addHeading(window, L("Growth_shu_xing_jia_cheng"), PropsX);
    _props = window->add<AttrList>(Props)->anchor(.5f, 1)->pos(PropsX, MiddleY - 16);
    _giftTitle = addHeading(window, "", GiftsX);
    _gifts = window->add<Node>()->pos(GiftsX, MiddleY - 48);
    window->add<Sprite9>("image/qichong_diban.png", Consume)->pos(0, ConsumeY);
    _consume = window->add<BaseConsumePanel>()->pos(0, ConsumeY);
    _consume->setType(type);
    _stage = window->add<Node>()->pos(-Gap / 2, FormsY);
    update();
}

void GrowthAdvancePanel::cheer() { growth::showSuccess(_stage); }

void GrowthAdvancePanel::update() {
    auto& manager = the<GrowthSystemManager>();
    const GrowthData* data = manager.getGrowthData(_type);
    int level = manager.getSystemLevel(_type);
    // The second model is for the first level of the next step. If a step had 10 levels and level
    // 14 lay in step 2, that would be 2 * 10 + 1 = 21.
    _forms->createTwoSpine(modelOf(_type, level), modelOf(_type, growthStep(level) * GrowthLevelsInStep + 1));
    std::vector<AttrLine> lines;
    const GrowthConfig *row = manager.getCfg(_type, level), *next = manager.getCfg(_type, level + 1);
    if (data && row) {
        // Gains are matched by position, so both rows must list their attributes in the same
        // order; 100 now and 120 then shows a gain of 20. At the last level there is no next row,
        // and the gains are neither counted nor shown.
        auto now = row->propOf(*data), then = next ? next->propOf(*data) : now;
        for (std::size_t i = 0; i < now.size(); ++i)
            lines.push_back({.key = now[i].key,
                             .value = now[i].value,
                             .gain = i < then.size() ? then[i].value - now[i].value : 0,
                             .showsGain = next != nullptr});
    }
    _props->show(lines, 2);
    auto gift = manager.getNextLevelCanGetGift(_type);
    _giftTitle->text(gift.rewards.empty() ? "" : growth::giftTitle(_type, gift.nextGiftLevel + 1));
    BaseUpgradePanel::showGifts(_gifts, gift.rewards);
}

} // namespace zk
