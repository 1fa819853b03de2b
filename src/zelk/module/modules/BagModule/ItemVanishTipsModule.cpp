#include "module/modules/BagModule/ItemVanishTipsModule.h"

#include "base/Format.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Bag.h"
#include "module/UIManager.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/Window.h"
#include "module/manager/ByItself.h"
#include "module/manager/ItemUse.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"

#include <algorithm>
#include <cmath>

namespace zk {

ZK_MODULE(ItemVanishTipsModule)
ZK_COMES_AS(News)

namespace {

constexpr Size WindowSize{478, 306}, ButtonSize{140, 46};
constexpr float TextWidth = 370; // breaks the usual line before its last words
constexpr float TitleY = 116, LineY = 68, CellBottom = -38, DescY = -62, ButtonX = 100, ButtonY = -108;

} // namespace

void ItemVanishTipsModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::ITEM_VANISH_TIPS_MODULE_ON_BASE_BTN, &ItemVanishTipsModule::onUse, isRegister);
}

void ItemVanishTipsModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    const auto* vanishing = loadData.find<ItemVanishTipsData>();
    _item = vanishing ? vanishing->itemData : nullptr;
    if (_item && the<BagManager>().getBagDataByPos(_item->getPos()) != _item.get()) return onClose(); // used meanwhile
    auto* window = _root->add<Window>(WindowSize, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true})
                       ->onClose({this, &ItemVanishTipsModule::onClose});
    window->add<Sprite>("#common2plist/tongyong_biaotilan_c.png")->pos(0, TitleY);
    if (_item && the<BagManager>().getCfg(_item->getItemId())) fill(*window);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &ItemVanishTipsModule::onClose});
}

void ItemVanishTipsModule::fill(Window& window) {
    const ItemConfig& cfg = *the<BagManager>().getCfg(_item->getItemId());
    double left = std::max(0., std::floor(double(_item->getVanishTime()) - GameUtil::getTimerS()));
    window.add<Label>("温馨提示", 24.f, Palette::COLOR_NEW_5)->anchor(.5f, .5f)->pos(0, TitleY);
    auto centred = [&window](const std::string& text, float y) {
        window.add<RichText>(text, 20.f, Palette::COLOR_NEW_5)
            ->wrap(TextWidth)
            ->align(Align::Centre)
            ->anchor(.5f, .5f)
            ->pos(0, y);
    };
    centred(format("#0b8109您的%s%s#0b8109还差%s%s#0b8109就过期了，快去使用吧！",
                   GameUtil::getQualityRGBString(cfg.quality, 2), cfg.name, "#da1a27",
                   GameUtil::getCountTimeStr2(left).value_or("0秒")),
            LineY);
    window.add<ItemCell>(_item.get())->pos(-ItemCell::WIDTH / 2, CellBottom)->touchable(false);
    auto desc = RoleProp::vanishDataMap.find(_item->getItemId());
    if (desc != RoleProp::vanishDataMap.end()) centred(desc->second, DescY);
    window.add<Button>(UIUtil::BLUE)
        ->size(ButtonSize)
        ->face("word/zhujiemian_zi_shaohouzaishuo.png")
        ->pos(-ButtonX, ButtonY)
        ->onTap({this, &ItemVanishTipsModule::onClose});
    window.add<Button>(UIUtil::YELLOW)
        ->size(ButtonSize)
        ->face("word/zhujiemian_zi_lijishiyong.png")
        ->pos(ButtonX, ButtonY)
        ->onTap({this, &ItemVanishTipsModule::onUse});
}

void ItemVanishTipsModule::onUse() {
    if (_item && GameUtil::isStillThere(*_item)) GameUtil::checkAndUseItem(_item->getPos());
    onClose();
}

void ItemVanishTipsModule::onClose() {
    Ref<ItemData> item = _item;
    UIModule::onClose();
    if (item) the<BagManager>().removeVanishData(item.get());
}

} // namespace zk
