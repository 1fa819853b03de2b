#include "module/modules/BagModule/ItemRareTipsModule.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "events/Bag.h"
#include "module/UIManager.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/Window.h"
#include "module/manager/ByItself.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"

namespace zk {

ZK_MODULE(ItemRareTipsModule)
ZK_COMES_AS(News)

namespace {

constexpr Size WindowSize{380, 300};
constexpr float HeadingY = 116, LineY = 80, CellBottom = -16, DescY = -52, ButtonY = -108;

} // namespace

void ItemRareTipsModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::ITEM_RARE_TIPS_MODULE_ON_BASE_BTN, &ItemRareTipsModule::onClose, isRegister);
}

void ItemRareTipsModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    const auto* rare = loadData.find<ItemRareTipsData>();
    _item = rare ? rare->itemData : nullptr;
    auto* window = _root->add<Window>(WindowSize, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true})
                       ->onClose({this, &ItemRareTipsModule::onClose});
    window->add<Label>("温馨提示", 24.f, Palette::COLOR_NEW_5)->anchor(.5f, .5f)->pos(0, HeadingY);
    window->add<Label>("恭喜您获得了珍稀道具", 20.f, Palette::COLOR_NEW_5)->anchor(.5f, .5f)->pos(0, LineY);
    if (_item) {
        window->add<ItemCell>(_item.get())->pos(-ItemCell::WIDTH / 2, CellBottom)->touchable(false);
        window->add<RichText>(rare->desc, 20.f, Palette::COLOR_NEW_5)
            ->wrap(WindowSize.width - 40)
            ->align(Align::Centre)
            ->anchor(.5f, .5f)
            ->pos(0, DescY);
        window->add<Button>(UIUtil::YELLOW, L("CompoundProcessor_yes"))
            ->size(130, 46)
            ->pos(0, ButtonY)
            ->onTap({this, &ItemRareTipsModule::onClose});
    }
    the<UIManager>().addUIShowEffect(_root.get(), {this, &ItemRareTipsModule::onClose});
}

void ItemRareTipsModule::onClose() {
    Ref<ItemData> item = _item;
    UIModule::onClose();
    if (item) the<BagManager>().removeRareData(item.get());
}

} // namespace zk
