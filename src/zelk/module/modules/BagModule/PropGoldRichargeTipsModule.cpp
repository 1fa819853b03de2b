#include "module/modules/BagModule/PropGoldRichargeTipsModule.h"

#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "loaddata/Bag.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/manager/ItemUse.h"
#include "module/util/Palette.h"
#include "state/item/BagManager.h"
#include "state/shop/VipManager.h"
#include "tables/Text.h"

#include <algorithm>

namespace zk {

ZK_MODULE(PropGoldRichargeTipsModule)

namespace {

constexpr Size WindowSize{335, 520}, Frame{307, 370}, Amount{290, 66};
constexpr float BesideButton = 73;

} // namespace

void PropGoldRichargeTipsModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    const auto* data = loadData.find<PropGoldRichargeTipsData>();
    _vouchers = data ? data->itemData : nullptr;
    the<UIManager>().addUIShowEffect(_root.get(), {this, &PropGoldRichargeTipsModule::onClose});
    auto* window = _root->add<Window>(WindowSize, "", WindowType::SpecialLevel)
                       ->onClose({this, &PropGoldRichargeTipsModule::onClose});
    const ItemConfig* cfg = _vouchers ? the<BagManager>().getCfg(_vouchers->getItemId()) : nullptr;
    int held = _vouchers ? _vouchers->getCount() : 0;
    window->add<RichText>(cfg && !cfg->desc.empty() ? cfg->desc : L("propGold_tishi"), 18, Palette::COLOR_NEW_6)
        ->lineSpacing(3)
        ->wrap(290)
        ->anchor(0, 1)
        ->pos(-146, 236);
    window->add<Label>(L("propGold_daojushuliang") + std::to_string(held), 18, Palette::COLOR_NEW_5)
        ->anchor(0, .5f)
        ->pos(-146, 156);
    window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Frame)->pos(0, -54);
    auto* list = window->add<ListView>(Size{Amount.width, Frame.height - 16}, Amount.height);
    list->anchor(.5f, .5f)->pos(0, -54);
    for (int amount : requireRecord<GlobalConfig>().daijingquangUseList) {
        Ref<Node> row = new Node;
        addAmount(row->size(Amount), amount, held);
        list->append(row.get());
    }
    list->toStart();
}

void PropGoldRichargeTipsModule::addAmount(Node* row, int amount, int held) {
    bool canPay = held >= amount;
    row->add<Button>(UIUtil::YELLOW_FLOWER, L("propGold_yuan", amount), 20.f)
        ->size(140, 56)
        ->grey(!canPay, true)
        ->touchable(canPay)
        ->pos(Amount.width / 2, Amount.height / 2)
        ->onTap({this, [this, amount] {
                     GameUtil::useItem(_vouchers->getPos(), amount);
                     onClose();
                 }});
    if (int times = the<VipManager>().getDaiJinQuangUseTime(amount)) {
        auto* told = row->add<Label>(L("propGold_yuDuiHuangCi", times), 18, Palette::COLOR_Q_6)
                         ->anchor(0, .5f)
                         ->pos(Amount.width - BesideButton, 20);
        told->scale(std::min(1.f, BesideButton / std::max(1.f, told->width())));
    }
}

} // namespace zk
