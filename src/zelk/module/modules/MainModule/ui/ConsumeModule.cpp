/*
 * Offers an item for one of three families of effects, and queues the offer for the first family
 * by itself. ConsumeOpener hears of the player's ended buffs and, by way of a timer, hands the
 * window to the UIManager's waiting queue. doLoad picks the best item held, and the window shows
 * it with a bar for the number. _ownCount steers the rest: above zero the button uses items, at
 * zero it leads to where they can be had.
 */
#include "module/modules/MainModule/ui/ConsumeModule.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/Main.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/choice/SetNumbBar.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/ByItself.h"
#include "module/manager/ItemUse.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "protocol/Combat.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(ConsumeModule)

namespace {

// The best first.
struct Family {
    ItemId items[3];
    std::string_view title;
};
constexpr Family Families[] = {
    {{0x20801003, 0x20801002, 0x20801001}, "word/zhujiemian_zi_duobeijingyanjieshu.png"},
    {{0x30120003, 0x30120002, 0x30120001}, "word/zhujiemian_zi_teshuyaoshuihaojin.png"},
    {{0x30220003, 0x30220002, 0x30220001}, "word/zhujiemian_zi_teshuyaoshuihaojin.png"},
};
constexpr int Experience = 1, ExperienceShop = 3;
constexpr Size WindowSize{384, 329}, Panel{333, 185};
constexpr float PanelY = 18, NameY = 90, CellY = 32, CountY = -42, ButtonY = -108;

} // namespace

void ConsumeModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    // The type counts from 1 and indexes Families below, so it is kept within the table: 0 becomes
    // 1, and 9 becomes 3.
    _consumeType = std::clamp(loadData.as<ConsumeData>().consumeType, 1, int(std::size(Families)));
    const auto& items = Families[_consumeType - 1].items;
    // Stands when none of the family is held: the window then shows the best item.
    _itemId = items[0];
    _ownCount = 0;
    // Once _ownCount is set, later items are passed over. With 0 of the first, 4 of the second and
    // 9 of the third, the second is chosen with a count of 4.
    for (ItemId item : items)
        if (int held = the<BagManager>().getItemCount(item); held > 0 && !_ownCount) _itemId = item, _ownCount = held;
    initWindow();
    the<UIManager>().addUIShowEffect(_root.get(), {this, &ConsumeModule::onClose});
}

void ConsumeModule::initWindow() {
    auto* window = _root->add<Window>(WindowSize, L(Families[_consumeType - 1].title), WindowType::SecondLevel);
    window->onClose({this, &ConsumeModule::onClose});
    window->add<Button>(UIUtil::YELLOW_FLOWER, L(_ownCount ? "Consume_shiYong" : "Consume_huoQuTuJing"), 24.f)
        ->size(150, 53)
        ->pos(0, ButtonY)
        ->onTap({this, &ConsumeModule::onClickBtn});
    window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Panel)->pos(0, PanelY);
    // addItem makes the bar only if the item has a table entry; a null here tells onClickBtn to
    // take 1 instead of asking an earlier window's bar.
    _count = nullptr;
    addItem(window);
}

void ConsumeModule::addItem(Node* window) {
    const ItemConfig* item = the<BagManager>().getCfg(_itemId);
    if (!item) return;
    window->add<Label>(item->name, 22, GameUtil::getQualityRGB(item->quality, 2))->pos(0, NameY);
    window->add<ItemCell>(_itemId, ItemCellParam{.bind = 1})->anchor(.5f, .5f)->pos(0, CellY);
    if (_ownCount)
        window->add<Label>("×" + std::to_string(_ownCount), 26)
            ->outline(Color{11, 129, 9, 255})
            ->anchor(0, .5f)
            ->pos(50, CellY);
    // With nothing held the maximum is still 1, not 0.
    _count = window->add<SetNumbBar>(SetNumbOptions{.maxCount = std::max(1, _ownCount), .keybord = true});
    _count->pos(0, CountY);
}

// They may lie in several places of the bag, as bound and unbound ones do.
void ConsumeModule::useItems(int count) {
    for (const auto& [pos, item] : the<BagManager>().getBagItems()) {
        // Each stack gives what it can until count is used up: 5 wanted from stacks of 3 and 4
        // take 3, then 2. After that the minimum is 0 and further stacks are left alone.
        int used = item->getItemId() == _itemId ? std::min(count, item->getCount()) : 0;
        if (used > 0) GameUtil::useItem(pos, used);
        count -= used;
    }
}

void ConsumeModule::onClickBtn() {
    std::int64_t count = _count ? _count->count() : 1;
    if (_ownCount && count < 1) the<TipsWordManager>().showKey("Consume_shiYongShuLiang");
    else if (_ownCount) useItems(int(count));
    else if (_consumeType == Experience) the<ModuleManager>().openOrTell(ShopData{.openPage = ExperienceShop});
    else the<ModuleManager>().openOrTell("Hpset");
    onClose();
}

static bool isExperience(int buff) { return buff >= 3201 && buff <= 3204; }

// It comes when experience is no longer multiplied, and the bag holds something that does it again.
ZK_COMES_AS(News, [](const Data&) {
    auto isHeld = [](ItemId item) { return the<BagManager>().getItemCount(item) > 0; };
    auto runs = [](const auto& buff) { return isExperience(buff.first); };
    // Both must hold: at least one item of the first family in the bag, and no buff from 3201 to
    // 3204 among the player's own.
    return std::ranges::any_of(Families[0].items, isHeld) &&
           std::ranges::none_of(the<SkillManager>().getBuffList(), runs);
})

class ConsumeOpener : public BaseManager {
protected:
    void registerAll(bool isRegister) override { registerCmd(&ConsumeOpener::onEnded, isRegister); }
    // Takes back an offer that still waits on the timer, so that it does not fire after the
    // clearing.
    void clear() override { the<SchedulerCaller>().removeCaller(Timer); }

private:
    static constexpr std::string_view Timer = "ConsumeOpener.offer";
    void onEnded(const GCRemoveBuffNotify& ended) {
        // The message lists buffs by the object that lost them, so those of others have to be
        // sorted out by the player's id.
        auto isOwn = [](const auto& buff) {
            return buff.first == the<RoleManager>().getPlayerId() && isExperience(buff.second);
        };
        if (std::ranges::any_of(ended.buffList, isOwn)) // a stronger one may take its place
            the<SchedulerCaller>().addCaller(Timer, {this, &ConsumeOpener::offer}, 1, 1);
    }
    void offer() { the<UIManager>().pushWaitingOpenModule(ConsumeData::key, ConsumeData{Experience}); }
};
ZK_MANAGER(ConsumeOpener)

} // namespace zk
