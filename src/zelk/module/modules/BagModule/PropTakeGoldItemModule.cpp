/*
 * Shows what a paid box from the bag holds and lets the player claim as many as their money
 * covers. doLoad copies the load data into _data, builds the window and its button, then adds the
 * contents and the price if the box has an effect id and a currency. The button works from the
 * same _data later: onGetHandler compares the money held with the price of one and hands the
 * resulting number to takeFun.
 */
#include "module/modules/BagModule/PropTakeGoldItemModule.h"

#include "core/Tables.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "protocol/RoleProp.h"
#include "tables/ItemUse.h"

#include <algorithm>

namespace zk {

ZK_MODULE(PropTakeGoldItemModule)

namespace {

constexpr Size WindowSize{393, 331};
constexpr float Entry = 90, MostWidth = 323;

} // namespace

void PropTakeGoldItemModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    const auto* data = loadData.find<PropTakeGoldItemData>();
    _data = data ? *data : PropTakeGoldItemData();
    the<UIManager>().addUIShowEffect(_root.get(), {this, &PropTakeGoldItemModule::onClose});
    auto* window = _root->add<Window>(WindowSize, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true})
                       ->onClose({this, &PropTakeGoldItemModule::onClose});
    window->add<Sprite>("word/chaozhilibao.png")->pos(0, 126);
    window->add<Button>(UIUtil::GREEN, "领取奖励", 24.f)
        ->size(144, 64)
        ->pos(0, -112)
        ->onTap({this, &PropTakeGoldItemModule::onGetHandler});
    // The button is already in place here, so a box without an effect id or a currency still gets
    // a window that can be closed.
    if (!_data.effectId || !_data.costData.currency) return;
    addContents(window);
    std::string price = std::to_string(_data.costData.amount * std::max(1, _data.buyNum));
    window
        ->add<RichText>("#44403d领取只需#da1a27" + price + "#44403d" + GameUtil::getPropName(_data.costData.currency) +
                            "，超值优惠，千万别错过",
                        18)
        ->wrap(278)
        ->align(Align::Centre)
        ->pos(0, -36);
}

void PropTakeGoldItemModule::addContents(Node* window) {
    const GiftListConfig* gift = require<GiftListConfig>().find(_data.effectId);
    std::vector<Reward> contents;
    if (gift)
        for (int key : gift->dropItemList)
            if (const GiftItemConfig* item = require<GiftItemConfig>().find(key))
                contents.push_back({item->itemId, item->count, item->bind});
    // Three entries make a centred view of 270; four would need 360, so the view stops at 323 and
    // the rest is reached by scrolling.
    Size view{std::min(MostWidth, Entry * float(contents.size())), Entry};
    auto* list = window->add<ListView>(view, Entry, ListView::Horizontal)->anchor(.5f, .5f)->pos(0, 48);
    for (const Reward& reward : contents) {
        Ref<Node> row = new Node;
        row->size(Entry, Entry);
        row->add<ItemCell>(reward)->setShowQualityEffect(true)->anchor(.5f, .5f)->pos(Entry / 2, Entry / 2);
        list->append(row.get());
    }
    list->toStart();
}

// As many as he can pay for.
void PropTakeGoldItemModule::onGetHandler() {
    const auto& [currency, amount] = _data.costData;
    if (_data.takeFun && currency) {
        std::int64_t held = GameUtil::getGoldCountByType(currency), wanted = std::max(1, _data.buyNum);
        // With 250 held, a price of 100 and 5 wanted this gives 2, so 2 are taken and the player
        // is told. A price of 0 or less skips the division and counts as affording them all.
        std::int64_t affordable = amount > 0 ? held / amount : wanted;
        if (affordable <= 0) GameUtil::showGoldShortage(currency == RoleProp::bindGold);
        else {
            if (affordable < wanted)
                the<TipsWordManager>().showWord(GameUtil::getPropName(currency) + "不足全数领取，领取了" +
                                                std::to_string(affordable) + "个");
            // The smaller of the two can't exceed wanted, which began as an int, so the cast loses
            // nothing.
            _data.takeFun(_data.pos, int(std::min(affordable, wanted)));
        }
    }
    onClose();
}

} // namespace zk
