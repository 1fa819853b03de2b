/*
 * Shows the practice level of one growth system and its price, and sends the request to raise it.
 * A price of 0 stands for the limit throughout: it swaps the price for a notice, greys the button
 * and makes a tap explain itself. Nothing changes on the tap itself; GrowthUpProcessor calls
 * updatePanel() and cheer() once the answer is there.
 */
#include "module/modules/PartnerModule/growthUp/GrowthPracticePanel.h"

#include "core/Language.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/PriceLabel.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "protocol/RoleProp.h"
#include "state/growth/GrowthSystemManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size Frame{460, 330}, Plate{400, 96};
constexpr int Won = 2014;
constexpr float PlateY = 50, PriceY = -24, ButtonY = -88;

} // namespace

GrowthPracticePanel::GrowthPracticePanel(int type) : _type(type) {
    auto close = [this] {
        // Keeps the panel alive until remove() has returned, as its parent may hold the last
        // reference.
        Ref<Node> held = this;
        remove();
    };
    NodeUtil::newShield(this, {this, close});
    std::string name = L("growth_name_" + std::to_string(type));
    auto* window = add<Window>(Frame, name + L("growth_practice"), WindowType::SecondLevel)->onClose({this, close});
    window->onTouch({this, [](const TouchEvent&) {}});
    window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Plate)->pos(0, PlateY);
    _level = window->add<Label>("", 22, COLOR_NEW_6)->pos(0, PlateY + 22);
    _gain = window->add<RichText>("", 18.f, COLOR_NEW_5)->pos(0, PlateY - 20);
    _price = window->add<PriceLabel>()->pos(0, PriceY);
    // It shares the price's place, and updatePanel() shows one or the other.
    _limit = window->add<Label>("", 18, COLOR_Q_6)->pos(0, PriceY);
    _practise = window->add<Button>(UIUtil::YELLOW_FLOWER, L("growth_practice"))->size(170, 58)->pos(0, ButtonY);
    _practise->onTap({this, &GrowthPracticePanel::practise});
    updatePanel();
}

void GrowthPracticePanel::updatePanel() {
    auto& manager = the<GrowthSystemManager>();
    const GrowthData* data = manager.getGrowthData(_type);
    // Without a record the level counts as 0.
    int level = data ? data->practice : 0, price = manager.getPracticePrice(_type);
    std::string name = L("growth_name_" + std::to_string(_type));
    _level->text(L("growth_practice_level", level));
    // The arrow to the next level appears only while there is a price: at level 4 it ends in
    // "+5%", at the limit it is left out.
    _gain->set(L("growth_practice_gain", name, level) +
               (price ? COLOR_Q_3_STR + std::string("  → +") + std::to_string(level + 1) + "%" : ""));
    _price->visible(price)->money(RoleProp::tael, price);
    _limit->visible(!price)->text(L("growth_practice_limit", name));
    _practise->grey(!price, true);
    UIUtil::updateObjRedWid(_practise, manager.isPracticeRed(_type));
}

void GrowthPracticePanel::cheer() {
    the<AudioManager>().playAudio(Won);
    UIUtil::ranScaleAction(_level);
}

void GrowthPracticePanel::practise() {
    // The price is asked for again, not taken from the label, so the check goes by the level as it
    // is at the tap.
    int price = the<GrowthSystemManager>().getPracticePrice(_type);
    if (!price) the<TipsWordManager>().showWord(_limit->shownText());
    else if (GameUtil::checkCostTael(RoleProp::tael, price)) the<GrowthSystemManager>().upgradePractice(_type);
}

} // namespace zk
