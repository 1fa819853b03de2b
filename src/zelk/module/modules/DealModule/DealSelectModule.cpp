/*
 * Asks how much of one thing goes into a swap or comes back out, and hands the answer to
 * DealManager. doLoad() takes the request, works out the upper limit and builds the window on the
 * spot. From then on _data.count is the shared state: the number bar writes it and onPush() reads
 * it. Whether the thing is a currency, known by itemType, or a bag item, known by pos, is decided
 * by isMoney().
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/Deal.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/choice/SetNumbBar.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/Window.h"
#include "module/manager/DealManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size WindowSize{390, 330}, Ground{330, 170}, ItemRow{313, 99}, Push{170, 58};
constexpr float GroundY = 24, ItemY = 56, CountY = -30, PushY = -106;

// How much of something goes into a swap, or comes out of it again.
class DealSelectModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _data = loadData.as<DealSelectData>();
        // The bag is asked only if itemType is 0; with any other value pos plays no part in the
        // limit.
        const ItemData* item = _data.itemType ? nullptr : the<BagManager>().getBagDataByPos(_data.pos);
        std::int64_t most = item ? item->getCount() : 0;
        // For money the limit is what the role owns. A negative amount becomes 0, because
        // std::clamp needs an upper bound that isn't below the lower one.
        if (isMoney()) most = std::max<std::int64_t>(0, the<RoleManager>().getProp(_data.itemType));
        // The count that came with the request is only a wish: 5 out of a stack of 3 becomes 3.
        // Without an item the limit is 0, and so is the count.
        _data.count = std::clamp<std::int64_t>(_data.count, 0, most);
        auto* window = _root->add<Window>(
            WindowSize, _data.isOut ? "word/jiaoyi_zi_quchushuliang.png" : "word/jiaoyi_zi_jiaoyishuliang.png",
            WindowType::SecondLevel);
        window->onClose({this, &DealSelectModule::onClose});
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Ground)->pos(0, GroundY);
        ItemId shown = isMoney() ? BagManager::getCoinToItemId(_data.itemType) : item ? item->getItemId() : 0;
        // If the id has no config, the window goes without icon and number bar, and the clamped
        // count stays as it is.
        if (const ItemConfig* cfg = the<BagManager>().getCfg(shown)) addItem(window, shown, *cfg, most);
        window->add<Button>(UIUtil::YELLOW_FLOWER, L(_data.isOut ? "DealSelect_quChu" : "DealSelect_fangRu"))
            ->size(Push)
            ->pos(0, PushY)
            ->onTap({this, &DealSelectModule::onPush});
        the<UIManager>().addUIShowEffect(_root.get(), {this, &DealSelectModule::onClose});
    }

private:
    bool isMoney() const { return _data.itemType == RoleProp::gold || _data.itemType == RoleProp::tael; }

    void addItem(Node* window, ItemId itemId, const ItemConfig& cfg, std::int64_t most) {
        auto* row = window->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", ItemRow)->pos(0, ItemY);
        row->add<ItemCell>()->initForIcon(itemId, {.bind = 1})->pos(12, 11);
        row->add<Label>(cfg.name, 22, GameUtil::getQualityRGB(cfg.quality, 2))
            ->anchor(0, .5f)
            ->pos(102, ItemRow.height / 2);
        window
            ->add<SetNumbBar>(
                SetNumbOptions{.minCount = 0, .maxCount = most, .initCount = _data.count, .keybord = true},
                Callback<void(std::int64_t)>{this, [this](std::int64_t count) { _data.count = count; }})
            ->pos(0, CountY);
    }

    // Passes the amount on and closes at once, without waiting for a result.
    void onPush() {
        auto& deals = the<DealManager>();
        if (isMoney()) deals.pushDealMoney(_data.itemType, _data.count, _data.isOut);
        else deals.pushDealItem(_data.pos, _data.count, _data.isOut);
        onClose();
    }

    DealSelectData _data;
};

ZK_MODULE(DealSelectModule)

} // namespace
} // namespace zk
