#pragma once
#include "engine/Button.h"
#include "engine/Label.h"
#include "module/UIModule.h"
#include "module/common/ItemCell.h"
#include "module/common/NodeUtil.h"
#include "module/common/SetNumbBar.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/people/GangManager.h"

#include <algorithm>

namespace zk {

// Saves some pieces of an item in the guild's warehouse, or takes them out.
class GangDeal : public UIModule {
protected:
    explicit GangDeal(GangManager::Deal deal) : _deal(deal) {}

    void show(const Ref<ItemData>& item) {
        using namespace Palette;
        _item = item;
        if (!item) return;
        bool saves = _deal == GangManager::SaveIn;
        auto& gang = the<GangManager>();
        _price = gang.getUnitPrice(*item, _deal);
        std::int64_t most = std::min(99, item->getCount());
        if (!saves && _price > 0) most = std::min(most, gang.getRoomMoneyValue() / _price);
        auto* window = NodeUtil::newBgLevel2(
            _root.get(),
            {.size = {460, 420}, .title = saves ? "仓库存入" : "仓库兑换", .closeFunc = {this, &GangDeal::closeSelf}});
        const ItemConfig* cfg = the<BagManager>().getCfg(item->getItemId());
        window->add<ItemCell>(item.get())->pos(-190, 66);
        window->add<Label>(cfg ? cfg->name : "", 20, GameUtil::getQualityRGB(cfg ? cfg->quality : 1, 2))
            ->anchor(0, .5f)
            ->pos(-96, 124);
        window->add<Label>("剩余数量：" + std::to_string(item->getCount()), 18, COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(-96, 88);
        _cost = window->add<Label>("", 18, COLOR_NEW_5)->anchor(0, .5f)->pos(-190, -36);
        window->add<Label>("剩余贡金:" + std::to_string(gang.getRoomMoneyValue()), 18, COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(-190, -72);
        _count = window->add<SetNumbBar>(SetNumbOptions{.maxCount = std::max<std::int64_t>(1, most), .keybord = true},
                                         Callback<void(std::int64_t)>{this, &GangDeal::showCost});
        _count->pos(0, 22);
        showCost(1);
        window->add<Button>(UIUtil::YELLOW_FLOWER, saves ? "存入" : "取出")
            ->size(170, 58)
            ->pos(0, -142)
            ->onTap({this, &GangDeal::deal});
    }

private:
    void showCost(std::int64_t count) {
        _cost->text((_deal == GangManager::SaveIn ? "获得贡金:" : "消耗贡金:") + std::to_string(_price * count));
    }
    void deal() {
        int count = int(_count->count());
        std::int64_t missing = _price * count - the<GangManager>().getRoomMoneyValue();
        if (_deal == GangManager::SaveIn) request(CGWarehouseSellReq{{_item->getPos()}, {count}});
        else if (missing > 0)
            return the<TipsWordManager>().showWord("取出失败，还差" + std::to_string(missing) + "贡金");
        else if (_item->getPos() == 0) request(CGWarehouseBuyReq{{}, {}, count});
        else request(CGWarehouseBuyReq{{_item->getPos()}, {count}, 0});
        closeSelf();
    }

    GangManager::Deal _deal;
    Ref<ItemData> _item;
    std::int64_t _price = 0;
    Label* _cost = nullptr;
    SetNumbBar* _count = nullptr;
};

} // namespace zk
